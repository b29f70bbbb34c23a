#pragma once

#include <vector>

#include "engine/drawing/Image.h"
#include "engine/motion/AnimationClip.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "rules/PlayerGameData.h"
#include "screens/application/AssetBinder.h"

namespace Tessivar {

// The points of one set.
class ScoreBall : public Engine::Component {
 public:
  void Init(uint32_t score, const Engine::Sprite& sprite);
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<Engine::Image> _image;
  Engine::Ref<Engine::Label> _text;
};

// What one player has gathered, set by set.
class ScoreLine : public Engine::Component {
 public:
  int32_t RowId() const { return _rowId; }  // the best total goes to the smallest one
  void AddScoreBalls(const Engine::Template<ScoreBall>& ball, const std::vector<uint32_t>& scores,
                     const Engine::Sprite& sprite);
  void AddTotal(uint32_t total);
  void AddAvatar(AssetBinder::PlayerType type, int32_t quenlorId, AssetBinder::ColorType color);
  // In the player's colour.
  void AddName(const std::string& name, AssetBinder::ColorType color);
  // One pearl after another, then the total.
  void Pose(const Engine::AnimationClip& pearlClip, const Engine::AnimationClip& totalClip, float time);
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<Engine::Object> _content;
  Engine::Ref<Engine::Image> _overlay, _portrait, _row, _totalPlate;
  Engine::Ref<Engine::Label> _totalScore, _name;
  int32_t _rowId = 0;
};

// All points of a game: a rope with pearls for each player, the best first. Many sets scroll sideways.
class ScoreDetails : public Engine::Component {
 public:
  using PlayerGameDatas = std::vector<RulesEngine::PlayerGameData>;

  Engine::Event<> OnCloseButtonClicked;
  // Once.
  void DisplayScore(const PlayerGameDatas& playerGameDatas);
  // Strings the pearls, set by set, as soon as they are seen: some seconds from now.
  void SlideIn(float delay);
  void OnCloseClicked() { OnCloseButtonClicked(); }
  void Describe(Engine::Fields& fields) override;

  // The best total first; equal ones as they were.
  static PlayerGameDatas OrderedByScore(PlayerGameDatas playerGameDatas);

 protected:
  void OnCreated() override;
  void OnUpdate() override;

 private:
  void FitContent();
  Engine::Routine StringPearls(float delay);

  Engine::Template<ScoreBall> _ball;
  Engine::Template<Engine::Label> _setNumber;
  Engine::Ref<Engine::ScrollView> _scrollView;
  Engine::Ref<Engine::Object> _abacusContent, _setNumbers;
  std::vector<Engine::Ref<ScoreLine>> _lines;
  Engine::Asset<Engine::AnimationClip> _pearlClip, _totalClip;
  Engine::RoutineHandle _stringing;
  Engine::Vec2 _fittedWidths{-1};  // of all pearls and of the view
};

}  // namespace Tessivar

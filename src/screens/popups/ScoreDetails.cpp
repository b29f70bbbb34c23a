/*
 * Builds a table of points with a line for each player and a pearl for each set, then animates it.
 * DisplayScore sorts the players, hands them to the lines in the order of their row ids and adds
 * the numbers of the sets. SlideIn starts a routine that poses all lines from one running time,
 * while OnUpdate keeps the scrolling in step with the widths. Pearls and set numbers are counted
 * as children of their containers, so nothing else may be put in there.
 */
#include "screens/popups/ScoreDetails.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/AvatarManager.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

constexpr float kBetweenSets = 0.06f;  // seconds

const AssetBinder& Binder() { return *TessivarApplicationDelegate::Instance()->assetBinder; }

}  // namespace

void ScoreBall::Describe(Engine::Fields& fields) {
  fields("image", _image);
  fields("text", _text);
}

void ScoreBall::Init(uint32_t score, const Engine::Sprite& sprite) {
  _text->SetText(std::to_string(score));
  _image->SetSprite(sprite);
}

void ScoreLine::Describe(Engine::Fields& fields) {
  fields("content", _content);
  fields("overlay", _overlay);
  fields("portrait", _portrait);
  fields("total", _totalScore);
  fields("rowId", _rowId);
  fields("name", _name);
  fields("row", _row);
  fields("totalPlate", _totalPlate);
}

void ScoreLine::AddScoreBalls(const Engine::Template<ScoreBall>& ball, const std::vector<uint32_t>& scores,
                              const Engine::Sprite& sprite) {
  // The pearls become children in the order of the sets, and Pose relies on that order.
  for (uint32_t score : scores) ball.Instantiate(_content.Get()).Init(score, sprite);
}

// Each pearl runs kBetweenSets behind the one before it, and the total starts one such gap after
// the last pearl has ended. With a pearl clip of 0.5 seconds and three sets, the pearls start at
// 0, 0.06 and 0.12 and the total at 0.18 + 0.5 = 0.68.
void ScoreLine::Pose(const Engine::AnimationClip& pearlClip, const Engine::AnimationClip& totalClip, float time) {
  for (size_t set = 0; set < _content->ChildCount(); ++set) {
    pearlClip.Sample(_content->Child(set), time);
    time -= kBetweenSets;
  }
  totalClip.Sample(_totalPlate->Owner(), time - pearlClip.Length());
}

void ScoreLine::AddTotal(uint32_t total) { _totalScore->SetText(std::to_string(total)); }

void ScoreLine::AddAvatar(AssetBinder::PlayerType type, int32_t quenlorId, AssetBinder::ColorType color) {
  bool hasAccount = type == AssetBinder::PlayerType::Human && quenlorId > 0;
  // Without an account the whole frame of the portrait goes, and the overlay alone shows the
  // player.
  _portrait->Owner().Parent()->SetActive(hasAccount);
  _overlay->SetSprite(hasAccount ? Binder().onlineOverlay : Binder().PlayerAvatarOnSprite(type, color));
  if (!hasAccount) return;
  CoreApplication::Instance()->AvatarManager()->LoadPlayerAvatar(quenlorId, _portrait);
}

void ScoreLine::AddName(const std::string& name, AssetBinder::ColorType color) {
  auto& ink = Binder().Tint(color);
  _name->SetText(name);
  _name->SetColor(ink);
  _totalPlate->SetColor(ink);
  _row->SetColor(Binder().ChatBubbleColor(color));
}

void ScoreDetails::Describe(Engine::Fields& fields) {
  fields("ball", _ball);
  fields("setNumber", _setNumber);
  fields("setNumbers", _setNumbers);
  fields("scrollView", _scrollView);
  fields("abacus", _abacusContent);
  fields("pearlClip", _pearlClip);
  fields("totalClip", _totalClip);
  fields("OnCloseClicked", &ScoreDetails::OnCloseClicked);
}

void ScoreDetails::OnCreated() {
  auto lines = Owner().FindAllInChildren<ScoreLine>(true);
  // After this _lines[0] is the line for the best player, whatever the order in the scene.
  std::stable_sort(lines.begin(), lines.end(), [](auto* a, auto* b) { return a->RowId() < b->RowId(); });
  _lines.assign(lines.begin(), lines.end());
}

// Fewer points are better, so the order is ascending: 12, 5, 5 becomes 5, 5, 12. It sorts its own
// copy and leaves the caller's order alone.
ScoreDetails::PlayerGameDatas ScoreDetails::OrderedByScore(PlayerGameDatas playerGameDatas) {
  std::stable_sort(playerGameDatas.begin(), playerGameDatas.end(),
                   [](auto& a, auto& b) { return a.player->Score() < b.player->Score(); });
  return playerGameDatas;
}

void ScoreDetails::DisplayScore(const PlayerGameDatas& playerGameDatas) {
  auto ordered = OrderedByScore(playerGameDatas);
  // Stops at the shorter of the two: players without a line are left out, and spare lines stay as
  // they are.
  for (size_t i = 0; i < ordered.size() && i < _lines.size(); ++i) {
    auto& [player, descriptor, playerColor] = ordered[i];
    auto color = playerColor->Type();
    _lines[i]->AddScoreBalls(_ball, player->PointsPerSet(), Binder().ScoringBall(color));
    _lines[i]->AddTotal(player->Score());
    _lines[i]->AddAvatar(descriptor->DisclosedType(), descriptor->QuenlorId(), color);
    _lines[i]->AddName(player->Name(), color);
  }
  // The first player stands for all: everybody is taken to have played the same number of sets.
  size_t sets = playerGameDatas.empty() ? 0 : playerGameDatas.front().player->PointsPerSet().size();
  for (size_t set = 1; set <= sets; ++set) {
    _setNumber.Instantiate(_setNumbers.Get()).SetText(std::to_string(set));
  }
  FitContent();
}

void ScoreDetails::SlideIn(float delay) {
  // Two routines at once would pose the same pearls at different times.
  _stringing.Stop();
  _stringing = StartRoutine(StringPearls(delay));
}

Engine::Routine ScoreDetails::StringPearls(float delay) {
  // The moment when the total clip ends: with three sets, its start at 0.68 plus its own length.
  float end =
      _pearlClip->Length() + _totalClip->Length() + kBetweenSets * static_cast<float>(_setNumbers->ChildCount());
  // Starting below zero makes the delay part of the run: the lines are posed during it, too, and
  // do not show their finished state first.
  for (float time = -delay; time < end; time += Engine::World::Current().DeltaTime()) {
    for (auto& line : _lines) line->Pose(*_pearlClip, *_totalClip, time);
    co_await Engine::NextFrame();
  }
  // The last frame rarely falls on the end itself, so the final pose is set once more exactly.
  for (auto& line : _lines) line->Pose(*_pearlClip, *_totalClip, end);
}

// The pearls and the view change their width when the device is turned.
void ScoreDetails::OnUpdate() { FitContent(); }

void ScoreDetails::FitContent() {
  size_t sets = _setNumbers->ChildCount();
  float view = _abacusContent->Parent()->Transform().Size().x;
  // All numbers are taken to be as wide as the first. Without sets there is no child to measure.
  float width = sets == 0 ? 0 : _setNumbers->Child(0).Transform().Size().x * static_cast<float>(sets);
  // Goes on only when a width has changed; otherwise the position would be set back every frame
  // and nobody could scroll. The initial -1 lets the first call through.
  if (std::exchange(_fittedWidths, {width, view}) == Engine::Vec2(width, view)) return;
  auto& content = _abacusContent->Transform();
  // With pearls 60 wide and a view of 600, twelve sets need 720 and scroll, starting at the right
  // end; eight need 480 and stay at the left.
  bool scrolls = width > view;
  content.SetPivot({scrolls ? 1.0f : 0.0f, 0.5f});  // at the latest sets
  _scrollView->SetHorizontal(scrolls);
  _scrollView->Owner().Find<Engine::Selectable>()->SetInteractable(scrolls);  // keys scroll, too
  content.SetSizeDelta({width, 0});
  _scrollView->SetHorizontalPosition(scrolls ? 1 : 0);
}

}  // namespace Tessivar

#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

namespace Tessivar {

class CardController;
class HandDisplay;

// Places the card views of the hand display on its object, in every frame: in a row that closes up and tilts when there
// is little room, fanned out or untidy if asked for. What was there before glides to its new place.
class HandLayout : public Engine::Component {
 public:
  enum class TextAlignment : int32_t { Left, Center, Right };

  // Makes a card as tall as the rectangle.
  Engine::Vec3 CardScale();
  // It glides from where it is, too.
  void MarkCardControllerAsHandled(CardController& cardController);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  // A row as it is to be in this frame.
  struct Row {
    float firstX, step, overlap;
    Engine::Quat rotation;
  };
  Row PlanRow(size_t count, float cardWidth) const;
  void Place(Engine::Object& card, size_t index, size_t count, const Row& row, float glide);
  bool IsHandled(const CardController* cardController) const;
  bool IsFanned(size_t count) const { return _semiCircle && count > 1; }
  float Raise(const CardController* cardController) const;
  void ComputeCardScale();
  void GenerateMessyLayoutAnglesIfNeeded(HandDisplay&);

  TextAlignment _alignment = TextAlignment::Center;
  int32_t _maximumMargin = 10;  // percent of a card's width
  int32_t _overlapAngle = -2;
  int32_t _selectionOffset = 10;  // percent of the height
  float _animationSmoothing = 10;
  bool _messyLayout = false;
  uint32_t _messyLayoutMaximumAngle = 10;
  bool _semiCircle = false;
  float _semiCircleHandAngle = 30, _semiCircleCardFactor = 2;

  Engine::Ref<HandDisplay> _handDisplay;
  std::vector<int32_t> _messyLayoutAngles;
  std::vector<Engine::Ref<CardController>> _handledCardControllers;
  Engine::Vec3 _cardScale{0}, _originalCardSize{0};
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::HandLayout::TextAlignment> {
  using Alignment = Tessivar::HandLayout::TextAlignment;
  static constexpr std::pair<std::string_view, Alignment> kNames[] = {
      {"left", Alignment::Left}, {"center", Alignment::Center}, {"right", Alignment::Right}};
};

/*
 * Moves the children of a hand display towards their places, once a frame. OnLateUpdate works out
 * the card scale and plans the row; Place then adds fan, mess and selection for each card and
 * moves it part of the way. At the end the placed views are remembered: these glide in the next
 * frame, as do those marked from outside, while others jump. Positions are measured from the
 * middle of the rectangle.
 */
#include "screens/cards/HandLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/QlorLogger.h"
#include "foundation/RandomGenerator.h"
#include "screens/cards/HandDisplay.h"

namespace Tessivar {

using Engine::Quat;
using Engine::Vec3;

namespace {

Quat Turn(float degrees, Vec3 axis) { return glm::angleAxis(glm::radians(degrees), axis); }
constexpr Vec3 kUp{0, 1, 0}, kForward{0, 0, 1};

}  // namespace

void HandLayout::Describe(Engine::Fields& fields) {
  fields("alignment", _alignment);
  fields("maximumMargin", _maximumMargin);
  fields("overlapAngle", _overlapAngle);
  fields("selectionOffset", _selectionOffset);
  fields("animationSmoothing", _animationSmoothing);
  fields("messyLayout", _messyLayout);
  fields("messyLayoutMaximumAngle", _messyLayoutMaximumAngle);
  fields("semiCircle", _semiCircle);
  fields("semiCircleHandAngle", _semiCircleHandAngle);
  fields("semiCircleCardFactor", _semiCircleCardFactor);
}

void HandLayout::OnCreated() {
  _handDisplay = Owner().Find<HandDisplay>();
  if (!_handDisplay) return QlorLogger::Error("HandLayout", "Missing HandDisplay component");
  _handDisplay->HandDisplayDidChange.Subscribe(this, &HandLayout::GenerateMessyLayoutAnglesIfNeeded);
}

void HandLayout::MarkCardControllerAsHandled(CardController& cardController) {
  _handledCardControllers.emplace_back(&cardController);
}

Vec3 HandLayout::CardScale() {
  // Zero stands for not yet computed, so the display can ask for a scale before the first
  // placement. OnLateUpdate computes it anew each time, as the rectangle may have changed.
  if (_cardScale == Vec3(0)) ComputeCardScale();
  return _cardScale;
}

void HandLayout::ComputeCardScale() {
  if (_originalCardSize == Vec3(0)) _originalCardSize = _handDisplay->TemplateCardSize();
  // A rectangle 300 high and a template card 200 high give 1.5 on all three axes.
  _cardScale = Vec3(Transform().Size().y / _originalCardSize.y);
}

void HandLayout::GenerateMessyLayoutAnglesIfNeeded(HandDisplay&) {
  auto& hand = _handDisplay->Hand();
  // The angles last as long as the number of cards stays the same, or the cards would shake in
  // every frame. When it changes, all are drawn anew.
  if (!_messyLayout || !hand || _messyLayoutAngles.size() == hand->Count()) return;
  LCGRandomGenerator random;
  _messyLayoutAngles.resize(hand->Count());
  for (auto& angle : _messyLayoutAngles) {
    auto limit = static_cast<int32_t>(_messyLayoutMaximumAngle);
    // With a maximum of 10, a draw from 0 to 20 is shifted to lie between -10 and 10.
    angle = limit > 0 ? static_cast<int32_t>(random.Range(0, 2 * _messyLayoutMaximumAngle)) - limit : 0;
  }
}

HandLayout::Row HandLayout::PlanRow(size_t count, float cardWidth) const {
  float width = Transform().Size().x;
  auto gaps = static_cast<float>(count - 1);
  float available = (width - cardWidth) / std::max(gaps, 1.0f);
  Row row;
  // In a width of 500, five cards 100 wide have 100 each, less than the 110 that a margin of 10
  // percent asks for: centred, they stand edge to edge from -200 to 200.
  row.step = std::min(cardWidth * (1 + static_cast<float>(_maximumMargin) * 0.01f), available);
  row.firstX = -0.5f * row.step * gaps;
  if (_alignment == TextAlignment::Right) row.firstX = (width - cardWidth) * 0.5f - row.step * gaps;
  if (_alignment == TextAlignment::Left) row.firstX = -0.5f * (width - cardWidth);

  bool isFull = available == 0;  // there is room for one card: no angle shows that
  // Nine such cards have only 50 each: the excess is 100 / 50 - 1 = 1, so the overlap is 1 and the
  // tilt one full overlap angle. Beyond that the overlap stays at 1, but the tilt goes on growing.
  float excess = isFull ? 0 : cardWidth / available - 1;
  row.overlap = isFull ? 1 : std::clamp(excess, 0.0f, 1.0f);
  row.rotation = excess > 0 ? Turn(excess * static_cast<float>(_overlapAngle), kUp) : Quat(1, 0, 0, 0);
  return row;
}

void HandLayout::OnLateUpdate() {
  auto& owner = Owner();
  size_t count = owner.ChildCount();
  if (count < 1 || !_handDisplay || !_handDisplay->Hand()) return;
  ComputeCardScale();
  GenerateMessyLayoutAnglesIfNeeded(*_handDisplay);
  auto row = PlanRow(count, _originalCardSize.x * _cardScale.x);
  // A smoothing of 10 at 60 frames a second covers a sixth of the remaining way. The cap at 1
  // keeps a long frame from overshooting.
  float glide = std::min(std::abs(_animationSmoothing) * Engine::World::Current().DeltaTime(), 1.0f);
  for (size_t i = 0; i < count; ++i) Place(owner.Child(i), i, count, row, glide);

  // This comes after the placing, or new views would count as known and glide in from wherever
  // they were made.
  _handledCardControllers.clear();
  for (size_t i = 0; i < count; ++i) {
    if (auto* view = owner.Child(i).Find<CardController>()) _handledCardControllers.emplace_back(view);
  }
}

bool HandLayout::IsHandled(const CardController* cardController) const {
  return std::any_of(_handledCardControllers.begin(), _handledCardControllers.end(),
                     [=](auto& handled) { return handled == cardController; });
}

float HandLayout::Raise(const CardController* cardController) const {
  auto& selection = _handDisplay->Selection();
  if (!selection || !cardController || !selection->Contains(cardController->Card())) return 0;
  return Transform().Size().y * static_cast<float>(_selectionOffset) * 0.01f;
}

void HandLayout::Place(Engine::Object& card, size_t index, size_t count, const Row& row, float glide) {
  auto* view = card.Find<CardController>();
  float share = IsHandled(view) ? glide : 1;  // new ones are there at once
  float fromMiddle = static_cast<float>(index) - static_cast<float>(count - 1) * 0.5f;
  // Five cards and a hand angle of 30 give 12, 6, 0, -6 and -12 degrees. In a centred row, x and
  // the tangent below then have opposite signs on both sides, so the outer cards sink.
  float fanAngle = IsFanned(count) ? -_semiCircleHandAngle / static_cast<float>(count) * fromMiddle : 0;

  float x = row.firstX + row.step * static_cast<float>(index);
  Vec3 position(x, Raise(view) + x * std::tan(glm::radians(fanAngle)), 0);
  Quat rotation = row.rotation;
  // Until the display has caught up with its hand, there can be more children than angles.
  if (_messyLayout && index < _messyLayoutAngles.size()) {
    rotation = rotation * Turn(static_cast<float>(_messyLayoutAngles[index]), kForward);
  }
  if (IsFanned(count)) rotation = rotation * Turn(fanAngle * _semiCircleCardFactor, kForward);

  auto& place = card.Transform();
  // All but there, it comes to rest: gliding on, it would never stop trembling in the last digits.
  bool isThere = glm::distance(place.LocalPosition(), position) < 0.01f &&
                 glm::distance(place.LocalScale(), _cardScale) < 1e-4f &&
                 glm::length(place.LocalRotation() - rotation) < 1e-4f &&
                 (!view || std::abs(view->overlapRatio - row.overlap) < 1e-3f);
  if (isThere) share = 1;
  place.SetLocalScale(glm::mix(place.LocalScale(), _cardScale, share));
  // Mixing quaternions component by component changes their length, hence the normalizing.
  place.SetLocalRotation(share < 1 ? glm::normalize(glm::lerp(place.LocalRotation(), rotation, share)) : rotation);
  place.SetLocalPosition(glm::mix(place.LocalPosition(), position, share));
  if (view) view->overlapRatio += (row.overlap - view->overlapRatio) * share;
}

}  // namespace Tessivar

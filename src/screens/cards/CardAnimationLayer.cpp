/*
 * Moves cards by moving containers to which their views are parented, from a stored start to the
 * template's targets. Bind comes first, then StoreOriginalReferences when a movement begins, then
 * the Lerp methods with its progress. Card, container, target and stored start belong together by
 * index, so the template needs a container and a target for each card.
 */
#include "screens/cards/CardAnimationLayer.h"

#include <algorithm>

#include "engine/scene/Fields.h"

namespace Tessivar {

using Engine::Vec3;

void CardAnimationLayer::Describe(Engine::Fields& fields) {
  fields("containers", _cardContainers);
  fields("targets", _cardTargets);
  fields("clip", _animationClip);
}

void CardAnimationLayer::Bind(const CardControllers& cardControllers, float initialScale) {
  _cardControllers.assign(cardControllers.begin(), cardControllers.end());
  for (size_t i = 0; i < cardControllers.size(); ++i) {
    auto& view = cardControllers[i]->Owner();
    // Throws std::out_of_range if there are more cards than containers, so the plain index below
    // is within range.
    auto& container = _cardContainers.at(i)->Transform();
    container.SetPosition(view.Transform().Position());
    container.SetRotation(view.Transform().Rotation());
    // Only now, with the container lying where the view lies, is the view handed over.
    view.SetParent(_cardContainers[i].Get());
    container.SetLocalScale(Vec3(initialScale));
  }
}

void CardAnimationLayer::StoreOriginalReferences() {
  _cardReferences.clear();
  for (size_t i = 0; i < _cardControllers.size(); ++i) {
    auto& container = _cardContainers[i]->Transform();
    // A card that is gone still gets an entry, with ratio 0, to keep the indexes in step.
    _cardReferences.push_back({container.LocalPosition(), container.LocalScale(), container.LocalRotation(),
                               _cardControllers[i] ? _cardControllers[i]->overlapRatio : 0});
  }
}

void CardAnimationLayer::UpdateTargets(const std::vector<Engine::Object*>& newTargets) {
  for (size_t i = 0; i < newTargets.size() && i < _cardTargets.size(); ++i) {
    auto &target = _cardTargets[i]->Transform(), &wanted = newTargets[i]->Transform();
    // The container must make up for the view's own scale: for a wanted scale of 1 and a view at
    // 0.5 it gets 2, and 2 * 0.5 is 1 again. Only x is read, so views are taken to be scaled
    // evenly.
    float viewScale = _cardControllers.at(i) ? _cardControllers[i]->Transform().LocalScale().x : 1;
    target.SetPosition(wanted.Position());
    target.SetLocalScale(wanted.LocalScale() / viewScale);
    target.SetRotation(wanted.Rotation());
  }
}

void CardAnimationLayer::LerpPosition(float coef) {
  // glm::lerp for quaternions is defined only from 0 to 1, so progress outside that range is cut
  // off.
  coef = std::clamp(coef, 0.0f, 1.0f);
  for (size_t i = 0; i < _cardReferences.size(); ++i) {
    auto &container = _cardContainers[i]->Transform(), &target = _cardTargets[i]->Transform();
    auto& from = _cardReferences[i];
    // A linear blend of two rotations is shorter than unit length, about 0.71 halfway between two
    // that are 180 degrees apart, and has to be normalized to be a rotation again.
    container.SetLocalRotation(glm::normalize(glm::lerp(from.rotation, target.LocalRotation(), coef)));
    container.SetLocalScale(glm::mix(from.scale, target.LocalScale(), coef));
    container.SetLocalPosition(glm::mix(from.position, target.LocalPosition(), coef));
  }
}

void CardAnimationLayer::LerpOverlapRatio(float coef, float target) {
  coef = std::clamp(coef, 0.0f, 1.0f);
  for (size_t i = 0; i < _cardReferences.size(); ++i) {
    float from = _cardReferences[i].overlapRatio;
    // From 0.6 to a target of 0, half the progress gives 0.3.
    if (_cardControllers[i]) _cardControllers[i]->overlapRatio = from + (target - from) * coef;
  }
}

std::shared_ptr<AnimationBase> CardAnimationLayer::SpecificAnimation() {
  if (!_animationClip) return nullptr;
  return std::make_shared<AnimatorAnimation>("CardAnimationLayer SpecificAnimation", Owner(), _animationClip);
}

}  // namespace Tessivar

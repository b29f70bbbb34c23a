#pragma once

#include <memory>
#include <vector>

#include "engine/motion/AnimationClip.h"
#include "screens/cards/CardController.h"
#include "ui/Animation.h"

namespace Tessivar {

// Carries card views through the air: from where they are to the places of its template, one for each card.
class CardAnimationLayer : public Engine::Component {
 public:
  using CardControllers = std::vector<CardController*>;

  // The views stay where they are, but belong to this layer from now on.
  void Bind(const CardControllers& cardControllers, float initialScale);
  // Where a movement begins.
  void StoreOriginalReferences();
  // Other places than those of the template.
  void UpdateTargets(const std::vector<Engine::Object*>& newTargets);
  void LerpPosition(float coef);
  void LerpOverlapRatio(float coef, float target);
  // To be played when the cards have arrived, if the template has one.
  std::shared_ptr<AnimationBase> SpecificAnimation();
  void Describe(Engine::Fields& fields) override;

 private:
  struct CardReference {
    Engine::Vec3 position, scale;
    Engine::Quat rotation;
    float overlapRatio;
  };

  std::vector<Engine::Ref<CardController>> _cardControllers;
  std::vector<Engine::Ref<Engine::Object>> _cardContainers, _cardTargets;
  std::vector<CardReference> _cardReferences;
  Engine::Asset<Engine::AnimationClip> _animationClip;
};

}  // namespace Tessivar

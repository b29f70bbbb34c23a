/*
 * Declares the component for a single banner: Display starts it, the update keeps it in the right
 * place, and an event tells that it is over. The template's references come in through Describe,
 * and Display relies on them.
 */
#pragma once

#include "engine/drawing/Image.h"
#include "engine/motion/AnimationClip.h"
#include "engine/text/Label.h"
#include "progression/achievements/AchievementsUIData.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// Announces one achievement over whatever is on the screen, then goes.
class UnlockedAchievementBanner : public Engine::Component {
 public:
  // Raised once the animation has ended, just before the owner is destroyed. Whoever shows banners
  // in turn can start the next one from it.
  Engine::Event<> unlockedAchievementBannerDidDisappear;

  void Display(const AchievementSystem& achievementSystem);
  void Describe(Engine::Fields& fields) override;

 protected:
  // Remembers the original parent before Hang can move the object. Read later, it might be the
  // place on a popup.
  void OnCreated() override { _place = _hanging->Parent(); }
  void OnUpdate() override { Hang(); }

 private:
  // Where it hides nothing.
  void Hang();

  Engine::Asset<AchievementsUIData> _achievementsUIData;
  Engine::Asset<Engine::AnimationClip> _animationClip;
  Engine::Ref<Engine::Image> _icon;
  Engine::Ref<Engine::Label> _label;
  // _place is taken from the scene in OnCreated. The other three are described fields.
  Engine::Ref<Engine::Object> _hanging, _place, _placeOnSet, _placeOnRanking;
};

}  // namespace Tessivar

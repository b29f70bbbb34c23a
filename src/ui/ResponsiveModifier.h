/*
 * Chooses the specification that suits the present circumstances and hands it to the subclass's
 * Apply. Most changes only set a flag, which OnUpdate then works off once; enabling and a change
 * of the surrounding ScreenPart are applied immediately. PerDisplayMode looks up one list by mode.
 * PerAspect finds the neighbours of the current aspect, resolves each for the current mode and
 * passes both on with a share. The Check methods report lists whose specifications don't name the
 * same things.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "ui/ScreenPart.h"

namespace Tessivar {

using DisplayMode = Tessivar::Preferences::DisplayMode;

// None without an application.
inline Tessivar::Preferences* Preferences() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->Preferences() : nullptr;
}

enum class ResponsiveStrategy : int32_t { PerAspect, PerDisplayMode };

// What such a specification doesn't name stays as it is. MissingIn tells what it names and another one doesn't.
template <class T>
concept MayLeaveOut = requires(const T& one) {
  one.MissingIn(one);
};

// Applies one of several specifications, by how large the interface is shown or by the shape of the screen, of the part
// of the screen that it lies in, or of a reference rectangle.
template <class Specification>
class ResponsiveModifier : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override {
    fields("strategy", _strategy);
    fields("reference", _reference);
    fields("aspects", _aspectSpecifications);
    fields("modes", _displayModeSpecifications);
  }

 protected:
  struct ModeSpecification {
    DisplayMode displayMode = DisplayMode::Unknown;  // for all modes that have none of their own
    Specification specification;
    void Describe(Engine::Fields& fields) {
      fields("mode", displayMode);
      specification.Describe(fields);
    }
    const Specification& Any() const { return specification; }
    static void Check(const Engine::DataValue& from, const std::vector<ModeSpecification>& all) { Compare(from, all); }
  };
  struct AspectSpecification {
    float aspect = 1;
    std::vector<ModeSpecification> displayModeSpecifications;
    Specification specification;  // for all modes, when none are listed
    void Describe(Engine::Fields& fields) {
      fields("aspect", aspect);
      fields("modes", displayModeSpecifications);
      specification.Describe(fields);
    }
    const Specification* ForCurrentMode() const {
      return displayModeSpecifications.empty() ? &specification : ForMode(displayModeSpecifications);
    }
    const Specification& Any() const {
      return displayModeSpecifications.empty() ? specification : displayModeSpecifications.front().specification;
    }
    static void Check(const Engine::DataValue& from, const std::vector<AspectSpecification>& all) {
      Compare(from, all);
      if constexpr (MayLeaveOut<Specification>) {
        for (size_t i = 0; i < all.size(); ++i) {
          // Against a default specification, MissingIn shows whether something is named here.
          // ForCurrentMode passes over this specification as soon as modes are listed, so such a
          // value would have no effect.
          auto unread = all[i].specification.MissingIn({});
          if (all[i].displayModeSpecifications.empty() || unread.empty()) continue;
          from.Items()[i].Error("\"" + std::string(unread) + "\" belongs into its modes");
        }
      }
    }
  };

  virtual void Apply(const Specification& specification) = 0;
  // Between two aspects; `share` is 0 at the lower one.
  virtual void Apply(const Specification& lower, const Specification& upper, float share) {
    // Without an override nothing is blended: a share of 0.49 takes the lower one, 0.5 already the
    // upper.
    Apply(share < 0.5f ? lower : upper);
  }

  void SetNeedsUpdate() { _needsUpdate = true; }
  void UpdateNow() {
    SetNeedsUpdate();
    OnUpdate();
  }

  void OnCreated() override {
    // ApplyForAspect takes the first aspect that is not below the current one, which needs
    // ascending order.
    std::stable_sort(_aspectSpecifications.begin(), _aspectSpecifications.end(),
                     [](auto& a, auto& b) { return a.aspect < b.aspect; });
  }
  // At once, so that nothing is seen in a wrong place; and again in the next frame, when all around has its size.
  void OnEnabled() override {
    _screenPart = Owner().template FindInParents<ScreenPart>();
    if (_screenPart) WhileEnabled(_screenPart->AspectDidChange.Subscribe(this, &ResponsiveModifier::UpdateNow));
    UpdateNow();
    SetNeedsUpdate();
    if (!Preferences()) return;
    WhileEnabled(Preferences()->AspectDidChange.Subscribe(this, &ResponsiveModifier::SetNeedsUpdate));
    WhileEnabled(Preferences()->InterfaceDisplayModeDidChange.Subscribe(this, &ResponsiveModifier::SetNeedsUpdate));
  }
  void OnUpdate() override {
    // Comes before the flag is tested, because a changed reference sets it.
    if (_strategy == ResponsiveStrategy::PerAspect && _reference) ReadReference();
    // The flag is cleared before applying, so a request made during Apply is kept for the next
    // update.
    if (!std::exchange(_needsUpdate, false)) return;
    _strategy == ResponsiveStrategy::PerAspect ? ApplyForAspect() : ApplyForMode();
  }

 private:
  void ReadReference() {
    auto size = _reference->Transform().Size();
    // While the reference has no height, the last aspect stays in force.
    if (size.y < 1e-6f) return;
    float aspect = size.x / size.y;
    // The tolerance is relative, so that rounding doesn't cause another Apply. From the initial 0,
    // a first aspect of 1.5 differs by 1.5 where only 0.0000015 is allowed, so it counts as a
    // change.
    if (std::abs(aspect - _referenceAspect) <= 1e-6f * std::max(std::abs(aspect), std::abs(_referenceAspect))) return;
    _referenceAspect = aspect;
    SetNeedsUpdate();
  }

  // All have to leave out the same: else nobody could say what holds in between.
  template <class Each>
  static void Compare(const Engine::DataValue& from, const std::vector<Each>& all) {
    if constexpr (MayLeaveOut<Specification>) {
      for (size_t i = 0; i < all.size(); ++i) {
        for (auto& other : all) {
          // The error falls on the one that names more: if A names two things and B just one of
          // them, A is reported, and only once because of the break.
          auto missing = all[i].Any().MissingIn(other.Any());
          if (missing.empty()) continue;
          from.Items()[i].Error("\"" + std::string(missing) + "\" is not named by every specification");
          break;
        }
      }
    }
  }

  // An exact match wins wherever it stands in the list. An Unknown entry serves when no mode
  // matches, the last one if there are several. Null means that nothing fits, and the callers then
  // apply nothing.
  static const Specification* ForMode(const std::vector<ModeSpecification>& specifications) {
    auto mode = Preferences() ? Preferences()->InterfaceDisplayMode() : DisplayMode::Regular;
    const Specification* fallback = nullptr;
    for (auto& one : specifications) {
      if (one.displayMode == mode) return &one.specification;
      if (one.displayMode == DisplayMode::Unknown) fallback = &one.specification;
    }
    return fallback;
  }

  static float ScreenAspect() { return Preferences() ? Preferences()->Aspect() : 1; }

  void ApplyForMode() {
    if (auto* specification = ForMode(_displayModeSpecifications)) Apply(*specification);
  }

  void ApplyForAspect() {
    if (_aspectSpecifications.empty()) return;
    // The reference goes before the surrounding ScreenPart, and that before the whole screen.
    float aspect = _reference ? _referenceAspect : _screenPart ? _screenPart->Aspect() : ScreenAspect();
    auto upper = std::find_if(_aspectSpecifications.begin(), _aspectSpecifications.end(),
                              [aspect](auto& one) { return one.aspect >= aspect; });
    bool isBetween = upper != _aspectSpecifications.begin() && upper != _aspectSpecifications.end();
    // Nothing is extrapolated: beyond either end of the list, the specification at that end holds
    // unchanged.
    if (!isBetween) {
      auto& nearest = upper == _aspectSpecifications.end() ? _aspectSpecifications.back() : *upper;
      if (auto* specification = nearest.ForCurrentMode()) Apply(*specification);
      return;
    }
    auto lower = std::prev(upper);
    auto* low = lower->ForCurrentMode();
    auto* high = upper->ForCurrentMode();
    // The lower aspect is strictly below the current one and the upper at or above it, so the
    // divisor is positive even when the list has duplicates. Between 1.2 and 2.0, an aspect of 1.4
    // gives 0.2 / 0.8 = 0.25. If one side has nothing for the mode, neither is applied.
    if (low && high) Apply(*low, *high, (aspect - lower->aspect) / (upper->aspect - lower->aspect));
  }

  ResponsiveStrategy _strategy = ResponsiveStrategy::PerDisplayMode;
  Engine::Ref<Engine::Object> _reference;
  Engine::Ref<ScreenPart> _screenPart;
  float _referenceAspect = 0;
  std::vector<AspectSpecification> _aspectSpecifications;
  std::vector<ModeSpecification> _displayModeSpecifications;
  bool _needsUpdate = true;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::ResponsiveStrategy> {
  using Strategy = Tessivar::ResponsiveStrategy;
  static constexpr std::pair<std::string_view, Strategy> kNames[] = {{"PerAspect", Strategy::PerAspect},
                                                                     {"PerDisplayMode", Strategy::PerDisplayMode}};
};

#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/drawing/CanvasGroup.h"
#include "engine/drawing/CanvasScaler.h"
#include "ui/ResponsiveModifier.h"

namespace Tessivar {

// On the root of every popup, with its canvas: sizes its panel for the device and fades it in and out.
class ResponsivePopUp : public Engine::Component {
 public:
  enum class ResponsiveScope : int32_t { Global, PerDisplayMode };
  enum class ResponsiveStrategy : int32_t { FixedSize, FillSpace };
  struct ResponsiveSettings {
    ResponsiveStrategy strategy = ResponsiveStrategy::FixedSize;
    Engine::Vec2 size{560, 400};
    void Describe(Engine::Fields& fields);
  };
  using Completion = std::function<void()>;

  Engine::Event<> OnUpdateFinished;

  Engine::Object& Container() const { return *_container; }
  // How large the panel is shown.
  float Ratio() const;
  void SetNeedsUpdate() { _needsUpdate = true; }

  // Either takes the place of the opposite fade if that is still running; its completion never runs then. Asked twice,
  // it fades once and both completions run. Without fading, the completion runs before the call returns.
  void FadeIn(Completion completion = {}) { Fade(FadeType::In, std::move(completion)); }
  void FadeOut(Completion completion = {}) { Fade(FadeType::Out, std::move(completion)); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  enum class FadeType { In, Out };
  void Fade(FadeType type, Completion completion);
  Engine::Routine RunFade(FadeType type);
  const ResponsiveSettings& Settings() const;
  void LayOut();

  Engine::Ref<Engine::Object> _container;
  ResponsiveScope _responsiveScope = ResponsiveScope::Global;
  ResponsiveSettings _globalSettings, _smallSettings, _regularSettings, _bigSettings;
  float _smallRatio = 0.9f, _regularRatio = 0.6f, _bigRatio = 0.4f;
  bool _fadeDisplay = true, _autoFadeOnEnable = true;

  Engine::Ref<Engine::CanvasScaler> _scaler;
  Engine::Vec2 _scalerReferenceResolution{0};
  Engine::Ref<Engine::CanvasGroup> _fadeGroup;
  Engine::RoutineHandle _fadeRoutine;
  std::optional<FadeType> _runningFade;
  std::vector<Completion> _fadeCompletions;
  bool _needsUpdate = false;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::ResponsivePopUp::ResponsiveScope> {
  using Scope = Tessivar::ResponsivePopUp::ResponsiveScope;
  static constexpr std::pair<std::string_view, Scope> kNames[] = {{"Global", Scope::Global},
                                                                  {"PerDisplayMode", Scope::PerDisplayMode}};
};
template <>
struct Engine::EnumNames<Tessivar::ResponsivePopUp::ResponsiveStrategy> {
  using Strategy = Tessivar::ResponsivePopUp::ResponsiveStrategy;
  static constexpr std::pair<std::string_view, Strategy> kNames[] = {{"FixedSize", Strategy::FixedSize},
                                                                     {"FillSpace", Strategy::FillSpace}};
};

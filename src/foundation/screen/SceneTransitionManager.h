#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/core/EnumNames.h"
#include "engine/core/Event.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// Replaces the scene on the screen by another: covers the old one, loads the new one beside it, and uncovers it once it
// is alone. Nothing reacts to the player meanwhile.
class SceneTransitionManager : public Engine::Component {
 public:
  enum class TransitionType : int32_t { None, FadeOut, FadeIn, FadeOutIn };

  // The duration is that of the fades, in seconds. A scene that is there already is loaded anew only when forced.
  // Refused, and false, during a transition. `whenLoaded` runs when the new scene stands, beside the old one: to hand
  // over what it is to show.
  using WhenLoaded = std::function<void(Engine::Scene&)>;
  bool DisplayScene(const std::string& sceneName, TransitionType transitionType, float transitionDuration,
                    bool forceReload, WhenLoaded whenLoaded = {});
  // Reads a scene in advance; it waits to be displayed. Refused during a transition.
  void PreLoadScene(const std::string& sceneName);

  bool IsTransitioning() const { return _isTransitioning; }
  static bool IsCurrentScene(const std::string& sceneName);

  // What the cover does; seen only during a transition.
  void StartFadeOut();
  void StartFadeIn();
  void PauseFade();
  void StopFade();

  // In this order. The new scene's objects stand, but none has started, when it did load.
  Engine::Event<std::string> SceneWillLoad;
  Engine::Event<Engine::Scene&> SceneDidLoad;
  Engine::Event<Engine::Scene&> SceneWillUnload;
  Engine::Event<Engine::Scene&> SceneDidUnload;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  bool IsInstant() const;
  void SetIsTransitioning(bool isTransitioning);

  void Load(const std::string& name, bool allowActivation);
  static Engine::Routine LogProgress(std::shared_ptr<Engine::SceneLoading> loading, std::string name);
  void OnLoaded(const std::string& name, Engine::SceneLoading& loading);
  void FinishLoading(const std::string& name);
  void TellLoaded(Engine::Scene& scene);
  void SetSceneActive(Engine::Scene& scene);
  void GoBackToActiveScene(const std::string& failedName);

  // Called once a frame: the transition's clock.
  void OnOverlay(Engine::OverlayPass& pass);
  void AdvanceFade();
  void RevealHiddenScene();

  std::map<std::string, std::shared_ptr<Engine::SceneLoading>> _loadingOperations;  // those that wait to be displayed
  bool _isTransitioning = false;
  TransitionType _transitionType = TransitionType::None;
  float _transitionSpeed = 0;  // opacity a second; may be infinite
  std::string _nextSceneName;
  WhenLoaded _whenLoaded;
  float _fadingAlpha = 0;
  int _fadingDirection = 0;  // 1: covering, 0: holding, -1: uncovering
  Engine::Color _fadingColor = Engine::kBlack;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::SceneTransitionManager::TransitionType> {
  using Type = Tessivar::SceneTransitionManager::TransitionType;
  static constexpr std::pair<std::string_view, Type> kNames[] = {
      {"None", Type::None}, {"FadeOut", Type::FadeOut}, {"FadeIn", Type::FadeIn}, {"FadeOutIn", Type::FadeOutIn}};
};

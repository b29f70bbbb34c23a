#pragma once

#include <map>
#include <memory>

#include "foundation/ApplicationSettings.h"
#include "foundation/CoreApplicationDelegate.h"
#include "foundation/FPSController.h"
#include "foundation/PlayerColor.h"
#include "hub/CommunityHubContent.h"
#include "screens/application/AssetBinder.h"
#include "ui/AudioManager.h"

namespace Tessivar {

class PlayersListsContent;

class AchievementManager;

// What belongs to this game for the whole run, beside the application: its settings, its art, its colours, its sound.
class TessivarApplicationDelegate : public CoreApplicationDelegate {
 public:
  enum CommunityHubDisplayedContentType : uint32_t {
    Empty = 0,
    LoginBanner = 1,
    UserAccount = 2,
    QuickRules = 4,
    GameLog = 8,
    Chat = 16,
    PlayersLists = 32
  };

  Engine::Asset<AssetBinder> assetBinder;
  Engine::Asset<ApplicationSettings> applicationSettings;

  static TessivarApplicationDelegate* Instance();
  static ApplicationSettings* Settings() { return Instance()->applicationSettings.Get(); }
  // Whether the user wants short animations.
  static bool FastAnimation();
  static void PlaySound(const std::string& identifier);
  // The one that the user wears. At a table the others follow in the order of the palette.
  static const PlayerColor* UserColor();

  Tessivar::AudioManager* AudioManager() const { return _audioManager.Get(); }
  const Tessivar::PlayerColorPalette& PlayerColorPalette() const { return *_playerColorPalette; }
  // None where there are no achievements.
  Tessivar::AchievementManager* AchievementManager() const { return _achievementManager.get(); }
  // Which contents the panel beside the screens has: some of the types, added up.
  void SetCommunityHubDisplayedContent(uint32_t displayedContent);
  Tessivar::PlayersListsContent* PlayersListsContent() const;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnStarted() override;
  void OnFocused(bool focused) override;
  void OnPaused(bool paused) override;

 private:
  void UpdateFullScreen();
  void CreateCommunityHubContents();
  void UpdateCommunityHubContents();
  // The account takes the place of the banner that leads to it, and gives it back.
  void OnLoginBannerDidSelectAccount();
  void OnUserAccountDidClose();
  void SetIsApplicationActive(bool isActive);

  std::unique_ptr<Tessivar::PlayerColorPalette> _playerColorPalette;
  std::unique_ptr<FPSController> _fpsController;
  Engine::Ref<Tessivar::AudioManager> _audioManager;
  std::shared_ptr<Tessivar::AchievementManager> _achievementManager;
  std::map<CommunityHubDisplayedContentType, std::unique_ptr<CommunityHubContent>> _communityHubContents;
  uint32_t _communityHubDisplayedContent = Empty;
  bool _booted = false, _isApplicationActive = false;
};

}  // namespace Tessivar

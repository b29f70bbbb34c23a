/*
 * Watches the keyboard for ten keys in a fixed order and unlocks the achievement at the last. The
 * constructor starts a routine that looks once per frame and ends when the achievement is gone or
 * unlocked.
 */
#include "progression/achievements/KonamiCode.h"

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

namespace {

using Engine::Key;
constexpr Key kCode[] = {Key::Up,    Key::Up,   Key::Down,  Key::Down, Key::Left,
                         Key::Right, Key::Left, Key::Right, Key::B,    Key::A};

}  // namespace

KonamiCode::KonamiCode(Identity identity) : TessivarAchievementSystem(std::move(identity)) {
  // Without an application there would be no next frame to wait for.
  if (!IsUnlocked() && CoreApplication::HasInstance()) CoreApplication::ExecuteRoutine(DetectKonamiCode(this));
}

Engine::Routine KonamiCode::DetectKonamiCode(Engine::Ref<KonamiCode> achievement) {
  size_t pressed = 0;
  while (achievement && !achievement->IsUnlocked()) {
    auto& input = Engine::Input::Current();
    // Frames without a new key, and keys pressed in other scenes, leave the progress as it is.
    if (input.AnyKeyWentDown() && Engine::World::Current().ActiveScene().Name() == "MainScreen") {
      // A wrong key drops the progress to 0 and does not count as a new first key: after Up, Up,
      // Up the code starts again with two more Ups.
      pressed = input.WentDown(kCode[pressed]) ? pressed + 1 : 0;
      // At 10 the loop has to end through IsUnlocked, since kCode has no key at index 10.
      if (pressed == std::size(kCode)) achievement->Unlock();
    }
    co_await Engine::NextFrame();
  }
}

}  // namespace Tessivar

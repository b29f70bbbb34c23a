/*
 * Lists the achievements of this game and creates them. Each Register call names the class that
 * decides when to unlock, then an identity of number, name and, for some, secrecy, then the
 * figures that the class takes. The classes subscribe to their events in their own constructors,
 * so nothing more is wired up here. The two game counters are members and therefore exist before
 * the first achievement is registered, an order on which the Grinding ones depend.
 */
#include "progression/achievements/TessivarAchievementManagerDelegate.h"

#include "foundation/QlorLogger.h"
#include "progression/achievements/Grinding.h"
#include "progression/achievements/KonamiCode.h"
#include "progression/achievements/PlayingAchievements.h"
#include "progression/achievements/WatchEndOfCredits.h"
#include "progression/achievements/WinningAchievements.h"

namespace Tessivar {

namespace {

// Accounts and analytics know the achievements by these names.
std::string Tag(const char* name) { return std::string("Tessivar.Achievements.") + name; }

constexpr bool kSecret = true;

}  // namespace

// The counters are built in the initializer list, hence before the body runs. With 9 solo games
// stored, the tenth end must first make the count 10 and then reach Grinding. The other way round
// Grinding would read 9 and unlock one game late.
TessivarAchievementManagerDelegate::TessivarAchievementManagerDelegate(NotificationCenter& notifCenter)
    : _soloGames(GameMode::Solo, notifCenter), _passAndPlayGames(GameMode::PassAndPlay, notifCenter) {
  QlorLogger::Info("TessivarAchievementManagerDelegate", "Register all achievements");
  using Combination = RulesEngine::Hand::Combination;
  // The plain base class subscribes to nothing, so no event of a game unlocks these four. The same
  // holds for number 737.
  Register<TessivarAchievementSystem>({70, "TSVR-Vexmoot09", kSecret});
  Register<TessivarAchievementSystem>({71, "TSVR-Vexmoot10", kSecret});
  Register<TessivarAchievementSystem>({72, "TSVR-Vexmoot11", kSecret});
  Register<TessivarAchievementSystem>({73, "TSVR-Vexmoot12", kSecret});
  // Tag puts the common prefix in front, which gives Tessivar.Achievements.GiveBackCard. Changing
  // such a name cuts the achievement off from what accounts know it by.
  Register<GiveBackCard>({718, Tag("GiveBackCard")});
  Register<WinAGame>({719, Tag("WinAGame")});
  // The figure is the highest score that still counts, so a win with exactly 50 earns this one.
  // That is also why 0 works as a limit further down.
  Register<WinAGameWithLessThanXPts>({720, Tag("WinAGameWithLessThan50Pts")}, 50);
  Register<WinAGameWithLessThanXPts>({721, Tag("WinAGameWithLessThan40Pts")}, 40);
  Register<WinAGameWithLessThanXPts>({722, Tag("WinAGameWithLessThan30Pts")}, 30);
  Register<WinAGameWithLessThanXPts>({723, Tag("WinAGameWithLessThan20Pts")}, 20);
  Register<WinAGameWithLessThanXPts>({724, Tag("WinAGameWithLessThan10Pts")}, 10);
  Register<WinAGameWithLessThanXPts>({725, Tag("WinAGameWith0Pts")}, 0);
  Register<WinWithoutPlayingSingle>({726, Tag("WinWithoutPlayingSingle")});
  // The figure is the exact number of cards that some other player still holds when the set ends,
  // not a limit.
  Register<WinSetWhileOneOpponentHasXCard>({727, Tag("WinSetWhileOpponentHas1Card")}, 1);
  Register<WinSetWhileOneOpponentHasXCard>({728, Tag("WinSetWhileOpponentHas16Cards")}, 16);
  Register<FromLastToFirstPlace>({729, Tag("FromLastToFirstPlace")});
  Register<PlayPhoenixFullHouse>({730, Tag("PlayPhoenixFullHouse")});
  // One class serves all four combinations. Each object unlocks for its own and no other.
  Register<PlayCombination>({731, Tag("PlayTessivar")}, Combination::Tessivar);
  Register<PlayCombination>({732, Tag("PlayBrakkOfFive")}, Combination::BrakkOfFive);
  Register<PlayCombination>({733, Tag("PlayBrakkOfSix")}, Combination::BrakkOfSix);
  Register<PlayCombination>({734, Tag("PlayBrakkOfSeven")}, Combination::BrakkOfSeven);
  Register<WatchEndOfCredits>({735, Tag("WatchEndOfCredits"), kSecret});
  Register<KonamiCode>({736, Tag("KonamiCode"), kSecret});
  Register<TessivarAchievementSystem>({737, Tag("PlayOnAllPlatforms"), kSecret});
  Register<Grinding>({738, Tag("Grinding_Solo_10")}, GameMode::Solo, 10);
  Register<Grinding>({739, Tag("Grinding_Solo_100")}, GameMode::Solo, 100);
  Register<Grinding>({740, Tag("Grinding_Solo_1000")}, GameMode::Solo, 1000);
  // Pass-and-play games count here, but not for the played achievements, whose modes are Solo,
  // AroundMe and Online.
  Register<Grinding>({741, Tag("Grinding_PnP_10")}, GameMode::PassAndPlay, 10);
  Register<Grinding>({742, Tag("Grinding_PnP_100")}, GameMode::PassAndPlay, 100);
  Register<Grinding>({743, Tag("Grinding_PnP_1000")}, GameMode::PassAndPlay, 1000);
  // The figure counts the beaten Brakks, without the player's own: 1 asks for two in a row, 2 for
  // three.
  Register<BetterTsvr>({744, Tag("BetterThan1Brakk")}, 1);
  Register<BetterTsvr>({745, Tag("BetterThan2Brakks")}, 2);
  Register<WinAGameSetWithOpponentsScoreGreaterThanXPts>({746, "WinASetWithOpponentsCumulatingMoreThan50"}, 50);
}

}  // namespace Tessivar

/*
 * Checks in which order notifications reach their observers and who is left out when registrations
 * change. Observers register under a name, optionally bound to one subject, and Post returns the
 * letters of the handlers in the order they ran. A notification can be posted by name alone or as
 * a derived object that carries data to an observer's method.
 */
#include "foundation/NotificationCenter.h"

#include <gtest/gtest.h>

using namespace Tessivar;

namespace {

struct ScoreNotification : Notification {
  static constexpr std::string_view kName = "ScoreNotification";
  explicit ScoreNotification(int score) : Notification(kName), score(score) {}
  int score;
};

struct Observer : Engine::Entity {
  int score = 0;
  void OnScore(const ScoreNotification& notification) { score += notification.score; }
};

struct NotificationCenterTest : testing::Test {
  NotificationCenter center;
  Observer observer, subject, other;
  std::string heard;

  NotificationHandler Hears(const std::string& text) {
    return [this, text](auto&) { heard += text; };
  }
  std::string Post(Engine::Entity* about = nullptr) {
    heard.clear();
    center.PostNotification("n", about);
    return heard;
  }
};

TEST_F(NotificationCenterTest, CallsThoseBoundToTheSubjectFirstEachInOrder) {
  center.AddObserver(&observer, "n", Hears("A"));
  center.AddObserver(&observer, "n", Hears("B"), &subject);
  // An empty handler is accepted and ignored.
  center.AddObserver(&observer, "n", nullptr);
  center.AddObserver(&observer, "n", Hears("C"));
  center.AddObserver(&observer, "n", Hears("D"), &subject);
  // B and D are bound to the subject and go first, then A and C, which hear about anything. Each
  // group keeps its order of registration.
  EXPECT_EQ(Post(&subject), "BDAC");
  EXPECT_EQ(Post(&other), "AC");
  EXPECT_EQ(Post(), "AC");

  // Removing with a subject takes away just the handlers bound to it, B and D here. A and C stay
  // until the removal without a subject.
  center.RemoveObserver(&observer, "n", &subject);
  EXPECT_FALSE(center.HasObserver(&observer, "n", &subject));
  EXPECT_EQ(Post(&subject), "AC");
  center.RemoveObserver(&observer, "n");
  EXPECT_FALSE(center.HasObserver(&observer, "n"));
  EXPECT_EQ(Post(&subject), "");
}

TEST_F(NotificationCenterTest, ReachesWhoIsLeftWhenHandlersRemoveAndDestroy) {
  auto victim = std::make_unique<Observer>();
  // Runs in the middle of a post. It removes the registrations of its own observer, itself
  // included, and destroys another observer, so the center must check who is still there before
  // each call.
  center.AddObserver(&observer, "n", [&](auto&) {
    center.RemoveObserver(&observer);
    victim.reset();
  });
  center.AddObserver(&observer, "n", Hears("removed"));
  center.AddObserver(victim.get(), "n", Hears("destroyed"));
  center.AddObserver(&other, "n", Hears("left"));
  EXPECT_EQ(Post(), "left");
}

TEST_F(NotificationCenterTest, HandsDerivedNotificationsToMethods) {
  center.AddObserver(&observer, "ScoreNotification", &Observer::OnScore);
  // The same method registered twice is called twice: 7 + 7 = 14.
  center.AddObserver(&observer, "ScoreNotification", &Observer::OnScore);
  center.PostNotification(ScoreNotification(7));
  // This notification has the right name but is not a ScoreNotification, so the method is not
  // called and the sum stays 14.
  center.PostNotification(ScoreNotification::kName);
  EXPECT_EQ(observer.score, 14);
}

}  // namespace

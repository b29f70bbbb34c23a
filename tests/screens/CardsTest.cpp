/*
 * Checks how cards are drawn, laid out, selected and moved. The mesh tests compare generated
 * points and triangles with worked-out values. The fixture's tests give a HandDisplay hands built
 * from the deck and watch which views it adds, keeps and removes, how closely they lie, and how
 * long flights last. A change to a hand reaches the views with the next step or an explicit
 * refresh, so the tests step before they look.
 */
#include <gtest/gtest.h>

#include "screens/cards/CardAnimationsController.h"
#include "screens/cards/CardSelector.h"
#include "screens/cards/HandLayout.h"
#include "screens/cards/MeshGenerator.h"
#include "screens/seats/PlayerController.h"
#include "tests/support/TablePlayer.h"
#include "ui/AnimationManager.h"

using namespace Tessivar;
using RulesEngine::CardSet;
using RulesEngine::Hand;
using RulesEngine::kCards;

namespace {

// Writes x and z of a range of vertices as text, rounded to four decimals so that float noise does
// not show. The range must lie within the mesh.
std::string PointsOf(const Engine::Mesh& mesh, size_t first, size_t count) {
  std::string text;
  for (size_t i = first; i < first + count; ++i) {
    char point[64];
    // Adding 0.0 turns a negative zero into a plain one: -0.00001 rounds to -0 and would otherwise
    // be printed as "-0".
    std::snprintf(point, sizeof point, "(%g, %g) ", std::round(mesh.Vertices()[i].x * 1e4) / 1e4 + 0.0,
                  std::round(mesh.Vertices()[i].z * 1e4) / 1e4 + 0.0);
    text += point;
  }
  return text;
}

TEST(MeshGeneratorTest, MakesFlatShapesThatFaceUp) {
  Engine::Mesh mesh;
  // The 2 by 3 shape reaches from -1 to 1 and from -1.5 to 1.5. With radius 0.5 and one segment,
  // each corner has two points, such as (1, 1) and (0.5, 1.5). That makes 8 points and 8 - 2 = 6
  // triangles.
  MeshGenerator::GenerateRoundRectMesh(mesh, 2, 3, 0.5f, 1, {0, 0, 1, 1});
  EXPECT_EQ(PointsOf(mesh, 0, 8), "(1, 1) (0.5, 1.5) (-0.5, 1.5) (-1, 1) (-1, -1) (-0.5, -1.5) (0.5, -1.5) (1, -1) ");
  std::vector<uint32_t> triangles{3, 0, 7, 4, 3, 7, 1, 0, 2, 3, 2, 0, 5, 4, 6, 7, 6, 4};
  EXPECT_EQ(mesh.Triangles(), triangles);

  // The inner ring follows the 8 outer points, moved in by the stroke: (1, 1) becomes (0.9, 1),
  // and the radius returned is 0.5 - 0.1 = 0.4. The mesh is used again, so the old texture
  // coordinates have to be gone. A stroke as wide as the radius returns 0.5, not 0.
  float inner = MeshGenerator::GenerateRoundRectStrokeMesh(mesh, 2, 3, 0.1f, 0.5f, 1, {});
  EXPECT_FLOAT_EQ(inner, 0.4f);
  EXPECT_EQ(PointsOf(mesh, 8, 2), "(0.9, 1) (0.5, 1.4) ");
  EXPECT_TRUE(mesh.Uvs().empty());
  EXPECT_FLOAT_EQ(MeshGenerator::GenerateRoundRectStrokeMesh(mesh, 2, 3, 0.5f, 0.5f, 1, {}), 0.5f);  // a thick one

  using Corner = MeshGenerator::Corner;
  // This shape starts at its top left corner and extends to x = 2 and z = -3. The first point lies
  // at x = 0.5, a quarter of the width, hence the coordinate 0.25.
  MeshGenerator::GenerateOneRoundedCornerRectMesh(mesh, Corner::TopLeft, 2, 3, 0.5f, 1, {0, 0, 1, 1});
  EXPECT_EQ(PointsOf(mesh, 0, 8), "(0.5, 0) (0, -0.5) (0, -3) (0.5, -3) (2, -3) (2, -0.5) (2, 0) (0.5, -0.5) ");
  EXPECT_NEAR(mesh.Uvs()[0].x, 0.25f, 1e-5f);

  MeshGenerator::GenerateOneRoundedCornerRectMesh(mesh, Corner::TopRight, 2, 3, 0.5f, 3, {});
  for (size_t i = 0; i < mesh.Triangles().size(); i += 3) {
    auto corner = [&](size_t k) { return mesh.Vertices()[mesh.Triangles()[i + k]]; };
    // A positive y of the cross product means that the triangle's corners run the way that makes
    // it face up.
    EXPECT_GT(glm::cross(corner(1) - corner(0), corner(2) - corner(0)).y, 0);
  }
}

struct HandDisplayTest : testing::Test {
  TablePlayer table;
  HandDisplay& display = table.driver.Get<HandDisplay>("hand");
  std::vector<std::string> story;

  HandDisplayTest() {
    table.driver.Step();
    table.Screen().SetGameController(nullptr);
    display.HandDisplayWillRemoveCardControllers.Subscribe(&display, [this](auto& views) { Tell("-", views); });
    display.HandDisplayDidAddCardControllers.Subscribe(&display, [this](auto& views) { Tell("+", views); });
  }
  // Adds one line to the story per event, for instance "- 2 5" when the views of cards 2 and 5 are
  // about to go.
  void Tell(std::string text, const HandDisplay::CardControllers& views) {
    for (auto* view : views) text += " " + std::to_string(view->Card()->identifier);
    story.push_back(text);
  }
  static std::shared_ptr<Hand> HandOf(std::initializer_list<int> cards) {
    auto hand = std::make_shared<Hand>();
    for (int card : cards) hand->AddCard(&kCards[static_cast<size_t>(card)]);
    return hand;
  }
  using Story = std::vector<std::string>;
};

TEST_F(HandDisplayTest, KeepsTheViewsOfCardsThatStay) {
  auto hand = HandOf({1, 2, 3, 4, 5, 6});
  display.SetHand(hand);
  table.driver.Step();
  auto views = display.AllCardControllers();
  // Becomes null when the view is destroyed. The plain pointer in views[1] must not be used after
  // that, while views[0] stays valid because card 1 stays in the hand.
  Engine::Ref<CardController> second = views[1];
  hand->RemoveCards(CardSet(&kCards[2]) | CardSet(&kCards[5]));
  table.driver.Step();
  hand->AddCard(&kCards[40]);
  hand->AddCard(&kCards[0]);
  table.driver.Step();
  // The two cards were added separately before one step, and the display reports them together and
  // in order. Card 0 goes in front, which moves the view of card 1 to place 1.
  EXPECT_EQ(story, (Story{"+ 1 2 3 4 5 6", "- 2 5", "+ 0 40"}));
  EXPECT_EQ(second, nullptr);
  EXPECT_EQ(display.AllCardControllers()[1], views[0]);
}

TEST_F(HandDisplayTest, TakesViewsThatAreHandedIn) {
  display.SetHand(HandOf({1, 2}));
  table.driver.Step();
  CardController* kept = nullptr;
  // The event comes before the removal, so a listener can save a view by giving it another parent.
  display.HandDisplayWillRemoveCardControllers.Subscribe(&display, [&](auto& views) {
    kept = views.front();
    kept->Owner().SetParent(&table.Screen().Owner());
  });
  display.SetHand(HandOf({1}));
  display.Refresh();
  ASSERT_TRUE(kept);
  display.SetHand(HandOf({1, 2}));
  // The provider hands back the saved view for its own card and null for others; the display must
  // take that view instead of making a new one.
  display.UpdateWithCardControllerProvider([&](auto* card) { return card == kept->Card() ? kept : nullptr; });
  EXPECT_EQ(display.AllCardControllers()[1], kept);
}

TEST_F(HandDisplayTest, FollowsWhatChangedWhileItWasSwitchedOff) {
  auto hand = HandOf({1, 2});
  display.Owner().SetActive(false);
  display.SetHand(hand);
  display.Owner().SetActive(true);
  table.driver.Step();
  display.Owner().SetActive(false);
  hand->AddCard(&kCards[3]);
  display.Owner().SetActive(true);
  table.driver.Step();
  EXPECT_EQ(display.AllCardControllers().size(), 3u);

  auto places = [&] {
    std::vector<float> all;
    for (auto* view : display.AllCardControllers()) all.push_back(view->Transform().LocalPosition().x);
    return all;
  };
  display.Owner().SetActive(false);
  hand->SetCards(*HandOf({3, 7, 20, 40}));
  display.Owner().SetActive(true);
  table.driver.Step();
  // Places after a single frame. If the change were animated, the views would still be moving and
  // the places 20 frames later would differ.
  auto atOnce = places();
  table.driver.Step(20);
  EXPECT_EQ(places(), atOnce) << "a change that nobody saw is not played";
  display.SetHand(nullptr);
  // A display that lets go of a hand must not stay subscribed to it, since the hand may live
  // longer.
  EXPECT_FALSE(hand->HandDidChange().HasSubscribers());
}

TEST_F(HandDisplayTest, ClosesUpAndTiltsWhenThereIsLittleRoom) {
  display.SetHand(HandOf({1, 2}));
  table.driver.Step(2);
  auto views = display.AllCardControllers();
  // A card is 250 units wide before scaling. Two cards have room enough, so they lie 1.04 widths
  // apart, with a gap of 4 percent and no overlap.
  float width = 250 * views[0]->Transform().LocalScale().x;
  EXPECT_NEAR(views[1]->Transform().LocalPosition().x - views[0]->Transform().LocalPosition().x, width * 1.04f, 0.1f);
  EXPECT_EQ(views[0]->overlapRatio, 0);

  display.SetHand(nullptr);
  auto many = std::make_shared<Hand>();
  for (size_t i = 0; i < 17; ++i) many->AddCard(&kCards[i]);
  display.SetHand(many);
  table.driver.Step(2);
  views = display.AllCardControllers();
  EXPECT_EQ(views[0]->overlapRatio, 1);
  EXPECT_NE(views[0]->Transform().LocalEulerAngles().y, 0);
  auto place = table.driver.PixelsOf(display.Owner());
  // The centres of the outer cards, not their edges, have to stay within the display.
  EXPECT_GE(table.driver.PixelsOf(views.front()->Owner()).Center().x, place.x);
  EXPECT_LE(table.driver.PixelsOf(views.back()->Owner()).Center().x, place.Right());
}

TEST_F(HandDisplayTest, WhereOneCardFitsAllLieOnTopOfEachOther) {
  table.driver.Step();  // the screen has placed it
  // The width of a single card leaves no distance to spread over: the cards share one place, lie
  // flat and count as fully covered.
  display.Transform().SetSize({250, 350});
  display.SetHand(HandOf({1, 2}));
  table.driver.Step(2);
  for (auto* view : display.AllCardControllers()) {
    EXPECT_EQ(view->Transform().LocalPosition().x, 0);
    EXPECT_EQ(view->Transform().LocalEulerAngles().y, 0);
    EXPECT_EQ(view->overlapRatio, 1);
  }
}

TEST_F(HandDisplayTest, IndexesGrowAsCardsAreCovered) {
  display.SetHand(HandOf({1, 40}));
  table.driver.Step(2);
  auto& view = *display.AllCardControllers()[1];
  auto scaleOf = [&](const char* corner) {
    return view.Root()->FindChild(std::string("corners/") + corner)->Transform().LocalScale().x;
  };
  EXPECT_EQ(scaleOf("topLeft"), 1);
  EXPECT_EQ(scaleOf("bottomRight"), 1);
  // Fifteen more cards make 17. The view of card 40 is kept, so the reference to it stays valid
  // while its upper index doubles and its lower one shrinks to nothing.
  for (int card : {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16}) display.Hand()->AddCard(&kCards[card]);
  table.driver.Step(60);
  EXPECT_NEAR(scaleOf("topLeft"), 2, 0.01f);
  EXPECT_NEAR(scaleOf("bottomRight"), 0, 0.01f);
}

TEST_F(HandDisplayTest, CardsAreSelectedByKeysWhileTheyAreInTheHand) {
  display.SetHand(HandOf({1, 2}));
  display.SetSelection(HandOf({}));
  table.driver.Step(2);
  auto& selector = *display.Owner().Find<CardSelector>();
  selector.CardSelectionDidChange.Subscribe(&selector, [this](auto&, auto* card, bool isSelected) {
    story.push_back((isSelected ? "up " : "down ") + std::to_string(card->identifier));
  });
  // Forgets the additions that the fixture has recorded, so that just the selector's events are
  // compared.
  story.clear();
  auto& view = *display.AllCardControllers()[1];
  view.OnSubmitted();
  view.OnSubmitted();
  // Without a selection to change, the third key press must not report anything.
  display.SetSelection(nullptr);
  view.OnSubmitted();
  EXPECT_EQ(story, (Story{"up 2", "down 2"}));
}

TEST(CardFocusTest, KeysGoFromCardToCardThoughSomeAreRaised) {
  TablePlayer table;
  ASSERT_TRUE(table.PlayUntil([&] { return table.CanPress("nextButton"); }));
  auto& display = table.driver.Get<HandDisplay>("hand");
  display.Selection()->Clear();
  table.driver.Step(10);
  auto views = display.AllCardControllers();
  auto focused = [&] {
    // The result is an index into the views, or their number if the focus is not on a card.
    auto isFocused = [](auto* view) { return &view->Owner() == Engine::EventSystem::Current()->Selected(); };
    return std::find_if(views.begin(), views.end(), isFocused) - views.begin();
  };
  for (int i = 0; i < 3; ++i) {  // the first one begins at the hand
    table.driver.Press("Right");
    table.driver.Step(5);
  }
  auto first = focused();
  ASSERT_EQ(first, 2);
  table.driver.Press("Enter");
  table.driver.Step(10);
  EXPECT_TRUE(display.Selection()->Contains(views[static_cast<size_t>(first)]->Card()));
  // With card 2 raised, the focus goes 2, 1, 0, 1, 2. The key is chosen by comparing the goal with
  // the present place, before it is pressed.
  for (long expected : {first - 1, first - 2, first - 1, first}) {
    table.driver.Press(expected < focused() ? "Left" : "Right");
    table.driver.Step(5);
    EXPECT_EQ(focused(), expected);
  }
}

// Cards fly as long as the game is meant to wait for them, and leave nothing in the air.
TEST_F(HandDisplayTest, CardsTakeTheirTimeToCrossTheTable) {
  auto& flights = *table.driver.Find("flights");
  auto& animations = *flights.Find<CardAnimationsController>();
  auto& manager = *table.Screen().Owner().Find<Tessivar::AnimationManager>();
  auto seat = [&](const char* name) -> PlayerController& { return *table.driver.Find(name)->Find<PlayerController>(); };
  display.SetHand(HandOf({1, 2, 3}));
  auto* card = &kCards[40];
  size_t received = 0;
  auto receive = [&](const HandDisplay::CardControllers& views) { received += views.size(); };

  struct Case {
    const char* name;
    float seconds, fastSeconds;
    // Called anew for each run, after the speed has been set, because an animation cannot be
    // shared between the two passes.
    std::function<CardAnimationsController::Animation()> make;
  };
  const Case kCases[] = {
      {"play", 1, 0.5f,
       [&] {
         return animations.MakePlayerControllerPlayHandAnimation(seat("seat1"), *HandOf({1, 2}), receive);
       }},
      {"give", 2, 0.5f,
       [&] {
         return animations.MakeCardGivingFromLocalPlayerToPlayerControllerAnimation(
             display.InstantiateCard(card, display.Owner()), seat("seat2"), nullptr);
       }},
      {"receive", 1.5f, 0,
       [&] {
         return animations.MakeCardGivingFromPlayerControllerToLocalPlayerAnimation(seat("seat3"), card, receive);
       }},
      {"watch", 2, 2,
       [&] {
         return animations.MakeCardGivingFromPlayerControllerToPlayerControllerAnimation(seat("seat1"), seat("seat2"),
                                                                                         card, receive);
       }},
      {"disappear", 0.45f, 0, [&] { return animations.MakeHandDisappearAnimation(display); }},
  };
  constexpr float kStep = 0.02f;
  table.driver.SetStep(kStep);
  table.driver.Step(2);
  for (bool isFast : {false, true}) {
    table.SetFast(isFast);
    for (auto& [name, seconds, fastSeconds, make] : kCases) {
      manager.QueueAnimation(make());
      int frames = 0;
      // Counts frames until the queue is empty. The limit of 200 frames, or 4 seconds, is twice
      // the longest flight, so a stuck one fails the check instead of hanging.
      for (; !manager.IsEmpty(manager.QueuedAnimation) && frames < 200; ++frames) table.driver.Step();
      EXPECT_NEAR(static_cast<float>(frames) * kStep, isFast ? fastSeconds : seconds, 0.13f) << name << isFast;
      table.driver.Step();
      EXPECT_EQ(flights.ChildCount(), 0u) << name;
    }
  }
  // Per pass, "play" delivers 2 cards and "receive" and "watch" 1 each; the other two have no
  // receiver. Two passes make 8.
  EXPECT_EQ(received, 8u);
}

TEST(CardFlightTest, NoCardStaysInTheAirWhenAnotherGameIsShown) {
  TablePlayer table;
  auto& flights = *table.driver.Find("flights");
  ASSERT_TRUE(table.PlayUntil([&] { return flights.ChildCount() > 0; }));
  // The game is taken away while at least one card is in flight.
  table.Screen().SetGameController(nullptr);
  table.driver.Step();
  EXPECT_EQ(flights.ChildCount(), 0u);
}

}  // namespace

/*
 * Checks the small helpers: text and number formatting, list functions, comparisons, email checks,
 * easing curves, the record builder and the state machine. Most tests compare plain results, with
 * the edge cases next to the usual ones. The builder test defines a record of its own to show how
 * validation and creation work together, and the state machine test gathers the calls of its
 * actions in one string to check their order.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <deque>
#include <string>
#include <vector>

#include "foundation/Builder.h"
#include "foundation/ColorExtension.h"
#include "foundation/Ease.h"
#include "foundation/EmailFormatValidator.h"
#include "foundation/Format.h"
#include "foundation/FormatText.h"
#include "foundation/LinqExtensions.h"
#include "foundation/ListExtension.h"
#include "foundation/MathUtils.h"
#include "foundation/StateMachine.h"
#include "foundation/TimeExtensions.h"

using namespace Tessivar;

namespace {

TEST(FormatText, FillsNumberedPlacesAndKeepsOtherBraces) {
  EXPECT_EQ(FormatText("{1} of {0}, {1}", 7, "x"), "x of 7, x");
  // There is no argument 2, "a" is not a number and the last braces are not closed, so all of them
  // stay as written.
  EXPECT_EQ(FormatText("{2} {a} {0 {", 1), "{2} {a} {0 {");
  // Inserted text is not searched for places again, so the "{1}" from the first argument remains.
  EXPECT_EQ(FormatText("{0}{1}", "{1}", "y"), "{1}y");
}

TEST(Format, WritesHexadecimal) {
  EXPECT_EQ(Format::HexStringFromUInt64(0), "0");
  EXPECT_EQ(Format::HexStringFromString("4096"), "1000");
  // The last text is 2 to the power of 64, one more than 64 bits can hold.
  for (auto bad : {"", "-1", "12x", "18446744073709551616"}) {
    EXPECT_THROW(Format::HexStringFromString(bad), std::invalid_argument) << bad;
  }
}

TEST(ListExtension, TakesEndsOfListsThatMayBeEmpty) {
  std::deque<int> numbers{1, 2, 3};
  EXPECT_EQ(ListExtension::RemoveFirst(numbers), 1);
  EXPECT_EQ(ListExtension::RemoveLast(numbers), 3);
  // Just the 2 is left, so it is both first and last.
  EXPECT_EQ(ListExtension::First(numbers), ListExtension::Last(numbers));
  std::vector<const char*> none;
  // An empty list gives null for pointers and nullopt for other values.
  EXPECT_EQ(ListExtension::RemoveLast(none), nullptr);
  EXPECT_EQ(ListExtension::First(std::vector<std::string>()), std::nullopt);
}

TEST(ListExtension, AddsWithWrapAroundAndNeverFindsLessThanMinusOne) {
  // For plain numbers the search starts at -1, so smaller ones are not found. With optional
  // elements, empty ones are skipped and -7 can win.
  EXPECT_EQ(ListExtension::Max(std::vector<int32_t>{-5, -7}), -1);
  EXPECT_EQ(ListExtension::Max(std::vector<int32_t>{3, 9}), 9);
  EXPECT_EQ(ListExtension::Max(std::vector<std::optional<int32_t>>{{}, -7}), -7);
  EXPECT_EQ(ListExtension::Sum(std::vector<int32_t>{INT32_MAX, 1}), INT32_MIN);
}

TEST(LinqExtensions, FindsWhatOnlyOneOfTwoListsHas) {
  using List = std::vector<int>;
  // The items missing from the second list come first, then those missing from the first. The
  // repeated 2 appears once.
  EXPECT_EQ(LinqExtensions::Diff(List{1, 2, 2, 3}, List{3, 4}), (List{1, 2, 4}));
  // Compares last digits: 1 matches 11, which leaves 2 and 3.
  EXPECT_EQ(LinqExtensions::Diff(List{1, 2}, List{11, 3}, [](int a, int b) { return a % 10 == b % 10; }), (List{2, 3}));
}

TEST(MathUtils, ComparesInSinglePrecision) {
  // As floats, 1.1f - 1.0f is slightly more than 0.1f. The next line shows that a difference equal
  // to the tolerance still counts as close.
  EXPECT_FALSE(MathUtils::Approximately(1.0f, 1.1f, 0.1f));
  EXPECT_TRUE(MathUtils::Approximately(1.0f, 1.5f, 0.5f));
  EXPECT_TRUE(MathUtils::Approximately(0, 0, 0));
  EXPECT_FALSE(MathUtils::Approximately(NAN, NAN, 1));
  EXPECT_FALSE(MathUtils::Approximately(Engine::Vec2(1, 2), Engine::Vec2(1, 3), 0.5f));
}

TEST(Extensions, WriteColorsAndTimes) {
  // Components are limited to 0 through 1, so -1 gives 00 and 2 gives FF. 0.5 * 255 = 127.5 is
  // rounded up to 128, which is 80.
  EXPECT_EQ(ColorExtension::ToHex({1, 0.5f, -1, 2}, false), "FF8000");
  EXPECT_EQ(ColorExtension::ToHex({0, 0, 0, 0.2f}, true), "00000033");
  // 604800 seconds are one week and 61 are a minute and a second. The zero hours are left out.
  EXPECT_EQ(TimeSpanExtension::ToStringExtended(std::chrono::seconds(604800 + 2 * 86400 + 61)),
            "1 week 2 days 1 minute 1 second");
}

TEST(EmailFormatValidator, TellsAddressesFromOtherTexts) {
  // A quoted name may hold spaces and an @. Numbers in brackets are judged by their count of
  // digits, so 333 passes here and 4444 fails below.
  for (auto good : {"jo.ann+tag@mail.example.org", "a@ab.de", "\"any @ thing\"@ab.de", "a_b'c1@x-y.zz.museum",
                    "a@[1.22.333.4]", "zoé1@bébé2.fr"}) {
    EXPECT_TRUE(EmailFormatValidator::IsValidEmail(good)) << good;
  }
  // Among these are a domain part of one letter, a last part of seven letters where "museum" with
  // six passes, and stray spaces at the end.
  for (auto bad :
       {"", "@", "a", "a..b@ab.de", "a.@ab.de", ".a@ab.de", "a@b.de", "a@ab", "a@ab.example", "a@ab..de", "a@ab.d3",
        "a b@ab.de", "a@ab.de ", "a@[1.2.3]", "a@[1.2.3.4444]", "\"\"@ab.de", "a@@ab.de", "a@-b.de", "é@ab.de"}) {
    EXPECT_FALSE(EmailFormatValidator::IsValidEmail(bad)) << bad;
  }
  // A text of 1048576 characters must be refused without exhausting the stack.
  EXPECT_FALSE(EmailFormatValidator::IsValidEmail(std::string(1 << 20, 'a')));
}

TEST(Ease, GoesFromStartToEndOnItsCurve) {
  for (int type = 0; type <= 18; ++type) {
    auto ease = Ease::FromType(EaseType(type));
    EXPECT_NEAR(ease(0), 0, 0.001) << type;
    EXPECT_NEAR(ease(1), 1, 0.001) << type;
  }
  // Values at a quarter of the way: QuadIn gives 0.25 * 0.25 = 0.0625 and QuadOut 1 - 0.75 * 0.75
  // = 0.4375. BackIn first swings below zero, and an unknown type is linear.
  std::pair<EaseType, float> quarters[] = {{EaseType::QuadIn, 0.0625f},       {EaseType::QuadOut, 0.4375f},
                                           {EaseType::QuadInOut, 0.125f},     {EaseType::BackIn, -0.0641366f},
                                           {EaseType::ExpoIn, 0.00552427f},   {EaseType::SineInOut, 0.146447f},
                                           {EaseType::ElasticOut, 0.911612f}, {EaseType(77), 0.25f}};
  for (auto& [type, value] : quarters) EXPECT_NEAR(Ease::FromType(type)(0.25f), value, 1e-6) << int(type);
}

class Account {
 public:
  const std::string name;

  class Builder : public Tessivar::Builder<Account> {
   public:
    std::string name;

   private:
    // An empty list means that the record is valid.
    std::vector<BuilderErrors> Validate() const override {
      if (!name.empty()) return {};
      return {{"name", "empty"}};
    }
    std::shared_ptr<const Account> Create() const override {
      // The constructor is private, and this nested class may call it while std::make_shared could
      // not.
      return std::shared_ptr<const Account>(new Account(*this));
    }
  };

 private:
  explicit Account(const Builder& builder) : name(builder.name) {}
};

TEST(Builder, MakesRecordsThatAreValidWhenAskedTo) {
  Account::Builder builder;
  auto refused = builder.Build(true);
  ASSERT_TRUE(refused.HasError());
  EXPECT_EQ(refused.Error()->front().ToString(), "'name' field is badly formatted. The reason is 'empty'");
  // Without validation even a record with an empty name is made.
  EXPECT_FALSE(builder.Build(false).HasError());
  builder.name = "Jo";
  EXPECT_EQ((*builder.Build(true).Value())->name, "Jo");
}

TEST(StateMachine, TakesTheFirstTransitionWhoseConditionHolds) {
  std::string story;
  StateMachine machine;
  // Keeps a reference to the story and the pointer to the text, which is a literal and so outlives
  // the machine.
  auto tells = [&](const char* text) { return [&story, text] { story += text; }; };
  auto* idle = machine.AddActionState("idle", {}, tells("idles "), tells("leaves "));
  auto* busy = machine.AddActionState("busy", tells("enters "), tells("works "));
  auto* lost = machine.AddActionState("lost");
  machine.CurrentState = idle;
  auto always = [] { return true; };
  machine.AddTransition(idle, busy, always);
  // Its condition holds as well, but the transition added earlier wins, so "lost" is not entered.
  machine.AddTransition(idle, lost, always);
  machine.Update();
  // Set by the switch to busy and cleared once busy has had an update of its own.
  EXPECT_TRUE(machine.FirstUpdate);
  EXPECT_EQ(machine.PreviousState, idle);
  // Names no source state, so it also applies while busy is current. Leading to the current state
  // it must not enter it again, and "enters" appears once in the story.
  machine.AddTransition(busy, always);
  machine.Update();
  EXPECT_EQ(machine.CurrentState, busy);
  EXPECT_FALSE(machine.FirstUpdate);
  EXPECT_EQ(story, "idles leaves enters works ");
}

}  // namespace

/*
 * Checks how objects and protobuf messages are turned into JSON or text with secret fields left
 * out. Plain types offer their members through VisitMembers, while messages are read by their own
 * fields. The last test checks that a message can tell an id of zero from no id.
 */
#include "foundation/Reflection.h"

#include <gtest/gtest.h>

#include "game.pb.h"

using namespace Tessivar;

namespace {

struct Inner {
  int number = 1;
  // Left out of the dumps because its name contains the filter word "Token".
  std::string accessToken = "t";
  template <class Visit>
  void VisitMembers(Visit&& member) const {
    member("number", number);
    member("accessToken", accessToken);
  }
};

struct Outer {
  std::vector<int> numbers{1, 2};
  std::vector<Inner> inners{{}};
  const Inner* none = nullptr;
  template <class Visit>
  void VisitMembers(Visit&& member) const {
    member("numbers", numbers);
    member("inners", inners);
    member("none", none);
    // A member may be a function that computes its value. When it throws, a fixed text takes its
    // place and the rest of the dump goes on.
    member("Broken", []() -> int { throw std::runtime_error("no"); });
  }
};

TEST(Reflection, DumpsObjectsDownToADepth) {
  auto dump = [](const auto& object, unsigned depth) {
    return Reflection::HashtableFromObject(object, {"Token"}, depth).dump();
  };
  EXPECT_EQ(dump(Outer(), 30),
            R"({"numbers":[1,2],"inners":{"0":{"number":1}},"none":null,"Broken":"failed to parse"})");
  // The outer object uses one level and the list the second, so the inner object becomes null.
  // Plain numbers in a list are still written.
  EXPECT_EQ(dump(Outer(), 2), R"({"numbers":[1,2],"inners":{"0":null},"none":null,"Broken":"failed to parse"})");
  EXPECT_EQ(dump(Outer(), 0), "null");
  // A value that is not an object is put under the key "array".
  EXPECT_EQ(dump(5, 1), R"({"array":5})");
}

TEST(Reflection, KeepsSecretsOfMessagesAtEveryDepth) {
  com::velmarch::Player player;
  player.set_name("Jo");
  player.set_w_w_w_id(0);
  player.mutable_avatar()->set_image("secret.png");
  player.mutable_avatar()->set_id(7);
  player.add_ranks()->set_name("secret");
  std::string text = Reflection::PrettyPrintFromMessage(player, {"image", "name", "rights"});
  // The filter works inside nested messages too: the avatar loses its image, and the rank, which
  // had just a name, becomes {}. Top-level fields that were not set are listed with their
  // defaults.
  EXPECT_EQ(text,
            "#2 id - 0\n#5 karma - 0\n#7 rank_score - 0.0\n#9 w_w_w_id - 0\n#10 rank - 0\n#11 nb_games - 0\n"
            "#12 banned - false\n#13 blocked - false\n#14 avatar - {\"id\":7}\n#15 language - 0\n#16 tz - \n"
            "#17 ranks - [{}]\n");
  EXPECT_EQ(Reflection::HashtableFromMessage(player.avatar(), {"image"}).dump(), R"({"id":7,"location":""})");
}

TEST(PlayerMessages, TellAnUnsetIdFromZero) {
  com::velmarch::Player player, copy;
  EXPECT_EQ(player.SerializeAsString(), "");
  player.set_id(0);
  // Field 2 as a varint has the tag 2 * 8 + 0 = 0x10, followed by the value 0. The length is given
  // because the text would otherwise end at the zero byte.
  EXPECT_EQ(player.SerializeAsString(), std::string("\x10\0", 2));
  copy.ParseFromString(player.SerializeAsString());
  EXPECT_EQ(copy.local_case(), com::velmarch::Player::kId);
}

}  // namespace

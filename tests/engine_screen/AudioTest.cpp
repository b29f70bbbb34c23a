/*
 * Checks audio players and mixer groups against the engine's clock, with log lines gathered for
 * comparison. The fixture's driver advances 0.1 seconds a step, so 1000 steps stand for 100
 * seconds.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "engine/audio/AudioPlayer.h"
#include "engine/core/Log.h"
#include "tests/support/AppDriver.h"

using namespace Engine;

namespace {

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    _oldSink = Log::SetSink([this](auto, auto text) { lines.emplace_back(text); });
  }
  // The members, the driver among them, are destroyed after this, when no sink may write to lines
  // any more.
  ~AudioTest() override { Log::SetSink(_oldSink); }

  AudioPlayer& AddPlayer(const std::string& clip) {
    auto& player = Object::Create("Player").Add<AudioPlayer>();
    player.SetClip(AudioClip(clip));
    return player;
  }

  std::vector<std::string> lines;
  AppDriver driver{{.step = 0.1f}};

 private:
  Log::Sink _oldSink;
};

TEST_F(AudioTest, PlayersFollowTheEnginesClock) {
  auto& once = AddPlayer("play-button");
  auto& delayed = AddPlayer("wood-panel-closing");
  auto& music = AddPlayer("menu-music");
  EXPECT_NEAR(AudioClip("menu-music").Length(), 80, 0.01);
  music.SetLooping(true);
  EXPECT_FALSE(once.IsPlaying());
  once.Play();
  music.Play();
  delayed.PlayDelayed(5);
  EXPECT_TRUE(once.IsPlaying());
  driver.Step(10);
  EXPECT_FALSE(once.IsPlaying());
  // With the 10 steps before, this makes 50, or the 5 seconds of the delay: waiting already counts
  // as playing. The clip itself ends within the next second.
  driver.Step(40);
  EXPECT_TRUE(delayed.IsPlaying()) << "about to start";
  driver.Step(10);
  EXPECT_FALSE(delayed.IsPlaying());
  // Longer than the 80 seconds of the clip, so only looping keeps it playing.
  driver.Step(1000);
  EXPECT_TRUE(music.IsPlaying());

  music.Owner().SetActive(false);
  EXPECT_FALSE(music.IsPlaying());
  EXPECT_THAT(lines, testing::IsEmpty());
}

TEST_F(AudioTest, MissingAndBrokenSoundsAreSilentAndToldOnce) {
  for (int i = 0; i < 2; ++i) {
    auto& player = AddPlayer("no-such-sound");
    player.Play();
    EXPECT_FALSE(player.IsPlaying());
  }
  // Two players share the missing clip but leave one message.
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("sounds/no-such-sound.ogg")));
}

TEST_F(AudioTest, MixerGroupsAreFoundByPathAndSetByParameter) {
  auto mixer = DataAsset::Load<AudioMixer>("AudioMixer");
  ASSERT_TRUE(mixer);
  auto groups = mixer->FindMatchingGroups("Music");
  ASSERT_EQ(groups.size(), 1u);
  EXPECT_EQ(groups[0]->Gain(), 1);
  EXPECT_TRUE(mixer->SetParameter("MusicVolume", -20));
  // -20 decibels are a factor of 10^(-20/20) = 0.1.
  EXPECT_NEAR(groups[0]->Gain(), 0.1, 1e-6);
  mixer->SetParameter("MusicVolume", AudioMixer::kSilence);
  EXPECT_EQ(groups[0]->Gain(), 0);
  EXPECT_EQ(mixer->FindMatchingGroups("Sound")[0]->Gain(), 1);
  EXPECT_FALSE(mixer->SetParameter("Volume", 0));
}

}  // namespace

#include "runtime/sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <thread>

#include "runtime/app.h"
#include "runtime/mixer.h"

using namespace runtime;

namespace {

constexpr std::string_view kBank = R"(
# two sounds and a piece of music
sound event:/Knock Twice
  wood for 0.2 step 0.3: A4 D4
loop event:/Tune
  string for 0.5 step 0.5: A4
  drone for 1 step 1 fade 0.5 grows Tension 0.2 0.4 yields End 0 1: D3+A3
  wood for 0.3 step 0.1 level 0.9 once End:
  | D5 A4
)";

std::span<const std::byte> bytesOf(std::string_view text) { return std::as_bytes(std::span(text)); }

Sound::Loading load(App& app, std::string_view name) {
  for (int i = 0; i < 5000 && app.sound().bankState(name) == Sound::Loading::kLoading; ++i) {
    app.frame(0);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return app.sound().bankState(name);
}

int logged(const App& app, std::string_view part) {
  return int(std::ranges::count_if(app.logLines(), [&](const auto& line) { return line.find(part) != line.npos; }));
}

TEST(SoundBank, FaultsAreToldWithTheirLine) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"wood: A4", "line 1: a layer without a sound"},
      {"sound a\n  glass: A4", "line 2: unknown timbre \"glass\""},
      {"sound a\n  wood: A4 H4", "line 2: no note: \"H4\""},
      {"sound a\n  wood: A4+", "line 2: no note"},
      {"sound a\n  wood: A9", "line 2: no note: \"A9\""},
      {"sound a\n  wood loud 2: A4", "line 2: unknown word \"loud\""},
      {"sound a\n  wood for 1e9: A4", "line 2: no number that fits here: \"1e9\""},
      {"sound a\n  wood for: A4", "line 2: no number that fits here"},
      {"sound a\n  wood for 1\nsound b\n  wood: A4", "line 3: no notes above this line"},
      {"sound a\n  wood: A4\nsound a\n  wood: A4", "line 3: no name, or a second \"a\""},
      {"sound a\n  with b", "line 2: nothing above is called \"b\""},
      {"sound a", "line 1: no notes above this line"},
      {std::string_view("\0\1\2\xff", 4), "line 1: a layer without a sound"},
  };
  for (const auto& [text, message] : cases) {
    try {
      readBank(text);
      ADD_FAILURE() << "read without a complaint: " << text;
    } catch (const std::runtime_error& e) {
      EXPECT_EQ(std::string(e.what()).substr(0, message.size()), message);
    }
  }
}

// Tests and machines without a sound device: banks load, sounds take their time, music keeps its state.
TEST(Sound, KeepsStateAndTimeWithoutADevice) {
  App app;
  Sound& sound = app.sound();
  EXPECT_EQ(sound.bankState("test"), Sound::Loading::kNone);
  sound.loadBank("test", bytesOf(kBank));
  EXPECT_EQ(sound.bankState("test"), Sound::Loading::kLoading);
  ASSERT_EQ(load(app, "test"), Sound::Loading::kLoaded);

  const Sound::Voice knock = sound.play("event:/Knock Twice");  // 0.3 s, then a note of 0.2 s
  app.frame(0.45);
  EXPECT_TRUE(sound.playing(knock));
  app.setPaused(true);
  app.frame(10);
  EXPECT_TRUE(sound.playing(knock)) << "the device is paused, too";
  app.setPaused(false);
  app.frame(0.1);
  EXPECT_FALSE(sound.playing(knock));

  EXPECT_EQ(sound.play("event:/Nothing"), 0u);
  sound.play("event:/Nothing");
  EXPECT_EQ(logged(app, "event:/Nothing"), 1);
  EXPECT_FALSE(sound.playing(0));
}

TEST(Sound, ABankThatCannotBeReadFailsAndMayBeTriedAgain) {
  App app;
  app.sound().loadBank("/nowhere/Music.bank");
  EXPECT_EQ(load(app, "/nowhere/Music.bank"), Sound::Loading::kFailed);
  EXPECT_EQ(logged(app, "/nowhere/Music.bank: cannot be opened"), 1);
  app.sound().loadBank("test", bytesOf("glass: A4"));
  EXPECT_EQ(load(app, "test"), Sound::Loading::kFailed);
  app.sound().loadBank("test", bytesOf(kBank));
  EXPECT_EQ(load(app, "test"), Sound::Loading::kLoaded);
}

TEST(Emitter, PlaysUntilItIsStopped) {
  App app;
  app.sound().loadBank("test", bytesOf(kBank));
  ASSERT_EQ(load(app, "test"), Sound::Loading::kLoaded);
  Object& board = app.create("Board");
  Emitter& music = board.add<Emitter>();
  music.event = "event:/Tune";
  EXPECT_EQ(music.state(), Emitter::State::kStopped);

  music.setParameter("MusicBackWard", 0.5f);
  music.setVolume(0.3f);
  music.play();
  EXPECT_EQ(music.parameter("MusicBackward"), 0.5f) << "set before the start, in another spelling";
  app.frame(1000);
  EXPECT_EQ(music.state(), Emitter::State::kPlaying);
  music.setParameter("Defeat", 1);
  music.stop();
  EXPECT_EQ(music.state(), Emitter::State::kStopping);
  EXPECT_EQ(music.parameter("Defeat"), 0) << "the next match begins without the last one's end";
  EXPECT_EQ(music.volume(), 0.3f);
  app.frame(1);
  EXPECT_EQ(music.state(), Emitter::State::kStopped);

  music.playWhenShown = true;
  board.setActive(false);
  board.setActive(true);
  EXPECT_EQ(music.state(), Emitter::State::kPlaying);
  board.setActive(false);
  EXPECT_EQ(music.state(), Emitter::State::kStopping);
}

class MixerTest : public testing::Test {
 protected:
  MixerTest() : bank(readBank(kBank)) { renderSamples(bank); }

  struct Heard {
    float loudest = 0, largestStep = 0;
  };
  Heard listen(double seconds) {
    std::vector<float> stereo(std::size_t(seconds * kSampleRate) * 2);
    mixer.mix(stereo);
    Heard heard;
    for (const float sample : stereo) {
      heard.loudest = std::max(heard.loudest, std::abs(sample));
      heard.largestStep = std::max(heard.largestStep, std::abs(sample - last));
      last = sample;
    }
    return heard;
  }

  SoundBank bank;
  Mixer mixer;
  float last = 0;
};

TEST_F(MixerTest, LayersFollowTheirParameters) {
  const auto& tune = bank.events.at("event:/Tune");
  const SoundEvent::Layer& drone = tune->layers[1];
  EXPECT_EQ(drone.volume({}), 0);
  EXPECT_NEAR(drone.volume({{"tension", 0.3f}}), 0.5f, 1e-4f);
  EXPECT_EQ(drone.volume({{"tension", 1.f}}), 1);
  EXPECT_EQ(drone.volume({{"tension", 1.f}, {"end", 1.f}}), 0);

  mixer.start(1, tune, 0.1f, {});  // nothing of it steps back because it is too loud
  const float calm = listen(2).loudest;
  mixer.setParameter(1, "tension", 1);
  listen(1);
  EXPECT_GT(listen(2).loudest, calm * 1.3f);
  mixer.setParameter(1, "tension", 0);
  listen(2);
  EXPECT_NEAR(listen(2).loudest, calm, calm * 0.5f);

  mixer.setParameter(1, "end", 1);
  EXPECT_GT(listen(0.5).loudest, calm * 1.5f) << "the ending";
  listen(1);
  EXPECT_LT(listen(2).loudest, calm * 1.5f) << "is played once";
}

TEST_F(MixerTest, StartsAndStopsWithoutAClick) {
  mixer.start(1, bank.events.at("event:/Tune"), 1, {});
  const Heard playing = listen(1.07);  // in the middle of a note
  EXPECT_GT(playing.loudest, 0.02f);
  mixer.stop(1, 0.02f);
  EXPECT_LE(listen(0.05).largestStep, playing.largestStep);
  listen(3);  // the room's echo
  EXPECT_LT(listen(0.1).loudest, 1e-4f);
}

TEST_F(MixerTest, ManySoundsAtOnceDoNotClip) {
  for (Mixer::Voice voice = 1; voice <= 60; ++voice) mixer.start(voice, bank.events.at("event:/Knock Twice"), 1, {});
  const float loudest = listen(1).loudest;
  EXPECT_GT(loudest, 0.7f);
  EXPECT_LT(loudest, 1);
}

// With SDL's dummy device the whole way is walked, its thread included.
TEST(Sound, PlaysThroughADevice) {
  App app(AppOptions{.randomSeed = 1, .withSound = true});
  app.sound().loadBank("test", bytesOf(kBank));
  ASSERT_EQ(load(app, "test"), Sound::Loading::kLoaded);
  Emitter& music = app.create("Board").add<Emitter>();
  music.event = "event:/Tune";
  music.play();
  for (int i = 0; i < 20; ++i) {
    app.sound().play("event:/Knock Twice", 0.5f);
    music.setParameter("Tension", float(i % 2));
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    app.frame(0.005);
  }
  app.setPaused(true);
  app.setPaused(false);
  music.stop();
}

}  // namespace

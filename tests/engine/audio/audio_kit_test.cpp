#include "engine/audio/audio_kit.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <functional>

#include "engine/audio/sound_source.h"
#include "engine/files/files.h"
#include "engine/scene/engine.h"
#include "engine/scene/object.h"
#include "tests/engine/audio/recorded_output.h"
#include "tests/support/log_guard.h"

namespace engine {
namespace {

class AudioKitTest : public testing::Test {
 protected:
  AudioKitTest() {
    std::filesystem::create_directories(folder);
    const std::string tone = Tone(2), song = Tone(3);
    Write("game.project", R"({"categories": [{"name": "SE"}, {"name": "BGM", "volume": 0.5}]})");
    Write("sheet.cues", fmt::format(R"({{"cues": [
        {{"name": "tap", "categories": ["SE"], "volume": 0.8, "sounds": [{{"offset": 0, "size": {0}}}]}},
        {{"name": "song", "categories": ["BGM"], "loop": true, "sounds": [{{"offset": {0}, "size": {1}}}]}},
        {{"name": "turns", "sounds": [{{"offset": 0, "size": {0}}}, {{"offset": {0}, "size": {1}}}]}},
        {{"name": "block", "apart": 0.1, "sounds": [{{"offset": 0, "size": {0}}}]}},
        {{"name": "fanfare", "leads": true, "sounds": [{{"offset": 0, "size": {0}}}]}},
        {{"name": "broken", "sounds": [{{"offset": 5, "size": 900}}]}},
        {{"name": "cut", "sounds": [{{"offset": 5, "size": 99000000}}]}}]}})",
                                    tone.size(), song.size()));
    Write("sheet.sounds", tone + song);
    kit.files().BindFolder(folder, "sound/");
    EXPECT_TRUE(kit.RegisterProject("sound/game.project"));
    ExpectError broken("cue broken"), cut("cue cut");
    EXPECT_TRUE(kit.AddCueSheet("sheet", "sound/sheet.cues", "sound/sheet.sounds"));
    EXPECT_EQ(broken.seen, 1);
    source.cueSheet = "sheet";
  }
  ~AudioKitTest() override { std::filesystem::remove_all(folder); }

  void Write(const std::string& name, const std::string& bytes) { WriteFile(folder / name, bytes); }
  void Run(double seconds) {
    for (int frame = 0; frame < seconds * 30 - 0.5; ++frame) engine.Step(1 / 30.f);
  }

  std::filesystem::path folder =
      std::filesystem::temp_directory_path() / fmt::format("audio-kit-test-{}", getpid());
  std::map<AudioOutput::Voice, RecordedOutput::Heard> heard;
  Engine engine;
  RecordedOutput* output = new RecordedOutput(heard);
  AudioKit kit{engine, std::unique_ptr<AudioOutput>(output)};
  SoundSource& source = Object::Create("source").Add<SoundSource>();
};

TEST_F(AudioKitTest, PlaybackEndsAfterItsOwnLength) {
  const PlaybackId id = source.Play("tap");
  EXPECT_EQ(kit.StatusOf(id), PlaybackStatus::Playing);
  EXPECT_FLOAT_EQ(heard[1].mix.gain, 0.8f);
  Run(1.9);
  EXPECT_EQ(source.status(), SoundSource::Status::Playing);
  Run(0.2);
  EXPECT_EQ(kit.StatusOf(id), PlaybackStatus::Removed);
  EXPECT_EQ(source.status(), SoundSource::Status::Stop);
  EXPECT_FALSE(heard[1].stopped);  // the sound has ended by itself
}

TEST_F(AudioKitTest, StartTimeIsSilenceBeforeTheCue) {
  source.startTime = 500;
  const PlaybackId id = source.Play("tap");
  Run(0.4);
  EXPECT_EQ(kit.StatusOf(id), PlaybackStatus::Prep);
  EXPECT_EQ(source.status(), SoundSource::Status::Prep);
  EXPECT_TRUE(heard.empty());
  Run(0.2);
  EXPECT_EQ(kit.StatusOf(id), PlaybackStatus::Playing);
  EXPECT_EQ(heard.size(), 1u);
}

TEST_F(AudioKitTest, FaderLetsOneSongTakeThePlaceOfTheOther) {
  source.fader = SoundSource::Fader{.fadeIn = 1000, .fadeOut = 1000};
  const PlaybackId first = source.Play("song");
  Run(10);  // longer than the song, which loops
  EXPECT_EQ(kit.StatusOf(first), PlaybackStatus::Playing);
  EXPECT_FLOAT_EQ(heard[1].mix.gain, 0.5f);

  const PlaybackId second = source.Play("song");
  EXPECT_EQ(kit.StatusOf(first), PlaybackStatus::Removed);
  for (int tenth = 1; tenth < 10; ++tenth) {
    Run(0.1);
    EXPECT_NEAR(heard[1].mix.gain, 0.5 - 0.05 * tenth, 0.002);
    EXPECT_NEAR(heard[2].mix.gain, 0.05 * tenth, 0.002);
  }
  Run(0.2);
  EXPECT_TRUE(heard[1].stopped);
  EXPECT_EQ(kit.StatusOf(second), PlaybackStatus::Playing);

  source.fader->fadeOut = SoundSource::kDefaultFade;
  source.Stop();
  EXPECT_EQ(source.status(), SoundSource::Status::Stop);
  Run(0.4);
  EXPECT_FALSE(heard[2].stopped);
  Run(0.2);
  EXPECT_TRUE(heard[2].stopped);
}

TEST_F(AudioKitTest, VolumesApplyWhilePlayingAndKeepWhenTheProjectChanges) {
  source.Play("song");
  kit.SetCategoryVolume("BGM", 0.25f);
  source.volume = 0.5f;
  Run(0.1);
  EXPECT_FLOAT_EQ(heard[1].mix.gain, 0.125f);
  EXPECT_TRUE(kit.RegisterProject("sound/game.project"));
  EXPECT_EQ(kit.CategoryVolume("BGM"), 0.25f);
  EXPECT_EQ(kit.CategoryVolume("SE"), 1);
  EXPECT_EQ(kit.CategoryVolume("nothing"), 0);
  EXPECT_EQ(*kit.CueCategories("sheet", "song"), std::vector{kit.FindCategory("BGM")->id});
  EXPECT_TRUE(kit.CueCategories("sheet", "nothing")->empty());
  EXPECT_FALSE(kit.CueCategories("nothing", "song"));
}

TEST_F(AudioKitTest, PauseStopsTheTimeOfTheSound) {
  const PlaybackId byItself = source.Play("tap"), withItsSource = source.Play("tap");
  kit.Pause(byItself, true);
  Run(5);
  EXPECT_TRUE(heard[1].paused);
  EXPECT_EQ(kit.StatusOf(withItsSource), PlaybackStatus::Removed);
  kit.Pause(byItself, false);
  source.Pause(true);
  Run(5);
  EXPECT_EQ(kit.StatusOf(byItself), PlaybackStatus::Playing);
  source.Pause(false);
  Run(2.1);
  EXPECT_FALSE(heard[1].paused);
  EXPECT_EQ(kit.StatusOf(byItself), PlaybackStatus::Removed);
}

TEST_F(AudioKitTest, OnlyWhatLoopsBeginsDuringAPause) {
  const auto pauses = {std::function([&](bool on) { kit.PauseAll(on); }),
                       std::function([&](bool on) { source.Pause(on); })};
  for (const auto& pause : pauses) {
    heard.clear();
    pause(true);
    const PlaybackId tap = source.Play("tap"), song = source.Play("song");
    Run(1);
    EXPECT_TRUE(heard.empty());
    EXPECT_EQ(kit.StatusOf(tap), PlaybackStatus::Removed);
    pause(false);
    Run(0.1);
    EXPECT_EQ(kit.StatusOf(song), PlaybackStatus::Playing);
    EXPECT_EQ(heard.size(), 1u);
    kit.Stop(song);
  }
}

TEST_F(AudioKitTest, PositionedSoundFollowsItsObjectAndEndsWithIt) {
  source.positioned = true;
  source.Play("song");
  source.object().SetPosition({3, 4, 5});
  Run(0.1);
  EXPECT_EQ(heard[1].mix.position, glm::vec3(3, 4, 5));
  Destroy(source.object());
  Run(0.1);
  EXPECT_TRUE(heard[1].stopped);
}

TEST_F(AudioKitTest, SoundsOfOneCueTakeTurns) {
  for (int i = 0; i < 3; ++i) source.Play("turns");
  EXPECT_NE(heard[1].sound, heard[2].sound);
  EXPECT_EQ(heard[1].sound, heard[3].sound);
}

TEST_F(AudioKitTest, ManyStartsInOneMomentAreAFewThatComeOneAfterTheOther) {
  for (int i = 0; i < 13; ++i) source.Play("block");
  EXPECT_EQ(heard.size(), 1u);
  Run(0.15);
  EXPECT_EQ(heard.size(), 2u);
  Run(2);
  ASSERT_EQ(heard.size(), 4u);
  for (int i = 2; i <= 4; ++i) EXPECT_LT(heard[i].mix.gain, heard[i - 1].mix.gain);
  source.Play("block");
  EXPECT_EQ(heard.size(), 5u);
  EXPECT_FLOAT_EQ(heard[5].mix.gain, heard[1].mix.gain) << "it is alone again";
}

TEST_F(AudioKitTest, MusicStepsBackForAFanfare) {
  source.Play("song");
  Run(0.1);
  const float before = heard[1].mix.gain;
  source.Play("fanfare");
  Run(0.5);
  EXPECT_LT(heard[1].mix.gain, before / 2);
  EXPECT_FLOAT_EQ(heard[2].mix.gain, 1);
  Run(3);
  EXPECT_FLOAT_EQ(heard[1].mix.gain, before);
}

TEST_F(AudioKitTest, EverythingFadesBeforeAPauseAndAfterIt) {
  source.Play("song");
  Run(0.1);
  const float before = heard[1].mix.gain;
  for (const bool isPaused : {true, false}) {
    kit.PauseAll(isPaused);
    Run(0.1);
    EXPECT_NEAR(heard[1].mix.gain, before / 2, 0.1);
    EXPECT_FALSE(heard[1].paused);
    Run(0.5);
    EXPECT_EQ(heard[1].paused, isPaused);
    EXPECT_FLOAT_EQ(heard[1].mix.gain, isPaused ? 0 : before);
  }
}

TEST_F(AudioKitTest, MusicGoesOnOnTheNextDeviceAndShortSoundsDont) {
  const PlaybackId song = source.Play("song"), tap = source.Play("tap");
  Run(0.1);
  output->isNew = true;
  Run(0.1);
  ASSERT_EQ(heard.size(), 3u);
  EXPECT_TRUE(heard[3].loop);
  EXPECT_EQ(kit.StatusOf(song), PlaybackStatus::Playing);
  kit.Stop(tap);
  EXPECT_FALSE(heard[2].stopped) << "its number may be another sound's by now";
  kit.Stop(song);
  EXPECT_TRUE(heard[3].stopped);
}

TEST_F(AudioKitTest, WhatIsBrokenOrMissingStaysSilent) {
  for (const char* cue : {"broken", "cut", "unknown"}) {
    const PlaybackId id = source.Play(cue);
    Run(0.1);
    EXPECT_EQ(kit.StatusOf(id), PlaybackStatus::Removed) << cue;
  }
  EXPECT_TRUE(heard.empty());

  ExpectError missing("not found"), unreadable("cue sheet bad");
  EXPECT_FALSE(kit.AddCueSheet("far", "sound/far.cues", "sound/far.sounds"));
  EXPECT_FALSE(kit.AddCueSheet("bad", "sound/sheet.sounds", "sound/sheet.sounds"));
  EXPECT_FALSE(kit.HasCueSheet("bad"));
  EXPECT_FALSE(kit.RegisterProject("sound/far.project"));
  EXPECT_NE(kit.FindCategory("SE"), nullptr);  // the failed call keeps the old project
}

// Without a sound card, OpenAL's null driver plays in real time, so this test waits a little.
TEST(SoundCard, TakesAsManyVoicesAsItCanAndFreesThoseThatAreOver) {
  setenv("ALSOFT_DRIVERS", "null", 1);
  const auto card = OpenSoundCard();
  const auto tap = std::make_shared<Sound>(Tone(0.05)), song = std::make_shared<Sound>(Tone(9));
  const auto music = card->Start(song, true, {});
  ASSERT_NE(music, 0u);
  int voices = 0;
  while (voices < 10000 && card->Start(tap, false, {}) != 0) ++voices;
  EXPECT_GT(voices, 30);
  EXPECT_LT(voices, 10000);
  AudioOutput::Voice next = 0;
  for (int i = 0; i < 500 && next == 0; ++i) {
    usleep(10000);
    card->Update();
    next = card->Start(tap, false, {});
  }
  EXPECT_NE(next, 0u);
  card->Stop(music);
}

}  // namespace
}  // namespace engine

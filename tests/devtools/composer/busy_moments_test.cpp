#include <gtest/gtest.h>

#include <algorithm>

#include "devtools/composer/loudness.h"
#include "engine/audio/audio_kit.h"
#include "engine/audio/sound_source.h"
#include "engine/scene/engine.h"
#include "engine/scene/object.h"
#include "tests/devtools/composer/mixed_output.h"

namespace engine {
namespace {

// Plays the game's own sounds with its audio kit, and measures what would be heard. Figures are LUFS.
class BusyMoments : public testing::Test {
 protected:
  static constexpr double kMost = -14;  // upper limit for any 0.4 seconds

  BusyMoments() {
    kit.files().BindFolder("assets/sound/resident", "Sounds/Resident/");
    kit.files().BindArchive("assets/sound/packs/pack1.tar");
    EXPECT_TRUE(kit.RegisterProject("Sounds/Resident/project.json"));
    for (const std::string path : {"Sounds/Resident/CueSheet_System", "Sounds/Packs/CueSheet_Common",
                                   "Sounds/Packs/CueSheet_Battle", "Sounds/Packs/CueSheet_Field"}) {
      EXPECT_TRUE(kit.AddCueSheet(path.substr(path.rfind('/') + 1), path + ".json", path + ".ogg"));
    }
    kit.SetCategoryVolume("BGM", .7f);  // default volume of the music
    music.fader = SoundSource::Fader();
  }

  void Play(const std::string& cue, int times = 1) {
    SoundSource& source = cue.starts_with("BGM_") ? music : sounds;
    for (const char* sheet : {"CueSheet_System", "CueSheet_Common", "CueSheet_Battle", "CueSheet_Field"}) {
      if (!kit.CueCategories(sheet, cue) || kit.CueCategories(sheet, cue)->empty()) continue;
      source.cueSheet = sheet;
      for (int i = 0; i < times; ++i) source.Play(cue);
      return;
    }
    ADD_FAILURE() << cue;
  }
  void Run(double seconds) {
    for (int frame = 0; frame < seconds * MixedOutput::kFrames; ++frame)
      engine.Step(1.f / MixedOutput::kFrames);
  }
  // Returns the loudness of everything since the last call.
  composer::Loudness Heard() {
    EXPECT_LT(std::abs(*std::ranges::max_element(heard.samples, {}, [](float s) { return std::abs(s); })),
              .98f);
    const composer::Loudness loudness = composer::Measure(heard);
    heard.samples.clear();
    return loudness;
  }

  composer::Track heard;
  Engine engine;
  AudioKit kit{engine, std::make_unique<MixedOutput>(heard)};
  SoundSource& sounds = Object::Create("sounds").Add<SoundSource>();
  SoundSource& music = Object::Create("music").Add<SoundSource>();
};

TEST_F(BusyMoments, FanfaresStandOverPaintingOverButtonsOverMusic) {
  constexpr double kMusic = -26, kMenus = -25, kButtons = -23, kPainting = -20, kFanfares = -17, kNear = 2;
  for (const char* cue : {"BGM_FIELD_01", "BGM_NIGHT", "BGM_TITLE"}) {
    Play(cue);
    Run(60);
    EXPECT_NEAR(Heard().average(), kMusic, kNear) << cue;
  }
  music.Stop();
  Run(1);
  Heard();
  const std::vector<std::pair<double, std::vector<std::string>>> places{
      {kButtons, {"SE_DECIDE", "SE_CANCEL", "SE_SYSTEM_OPTION", "SE_FAIL", "SE_POPUP_MESSAGE", "SE_MONEY"}},
      {kMenus, {"SE_MENU_OPEN", "SE_MENU_CLOSE"}},  // quieter, as the sound of a button comes before them
      {kPainting,
       {"SE_OPEN_BLOCK", "SE_OPEN_BLOCK_MULTI", "SE_HARVEST", "SE_GET_CHEST", "SE_APPEAR_PLACE",
        "SE_MAGIC_LIGHT_CHARGE_3"}},
      {kFanfares, {"ME_RANK_UP", "ME_LEVEL_UP", "SE_OPEN_AREA_COMPLETED", "SE_OBJECTIVE_CHEST"}}};
  for (const auto& [place, cues] : places) {
    for (const std::string& cue : cues) {
      Play(cue);
      Run(3);
      EXPECT_NEAR(Heard().loudest(), place, kNear) << cue;
    }
  }
}

// The player hears the sound of a button together with that of the menu which it opens or closes.
TEST_F(BusyMoments, MenusComeAndGoAsQuietlyAsButtons) {
  constexpr double kLouderThanOneButton = -20.5;
  for (const auto& [tap, pause, menu] :
       {std::tuple("SE_DECIDE", .3, "SE_MENU_OPEN"), {"SE_CANCEL", 0., "SE_MENU_CLOSE"}}) {
    Play(tap);
    Run(pause);
    Play(menu);
    Run(3);
    EXPECT_LT(Heard().loudest(), kLouderThanOneButton) << menu;
  }
}

TEST_F(BusyMoments, ManyBlocksAreOneSoundThatGrowsGently) {
  std::vector<double> loudness;
  for (const int blocks : {1, 2, 4, 13, 40, 200}) {
    // Each block is painted, and something grows on it.
    Play("SE_OPEN_BLOCK", blocks);
    Play("SE_APPEAR_PROPS", blocks);
    Run(3);
    loudness.push_back(Heard().loudest());
    EXPECT_NEAR(loudness.back(), -20, 2) << blocks;
  }
  EXPECT_GT(loudness.back(), loudness.front() + 1);
}

// Plays the sounds that may coincide in the busiest moments, over the music.
TEST_F(BusyMoments, AreNeverTooLoud) {
  for (const char* song : {"BGM_FIELD_01", "BGM_NIGHT"}) {
    Play(song);
    Run(2);
    // The player paints a wide circle in a new town.
    Play("SE_CANCEL");
    Play("SE_OPEN_BLOCK", 40);
    Play("SE_APPEAR_PROPS", 40);
    Play("SE_HARVEST", 5);
    Play("SE_APPEAR_PLACE", 6);
    Run(.3);
    Play("SE_GET_CHEST", 2);
    Play("SE_INFO_LOG");
    Run(3);
    EXPECT_LT(Heard().loudest(), kMost);
    // The player uses a Wow, which paints all blocks around at once.
    Play("SE_MAGIC_LIGHT_CHARGE_3");
    Play("SE_ZOOM_IN");
    Run(.6);
    Play("SE_OPEN_BLOCK", 21);
    Play("SE_ZOOM_OUT");
    Run(.1);
    Play("SE_APPEAR_PROPS", 21);
    // The Wow completes an area and brings the next rank.
    Play("ME_RANK_UP");
    Run(1);
    Play("SE_OPEN_AREA_COMPLETED");
    Run(2.2);
    Play("ME_RANK_UP");
    Run(2.8);
    Play("SE_POPUP_MESSAGE");
    Play("SE_DECIDE");
    Run(2);
    EXPECT_LT(Heard().loudest(), kMost);
  }
}

}  // namespace
}  // namespace engine

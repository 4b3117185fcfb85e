#include <gtest/gtest.h>

#include "engine/audio/binder.h"
#include "engine/audio/cue_sheet.h"

namespace engine {
namespace {

// What the composer wrote into the repository is whole, and every sound can be played. A broken one would be
// an error in the log.
TEST(ShippedSounds, AllSheetsCanBePlayed) {
  Binder files;
  files.BindFolder("assets/sound/resident", "");
  files.BindArchive("assets/sound/packs/config.cpk");
  files.BindArchive("assets/sound/packs/pack1.cpk");
  const std::string packed = "CRI/NonResident/Android/";
  EXPECT_EQ(files.Read("DO.zad"), files.Read(packed + "DO.zad"));
  for (const std::string& name : {std::string("CueSheet_System"), packed + "CueSheet_Common",
                                  packed + "CueSheet_Battle", packed + "CueSheet_Field"}) {
    const auto cues = files.Read(name + ".acb"), sounds = files.Read(name + ".awb");
    ASSERT_TRUE(cues && sounds) << name;
    const CueSheet sheet(name, *cues, *sounds);
    EXPECT_FALSE(sheet.cues().empty());
    for (const auto& [id, cue] : sheet.cues()) {
      EXPECT_FALSE(cue.sounds.empty()) << id;
      EXPECT_EQ(cue.loop, id.starts_with("BGM_")) << id;
      for (const auto& sound : cue.sounds) {
        std::vector<std::int16_t> samples(static_cast<std::size_t>(sound->rate() * sound->channels()));
        EXPECT_GT(SoundReader(sound).Read(samples), samples.size() / 4) << id;
      }
    }
  }
}

}  // namespace
}  // namespace engine

/*
 * Checks the sound files against the code that plays them and against the tables that name them.
 * Both tests read through one binder, which maps a folder and two archives to the paths of the
 * game. One test decodes the start of each sound in four cue sheets, and the other looks up the
 * cue of each table row in the sheet which that row names.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <map>

#include "engine/audio/binder.h"
#include "engine/audio/cue_sheet.h"

namespace engine {
namespace {

// The sounds that the composer wrote into the repository. A broken one would log an error.
class ShippedSounds : public testing::Test {
 protected:
  ShippedSounds() {
    files.BindFolder("assets/sound/resident", resident);
    files.BindArchive("assets/sound/packs/config.tar");
    files.BindArchive("assets/sound/packs/pack1.tar");
  }
  CueSheet Load(const std::string& path) {
    // A file that can't be found makes value() throw, which ends the test as a failure.
    return {path, files.Read(path + ".json").value(), files.Read(path + ".ogg").value()};
  }

  Binder files;
  const std::string resident = "Sounds/Resident/", packed = "Sounds/Packs/";
};

TEST_F(ShippedSounds, CanAllBePlayed) {
  EXPECT_EQ(files.Read(resident + "project.json").value(), files.Read(packed + "project.json"));
  for (const std::string& path : {resident + "CueSheet_System", packed + "CueSheet_Common",
                                  packed + "CueSheet_Battle", packed + "CueSheet_Field"}) {
    const CueSheet sheet = Load(path);
    EXPECT_FALSE(sheet.cues().empty());
    for (const auto& [id, cue] : sheet.cues()) {
      EXPECT_FALSE(cue.sounds.empty()) << id;
      EXPECT_EQ(cue.loop, id.starts_with("BGM_")) << id;
      for (const auto& sound : cue.sounds) {
        // Room for one second. More than a fortieth of it must be filled, which is 25 ms: at 48000
        // Hz in stereo, over 2400 of 96000 samples.
        std::vector<std::int16_t> samples(static_cast<std::size_t>(sound->rate() * sound->channels()));
        EXPECT_GT(SoundReader(sound).Read(samples), samples.size() / 40) << id;
      }
    }
  }
}

TEST_F(ShippedSounds, HoldEveryCueOfTheSoundTables) {
  std::map<std::string, CueSheet> sheets;
  for (const auto& [table, folder] : {std::pair("Sound", resident), std::pair("SoundNonResident", packed)}) {
    std::ifstream rows(std::string("assets/masterdata/") + table + ".tsv");
    int count = 0;
    for (std::string row; std::getline(rows, row);) {
      if (row.starts_with('#') || row.starts_with("id\t")) continue;
      // The last two columns are the cue and its sheet. In "7\tx\tSE_DECIDE\tCueSheet_System" the
      // tabs are at 3 and 13, so the cue is the 9 characters from 4.
      const std::size_t last = row.rfind('\t'), before = row.rfind('\t', last - 1);
      const std::string sheet = row.substr(last + 1), cue = row.substr(before + 1, last - before - 1);
      // Loads a sheet only at its first row, as many rows share one.
      if (!sheets.contains(folder + sheet)) sheets.emplace(folder + sheet, Load(folder + sheet));
      EXPECT_NE(sheets.at(folder + sheet).Find(cue), nullptr) << cue << " in " << sheet;
      ++count;
    }
    // A table that can't be opened yields no rows and would otherwise pass unnoticed.
    EXPECT_GT(count, 0) << table;
  }
}

}  // namespace
}  // namespace engine

// Renders the score into the files that the game and its server ship:
//   composer assets/sound
// writes resident/ (part of the app) and packs/ (downloaded from the server).

#include <fmt/format.h>
#include <sndfile.h>

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "devtools/composer/score.h"
#include "engine/audio/archive.h"
#include "engine/files/files.h"
#include "engine/files/part_file.h"

namespace {

constexpr const char* kProject = "project.json";
constexpr const char* kPackFolder = "Sounds/Packs/";

// Encodes a track in Opus. Below a certain quality, the codec treats a short sound as speech and spoils it.
std::string Encode(const composer::Track& track, bool stereo) {
  constexpr double kSoundQuality = .2, kMusicQuality = .0285;
  constexpr float kEachSide = .596f;  // volume on each side when the sound library plays a mono sound
  const std::filesystem::path path =
      std::filesystem::temp_directory_path() / fmt::format("note-{}.ogg", getpid());
  SF_INFO info{};
  info.samplerate = composer::kRate;
  info.channels = stereo ? 2 : 1;
  info.format = SF_FORMAT_OGG | SF_FORMAT_OPUS;
  SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
  if (file == nullptr) throw std::runtime_error(sf_strerror(nullptr));
  double quality = stereo ? kMusicQuality : kSoundQuality;
  sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
  std::vector<float> samples = track.samples;
  if (!stereo) {
    for (std::size_t i = 0; i < samples.size() / 2; ++i)
      samples[i] = (samples[2 * i] + samples[2 * i + 1]) / 2 / kEachSide;
    samples.resize(samples.size() / 2);
  }
  constexpr std::size_t kPiece = 4096;  // samples; the encoder fails with longer pieces
  for (std::size_t i = 0; i < samples.size(); i += kPiece) {
    sf_write_float(file, samples.data() + i, static_cast<sf_count_t>(std::min(kPiece, samples.size() - i)));
  }
  sf_close(file);
  std::string bytes = engine::ReadFile(path).value();
  std::filesystem::remove(path);
  return bytes;
}

// Renders a sheet of sounds. Returns the contents of its two files by their names.
std::map<std::string, std::string> Write(const composer::Sheet& sheet) {
  nlohmann::ordered_json cues = nlohmann::ordered_json::array();
  std::string sounds;
  for (const composer::Piece& piece : sheet.pieces) {
    const bool isMusic = piece.kind == composer::Kind::Music;
    const std::string bytes = Encode(composer::Render(piece), isMusic);
    const nlohmann::ordered_json sound{{"offset", sounds.size()}, {"size", bytes.size()}};
    sounds += bytes;
    if (!cues.empty() && cues.back()["name"] == piece.cue) {
      cues.back()["sounds"].push_back(sound);
      continue;
    }
    nlohmann::ordered_json cue{
        {"name", piece.cue}, {"categories", {isMusic ? "BGM" : "SE"}}, {"loop", isMusic}};
    if (piece.kind == composer::Kind::Fanfare) cue["leads"] = true;
    if (piece.kind == composer::Kind::Painting) cue["apart"] = .09;
    cue["sounds"] = nlohmann::ordered_json::array({sound});
    cues.push_back(std::move(cue));
  }
  fmt::print("{}: {} cues, {} KB\n", sheet.name, cues.size(), sounds.size() / 1024);
  return {{sheet.name + ".json", nlohmann::ordered_json{{"cues", cues}}.dump(1) + "\n"},
          {sheet.name + ".ogg", sounds}};
}

void Save(const std::filesystem::path& path, const std::string& bytes) {
  engine::PartFile file(path);
  file.Write(bytes);
  file.Commit();
}

// Converts plain ASCII to UTF-16, little-endian, the encoding of the pack's configuration.
std::string Wide(std::string_view text) {
  std::string wide;
  for (const char c : text) wide += {c, '\0'};
  return wide;
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 2) {
    fmt::print(stderr, "usage: composer FOLDER\n");
    return 2;
  }
  const std::filesystem::path folder = argv[1];
  const std::string project =
      nlohmann::json{{"categories", {{{"name", "SE"}}, {{"name", "BGM"}}, {{"name", "VOICE"}}}}}.dump(1) +
      "\n";

  std::map<std::string, std::string> pack;
  Save(folder / "resident" / kProject, project);
  for (const composer::Sheet& sheet : composer::Score()) {
    for (const auto& [name, bytes] : Write(sheet)) {
      if (sheet.resident) {
        Save(folder / "resident" / name, bytes);
      } else {
        pack[kPackFolder + name] = bytes;
      }
    }
  }
  Save(folder / "packs/config.tar",
       engine::PackArchive({{std::string(kPackFolder) + "config.txt", Wide(R"({"packCount":1})")},
                            {std::string(kPackFolder) + kProject, project}}));
  Save(folder / "packs/pack1.tar", engine::PackArchive(pack));
} catch (const std::exception& e) {
  fmt::print(stderr, "composer: {}\n", e.what());
  return 1;
}

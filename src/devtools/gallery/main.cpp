// gallery: draws the whole interface onto a few sheets.

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <span>

#include "devtools/gallery/sheet.h"
#include "devtools/gallery/stage.h"
#include "engine/render/picture.h"

using namespace devtools;

namespace {

// The two upright screens together show both languages, and day and night. So do the two wide ones.
const Setting kSettings[] = {{{360, 640}, "English", false},
                             {{540, 960}, "Japanese", true},
                             {{1600, 900}, "Japanese", false},
                             {{1600, 900}, "English", true}};
constexpr int kHeight = 400, kCaption = 20;  // height of a small picture, and of its caption
constexpr std::size_t kOnOneSheet = 28;

void Save(const engine::Texture& picture, const std::filesystem::path& file) {
  const auto png = engine::EncodePng(picture);
  std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), png.size());
  fmt::print("{}\n", file.string());
}

void SaveSheets(Stage& stage, const Setting& setting, std::span<const Exhibit> exhibits,
                const std::filesystem::path& folder) {
  const int width = kHeight * setting.size.x / setting.size.y;
  for (int number = 1; !exhibits.empty(); ++number) {
    std::vector<Stage::Picture> pictures, captions;
    const auto shown = exhibits.first(std::min(kOnOneSheet, exhibits.size()));
    for (const Exhibit& exhibit : shown) {
      pictures.push_back(engine::Resized(*stage.Take(exhibit), width, kHeight));
      captions.push_back(stage.TakeWords(exhibit.name, {width, kCaption}));
    }
    Save(Combine(pictures, captions).picture(), folder / fmt::format("{}-{}.png", setting.Name(), number));
    exhibits = exhibits.subspan(shown.size());
  }
}

}  // namespace

int main(int count, char** words) {
  if (count < 2 || words[1][0] == '-') {
    fmt::print(
        stderr,
        "usage: gallery OUT_FOLDER [NAME ...]\n"
        "With names it saves what has one of them in its own, each picture by itself and in full size.\n");
    return 1;
  }
  const std::filesystem::path folder = std::filesystem::absolute(words[1]);
  const std::span<char*> names(words + 2, count - 2);
  std::filesystem::create_directories(folder);
  std::filesystem::current_path(PROJECT_FOLDER);  // texts and tables are read from this folder

  Stage stage;
  for (const Setting& setting : kSettings) {
    stage.Use(setting);
    const std::vector<Exhibit> exhibits = AllExhibits(stage.game());
    if (names.empty()) {
      SaveSheets(stage, setting, exhibits, folder);
      continue;
    }
    for (const Exhibit& exhibit : exhibits) {
      const auto isMeant = [&](const char* name) { return exhibit.name.find(name) != std::string::npos; };
      if (std::ranges::none_of(names, isMeant)) continue;
      Save(*stage.Take(exhibit), folder / fmt::format("{}-{}.png", exhibit.name, setting.Name()));
    }
  }
}

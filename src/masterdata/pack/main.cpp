// masterdata_packer TEXTS PACKED: converts the text tables in one folder to the game's files in the other.
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/files/files.h"
#include "engine/files/part_file.h"
#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "masterdata/store/table.h"
#include "masterdata/tables/constants.h"
#include "masterdata/tables/spot_kinds.h"

namespace fs = std::filesystem;
using namespace masterdata;

namespace {

void Save(const fs::path& path, const std::string& bytes) {
  engine::PartFile file(path);
  file.Write(bytes);
  file.Commit(false);
}

// Throws TableError for a column that the schema lacks, because its values would never reach the game.
template <class Row>
void RequireInSchema(const TextTable& table) {
  const TableMessage message(TableName<Row>());
  for (const std::string& column : table.columns) {
    if (!message.HasColumn(column))
      throw TableError(
          fmt::format("line {}: the schema's {} has no column {}", table.head, TableName<Row>(), column));
  }
}

// Throws TableError if an id occurs twice, because the game would refuse the whole table.
template <class Row>
void RequireOnce(const std::vector<Row>& rows, const std::string& name) {
  try {
    TableOf<Row>(rows, &Row::id);
  } catch (const TableError& error) {
    throw TableError(name + ": " + error.what());
  }
}

// The text tables of a folder. A table is the file NAME.tsv or, if it is long, all files of the folder NAME.
class Texts {
 public:
  explicit Texts(const fs::path& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      if (entry.path().extension() == ".tsv") files_.insert(entry.path());
    }
  }

  template <class Row>
  std::vector<Row> Take(const std::string& name) {
    std::vector<Row> rows;
    bool exists = false;
    for (auto file = files_.begin(); file != files_.end();) {
      if (file->stem() != name && file->parent_path().filename() != name) {
        ++file;
        continue;
      }
      try {
        const TextTable table(engine::ReadFile(*file).value());
        RequireWhole<Row>(table);
        if constexpr (boost::mp11::mp_contains<LiveRows, Row>()) RequireInSchema<Row>(table);
        const std::vector<Row> part = ReadText<Row>(table);
        rows.insert(rows.end(), part.begin(), part.end());
      } catch (const TableError& error) {
        throw TableError(file->string() + ", " + error.what());
      }
      file = files_.erase(file);
      exists = true;
    }
    if (!exists) throw TableError("there is no table " + name);
    if constexpr (requires { &Row::id; }) RequireOnce(rows, name);
    return rows;
  }

  const std::set<fs::path>& left() const { return files_; }

 private:
  std::set<fs::path> files_;
};

void RequireConstants(const std::vector<Common>& rows) {
  for (const Constant& constant : kConstants) {
    if (std::ranges::count(rows, constant.name, &Common::constantName) != 1)
      throw TableError(fmt::format("Common must name {} once", constant.name));
  }
}

// Throws TableError for an achievement that would stay at 0 for ever, because nothing counts its type or its
// target. The types that are counted are those with a text for their unit.
void RequireCounted(const std::vector<AchievementUnlock>& goals, const std::vector<MessageLocal>& words,
                    const std::vector<SpotKind>& spots) {
  constexpr auto kOfSpots = static_cast<int>(AchievementType::SpotAttributeCount);
  for (const AchievementUnlock& goal : goals) {
    const std::string unit = fmt::format("ACHIEVEMENT_PROGLESS_UNIT_{}", goal.type);
    const bool isKind = std::ranges::any_of(
        spots, [&](const SpotKind& kind) { return std::to_string(kind.attributeId) == goal.target; });
    if (std::ranges::count(words, unit, &MessageLocal::id) == 0)
      throw TableError(fmt::format("AchievementUnlock {}: nobody counts type {}, which has no text {}",
                                   goal.id, goal.type, unit));
    if (!(goal.type == kOfSpots ? isKind : goal.target.empty()))
      throw TableError(fmt::format("AchievementUnlock {}: type {} counts nothing of \"{}\"", goal.id,
                                   goal.type, goal.target));
  }
}

void RequireCollected(const std::vector<StampRallies>& rallies, const std::vector<SpotKind>& spots) {
  for (const StampRallies& rally : rallies) {
    const int attribute = rally.spotAttributeId;
    if (attribute != kAnySpot && attribute != kSpotOfTheMonth &&
        std::ranges::count(spots, attribute, &SpotKind::attributeId) == 0)
      throw TableError(fmt::format("StampRally {}: no spot has the attribute {}", rally.id, attribute));
  }
}

// Throws TableError for an effect of unknown kind, because its item couldn't be used, or for one without an
// icon, because it would run invisibly.
void RequireKnown(const std::vector<EfficacyDefine>& effects) {
  for (const EfficacyDefine& effect : effects) {
    const int kind = effect.efficacyKind, icon = effect.efficacyUpSpriteIndex;
    if (kind == 0) continue;
    if (!IsTimed(static_cast<EfficacyKind>(kind)))
      throw TableError(fmt::format("EfficacyDefine {}: the game knows no kind {}", effect.id, kind));
    if (std::ranges::count(kEfficacyIcons, static_cast<EfficacyIconType>(icon)) == 0)
      throw TableError(fmt::format("EfficacyDefine {}: there is no icon {}", effect.id, icon));
  }
}

void Pack(const fs::path& from, const fs::path& to) {
  Texts texts(from);
  const auto save = [&]<class Row>(const std::vector<Row>& rows) {
    Save(to / (TableName<Row>() + ".pbf"), WriteMessage(rows));
    Save(to / ResourceName<Row>(), WriteLocal(rows));
  };
  const auto words = texts.Take<MessageLocal>("MessageLocal");
  Save(to / ResourceName<MessageLocal>(), WriteLocal(words));
  const auto spots = texts.Take<SpotKind>("SpotKind");
  Save(to / ResourceName<SpotKind>(), WriteLocal(spots));
  Save(to / ResourceName<SpotGreeting>(), WriteLocal(texts.Take<SpotGreeting>("SpotGreeting")));
  std::vector<SpotFixtures> models;
  for (const SpotKind& kind : spots) models.push_back({.id = kind.id, .checkedInFixtureId = kind.modelId});
  save(models);
  ForEachTable<boost::mp11::mp_remove<LiveRows, SpotFixtures>>([&]<class Row>(std::type_identity<Row>) {
    const auto rows = texts.Take<Row>(TableName<Row>());
    if constexpr (std::is_same_v<Row, Common>) RequireConstants(rows);
    if constexpr (std::is_same_v<Row, AchievementUnlock>) RequireCounted(rows, words, spots);
    if constexpr (std::is_same_v<Row, StampRallies>) RequireCollected(rows, spots);
    if constexpr (std::is_same_v<Row, EfficacyDefine>) RequireKnown(rows);
    save(rows);
  });
  ForEachTable<LocalRows>([&]<class Row>(std::type_identity<Row>) {
    Save(to / ResourceName<Row>(), WriteLocal(texts.Take<Row>(ClassName<Row>())));
  });
  if (!texts.left().empty()) throw TableError(texts.left().begin()->string() + " belongs to no table");
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    fmt::print(stderr, "usage: masterdata_packer TEXTS PACKED\n");
    return 2;
  }
  try {
    Pack(arguments[1], arguments[2]);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}

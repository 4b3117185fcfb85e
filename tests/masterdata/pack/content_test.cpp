// Checks the content of assets/masterdata, as the game reads it.
#include <gmock/gmock.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <set>

#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "masterdata/tables/live_tables.h"
#include "tests/masterdata/store/add_database.h"

using namespace masterdata;
using testing::IsEmpty;

namespace {

template <class Row>
TableOf<Row> Read() {
  return LoadFile<Row>(FolderSource(MASTERDATA_FOLDER)).value();
}

TEST(Content, LoadsBothFromTheServersFilesAndFromTheGames) {
  for (const bool local : {false, true}) {
    engine::Engine engine;
    FolderSource folder(MASTERDATA_FOLDER);
    Database::DebugSetting::useLocalMasterData = local;
    Database& tables = AddDatabase({folder, folder, [] { return 0; }});
    EXPECT_TRUE(tables.readyLocal());
    tables.LoadMasterData();
    EXPECT_TRUE(tables.ready());
  }
  Database::DebugSetting::useLocalMasterData = false;
}

// Returns the ids in the given columns of Row that no row of Target has. 0 stands for no row.
template <class Target, class Row, class... Columns>
std::vector<std::string> Missing(Columns... columns) {
  const auto targets = Read<Target>();
  std::vector<std::string> missing;
  for (const Row& row : Read<Row>()) {
    for (const std::int32_t id : {row.*columns...}) {
      if (id != 0 && !targets.Find(id)) missing.push_back(ToString(row) + " names " + std::to_string(id));
    }
  }
  return missing;
}

TEST(Content, EveryReferenceBetweenTablesHolds) {
  EXPECT_THAT((Missing<ItemType, ItemData>(&ItemData::type)), IsEmpty());
  EXPECT_THAT((Missing<EfficacyGroup, ItemData>(&ItemData::efficacyGroupId)), IsEmpty());
  EXPECT_THAT(
      (Missing<FieldEfficacyData, EfficacyGroup>(
          &EfficacyGroup::efficacyDataId1, &EfficacyGroup::efficacyDataId2, &EfficacyGroup::efficacyDataId3)),
      IsEmpty());
  EXPECT_THAT((Missing<EfficacyDefine, FieldEfficacyData>(&FieldEfficacyData::efficacyDefineId)), IsEmpty());
  EXPECT_THAT((Missing<ItemData, Skin>(&Skin::itemId)), IsEmpty());
  EXPECT_THAT((Missing<BlockProps, BlockFixtures>(&BlockFixtures::growingPropsPrefabId,
                                                  &BlockFixtures::yeildPropsPrefabId)),
              IsEmpty());
  EXPECT_THAT((Missing<BlockPlaceData, BlockPlace>(&BlockPlace::placeFunction)), IsEmpty());
  EXPECT_THAT((Missing<Appeal, AchievementUnlock>(&AchievementUnlock::appealId)), IsEmpty());
  EXPECT_THAT((Missing<OpItemShopGroupList, OpItemShopList>(&OpItemShopList::shopGroupId)), IsEmpty());
  EXPECT_THAT((Missing<ItemData, CriterionBox>(&CriterionBox::itemId1, &CriterionBox::itemId2,
                                               &CriterionBox::itemId3)),
              IsEmpty());
  for (const HelpArticle& article : Read<HelpArticle>())
    EXPECT_TRUE(std::filesystem::exists("assets/help/en/" + article.articleId + ".txt")) << article.articleId;
}

TEST(Content, EveryTextIdHasItsTextInBothLanguages) {
  const auto texts = Read<TextData>();
  std::set<int> used = {500000001, 500000002, 500000003,
                        500000004, 500000005, 500000006};  // used by the code: descriptions of counters
  ForEachTable<LiveRows>([&]<class Row>(std::type_identity<Row>) {
    for (const Row& row : Read<Row>()) {
      ForEachField(row, [&]<class Value>(std::string_view name, const Value& value) {
        if constexpr (std::is_same_v<Value, std::int32_t>) {
          if (value == 0 || !(name.ends_with("TextId") || name == "textId")) return;
          used.insert(value);
          EXPECT_TRUE(texts.Find(value)) << ToString(row) << " names the text " << value;
        }
      });
    }
  });
  for (const TextData& text : texts) {
    EXPECT_TRUE(used.contains(text.id)) << "nobody shows " << ToString(text);
  }
}

// Returns all tags of a text, without their brackets.
std::multiset<std::string> Tags(const std::string& text) {
  std::multiset<std::string> tags;
  for (std::size_t end = 0, start; (start = text.find('[', end)) != text.npos;) {
    end = text.find(']', start);
    tags.insert(text.substr(start + 1, end - start - 1));
  }
  return tags;
}

TEST(Content, MarkUpIsTheSameInBothLanguagesAndNamesWhatExists) {
  const auto items = Read<ItemData>();
  const auto colours = Read<TextColorDefine>();
  const auto check = [&](const auto& row) {
    SCOPED_TRACE(ToString(row));
    EXPECT_EQ(row.textJa.empty(), row.textEn.empty());
    EXPECT_EQ(Tags(row.textJa), Tags(row.textEn));
    for (const std::string& tag : Tags(row.textJa)) {
      const std::string argument = tag.substr(tag.find(':') + 1);
      EXPECT_TRUE(!tag.starts_with("COLOR:") || colours.Find(argument)) << tag;
      EXPECT_TRUE(!tag.starts_with("ITEM_") || items.Find(std::stoi(argument))) << tag;
    }
  };
  for (const auto& row : Read<TextData>()) check(row);
  for (const auto& row : Read<MessageLocal>()) check(row);
  for (const auto& row : Read<Message>()) check(row);
  for (const auto& row : Read<Term>()) check(row);
}

// Returns the numbers that players read in a text, without their commas.
std::set<double> NumbersIn(std::string text) {
  std::erase(text, ',');
  std::set<double> numbers;
  for (std::size_t at = 0; (at = text.find_first_of("0123456789", at)) != text.npos;) {
    std::size_t length = 0;
    numbers.insert(std::stod(text.substr(at), &length));
    at += length;
  }
  return numbers;
}

TEST(Content, TextsNameTheNumbersOfTheirRows) {
  const auto texts = Read<TextData>();
  const auto check = [&](int id, const std::set<double>& known) {
    const auto text = texts.Find(id);
    for (const std::string& words : {text->textJa, text->textEn})
      EXPECT_THAT(known, testing::IsSupersetOf(NumbersIn(words))) << words;
  };
  for (const AchievementUnlock& goal : Read<AchievementUnlock>()) {
    constexpr double kSquareKilometre = 1'000'000;
    const auto value = double(goal.unlockValue);
    check(goal.textId,
          {value, std::round(value * goal.unitConvertRate * 1000) / 1000, value / kSquareKilometre});
  }
  for (const OpWalkStoneShopList& product : Read<OpWalkStoneShopList>()) {
    const double first = std::atof(product.param2.c_str()), second = std::atof(product.param3.c_str()),
                 hours = second / 60, times = product.purchaseLimitNum;
    check(product.nameTextId, {first, second, first + second, hours});
    check(product.descriptionTextId, {first, second, first + second, hours, times});
  }
}

TEST(Content, RanksAreStepsOfOneLadder) {
  std::int64_t last = -1;
  int rank = 0;
  for (const PlayerRank& row : Read<PlayerRank>()) {
    EXPECT_EQ(row.rank, ++rank);
    EXPECT_GT(row.rankExp, last);
    last = row.rankExp;
  }
  EXPECT_EQ(rank, 60);
  EXPECT_EQ(Read<PlayerRank>().Find(1)->rankExp, 0);
}

TEST(Content, EveryColourOfASkinHasItsBody) {
  std::map<int, int> bodies;
  for (const Skin& skin : Read<Skin>()) bodies[skin.colorGroupId] += skin.bodyGroupId != 0;
  for (const auto& [group, count] : bodies) EXPECT_EQ(count, 1) << "colour group " << group;
}

TEST(Content, TheOutlineOfJapanHoldsItsTownsAndNotItsNeighbours) {
  const auto outline = Read<BlockJapanBoundary>();
  const auto inside = [&](double lat, double lng) {
    bool odd = false;
    const BlockJapanBoundary* a = outline.end() - 1;
    for (const BlockJapanBoundary& b : outline) {
      if ((a->lat > lat) != (b.lat > lat) &&
          lng < a->lng + (lat - a->lat) / (b.lat - a->lat) * (b.lng - a->lng)) {
        odd = !odd;
      }
      a = &b;
    }
    return odd;
  };
  const std::tuple<const char*, double, double> towns[] = {
      {"Wakkanai", 45.42, 141.67},   {"Nemuro", 43.33, 145.58},   {"Tokyo", 35.68, 139.77},
      {"Choshi", 35.73, 140.83},     {"Wajima", 37.39, 136.90},   {"Kushimoto", 33.47, 135.78},
      {"Oki", 36.25, 133.28},        {"Tsushima", 34.20, 129.29}, {"Goto", 32.69, 128.84},
      {"Naha", 26.21, 127.68},       {"Ishigaki", 24.34, 124.16}, {"Yonaguni", 24.47, 122.98},
      {"Chichijima", 27.09, 142.19}, {"Hachijo", 33.11, 139.79},  {"Amami", 28.38, 129.49}};
  for (const auto& [name, lat, lng] : towns) EXPECT_TRUE(inside(lat, lng)) << name;
  EXPECT_FALSE(inside(35.10, 129.04)) << "Busan";
  EXPECT_FALSE(inside(25.03, 121.56)) << "Taipei";
  EXPECT_FALSE(inside(43.12, 131.89)) << "Vladivostok";
}

}  // namespace

#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "masterdata/tables/achievements.h"
#include "masterdata/tables/blocks.h"
#include "masterdata/tables/boxes.h"
#include "masterdata/tables/constants.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/harvest.h"
#include "masterdata/tables/items.h"
#include "masterdata/tables/players.h"
#include "masterdata/tables/shops.h"
#include "masterdata/tables/spot_kinds.h"
#include "masterdata/tables/system.h"
#include "masterdata/tables/texts.h"
#include "server/town/text.h"

namespace server {

namespace rows = masterdata;

// The master data: files for the game, and the tables that the server's own rules use. A missing file is an
// empty table.
class Tables {
 public:
  explicit Tables(std::filesystem::path folder);

  // Returns a table as the game downloads it, with this year's events. May be called from other threads.
  std::string File(const std::string& name, int64_t now) const;
  int Version(int64_t now) const;  // increases when a file is written or an event ends
  void TurnTo(int64_t now);        // updates the rows below for the current year

  int Constant(rows::ConstantName name) const;
  const rows::PlayerRank& RankAt(int64_t experience) const;
  const rows::OpItemShopList* ItemProduct(std::string_view productId) const;

  // Chooses the look of a newly painted block: one of the requested type, according to the rows' weights.
  int Fixture(rows::BlockFixtureType type, uint64_t draw) const;
  rows::BlockFixtureType FixtureType(int id) const;

  const rows::ItemData* Item(int id) const;
  town::Text TextOf(int id) const;
  town::Text TermsOfService() const;
  std::vector<int> EfficaciesOf(const rows::ItemData& item) const;
  const rows::FieldEfficacyData* Efficacy(int id) const;
  rows::EfficacyKind EfficacyKind(int efficacy) const;

  std::vector<rows::PlayerRank> ranks;
  std::vector<rows::BlockFixtures> fixtures;
  std::vector<rows::Skin> skins;
  std::vector<rows::HarvestEarning> harvests;
  std::vector<rows::ItemData> goods;
  std::vector<rows::OpItemShopList> items;
  std::vector<rows::OpWalkStoneShopList> stones;
  std::vector<rows::AchievementUnlock> achievements;
  std::vector<rows::StampRallies> rallies;
  std::vector<rows::SpotKind> spots;
  std::vector<rows::SpotGreeting> greetings;
  std::vector<rows::FieldEfficacyData> efficacies;
  std::vector<rows::EfficacyDefine> efficacyKinds;
  std::vector<rows::EfficacyGroup> efficacyGroups;
  std::vector<rows::Common> constants;
  std::vector<rows::Appeal> appeals;
  std::vector<rows::CriterionBox> boxes;
  std::vector<rows::MonsterData> monsters;
  std::vector<rows::EventBanner> banners;
  std::vector<rows::TextData> texts;
  std::vector<rows::Term> terms;

 private:
  std::string Read(const std::string& name) const;

  std::filesystem::path folder_;
};

// Returns the same date and hour in Japan, some years later.
int64_t YearsLater(int64_t time, int years);

}  // namespace server

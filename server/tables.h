#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "masterdata/schema/masterData.pb.h"

namespace server {

// The master-data files, as the game downloads them and as far as the server's own rules read them. A missing
// file is an empty table.
class Tables {
 public:
  explicit Tables(std::filesystem::path folder);

  std::string File(const std::string& name) const;
  int Version() const;  // grows whenever a file is written anew

  int Constant(std::string_view name, int fallback) const;
  const masterData::playerRankRecord& RankAt(int64_t experience) const;
  const masterData::opItemShopListRecord* ItemProduct(std::string_view product_id) const;

  // The look of a newly painted block: one of the wanted type, by the rows' weights.
  int Fixture(int type, uint64_t draw) const;
  int FixtureType(int id) const;

  int EfficacyKind(int efficacy) const;

  masterData::PlayerRank ranks;
  masterData::BlockFixtures fixtures;
  masterData::Skin skins;
  masterData::HarvestEarning harvests;
  masterData::OpItemShopList items;
  masterData::OpWalkStoneShopList stones;
  masterData::AchievementUnlock achievements;
  masterData::StampRally rallies;
  masterData::FieldEfficacyData efficacies;
  masterData::EfficacyDefine efficacy_kinds;
  masterData::Common constants;
  masterData::Appeal appeals;

 private:
  std::filesystem::path folder_;
};

}  // namespace server

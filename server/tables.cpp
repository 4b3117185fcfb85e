#include "server/tables.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <chrono>

#include "engine/files/files.h"

namespace server {

namespace {

// What a player gets from a table without rows.
const masterData::playerRankRecord& FirstRank() {
  static const masterData::playerRankRecord rank = [] {
    masterData::playerRankRecord row;
    row.set_rank(1);
    row.set_maxqmp(100);
    row.set_playercircle(30);
    return row;
  }();
  return rank;
}

}  // namespace

Tables::Tables(std::filesystem::path folder) : folder_(std::move(folder)) {
  const auto read = [&](const char* name, google::protobuf::Message& table) {
    if (!table.ParseFromString(File(name))) spdlog::error("master data: {} can't be read", name);
  };
  read("PlayerRank", ranks);
  read("BlockFixtures", fixtures);
  read("Skin", skins);
  read("HarvestEarning", harvests);
  read("OpItemShopList", items);
  read("OpWalkStoneShopList", stones);
  read("AchievementUnlock", achievements);
  read("StampRally", rallies);
  read("FieldEfficacyData", efficacies);
  read("EfficacyDefine", efficacy_kinds);
  read("Common", constants);
  read("Appeal", appeals);
}

std::string Tables::File(const std::string& name) const {
  const auto named = [](char c) { return std::isalnum(static_cast<unsigned char>(c)); };
  if (!std::all_of(name.begin(), name.end(), named)) return "";
  return engine::ReadFile(folder_ / (name + ".pbf")).value_or("");
}

int Tables::Version() const {
  int64_t latest = 1;
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator(folder_, error)) {
    const auto written = std::chrono::file_clock::to_sys(file.last_write_time(error));
    latest = std::max<int64_t>(latest,
                               std::chrono::floor<std::chrono::seconds>(written).time_since_epoch().count());
  }
  return int(latest);
}

int Tables::Constant(std::string_view name, int fallback) const {
  for (const auto& row : constants.commonrecord()) {
    if (row.constantname() == name) return row.parameter();
  }
  return fallback;
}

const masterData::playerRankRecord& Tables::RankAt(int64_t experience) const {
  const masterData::playerRankRecord* rank = nullptr;
  for (const auto& row : ranks.playerrankrecord()) {
    if (!rank || row.rankexp() <= experience) rank = &row;
  }
  return rank ? *rank : FirstRank();
}

const masterData::opItemShopListRecord* Tables::ItemProduct(std::string_view product_id) const {
  for (const auto& row : items.opitemshoplistrecord()) {
    if (row.productid() == product_id) return &row;
  }
  return nullptr;
}

int Tables::Fixture(int type, uint64_t draw) const {
  double total = 0;
  for (const auto& row : fixtures.blockfixturesrecord()) total += row.type() == type ? row.weight() : 0;
  double left = double(draw >> 11) * 0x1p-53 * total;
  for (const auto& row : fixtures.blockfixturesrecord()) {
    if (row.type() != type) continue;
    left -= row.weight();
    if (left <= 0) return row.id();
  }
  return fixtures.blockfixturesrecord_size() > 0 ? fixtures.blockfixturesrecord(0).id() : 1;
}

int Tables::FixtureType(int id) const {
  for (const auto& row : fixtures.blockfixturesrecord()) {
    if (row.id() == id) return row.type();
  }
  return 0;
}

int Tables::EfficacyKind(int efficacy) const {
  for (const auto& row : efficacies.fieldefficacydatarecord()) {
    if (row.id() != efficacy) continue;
    for (const auto& kind : efficacy_kinds.efficacydefinerecord()) {
      if (kind.id() == row.efficacydefineid()) return kind.efficacykind();
    }
  }
  return 0;
}

}  // namespace server

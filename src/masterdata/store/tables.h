#pragma once

#include <array>
#include <boost/mp11/algorithm.hpp>
#include <tuple>

#include "masterdata/store/database.h"
#include "masterdata/tables/live_tables.h"

namespace masterdata {

// The rows of all tables by id, and of some tables also by other columns.
struct Database::Tables {
  boost::mp11::mp_rename<boost::mp11::mp_transform<TableOf, boost::mp11::mp_append<LocalRows, LiveRows>>,
                         std::tuple>
      all;
  Table<std::string, Common> constantsByName;
  Table<std::string, SoundNonResident> soundsNonResidentById;
  Table<std::int32_t, DebugBlockAttribute> debugAttributesById;
  std::array<std::vector<RowRef<AchievementUnlock>>, kAchievementCategories> achievementsByCategory;

  // Stores the rows of a table. Throws TableError if they break a rule of the table.
  template <class Row>
  void Accept(std::vector<Row> rows) {
    TableOf<Row> table(std::move(rows), &Row::id);
    Index(table);
    std::get<TableOf<Row>>(all) = std::move(table);
  }

 private:
  template <class Row>
  void Index(TableOf<Row>&) {}
  void Index(TableOf<BlockPoi>& table) { table = table.By(&BlockPoi::poiId); }
  void Index(TableOf<PlayerRank>& table) { table = table.By(&PlayerRank::rank); }
  void Index(TableOf<Common>& table) { constantsByName = table.By(&Common::constantName); }
  void Index(TableOf<SoundNonResident>& table) {
    soundsNonResidentById = table.By(&SoundNonResident::soundId);
  }
  void Index(TableOf<DebugBlockAttribute>& table) {
    debugAttributesById = table.By(&DebugBlockAttribute::blockAttributeId);
  }
  void Index(TableOf<AchievementUnlock>& table);
};

template <class Row>
const TableOf<Row>& Database::All() const {
  return std::get<TableOf<Row>>(tables_->all);
}

}  // namespace masterdata

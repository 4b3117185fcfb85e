#pragma once

#include <string>
#include <vector>

#include "masterdata/store/table.h"

namespace masterdata {
class Database;
struct Appeal;
}  // namespace masterdata

namespace screens {

using AppealRef = masterdata::RowRef<masterdata::Appeal>;

// Returns the badges with these ids, in their order. Ids that the master data doesn't know are left out.
std::vector<AppealRef> FindAppeals(const masterdata::Database& tables, const std::vector<std::int32_t>& ids);
std::string PictureOf(const masterdata::Appeal& appeal);  // name of the picture; empty if there is none

// The badges that a player has earned, in the order of the game, and the choice of those that are shown.
class AppealWork {
 public:
  struct Content {
    AppealRef appeal;
    int place = 0;  // place among the badges that are shown, from 1; 0: not shown
  };

  AppealWork() = default;
  // `selectMax`: how many can be shown at most.
  AppealWork(const masterdata::Database& tables, const std::vector<std::int32_t>& appeals,
             const std::vector<std::int32_t>& selected, int selectMax);

  const std::vector<Content>& contents() const { return contents_; }
  int selectMax() const { return selectMax_; }
  int GetSelectedCount() const;
  std::vector<std::int32_t> GetSelectedIds() const;  // in the order in which they are shown

  // Adds a badge as the last one that is shown, or removes it, so that the following ones move up. Returns
  // false if there is no room for another one.
  bool SwitchSelect(int index);

 private:
  std::vector<Content> contents_;
  int selectMax_ = 0;
};

}  // namespace screens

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

// The badges with these ids, in their order. Those that master data doesn't know are left out.
std::vector<AppealRef> FindAppeals(const masterdata::Database& tables, const std::vector<std::int32_t>& ids);
std::string PictureOf(const masterdata::Appeal& appeal);  // its name; empty where it has none

// The badges that a player has earned, by their order in the game, and which of them are to be shown.
class AppealWork {
 public:
  struct Content {
    AppealRef appeal;
    int place = 0;  // its place among those that are shown, from 1; 0: it isn't
  };

  AppealWork() = default;
  // At most so many can be shown.
  AppealWork(const masterdata::Database& tables, const std::vector<std::int32_t>& appeals,
             const std::vector<std::int32_t>& selected, int selectMax);

  const std::vector<Content>& contents() const { return contents_; }
  int selectMax() const { return selectMax_; }
  int GetSelectedCount() const;
  std::vector<std::int32_t> GetSelectedIds() const;  // in the order in which they are shown

  // Shows one more, as the last, or one less: those behind it move up. False when there is no room.
  bool SwitchSelect(int index);

 private:
  std::vector<Content> contents_;
  int selectMax_ = 0;
};

}  // namespace screens

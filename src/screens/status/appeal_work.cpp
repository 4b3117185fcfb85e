#include "screens/status/appeal_work.h"

#include <fmt/format.h>

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/system.h"

namespace screens {

std::vector<AppealRef> FindAppeals(const masterdata::Database& tables, const std::vector<std::int32_t>& ids) {
  const auto all = tables.GetAppealData();
  std::vector<AppealRef> found;
  for (const std::int32_t id : ids) {
    const auto row = std::ranges::find(all, id, [](const AppealRef& appeal) { return appeal->id; });
    if (row != all.end()) found.push_back(*row);
  }
  return found;
}

std::string PictureOf(const masterdata::Appeal& appeal) {
  return appeal.iconId > 0 ? fmt::format("Appeal_{}", appeal.iconId) : "";
}

AppealWork::AppealWork(const masterdata::Database& tables, const std::vector<std::int32_t>& appeals,
                       const std::vector<std::int32_t>& selected, int selectMax)
    : selectMax_(selectMax) {
  for (const AppealRef& appeal : FindAppeals(tables, appeals)) contents_.push_back({appeal});
  std::ranges::stable_sort(contents_, {}, [](const Content& content) { return content.appeal->order; });
  int number = 0;
  for (const std::int32_t id : selected) {
    const auto content =
        std::ranges::find(contents_, id, [](const Content& content) { return content.appeal->id; });
    if (content != contents_.end() && content->place == 0) content->place = ++number;
  }
}

int AppealWork::GetSelectedCount() const {
  return static_cast<int>(
      std::ranges::count_if(contents_, [](const Content& content) { return content.place > 0; }));
}

std::vector<std::int32_t> AppealWork::GetSelectedIds() const {
  std::vector<std::int32_t> ids(GetSelectedCount());
  for (const Content& content : contents_) {
    if (content.place > 0) ids[content.place - 1] = content.appeal->id;
  }
  return ids;
}

bool AppealWork::SwitchSelect(int index) {
  Content& content = contents_.at(index);
  if (content.place == 0) {
    if (GetSelectedCount() >= selectMax_) return false;
    content.place = GetSelectedCount() + 1;
    return true;
  }
  const int gone = std::exchange(content.place, 0);
  for (Content& other : contents_) other.place -= other.place > gone;
  return true;
}

}  // namespace screens

#include <fmt/format.h>

#include <chrono>
#include <ctime>

#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "save/kept_rows.h"

namespace save {

using framework::DateTime;
using IdLists = framework::OrderedDictionary<std::string, Ids>;

std::string DateText(DateTime date) {
  const std::time_t time = date.time_since_epoch().count();
  std::tm t{};
  gmtime_r(&time, &t);
  return fmt::format("{:04}/{:02}/{:02} {}:{:02}:{:02}", t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour,
                     t.tm_min, t.tm_sec);
}

// Reads a date in the Japanese or the English format, because devices have written both.
DateTime ReadDate(const std::string& text) {
  for (const char* form : {"%Y/%m/%d %H:%M:%S", "%m/%d/%Y %I:%M:%S %p"}) {
    std::tm t{};
    const char* end = strptime(text.c_str(), form, &t);
    if (end != nullptr && *end == '\0') return DateTime(std::chrono::seconds(timegm(&t)));
  }
  return kNoDate;
}

Ids ReadJsonList(const std::string& text, const char* name) {
  try {
    const auto lists = framework::Json<IdLists>::Deserialize(text);
    if (lists && lists->ContainsKey(name)) return lists->at(name);
  } catch (const framework::JsonError&) {
  }
  return {};
}

std::string WriteJsonList(const Ids& ids, const char* name) {
  IdLists lists;
  lists.Add(name, ids);
  return framework::Json<IdLists>::Serialize(lists);
}

}  // namespace save

#include "state/game/session/session_context.h"

#include <algorithm>

#include "state/game/reading/reading.h"

namespace state {

bool SessionContext::IsThere(bool part, const char* name) {
  if (part) return true;
  WarnOnce(std::string("a reply about the player has no ") + name);
  outdated.player = true;
  return false;
}

bool SessionContext::ReadCount(const char* name, const std::string& text, std::int64_t& count) {
  const auto read = state::ReadCount(name, text);
  if (!read) outdated.player = true;
  count = read.value_or(count);
  return read.has_value();
}

void ReplyOrder::Check(Outdated& outdated, bool Outdated::* part) {
  const std::int64_t time = NowMilliseconds();
  if (time < last_) outdated.*part = outdated.soon = true;
  last_ = time;
}

}  // namespace state

#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/request/shared_records.h"
#include "state/game/session/session_context.h"

namespace state {

// The number of notes that the player can still write, and the most recent notes.
class Notes {
 public:
  using Recent = std::optional<std::vector<network::records::Note>>;

  explicit Notes(SessionContext& session) : session_(session) {}

  std::int32_t remainCount() const;                 // without the new notes that the server hasn't answered
  const Recent& recent() const { return recent_; }  // empty until a reply has contained notes
  int changes() const { return changes_; }          // number of changes since the session began

  void Reflect(const std::optional<network::records::NoteRemain>& remain, const Recent& recent = {});

 private:
  SessionContext& session_;
  ReplyOrder order_;
  std::int32_t remainCount_ = 0;
  Recent recent_;
  std::int64_t recentTime_ = 0;  // server time of recent_; an older answer is ignored
  int changes_ = 0;
};

}  // namespace state

#pragma once

#include <atomic>
#include <memory>

#include "framework/database/sqlite_file.h"

namespace server {

using framework::DamagedFile;

// The part of a state file into which each change goes first. The system still holds what was committed in
// its memory, where a power cut would reach it.
class Journal {
 public:
  explicit Journal(const std::filesystem::path& file);
  ~Journal();
  Journal(const Journal&) = delete;
  Journal& operator=(const Journal&) = delete;

  // Until the disk has all that was committed up to this change of the store. From any thread, while others
  // use the store.
  void WaitForDisk(int64_t change) const;

 private:
  const int file_;
  mutable std::atomic<int64_t> on_disk_ = 0;  // the last change that is known to lie there
};

// The server's state file, with its tables.
class Store : public framework::SqliteFile {
 public:
  // An empty path keeps everything in memory.
  explicit Store(const std::filesystem::path& file);

  // None in memory, nor on a disk that allows no such part: there each change waits by itself. Whoever holds
  // it may wait longer than the store is open.
  const std::shared_ptr<const Journal>& journal() const { return journal_; }

  int64_t last_change();  // their number since the store was opened

  // A whole file of its own. Throws DamagedFile where anything in this one can't be read.
  void WriteCopy(const std::filesystem::path& file);

 private:
  std::shared_ptr<const Journal> journal_;
};

}  // namespace server

#pragma once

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

  // Until the disk has all that was committed so far. From any thread, while others use the store.
  void WaitForDisk() const;

 private:
  const int file_;
};

// The server's state file, with its tables.
class Store : public framework::SqliteFile {
 public:
  // An empty path keeps everything in memory.
  explicit Store(const std::filesystem::path& file);

  // None in memory, nor on a disk that allows no such part: there each change waits by itself. Whoever holds
  // it may wait longer than the store is open.
  const std::shared_ptr<const Journal>& journal() const { return journal_; }

  // A whole file of its own. Throws DamagedFile where anything in this one can't be read.
  void WriteCopy(const std::filesystem::path& file);

 private:
  std::shared_ptr<const Journal> journal_;
};

}  // namespace server

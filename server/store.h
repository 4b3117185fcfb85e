#pragma once

#include "framework/database/sqlite_file.h"

namespace server {

using framework::DamagedFile;

// The server's state file, with its tables.
class Store : public framework::SqliteFile {
 public:
  // An empty path keeps everything in memory.
  explicit Store(const std::filesystem::path& file);

  // A whole file of its own. Throws DamagedFile where anything in this one can't be read.
  void WriteCopy(const std::filesystem::path& file);
};

}  // namespace server

#pragma once

#include "framework/database/sqlite_file.h"

namespace server {

using framework::DamagedFile;

// The server's database file, with its tables.
class Store : public framework::SqliteFile {
 public:
  // An empty path keeps the data in memory.
  explicit Store(const std::filesystem::path& file);

  void Check();  // throws DamagedFile if anything is unreadable
  // Writes a complete copy to another file.
  void WriteCopy(const std::filesystem::path& file);
};

}  // namespace server

#pragma once

#include <functional>
#include <string>

namespace masterdata {

// A table that couldn't be loaded, as reported to the player.
struct LoadFailure {
  static constexpr int kUnreadable = 1002;  // status if the client can't read the file

  std::string table;
  int code;
  std::string reason;
};

// Provides the files of the tables: from the server through the file cache, or from the game's own folder.
// Owned by the code that creates the store, and outlives the store.
class TableSource {
 public:
  using OnFinish = std::function<void(std::string bytes)>;
  using OnError = std::function<void(int code, std::string reason)>;

  virtual ~TableSource() = default;

  // Calls one of the two callbacks on the main thread, within this call or in a later frame. Requests may end
  // in any order. An empty file is a table without rows.
  virtual void Fetch(const std::string& file, OnFinish onFinish, OnError onError) = 0;

  // Drops a cached file that turned out to be damaged, so that the next Fetch loads it again.
  virtual void Forget(const std::string& file) = 0;
};

}  // namespace masterdata

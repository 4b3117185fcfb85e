#pragma once

#include <functional>
#include <string>

namespace masterdata {

// A table that could not be loaded, for the player to see.
struct LoadFailure {
  static constexpr int kUnreadable = 1002;  // the status of a failure on the client's side

  std::string table;
  int code;
  std::string reason;
};

// Where the files of the tables come from: the server through the file cache, or the game's own folder. Owned
// by whoever creates the store, and outlives it.
class TableSource {
 public:
  using OnFinish = std::function<void(std::string bytes)>;
  using OnError = std::function<void(int code, std::string reason)>;

  virtual ~TableSource() = default;

  // Calls one of the two on the main thread, now or in a later frame; requests end in any order. An empty
  // file is a table without rows.
  virtual void Fetch(const std::string& file, OnFinish onFinish, OnError onError) = 0;

  // Drops a kept copy of a file that turned out to be damaged, so that the next Fetch brings a new one.
  virtual void Forget(const std::string& file) = 0;
};

}  // namespace masterdata

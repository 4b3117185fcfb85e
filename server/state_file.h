#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <future>
#include <memory>
#include <optional>
#include <string>

#include "server/store.h"

namespace server {

// The store in its file, with a copy from the last time that the file was completely readable. The copy is
// made when the file is opened and closed, and once a day in between. A damaged file isn't changed until a
// player agrees to continue without it. An undamaged file is accepted from any source, such as another
// machine or a backup.
class StateFile {
 public:
  explicit StateFile(std::filesystem::path file);  // an empty path keeps the data in memory
  ~StateFile();

  Store* store() { return store_.get(); }  // null while the file is damaged
  // Copies the file in the background if that wasn't done for a day. Throws DamagedFile if the last attempt
  // has found the file damaged.
  void KeepDailyCopy(std::chrono::system_clock::time_point now);
  std::string folder() const { return file_.parent_path(); }
  void Close(const DamagedFile& damage);
  std::string Question(bool english) const;
  void GoOnWithoutIt();  // uses the copy, or starts with an empty store if there is none

 private:
  void Open();
  void ForgetAnswers(const std::string& requests, int64_t age);  // seconds
  void KeepCopy() const;
  bool IsOfNow(const std::filesystem::path& copy) const;

  const std::filesystem::path file_, copy_, sum_;
  std::unique_ptr<Store> store_;
  std::optional<std::chrono::system_clock::time_point> copied_;
  std::future<void> copying_;
};

}  // namespace server

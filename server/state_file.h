#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "server/store.h"

namespace server {

// The store in its file, with a copy beside it from the last time when all of it could be read. A damaged
// file stays as it is until a player agrees to go on without it. A whole file is the players' world,
// wherever it comes from: they may have brought it from another machine, or back from a backup.
class StateFile {
 public:
  explicit StateFile(std::filesystem::path file);  // an empty path keeps all in memory
  ~StateFile();

  Store* store() { return store_.get(); }  // none while the file is damaged
  std::string folder() const { return file_.parent_path(); }
  void Close(const DamagedFile& damage);
  std::string Question(bool english) const;
  void GoOnWithoutIt();  // with the copy where there is one, else anew

 private:
  void Open();
  void KeepCopy();

  const std::filesystem::path file_, copy_;
  std::unique_ptr<Store> store_;
};

}  // namespace server

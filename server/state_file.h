#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "server/store.h"

namespace server {

// The store in its file, with a copy beside it from the last time when all of it could be read. A damaged
// file stays as it is until a player agrees to go on without it. While the server rests, a sum beside the
// file tells of every byte that changes.
class StateFile {
 public:
  explicit StateFile(std::filesystem::path file);  // an empty path keeps all in memory
  ~StateFile();

  Store* store() { return store_.get(); }  // none while the file is damaged
  void Close(const DamagedFile& damage);
  std::string Question(bool english) const;
  void GoOnWithoutIt();  // with the copy where there is one, else anew

 private:
  void Open();
  void KeepCopy();
  void CheckSum() const;
  void KeepSum() const;

  const std::filesystem::path file_, copy_, sum_;
  std::unique_ptr<Store> store_;
};

}  // namespace server

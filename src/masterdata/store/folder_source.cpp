#include "masterdata/store/folder_source.h"

#include "engine/files/files.h"

namespace masterdata {

std::optional<std::string> FolderSource::Read(const std::string& file) const {
  return engine::ReadFile(folder_ / file);
}

void FolderSource::Fetch(const std::string& file, OnFinish onFinish, OnError onError) {
  if (auto bytes = Read(file)) {
    onFinish(std::move(*bytes));
  } else {
    onError(LoadFailure::kUnreadable, "there is no such file");
  }
}

}  // namespace masterdata

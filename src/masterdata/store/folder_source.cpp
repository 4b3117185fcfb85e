#include "masterdata/store/folder_source.h"

#include <fstream>
#include <iterator>

namespace App::Data {

std::optional<std::string> FolderSource::Read(const std::string& file) const {
  std::ifstream stream(folder_ / file, std::ios::binary);
  if (!stream) return std::nullopt;
  return std::string(std::istreambuf_iterator<char>(stream), {});
}

void FolderSource::Fetch(const std::string& file, OnFinish onFinish, OnError onError) {
  if (auto bytes = Read(file)) {
    onFinish(std::move(*bytes));
  } else {
    onError(LoadFailure::kUnreadable, "there is no such file");
  }
}

}  // namespace App::Data

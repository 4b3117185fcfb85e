#include "engine/files/files.h"

#include <fcntl.h>
#include <spdlog/spdlog.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <mutex>
#include <set>
#include <system_error>
#include <vector>

#include "engine/files/part_file.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Logs a failed write, but only the first of several in a row for the same file. An empty `error` reports a
// successful write. Returns whether the write was successful.
bool Report(const fs::path& path, const std::string& error) {
  static std::mutex mutex;
  static std::set<fs::path> failing;
  std::lock_guard lock(mutex);
  if (error.empty()) {
    failing.erase(path);
  } else if (failing.insert(path).second) {
    spdlog::error("can't save {}: {}; the game goes on without it", path.string(), error);
  }
  return error.empty();
}

}  // namespace

// Reads in pieces until the end, because virtual files of the system don't report their true size.
std::optional<std::string> ReadFile(const fs::path& path) {
  constexpr std::size_t kPiece = 1 << 16;
  std::ifstream file(path, std::ios::binary);
  if (!file || fs::is_directory(path)) return std::nullopt;
  std::string bytes;
  std::size_t size = 0;
  while (file) {
    if (bytes.size() < size + kPiece) bytes.resize(2 * size + kPiece);
    file.read(bytes.data() + size, static_cast<std::streamsize>(bytes.size() - size));
    size += static_cast<std::size_t>(file.gcount());
  }
  if (file.bad()) return std::nullopt;
  bytes.resize(size);
  bytes.shrink_to_fit();
  return bytes;
}

bool WriteFile(const fs::path& path, std::string_view bytes) {
  try {
    PartFile file(path, 0600);
    file.Write(bytes);
    file.Commit();
  } catch (const std::system_error& e) {
    return Report(path, e.code().message());
  }
  return Report(path, "");
}

namespace {

bool WriteAtOnce(const fs::path& path, std::string_view bytes, int how) {
  const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | how, 0600);
  const ssize_t written = file >= 0 ? ::write(file, bytes.data(), bytes.size()) : -1;
  const int error = written >= 0 ? ENOSPC : errno;  // a short write: the disk is full
  if (file >= 0) ::close(file);
  return Report(path, written == std::ssize(bytes) ? "" : std::generic_category().message(error));
}

std::vector<fs::path> setAside;

}  // namespace

bool AppendToFile(const fs::path& path, std::string_view bytes) { return WriteAtOnce(path, bytes, O_APPEND); }
bool Overwrite(const fs::path& path, std::string_view bytes) { return WriteAtOnce(path, bytes, 0); }

bool SetAside(const fs::path& path) {
  fs::path aside = path.string() + ".unreadable";
  for (int i = 2; fs::exists(aside); ++i) aside = path.string() + ".unreadable" + std::to_string(i);
  std::error_code error;
  fs::rename(path, aside, error);
  spdlog::error("{} can't be read and starts anew; the old file {}", path.string(),
                error ? "stays, and nothing will be saved" : "is kept as " + aside.filename().string());
  if (!error) setAside.push_back(aside);
  return !error;
}

std::optional<fs::path> TakeSetAside() {
  if (setAside.empty()) return std::nullopt;
  const fs::path path = setAside.back();
  setAside.pop_back();
  return path;
}

}  // namespace engine

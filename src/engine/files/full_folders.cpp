#include "engine/files/full_folders.h"

#include <algorithm>
#include <system_error>
#include <vector>

#include "engine/files/part_file.h"

namespace engine {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

namespace {

constexpr std::uintmax_t kSpare = 16 << 20;  // bytes to keep free, or the next file would fill the disk again

struct Entry {
  FullFolder folder;
  std::uintmax_t wanted;
  Clock::time_point triedAt;
};
std::vector<Entry> entries;

// Tries to create a file of the wanted size, because only that covers free space, quotas and permissions.
bool IsFull(Entry& entry) {
  entry.triedAt = Clock::now();
  try {
    PartFile(entry.folder.path / "room").Reserve(entry.wanted);
    return false;
  } catch (const std::system_error&) {
    std::error_code error;
    const std::uintmax_t available = fs::space(entry.folder.path, error).available;
    entry.folder.missing = !error && available < entry.wanted ? entry.wanted - available : 0;
    return true;
  }
}

void TryAgain() {
  std::erase_if(entries, [](Entry& entry) {
    return Clock::now() - entry.triedAt >= FullFolders::tryEvery && !IsFull(entry);
  });
}

}  // namespace

bool FullFolders::Report(const fs::path& folder, std::uintmax_t size) {
  std::erase_if(entries, [&](const Entry& entry) { return entry.folder.path == folder; });
  Entry entry{{folder}, size + kSpare, {}};
  const bool isFull = IsFull(entry);
  if (isFull) entries.push_back(std::move(entry));
  return isFull;
}

bool FullFolders::Has(const fs::path& folder) {
  TryAgain();
  return std::ranges::any_of(entries, [&](const Entry& entry) { return entry.folder.path == folder; });
}

std::optional<FullFolder> FullFolders::First() {
  TryAgain();
  return entries.empty() ? std::nullopt : std::optional(entries.front().folder);
}

}  // namespace engine

/*
 * Keeps a row with size, last access and expiry for each cached file and works out which files
 * must go. Work on the rows runs inside Use, which opens the database on demand and turns a
 * failure into an empty result. Open sums up currentTotal_, which CreateEntry and RemoveEntries
 * then keep in step. The files themselves are deleted by the caller, who follows up with
 * RemoveEntries.
 */
#include "framework/cache/file_cache_database.h"

#include <fmt/chrono.h>
#include <spdlog/spdlog.h>

#include <stdexcept>

namespace framework {
namespace {

// Run at every opening, hence IF NOT EXISTS. The index has the order FindKeysOverLimit asks for,
// so the oldest rows are found without sorting.
constexpr char kTables[] = R"(
  CREATE TABLE IF NOT EXISTS "Entry" (
    "Key" varchar PRIMARY KEY NOT NULL, "Size" bigint, "LastAccess" datetime, "Expire" datetime);
  CREATE INDEX IF NOT EXISTS "EntryAge" ON "Entry" ("LastAccess", "Size" DESC);
)";

// Zero-padded fields from year to second sort by time as plain text, which Expired relies on:
// 09:59:59 comes before 10:00:00.
std::string LocalText(FileCacheDatabase::Time time) {
  return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::localtime(std::chrono::system_clock::to_time_t(time)));
}

std::string UtcNowText() {
  return fmt::format("{:%Y-%m-%d %H:%M:%S}",
                     fmt::gmtime(std::chrono::system_clock::to_time_t(std::chrono::system_clock::now())));
}

std::uint64_t SizeOf(SqliteFile& file, const std::string& key) {
  auto entry = file.Query(R"(SELECT "Size" FROM "Entry" WHERE "Key" = ?)", key);
  return entry.Next() ? entry.Number(0) : 0;
}

}  // namespace

FileCacheDatabase::FileCacheDatabase(std::filesystem::path directory, std::uint64_t limitSize,
                                     bool respectMaxAge)
    : dbFilePath_(std::move(directory)), limitSize_(limitSize), respectMaxAge_(respectMaxAge) {}

SqliteFile& FileCacheDatabase::Open() {
  if (file_) return *file_;
  file_.emplace(dbFilePath_ / kFileName).CreateTables(kTables);
  auto sum = file_->Query(R"(SELECT sum("Size") FROM "Entry")");
  sum.Next();
  currentTotal_ = sum.Number(0);
  return *file_;
}

// Runs `work` on the index. If that fails, logs the error and returns an empty result: a broken index costs
// cache hits, but never stops the game.
template <class F>
auto FileCacheDatabase::Use(F&& work) -> std::invoke_result_t<F, SqliteFile&> {
  try {
    return work(Open());
  } catch (const DamagedFile& e) {
    spdlog::warn("the cache index in {} is damaged: {}", dbFilePath_.string(), e.what());
    // Closed before the files are deleted; the next use then starts with an empty database.
    Close();
    for (const char* suffix : {"", "-wal", "-shm"}) {
      std::error_code ignored;
      std::filesystem::remove(dbFilePath_ / (std::string(kFileName) + suffix), ignored);
    }
  } catch (const SqliteError& e) {
    spdlog::warn("cache index {}", e.what());
    Close();
  } catch (const std::filesystem::filesystem_error& e) {
    spdlog::warn("cache index: {}", e.what());
  }
  return std::invoke_result_t<F, SqliteFile&>();
}

bool FileCacheDatabase::Expired(const std::string& key) {
  // Negated outside Use, so that the false it returns after an error means expired, like a missing
  // row.
  return !Use([&](SqliteFile& file) {
    auto entry = file.Query(R"(SELECT "Expire" FROM "Entry" WHERE "Key" = ?)", key);
    if (!entry.Next()) return false;
    return !respectMaxAge_ || entry.Text(0) >= LocalText(std::chrono::system_clock::now());
  });
}

std::vector<std::string> FileCacheDatabase::CreateEntry(const std::filesystem::path& path, std::uint64_t size,
                                                        Time expire) {
  const std::string key = KeyFromPath(path);
  return Use([&](SqliteFile& file) {
    // Unsigned wrap-around gives the right total for a shrunken file too: at a total of 100, 10
    // replacing 30 adds 2^64 - 20 and leaves 80. If Run then throws an SqliteError, Use closes the
    // database and the next Open sums up afresh.
    currentTotal_ += size - SizeOf(file, key);
    file.Run(R"(INSERT OR REPLACE INTO "Entry" ("Key", "Size", "LastAccess", "Expire") VALUES (?, ?, ?, ?))",
             key, size, UtcNowText(), LocalText(expire));
    return FindKeysOverLimit(file);
  });
}

std::vector<std::string> FileCacheDatabase::FindKeysOverLimit(SqliteFile& file) {
  std::vector<std::string> keys;
  if (limitSize_ == 0 || currentTotal_ <= limitSize_) return keys;
  // A copy, as the rows count until RemoveEntries deletes them. With limit 100, total 130 and
  // oldest sizes 20 and 25, both keys are returned: 110 is still over, 85 isn't.
  std::uint64_t total = currentTotal_;
  auto oldest = file.Query(R"(SELECT "Key", "Size" FROM "Entry" ORDER BY "LastAccess", "Size" DESC LIMIT ?)",
                           kCheckedAtOnce * kMostRounds);
  while (total > limitSize_ && oldest.Next()) {
    keys.push_back(oldest.Text(0));
    total -= oldest.Number(1);
  }
  return keys;
}

void FileCacheDatabase::RemoveEntry(const std::filesystem::path& path) { RemoveEntries({KeyFromPath(path)}); }

void FileCacheDatabase::RemoveEntries(const std::vector<std::string>& keys) {
  if (keys.empty()) return;
  Use([&](SqliteFile& file) {
    SqliteFile::Transaction transaction(file);
    std::uint64_t removed = 0;
    for (const std::string& key : keys) {
      auto entry = file.Query(R"(DELETE FROM "Entry" WHERE "Key" = ? RETURNING "Size")", key);
      // A key without a row, such as one listed twice, adds nothing.
      if (entry.Next()) removed += entry.Number(0);
    }
    transaction.Commit();
    currentTotal_ -= removed;
  });
}

void FileCacheDatabase::UpdateLastAccess(const std::filesystem::path& path) {
  const std::string key = KeyFromPath(path);
  Use([&](SqliteFile& file) {
    file.Run(R"(UPDATE "Entry" SET "LastAccess" = ? WHERE "Key" = ?)", UtcNowText(), key);
  });
}

std::unordered_set<std::string> FileCacheDatabase::Keys() {
  return Use([&](SqliteFile& file) {
    std::unordered_set<std::string> keys;
    for (auto all = file.Query(R"(SELECT "Key" FROM "Entry")"); all.Next();) keys.insert(all.Text(0));
    return keys;
  });
}

std::string FileCacheDatabase::KeyFromPath(const std::filesystem::path& path) {
  std::string key = path.filename();
  // Thrown before Use is entered, so the caller has to handle it.
  if (key.size() != kKeyLength) {
    throw std::invalid_argument(fmt::format("hashed filename length should be exactly {}", kKeyLength));
  }
  return key;
}

}  // namespace framework

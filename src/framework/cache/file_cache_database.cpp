#include "framework/cache/file_cache_database.h"

#include <fmt/chrono.h>
#include <spdlog/spdlog.h>
#include <sqlite3.h>

#include <stdexcept>

namespace framework {
namespace {

struct DatabaseError : std::runtime_error {
  explicit DatabaseError(sqlite3* db)
      : std::runtime_error(sqlite3_errmsg(db)),
        damaged(sqlite3_errcode(db) == SQLITE_CORRUPT || sqlite3_errcode(db) == SQLITE_NOTADB) {}
  bool damaged;
};

// One prepared statement; texts given to it must outlive it.
class Statement {
 public:
  Statement(sqlite3* db, const char* sql) : db_(db) {
    if (sqlite3_prepare_v2(db, sql, -1, &statement_, nullptr) != SQLITE_OK) throw DatabaseError(db);
  }
  ~Statement() { sqlite3_finalize(statement_); }
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  Statement& Bind(std::string_view text) {
    sqlite3_bind_text(statement_, ++bound_, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    return *this;
  }
  Statement& Bind(std::uint64_t number) {
    sqlite3_bind_int64(statement_, ++bound_, static_cast<sqlite3_int64>(number));
    return *this;
  }
  // Runs up to the next row; false when there is none.
  bool Step() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) throw DatabaseError(db_);
    return result == SQLITE_ROW;
  }
  void Reset() {
    sqlite3_reset(statement_);
    bound_ = 0;
  }
  std::string Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return text != nullptr ? text : "";
  }
  std::uint64_t Number(int column) const {
    return static_cast<std::uint64_t>(sqlite3_column_int64(statement_, column));
  }

 private:
  sqlite3* db_;
  sqlite3_stmt* statement_ = nullptr;
  int bound_ = 0;
};

void Execute(sqlite3* db, const char* sql) {
  if (sqlite3_exec(db, sql, nullptr, nullptr, nullptr) != SQLITE_OK) throw DatabaseError(db);
}

std::string LocalText(FileCacheDatabase::Time time) {
  return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::localtime(std::chrono::system_clock::to_time_t(time)));
}

std::string UtcNowText() {
  return fmt::format("{:%Y-%m-%d %H:%M:%S}",
                     fmt::gmtime(std::chrono::system_clock::to_time_t(std::chrono::system_clock::now())));
}

}  // namespace

FileCacheDatabase::FileCacheDatabase(std::filesystem::path directory, std::uint64_t limitSize,
                                     bool respectMaxAge)
    : mDBFilePath(std::move(directory)), mLimitSize(limitSize), mRespectMaxAge(respectMaxAge) {}

FileCacheDatabase::~FileCacheDatabase() { Close(); }

void FileCacheDatabase::Close() {
  sqlite3_close(mDBConn);
  mDBConn = nullptr;
}

// WAL keeps the index whole when the process dies at any moment, and spares the main thread a wait for the
// disk on every write.
void FileCacheDatabase::Open() {
  if (mDBConn != nullptr) return;
  std::filesystem::create_directories(mDBFilePath);
  const std::string file = mDBFilePath / kFileName;
  if (sqlite3_open_v2(file.c_str(), &mDBConn, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr) !=
      SQLITE_OK) {
    throw DatabaseError(mDBConn);
  }
  Execute(mDBConn, R"(
      PRAGMA journal_mode = WAL;
      PRAGMA synchronous = NORMAL;
      CREATE TABLE IF NOT EXISTS "Entry" (
        "Key" varchar PRIMARY KEY NOT NULL, "Size" bigint, "LastAccess" datetime, "Expire" datetime);
      CREATE INDEX IF NOT EXISTS "EntryAge" ON "Entry" ("LastAccess", "Size" DESC);)");
  Statement sum(mDBConn, R"(SELECT sum("Size") FROM "Entry")");
  sum.Step();
  mCurrentTotal = sum.Number(0);
}

// A failing index costs cache hits, never the game: the answer is then an empty one.
template <class F>
auto FileCacheDatabase::Use(F&& work) -> decltype(work()) {
  try {
    Open();
    return work();
  } catch (const DatabaseError& e) {
    spdlog::warn("cache index {}: {}", mDBFilePath.string(), e.what());
    Close();
    if (e.damaged) {
      for (const char* suffix : {"", "-wal", "-shm"}) {
        std::error_code ignored;
        std::filesystem::remove(mDBFilePath / (std::string(kFileName) + suffix), ignored);
      }
    }
  } catch (const std::filesystem::filesystem_error& e) {
    spdlog::warn("cache index: {}", e.what());
  }
  return decltype(work())();
}

bool FileCacheDatabase::Expired(const std::string& key) {
  return !Use([&] {
    Statement find(mDBConn, R"(SELECT "Expire" FROM "Entry" WHERE "Key" = ?)");
    if (!find.Bind(key).Step()) return false;
    return !mRespectMaxAge || find.Text(0) >= LocalText(std::chrono::system_clock::now());
  });
}

std::vector<std::string> FileCacheDatabase::CreateEntry(const std::filesystem::path& path, std::uint64_t size,
                                                        Time expire) {
  const std::string key = KeyFromPath(path);
  return Use([&] {
    Statement old(mDBConn, R"(SELECT "Size" FROM "Entry" WHERE "Key" = ?)");
    const std::uint64_t oldSize = old.Bind(key).Step() ? old.Number(0) : 0;
    old.Reset();

    const std::string now = UtcNowText(), until = LocalText(expire);
    Statement write(
        mDBConn,
        R"(INSERT OR REPLACE INTO "Entry" ("Key", "Size", "LastAccess", "Expire") VALUES (?, ?, ?, ?))");
    write.Bind(key).Bind(size).Bind(now).Bind(until).Step();
    mCurrentTotal += size - oldSize;
    return CheckFloodKeys();
  });
}

std::vector<std::string> FileCacheDatabase::CheckFloodKeys() {
  std::vector<std::string> keys;
  if (mLimitSize == 0 || mCurrentTotal <= mLimitSize) return keys;
  std::uint64_t total = mCurrentTotal;
  Statement oldest(mDBConn,
                   R"(SELECT "Key", "Size" FROM "Entry" ORDER BY "LastAccess", "Size" DESC LIMIT ?)");
  oldest.Bind(std::uint64_t{CHECK_NUM_PER_ITERATION * MAX_REDUCE_ITERATION});
  while (total > mLimitSize && oldest.Step()) {
    keys.push_back(oldest.Text(0));
    total -= oldest.Number(1);
  }
  return keys;
}

void FileCacheDatabase::RemoveEntry(const std::filesystem::path& path) { RemoveEntries({KeyFromPath(path)}); }

void FileCacheDatabase::RemoveEntries(const std::vector<std::string>& keys) {
  if (keys.empty()) return;
  Use([&] {
    Execute(mDBConn, "BEGIN");
    Statement remove(mDBConn, R"(DELETE FROM "Entry" WHERE "Key" = ? RETURNING "Size")");
    std::uint64_t removed = 0;
    for (const std::string& key : keys) {
      if (remove.Bind(key).Step()) removed += remove.Number(0);
      remove.Reset();
    }
    Execute(mDBConn, "COMMIT");
    mCurrentTotal -= removed;
  });
}

void FileCacheDatabase::UpdateLastAccess(const std::filesystem::path& path) {
  const std::string key = KeyFromPath(path), now = UtcNowText();
  Use([&] {
    Statement(mDBConn, R"(UPDATE "Entry" SET "LastAccess" = ? WHERE "Key" = ?)").Bind(now).Bind(key).Step();
  });
}

std::unordered_set<std::string> FileCacheDatabase::Keys() {
  return Use([&] {
    std::unordered_set<std::string> keys;
    Statement all(mDBConn, R"(SELECT "Key" FROM "Entry")");
    while (all.Step()) keys.insert(all.Text(0));
    return keys;
  });
}

std::string FileCacheDatabase::KeyFromPath(const std::filesystem::path& path) {
  std::string key = path.filename();
  if (key.size() != EntryKeyLength) {
    throw std::invalid_argument(fmt::format("hashed filename length should be exactly {}", EntryKeyLength));
  }
  return key;
}

}  // namespace framework

#include "server/store.h"

#include <spdlog/spdlog.h>

#include <fstream>
#include <stdexcept>

namespace server {

namespace {

// A player's many small things (notes, presents, items, check-ins ...) are JSON records in one table, by
// kind.
constexpr char kTables[] = R"(
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = NORMAL;
  CREATE TABLE IF NOT EXISTS accounts(
    provider TEXT, account TEXT, number INTEGER, secret TEXT, PRIMARY KEY(provider, account));
  CREATE TABLE IF NOT EXISTS players(
    id TEXT PRIMARY KEY, provider TEXT, account TEXT, secret TEXT, session TEXT, created INTEGER, record TEXT);
  CREATE INDEX IF NOT EXISTS players_of_account ON players(provider, account);
  CREATE TABLE IF NOT EXISTS blocks(
    player TEXT, block TEXT, state INTEGER, fixture INTEGER, visited INTEGER, harvested INTEGER,
    PRIMARY KEY(player, block)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS regions(
    player TEXT, region TEXT, painted INTEGER, PRIMARY KEY(player, region)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS things(
    player TEXT, kind TEXT, id TEXT, record TEXT, PRIMARY KEY(player, kind, id)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS answers(
    player TEXT, request TEXT, answer TEXT, time INTEGER, PRIMARY KEY(player, request)) WITHOUT ROWID;
)";

[[noreturn]] void Fail(sqlite3* database, const std::string& file = "state file") {
  const int reason = sqlite3_errcode(database) & 0xff;
  const std::string text = sqlite3_errmsg(database);
  if (reason == SQLITE_CORRUPT || reason == SQLITE_NOTADB) throw DamagedFile(text);
  throw std::runtime_error(file + ": " + text);
}

// The server must know its players' secrets: keep them from other users.
void KeepPrivate(const std::filesystem::path& file) {
  std::filesystem::permissions(file, std::filesystem::perms(0600));
}

}  // namespace

Store::Store(const std::filesystem::path& file) {
  if (!file.empty() && file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
  sqlite3* database = nullptr;
  const int error = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &database);
  database_.reset(database);
  if (error != SQLITE_OK) Fail(database, file);
  sqlite3_busy_timeout(database, 5000);  // others may look into the file
  if (!file.empty()) KeepPrivate(file);
  if (sqlite3_exec(database, kTables, nullptr, nullptr, nullptr) != SQLITE_OK) Fail(database, file);
}

sqlite3_stmt* Store::Prepare(const char* sql) {
  auto& statement = statements_[sql];
  if (!statement) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v3(database_.get(), sql, -1, SQLITE_PREPARE_PERSISTENT, &prepared, nullptr) !=
        SQLITE_OK) {
      Fail(database_.get());
    }
    statement.reset(prepared);
  }
  return statement.get();
}

void Store::WriteCopy(const std::filesystem::path& file) {
  const char* kNoRecord =
      "SELECT 1 FROM players WHERE NOT json_valid(record) UNION ALL "
      "SELECT 1 FROM things WHERE kind <> 'image' AND NOT json_valid(record)";
  if (Query(kNoRecord).Next()) throw DamagedFile("a record can't be read");
  std::ofstream(file, std::ios::trunc).close();  // one that is empty and its own may be filled
  KeepPrivate(file);
  Run("VACUUM INTO ?", file.string());
}

bool Store::Row::Next() {
  const int result = sqlite3_step(statement_);
  if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(database_);
  return result == SQLITE_ROW;
}

std::string Store::Row::Text(int column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
  return std::string(text ? text : "", size_t(sqlite3_column_bytes(statement_, column)));
}

Store::Transaction::~Transaction() {
  if (!open_ || sqlite3_get_autocommit(store_.database_.get())) return;  // a full disk undoes all at once
  try {
    store_.Run("ROLLBACK");
  } catch (const std::exception& error) {
    spdlog::error("{}", error.what());
  }
}

}  // namespace server

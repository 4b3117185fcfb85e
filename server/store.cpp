#include "server/store.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <system_error>

#include "server/things.h"

namespace server {

namespace {

// Almost all that a player has are JSON records in one table, by kind.
constexpr char kTables[] = R"(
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
  CREATE TABLE IF NOT EXISTS ways(
    player TEXT, is_open INTEGER, hour INTEGER, points BLOB, PRIMARY KEY(player, is_open, hour)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS days(
    player TEXT, day INTEGER, metres INTEGER, told INTEGER, free_paints INTEGER,
    PRIMARY KEY(player, day)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS walks(  -- as they were kept before there were ways
    player TEXT, is_record INTEGER, began INTEGER, ended INTEGER, metres INTEGER,
    PRIMARY KEY(player, is_record, began)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS things(
    player TEXT, kind TEXT, id TEXT, record TEXT, PRIMARY KEY(player, kind, id)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS answers(
    player TEXT, request TEXT, answer TEXT, time INTEGER, PRIMARY KEY(player, request)) WITHOUT ROWID;
)";

// The server must know its players' secrets: keep them from other users.
void KeepPrivate(const std::filesystem::path& file) {
  std::filesystem::permissions(file, std::filesystem::perms(0600));
}

}  // namespace

Journal::Journal(const std::filesystem::path& file)
    : file_(open((file.string() + "-wal").c_str(), O_RDONLY | O_CLOEXEC)) {
  if (file_ < 0) throw std::system_error(errno, std::generic_category(), file.string());
  const int folder = open((file.parent_path() / ".").c_str(), O_RDONLY | O_CLOEXEC);
  fsync(folder);  // where both files may be new
  close(folder);
}

Journal::~Journal() { close(file_); }

void Journal::WaitForDisk(int64_t change) const {
  int64_t known = on_disk_;
  if (change <= known) return;
  if (fdatasync(file_) != 0) throw std::system_error(errno, std::generic_category(), "the state file");
  while (known < change && !on_disk_.compare_exchange_weak(known, change)) {
  }
}

Store::Store(const std::filesystem::path& file) : SqliteFile(file) {
  Run("PRAGMA busy_timeout = 5000");  // others may look into the file
  if (!file.empty()) KeepPrivate(file);
  CreateTables(kTables);
  auto mode = Query("PRAGMA journal_mode");
  if (mode.Next() && mode.Text(0) == "wal") journal_ = std::make_shared<Journal>(file);
}

int64_t Store::last_change() {
  auto row = Query("SELECT total_changes()");
  row.Next();
  return row.Number(0);
}

void Store::WriteCopy(const std::filesystem::path& file) {
  const char* kNoRecord =
      "SELECT 1 FROM players WHERE NOT json_valid(record) UNION ALL "
      "SELECT 1 FROM things WHERE kind <> ? AND NOT json_valid(record)";
  if (Query(kNoRecord, kinds::kImage.name).Next()) throw DamagedFile("a record can't be read");
  std::ofstream(file, std::ios::trunc).close();  // one that is empty and its own may be filled
  KeepPrivate(file);
  Run("VACUUM INTO ?", file.string());
}

}  // namespace server

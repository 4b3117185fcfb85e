#include "server/store.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "server/record_kinds.h"

namespace server {

namespace {

// Most of a player's data are JSON records in one table, distinguished by kind. Worlds keep the tables with
// which they were created, so a new column is added by a step in upgrade.cpp.
constexpr char kTables[] = R"(
  CREATE TABLE IF NOT EXISTS accounts(
    provider TEXT, account TEXT, number INTEGER, secret TEXT, PRIMARY KEY(provider, account));
  CREATE TABLE IF NOT EXISTS players(
    id TEXT PRIMARY KEY, provider TEXT, account TEXT, secret TEXT, session TEXT, created INTEGER, record TEXT);
  CREATE INDEX IF NOT EXISTS players_of_account ON players(provider, account);
  CREATE TABLE IF NOT EXISTS blocks(
    player TEXT, block TEXT, state INTEGER, fixture INTEGER, visited INTEGER, harvested INTEGER,
    PRIMARY KEY(player, block)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS unwalked(  -- painted blocks that the player hasn't reached on foot yet
    player TEXT, block TEXT, PRIMARY KEY(player, block)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS regions(
    player TEXT, region TEXT, painted INTEGER, PRIMARY KEY(player, region)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS ways(
    player TEXT, is_open INTEGER, hour INTEGER, points BLOB, PRIMARY KEY(player, is_open, hour)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS days(
    player TEXT, day INTEGER, metres INTEGER, told INTEGER, free_paints INTEGER,  -- the last is only used by older versions
    PRIMARY KEY(player, day)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS checkins(  -- a spot with all visits of a player; times in Unix milliseconds
    player TEXT, spot TEXT, fixture INTEGER, count INTEGER, first INTEGER, last INTEGER,
    lately INTEGER,  -- visits in the same month as the last one
    PRIMARY KEY(player, spot)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS things(
    player TEXT, kind TEXT, id TEXT, record TEXT, PRIMARY KEY(player, kind, id)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS answers(
    player TEXT, request TEXT, answer TEXT, time INTEGER, PRIMARY KEY(player, request)) WITHOUT ROWID;
)";

// Restricts access to the file to its owner, as it contains the players' secrets.
void KeepPrivate(const std::filesystem::path& file) {
  std::filesystem::permissions(file, std::filesystem::perms(0600));
}

}  // namespace

Store::Store(const std::filesystem::path& file) : SqliteFile(file) {
  Run("PRAGMA busy_timeout = 5000");  // another program may be reading the file
  if (!file.empty()) KeepPrivate(file);
  CreateTables(kTables);
  Run("PRAGMA synchronous = FULL");  // committed changes survive a power failure
}

void Store::Check() {
  if (auto pages = Query("PRAGMA quick_check(1)"); !pages.Next() || pages.Text(0) != "ok")
    throw DamagedFile(pages.Text(0));
  auto records = Query("SELECT record FROM players UNION ALL SELECT record FROM things WHERE kind <> ?",
                       kinds::kImage.name);
  while (records.Next()) {
    // SQLite's json_valid takes text that isn't UTF-8.
    if (!nlohmann::json::accept(records.Text(0))) throw DamagedFile("a record can't be read");
  }
}

void Store::WriteCopy(const std::filesystem::path& file) {
  Run("PRAGMA wal_checkpoint(TRUNCATE)");        // from now on, the file itself only changes with its content
  std::ofstream(file, std::ios::trunc).close();  // VACUUM INTO needs a new or empty file
  KeepPrivate(file);
  Run("VACUUM INTO ?", file.string());
}

}  // namespace server

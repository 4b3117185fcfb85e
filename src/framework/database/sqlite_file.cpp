/*
 * Opens an SQLite database, keeps one prepared statement per SQL literal and turns errors in
 * opening, preparing and stepping into exceptions. A Row steps through the shared statement and
 * resets it at its end, so it must be gone before the same literal is queried again.
 */
#include "framework/database/sqlite_file.h"

#include <spdlog/spdlog.h>

namespace framework {

namespace {

[[noreturn]] void Fail(sqlite3* database, const std::string& file) {
  const std::string text = sqlite3_errmsg(database);
  // Extended codes keep the primary code in the low byte: 778, a failed write, gives 10,
  // SQLITE_IOERR.
  const int reason = sqlite3_errcode(database) & 0xff;
  if (reason == SQLITE_CORRUPT || reason == SQLITE_NOTADB) throw DamagedFile(text);
  if (reason == SQLITE_FULL || reason == SQLITE_IOERR) throw UnwritableFile(file + ": " + text);
  throw SqliteError(file + ": " + text);
}
[[noreturn]] void Fail(sqlite3* database) { Fail(database, sqlite3_db_filename(database, "main")); }

}  // namespace

SqliteFile::SqliteFile(const std::filesystem::path& file) {
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
  sqlite3* database = nullptr;
  const int error = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &database);
  // Owns the handle before the check, because SQLite usually returns one even on failure; Fail
  // still reads its message, and unwinding closes it.
  database_.reset(database);
  if (error != SQLITE_OK) Fail(database, file);
}

void SqliteFile::CreateTables(const char* sql) {
  for (const char* script : {"PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL", sql}) {
    if (sqlite3_exec(database_.get(), script, nullptr, nullptr, nullptr) != SQLITE_OK) {
      Fail(database_.get());
    }
  }
}

sqlite3_stmt* SqliteFile::Prepare(const char* sql) {
  // A failed prepare leaves a null entry here, so the next call tries again.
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

bool SqliteFile::Row::Next() {
  const int result = sqlite3_step(statement_);
  if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(sqlite3_db_handle(statement_));
  return result == SQLITE_ROW;
}

std::string SqliteFile::Row::Text(int column) const {
  // Must run before the byte count is read, as it may convert the value. NULL gives an empty
  // string.
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
  return std::string(text ? text : "", size_t(sqlite3_column_bytes(statement_, column)));
}

SqliteFile::Transaction::~Transaction() {
  if (!open_ || sqlite3_get_autocommit(file_.database_.get())) return;  // already committed or rolled back
  // An exception that left the destructor would end the process.
  try {
    file_.Run("ROLLBACK");
  } catch (const std::exception& error) {
    spdlog::error("{}", error.what());
  }
}

}  // namespace framework

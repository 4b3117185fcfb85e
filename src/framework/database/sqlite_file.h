#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

namespace framework {

struct SqliteError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// Thrown when the disk refuses a write, usually because it is full.
struct UnwritableFile : SqliteError {
  using SqliteError::SqliteError;
};
// Thrown when the file is corrupt or isn't a database.
struct DamagedFile : SqliteError {
  using SqliteError::SqliteError;
};

// One SQLite database. Values reach a statement only as parameters; statements are prepared once. Only one
// thread at a time may use the database.
class SqliteFile {
 public:
  // An empty path creates a database in memory.
  explicit SqliteFile(const std::filesystem::path& file);

  // Runs statements that create missing tables. Before that, sets up the file so that it stays intact if the
  // process dies at any moment, and so that writes don't wait for the disk.
  void CreateTables(const char* sql);

  // One running statement: while (row.Next()) row.Text(0) ...
  class Row {
   public:
    ~Row() {
      sqlite3_reset(statement_);
      sqlite3_clear_bindings(statement_);
    }
    Row(const Row&) = delete;
    Row& operator=(const Row&) = delete;

    bool Next();
    std::int64_t Number(int column) const { return sqlite3_column_int64(statement_, column); }
    std::string Text(int column) const;

   private:
    friend class SqliteFile;
    template <class... Values>
    explicit Row(sqlite3_stmt* statement, const Values&... values) : statement_(statement) {
      int index = 0;
      (Bind(statement, ++index, values), ...);
    }

    sqlite3_stmt* statement_;
  };

  // `sql` must be a literal: its address finds the prepared statement again.
  template <class... Values>
  Row Query(const char* sql, const Values&... values) {
    return Row(Prepare(sql), values...);
  }
  template <class... Values>
  void Run(const char* sql, const Values&... values) {
    Query(sql, values...).Next();
  }

  // Groups statements: all of them take effect with Commit, or none if the transaction is destroyed before.
  class Transaction {
   public:
    explicit Transaction(SqliteFile& file) : file_(file) { file_.Run("BEGIN IMMEDIATE"); }
    ~Transaction();
    void Commit() {
      file_.Run("COMMIT");
      open_ = false;
    }

   private:
    SqliteFile& file_;
    bool open_ = true;
  };

 private:
  template <auto Close>
  struct Closer {
    void operator()(auto* handle) const { Close(handle); }
  };

  sqlite3_stmt* Prepare(const char* sql);
  static void Bind(sqlite3_stmt* statement, int index, std::int64_t value) {
    sqlite3_bind_int64(statement, index, value);
  }
  static void Bind(sqlite3_stmt* statement, int index, std::string_view value) {
    sqlite3_bind_text(statement, index, value.data() ? value.data() : "", int(value.size()),
                      SQLITE_TRANSIENT);
  }

  std::unique_ptr<sqlite3, Closer<sqlite3_close>> database_;
  std::unordered_map<const char*, std::unique_ptr<sqlite3_stmt, Closer<sqlite3_finalize>>> statements_;
};

}  // namespace framework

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
// The disk doesn't take what is to be written: most often, it is full.
struct UnwritableFile : SqliteError {
  using SqliteError::SqliteError;
};
// What the file holds can't be read.
struct DamagedFile : SqliteError {
  using SqliteError::SqliteError;
};

// One SQLite database. Values reach a statement only as parameters; statements are prepared once. One thread
// at a time.
class SqliteFile {
 public:
  // An empty path keeps everything in memory.
  explicit SqliteFile(const std::filesystem::path& file);

  // Runs statements that make the tables where there are none yet. From then on the file stays whole when the
  // process dies at any moment, and no write waits for the disk.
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

  // Everything until Commit happens together or, when this ends without it, not at all.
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

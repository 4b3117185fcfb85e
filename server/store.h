#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

namespace server {

// What the file holds is no state that can be read.
struct DamagedFile : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The server's state file. Values reach a statement only as parameters; statements are prepared once. One
// thread at a time.
class Store {
 public:
  // An empty path keeps everything in memory.
  explicit Store(const std::filesystem::path& file);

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
    int64_t Number(int column) const { return sqlite3_column_int64(statement_, column); }
    std::string Text(int column) const;

   private:
    friend class Store;
    template <class... Values>
    Row(sqlite3* database, sqlite3_stmt* statement, const Values&... values)
        : database_(database), statement_(statement) {
      int index = 0;
      (Bind(statement, ++index, values), ...);
    }

    sqlite3* database_;
    sqlite3_stmt* statement_;
  };

  // `sql` must be a literal: its address finds the prepared statement again.
  template <class... Values>
  Row Query(const char* sql, const Values&... values) {
    return Row(database_.get(), Prepare(sql), values...);
  }
  template <class... Values>
  void Run(const char* sql, const Values&... values) {
    Query(sql, values...).Next();
  }

  // A whole file of its own. Throws DamagedFile where anything in this one can't be read.
  void WriteCopy(const std::filesystem::path& file);

  // Everything until Commit happens together or, when this ends without it, not at all.
  class Transaction {
   public:
    explicit Transaction(Store& store) : store_(store) { store_.Run("BEGIN IMMEDIATE"); }
    ~Transaction();
    void Commit() {
      store_.Run("COMMIT");
      open_ = false;
    }

   private:
    Store& store_;
    bool open_ = true;
  };

 private:
  template <auto Close>
  struct Closer {
    void operator()(auto* handle) const { Close(handle); }
  };

  sqlite3_stmt* Prepare(const char* sql);
  static void Bind(sqlite3_stmt* statement, int index, int64_t value) {
    sqlite3_bind_int64(statement, index, value);
  }
  static void Bind(sqlite3_stmt* statement, int index, std::string_view value) {
    sqlite3_bind_text(statement, index, value.data() ? value.data() : "", int(value.size()),
                      SQLITE_TRANSIENT);
  }

  std::unique_ptr<sqlite3, Closer<sqlite3_close>> database_;
  std::unordered_map<const char*, std::unique_ptr<sqlite3_stmt, Closer<sqlite3_finalize>>> statements_;
};

}  // namespace server

#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "masterdata/forms/table_error.h"

namespace masterdata {

// A reference to a row. It keeps the rows of its table alive, so it stays valid after the store is gone.
template <class Row>
using RowRef = std::shared_ptr<const Row>;

// The rows of one master table in file order, found by a key in constant time. Copies share the rows.
template <class Key, class Row>
class Table {
 public:
  using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

  Table() = default;
  // Throws TableError when two rows have the same key.
  Table(std::vector<Row> rows, Key Row::* key)
      : Table(std::make_shared<const std::vector<Row>>(std::move(rows)), key) {}

  // Returns the same rows, with another column as the key.
  template <class OtherKey>
  Table<OtherKey, Row> By(OtherKey Row::* key) const {
    return {rows_, key};
  }

  std::size_t size() const { return rows_ ? rows_->size() : 0; }
  bool empty() const { return size() == 0; }
  const Row* begin() const { return rows_ ? rows_->data() : nullptr; }
  const Row* end() const { return begin() + size(); }

  // Returns null if no row has the key.
  RowRef<Row> Find(KeyView key) const {
    if (!index_) return nullptr;
    const auto found = index_->find(key);
    return found == index_->end() ? nullptr : Share(*found->second);
  }
  template <class Condition>
  RowRef<Row> First(Condition condition) const {
    const Row* found = std::find_if(begin(), end(), condition);
    return found == end() ? nullptr : Share(*found);
  }
  template <class Condition>
  std::vector<RowRef<Row>> Where(Condition condition) const {
    std::vector<RowRef<Row>> found;
    for (const Row& row : *this) {
      if (condition(row)) found.push_back(Share(row));
    }
    return found;
  }

 private:
  template <class, class>
  friend class Table;
  using Rows = std::shared_ptr<const std::vector<Row>>;

  Table(Rows rows, Key Row::* key) : rows_(std::move(rows)) {
    auto index = std::make_shared<std::unordered_map<KeyView, const Row*>>();
    index->reserve(rows_->size());
    for (const Row& row : *rows_) {
      if (!index->emplace(row.*key, &row).second) throw TableError(Repeated(row.*key));
    }
    index_ = std::move(index);
  }

  static std::string Repeated(KeyView key) {
    if constexpr (std::is_same_v<Key, std::string>) {
      return "two rows have the key \"" + std::string(key) + "\"";
    } else {
      return "two rows have the key " + std::to_string(key);
    }
  }

  RowRef<Row> Share(const Row& row) const { return RowRef<Row>(rows_, &row); }

  Rows rows_;
  std::shared_ptr<const std::unordered_map<KeyView, const Row*>> index_;
};

template <class Row>
using TableOf = Table<decltype(Row::id), Row>;

}  // namespace masterdata

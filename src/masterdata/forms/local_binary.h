#pragma once

#include <bit>
#include <concepts>
#include <cstring>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "masterdata/forms/table_error.h"
#include "masterdata/tables/fields.h"

// The form of the tables that ship with the game: an int32 row count, then the rows without gaps, each with
// its columns in the order of ForEachField. Numbers are little-endian. A text is its length in bytes, in
// groups of seven bits, then its UTF-8 bytes.
namespace masterdata {

static_assert(std::endian::native == std::endian::little);

// Returns the file name of a table that ships with the game.
template <class Row>
std::string ResourceName() {
  return "MasterData/" + ClassName<Row>();
}

// Reads values from the front of the bytes. Throws TableError if the bytes end too early.
class BinaryReader {
 public:
  explicit BinaryReader(std::string_view bytes) : rest_(bytes) {}

  template <class Number>
    requires std::integral<Number> || std::floating_point<Number>
  void Read(Number& value) {
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
  }
  void Read(bool& value) { value = Take(1)[0] != 0; }
  void Read(std::string& value) { value = Take(ReadLength()); }

  std::size_t remaining() const { return rest_.size(); }

 private:
  std::string_view Take(std::size_t size);
  std::size_t ReadLength();

  std::string_view rest_;
};

class BinaryWriter {
 public:
  template <class Number>
    requires std::integral<Number> || std::floating_point<Number>
  void Write(Number value) {
    bytes_.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void Write(const std::string& value);

  std::string Finish() { return std::move(bytes_); }

 private:
  std::string bytes_;
};

template <class Row>
std::vector<Row> ReadLocal(std::string_view bytes) {
  BinaryReader reader(bytes);
  std::int32_t count = 0;
  reader.Read(count);
  // The fewest bytes that a row can take up, with empty texts. A row count that needs more than the remaining
  // bytes is damaged, and is refused before it uses up the memory.
  std::size_t shortest = 0;
  Row sample;
  ForEachField(sample, [&](const char*, auto& value) {
    shortest += std::is_same_v<decltype(value), std::string&> ? 1 : sizeof value;
  });
  if (count < 0 || static_cast<std::size_t>(count) > reader.remaining() / shortest) {
    throw TableError("impossible row count " + std::to_string(count));
  }
  std::vector<Row> rows(static_cast<std::size_t>(count));
  for (Row& row : rows) {
    ForEachField(row, [&](const char*, auto& value) { reader.Read(value); });
  }
  return rows;
}

template <class Row>
std::string WriteLocal(const std::vector<Row>& rows) {
  BinaryWriter writer;
  writer.Write(static_cast<std::int32_t>(rows.size()));
  for (const Row& row : rows) {
    ForEachField(row, [&](const char*, const auto& value) { writer.Write(value); });
  }
  return writer.Finish();
}

}  // namespace masterdata

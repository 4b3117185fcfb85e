#include "masterdata/forms/local_binary.h"

namespace masterdata {

std::string_view BinaryReader::Take(std::size_t size) {
  if (size > rest_.size()) throw TableError("the table ends within a row");
  const std::string_view taken = rest_.substr(0, size);
  rest_.remove_prefix(size);
  return taken;
}

std::size_t BinaryReader::ReadLength() {
  std::uint64_t length = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    const auto byte = static_cast<unsigned char>(Take(1)[0]);
    length |= std::uint64_t{byte & 0x7Fu} << shift;
    if (byte < 0x80) return length;
  }
  throw TableError("a text length has more than five bytes");
}

void BinaryWriter::Write(const std::string& value) {
  std::size_t length = value.size();
  for (; length >= 0x80; length >>= 7) bytes_ += static_cast<char>(length | 0x80);
  bytes_ += static_cast<char>(length);
  bytes_ += value;
}

}  // namespace masterdata

#include "server/town/packed_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cmath>
#include <cstring>
#include <stdexcept>

namespace town {

namespace {

constexpr std::string_view kMark = "JPN1";  // the first bytes of the file; the checksum follows

std::string_view Map(const std::filesystem::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  const off_t size = file < 0 ? 0 : lseek(file, 0, SEEK_END);
  void* data = size > 0 ? mmap(nullptr, size_t(size), PROT_READ, MAP_SHARED, file, 0) : MAP_FAILED;
  if (file >= 0) close(file);
  if (data == MAP_FAILED) throw std::runtime_error(path.string() + " can't be read");
  return {static_cast<const char*>(data), size_t(size)};
}

void Unmap(std::string_view file) { munmap(const_cast<char*>(file.data()), file.size()); }

}  // namespace

PackedFile::PackedFile(const std::filesystem::path& path) : file_(Map(path)) {
  if (file_.starts_with(kMark)) return;
  Unmap(file_);
  throw std::runtime_error(path.string() + " is of another kind");
}

PackedFile::~PackedFile() { Unmap(file_); }

std::pair<const char*, size_t> PackedFile::Next(size_t row) {
  struct {
    uint32_t start, count;
  } place;
  const size_t entry = kMark.size() + sizeof(int32_t) + sizeof place * read_++;
  if (entry + sizeof place <= file_.size()) {
    std::memcpy(&place, file_.data() + entry, sizeof place);
    if (place.start + uint64_t(place.count) * row <= file_.size())
      return {file_.data() + place.start, place.count};
  }
  throw std::runtime_error("the file of the country is cut off");
}

int PackedFile::sum() const {
  int32_t sum;
  std::memcpy(&sum, file_.data() + kMark.size(), sizeof sum);
  return sum;
}

Text NameAt(std::span<const char> names, uint32_t at) {
  const char* japanese = names.data() + at;
  return {japanese, japanese + std::strlen(japanese) + 1};
}

int SizeOf(double detail) { return detail > 1 ? int(4 * std::log2(detail)) : 0; }

}  // namespace town

#include "engine/audio/archive.h"

#include <fmt/format.h>

#include <cstring>
#include <fstream>
#include <numeric>
#include <stdexcept>

namespace engine {

namespace {

constexpr std::uint64_t kBlock = 512;

// The header of one file in POSIX's ustar format. Numbers are octal text.
struct Header {
  char name[100], mode[8], owner[8], group[8], size[12], time[12], checksum[8], type, link[100], magic[6],
      version[2], ownerName[32], groupName[32], major[8], minor[8], prefix[155], padding[12];
};
static_assert(sizeof(Header) == kBlock);

unsigned Checksum(Header header) {
  std::memset(header.checksum, ' ', sizeof header.checksum);
  const auto* bytes = reinterpret_cast<const unsigned char*>(&header);
  return std::accumulate(bytes, bytes + kBlock, 0u);
}

template <std::size_t N>
std::uint64_t Octal(const char (&field)[N]) {
  return std::strtoull(std::string(field, N).c_str(), nullptr, 8);
}

template <std::size_t N>
std::string Text(const char (&field)[N]) {
  return {field, strnlen(field, N)};
}

std::uint64_t Padded(std::uint64_t size) { return (size + kBlock - 1) / kBlock * kBlock; }

}  // namespace

Archive::Archive(std::filesystem::path path) : path_(std::move(path)) {
  std::ifstream file(path_, std::ios::binary);
  if (!file) throw std::runtime_error("can't be opened");
  const std::uint64_t end = std::filesystem::file_size(path_);
  for (std::uint64_t offset = 0;;) {
    Header header;
    file.seekg(static_cast<std::streamoff>(offset));
    if (!file.read(reinterpret_cast<char*>(&header), kBlock)) throw std::runtime_error("ends too early");
    if (header.name[0] == '\0') break;
    if (Octal(header.checksum) != Checksum(header))
      throw std::runtime_error("is no sound pack, or a damaged one");
    const Part part{offset + kBlock, Octal(header.size)};
    if (part.size > end - part.offset) throw std::runtime_error("ends too early");
    const std::string prefix = Text(header.prefix);
    std::string name = (prefix.empty() ? "" : prefix + "/") + Text(header.name);
    if (name.starts_with("./")) name.erase(0, 2);
    if (header.type == '0' || header.type == '\0') parts_.insert_or_assign(std::move(name), part);
    offset = part.offset + Padded(part.size);
  }
}

std::optional<std::string> Archive::Read(std::string_view name) const {
  const auto found = parts_.find(name);
  if (found == parts_.end()) return std::nullopt;
  std::ifstream file(path_, std::ios::binary);
  file.seekg(static_cast<std::streamoff>(found->second.offset));
  std::string bytes(found->second.size, '\0');
  if (!file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) return std::nullopt;
  return bytes;
}

std::string PackArchive(const std::map<std::string, std::string>& files) {
  std::string archive;
  for (const auto& [name, bytes] : files) {
    Header header{};
    if (name.size() > sizeof header.name) throw std::length_error("name too long for a sound pack: " + name);
    name.copy(header.name, sizeof header.name);
    const auto write = [](char* field, std::size_t digits, std::uint64_t value) {
      fmt::format_to_n(field, digits, "{:0{}o}", value, digits);
    };
    write(header.mode, 7, 0644);
    write(header.owner, 7, 0);
    write(header.group, 7, 0);
    write(header.size, 11, bytes.size());
    write(header.time, 11, 0);
    header.type = '0';
    std::memcpy(header.magic, "ustar", 6);
    std::memcpy(header.version, "00", 2);
    write(header.checksum, 6, Checksum(header));
    archive.append(reinterpret_cast<const char*>(&header), kBlock);
    archive.append(bytes);
    archive.resize(Padded(archive.size()));
  }
  archive.resize(archive.size() + 2 * kBlock);
  return archive;
}

}  // namespace engine

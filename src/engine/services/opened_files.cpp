#include "engine/services/opened_files.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "engine/address/address.h"
#include "engine/files/files.h"

namespace engine {

namespace {

constexpr std::string_view kFileLink = "file:";

}  // namespace

std::string OpenedFile::Link() const {
  const std::string place = start ? fmt::format("#{},{}", start->latitude, start->longitude) : "";
  return fmt::format("{}{}{}", kFileLink, Escaped(path.string()), place);
}

std::optional<OpenedFile> OpenedFile::FromLink(std::string_view link) {
  if (!link.starts_with(kFileLink)) return std::nullopt;
  link.remove_prefix(kFileLink.size());
  const std::size_t mark = std::min(link.find('#'), link.size());
  OpenedFile file{Unescaped(link.substr(0, mark)), {}};
  GeoPoint start;
  if (std::sscanf(std::string(link.substr(mark)).c_str(), "#%lf,%lf", &start.latitude, &start.longitude) == 2)
    file.start = start;
  return file;
}

OpenedFiles::OpenedFiles(const std::filesystem::path& folder) : file_(folder / "opened") {
  std::istringstream lines(ReadFile(file_).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    if (auto file = OpenedFile::FromLink(line)) waiting_.push_back(std::move(*file));
  }
}

void OpenedFiles::Add(OpenedFile file) {
  if (std::ranges::find(waiting_, file) != waiting_.end()) return;
  waiting_.push_back(std::move(file));
  Save();
}

bool OpenedFiles::Take(const OpenedFile& file) {
  if (std::erase(waiting_, file) == 0) return false;
  Save();
  return true;
}

void OpenedFiles::Save() const {
  std::string text;
  for (const OpenedFile& file : waiting_) text += file.Link() + '\n';
  WriteFile(file_, text);
}

}  // namespace engine

#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"

namespace engine {

struct OpenedFile {
  std::filesystem::path path;
  std::optional<GeoPoint> start;  // a walk is laid there
  bool operator==(const OpenedFile&) const = default;

  // The files in one word, as a second start of the app hands them over.
  std::string Link() const;
  static std::optional<OpenedFile> FromLink(std::string_view link);
};

// What the player has opened with the app, until somebody takes it: also after a restart.
class OpenedFiles {
 public:
  explicit OpenedFiles(const std::filesystem::path& folder);

  void Add(OpenedFile file);
  const std::vector<OpenedFile>& waiting() const { return waiting_; }
  // False where it doesn't wait any more.
  bool Take(const OpenedFile& file);

 private:
  void Save() const;

  std::filesystem::path file_;
  std::vector<OpenedFile> waiting_;
};

}  // namespace engine

#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"

namespace engine {

struct OpenedFile {
  std::filesystem::path path;
  std::optional<GeoPoint> start;  // where a recorded walk should begin on the map
  bool operator==(const OpenedFile&) const = default;

  // Returns the file as a link, which a second start of the app hands over to the first.
  std::string Link() const;
  static std::optional<OpenedFile> FromLink(std::string_view link);
};

// Files that the player has opened with the app. They wait until they are taken, also after a restart.
class OpenedFiles {
 public:
  explicit OpenedFiles(const std::filesystem::path& folder);

  void Add(OpenedFile file);
  const std::vector<OpenedFile>& waiting() const { return waiting_; }
  // Removes a file from the waiting ones. Returns false if it wasn't among them any more.
  bool Take(const OpenedFile& file);

 private:
  void Save() const;

  std::filesystem::path file_;
  std::vector<OpenedFile> waiting_;
};

}  // namespace engine

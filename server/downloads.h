#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "server/tables.h"
#include "server/town/town.h"

namespace server {

struct File {
  std::string type, content;
  bool found = true;
};

// Returns the meta file, with all endpoints on `host`, under which the client has reached the server. Map
// tiles contain names, so each language has separate addresses.
std::string MetaFile(const std::string& host, int clientBuild, int masterdataVersion, bool english);

// Returns the current versions and whether the server is under maintenance, which never happens here.
std::string RunningVersions(int clientBuild, int masterdataVersion);

// Returns a file from the endpoints of the meta file, except for the game API. `path` begins with "/".
// `sounds` is the folder of the sound packs, `now` the server's time.
File Download(const std::string& path, town::Town& town, const Tables& tables,
              const std::filesystem::path& sounds, std::int64_t now);

}  // namespace server

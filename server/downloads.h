#pragma once

#include <filesystem>
#include <string>

#include "server/tables.h"
#include "server/town/town.h"

namespace server {

struct File {
  std::string type, content;
  bool found = true;
};

// The meta file: every endpoint below `host`, so that it fits however the server was reached. The tiles of
// the map bear names, so that each language has its own.
std::string MetaFile(const std::string& host, int clientBuild, int masterdataVersion, bool english);

// What the management tells of the running versions, and whether the server is closed: this one never is.
std::string RunningVersions(int clientBuild, int masterdataVersion);

// What the endpoints of the meta file but the game API hold. `path` begins with "/".
// Sound packs are the files of the folder `sounds`.
File Download(const std::string& path, town::Town& town, const Tables& tables,
              const std::filesystem::path& sounds);

}  // namespace server

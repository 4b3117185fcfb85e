#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "server/error_code.h"

namespace server {

struct Settings {
  int port = 0;                                // 0 selects a free port
  std::filesystem::path data{};                // the state file; empty keeps the state in memory
  std::filesystem::path masterdata{};          // a folder of <Table>.pbf; a missing table is empty
  std::filesystem::path sounds{};              // the folder of the sound packs
  std::filesystem::path help = "assets/help";  // the folder of the help pages
  std::filesystem::path log{};                 // "-" is the standard output; empty keeps no log
  bool gifts = false;     // enables the developers' routes for walk stones, ranks and items
  int clientBuild = 374;  // the client build that the meta file names as current
  std::function<std::chrono::system_clock::time_point()> clock = std::chrono::system_clock::now;
};

// A fault for tests. It affects the next `times` requests whose path contains `path`, or a percentage of
// them.
struct Fault {
  enum Kind {
    Error,       // an error reply; the request has no effect
    Delay,       // the answer is late
    Reset,       // the connection is reset before the request takes effect
    Truncate,    // the request takes effect, but the answer is incomplete
    LoseAnswer,  // the request takes effect, but the connection ends before the answer
    LateAnswer,  // the request takes effect immediately, but the answer is late
    Omit,        // the answer lacks all members named `part`, or one at random if that is empty
    Reshape,     // one member of the answer has another type
    Null,        // the answer has no data
  };
  Kind kind = Error;
  std::string path{};
  int times = 1;
  int status = 500;  // HTTP status for Error
  ErrorCode code = NetworkError::INTERNAL_SERVER_ERROR;
  std::string message{};
  std::chrono::milliseconds delay{0};
  std::string part{};
  int percent = 100;
  bool sparesReading = false;  // affects only requests that change something

  static Fault Maintenance(std::string message, int times = 1 << 30) {
    return {Error, "/api/", times, 503, NetworkError::MAINTENANCE, std::move(message), {}, {}};
  }
  static Fault Ban(std::string message, int times = 1 << 30) {
    return {Error, "/api/", times, 403, NetworkError::ACCESS_DENY_BAN_PLAYER, std::move(message), {}, {}};
  }
};

// The game's server on a loopback port: the meta file, all downloads, and the game API. It answers on its own
// threads until Stop.
class GameServer {
 public:
  explicit GameServer(const Settings& settings);  // throws std::runtime_error if the port is taken
  ~GameServer();

  int port() const;
  std::string address() const;  // "http://127.0.0.1:port", the host of the meta file

  void Misbehave(Fault fault);
  void Behave();  // removes all faults
  void Stop();

 private:
  class Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace server

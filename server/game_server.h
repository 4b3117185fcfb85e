#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "server/error_code.h"

namespace server {

struct Settings {
  int port = 0;                                // 0 picks a free one
  std::filesystem::path data{};                // the state file; empty keeps the state in memory
  std::filesystem::path masterdata{};          // a folder of <Table>.pbf; a missing table is empty
  std::filesystem::path sounds{};              // the folder of the sound packs
  std::filesystem::path help = "assets/help";  // the folder of the help pages
  std::filesystem::path log{};                 // "-" is the standard output; empty keeps no log
  bool gifts = false;                          // whoever asks for walk stones, ranks and items gets them
  int clientBuild = 374;                       // the build that the meta file's current line is for
  std::function<std::chrono::system_clock::time_point()> clock = std::chrono::system_clock::now;
};

// One way to misbehave, for the next `times` requests whose path contains `path`, or a share of them.
struct Fault {
  enum Kind {
    Error,       // an error reply; the request has no effect
    Delay,       // the answer comes late
    Reset,       // the connection breaks before the request has any effect
    Truncate,    // the request takes effect, the answer breaks off in its middle
    LoseAnswer,  // the request takes effect, the connection breaks before the answer
    LateAnswer,  // the request takes effect at once, the answer comes late
    Omit,     // the same, and the answer lacks the member `part` wherever it would stand, or any one member
    Reshape,  // the same, and some member of the answer is of another type
    Null,     // the same, and the answer has no data
  };
  Kind kind = Error;
  std::string path{};
  int times = 1;
  int status = 500;  // of an error
  ErrorCode code = NetworkError::INTERNAL_SERVER_ERROR;
  std::string message{};
  std::chrono::milliseconds delay{0};
  std::string part{};
  int percent = 100;
  bool sparesReading = false;  // only what changes something meets it

  static Fault Maintenance(std::string message, int times = 1 << 30) {
    return {Error, "/api/", times, 503, NetworkError::MAINTENANCE, std::move(message), {}, {}};
  }
  static Fault Ban(std::string message, int times = 1 << 30) {
    return {Error, "/api/", times, 403, NetworkError::ACCESS_DENY_BAN_PLAYER, std::move(message), {}, {}};
  }
};

// The game's service on a loopback port: the meta file, everything that is downloaded, and the game API. It
// answers from its own threads until Stop.
class GameServer {
 public:
  explicit GameServer(const Settings& settings);  // throws std::runtime_error when the port is taken
  ~GameServer();

  int port() const;
  std::string address() const;  // "http://127.0.0.1:port", the host of the meta file

  void Misbehave(Fault fault);
  void Behave();  // forgets all faults
  void Stop();

 private:
  class Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace server

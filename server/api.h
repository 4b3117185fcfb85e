#pragma once

#include <httplib.h>

#include <chrono>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "server/call.h"
#include "server/state_file.h"

namespace server {

struct Answer {
  int status = 200;
  std::string body;
  // Calls run one at a time: the order of their answers is that of their effects.
  std::chrono::system_clock::time_point written = std::chrono::system_clock::now();
};

// The game API: finds the route, checks session and signature, and runs each call as one transaction, one at
// a time. A request id is applied once; its repeats get the stored answer. Whatever an answer tells of lies
// on the disk by then: the client forgets what it had kept of a change, and the player writes a code down.
class Api {
 public:
  using Clock = std::function<std::chrono::system_clock::time_point()>;

  Api(const std::filesystem::path& data, town::Town& town, Tables& tables, bool givesGifts, Clock clock);

  // `path` is what follows the address of the API.
  Answer Handle(const httplib::Request& request, std::string path);

  // A picture that a player left with a note.
  std::string NoteImage(const std::string& id);

 private:
  Answer Run(const Route& route, const httplib::Request& request, const std::string& path,
             std::vector<std::string> stars);
  Answer TellOfFullDisk(const std::exception& error) const;
  Answer AskToGoOn(const httplib::Request& request, std::string_view path);
  void Authenticate(const httplib::Request& request, bool open, Call& call);

  const std::vector<Route> routes_;
  std::mutex mutex_;
  StateFile state_;
  town::Town& town_;
  Tables& tables_;
  const Clock clock_;
};

// Whether the player reads English; else it is Japanese.
bool IsEnglish(const httplib::Request& request);

// `message` is for the player, `detail` for whoever wrote the client.
Answer ErrorAnswer(int status, ErrorCode code, const std::string& message, const std::string& detail = "");

}  // namespace server

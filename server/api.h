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
  // When the call was done. Calls run one at a time, so this gives the order of their effects.
  std::chrono::system_clock::time_point written = std::chrono::system_clock::now();
};

// The game API: finds the route, checks session and signature, and runs each call as one transaction, one at
// a time. A request id takes effect once; repetitions get the stored answer. Changes are on the disk before
// they are answered, because the client then deletes its own copy.
class Api {
 public:
  using Clock = std::function<std::chrono::system_clock::time_point()>;

  Api(const std::filesystem::path& data, town::Town& town, Tables& tables, bool givesGifts, Clock clock);

  // `path` is the request's path without the API's prefix.
  Answer Handle(const httplib::Request& request, std::string path);

  // Returns a picture that a player has added to a note.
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

// Whether the player's language is English; otherwise it is Japanese.
bool IsEnglish(const httplib::Request& request);

// `message` is for the player, `detail` for developers of the client.
Answer ErrorAnswer(int status, ErrorCode code, const std::string& message, const std::string& detail = "");

}  // namespace server

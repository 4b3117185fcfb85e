#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace server {

// Shares one server between all players with the same state file: the first one starts it, and it ends with
// the last. They find each other by locks on a file beside it, which the system releases however a process
// ends.
class SharedWorld {
 public:
  // Runs a server in a new process. `port` is the port of the last server, or 0 for any. If the port is
  // taken, the server uses another one, unless `isKnown` is set: then running games already use the port.
  using Serve = std::function<void(int port, bool isKnown)>;

  explicit SharedWorld(const std::filesystem::path& data);
  ~SharedWorld();
  SharedWorld(const SharedWorld&) = delete;
  SharedWorld& operator=(const SharedWorld&) = delete;

  // Registers a player and returns the server's address. Starts a server if there is none, preferably at its
  // last address, because devices cache the map by it.
  std::string Enter(const Serve& serve);
  // Restarts the server at its old address if it was killed, because open games know no other one.
  void KeepServer(const std::string& address, const Serve& serve);
  void Leave();  // call this when everything is saved

  // Functions of the server: it registers, publishes its address, and ends when no player is left. From then
  // on, nobody can enter until it has ended.
  void TakePlace();
  void Tell(const std::string& address);
  bool IsDeserted();

 private:
  bool HasServer() const;
  int LastPort() const;  // 0 if unknown
  std::string Start(const Serve& serve, int port, bool isKnown);
  std::string WaitForAddress(int server) const;

  const std::filesystem::path path_;
  const int file_;
};

}  // namespace server

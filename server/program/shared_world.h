#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace server {

// All who play with one state file share its server: the first starts it, and it ends with the last. They
// know of each other by locks on a file beside it, which the system lets go of however a process ends.
class SharedWorld {
 public:
  // Runs a server in a new process, at this port of its own address, where 0 is none; or at another one, if
  // that is taken and no open game knows it.
  using Serve = std::function<void(int port, bool isKnown)>;

  explicit SharedWorld(const std::filesystem::path& data);
  ~SharedWorld();
  SharedWorld(const SharedWorld&) = delete;
  SharedWorld& operator=(const SharedWorld&) = delete;

  // Who plays comes in, and gets the server's address. Where there is none, one is started: by preference at
  // the address of last time, by which devices keep the map.
  std::string Enter(const Serve& serve);
  // Starts the server anew where it has been killed: at its old address, as the open games know no other.
  void KeepServer(const std::string& address, const Serve& serve);
  void Leave();  // once everything is saved, unless others go on

  // The server takes its place, tells its address, and ends when nobody is left. Nobody comes in by then
  // until it has ended.
  void TakePlace();
  void Tell(const std::string& address);
  bool IsDeserted();

 private:
  bool HasServer() const;
  int LastPort() const;  // 0 where none is known
  std::string Start(const Serve& serve, int port, bool isKnown);
  std::string WaitForAddress(int server) const;

  const std::filesystem::path path_;
  const int file_;
};

}  // namespace server

#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace server {

// All who play with one state file share its server: the first starts it, and it ends with the last. They
// know of each other by locks on a file beside it, which the system lets go of however a process ends.
class SharedWorld {
 public:
  explicit SharedWorld(const std::filesystem::path& data);
  ~SharedWorld();
  SharedWorld(const SharedWorld&) = delete;
  SharedWorld& operator=(const SharedWorld&) = delete;

  // Who plays comes in, and gets the server's address. Where there is none, `serve` is called in a new
  // process.
  std::string Enter(const std::function<void()>& serve);
  void Leave();  // once everything is saved, unless others go on

  // The server takes its place, tells its address, and ends when nobody is left. Nobody comes in by then
  // until it has ended.
  void Serve();
  void Tell(const std::string& address);
  bool IsDeserted();

 private:
  std::string WaitForAddress(int server) const;

  const std::filesystem::path path_;
  const int file_;
};

}  // namespace server

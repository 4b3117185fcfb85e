#pragma once

#include <httplib.h>

#include <condition_variable>
#include <functional>
#include <mutex>
#include <utility>

namespace server {

// Resets the connection to a client, so that the client gets an error.
void ResetConnection(int port, int peerPort);

// Closes all connections to the port, including idle ones.
void CloseConnections(int port);

// Runs a thread for each open connection. With a fixed number of threads, idle connections could block new
// ones.
class Connections : public httplib::TaskQueue {
 public:
  // The return type of enqueue, which differs between versions of the library.
  using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue(nullptr));
  Taken enqueue(std::function<void()> serve) override;
  void shutdown() override;

 private:
  std::mutex mutex_;
  std::condition_variable none_;
  int open_ = 0;
};

}  // namespace server

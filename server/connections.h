#pragma once

#include <httplib.h>

#include <condition_variable>
#include <functional>
#include <mutex>
#include <utility>

namespace server {

// Breaks the connection of a client of ours off, so that it notices.
void ResetConnection(int port, int peerPort);

// Ends all connections to the port, also idle ones.
void CloseConnections(int port);

// A thread for every open connection: with a fixed number, idle ones could keep new ones waiting.
class Connections : public httplib::TaskQueue {
 public:
  // Later versions of the library ask whether the connection was taken.
  using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue(nullptr));
  Taken enqueue(std::function<void()> serve) override;
  void shutdown() override;

 private:
  std::mutex mutex_;
  std::condition_variable none_;
  int open_ = 0;
};

}  // namespace server

#include "server/connections.h"

#include <arpa/inet.h>
#include <dirent.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <cstdlib>
#include <memory>
#include <thread>

namespace server {

namespace {

// Calls `action` for each connection to the port. The HTTP library doesn't expose its sockets, so they are
// found among the process's files.
template <class Action>
void ForEachConnection(int port, Action action) {
  const std::unique_ptr<DIR, int (*)(DIR*)> folder(opendir("/proc/self/fd"), closedir);
  if (!folder) return;
  while (const dirent* entry = readdir(folder.get())) {
    const int handle = std::atoi(entry->d_name);
    sockaddr_in here{}, peer{};
    socklen_t hereSize = sizeof here, peerSize = sizeof peer;
    if (getsockname(handle, reinterpret_cast<sockaddr*>(&here), &hereSize) == 0 &&
        here.sin_family == AF_INET && ntohs(here.sin_port) == port &&
        getpeername(handle, reinterpret_cast<sockaddr*>(&peer), &peerSize) == 0) {
      action(handle, ntohs(peer.sin_port));
    }
  }
}

}  // namespace

void ResetConnection(int port, int peerPort) {
  ForEachConnection(port, [&](int handle, int peer) {
    const sockaddr none{.sa_family = AF_UNSPEC, .sa_data = {}};
    if (peer == peerPort) connect(handle, &none, sizeof none);  // disconnects with a reset
  });
}

void CloseConnections(int port) {
  ForEachConnection(port, [](int handle, int) { ::shutdown(handle, SHUT_RDWR); });
}

Connections::Taken Connections::enqueue(std::function<void()> serve) {
  std::lock_guard lock(mutex_);
  ++open_;
  std::thread([this, serve = std::move(serve)] {
    serve();
    std::lock_guard lock(mutex_);
    if (--open_ == 0) none_.notify_all();
  }).detach();
  return Taken(true);
}

void Connections::shutdown() {
  std::unique_lock lock(mutex_);
  none_.wait(lock, [this] { return open_ == 0; });
}

}  // namespace server

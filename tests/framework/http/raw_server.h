#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

// A server that can misbehave. Each connection runs a script in its own thread.
class RawServer {
 public:
  class Connection {
   public:
    Connection(RawServer& server, int socket) : server_(server), socket_(socket) {}
    // Reads a request with its body. Returns an empty string if the client has gone.
    std::string Read() {
      std::string request;
      std::size_t size = std::string::npos;
      char piece[4096];
      while (request.size() < size) {
        const ssize_t count = ::recv(socket_, piece, sizeof piece, 0);
        if (count <= 0) return "";
        request.append(piece, static_cast<std::size_t>(count));
        if (size != std::string::npos) continue;
        const auto end = request.find("\r\n\r\n");
        if (end == std::string::npos) continue;
        const auto length = request.find("Content-Length: ");
        size = end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
      }
      return request;
    }
    // Returns false if the client has gone.
    bool Send(std::string_view bytes) {
      while (!bytes.empty()) {
        const ssize_t count = ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count < 0) return false;
        bytes.remove_prefix(static_cast<std::size_t>(count));
      }
      return true;
    }
    void Reset() {
      const linger now{1, 0};
      ::setsockopt(socket_, SOL_SOCKET, SO_LINGER, &now, sizeof now);
    }
    bool stopping() const { return server_.stopping_; }

   private:
    RawServer& server_;
    int socket_;
  };
  using Script = std::function<void(Connection&)>;

  explicit RawServer(Script script) : script_(std::move(script)), socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (::bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(socket_, 128) != 0) {
      throw std::runtime_error("no loopback port");
    }
    ::getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { Accept(); });
  }
  ~RawServer() {
    stopping_ = true;
    ::shutdown(socket_, SHUT_RDWR);
    thread_.join();
    {
      std::lock_guard lock(mutex_);
      for (const int client : clients_) ::shutdown(client, SHUT_RDWR);
    }
    for (std::thread& t : threads_) t.join();
    ::close(socket_);
  }

  std::string Url(const std::string& target = "/") const {
    return "http://127.0.0.1:" + std::to_string(port_) + target;
  }

 private:
  void Accept() {
    for (int client; (client = ::accept(socket_, nullptr, nullptr)) >= 0;) {
      std::lock_guard lock(mutex_);
      clients_.push_back(client);
      threads_.emplace_back([this, client] {
        Connection connection(*this, client);
        script_(connection);
        std::lock_guard closing(mutex_);
        std::erase(clients_, client);
        ::close(client);
      });
    }
  }

  Script script_;
  int socket_;
  int port_ = 0;
  std::atomic<bool> stopping_ = false;
  std::thread thread_;
  std::mutex mutex_;
  std::vector<int> clients_;
  std::vector<std::thread> threads_;
};

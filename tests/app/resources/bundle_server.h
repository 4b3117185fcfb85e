/*
 * Runs an HTTP server on its own thread, so that tests can fetch asset bundles over a real
 * connection. Tests fill the files, queue faults and read counts from their own thread, while the
 * handler uses the same maps, so both sides take one mutex. Each added bundle also enters the
 * manifest, which is served like any other file under "AssetBundles". The constructor returns only
 * once the server is listening.
 */
#pragma once

#include <httplib.h>

#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "app/resources/asset_bundle.h"
#include "framework/records/json.h"

namespace app {

// An asset server on a loopback port. It counts the requests, and fails on demand.
class BundleServer {
 public:
  BundleServer() {
    server_.Get("/(.*)", [this](const httplib::Request& request, httplib::Response& response) {
      const std::string name = request.matches[1];
      std::lock_guard lock(mutex_);
      // Counted before the answer is chosen, so faults and 404s count as requests too.
      ++requests_[name];
      if (!faults_[name].empty()) {
        const auto [status, body] = faults_[name].front();
        faults_[name].erase(faults_[name].begin());
        response.status = status;
        response.set_content(body, "text/plain");
      } else if (files_.contains(name)) {
        response.set_content(files_[name], "text/plain");
      } else {
        response.status = 404;
      }
    });
    // Each connection carries one request and is then closed.
    server_.set_keep_alive_max_count(1);  // idle connections would delay the stop
    server_.set_tcp_nodelay(true);
    port_ = server_.bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { server_.listen_after_bind(); });
    while (!server_.is_running()) std::this_thread::yield();  // a server can be stopped only once it runs
    List();
  }
  ~BundleServer() {
    server_.stop();
    thread_.join();
  }

  std::string url() const { return "http://127.0.0.1:" + std::to_string(port_); }

  void Add(const std::string& name, std::vector<std::string> assets,
           std::vector<std::string> dependencies = {}) {
    // The first field holds the assets; the second, the manifest, is left empty here and filled
    // only in List().
    const std::string file = framework::Json<AssetBundle>::Serialize({std::move(assets), {}});
    std::lock_guard lock(mutex_);
    files_[name] = file;
    // The hash is taken of the very text that is served, so a client can compare it with what it
    // received.
    manifest_.bundles[name] = {AssetBundle::HashOf(file), std::move(dependencies)};
    if (name.find('.') != name.npos) manifest_.variants.push_back(name);
    List();
  }
  // Adds an answer for a bundle. Such answers are used up before the regular one.
  void Fault(const std::string& name, int status, const std::string& body) {
    std::lock_guard lock(mutex_);
    faults_[name].emplace_back(status, body);
  }
  int TakeRequests(const std::string& name) {
    std::lock_guard lock(mutex_);
    return std::exchange(requests_[name], 0);
  }

 private:
  // Writes the whole manifest anew. Add() calls it with the mutex held, so no request sees a
  // bundle without its entry.
  void List() { files_["AssetBundles"] = framework::Json<AssetBundle>::Serialize({{}, manifest_}); }

  httplib::Server server_;
  std::thread thread_;
  int port_ = 0;
  std::mutex mutex_;
  AssetBundleManifest manifest_;
  std::map<std::string, std::string> files_;
  std::map<std::string, std::vector<std::pair<int, std::string>>> faults_;
  std::map<std::string, int> requests_;
};

}  // namespace app

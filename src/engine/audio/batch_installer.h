#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Fetches a queue of files from the web to the disk, several at a time. How one file is fetched is told by
// its owner, who has the connections; it must appear under its final name only when it is complete.
class BatchInstaller {
 public:
  enum class Status { Stop, Busy, Complete, ErrorOccured, ErrorStopped, StopProcessing };
  struct Item {
    std::string url;
    std::filesystem::path destination;
  };
  struct Progress {
    std::int64_t received = 0;
    std::int64_t size = 0;  // 0 while it isn't known
  };
  // Must call `done` exactly once, on the main thread, with whether the file stands.
  using Fetch = std::function<void(const Item& item, std::shared_ptr<Progress> progress,
                                   std::function<void(bool)> done)>;

  BatchInstaller(int parallel, Fetch fetch);
  ~BatchInstaller();

  // Items for a destination that is already queued are dropped.
  void Add(const std::vector<Item>& items);
  void Start();   // also after an error: what failed is fetched again
  void Stop();    // answers of what is under way no longer count
  void Update();  // once a frame

  Status status() const;
  std::size_t waiting() const;  // not yet begun
  Progress context() const;     // of the first file under way

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace engine

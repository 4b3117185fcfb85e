#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace field {

// Keeps the blocks whose state ends by itself at a certain time of the server's clock: a visit ends after a
// day, and a harvested field grows again after some hours. Reports at most one block per frame.
class BlockSchedule {
 public:
  using OnDue = std::function<void(const std::string& blockId, int fixtureId)>;
  explicit BlockSchedule(OnDue onDue) : onDue_(std::move(onDue)) {}

  void SetBlock(const std::string& blockId, int fixtureId, std::int64_t finishTime) {
    RemoveBlock(blockId);
    blocks_[blockId] = {fixtureId, finishTime};
    order_.emplace(finishTime, blockId);
  }
  bool RemoveBlock(const std::string& blockId) {
    const auto found = blocks_.find(blockId);
    if (found == blocks_.end()) return false;
    order_.erase({found->second.finishTime, blockId});
    blocks_.erase(found);
    return true;
  }
  bool HasBlock(const std::string& blockId) const { return blocks_.contains(blockId); }

  // Called once a frame, with the server's time in seconds.
  void Update(std::int64_t now) {
    if (order_.empty() || now < order_.begin()->first) return;
    const std::string blockId = order_.begin()->second;
    const int fixtureId = blocks_.at(blockId).fixtureId;
    RemoveBlock(blockId);
    onDue_(blockId, fixtureId);
  }

 private:
  struct Entry {
    int fixtureId;
    std::int64_t finishTime;
  };
  OnDue onDue_;
  std::map<std::string, Entry> blocks_;
  std::set<std::pair<std::int64_t, std::string>> order_;
};

}  // namespace field

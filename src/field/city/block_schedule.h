#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace field {

// Blocks whose state ends by itself at a time of the server's clock: a visit after a day, a harvested field
// when it has regrown. At most one falls due in a frame. Owned by the city block manager.
class BlockSchedule {
 public:
  using OnDue = std::function<void(const std::string& blockId, int fixtureId)>;
  explicit BlockSchedule(OnDue onDue) : m_OnDue(std::move(onDue)) {}

  void SetBlock(const std::string& blockId, int fixtureId, std::int64_t finishTime) {
    RemoveBlock(blockId);
    m_Works[blockId] = {fixtureId, finishTime};
    m_Order.emplace(finishTime, blockId);
  }
  bool RemoveBlock(const std::string& blockId) {
    const auto found = m_Works.find(blockId);
    if (found == m_Works.end()) return false;
    m_Order.erase({found->second.finishTime, blockId});
    m_Works.erase(found);
    return true;
  }
  bool ExistBlock(const std::string& blockId) const { return m_Works.contains(blockId); }

  // Once a frame, with the server's time in seconds.
  void Update(std::int64_t now) {
    if (m_Order.empty() || now < m_Order.begin()->first) return;
    const std::string blockId = m_Order.begin()->second;
    const int fixtureId = m_Works.at(blockId).fixtureId;
    RemoveBlock(blockId);
    m_OnDue(blockId, fixtureId);
  }

 private:
  struct Work {
    int fixtureId;
    std::int64_t finishTime;
  };
  OnDue m_OnDue;
  std::map<std::string, Work> m_Works;
  std::set<std::pair<std::int64_t, std::string>> m_Order;
};

}  // namespace field

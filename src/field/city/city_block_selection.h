#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "engine/scene/event.h"

namespace state {
class GameWork;
}

namespace field {

class CityBlock;
class CityBlockManager;

// Controls the overlay on the blocks that can be acted on: those in the player's circle and ripe fields or,
// in remote mode, those that walking points can paint. Also marks the last unpainted blocks of a section.
class CityBlockSelection {
 public:
  CityBlockSelection(CityBlockManager& blocks, const state::GameWork& game) : blocks_(blocks), game_(game) {}

  bool remoteMode() const { return remoteMode_; }
  void SetRemoteMode(bool value);
  // Whether a tap reaches the blocks. From farther away, it only moves the map, and no block pulses.
  bool tapsEnabled() const { return tapsEnabled_; }
  void SetTapsEnabled(bool value);

  // Raised when a block gets or loses its mark as one of the last unpainted blocks of a section.
  engine::Event<const CityBlock&, bool /*marked*/> onMarked;
  void UpdateAllMinimumMark();
  void UpdateMinimumMark(CityBlock& block);
  void SetMarked(CityBlock& block, bool marked);

  // Updates the overlay of a block, or of all, in the next Update.
  void Refresh(const std::string& uniqId) { selectedUniqIdsRefresh_.insert(uniqId); }
  void RefreshAll();

  // Sets the blocks in the player's circle, which CityBlockVisits finds in every frame. Returns the blocks
  // that have entered or left it.
  std::vector<std::string> SetStayArea(std::unordered_set<std::string> uniqIds);
  bool IsInCircle(const std::string& uniqId) const { return stayArea_.contains(uniqId); }

  void Update();  // called once a frame, after CityBlockVisits::Update

 private:
  void UpdateSelected(const std::string& uniqId);
  bool IsLeftOver(const CityBlock& block) const;

  CityBlockManager& blocks_;
  const state::GameWork& game_;
  std::unordered_set<std::string> stayArea_, selectedUniqIdsRefresh_;
  bool tapsEnabled_ = false, remoteMode_ = false, showsMarks_ = false;
};

}  // namespace field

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

// The overlay that shows which blocks can be acted on: those in the player's circle and harvests, or, in
// remote mode, what walking points can paint. Marks the last unpainted blocks of a section.
class CityBlockSelection {
 public:
  CityBlockSelection(CityBlockManager& blocks, const state::GameWork& game) : blocks_(blocks), game_(game) {}

  bool remoteMode() const { return remoteMode_; }
  void SetRemoteMode(bool value);
  void SetHarvestVisible(bool value);

  // The marks on the last unpainted blocks of a section come and go.
  engine::Event<const CityBlock&, bool /*marked*/> onMarked;
  void UpdateAllMinimumMark();
  void UpdateMinimumMark(CityBlock& block);
  void SetMarked(CityBlock& block, bool marked);

  // The overlay of a block is decided anew with the next update.
  void Refresh(const std::string& uniqId) { selectedUniqIdsRefresh_.insert(uniqId); }

  // The blocks in the player's circle, from the visits in every frame. Answers those that came or went.
  std::vector<std::string> SetStayArea(std::unordered_set<std::string> uniqIds);
  bool IsInCircle(const std::string& uniqId) const { return stayArea_.contains(uniqId); }

  void Update();  // once a frame, after the visits

 private:
  void RefreshAll();
  void UpdateSelected(const std::string& uniqId);
  bool IsLeftOver(const CityBlock& block) const;

  CityBlockManager& blocks_;
  const state::GameWork& game_;
  std::unordered_set<std::string> stayArea_, selectedUniqIdsRefresh_;
  bool harvestVisible_ = false, remoteMode_ = false, showsMarks_ = false;
};

}  // namespace field

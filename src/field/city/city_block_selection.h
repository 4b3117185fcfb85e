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
  CityBlockSelection(CityBlockManager& blocks, const state::GameWork& game)
      : m_Blocks(blocks), m_Game(game) {}

  bool remoteMode() const { return m_RemoteMode; }
  void SetRemoteMode(bool value);
  void SetHarvestVisible(bool value);

  // The marks on the last unpainted blocks of a section come and go.
  engine::Event<const CityBlock&, bool /*marked*/> onMarked;
  void UpdateAllMinimumMark();
  void UpdateMinimumMark(CityBlock& block);
  void SetMarked(CityBlock& block, bool marked);

  // The overlay of a block is decided anew with the next update.
  void Refresh(const std::string& uniqId) { m_SelectedUniqIdsRefresh.insert(uniqId); }

  // The blocks in the player's circle, from the visits in every frame. Answers those that came or went.
  std::vector<std::string> SetStayArea(std::unordered_set<std::string> uniqIds);
  bool IsInCircle(const std::string& uniqId) const { return m_StayArea.contains(uniqId); }

  void Update();  // once a frame, after the visits

 private:
  void RefreshAll();
  void UpdateSelected(const std::string& uniqId);
  bool IsLeftOver(const CityBlock& block) const;

  CityBlockManager& m_Blocks;
  const state::GameWork& m_Game;
  std::unordered_set<std::string> m_StayArea, m_SelectedUniqIdsRefresh;
  bool m_HarvestVisible = false, m_RemoteMode = false, m_DispMinimumMark = false;
};

}  // namespace field

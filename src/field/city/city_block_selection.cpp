#include "field/city/city_block_selection.h"

#include <utility>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/home_state.h"

namespace field {

namespace {

constexpr int kMinimumBlockPaintPercent = 80;
constexpr glm::vec4 kHarvestColor(1, .93f, .52f, .6f);
constexpr glm::vec4 kRemoteColor(.36f, .82f, .95f, .753f);
constexpr glm::vec4 kSelectedColor(.533f, .816f, 1, .753f);

}  // namespace

void CityBlockSelection::RefreshAll() {
  m_Blocks.ForEachBlock([this](const CityBlock& block) { Refresh(block.uniqId()); });
}

void CityBlockSelection::SetRemoteMode(bool value) {
  m_RemoteMode = value;
  m_Blocks.ForEachBlock([=](CityBlock& block) { block.SetRemoteModeParameters(value); });
  RefreshAll();
}

void CityBlockSelection::SetHarvestVisible(bool value) {
  m_HarvestVisible = value;
  RefreshAll();
}

std::vector<std::string> CityBlockSelection::SetStayArea(std::unordered_set<std::string> uniqIds) {
  std::vector<std::string> changed;
  for (const std::string& id : uniqIds) {
    if (!m_StayArea.contains(id)) changed.push_back(id);
  }
  for (const std::string& id : m_StayArea) {
    if (!uniqIds.contains(id)) changed.push_back(id);
  }
  m_StayArea = std::move(uniqIds);
  m_SelectedUniqIdsRefresh.insert(changed.begin(), changed.end());
  return changed;
}

void CityBlockSelection::Update() {
  if (m_Game.home().DispMinimumCityBlock != m_DispMinimumMark) {
    m_DispMinimumMark = !m_DispMinimumMark;
    UpdateAllMinimumMark();
  }
  for (const std::string& id : std::exchange(m_SelectedUniqIdsRefresh, {})) UpdateSelected(id);
}

void CityBlockSelection::UpdateSelected(const std::string& uniqId) {
  CityBlock* block = m_Blocks.GetBlock(uniqId);
  if (block == nullptr) return;
  if (m_RemoteMode) {
    const bool target = block->remoteTapEnabled() || IsLeftOver(*block);
    block->SetSelected(target, target, kRemoteColor);
  } else if (m_HarvestVisible && block->isHarvestable()) {
    const auto* player = m_Game.playerWork();
    const bool enabled = player != nullptr && player->harvestEnabled();
    block->SetSelected(enabled, enabled, kHarvestColor);
  } else {
    const bool inCircle = IsInCircle(uniqId);
    block->SetSelected(inCircle, inCircle && !block->painted(), kSelectedColor);
  }
}

// ---- Marks on the last unpainted blocks of a section

bool CityBlockSelection::IsLeftOver(const CityBlock& block) const {
  if (!m_DispMinimumMark || !block.initialized() || block.painted()) return false;
  const auto* section = m_Game.blockPaints().Find(state::BlockPaints::kSection, block.sectionBlockId());
  return section != nullptr && section->percent.value_or(0) >= kMinimumBlockPaintPercent;
}

void CityBlockSelection::SetMarked(CityBlock& block, bool marked) {
  if (block.Has(CityBlock::Marked) == marked) return;
  block.SetFlag(CityBlock::Marked, marked);
  onMarked.Raise(block, marked);
}

void CityBlockSelection::UpdateMinimumMark(CityBlock& block) {
  SetMarked(block, IsLeftOver(block));
  Refresh(block.uniqId());
}

void CityBlockSelection::UpdateAllMinimumMark() {
  m_Blocks.ForEachBlock([this](CityBlock& block) { UpdateMinimumMark(block); });
}

}  // namespace field

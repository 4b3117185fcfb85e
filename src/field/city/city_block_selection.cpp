#include "field/city/city_block_selection.h"

#include <utility>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "masterdata/tables/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/home_state.h"

namespace field {

namespace {

constexpr glm::vec4 kHarvestColor(.941f, 1, .376f, .878f);
constexpr glm::vec4 kRemoteColor(.36f, .82f, .95f, .753f);
constexpr glm::vec4 kSelectedColor(.533f, .816f, 1, .753f);

}  // namespace

void CityBlockSelection::RefreshAll() {
  blocks_.ForEachBlock([this](const CityBlock& block) { Refresh(block.uniqId()); });
}

void CityBlockSelection::SetRemoteMode(bool value) {
  remoteMode_ = value;
  blocks_.ForEachBlock([=](CityBlock& block) { block.SetRemoteModeParameters(value); });
  RefreshAll();
}

void CityBlockSelection::SetTapsEnabled(bool value) {
  tapsEnabled_ = value;
  RefreshAll();
}

std::vector<std::string> CityBlockSelection::SetStayArea(std::unordered_set<std::string> uniqIds) {
  std::vector<std::string> changed;
  for (const std::string& id : uniqIds) {
    if (!stayArea_.contains(id)) changed.push_back(id);
  }
  for (const std::string& id : stayArea_) {
    if (!uniqIds.contains(id)) changed.push_back(id);
  }
  stayArea_ = std::move(uniqIds);
  selectedUniqIdsRefresh_.insert(changed.begin(), changed.end());
  return changed;
}

void CityBlockSelection::Update() {
  if (game_.home().showsMarks != showsMarks_) {
    showsMarks_ = !showsMarks_;
    UpdateAllMinimumMark();
  }
  for (const std::string& id : std::exchange(selectedUniqIdsRefresh_, {})) UpdateSelected(id);
}

void CityBlockSelection::UpdateSelected(const std::string& uniqId) {
  CityBlock* block = blocks_.GetBlock(uniqId);
  if (block == nullptr) return;
  if (remoteMode_) {
    const bool target = block->remoteTapEnabled() || IsLeftOver(*block);
    block->SetSelected(target, target, kRemoteColor);
  } else if (tapsEnabled_ && block->isHarvestable()) {
    const auto* player = game_.playerWork();
    const bool enabled = player != nullptr && player->harvestEnabled();
    block->SetSelected(enabled, enabled, kHarvestColor);
  } else {
    const bool inCircle = IsInCircle(uniqId);
    block->SetSelected(inCircle, inCircle && tapsEnabled_ && !block->painted(), kSelectedColor);
  }
}

// ---- Marks on the last unpainted blocks of a section

bool CityBlockSelection::IsLeftOver(const CityBlock& block) const {
  if (!showsMarks_ || !block.initialized() || block.painted()) return false;
  const auto* section = game_.blockPaints().Find(state::BlockPaints::kSection, block.sectionBlockId());
  return section != nullptr && section->percent.value_or(0) >= masterdata::kLastBlocksFrom;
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
  blocks_.ForEachBlock([this](CityBlock& block) { UpdateMinimumMark(block); });
}

}  // namespace field

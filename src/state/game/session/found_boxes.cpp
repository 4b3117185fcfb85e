#include "state/game/session/found_boxes.h"

#include <algorithm>

#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/items.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "state/game/reading/reading.h"
#include "state/game/session/announce_manager.h"

namespace state {

BOOST_DESCRIBE_STRUCT(FoundBox, (), (blockId, reward))

namespace {

using Boxes = framework::Json<std::vector<FoundBox>>;

// Returns no boxes if the text is damaged. Their contents are in the bag anyway.
std::vector<FoundBox> Read(const std::string& text) try {
  return text.empty() ? std::vector<FoundBox>() : Boxes::Deserialize(text).value_or(std::vector<FoundBox>());
} catch (const framework::JsonError&) {
  return {};
}

}  // namespace

void FoundBoxes::Begin() { Add(Read(session_.save.progress.unseenBoxes)); }

// Skips boxes that are already in the list: after a restart, the reply to a purchase may arrive again.
void FoundBoxes::Add(const std::vector<FoundBox>& boxes) {
  const std::size_t before = unseen_.size();
  for (const FoundBox& box : boxes) {
    if (std::ranges::count(unseen_, box.blockId, &FoundBox::blockId) > 0) continue;
    unseen_.push_back(box);
    for (const auto& item : box.reward.items) {
      const auto row = FindRow(session_.tables, &masterdata::Database::GetItemData, "item", item.id);
      if (row && row->battleEnable) session_.outdated.player = true;
    }
  }
  if (unseen_.size() == before) return;
  Save();
  announces_.EnqueueCriterionBoxReward();
}

void FoundBoxes::SetSeen(std::size_t count) {
  unseen_.erase(unseen_.begin(),
                unseen_.begin() + static_cast<std::ptrdiff_t>(std::min(count, unseen_.size())));
  Save();
}

void FoundBoxes::Save() const {
  save::Progress& progress = session_.save.progress;
  progress.unseenBoxes = unseen_.empty() ? "" : Boxes::Serialize(unseen_);
  progress.Save();
}

}  // namespace state

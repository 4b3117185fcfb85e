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

// None where the text is damaged: what they held is in the bag all the same.
std::vector<FoundBox> Read(const std::string& text) try {
  return text.empty() ? std::vector<FoundBox>() : Boxes::Deserialize(text).value_or(std::vector<FoundBox>());
} catch (const framework::JsonError&) {
  return {};
}

}  // namespace

void FoundBoxes::Begin() { Add(Read(m_Session.save.progress.unseenBoxes)); }

// The answer to a purchase may come twice, in two runs of the game.
void FoundBoxes::Add(const std::vector<FoundBox>& boxes) {
  const std::size_t before = m_Unseen.size();
  for (const FoundBox& box : boxes) {
    if (std::ranges::count(m_Unseen, box.blockId, &FoundBox::blockId) > 0) continue;
    m_Unseen.push_back(box);
    for (const auto& item : box.reward.items) {
      const auto row = FindRow(m_Session.tables, &masterdata::Database::GetItemData, "item", item.id);
      if (row && row->battleEnable) m_Session.updateRequest.player = true;
    }
  }
  if (m_Unseen.size() == before) return;
  Save();
  m_Announces.EnqueueCriterionBoxReward();
}

void FoundBoxes::SetSeen(std::size_t count) {
  m_Unseen.erase(m_Unseen.begin(),
                 m_Unseen.begin() + static_cast<std::ptrdiff_t>(std::min(count, m_Unseen.size())));
  Save();
}

void FoundBoxes::Save() const {
  save::Progress& progress = m_Session.save.progress;
  progress.unseenBoxes = m_Unseen.empty() ? "" : Boxes::Serialize(m_Unseen);
  progress.Save();
}

}  // namespace state

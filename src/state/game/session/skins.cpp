#include "state/game/session/skins.h"

#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "network/services/players.h"
#include "state/game/reading/reading.h"

namespace state {

using masterdata::Database;

Skins::Skins(SessionContext& session) : session_(session) {
  for (const masterdata::Skin& skin : session.tables.skinDictionary())
    skins_.emplace(skin.id, std::make_shared<SkinWork>(skin, false));
}

std::shared_ptr<SkinWork> Skins::Choose(std::int32_t skinId, const std::shared_ptr<SkinWork>& worn) const {
  const auto held = skins_.find(skinId);
  if (held != skins_.end()) return held->second;
  if (worn && worn->skinId == skinId) return worn;
  const auto skin = FindRow(session_.tables, &Database::GetSkin, "skin", skinId);
  return skin ? std::make_shared<SkinWork>(*skin, false) : worn;
}

void Skins::Reflect(const std::optional<std::vector<std::int32_t>>& ownedSkinIds) {
  if (!session_.isEnabled || !ownedSkinIds) return;
  skins_.clear();
  for (const std::int32_t id : *ownedSkinIds) {
    const auto owned = FindRow(session_.tables, &Database::GetSkin, "skin", id);
    if (!owned) continue;
    for (const masterdata::Skin& skin : session_.tables.skinDictionary()) {
      if (skin.colorGroupId == owned->colorGroupId && !skins_.contains(skin.id))
        skins_.emplace(skin.id, std::make_shared<SkinWork>(skin, false));
    }
  }
}

void Skins::Fetch(std::function<void()> onSuccess) {
  constexpr int kMost = 100;
  std::make_shared<network::services::MyUsableSkins>()->GetPaging(
      framework::WhileAlive(
          *this,
          [this, onSuccess = std::move(onSuccess)](const std::vector<std::int32_t>& ids, std::int32_t) {
            Reflect(ids);
            framework::Call(onSuccess);
          }),
      kMost, 0);
}

}  // namespace state

#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/event.h"
#include "state/game/items/skin_work.h"
#include "state/game/session/session_context.h"

namespace state {

// The skins that the player can wear, in all colours. Contains every skin of the game until a reply lists the
// player's own.
class Skins : public engine::Tracked {
 public:
  explicit Skins(SessionContext& session);

  const std::map<std::int32_t, std::shared_ptr<SkinWork>>& all() const { return skins_; }
  // Returns the skin that a reply names, for a player who wears `worn`. Returns `worn` if master data doesn't
  // know the id.
  std::shared_ptr<SkinWork> Choose(std::int32_t skinId, const std::shared_ptr<SkinWork>& worn) const;

  engine::Event<const SkinWork&> onWorn;  // raised by every reply about the player, even without a change

  void Reflect(const std::optional<std::vector<std::int32_t>>& ownedSkinIds);
  void Fetch(std::function<void()> onSuccess);  // requests the skins from the server

 private:
  SessionContext& session_;
  std::map<std::int32_t, std::shared_ptr<SkinWork>> skins_;
};

}  // namespace state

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

// The skins that the player can wear: all that there are, until a reply says which. They come in all colours.
class Skins : public engine::Tracked {
 public:
  explicit Skins(SessionContext& session);

  const std::map<std::int32_t, std::shared_ptr<SkinWork>>& all() const { return skins_; }
  // The skin that a reply names, for the player who wears `worn`. Stays as it is where master data doesn't
  // know the id.
  std::shared_ptr<SkinWork> Choose(std::int32_t skinId, const std::shared_ptr<SkinWork>& worn) const;

  engine::Event<const SkinWork&> onWorn;  // a reply says what the player wears, also when that is nothing new

  void Reflect(const std::optional<std::vector<std::int32_t>>& ownedSkinIds);
  void Fetch(std::function<void()> onSuccess);  // from the server

 private:
  SessionContext& session_;
  std::map<std::int32_t, std::shared_ptr<SkinWork>> skins_;
};

}  // namespace state

#include "state/game/items/skin_work.h"

#include <fmt/format.h>

#include "masterdata/tables/players.h"
#include "state/game/reading/reading.h"

namespace state {

SkinWork::SkinWork(const masterdata::Skin& skin, bool isNew)
    : skinId(skin.id),
      sortNum(skin.sortNum),
      prefabId(skin.prefabId),
      bodyGroupId(skin.bodyGroupId),
      colorGroupId(skin.colorGroupId),
      isInitial(skin.initialSkin),
      isNew(isNew),
      skinIdStr(std::to_string(skin.id)),
      name(ServerText(skin.nameTextId)),
      skinColorTextureName(fmt::format("CharaIcon_{:09}", skin.iconColorId)),
      skinTextureName(fmt::format("SkinIcon_{:09}", skin.iconSkinId)) {}

}  // namespace state

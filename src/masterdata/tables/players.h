#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

#include "masterdata/tables/unread.h"

namespace masterdata {

// A rank of the player, which begins at `rankExp`. Rows are in ascending order, and ranks are consecutive.
// The flags unlock features of the game.
struct PlayerRank {
  std::int32_t id = 0;    // not used once loaded
  std::int32_t rank = 0;  // the table's key once loaded
  Unread<std::int64_t> totalArea;
  std::int64_t rankExp = 0;  // total experience at which the rank begins
  Unread<std::int32_t> rewardType, iconPrefabId, popBoss, popText;
  Unread<double> latitude, longitude;
  std::int32_t qmp = 0;  // walking points given for reaching the rank
  Unread<std::int32_t> backImage, backImageWidth, backImageHeight, gold, exp, itemId;
  std::int32_t walkStone = 0;  // walk stones given for reaching the rank
  float playerCircle = 0;      // metres around the player within which walking visits blocks
  std::int32_t tapRange = 0;   // radius of a tap for remote painting and harvest
  float moveQmpRate = 0;       // walking points for a metre
  bool account = false, visit = false, reset = false, remote = false, walkStoneShop = false,
       stampRally = false, achievement = false, convenientFunction = false, wow = false,
       circleExpansion = false, forceLogin = false, orvelMigration = false, note = false, harvest = false;
  std::int32_t maxQmp = 0;  // most walking points that the player can hold
};
BOOST_DESCRIBE_STRUCT(PlayerRank, (),
                      (id, rank, totalArea, rankExp, rewardType, iconPrefabId, popBoss, popText, latitude,
                       longitude, backImage, backImageWidth, backImageHeight, gold, exp, itemId, qmp,
                       walkStone, playerCircle, tapRange, moveQmpRate, account, visit, reset, remote,
                       walkStoneShop, stampRally, achievement, convenientFunction, wow, circleExpansion,
                       forceLogin, orvelMigration, note, harvest, maxQmp))

// An appearance of the player's character.
struct Skin {
  std::int32_t id = 0;
  std::int32_t sortNum = 0;  // order in the lists
  std::int32_t nameTextId = 0;
  Unread<std::int8_t> sexId;
  Unread<std::int32_t> descriptionTextId;
  std::int32_t prefabId = 0;  // number of the character model
  std::int32_t itemId = 0;    // inventory item that represents the skin
  Unread<std::int32_t> purchaseWalkStone, init;
  bool initialSkin = false;      // offered when the player is created
  std::int8_t bodyGroupId = 0;   // body on the selection screen; 0: not offered there
  std::int8_t colorGroupId = 0;  // skins of one group are the colours of one body
  std::int32_t iconSkinId = 0;   // body icon
  std::int32_t iconColorId = 0;  // colour icon
  Unread<std::int32_t> iconFaceColorId, iconFaceId, iconCollaboId, bgmFieldId, bgmBattleld, bgmBossBattleld,
      creatorId;
};
BOOST_DESCRIBE_STRUCT(Skin, (),
                      (id, sortNum, nameTextId, sexId, descriptionTextId, prefabId, itemId, purchaseWalkStone,
                       init, initialSkin, bodyGroupId, colorGroupId, iconSkinId, iconColorId, iconFaceColorId,
                       iconFaceId, iconCollaboId, bgmFieldId, bgmBattleld, bgmBossBattleld, creatorId))

// A monster that the server puts on the field.
struct MonsterData {
  std::int32_t id = 0, nameTextId = 0;
  Unread<std::int32_t> descriptionTextId;
  std::int32_t prefabId = 0;    // number of the monster model
  std::int32_t size = 0;        // scale of the model
  std::int32_t nameHeight = 0;  // height of the name label; 0: size x 15 + 10
};
BOOST_DESCRIBE_STRUCT(MonsterData, (), (id, nameTextId, descriptionTextId, prefabId, size, nameHeight))

}  // namespace masterdata

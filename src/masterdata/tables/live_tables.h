#pragma once

#include <boost/mp11/list.hpp>
#include <string>

#include "masterdata/tables/achievements.h"
#include "masterdata/tables/blocks.h"
#include "masterdata/tables/boxes.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/fields.h"
#include "masterdata/tables/harvest.h"
#include "masterdata/tables/help.h"
#include "masterdata/tables/items.h"
#include "masterdata/tables/places.h"
#include "masterdata/tables/players.h"
#include "masterdata/tables/shops.h"
#include "masterdata/tables/spots.h"
#include "masterdata/tables/system.h"
#include "masterdata/tables/texts.h"

namespace masterdata {

// The tables that the game downloads at every start, in the order of their requests.
using LiveRows =
    boost::mp11::mp_list<Common, SpotFixtures, BlockFixtures, BlockJapanBoundary, BlockPlace, BlockPlaceData,
                         BlockPoi, BlockProps, CreditDataJp, CriterionBox, EfficacyDefine, EfficacyGroup,
                         FieldEfficacyData, ItemData, ItemType, OpItemShopGroupList, OpItemShopList,
                         OpWalkStoneShopList, PlayerRank, Skin, SoundNonResident, TextData, AchievementUnlock,
                         StampRallies, Message, MonsterData, Term, HelpArticle, HelpField, Appeal,
                         HarvestEarning, EventBanner>;

// The tables that the store reads from the game's own files.
using LocalRows = boost::mp11::mp_list<DebugBlockAttribute, Sound, TextColorDefine>;

// Returns the name of a row's table in the schema, which is also the name of its file on the server.
template <class Row>
std::string TableName() {
  return ClassName<Row>();
}
template <>
inline std::string TableName<SpotFixtures>() {
  return "SpotFixture";
}
template <>
inline std::string TableName<TextData>() {
  return "DenormalizedText";
}
template <>
inline std::string TableName<StampRallies>() {
  return "StampRally";
}

}  // namespace masterdata

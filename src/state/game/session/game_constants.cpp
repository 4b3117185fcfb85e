#include "state/game/session/game_constants.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/constants.h"

namespace state {
namespace {

using Member = std::int32_t GameConstants::*;

constexpr struct {
  masterdata::ConstantName name;
  Member member;
  bool mayBeZero;
} kConstants[] = {
    {"FINISH_COURSE_CIRCLE_RANGE_UP_COEFFICIENT", &GameConstants::circleRadiusExtra, true},
    {"CIRCLE_EXPANSION_RANGE_RATE", &GameConstants::circleExpansionRangeRate, true},
    {"WOW_RANGE_RATE", &GameConstants::rangePaintRate, true},
    {"APPEAL_SELECT_MAX", &GameConstants::appealSelectMax, true},
    {"WOW_RECOVER_TIME", &GameConstants::rangePaintRecoverTime, false},
    {"NEXT_HARVEST_TIME", &GameConstants::harvestNextTime, false},
    {"QMP_RECOVER_INTERVAL", &GameConstants::walkingPointsRecoverInterval, false},
    {"QMP_RECOVER_AMOUNT", &GameConstants::walkingPointsRecoverAmount, false},
};

constexpr struct {
  const char* productId;
  Member member;
} kPrices[] = {
    {"circle_expansion", &GameConstants::circleExpansionWalkStone},
    {"wow", &GameConstants::rangePaintWalkStone},
    {"qmp_charge", &GameConstants::walkingPointsChargeWalkStone},
    {"10_notes", &GameConstants::buy10NotesWalkStone},
};

}  // namespace

GameConstants GameConstants::Load(const masterdata::Database& tables) {
  GameConstants constants;
  for (const auto& [name, member, mayBeZero] : kConstants) constants.*member = name.constant.value;
  for (const auto& [name, member, mayBeZero] : kConstants) {
    const auto row = tables.commonConstantDictionary().Find(name.constant.name);
    if (row && (mayBeZero || row->parameter > 0)) constants.*member = row->parameter;
  }
  for (const auto& [productId, member] : kPrices) {
    const auto row = tables.GetOpItemShopList(productId);
    if (row) constants.*member = row->purchasePrice;
  }
  return constants;
}

}  // namespace state

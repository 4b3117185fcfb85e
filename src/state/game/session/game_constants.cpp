#include "state/game/session/game_constants.h"

#include <cmath>

#include "masterdata/store/database.h"
#include "masterdata/tables/constants.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/shops.h"
#include "masterdata/tables/system.h"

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
    {"ITEM_BOX_LIMIT", &GameConstants::itemBoxLimit, true},
    {"VISIT_EXPIRE_TIME", &GameConstants::visitExpireTime, true},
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

// Returns for how many minutes an effect widens the circle by this factor.
std::int32_t MinutesOfWiderCircle(const masterdata::Database& tables, std::int32_t factor) {
  for (const masterdata::FieldEfficacyData& effect : tables.fieldEfficacyDataDictionary()) {
    const auto kind = tables.GetEfficacyDefine(effect.efficacyDefineId);
    const bool isCircle =
        kind && kind->efficacyKind == static_cast<int>(masterdata::EfficacyKind::CircleRangeUp);
    if (isCircle && std::lround(effect.efficacyCoefficient) + 1 == factor) return effect.efficacyDuration;
  }
  return 0;
}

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
  constants.circleExpansionMinutes = MinutesOfWiderCircle(tables, constants.circleExpansionRangeRate);
  return constants;
}

}  // namespace state

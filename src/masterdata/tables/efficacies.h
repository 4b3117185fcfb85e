#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

#include "masterdata/tables/unread.h"

namespace masterdata {

// Kinds of effect that the game knows.
enum class EfficacyKind : std::int32_t { GoldUp = 1070, CircleRangeUp = 1080, AutoPaint = 1530 };
// Whether an effect lasts for some time. Other effects act only once.
constexpr bool IsTimed(EfficacyKind kind) {
  switch (kind) {  // the compiler warns if a kind is missing
    case EfficacyKind::GoldUp:
    case EfficacyKind::CircleRangeUp:
    case EfficacyKind::AutoPaint:
      return true;
  }
  return false;
}
// The class of an effect determines the table that contains its data. Only this class is supported.
enum class EfficacyClass : std::int16_t { Field = 120 };
enum class EfficacyIconType : std::int32_t { UpCircle = 209, AutoPaint = 701, BackgroundPaint = 801 };
inline constexpr EfficacyIconType kEfficacyIcons[] = {EfficacyIconType::UpCircle, EfficacyIconType::AutoPaint,
                                                      EfficacyIconType::BackgroundPaint};

// A kind of timed effect, with its icons.
struct EfficacyDefine {
  std::int32_t id = 0;
  std::int32_t efficacyKind = 0;  // a value of EfficacyKind
  std::int32_t bit = 0;
  std::int32_t efficacyUpSpriteIndex = 0;    // icon of the effect, an EfficacyIconType
  std::int32_t efficacyDownSpriteIndex = 0;  // icon of an effect that lowers a value
};
BOOST_DESCRIBE_STRUCT(EfficacyDefine, (),
                      (id, efficacyKind, bit, efficacyUpSpriteIndex, efficacyDownSpriteIndex))

// The effects of an item, up to three. A data id of 0 is an empty slot.
struct EfficacyGroup {
  std::int32_t id = 0;
  Unread<std::int32_t> abnormalDataId;
  std::int32_t efficacyDataId1 = 0;  // row of the table FieldEfficacyData
  std::int16_t efficacyClass1 = 0;   // a value of EfficacyClass
  std::int32_t efficacyDataId2 = 0;
  std::int16_t efficacyClass2 = 0;
  std::int32_t efficacyDataId3 = 0;
  std::int16_t efficacyClass3 = 0;
};
BOOST_DESCRIBE_STRUCT(EfficacyGroup, (),
                      (id, abnormalDataId, efficacyDataId1, efficacyClass1, efficacyDataId2, efficacyClass2,
                       efficacyDataId3, efficacyClass3))

// One timed effect on the player: adds `efficacyValue`, multiplies by 1 + `efficacyCoefficient`.
struct FieldEfficacyData {
  std::int32_t id = 0, nameTextId = 0, descriptionTextId = 0;
  std::int32_t efficacyDefineId = 0;  // row of the table EfficacyDefine
  std::int32_t efficacyDuration = 0;  // minutes, shown in item texts; the server ends the effect
  std::int32_t efficacyValue = 0;
  float efficacyCoefficient = 0;
};
BOOST_DESCRIBE_STRUCT(FieldEfficacyData, (),
                      (id, nameTextId, descriptionTextId, efficacyDefineId, efficacyDuration, efficacyValue,
                       efficacyCoefficient))

}  // namespace masterdata

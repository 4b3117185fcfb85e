#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

#include "masterdata/tables/unread.h"

namespace masterdata {

// Maps a kind of place on the map tiles to its function.
struct BlockPlace {
  std::int32_t id = 0;             // the place's `type_id`
  std::int32_t placeFunction = 0;  // id of a BlockPlaceData row
};
BOOST_DESCRIBE_STRUCT(BlockPlace, (), (id, placeFunction))

// The 3D models that show a place with this function on the map.
struct BlockPlaceData {
  std::int32_t id = 0;
  Unread<std::int32_t> nameTextId;
  std::int32_t prefabIdInactive = 0;  // number of the inactive place's model in the 3D display
  std::int32_t prefabIdActive = 0;    // number of the active place's model in the 3D display
  Unread<std::int8_t> costType;
  Unread<std::int32_t> spriteIndexInactive, spriteIndexActive;
  Unread<std::int8_t> colliderShape;
  Unread<float> colliderCenterY, colliderCenterZ, colliderRadius, colliderHeight;
};
BOOST_DESCRIBE_STRUCT(BlockPlaceData, (),
                      (id, nameTextId, prefabIdInactive, prefabIdActive, costType, spriteIndexInactive,
                       spriteIndexActive, colliderShape, colliderCenterY, colliderCenterZ, colliderRadius,
                       colliderHeight))

// How the icon of a point of interest turns.
enum class PoiAttitude : std::int8_t { CameraDirection = 0, GroundFixed = 1, GroundRotation = 2 };

// The name label and the icon of a kind of place on the map tiles.
struct BlockPoi {
  std::int32_t id = 0;     // not used once loaded
  std::int32_t poiId = 0;  // the place's `type_id`; the table's key once loaded
  Unread<bool> textFix;
  std::int8_t textSize = 0;      // font size
  float textSpacing = 0;         // gap between letters, in hundredths of the font size
  std::string textColor;         // "#RRGGBB" or a colour name
  std::int8_t iconIndex = 0;     // cell of the 2 by 2 icon texture, from top left; negative: no icon
  std::int8_t iconAttitude = 0;  // a value of PoiAttitude
  float iconSize = 0;            // half the icon's side, in world units
  float iconHeight = 0;          // height of the icon's centre above the map, in world units
};
BOOST_DESCRIBE_STRUCT(BlockPoi, (),
                      (id, poiId, textFix, textSize, textSpacing, textColor, iconIndex, iconAttitude,
                       iconSize, iconHeight))

// How the props of one model are scattered over a block.
struct BlockProps {
  std::int32_t id = 0;   // number of the prop model
  float amountRate = 0;  // density: one prop for each square of 20 / amountRate units, at least 8
  float scaleWidthMin = 0, scaleWidthMax = 0, scaleHeightMin = 0, scaleHeightMax = 0;
  bool widthHeightRatioEqual = false;  // whether props are scaled alike on all axes
};
BOOST_DESCRIBE_STRUCT(BlockProps, (),
                      (id, amountRate, scaleWidthMin, scaleWidthMax, scaleHeightMin, scaleHeightMax,
                       widthHeightRatioEqual))

}  // namespace masterdata

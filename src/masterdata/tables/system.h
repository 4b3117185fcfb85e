#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace masterdata {

// A constant of the game that overrides its built-in default, found by name.
struct Common {
  std::int32_t id = 0;
  std::string constantName;
  std::int32_t parameter = 0;
};
BOOST_DESCRIBE_STRUCT(Common, (), (id, constantName, parameter))

// The cue of a sound that is loaded when first used, found by `soundId`.
struct SoundNonResident {
  std::int32_t id = 0;
  std::string soundId, cueName, cueSheetName;
};
BOOST_DESCRIBE_STRUCT(SoundNonResident, (), (id, soundId, cueName, cueSheetName))

// The cue of a sound that is always in memory.
struct Sound {
  std::string id, cueName, cueSheetName;
};
BOOST_DESCRIBE_STRUCT(Sound, (), (id, cueName, cueSheetName))

// Label of a map-tile block attribute, for debug displays.
struct DebugBlockAttribute {
  std::string id;
  std::int32_t blockAttributeId = 0;
  std::string name;  // client text id
};
BOOST_DESCRIBE_STRUCT(DebugBlockAttribute, (), (id, blockAttributeId, name))

// A colour that text mark-up may name.
struct TextColorDefine {
  std::string id;
  std::string color16;  // RRGGBB
};
BOOST_DESCRIBE_STRUCT(TextColorDefine, (), (id, color16))

// A badge that players can show on their status.
struct Appeal {
  std::int32_t id = 0;
  std::int32_t textId = 0;  // name
  std::int32_t iconId = 0;  // 0: none
  std::int32_t order = 0;   // position among the icons, ascending
  bool isDefault = false;
};
BOOST_DESCRIBE_STRUCT(Appeal, (), (id, textId, iconId, order, isDefault))

// A banner at the head of a screen.
struct EventBanner {
  std::int32_t id = 0;
  std::string placement;   // "achievement" or "stamprally"
  std::int32_t start = 0;  // Unix seconds; 0: no start
  std::int32_t end = 0;    // Unix seconds, inclusive; 0: no end
  std::string bannerName;  // texture; empty: none
};
BOOST_DESCRIBE_STRUCT(EventBanner, (), (id, placement, start, end, bannerName))

// A line of the credits. Lines are shown from id 660000001 up to the first gap. A line shows its first text
// that isn't empty; the column of that text determines the font size.
struct CreditDataJp {
  std::int32_t id = 0;
  std::string text1, text2, text3, text4, text5, text6, text7, text8;
};
BOOST_DESCRIBE_STRUCT(CreditDataJp, (), (id, text1, text2, text3, text4, text5, text6, text7, text8))

}  // namespace masterdata

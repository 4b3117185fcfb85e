#pragma once

#include "engine/text/colour.h"

// The look that all screens and windows share: warm paper over the map, ink for words, green for what brings
// the player on, and orange for what they have earned. Lengths are in units of the canvas, of which the
// screen is 540 wide.
namespace ui::theme {

constexpr engine::Colour Rgb(int hex, float alpha = 1) {
  return {(hex >> 16 & 255) / 255.f, (hex >> 8 & 255) / 255.f, (hex & 255) / 255.f, alpha};
}

// -- Colours. Words need at least 4.5 : 1 to be read in the sun, on each kind of paper.
inline constexpr engine::Colour kPaper = Rgb(0xFFFDF8);        // panels
inline constexpr engine::Colour kGlass = Rgb(0xFFFDF8, .92f);  // paper over the map
inline constexpr engine::Colour kPaperDeep = Rgb(0xF2EEE3);    // fields and rows on a panel
inline constexpr engine::Colour kLine = Rgb(0xDCD6C8);
inline constexpr engine::Colour kInk = Rgb(0x2F3B45);      // words
inline constexpr engine::Colour kInkSoft = Rgb(0x5F6A74);  // words that matter less
inline constexpr engine::Colour kOnColour = Rgb(0xFFFFFF);
inline constexpr engine::Colour kPrimary = Rgb(0x1F7651);
inline constexpr engine::Colour kPrimaryPale = Rgb(0xE3F1E6);  // behind a picture
inline constexpr engine::Colour kAccent = Rgb(0xE8703A);       // in pictures and signs
inline constexpr engine::Colour kAccentInk = Rgb(0xB34615);    // the same for words, and behind white ones
inline constexpr engine::Colour kStone = Rgb(0x2F8FB8);        // walk stones, wherever they are counted
inline constexpr engine::Colour kWater = Rgb(0x3F83AB);        // behind the names of lakes
inline constexpr engine::Colour kDanger = Rgb(0xB93D3A);
inline constexpr engine::Colour kShade = Rgb(0x1D2A33, .5f);  // over what lies behind a window

// -- Sizes
inline constexpr float kTitleSize = 30, kTextSize = 24, kSmallSize = 20;  // of characters
inline constexpr float kLeastSize = 15;     // of characters that have to shrink to fit
inline constexpr float kRadius = 20;        // of panels
inline constexpr float kMargin = 28;        // within a panel
inline constexpr float kGap = 16;           // between its parts
inline constexpr float kButtonHeight = 68;  // a thumb's width
inline constexpr float kPanelWidth = 476;
inline constexpr float kColumnWidth = 500;  // of what lies on a screen, in the middle of wide ones
inline constexpr float kBarHeight = 84;     // at the top of a screen

}  // namespace ui::theme

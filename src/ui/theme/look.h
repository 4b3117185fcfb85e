#pragma once

#include "engine/text/colour.h"

// The look that all screens and windows share: warm paper over the map, ink for text, green for actions and
// progress, and orange for what the player has earned. Lengths are in canvas units; the screen is 540 wide.
namespace ui::theme {

constexpr engine::Colour Rgb(int hex, float alpha = 1) {
  return {(hex >> 16 & 255) / 255.f, (hex >> 8 & 255) / 255.f, (hex & 255) / 255.f, alpha};
}

// -- Colours. Text needs a contrast of at least 4.5 : 1 on each kind of paper, to be readable in the sun.
inline constexpr engine::Colour kPaper = Rgb(0xFFFDF8);        // background of panels
inline constexpr engine::Colour kGlass = Rgb(0xFFFDF8, .92f);  // background of panels over the map
inline constexpr engine::Colour kPaperDeep = Rgb(0xF2EEE3);    // fields and rows on a panel
inline constexpr engine::Colour kLine = Rgb(0xDCD6C8);
inline constexpr engine::Colour kInk = Rgb(0x2F3B45);      // text
inline constexpr engine::Colour kInkSoft = Rgb(0x5F6A74);  // less important text
inline constexpr engine::Colour kOnColour = Rgb(0xFFFFFF);
inline constexpr engine::Colour kPrimary = Rgb(0x1F7651);
inline constexpr engine::Colour kPrimaryPale = Rgb(0xE3F1E6);  // pale green behind a picture
inline constexpr engine::Colour kAccent = Rgb(0xE8703A);       // orange of pictures and signs
inline constexpr engine::Colour kAccentInk = Rgb(0xB34615);  // orange of text, and of areas behind white text
inline constexpr engine::Colour kStone = Rgb(0x2F8FB8);      // walk stones, wherever they are counted
inline constexpr engine::Colour kDanger = Rgb(0xB93D3A);
inline constexpr engine::Colour kShade = Rgb(0x1D2A33, .5f);  // covers the screen behind a window

// -- Sizes
inline constexpr float kTitleSize = 30, kTextSize = 24, kSmallSize = 20;  // font sizes
inline constexpr float kLeastSize = 15;     // font size of texts that have to shrink to fit
inline constexpr float kRadius = 20;        // corner radius of panels
inline constexpr float kMargin = 28;        // margin within a panel
inline constexpr float kGap = 16;           // distance between the parts of a panel
inline constexpr float kButtonHeight = 68;  // about a thumb's width, to be easy to tap
inline constexpr float kPanelWidth = 476;
inline constexpr float kColumnWidth = 500;  // width of a screen's content, which is centred on wide screens
inline constexpr float kBarHeight = 84;     // height of the bar at the top of a screen

}  // namespace ui::theme

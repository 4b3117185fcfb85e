#pragma once

namespace field {

// Colours that several models share, as 0xRRGGBB.
inline constexpr int kPaper = 0xFFFDF8, kRed = 0xE0523C, kGold = 0xF5C542, kAmber = 0xF2B632,
                     kWood = 0xB98A5B, kBark = 0x8A6247, kLeaf = 0x5FA653, kLeafLight = 0x8CC574,
                     kBlue = 0x4C8FC4, kDark = 0x3D3A3E, kPaleStone = 0xD9D3C5, kDarkStone = 0xB4AEA2,
                     kGlass = 0xBFE3EE, kOrange = 0xF08A4B;

}  // namespace field

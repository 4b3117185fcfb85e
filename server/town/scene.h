#pragma once

#include "server/town/canvas.h"
#include "server/town/chance.h"

// Common parts of the painted views of the town.
namespace town {

inline constexpr double kGround = 0.74;  // top of the ground; the height of a picture is 1

// Mixes two colours; `part` is the share of the second one.
Colour Mix(Colour a, Colour b, double part);

struct Light {
  Colour high, low;  // upper and lower colour of the sky
  Colour sun;
  Colour shade;  // colour that darkens all others
  double depth;  // share of `shade` in the result
};
inline constexpr Light kMorning{{134, 190, 222}, {253, 232, 205}, {255, 246, 214}, {250, 214, 170}, 0.10};
inline constexpr Light kNoon{{96, 176, 226}, {214, 238, 247}, {255, 255, 240}, {255, 255, 255}, 0.0};
inline constexpr Light kDusk{{108, 110, 168}, {250, 176, 124}, {255, 222, 150}, {206, 110, 110}, 0.28};
inline constexpr Light kNight{{24, 34, 74}, {62, 76, 128}, {250, 246, 214}, {26, 36, 84}, 0.52};

inline constexpr Colour kLeaves{104, 164, 96}, kGrass{156, 198, 122}, kStone{196, 192, 182},
    kWood{150, 110, 76};
inline constexpr Colour kGinkgo{236, 190, 70}, kBlossom{246, 186, 200}, kWhite{252, 250, 244},
    kRed{206, 74, 52};

// A picture that is being drawn, with its light and its random numbers.
class Scene {
 public:
  Scene(Canvas& canvas, const Light& light, Chance chance)
      : chance(chance),
        width_(double(canvas.width()) / canvas.height()),
        light_(light),
        brush_(canvas, {}, canvas.height()) {}

  double width() const { return width_; }
  Colour Lit(Colour colour) const { return Mix(colour, light_.shade, light_.depth); }
  bool isDark() const { return light_.depth > 0.4; }

  void Bar(double left, double top, double right, double bottom, Colour colour) {
    brush_.Bar(left, top, right, bottom, Lit(colour));
  }
  void Disc(Vec centre, double radius, Colour colour) { brush_.Disc(centre, radius, Lit(colour)); }
  void Fill(const Ring& ring, Colour colour) { brush_.Fill(ring, Lit(colour)); }
  // Draws a disc that isn't affected by the light.
  void Glow(Vec centre, double radius, Colour colour) { brush_.Disc(centre, radius, colour); }
  void Window(double left, double top, double right, double bottom) {
    brush_.Bar(left, top, right, bottom, isDark() ? Colour{255, 222, 140} : Lit({188, 220, 232}));
  }

  void Sky();
  void Hills(double top, double height, double haze, Colour colour);
  void Tree(double x, double foot, double size, Colour leaves);
  // `reach`: half the width of the mountain at its foot.
  void SnowyPeak(Vec summit, double foot, double reach);

  Chance chance;

 private:
  const double width_;
  Light light_;
  Brush brush_;
};

}  // namespace town

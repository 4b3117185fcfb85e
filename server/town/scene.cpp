#include "server/town/scene.h"

#include <cmath>

namespace town {

Colour Mix(Colour a, Colour b, double part) {
  const auto mix = [=](int from, int to) { return uint8_t(from + (to - from) * part); };
  return {mix(a.red, b.red), mix(a.green, b.green), mix(a.blue, b.blue)};
}

void Scene::Sky() {
  constexpr int kBands = 40;
  for (int i = 0; i < kBands; ++i) {
    const double top = kGround * i / kBands;
    brush_.Bar(0, top, width_, kGround, Mix(light_.high, light_.low, double(i) / kBands));
  }
  const Vec sun{chance.Between(0.25, width_ - 0.25), isDark() ? 0.2 : chance.Between(0.14, 0.4)};
  const Colour around = Mix(light_.high, light_.low, sun.y / kGround);
  brush_.Disc(sun, 0.15, Mix(around, light_.sun, 0.18));
  brush_.Disc(sun, 0.11, Mix(around, light_.sun, 0.32));
  brush_.Disc(sun, 0.075, light_.sun);
  for (int i = 0; i < 26 && isDark(); ++i) {
    Glow({chance.Between(0, width_), chance.Between(0, 0.45)}, chance.Between(0.002, 0.005), light_.sun);
  }
  for (int i = 0; i < 3 && !isDark(); ++i) {
    const Vec cloud{chance.Between(0, width_), chance.Between(0.08, 0.34)};
    const double size = chance.Between(0.5, 1);
    const Colour white = Mix(Mix(light_.high, light_.low, cloud.y / kGround), {255, 255, 255}, 0.72);
    for (const Vec part : {Vec{-0.09, 0.012}, Vec{0, -0.012}, Vec{0.1, 0.01}}) {
      brush_.Oval(cloud + part * size, Vec{0.1, 0.034} * size, white);
    }
  }
}

// Draws a line of soft hills. `haze` is the share of the sky's colour, larger for distant hills.
void Scene::Hills(double top, double height, double haze, Colour colour) {
  const double shift = chance.Between(0, 9);
  Ring ring{{width_, 1}, {0, 1}};
  for (int i = 0; i <= 48; ++i) {
    const double x = width_ * i / 48;
    ring.push_back(
        {x, top - height * (std::sin(x * 3.1 + shift) * 0.6 + std::sin(x * 7.3 + 2 * shift) * 0.4)});
  }
  brush_.Fill(ring, Mix(Lit(colour), light_.low, haze));
}

void Scene::SnowyPeak(Vec summit, double foot, double reach) {
  const auto at = [&](double across, double down) {
    return summit + Vec{across * reach, down * (foot - summit.y)};
  };
  Fill({at(-1, 1), at(-0.12, 0), at(0.12, 0), at(1, 1)}, {112, 136, 172});
  Fill({at(-0.296, 0.2), at(-0.12, 0), at(0.12, 0), at(0.296, 0.2), at(0.18, 0.18), at(0.09, 0.3),
        at(-0.03, 0.18), at(-0.15, 0.28)},
       kWhite);
}

void Scene::Tree(double x, double foot, double size, Colour leaves) {
  Bar(x - 0.018 * size, foot - 0.24 * size, x + 0.018 * size, foot, {124, 92, 66});
  const Colour deep = Mix(leaves, {30, 60, 60}, 0.25), bright = Mix(leaves, {255, 255, 220}, 0.2);
  Disc({x - 0.09 * size, foot - 0.28 * size}, 0.1 * size, deep);
  Disc({x + 0.09 * size, foot - 0.29 * size}, 0.1 * size, deep);
  Disc({x, foot - 0.37 * size}, 0.135 * size, leaves);
  Disc({x - 0.035 * size, foot - 0.41 * size}, 0.075 * size, bright);
}

}  // namespace town

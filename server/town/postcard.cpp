#include "server/town/postcard.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "server/town/scene.h"

namespace town {

namespace {

constexpr int kWide = 624, kHigh = 320;
constexpr double kWidth = double(kWide) / kHigh;  // relative to the height

void Park(Scene& s) {
  s.Bar(0, kGround, kWidth, 1, kGrass);
  s.Fill({{0.75, 1}, {0.96, kGround}, {1.04, kGround}, {1.35, 1}}, {232, 218, 188});
  const Colour leaves = s.chance.Next() < 0.4 ? kBlossom : kLeaves;
  s.Tree(0.3, 0.84, 1.35, leaves);
  s.Tree(1.66, 0.82, 1.15, leaves);
  s.Tree(0.62, 0.77, 0.7, kLeaves);
  for (const double leg : {1.27, 1.5}) s.Bar(leg, 0.82, leg + 0.015, 0.9, {90, 90, 90});  // a bench
  s.Bar(1.24, 0.80, 1.55, 0.83, kWood);
  s.Bar(1.24, 0.73, 1.55, 0.77, kWood);
  for (int i = 0; i < 40; ++i) {
    const Colour petals[] = {kBlossom, kWhite, {250, 214, 90}};
    const double x = s.chance.Between(0, 0.7);
    s.Disc({x, s.chance.Between(0.88, 0.99)}, 0.009, petals[s.chance.Below(3)]);
  }
}

void Shrine(Scene& s) {
  s.Bar(0, kGround, kWidth, 1, {176, 190, 142});
  s.Fill({{0.6, 1}, {0.88, kGround}, {1.07, kGround}, {1.35, 1}}, kStone);
  for (int i = 0; i < 4; ++i)
    s.Bar(0.82 + i * 0.012, 0.74 - i * 0.018, 1.13 - i * 0.012, 0.76 - i * 0.018, kStone);
  s.Fill({{0.80, 0.56}, {0.98, 0.46}, {1.15, 0.56}}, {92, 96, 108});  // the hall behind the gate
  s.Bar(0.86, 0.56, 1.09, 0.69, kWood);
  s.Window(0.93, 0.59, 1.02, 0.69);
  for (const double x : {0.12, 0.4, 1.55, 1.83}) s.Tree(x, 0.8, s.chance.Between(1.1, 1.5), {74, 128, 88});
  const auto post = [&](double x) {
    s.Fill({{x - 0.028, 0.24}, {x + 0.028, 0.24}, {x + 0.036, 0.9}, {x - 0.036, 0.9}}, kRed);
    s.Bar(x - 0.044, 0.86, x + 0.044, 0.91, {60, 56, 60});
  };
  post(0.68);
  post(1.27);
  s.Bar(0.6, 0.33, 1.35, 0.375, kRed);
  s.Fill({{0.5, 0.15}, {0.98, 0.2}, {1.45, 0.15}, {1.43, 0.24}, {0.98, 0.265}, {0.52, 0.24}}, kRed);
  s.Fill({{0.49, 0.13}, {0.98, 0.18}, {1.46, 0.13}, {1.45, 0.165}, {0.98, 0.21}, {0.5, 0.165}}, {60, 56, 60});
}

void Station(Scene& s) {
  s.Bar(0, kGround, kWidth, 1, {186, 178, 168});
  s.Bar(0, 0.9, kWidth, 0.925, {120, 116, 116});
  for (double x = 0.02; x < kWidth; x += 0.09) s.Bar(x, 0.925, x + 0.05, 0.955, kWood);
  const Colour bodies[] = {{86, 156, 110}, {222, 122, 70}, {84, 136, 186}};
  const Colour body = bodies[s.chance.Below(3)];
  s.Fill({{0.1, 0.5}, {0.16, 0.43}, {1.62, 0.43}, {1.72, 0.52}, {1.76, 0.86}, {0.1, 0.86}}, kWhite);
  s.Fill({{0.1, 0.68}, {1.74, 0.68}, {1.76, 0.86}, {0.1, 0.86}}, body);
  for (int i = 0; i < 5; ++i) s.Window(0.2 + i * 0.27, 0.5, 0.38 + i * 0.27, 0.64);
  s.Window(1.57, 0.5, 1.69, 0.64);
  for (double x = 0.28; x < 1.7; x += 0.42) s.Disc({x, 0.88}, 0.035, {70, 70, 78});
  s.Bar(0, 0.2, 0.86, 0.25, {96, 110, 122});  // the platform's roof and clock
  s.Bar(0.08, 0.25, 0.11, 0.8, {120, 132, 140});
  s.Glow({0.6, 0.33}, 0.062, {70, 78, 88});
  s.Glow({0.6, 0.33}, 0.052, kWhite);
  s.Bar(0.597, 0.29, 0.604, 0.333, {50, 50, 60});
  s.Bar(0.597, 0.327, 0.63, 0.335, {50, 50, 60});
}

void Port(Scene& s) {
  s.Bar(0, 0.66, kWidth, 1, {104, 164, 196});
  for (int i = 0; i < 26; ++i) {
    const double x = s.chance.Between(0, kWidth), y = s.chance.Between(0.68, 0.88);
    s.Bar(x, y, x + 0.07, y + 0.008, {150, 196, 218});
  }
  s.Bar(1.5, 0.64, kWidth, 0.7, kStone);  // the pier and its lighthouse
  s.Fill({{1.66, 0.26}, {1.74, 0.26}, {1.77, 0.65}, {1.63, 0.65}}, kWhite);
  s.Fill({{1.65, 0.38}, {1.75, 0.38}, {1.76, 0.5}, {1.64, 0.5}}, kRed);
  s.Bar(1.635, 0.24, 1.765, 0.265, {70, 74, 84});
  s.Window(1.67, 0.17, 1.73, 0.24);
  s.Fill({{1.65, 0.17}, {1.75, 0.17}, {1.7, 0.11}}, kRed);
  const Colour hulls[] = {{62, 104, 152}, {196, 84, 66}, {70, 132, 108}};
  s.Fill({{0.2, 0.6}, {1.4, 0.6}, {1.28, 0.8}, {0.3, 0.8}}, hulls[s.chance.Below(3)]);
  s.Fill({{0.2, 0.58}, {1.42, 0.58}, {1.4, 0.62}, {0.21, 0.62}}, kWhite);
  s.Bar(0.34, 0.46, 1.14, 0.58, kWhite);
  s.Bar(0.74, 0.36, 1.04, 0.46, kWhite);
  for (double x = 0.4; x < 1.06; x += 0.12) s.Window(x, 0.49, x + 0.07, 0.54);
  s.Window(0.8, 0.385, 1.0, 0.43);
  s.Bar(0.5, 0.3, 0.62, 0.46, {236, 150, 74});
  s.Bar(0.5, 0.3, 0.62, 0.335, {70, 74, 84});
  s.Bar(0, 0.88, kWidth, 1, {186, 180, 172});  // the quay
  for (double x = 0.12; x < kWidth; x += 0.42) s.Bar(x, 0.84, x + 0.05, 0.9, {84, 84, 92});
}

void Shop(Scene& s) {
  s.Bar(0, kGround, kWidth, 1, {206, 200, 190});
  for (const auto& [left, right, top] : {std::tuple(0.0, 0.42, 0.3), std::tuple(1.5, kWidth, 0.36)}) {
    s.Bar(left, top, right, 0.84, {190, 178, 170});
    for (double x = left + 0.06; x + 0.1 < right; x += 0.16) s.Window(x, top + 0.08, x + 0.09, top + 0.2);
  }
  const Colour cloths[] = {{214, 92, 74}, {86, 146, 120}, {226, 160, 62}, {92, 122, 176}};
  const Colour cloth = cloths[s.chance.Below(4)];
  s.Bar(0.4, 0.22, 1.54, 0.86, {238, 224, 200});
  s.Bar(0.37, 0.19, 1.57, 0.24, kWood);
  s.Bar(0.66, 0.27, 1.28, 0.36, cloth);  // the sign
  s.Disc({0.97, 0.315}, 0.028, kWhite);
  s.Window(0.5, 0.52, 1.06, 0.76);
  s.Bar(0.77, 0.52, 0.785, 0.76, kWood);
  s.Bar(0.48, 0.76, 1.08, 0.79, kWood);
  s.Bar(1.18, 0.5, 1.42, 0.86, kWood);
  s.Window(1.22, 0.54, 1.38, 0.72);
  constexpr int kStripes = 12;
  for (int i = 0; i < kStripes; ++i) {
    const double x = 0.44 + i * 1.06 / kStripes, next = x + 1.06 / kStripes;
    const Colour stripe = i % 2 == 0 ? cloth : kWhite;
    s.Bar(x, 0.39, next, 0.48, stripe);
    s.Disc({(x + next) / 2, 0.48}, 0.044, stripe);
  }
  s.Bar(0.43, 0.84, 0.53, 0.92, {170, 106, 78});
  s.Tree(0.48, 0.92, 0.42, kLeaves);
  s.Bar(1.44, 0.85, 1.54, 0.92, {170, 106, 78});
  s.Tree(1.49, 0.92, 0.42, kLeaves);
}

void View(Scene& s) {
  s.SnowyPeak({s.chance.Between(0.7, 1.25), 0.27}, 0.7, 0.62);
  s.Hills(0.66, 0.03, 0.25, {110, 158, 120});
  for (int i = 0; i < 46; ++i) {  // the town below
    const double x = s.chance.Between(0, kWidth), y = s.chance.Between(0.7, 0.82),
                 size = s.chance.Between(0.02, 0.05);
    const Colour walls[] = {{232, 226, 214}, {214, 196, 178}, {196, 206, 212}};
    s.Bar(x, y - size, x + size, 0.9, walls[s.chance.Below(3)]);
    if (s.isDark()) s.Window(x + size * 0.3, y - size * 0.7, x + size * 0.7, y - size * 0.4);
  }
  s.Bar(0, 0.86, kWidth, 1, {166, 186, 130});
  s.Bar(0, 0.80, kWidth, 0.82, kWood);
  for (double x = 0.05; x < kWidth; x += 0.15) s.Bar(x, 0.78, x + 0.022, 0.94, kWood);
}

// Draws a fork in the road.
void Corner(Scene& s) {
  s.Bar(0, kGround, kWidth, 1, {178, 196, 138});
  s.Fill({{0.2, 1}, {0.92, kGround}, {1.0, kGround}, {1.0, 1}}, {222, 206, 176});
  s.Fill({{1.1, 1}, {1.0, kGround}, {1.08, kGround}, {1.8, 1}}, {222, 206, 176});
  s.Tree(1.76, 0.8, 0.9, kLeaves);
}

void Signpost(Scene& s) {
  Corner(s);
  s.Tree(0.34, 0.86, 1.7, s.chance.Next() < 0.5 ? kGinkgo : kLeaves);
  s.Bar(1.035, 0.4, 1.07, 0.92, kWood);
  s.Fill({{0.8, 0.44}, {0.86, 0.39}, {1.16, 0.39}, {1.16, 0.49}, {0.86, 0.49}}, {232, 214, 176});
  s.Fill({{1.32, 0.58}, {1.26, 0.53}, {0.96, 0.53}, {0.96, 0.63}, {1.26, 0.63}}, {232, 214, 176});
  s.Bar(0.9, 0.43, 1.1, 0.45, kWood);
  s.Bar(1.02, 0.57, 1.22, 0.59, kWood);
  s.Disc({0.78, 0.93}, 0.05, kStone);
  s.Disc({0.86, 0.95}, 0.035, Mix(kStone, {90, 90, 90}, 0.2));
}

void Ginkgo(Scene& s) {
  Corner(s);
  s.Tree(0.2, 0.8, 0.8, kLeaves);
  const auto leaves = [&](int count, double left, double right) {
    for (int i = 0; i < count; ++i)
      s.Disc({s.chance.Between(left, right), s.chance.Between(0.84, 0.99)}, 0.011, kGinkgo);
  };
  leaves(160, 0.5, 1.5);
  s.Tree(1, 0.9, 1.75, kGinkgo);
  s.Bar(0.955, 0.72, 1.045, 0.745, kWhite);  // a rope around the old tree
  leaves(60, 0.3, 1.7);
}

void Jizo(Scene& s) {
  Corner(s);
  s.Tree(0.3, 0.84, 1.3, kLeaves);
  const Colour shade = Mix(kStone, {90, 90, 90}, 0.25);
  s.Bar(0.78, 0.87, 1.22, 0.94, shade);
  s.Fill({{0.87, 0.87}, {0.85, 0.68}, {0.91, 0.56}, {1.09, 0.56}, {1.15, 0.68}, {1.13, 0.87}}, kStone);
  s.Disc({1, 0.42}, 0.125, kRed);
  s.Disc({1, 0.465}, 0.115, kStone);
  s.Fill({{0.88, 0.57}, {1.12, 0.57}, {1.09, 0.67}, {1, 0.71}, {0.91, 0.67}}, kRed);
  for (const double eye : {0.935, 1.025}) s.Bar(eye, 0.462, eye + 0.04, 0.47, {90, 86, 84});
  s.Bar(0.985, 0.515, 1.015, 0.523, {90, 86, 84});
  for (const double x : {0.7, 1.3}) {
    for (const Vec at : {Vec{-0.045, 0.74}, {0, 0.7}, {0.045, 0.74}})
      s.Bar(x + at.x - 0.005, at.y, x + at.x + 0.005, 0.84, kLeaves);
    s.Disc({x - 0.045, 0.74}, 0.032, {250, 214, 90});
    s.Disc({x + 0.045, 0.74}, 0.032, kWhite);
    s.Disc({x, 0.7}, 0.036, kBlossom);
    s.Bar(x - 0.035, 0.82, x + 0.035, 0.93, {92, 122, 176});
  }
}

void Well(Scene& s) {
  Corner(s);
  s.Tree(0.3, 0.84, 1.5, kLeaves);
  const Colour shade = Mix(kStone, {90, 90, 90}, 0.25);
  for (const double x : {0.7, 1.27}) s.Bar(x, 0.36, x + 0.04, 0.92, kWood);
  s.Bar(0.996, 0.36, 1.008, 0.56, kWhite);
  s.Fill({{0.94, 0.54}, {1.06, 0.54}, {1.045, 0.65}, {0.955, 0.65}}, kWood);
  s.Bar(0.74, 0.7, 1.27, 0.93, shade);
  for (int row = 0; row < 3; ++row) {
    for (double x = 0.75 + row % 2 * 0.05; x + 0.09 < 1.27; x += 0.1)
      s.Bar(x, 0.725 + row * 0.068, x + 0.09, 0.783 + row * 0.068, kStone);
  }
  s.Bar(0.71, 0.67, 1.3, 0.72, kStone);
  s.Fill({{0.56, 0.38}, {0.74, 0.2}, {1.27, 0.2}, {1.45, 0.38}}, {94, 141, 134});
  s.Bar(0.72, 0.18, 1.29, 0.215, {70, 110, 104});
}

void StoneBridge(Scene& s) {
  Corner(s);
  s.Tree(0.24, 0.8, 1.2, kLeaves);
  const auto arch = [](double height, double top) {  // an arch between the banks
    Ring ring{{1.6, 0.93}, {0.4, 0.93}};
    for (int i = 0; i <= 24; ++i) {
      const double across = i / 12. - 1;
      ring.push_back({1 + across * 0.6, top + height * across * across});
    }
    return ring;
  };
  const Colour shade = Mix(kStone, {90, 90, 90}, 0.25);
  s.Fill(arch(0.22, 0.56), shade);
  s.Fill(arch(0.22, 0.66), kStone);
  for (int i = -2; i <= 2; ++i) {
    const double x = 1 + i * 0.28, foot = 0.66 + 0.22 * (i * 0.28 / 0.6) * (i * 0.28 / 0.6);
    s.Bar(x - 0.025, foot - 0.16, x + 0.025, foot, kStone);
  }
  s.Disc({1, 0.93}, 0.17, {92, 96, 92});
  s.Bar(0.3, 0.93, 1.7, 1, {178, 196, 138});
  for (int i = 0; i < 24; ++i)  // the dry bed of a brook
    s.Disc({s.chance.Between(0.84, 1.16), s.chance.Between(0.92, 0.99)}, 0.02, i % 2 ? kStone : shade);
}

void StreetClock(Scene& s) {
  Corner(s);
  s.Tree(0.3, 0.84, 1.5, kLeaves);
  constexpr Colour kIron{54, 110, 86}, kHands{50, 50, 60};
  s.Bar(0.975, 0.4, 1.025, 0.92, kIron);
  s.Bar(0.92, 0.88, 1.08, 0.94, kIron);
  s.Disc({1, 0.1}, 0.03, {250, 214, 90});
  s.Disc({1, 0.3}, 0.19, kIron);
  s.Glow({1, 0.3}, 0.16, kWhite);
  for (int hour = 0; hour < 12; ++hour)
    s.Disc(Vec{1, 0.3} + Vec{std::sin(hour * 0.5236), std::cos(hour * 0.5236)} * 0.135, 0.008, kHands);
  s.Bar(0.993, 0.185, 1.007, 0.307, kHands);
  s.Bar(0.993, 0.293, 1.08, 0.307, kHands);
}

void NoticeBoard(Scene& s) {
  Corner(s);
  s.Tree(0.24, 0.82, 1.2, kLeaves);
  for (const double x : {0.6, 1.36}) s.Bar(x, 0.28, x + 0.045, 0.93, kWood);
  s.Bar(0.62, 0.34, 1.38, 0.76, {206, 176, 134});
  s.Fill({{0.5, 0.32}, {0.58, 0.22}, {1.42, 0.22}, {1.5, 0.32}}, {86, 146, 120});
  s.Bar(0.68, 0.38, 0.96, 0.72, kWhite);  // the lost cat
  constexpr Colour kCat{232, 150, 84};
  s.Fill({{0.75, 0.52}, {0.755, 0.42}, {0.82, 0.47}}, kCat);
  s.Fill({{0.89, 0.52}, {0.885, 0.42}, {0.82, 0.47}}, kCat);
  s.Disc({0.82, 0.53}, 0.075, kCat);
  for (const double eye : {0.79, 0.85}) s.Disc({eye, 0.52}, 0.01, {50, 50, 60});
  for (const double line : {0.635, 0.67}) s.Bar(0.73, line, 0.91, line + 0.015, {150, 146, 140});
  s.Bar(1.02, 0.39, 1.32, 0.52, {250, 224, 130});
  s.Bar(1.02, 0.56, 1.15, 0.72, kBlossom);
  s.Bar(1.19, 0.55, 1.32, 0.7, {196, 220, 232});
  for (const double line : {0.425, 0.465}) s.Bar(1.06, line, 1.28, line + 0.015, {150, 126, 84});
}

void Postbox(Scene& s) {
  Corner(s);
  s.Tree(0.3, 0.84, 1.5, kLeaves);
  const Colour shade = Mix(kRed, {60, 30, 40}, 0.25);
  s.Bar(0.83, 0.86, 1.17, 0.94, {70, 70, 78});
  s.Disc({1, 0.31}, 0.145, kRed);
  s.Bar(0.85, 0.3, 1.15, 0.88, kRed);
  s.Bar(1.09, 0.34, 1.15, 0.88, shade);
  s.Bar(0.82, 0.29, 1.18, 0.345, shade);
  s.Bar(0.89, 0.4, 1.09, 0.435, {60, 56, 60});
  for (const double line : {0.53, 0.585}) s.Bar(0.92, line, 1.06, line + 0.025, kWhite);
  s.Bar(0.978, 0.585, 1.002, 0.72, kWhite);
}

void Paint(Scene& scene, SpotFixture fixture) {
  switch (fixture) {
    case kParkSpot:
      return Park(scene);
    case kShrineSpot:
      return Shrine(scene);
    case kStationSpot:
      return Station(scene);
    case kShopSpot:
      return Shop(scene);
    case kViewpoint:
      return View(scene);
    case kPortSpot:
      return Port(scene);
    case kSignpost:
      return Signpost(scene);
    case kGinkgoSpot:
      return Ginkgo(scene);
    case kJizo:
      return Jizo(scene);
    case kWell:
      return Well(scene);
    case kStoneBridge:
      return StoneBridge(scene);
    case kStreetClock:
      return StreetClock(scene);
    case kNoticeBoard:
      return NoticeBoard(scene);
    case kPostbox:
      return Postbox(scene);
  }
}

}  // namespace

Canvas Postcard(const SpotFacts& spot) {
  constexpr int kEvening = 17 * 60;
  Chance chance(int64_t(std::hash<std::string>()(spot.id)), 0, 900);
  const Light* lights[] = {&kMorning, &kNoon, &kNoon, &kDusk};
  const Light& light = spot.opens >= kEvening ? kNight : *lights[chance.Below(4)];
  Canvas canvas(kWide, kHigh, kWhite);
  Scene scene(canvas, light, chance);
  scene.Sky();
  scene.Hills(0.6, 0.07, 0.55, {120, 150, 150});
  scene.Hills(0.68, 0.04, 0.3, {124, 168, 128});
  Paint(scene, spot.fixture);
  return canvas;
}

}  // namespace town

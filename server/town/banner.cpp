#include "server/town/banner.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "server/town/scene.h"

namespace town {

namespace {

constexpr int kBannerWide = 1000, kBannerHigh = 192, kPackWide = 300, kPackHigh = 120;
constexpr double kWordsEnd = 3.1;  // right edge of the text; a banner is 1 high
constexpr Colour kPine{74, 128, 88}, kMaple{214, 108, 66}, kGold{246, 196, 84}, kSnow{240, 244, 250};
constexpr Colour kGem{64, 164, 206};

// ---- In the air

void Scatter(Scene& s, int count, double size, std::initializer_list<Colour> colours) {
  for (int i = 0; i < count; ++i) {
    const Colour colour = colours.begin()[s.chance.Below(int(colours.size()))];
    const Vec at{s.chance.Between(0, s.width()), s.chance.Between(0.04, 0.96)};
    s.Glow(at, size * s.chance.Between(0.6, 1.2), colour);
  }
}

void Firework(Scene& s, Vec centre, double size, Colour colour) {
  for (int ring = 1; ring <= 4; ++ring) {
    for (int i = 0; i < 14; ++i) {
      const double angle = i * 6.2832 / 14 + ring * 0.2;
      s.Glow(centre + Vec{std::cos(angle), std::sin(angle)} * (size * ring / 4), 0.006 + 0.002 * ring,
             colour);
    }
  }
}

// ---- On the ground

// Draws trees in a loose row.
void Trees(Scene& s, double from, std::initializer_list<Colour> leaves) {
  for (double x = from + 0.1; x < s.width() - 0.1; x += s.chance.Between(0.26, 0.5)) {
    s.Tree(x, s.chance.Between(0.82, 0.92), s.chance.Between(0.9, 1.45),
           leaves.begin()[s.chance.Below(int(leaves.size()))]);
  }
}

void Houses(Scene& s, double from) {
  constexpr Colour kWalls[] = {{232, 226, 214}, {214, 196, 178}, {196, 206, 212}, {226, 206, 196}};
  for (double x = from; x < s.width() - 0.2; x += s.chance.Between(0.24, 0.36)) {
    const double top = s.chance.Between(0.5, 0.64), right = x + 0.2;
    s.Bar(x, top, right, 0.8, kWalls[s.chance.Below(std::size(kWalls))]);
    s.Fill({{x - 0.02, top}, {x + 0.1, top - 0.09}, {right + 0.02, top}}, {146, 104, 92});
    for (const double left : {x + 0.03, x + 0.12}) s.Window(left, top + 0.05, left + 0.05, top + 0.12);
  }
}

void Lanterns(Scene& s) {
  for (double x = kWordsEnd; x < s.width(); x += 0.22) {
    const double y = 0.42 + 0.05 * std::sin(x * 3);
    s.Bar(x - 0.11, y - 0.075, x + 0.11, y - 0.07, {70, 60, 60});
    s.Glow({x, y}, 0.075, {250, 170, 90, 90});
    s.Glow({x, y}, 0.05, {250, 196, 110});
    s.Bar(x - 0.03, y - 0.06, x + 0.03, y - 0.045, {70, 60, 60});
  }
}

// Draws the gate of a shrine.
void Gate(Scene& s, double x, double size) {
  const auto bar = [&](double left, double top, double right, double bottom, Colour colour) {
    s.Bar(x + left * size, 0.9 - bottom * size, x + right * size, 0.9 - top * size, colour);
  };
  for (const double side : {-0.24, 0.2}) bar(side, 0, side + 0.05, 0.62, kRed);
  bar(-0.32, 0.44, 0.33, 0.49, kRed);
  bar(-0.4, 0.6, 0.41, 0.67, kRed);
  bar(-0.42, 0.67, 0.43, 0.71, {60, 56, 60});
}

void Gem(Scene& s, Vec foot, double size, Colour colour) {
  const auto at = [&](double x, double y) { return foot + Vec{x, y} * size; };
  s.Fill({at(-0.5, -0.6), at(-0.25, -0.9), at(0.25, -0.9), at(0.5, -0.6), at(0, 0)}, colour);
  s.Fill({at(-0.25, -0.9), at(0.25, -0.9), at(0.16, -0.6), at(-0.16, -0.6)}, Mix(colour, kWhite, 0.55));
  s.Fill({at(-0.5, -0.6), at(-0.16, -0.6), at(0, 0)}, Mix(colour, kWhite, 0.25));
}

// Draws a heap of gems in two rows.
void Gems(Scene& s, int count) {
  constexpr double kSize = 0.42;
  const int foot = count > 3 ? (count + 2) / 2 : count, above = count - foot;
  for (const auto& [row, height] : {std::pair(above, 0.66), {foot, 0.95}}) {
    for (int i = 0; i < row; ++i) {
      const Vec at{s.width() / 2 + (i - (row - 1) * 0.5) * kSize * 1.12, height};
      Gem(s, at, kSize, i % 2 == 0 ? kGem : Mix(kGem, {90, 110, 190}, 0.4));
    }
  }
}

void Parcel(Scene& s, double x, double size, Colour paper) {
  const double top = 0.94 - size;
  s.Bar(x, top, x + size * 1.2, 0.94, paper);
  s.Bar(x - 0.02, top - 0.06, x + size * 1.2 + 0.02, top + 0.04, Mix(paper, kWhite, 0.2));
  s.Bar(x + size * 0.5, top - 0.06, x + size * 0.7, 0.94, kGold);
  for (const double side : {0.45, 0.75}) s.Disc({x + size * side, top - 0.09}, 0.06, kGold);
}

void Paints(Scene& s) {
  constexpr Colour kPaints[] = {
      {226, 120, 96}, {246, 196, 84}, {104, 176, 120}, {84, 150, 196}, {176, 130, 196}};
  for (int i = 0; i < int(std::size(kPaints)); ++i) {
    const double x = 1.65 + i * 0.46;
    s.Bar(x - 0.2, 0.94, x + 0.26, 1, kPaints[i]);  // the painted strip
    s.Bar(x - 0.14, 0.56, x + 0.14, 0.92, {214, 216, 220});
    s.Bar(x - 0.14, 0.64, x + 0.14, 0.8, kPaints[i]);
    s.Bar(x - 0.16, 0.53, x + 0.16, 0.58, {180, 184, 190});
    s.Fill({{x - 0.1, 0.56}, {x - 0.04, 0.56}, {x - 0.05, 0.7}, {x - 0.08, 0.7}}, kPaints[i]);
  }
}

void Steps(Scene& s, Colour colour) {
  for (int i = 0; i < 14; ++i) {
    const double x = 0.3 + i * 0.36, y = 0.9 + (i % 2 == 0 ? 0.03 : -0.03);
    s.Disc({x, y}, 0.026, colour);
    s.Disc({x + 0.05, y}, 0.02, colour);
  }
}

void Boards(Scene& s) {
  for (int i = 0; i < 5; ++i) {
    const double x = 1.55 + i * 0.52, top = s.chance.Between(0.36, 0.5);
    s.Bar(x - 0.015, top, x + 0.015, 0.94, kWood);
    s.Bar(x - 0.17, top - 0.06, x + 0.17, top + 0.2, kWhite);
    for (int line = 0; line < 3; ++line) {
      s.Bar(x - 0.13, top + line * 0.06, x + 0.1 - line * 0.04, top + 0.015 + line * 0.06, {150, 160, 170});
    }
  }
}

void Flags(Scene& s) {
  constexpr Colour kCloths[] = {{214, 92, 74}, {246, 196, 84}, {86, 146, 180}, {104, 176, 120}};
  for (int i = 0; i < 6; ++i) {
    const double x = kWordsEnd + i * 0.36, foot = 0.86 - 0.05 * (i % 2);
    s.Bar(x, foot - 0.46, x + 0.022, foot, kWood);
    s.Fill({{x + 0.02, foot - 0.46}, {x + 0.26, foot - 0.37}, {x + 0.02, foot - 0.27}},
           kCloths[i % std::size(kCloths)]);
  }
}

// ---- The banners

struct Look {
  std::string_view name;
  const Light& light;
  Colour ground;
  void (*paint)(Scene&);
};
const Look kLooks[] = {
    {"walk_together", kNoon, kGrass,
     [](Scene& s) {
       Houses(s, kWordsEnd);
       Trees(s, kWordsEnd, {kLeaves, kPine});
       Steps(s, kWhite);
     }},
    {"new_year_walk", kMorning, kSnow,
     [](Scene& s) {
       s.SnowyPeak({4.1, 0.2}, 0.8, 1.3);
       s.Bar(0, 0.8, s.width(), 1, kSnow);
       Trees(s, kWordsEnd, {kPine});
       Gate(s, 3.4, 0.9);
     }},
    {"year_end_walk", kNight, kSnow,
     [](Scene& s) {
       Houses(s, kWordsEnd);
       s.Bar(0, 0.8, s.width(), 1, kSnow);
       Lanterns(s);
       Scatter(s, 90, 0.012, {kWhite});
     }},
    {"blossom_walk", kNoon, kGrass,
     [](Scene& s) {
       Trees(s, kWordsEnd, {kBlossom, {250, 206, 216}});
       Scatter(s, 70, 0.012, {kBlossom, kWhite});
     }},
    {"evening_walk",
     kNight,
     {90, 120, 100},
     [](Scene& s) {
       Firework(s, {3.3, 0.34}, 0.22, {250, 176, 130});
       Firework(s, {4.0, 0.26}, 0.2, {160, 210, 250});
       Firework(s, {4.7, 0.36}, 0.26, {250, 222, 130});
       Houses(s, kWordsEnd);
     }},
    {"leaf_walk",
     kDusk,
     {206, 180, 120},
     [](Scene& s) {
       Trees(s, kWordsEnd, {kGinkgo, kMaple, {190, 76, 56}});
       Scatter(s, 60, 0.014, {kGinkgo, kMaple});
     }},
    {"stamp_rally", kMorning, kGrass,
     [](Scene& s) {
       Steps(s, kWhite);
       Flags(s);
     }},
    {"Banner_000000001", kMorning, kGrass,
     [](Scene& s) {
       Steps(s, kWhite);
       Parcel(s, 2.35, 0.4, {214, 108, 96});
       for (const double x : {1.7, 2.05, 3.15, 3.5}) Gem(s, {x, 0.96}, 0.26, kGem);
     }},
    {"Banner_000000002", kNoon, kGrass,
     [](Scene& s) {
       Trees(s, 0.1, {kLeaves});
       Parcel(s, 1.6, 0.34, {96, 150, 190});
       Parcel(s, 2.35, 0.42, {214, 108, 96});
       Parcel(s, 3.2, 0.3, {120, 170, 120});
     }},
    {"Banner_000000020", kNoon, {222, 214, 200}, Paints},
    {"Banner_000000030", kNoon, kGrass,
     [](Scene& s) {
       Houses(s, 0.3);
       Steps(s, {226, 120, 96});
     }},
    {"Banner_000000041", kMorning, kGrass, Boards},
    {"Banner_GachaAll", kDusk, kGrass,
     [](Scene& s) {
       Houses(s, 0.3);
       Parcel(s, 2.35, 0.44, {120, 96, 150});
       Scatter(s, 40, 0.012, {kGold, kWhite});
     }},
};

// Returns the size of the walk stone pack on a banner; 0 if it shows none.
int RowsOf(std::string_view name) {
  constexpr std::string_view kPacks = "Banner_00000001";
  return name.starts_with(kPacks) ? name.back() - '0' : 0;
}

Canvas Pack(int rows) {
  Canvas canvas(kPackWide, kPackHigh, {255, 255, 255, 0});
  Scene scene(canvas, kNoon, Chance(rows, 0, 910));
  Gems(scene, rows);
  return canvas;
}

// Draws the picture for a seasonal offer: the first sunrise of the year.
Canvas Season() {
  Canvas canvas(kPackHigh, kPackHigh, {255, 255, 255, 0});
  Scene scene(canvas, kNoon, Chance(0, 0, 910));
  scene.Disc({0.5, 0.46}, 0.4, kGold);
  Gate(scene, 0.5, 0.96);
  return canvas;
}

}  // namespace

Canvas Banner(std::string_view name) {
  if (const int rows = RowsOf(name); rows > 0) return Pack(rows);
  if (name.starts_with("SaleBanner_")) return Season();
  const auto* look = std::ranges::find(kLooks, name, &Look::name);
  if (look == std::end(kLooks)) look = kLooks;
  Canvas canvas(kBannerWide, kBannerHigh, kWhite);
  Scene scene(canvas, look->light, Chance(int64_t(name.size()), name.empty() ? 0 : name.back(), 910));
  scene.Sky();
  scene.Hills(0.62, 0.08, 0.5, {120, 150, 150});
  scene.Hills(0.72, 0.05, 0.25, look->ground);
  scene.Bar(0, 0.84, scene.width(), 1, look->ground);
  look->paint(scene);
  return canvas;
}

}  // namespace town

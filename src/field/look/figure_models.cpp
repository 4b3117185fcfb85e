#include "field/look/figure_models.h"

#include "field/look/colours.h"

namespace field {

namespace {

using enum Solid::Shape;
using Solids = std::vector<Solid>;

constexpr int kFace = 0xFFD9BC, kHair = 0x4A3228, kShoe = 0xF7F4EC, kInk = 0x2B2A33, kCheek = 0xF7A18F,
              kWhite = 0xFFFDF8, kStraw = 0xEBCB84, kDenim = 0x4A5D85;

// The colours of the parts of a costume, for each of its four variants.
struct Cloth {
  int main, second, trousers;
};
constexpr Cloth kCloths[] = {{0xE0523C, 0xFFF3E0, 0x4A4F5E},
                             {0x3F7FBF, 0xFDE9B8, 0x3A4356},
                             {0xF2B632, 0x4E9C8F, 0x6B5344},
                             {0x4B9E62, 0xFFE4CC, 0x51483F}};

// Returns a soft solid with the given middle. `upright` and `around` make it rounder as seen from the side
// and from above.
Solid Round(const glm::vec3& middle, const glm::vec3& size, int colour, float upright = 1, float around = 1) {
  return {.shape = Soft,
          .foot = middle - glm::vec3(0, size.y / 2, 0),
          .size = size,
          .colour = colour,
          .upright = upright,
          .around = around};
}

void Add(Solids& to, const Solids& more) { to.insert(to.end(), more.begin(), more.end()); }

FigureModel Person(int jacket, int trousers, int shoe = kShoe) {
  return {
      .head = {Round({0, 1.15f, 0}, {2.5f, 2.3f, 2.35f}, kFace, .9f, .95f),
               Round({0, 1.3f, -.2f}, {2.62f, 2.2f, 2.25f}, kHair, .9f, .95f),
               Round({-.8f, .6f, .8f}, {.4f, .26f, .2f}, kCheek),
               Round({.8f, .6f, .8f}, {.4f, .26f, .2f}, kCheek)},
      .eyes = {Round({-.48f, 0, 0}, {.24f, .42f, .2f}, kInk), Round({.48f, 0, 0}, {.24f, .42f, .2f}, kInk)},
      .body = {Round({0, .95f, 0}, {2.1f, 2.3f, 1.5f}, jacket, .7f, .8f),
               Round({0, -.05f, 0}, {1.8f, .7f, 1.35f}, trousers, .6f, .8f)},
      .arm = {Round({.12f, -.65f, 0}, {.66f, 1.6f, .7f}, jacket, .7f, 1),
              Round({.12f, -1.45f, 0}, {.56f, .56f, .56f}, kFace)},
      .leg = {Round({0, -.85f, 0}, {.85f, 1.9f, .95f}, trousers, .5f, .8f),
              Round({0, -1.82f, .16f}, {.92f, .56f, 1.5f}, shoe, .6f, .7f)}};
}

void AddPack(FigureModel& figure, int colour, int pocket) {
  Add(figure.body, {Round({0, 1.05f, -.95f}, {1.6f, 1.7f, .9f}, colour, .55f, .6f),
                    Round({0, .7f, -1.4f}, {1.1f, .75f, .35f}, pocket, .5f, .5f)});
}

FigureModel Stroller(const Cloth& c) {
  FigureModel f = Person(c.second, c.trousers);
  Add(f.head, {Round({0, 1.86f, -.04f}, {2.74f, 1.5f, 2.6f}, c.main, .85f, 1),
               Round({0, 1.62f, 1.2f}, {1.9f, .2f, 1.4f}, c.main, .8f, .9f),
               Round({0, 2.6f, 0}, {.4f, .25f, .4f}, kAmber)});
  AddPack(f, c.main, kAmber);
  return f;
}

FigureModel Runner(const Cloth& c) {
  FigureModel f = Person(c.main, c.trousers, c.main);
  Add(f.head, {Round({0, 1.72f, 0}, {2.72f, .42f, 2.5f}, c.main, .4f, 1),
               Round({0, 2.05f, -.2f}, {2.56f, 1.3f, 2.3f}, kHair, .9f, 1)});
  Add(f.body,
      {{Box, {0, .5f, .76f}, {.9f, .9f, .06f}, kWhite}, {Box, {0, .5f, -.8f}, {1.1f, 1, .06f}, kWhite}});
  f.arm = {Round({.12f, -.3f, 0}, {.68f, .8f, .72f}, c.main, .7f, 1),
           Round({.12f, -.8f, 0}, {.5f, 1.5f, .52f}, kFace, .7f, 1)};
  f.leg[0] = Round({0, -.95f, 0}, {.62f, 1.9f, .66f}, kFace, .5f, .9f);
  f.leg.push_back(Round({0, -.4f, 0}, {.92f, 1, 1}, c.trousers, .5f, .8f));
  return f;
}

FigureModel Traveller(const Cloth& c) {
  FigureModel f = Person(0xE9DFC7, kBark, 0x6B4C36);
  Add(f.head, {Round({0, 1.72f, 0}, {4, .26f, 3.8f}, kBark, .6f, 1),
               Round({0, 2.2f, 0}, {2.5f, 1.5f, 2.4f}, kBark, .7f, 1),
               Round({0, 1.92f, 0}, {2.66f, .35f, 2.54f}, c.main, .4f, 1)});
  // A cape and a scarf, with a rolled mat on the pack
  Add(f.body, {Round({0, 1.2f, 0}, {2.4f, 1.7f, 1.8f}, c.main, .3f, .8f),
               Round({0, 1.95f, .05f}, {1.9f, .6f, 1.6f}, c.second, .8f, 1)});
  AddPack(f, 0xB98A5B, kBark);
  f.body.push_back(Round({0, 2, -1.05f}, {2.5f, .62f, .62f}, c.second, 1, .4f));
  return f;
}

FigureModel Gardener(const Cloth& c) {
  FigureModel f = Person(c.main, kDenim, 0x5B8C5A);
  Add(f.head, {Round({0, 1.7f, 0}, {4.3f, .24f, 4.3f}, kStraw, .6f, 1),
               Round({0, 2.1f, 0}, {2.6f, 1.3f, 2.5f}, kStraw, .8f, 1),
               Round({0, 1.88f, 0}, {2.72f, .3f, 2.62f}, c.main, .4f, 1),
               Round({1, 2.1f, .95f}, {.8f, .7f, .6f}, 0xF7B4C8)});
  Add(f.body, {Round({0, .6f, .1f}, {1.7f, 1.7f, 1.5f}, kDenim, .45f, .5f),
               {Box, {-.5f, 1.2f, .55f}, {.25f, .85f, .3f}, kDenim},
               {Box, {.5f, 1.2f, .55f}, {.25f, .85f, .3f}, kDenim},
               {Box, {0, .4f, .86f}, {.8f, .55f, .08f}, c.second}});
  return f;
}

// A white cat with patches on its ears, whiskers and a bell, which beckons luck.
FigureModel Cat(const Cloth& c) {
  constexpr int kPatch = 0xE9A15B, kDarkPatch = 0x5B4A42;
  FigureModel f = Person(kWhite, kWhite, kWhite);
  f.head = {Round({0, 1.15f, 0}, {3.1f, 2.5f, 2.4f}, kWhite, .9f, .95f),
            Round({-.75f, 1.75f, .05f}, {1.5f, 1.5f, 2.3f}, kPatch, .9f, .95f),
            Round({.5f, 1.6f, -.55f}, {2, 1.75f, 1.7f}, kDarkPatch, .9f, .95f),
            Round({0, .55f, 1.08f}, {1, .62f, .5f}, kWhite),
            Round({0, .78f, 1.34f}, {.26f, .18f, .16f}, 0xE8848C)};
  for (const float side : {-1.f, 1.f}) {
    Add(f.head, {{Cone,
                  {side * .95f, 1.85f, .05f},
                  {1.25f, 1.1f, .8f},
                  side < 0 ? kPatch : kDarkPatch,
                  {0, 0, side * -14}},
                 {Cone, {side * .95f, 1.9f, .24f}, {.75f, .75f, .55f}, 0xF3B0AA, {0, 0, side * -14}},
                 {Box, {side * 1.2f, .62f, 1.02f}, {1, .06f, .06f}, kInk, {0, 0, side * 8}},
                 {Box, {side * 1.2f, .4f, 1}, {1, .06f, .06f}, kInk, {0, 0, side * -8}}});
  }
  Add(f.body, {Round({0, 1.92f, .05f}, {1.75f, .42f, 1.5f}, c.main, .6f, 1),
               Round({0, 1.68f, .85f}, {.5f, .5f, .45f}, kAmber),
               Round({.55f, .9f, -.45f}, {1.1f, 1.3f, .9f}, kPatch, .9f, 1),
               {Soft, {0, -.1f, -.7f}, {.42f, 1.7f, .42f}, kWhite, {-50, 0, 0}},
               {Soft, {0, .85f, -1.95f}, {.42f, 1.5f, .42f}, kDarkPatch, {8, 0, 0}}});
  f.arm.back().colour = kWhite;
  return f;
}

FigureModel Festival(const Cloth& c) {
  FigureModel f = Person(c.main, kWhite, kStraw);
  Add(f.head, {Round({0, 1.72f, 0}, {2.74f, .42f, 2.5f}, kWhite, .4f, 1),
               Round({0, 2.05f, -.2f}, {2.56f, 1.3f, 2.3f}, kHair, .9f, 1),
               Round({.35f, 1.85f, 1.25f}, {.7f, .34f, .35f}, kWhite, 1, 1),
               Round({-.35f, 1.85f, 1.25f}, {.7f, .34f, .35f}, kWhite, 1, 1)});
  // A coat with open front, and a fan in the belt
  Add(f.body, {{Box, {0, -.1f, .74f}, {.5f, 2, .1f}, kWhite},
               Round({0, .35f, 0}, {2.2f, .42f, 1.62f}, kInk, .4f, .8f),
               Round({0, 1.15f, -.78f}, {1.2f, 1.2f, .14f}, kWhite, 1, 1),
               Round({0, 1.15f, -.84f}, {.7f, .7f, .14f}, c.main, 1, 1),
               {Post, {.5f, .6f, -.95f}, {1.3f, .12f, 1.3f}, c.second, {-90, 0, 20}}});
  return f;
}

FigureModel UmbrellaGhost(const Cloth& c) {
  FigureModel f = Person(c.main, c.trousers, kBark);
  f.eyes = {Round({0, .95f, .45f}, {1.15f, 1.15f, .4f}, kWhite),
            Round({0, .95f, .62f}, {.5f, .6f, .24f}, kInk)};
  Add(f.head, {{Cone, {0, 1, 0}, {4.4f, 2.9f, 4.4f}, c.main},
               {Post, {0, 3.7f, 0}, {.22f, .7f, .22f}, kBark},
               Round({0, 1, 2}, {.5f, .9f, .24f}, 0xE8637A, .6f, .8f)});
  return f;
}

FigureModel Astronaut(const Cloth& c) {
  FigureModel f = Person(kWhite, kWhite, 0xB4BCC6);
  f.head.erase(f.head.begin() + 1);  // no hair below the helmet
  Add(f.head, {Round({0, 1.25f, -.45f}, {3.1f, 3, 2.5f}, kWhite, .9f, 1),
               Round({0, 2.55f, -.2f}, {.5f, .4f, 1.4f}, c.main, .6f, .7f),
               Round({-1.55f, 1.1f, -.2f}, {.4f, .9f, .9f}, c.main),
               Round({1.55f, 1.1f, -.2f}, {.4f, .9f, .9f}, c.main)});
  Add(f.body, {Round({0, .45f, 0}, {2.2f, .35f, 1.62f}, c.main, .4f, .8f),
               Round({0, 1.2f, .7f}, {.9f, .6f, .3f}, 0xB4BCC6, .4f, .4f),
               Round({0, 1.1f, -1}, {1.9f, 2, .95f}, 0xD5DBE2, .4f, .4f)});
  f.arm.back().colour = c.main;
  return f;
}

}  // namespace

FigureModel Figure(int skinModelId) {
  constexpr FigureModel (*kCostumes[])(const Cloth&) = {Stroller, Runner,   Traveller,     Gardener,
                                                        Cat,      Festival, UmbrellaGhost, Astronaut};
  const unsigned costume = static_cast<unsigned>(skinModelId / 10000 % 100 - 1) % std::size(kCostumes);
  return kCostumes[costume](kCloths[static_cast<unsigned>(skinModelId % 100 - 1) % std::size(kCloths)]);
}

Solids StandingFigure(int skinModelId, bool withLegs) {
  const FigureModel figure = Figure(skinModelId);
  Solids all;
  const auto add = [&all](Solids part, const glm::vec3& joint) {
    for (Solid& solid : part) solid.foot += joint;
    Add(all, part);
  };
  add(figure.head, kBodyJoint + kNeck);
  add(figure.eyes, kBodyJoint + kNeck + kEyes);
  add(figure.body, kBodyJoint);
  add(figure.arm, kBodyJoint + kArmJoint);
  add(Mirrored(figure.arm), kBodyJoint + LeftOf(kArmJoint));
  if (!withLegs) return all;
  add(figure.leg, kLegJoint);
  add(Mirrored(figure.leg), LeftOf(kLegJoint));
  return all;
}

Solids Mirrored(Solids solids) {
  for (Solid& s : solids) {
    s.foot.x = -s.foot.x;
    s.turn *= glm::vec3(1, -1, -1);
  }
  return solids;
}

}  // namespace field

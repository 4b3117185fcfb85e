#include "field/entities/character_figure.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <initializer_list>

#include "engine/render/drawable.h"
#include "engine/scene/maths.h"

namespace App::Field::Maps {

using engine::Object;
using glm::vec3;

namespace {

struct Colours {
  int cap, jacket, trousers, pack;
};
constexpr Colours kSkins[] = {
    {0xE8503A, 0x3F7FBF, 0x4A4F5E, 0xF2B632}, {0x2F9E8F, 0xF0F0EA, 0x3D5A80, 0xE4572E},
    {0xF2B632, 0x5B8C5A, 0x6B5344, 0x2F6690}, {0x6C5B9E, 0xF7A9B8, 0x3E4A61, 0x4DB6AC},
    {0x31578F, 0xF28B50, 0xE9DFC7, 0x7A4E8A}, {0xF6F3E8, 0xC8445A, 0x35424F, 0x58A55C},
};
constexpr int kFace = 0xFFD9BC, kHair = 0x4A3228, kShoe = 0xF7F4EC, kDark = 0x2B2A33, kCheek = 0xF7A18F;

// A round thing: 1 makes it a ball in its box, towards 0 it fills the corners.
struct Solid {
  vec3 centre, size;
  int colour;  // 0xRRGGBB
  float upright = 1, around = 1;
};

void Add(engine::Mesh& mesh, const Solid& solid) {
  constexpr int kRows = 8, kSides = 14;
  const auto power = [](float value, float exponent) {
    return std::copysign(std::pow(std::abs(value), exponent), value);
  };
  const std::uint32_t first = mesh.positions.size();
  const std::uint32_t colour =
      0xff000000u | (solid.colour & 0xff) << 16 | (solid.colour & 0xff00) | solid.colour >> 16;
  for (int row = 0; row <= kRows; ++row) {
    const float up = (static_cast<float>(row) / kRows - .5f) * glm::pi<float>();
    for (int side = 0; side <= kSides; ++side) {
      const float a = static_cast<float>(side) * glm::two_pi<float>() / kSides;
      const auto point = [&](float upright, float around) {
        const float out = power(std::cos(up), upright);
        return vec3(out * power(std::sin(a), around), power(std::sin(up), upright),
                    out * power(std::cos(a), around));
      };
      mesh.positions.push_back(solid.centre + point(solid.upright, solid.around) * solid.size * .5f);
      mesh.normals.push_back(glm::normalize(point(2 - solid.upright, 2 - solid.around) / solid.size));
      mesh.colours.push_back(colour);
      if (row == kRows || side == kSides) continue;
      const std::uint32_t low = first + row * (kSides + 1) + side, high = low + kSides + 1;
      for (const std::uint32_t corner : {low, high + 1, high, low, low + 1, high + 1})
        mesh.indices.push_back(corner);
    }
  }
}

Object& AddPart(Object& parent, const char* name, const vec3& joint, std::initializer_list<Solid> solids) {
  static const auto material = [] {
    auto lit = std::make_shared<engine::Material>();
    lit->shader = "Lit";
    return lit;
  }();
  auto mesh = std::make_shared<engine::Mesh>();
  for (const Solid& solid : solids) Add(*mesh, solid);
  mesh->RecomputeBounds();
  Object& part = Object::Create(name, &parent);
  part.SetLocalPosition(joint);
  part.Add<engine::MeshView>(std::move(mesh), material);
  return part;
}

// Soft, so that the figure stands on the ground.
void AddShadow(Object& object) {
  constexpr int kSides = 20;
  constexpr float kRadius = 1.9f, kClearance = .08f;
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->positions = {{0, kClearance, 0}};
  mesh->colours = {0x70302820};
  for (std::uint32_t side = 0; side < kSides; ++side) {
    const float a = static_cast<float>(side) * glm::two_pi<float>() / kSides;
    mesh->positions.emplace_back(std::sin(a) * kRadius, kClearance, std::cos(a) * kRadius);
    mesh->colours.push_back(0x00302820);
    for (const std::uint32_t corner : {0u, side + 1, (side + 1) % kSides + 1})
      mesh->indices.push_back(corner);
  }
  mesh->RecomputeBounds();
  auto material = std::make_shared<engine::Material>();
  material->queue = 2601;  // over the player's circle
  object.Add<engine::MeshView>(std::move(mesh), std::move(material));
}

void Turn(Object& root, const char* part, const vec3& degrees) {
  root.Find(part)->SetLocalRotation(engine::FromEuler(degrees));
}

// Standing at speed 0, at full stride at 1, and everything between.
void PoseWalk(Object& root, float time) {
  const float speed = root.Get<engine::Animator>()->GetFloat("Speed");
  const float step = std::sin(time * glm::two_pi<float>()), breath = std::sin(time * glm::pi<float>());
  Turn(root, "LeftLeg", {42 * step * speed, 0, 0});
  Turn(root, "RightLeg", {-42 * step * speed, 0, 0});
  Turn(root, "Body/LeftArm", {-38 * step * speed, 0, -8 - 2 * breath});
  Turn(root, "Body/RightArm", {38 * step * speed, 0, 8 + 2 * breath});
  Turn(root, "Body", {5 * speed, 5 * step * speed, 0});
  Turn(root, "Body/Head", {-4 * speed + breath * (1 - speed), -5 * step * speed, 0});
  const float bounce = .22f * std::abs(step) * speed + .04f * breath * (1 - speed);
  root.Find("Body")->SetLocalPosition({0, 2.2f + bounce, 0});
}

void PoseWave(Object& root, float time) {
  PoseWalk(root, time);
  const float raised = engine::Lerp(0.f, 1.f, std::min(time, 2 - time) * 4);
  Turn(root, "Body/RightArm", {0, 0, 8 + raised * (142 + 18 * std::sin(time * 14))});
  Turn(root, "Body/Head", {0, 0, -8 * raised});
}

std::shared_ptr<const engine::AnimatorPlan> Plan() {
  static const auto plan = std::make_shared<const engine::AnimatorPlan>(engine::AnimatorPlan{
      .clips = {{.state = "Base Layer.Walk", .length = 2, .loop = true, .pose = PoseWalk, .onEnd = nullptr},
                {.state = "Base Layer.Wave", .length = 2, .loop = false, .pose = PoseWave, .onEnd = nullptr}},
      .changes = {{"", "FieldAppeal_1", "Base Layer.Wave"}, {"Base Layer.Wave", "", "Base Layer.Walk"}},
      .parameters = {{"Speed", 0.f}, {"FieldAppeal_1", false}}});
  return plan;
}

}  // namespace

engine::Animator& BuildCharacterFigure(Object& object, int skinId) {
  const Colours& c = kSkins[static_cast<unsigned>(skinId) % std::size(kSkins)];
  for (const float side : {-1.f, 1.f}) {
    AddPart(object, side < 0 ? "LeftLeg" : "RightLeg", {side * .52f, 2.1f, 0},
            {{{0, -.85f, 0}, {.85f, 1.9f, .95f}, c.trousers, .5f, .8f},
             {{0, -1.82f, .16f}, {.92f, .56f, 1.5f}, kShoe, .6f, .7f}});
  }
  Object& body = AddPart(object, "Body", {0, 2.2f, 0},
                         {{{0, .95f, 0}, {2.1f, 2.3f, 1.5f}, c.jacket, .7f, .8f},
                          {{0, -.05f, 0}, {1.8f, .7f, 1.35f}, c.trousers, .6f, .8f},
                          {{0, 1.05f, -.95f}, {1.6f, 1.7f, .9f}, c.pack, .55f, .6f},
                          {{0, .7f, -1.4f}, {1.1f, .75f, .35f}, c.cap, .5f, .5f}});
  for (const float side : {-1.f, 1.f}) {
    AddPart(body, side < 0 ? "LeftArm" : "RightArm", {side * .98f, 1.7f, 0},
            {{{side * .12f, -.65f, 0}, {.66f, 1.6f, .7f}, c.jacket, .7f, 1},
             {{side * .12f, -1.45f, 0}, {.56f, .56f, .56f}, kFace}});
  }
  AddPart(body, "Head", {0, 2.1f, 0},
          {{{0, 1.15f, 0}, {2.5f, 2.3f, 2.35f}, kFace, .9f, .95f},
           {{0, 1.2f, -.2f}, {2.62f, 2.2f, 2.2f}, kHair, .9f, .95f},
           {{0, 1.86f, -.04f}, {2.74f, 1.5f, 2.6f}, c.cap, .85f, 1},
           {{0, 1.62f, 1.2f}, {1.9f, .2f, 1.4f}, c.cap, .8f, .9f},
           {{0, 2.6f, 0}, {.4f, .25f, .4f}, c.pack},
           {{-.48f, .95f, 1.04f}, {.24f, .42f, .2f}, kDark},
           {{.48f, .95f, 1.04f}, {.24f, .42f, .2f}, kDark},
           {{-.8f, .6f, .8f}, {.4f, .26f, .2f}, kCheek},
           {{.8f, .6f, .8f}, {.4f, .26f, .2f}, kCheek}});
  AddShadow(object);
  return object.Add<engine::Animator>(Plan());
}

}  // namespace App::Field::Maps

/*
 * Builds a demonstration scene in code: a camera, a sun, a round field, twelve figures on circular
 * paths, and a screen with a title and a jump button. The solid shapes come from one routine that
 * spins an outline into a mesh; the figures share those meshes and differ in tint and phase. Once
 * built, the figures move themselves from the engine's clock on each update, and the button
 * reaches them through a shared list.
 */
#include "devtools/showcase/showcase.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "engine/scene/maths.h"

namespace DevTools {

using namespace engine;

namespace {

std::shared_ptr<Material> Colour(glm::vec4 colour) {
  auto material = std::make_shared<Material>();
  material->shader = "Lit";
  material->values.Set(ValueId("_Color"), colour);
  return material;
}

// A ring of points turned around the upright axis: with a few of them, every figure here is made.
std::shared_ptr<Mesh> Turned(const std::vector<glm::vec2>& profile, int sides = 16) {
  auto mesh = std::make_shared<Mesh>();
  for (std::size_t i = 0; i < profile.size(); ++i) {
    // An outline point holds a radius in x and a height in y. The slope spans both neighbours, or
    // just one at either end, so that the shading runs smoothly over the rings.
    const glm::vec2 along = profile[std::min(i + 1, profile.size() - 1)] - profile[i == 0 ? 0 : i - 1];
    for (int s = 0; s <= sides; ++s) {
      const float a = s * glm::two_pi<float>() / sides;
      const glm::vec3 out(std::sin(a), 0, std::cos(a));
      mesh->positions.push_back(out * profile[i].x + glm::vec3(0, profile[i].y, 0));
      // Turning the slope by a quarter gives a normal that points outwards only if the outline
      // runs from the bottom to the top, or inwards for a flat disc: the field's slope (-60, 0)
      // gives a normal straight up.
      mesh->normals.push_back(Normalise(out * along.y + glm::vec3(0, -along.x, 0)));
      if (i == 0 || s == 0) continue;
      // The ring's first and last vertices coincide, so a ring has sides + 1 of them. With 16
      // sides, the first quad has d = 18 and c = 17 on the new ring, b = 1 and a0 = 0 on the one
      // before.
      const std::uint32_t d = mesh->positions.size() - 1, c = d - 1, b = d - sides - 1, a0 = b - 1;
      mesh->indices.insert(mesh->indices.end(), {a0, b, c, b, d, c});
    }
  }
  mesh->RecomputeBounds();
  return mesh;
}

class Walker : public Component {
 public:
  explicit Walker(float phase) : phase_(phase) {}
  // The height depends on jump_ alone, so a call in mid-air starts again from the ground.
  void Jump() { jump_ = 1; }
  void OnUpdate() override {
    const float t = static_cast<float>(Engine::Current().clock().time) * .35f + phase_;
    // The radius lies between 3 and 7 and stays fixed for a figure: phase π/6 gives sin(7π/6) =
    // -0.5, hence 4.
    const float radius = 5 + 2 * std::sin(phase_ * 7);
    // This is the derivative of the circle below by t, so the figure faces the way it walks.
    const glm::vec3 ahead(std::cos(t), 0, -std::sin(t));
    jump_ = std::max(0.f, jump_ - Engine::Current().clock().delta * 1.6f);
    // The height is a parabola: 0 where jump_ is 1 or 0, and 1.5 at the top, where it is 0.5.
    object().SetLocalPosition({std::sin(t) * radius, 4 * jump_ * (1 - jump_) * 1.5f, std::cos(t) * radius});
    object().SetLocalRotation(LookRotation(ahead));
  }

 private:
  float phase_;
  float jump_ = 0;
};

Image& Panel(Object& parent, const char* name, glm::vec2 position, glm::vec2 size, glm::vec4 colour) {
  Object& o = Object::Create(name, &parent);
  Image& image = o.Add<Image>();
  RectOf(o).Place({.5f, 0}, position, size);
  image.SetColour(colour);
  return image;
}

void Label(Object& parent, const char* text, float size, glm::vec4 colour) {
  Object& o = Object::Create("text", &parent);
  Text& label = o.Add<Text>();
  RectOf(o).Fill(16, 8, 16, 8);
  label.SetText(text);
  label.SetFontSize(size);
  label.SetAnchor(TextAnchor::MiddleCenter);
  label.SetColour(colour);
}

}  // namespace

void BuildShowcase() {
  Object& view = Object::Create("camera");
  Camera& camera = view.Add<Camera>();
  camera.isMain = true;
  camera.background = {.73f, .87f, .95f, 1};
  view.SetLocalPosition({0, 9, -17});
  view.SetLocalRotation(FromEuler({26, 0, 0}));
  Object& sun = Object::Create("sun");
  sun.Add<Light>().intensity = .7f;
  sun.SetLocalRotation(FromEuler({50, 40, 0}));
  Ambience::Current().light = glm::vec3(.5f);

  Object::Create("field").Add<MeshView>(Turned({{60, 0}, {0, 0}}, 64), Colour({.62f, .78f, .5f, 1}));
  const auto body = Turned({{.0f, 0}, {.5f, .02f}, {.42f, .7f}, {.2f, 1.25f}, {0, 1.3f}});
  const auto head = Turned({{0, 1.2f}, {.28f, 1.32f}, {.36f, 1.55f}, {.28f, 1.8f}, {0, 1.92f}});
  const auto skin = Colour({.98f, .85f, .72f, 1});
  // The button's handler shares ownership of this list, which therefore outlives this function.
  auto walkers = std::make_shared<std::vector<Ref<Walker>>>();
  for (int i = 0; i < 12; ++i) {
    // The angle serves as the phase, which spreads the figures by 30 degrees, and as the source of
    // the body's tint.
    const float hue = i * glm::two_pi<float>() / 12;
    Object& figure = Object::Create("figure");
    walkers->push_back(figure.Add<Walker>(hue));
    figure.Add<MeshView>(
        body, Colour(.6f + .35f * glm::vec4(std::sin(hue), std::sin(hue + 2.1f), std::sin(hue + 4.2f), 1)));
    figure.Add<MeshView>(head, skin);
  }

  Object& screen = Object::Create("screen");
  screen.Add<Canvas>().SetReferenceSize({540, 960});
  Label(Panel(screen, "title", {0, 860}, {460, 84}, {1, 1, 1, .86f}).object(),
        "歩いて、<color=#E8703A>町</color>をぬりつくそう", 30, {.2f, .22f, .28f, 1});
  Object& jump = Panel(screen, "jump", {0, 80}, {260, 76}, {.95f, .48f, .28f, 1}).object();
  Label(jump, "ジャンプ！", 28, {1, 1, 1, 1});
  jump.Add<Button>().onClick.Add([walkers] {
    for (const auto& walker : *walkers) walker->Jump();
  });
}

}  // namespace DevTools

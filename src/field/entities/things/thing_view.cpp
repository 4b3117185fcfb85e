#include "field/entities/things/thing_view.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <utility>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/now.h"
#include "field/blocks/block_renderer.h"
#include "field/blocks/block_resource_manager.h"
#include "field/look/shadows.h"
#include "field/look/sticker_sheet.h"

namespace field {

namespace {

constexpr float kFine = 72;  // distance from the camera up to which models have all details
constexpr float kAppearTime = .45f, kHopTime = .6f, kHopPeriod = 2.2f;  // seconds
constexpr float kHopHeight = 2.2f, kLivelyHeight = 1.1f;

constexpr char kDistantVertex[] = R"(
in vec4 _Color;
uniform vec4 _Light;
uniform vec4 _EnvColor;
out vec3 tint;
out vec2 at;
out vec4 seen;
void main() {
  tint = _Color.rgb * _Light.rgb * _EnvColor.rgb;
  at = uv;
  Project(position);
  seen = vec4(gl_Position.xyw, _Color.a);
}
)";
// Draws pictures without blending, so that the parts behind nearer pictures cost nothing.
constexpr char kDistantFragment[] = R"(
uniform sampler2D _MainTex;
in vec3 tint;
in vec2 at;
in vec4 seen;
void main() {
  pixel = texture(_MainTex, at);
  if (pixel.a < 0.5 || GivesWay(seen)) discard;
  pixel = vec4(Fogged(pixel.rgb * tint), 1.0);
}
)";

// Returns the material of distant pictures. The lights of the scene don't apply to pictures, so they are
// tinted with the light from above.
const std::shared_ptr<engine::Material>& DistantMaterial() {
  const auto& material = BlockResourceManager::instance()->materials().distantThing;
  static std::uint64_t frame = 0;
  if (std::exchange(frame, engine::Engine::Current().clock().frame) !=
      engine::Engine::Current().clock().frame) {
    const engine::Lighting light = engine::CurrentLighting();
    material->values.Set(engine::ValueId("_MainTex"), StickerSheet::Distant().texture());
    material->values.Set(engine::ValueId("_Light"),
                         glm::vec4(light.ambient + light.sources[0].colour * .85f, 1));
  }
  return material;
}

// Returns the tint of a thing. Its alpha tells the shaders how far the thing has faded, from 0 to -1.
const engine::Values& TintOf(bool pale, float faded) {
  constexpr int kSteps = 16;
  static const auto* tints = [] {
    auto* all = new engine::Values[2][kSteps + 1];
    for (const bool isPale : {false, true})
      for (int step = 0; step <= kSteps; ++step)
        all[isPale][step].Set(
            engine::ValueId("_Color"),
            glm::vec4(isPale ? glm::vec3(.74f, .78f, .84f) : glm::vec3(1), -float(step) / kSteps));
    return all;
  }();
  return tints[pale][std::lround(faded * kSteps)];
}

// Returns the size of a model that appears. It grows beyond its final size, and then shrinks back to it.
float Grown(float part) { return 1 + 2.7f * std::pow(part - 1, 3.f) + 1.7f * std::pow(part - 1, 2.f); }

}  // namespace

void AddDistantShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kDistantVertex;
  shader.fragment = fmt::format("{}{}", kPlayerWindow, kDistantFragment);
  shader.defaults.Set(engine::ValueId("_Color"), glm::vec4(1));
  renderer.AddShader("DistantThing", shader);
}

void ThingView::SetModel(int modelId, const Manners& manners) {
  forms_ = ThingFormsCache::Current().Get(modelId);
  manners_ = manners;
}

// Moves a thing behind the character that stands on it, so that it doesn't cover the character. If the
// character walks on, the thing passes beside it, on the side where it is.
glm::vec3 ThingView::place() const {
  constexpr float kReach = 12;              // distance from the player
  constexpr float kBehind = 9, kClear = 2;  // how far the thing moves, and how much room it leaves beside it
  const glm::vec3 place = object().position();
  const auto& player = BlockResourceManager::instance()->materials().player;
  const engine::Camera* camera = engine::Camera::Main();
  if (!player || camera == nullptr || !manners_.makesRoom) return place;
  const float distance = glm::length(glm::vec2(place.x - player->x, place.z - player->z));
  const glm::vec3 right = camera->object().right(), ahead(-right.z, 0, right.x);
  const auto share = [&](float pace) { return std::clamp(pace * (1 - distance / kReach), 0.f, 1.f); };
  const float beside = radius() * object().localScale().x + kClear;
  return place + share(3) * side_ * beside * right + share(1.5f) * kBehind * ahead;
}

// Changes sides smoothly, and not for a small step to and fro.
void ThingView::ChooseSide(const engine::Object& eye) {
  constexpr float kSmallStep = 1, kPace = 2;
  const auto& player = BlockResourceManager::instance()->materials().player;
  if (!player) return;
  const float aside = glm::dot(object().position() - *player, eye.right());
  const float step = kPace * engine::Engine::Current().clock().delta;
  side_ = std::clamp(side_ + std::copysign(step, std::abs(aside) > kSmallStep ? aside : side_), -1.f, 1.f);
}

// Returns how far a large thing fades because it hides the player's figure, 0 to 1. It fades as a whole:
// otherwise the figure would seem to stand on the rest of its roof.
float ThingView::Faded(const glm::vec3& eye, const glm::vec3& place) const {
  constexpr float kMost = .75f, kSoft = 3;  // the fade, and the distance within which it comes
  constexpr float kFigure = 1;              // from the middle of the figure to its side
  const auto& player = BlockResourceManager::instance()->materials().player;
  if (!player || !manners_.givesWay) return 0;
  const float size = object().localScale().x;
  const glm::vec3 way = *player - place, sight = *player - eye;
  const float distance = std::max(.1f, std::hypot(sight.x, sight.z));
  const float behind = (way.x * sight.x + way.z * sight.z) / distance;
  const float aside = std::abs(way.x * sight.z - way.z * sight.x) / distance;
  // The thing hides the ground behind it up to this distance.
  const float hidden = size * height() * distance / std::max(.1f, -sight.y);
  const float inside = std::min({behind, hidden - behind + kSoft, size * radius() - aside + kFigure});
  return kMost * std::clamp(inside / kSoft, 0.f, 1.f);
}

void ThingView::Appear() { appeared_ = engine::GameTime(); }

void ThingView::Hop() { hopped_ = engine::GameTime(); }

// Applies the current animation to a model's place: it grows, or hops and stretches.
glm::mat4 ThingView::Moved(const glm::mat4& place) const {
  const double now = engine::GameTime();
  float up = 0, size = 1;
  if (appeared_ >= 0 && now - appeared_ < kAppearTime)
    size = std::max(.01f, Grown(static_cast<float>(now - appeared_) / kAppearTime));
  if (hopped_ >= 0 && now - hopped_ < kHopTime) {
    up = kHopHeight * std::sin(static_cast<float>(now - hopped_) / kHopTime * glm::pi<float>());
  } else if (lively_) {
    const float phase = static_cast<float>(std::fmod(now, kHopPeriod)) / kHopTime;
    if (phase < 1) up = kLivelyHeight * std::sin(phase * glm::pi<float>());
  }
  if (up == 0 && size == 1) return place;
  const float stretch = 1 + up * .05f;
  return glm::scale(glm::translate(place, glm::vec3(0, up, 0)),
                    glm::vec3(size / stretch, size * stretch, size / stretch));
}

void ThingView::AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  if (forms_ == nullptr) return;
  const engine::Object& eye = camera.object();
  ChooseSide(eye);
  glm::mat4 place = object().localToWorld();
  place[3] = glm::vec4(this->place(), 1);
  const glm::vec3 way = glm::vec3(place[3]) - eye.position();
  const float size = glm::length(glm::vec3(place[0])), distance = glm::length(way) / size;
  if (!(distance < kReach)) return;
  const engine::Values& tint = TintOf(pale_, Faded(eye.position(), place[3]));
  items.emplace_back(Item(forms_->shadow, ShadowMaterial())).place = place;
  if (distance > kModelReach) {
    engine::DrawItem& picture = items.emplace_back(Item(forms_->distant, DistantMaterial()));
    picture.own = &tint;
    picture.place = Moved({glm::vec4(eye.right() * size, 0), glm::vec4(eye.up() * size, 0),
                           glm::vec4(eye.forward() * size, 0), place[3]});
    return;
  }
  if (manners_.turns) {
    const glm::vec3 right = eye.right() * size;  // horizontal, whatever the camera's pitch
    place = {glm::vec4(right, 0), {0, size, 0, 0}, {-right.z, 0, right.x, 0}, place[3]};
  }
  engine::DrawItem& model = items.emplace_back(Item(distance < kFine ? forms_->fine : forms_->plain,
                                                    BlockResourceManager::instance()->materials().thing));
  model.own = &tint;
  model.place = Moved(place);
}

}  // namespace field

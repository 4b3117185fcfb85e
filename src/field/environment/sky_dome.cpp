#include "field/environment/sky_dome.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/light.h"
#include "engine/scene/maths.h"
#include "field/camera/main_camera.h"
#include "field/environment/environment.h"
#include "field/environment/environment_look.h"
#include "field/world/map.h"
#include "framework/location/gps_manager.h"
#include "tiles/convert.h"

namespace field {
using glm::vec4;

namespace {

constexpr engine::GeoPoint kFuji{35.3605555, 138.7277777};
constexpr glm::vec3 kUsualWay{0, 0, 100'000};  // as far as from Tokyo

// Returns the way to Mount Fuji on the map, in about metres.
glm::vec3 WayToFujiyama() {
  constexpr float kTop = 2000;  // whoever is nearer stands on it, and sees none
  const auto* gps = framework::GPSManager::instance();
  if (gps == nullptr || !gps->location()) return kUsualWay;
  const glm::vec3 way = tiles::Convert::CalculateWorldPosition(*gps->location(), kFuji);
  return glm::length(way) > kTop ? way : 100.f * kUsualWay;
}

}  // namespace

glm::mat4 PlaceOfHills(const engine::Camera& camera) {
  const glm::vec3 eye = camera.object().position();
  const glm::vec3 ahead = camera.object().rotation() * glm::vec3(0, 0, 1);
  const float slope = eye.y / (camera.farPlane + eye.y * ahead.y);
  glm::mat4 place = glm::translate(glm::mat4(1), eye);
  place[0].y = -slope * ahead.x;
  place[2].y = -slope * ahead.z;
  return place;
}

void SkyDome::OnCreate() {
  object().SetLayer(kFigureLayer);
  material_ = std::make_shared<engine::Material>();
  material_->shader = "UI";  // draws with neither depth test nor fog
  material_->queue = 0;
  parts_[Day].pieces = PaintSky(false);
  parts_[Night].pieces = PaintSky(true);
  parts_[Stars].pieces = PaintStars();
  parts_[Clouds].pieces = PaintClouds();
  parts_[Mountain].pieces = PaintMountain();
  parts_[Hills].pieces = PaintHills();
}

void SkyDome::AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  const auto* main = map_.mainCamera.get();
  const auto* environment = map_.environment.get();
  if (main == nullptr || environment == nullptr || &main->cacheCamera() != &camera) return;
  if (main->IsMode(MainCamera::Flight) && !main->IsMode(MainCamera::PlayerCreation)) return;

  const float night = environment->lamps();
  const auto tint = [&](const vec4& byNight) { return engine::Lerp(vec4(1), byNight, night); };
  const vec4 colours[kParts] = {vec4(1),
                                vec4(1, 1, 1, night),
                                vec4(1, 1, 1, night),
                                tint({.38f, .45f, .68f, .55f}),
                                tint({.42f, .48f, .72f, 1}),
                                vec4(engine::Ambience::Current().fogColour / LookOf(false, false).fog, 1)};
  // While a player is being created, there is no position yet, so the mountain is placed in the camera's
  // view.
  const glm::vec3 fuji = main->IsMode(MainCamera::PlayerCreation) ? kUsualWay : WayToFujiyama();
  // Seen from 350 km away, it has sunk below the horizon.
  const float size = std::clamp(1.4f * kUsualWay.z / glm::length(fuji) - .4f, 0.f, 1.3f);
  const glm::vec3 eye = camera.object().position();
  const glm::mat4 place = glm::translate(glm::mat4(1), {eye.x, 0, eye.z});
  const glm::mat4 standing = PlaceOfHills(camera);
  for (int i = 0; i < kParts; ++i) {
    if (colours[i].a == 0 || (i == Day && night == 1)) continue;
    Part& part = parts_[i];
    part.values.Set(engine::ValueId("_Color"), colours[i]);
    for (const auto& mesh : part.pieces) {
      engine::DrawItem& item = items.emplace_back(Item(mesh, material_));
      item.own = &part.values;
      item.order = i;
      item.indexCount = static_cast<std::uint32_t>(mesh->indices.size());
      item.place = i == Mountain || i == Hills ? standing : place;
      if (i >= Clouds) item.place = glm::rotate(item.place, std::atan2(fuji.x, fuji.z), {0, 1, 0});
      if (i == Mountain) item.place = glm::scale(item.place, {size, size, 1});
    }
  }
}

}  // namespace field

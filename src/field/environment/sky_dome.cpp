#include "field/environment/sky_dome.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/maths.h"
#include "field/camera/main_camera.h"
#include "field/environment/environment.h"
#include "field/environment/sky_painting.h"
#include "field/world/map.h"
#include "framework/location/gps_manager.h"
#include "tiles/convert.h"

namespace field {
using glm::vec4;

namespace {

constexpr engine::GeoPoint LocationOfFujiyama{35.3605555, 138.7277777};

// Clockwise from north, as the map shows it.
float DirectionOfFujiyama() {
  const auto* gps = framework::GPSManager::instance();
  if (gps == nullptr || !gps->location()) return 0;
  const glm::vec3 way = tiles::Convert::CalculateWorldPosition(*gps->location(), LocationOfFujiyama);
  return std::atan2(way.x, way.z);
}

}  // namespace

void SkyDome::OnCreate() {
  object().SetLayer(kFigureLayer);
  m_Material = std::make_shared<engine::Material>();
  m_Material->shader = "UI";  // neither depth nor fog
  m_Material->queue = 0;
  m_Parts[Day].mesh = PaintSky(false);
  m_Parts[Night].mesh = PaintSky(true);
  m_Parts[Stars].mesh = PaintStars();
  m_Parts[Mountain].mesh = PaintMountain();
  m_Parts[Clouds].mesh = PaintClouds();
}

void SkyDome::AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  const auto* main = m_Map.mainCamera.get();
  const auto* environment = m_Map.environment.get();
  if (main == nullptr || environment == nullptr || &main->cacheCamera() != &camera) return;
  if (main->IsMode(MainCamera::Flight) && !main->IsMode(MainCamera::PlayerCreation)) return;

  const float night = environment->lamps();
  const auto tint = [&](const vec4& byNight) { return engine::Lerp(vec4(1), byNight, night); };
  const vec4 colours[kParts] = {vec4(1), vec4(1, 1, 1, night), vec4(1, 1, 1, night),
                                tint({.42f, .48f, .72f, 1}), tint({.38f, .45f, .68f, .55f})};
  const glm::vec3 eye = camera.object().position();
  const glm::mat4 place = glm::translate(glm::mat4(1), {eye.x, 0, eye.z});
  for (int i = 0; i < kParts; ++i) {
    if (colours[i].a == 0 || (i == Day && night == 1)) continue;
    Part& part = m_Parts[i];
    part.values.Set(engine::ValueId("_Color"), colours[i]);
    engine::DrawItem& item = items.emplace_back(Item(part.mesh, m_Material));
    item.own = &part.values;
    item.order = i;
    item.indexCount = static_cast<std::uint32_t>(part.mesh->indices.size());
    item.place = i == Mountain ? glm::rotate(place, DirectionOfFujiyama(), {0, 1, 0}) : place;
  }
}

}  // namespace field

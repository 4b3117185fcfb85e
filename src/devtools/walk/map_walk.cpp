#include "devtools/walk/map_walk.h"

#include <spdlog/spdlog.h>

#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "engine/services/services.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_controller.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/world_ground.h"

namespace devtools {

using namespace field;
using engine::Input;
using engine::Key;

namespace {

constexpr int kBeforeAllOthers = -1000;

}  // namespace

std::optional<engine::GeoPoint> MapWalk::PlaceAt(const glm::vec2& screen) const {
  const MapManager* map = map_.tiles.get();
  const auto ground = WorldGround::GetWorldPosition(screen);
  if (map == nullptr || !ground) return std::nullopt;
  return map->LocationAt(*ground);
}

void MapWalk::OnCreateSingleton() {
  auto& location = *engine::Services::Current().location;
  auto guide = std::make_unique<Guide>(location.ExchangeSource(nullptr));
  guide_ = guide.get();
  location.ExchangeSource(std::move(guide));
  cast_ = engine::EventSystem::Current().AddFieldCast(
      kBeforeAllOthers, [this](glm::vec2 screen) -> std::optional<engine::Hit> {
        if (!everyClick && !isPressed_ && !Input::Current().Held(Key::LeftShift)) return std::nullopt;
        if (!PlaceAt(screen)) return std::nullopt;
        return engine::Hit{.object = object()};
      });
}

void MapWalk::OnUpdate() {
  if (Input::Current().arrows() != glm::vec2(0)) guide_->Stop();
}

void MapWalk::OnPointerClick(engine::PointerEvent& event) {
  const auto place = PlaceAt(event.position);
  if (!event.isPrimary() || !place) return;
  spdlog::info("{} to {:.6f},{:.6f}", leaps ? "Leaping" : "Walking", place->latitude, place->longitude);
  guide_->GoTo(*place, leaps ? Guide::kLeap : metresPerSecond);
  // Moves the figure immediately; otherwise, it would walk to the new position.
  auto* figure = PlayerFigure(map_);
  if (leaps && figure != nullptr) figure->Move(*WorldGround::GetWorldPosition(event.position), .1f);
}

}  // namespace devtools

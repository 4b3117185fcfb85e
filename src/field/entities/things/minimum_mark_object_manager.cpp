#include "field/entities/things/minimum_mark_object_manager.h"

#include <glm/geometric.hpp>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"

namespace field {

namespace {

constexpr int kMark = 409000101;
constexpr int kLooksInAFrame = 10;

}  // namespace

void MinimumMarkObjectManager::OnStart() {
  ThingManager::OnStart();
  auto* city = map_.city.get();
  if (city == nullptr) return;
  city->selection().onMarked.Add(*this, [this](const CityBlock& block, bool marked) {
    if (marked) return Activate(block.uniqId(), block.position());
    Release(block.uniqId());
  });
}

void MinimumMarkObjectManager::Activate(const std::string& uniqId, const glm::vec3& position) {
  const bool isNew = Get(uniqId) == nullptr;
  ThingObjectController& mark = CreateIfNotExist(uniqId).block;
  mark.Initialize(uniqId, {.modelId = kMark, .halo = "500100106"}, position);
  mark.onPointerClick = [this](const std::string& id) { OnPointerClick(id); };
  mark.SetState(ThingState::Lively);
  Join(mark);
  if (isNew) mark.view().Appear();
}

std::optional<glm::vec2> MinimumMarkObjectManager::GetGuide(const ToCanvas& toCanvas,
                                                            const glm::vec2& halfScreen) {
  std::optional<glm::vec2> way;
  const std::string guided = std::exchange(guided_, "");
  // Sets `way` if a mark is visible or nearer than those before it. Returns whether it is visible.
  const auto look = [&](const std::string& uniqId) {
    const auto* mark = Get(uniqId);
    if (mark == nullptr || displayMode() == DisplayMode::Off) return false;
    const glm::vec2 at = toCanvas(mark->position());
    const bool isNearest = !way || glm::length(at) < glm::length(*way);
    const bool isSeen = std::abs(at.x) < halfScreen.x && std::abs(at.y) < halfScreen.y;
    if (isNearest || isSeen) {
      guided_ = uniqId;
      way = at;
    }
    return isSeen;
  };
  if (look(guided)) return std::nullopt;
  if (unsearched_.empty()) {
    live().ForEach([this](const std::string& id, ThingObjectController&) { unsearched_.push_back(id); });
    return way;
  }
  for (int i = 0; i < kLooksInAFrame && !unsearched_.empty(); ++i) {
    const std::string next = std::move(unsearched_.front());
    unsearched_.pop_front();
    if (look(next)) return std::nullopt;
  }
  return way;
}

}  // namespace field

#include "field/labels/paint_percent_manager.h"

#include "engine/render/screen.h"
#include "field/camera/main_camera.h"
#include "field/labels/taken_places.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr float kFirstRank = 1000;  // higher than the rank of any other label
constexpr float kHead = 50;         // size of the player's head on the map

}  // namespace

void PaintPercentManager::Get(const std::string& uniqId, const std::string& name,
                              const engine::GeoPoint& location, bool open, OnOpen onOpen, VisualLevel level) {
  if (!levels_.emplace(uniqId, level).second) return;
  PaintPercentRenderer& label = CreateIfNotExist(uniqId).block;
  label.Initialize(name, location, open, std::move(onOpen));
  label.SetNameOnly(nameOnly_);
}

bool PaintPercentManager::Release(const std::string& uniqId) {
  levels_.erase(uniqId);
  return BlockManager::Release(uniqId);
}

void PaintPercentManager::SetPercent(const std::string& uniqId, int percent, bool isBegun) {
  if (auto* label = BlockManager::Get(uniqId)) label->SetPercent(percent, isBegun);
}
void PaintPercentManager::SetOpen(const std::string& uniqId, bool open) {
  if (auto* label = BlockManager::Get(uniqId)) label->SetOpen(open);
}
void PaintPercentManager::SetLocation(const std::string& uniqId, const engine::GeoPoint& location) {
  if (auto* label = BlockManager::Get(uniqId)) label->SetLocation(location);
}
void PaintPercentManager::SetNameOnly(bool nameOnly) {
  nameOnly_ = nameOnly;
  live().ForEach([&](const std::string&, PaintPercentRenderer& label) { label.SetNameOnly(nameOnly); });
}

void PaintPercentManager::OnLateUpdate() {
  const auto* map = map_.tiles.get();
  const auto* camera = map_.mainCamera.get();
  if (map == nullptr || camera == nullptr) return;
  const float unit = object().Get<engine::Canvas>()->scaleFactor();
  const glm::vec2 screen = glm::vec2(engine::Screen::size()) / unit;
  const auto level = map_.levels->visualLevel();
  const auto place = [&](const engine::GeoPoint& location) {
    const glm::vec3 at = camera->cacheCamera().WorldToScreen(map->PlaceOf(location));
    return glm::vec3(glm::vec2(at) / unit, at.z);
  };
  boxes_.clear();
  labels_.clear();
  live().ForEach([&](const std::string& id, PaintPercentRenderer& label) {
    const glm::vec3 at = place(label.location());
    const float rank = id == first_ ? kFirstRank : label.rank();
    LabelBox box{glm::vec2(at), label.size(), rank, label.isShown()};
    StayWithin(box, screen, .5f);
    // Farther aside, the label would seem to name a neighbour. Only the region under the player's head has
    // its name beside the head.
    box.reach = box.size * glm::vec2(.75f, 1) - glm::abs(box.centre - glm::vec2(at));
    if (id == first_) box.reach += kHead;
    label.SetPosition(box.centre);
    if (at.z <= 0 || !IsWhole(box, screen) || levels_.at(id) != level) return label.SetShown(false);
    boxes_.push_back(box);
    labels_.push_back(&label);
  });
  map_.takenPlaces->Arrange(TakenPlaces::NamesOfRegions, boxes_, unit);
  for (std::size_t i = 0; i < boxes_.size(); ++i) {
    labels_[i]->SetPosition(boxes_[i].centre);
    labels_[i]->SetShown(boxes_[i].shown && IsWhole(boxes_[i], screen));
  }
}

}  // namespace field

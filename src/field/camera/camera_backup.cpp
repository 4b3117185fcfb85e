#include "field/camera/camera_backup.h"

namespace field {

void CameraBackup::Save(const Slots& slots, const std::array<const engine::Object*, 3>& nodes) {
  for (std::size_t i = 0; i < slots.size(); ++i) SaveTransformTR(slots[i], *nodes[i]);
}

void CameraBackup::Load(const Slots& slots, const std::array<engine::Object*, 3>& nodes) const {
  for (std::size_t i = 0; i < slots.size(); ++i) LoadTransformTR(slots[i], *nodes[i]);
}

void CameraBackup::SaveTransformTR(const engine::Object& root, const engine::Object& pivot,
                                   const engine::Object& viewpoint) {
  Save(kHandOver, {&root, &pivot, &viewpoint});
}
void CameraBackup::SaveTransformTR2(const engine::Object& root, const engine::Object& pivot,
                                    const engine::Object& viewpoint) {
  Save(kFieldCamera, {&root, &pivot, &viewpoint});
}
void CameraBackup::LoadTransformTR(engine::Object& root, engine::Object& pivot,
                                   engine::Object& viewpoint) const {
  Load(kHandOver, {&root, &pivot, &viewpoint});
}
void CameraBackup::LoadTransformTR2(engine::Object& root, engine::Object& pivot,
                                    engine::Object& viewpoint) const {
  Load(kFieldCamera, {&root, &pivot, &viewpoint});
}

void CameraBackup::SaveTransformTR(std::string_view name, const engine::Object& transform) {
  poses_.insert_or_assign(std::string(name), Pose{transform.position(), transform.rotation()});
}

void CameraBackup::LoadTransformTR(std::string_view name, engine::Object& transform) const {
  const auto slot = poses_.find(name);
  if (slot == poses_.end()) return;
  transform.SetPosition(slot->second.position);
  transform.SetRotation(slot->second.rotation);
}

}  // namespace field

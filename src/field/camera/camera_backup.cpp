#include "field/camera/camera_backup.h"

#include <array>

namespace field {

namespace {

using Slots = std::array<const char*, 3>;
constexpr Slots kHandOver{"root", "pivot", "viewpoint"};
constexpr Slots kFieldCamera{"root2", "pivot2", "viewpoint2"};

void Save(const Slots& slots, const std::array<const engine::Object*, 3>& nodes) {
  CameraBackup* backup = CameraBackup::instance();
  if (backup == nullptr) return;
  for (std::size_t i = 0; i < slots.size(); ++i) backup->SaveTransformTR(slots[i], *nodes[i]);
}

void Load(const Slots& slots, const std::array<engine::Object*, 3>& nodes) {
  const CameraBackup* backup = CameraBackup::instance();
  if (backup == nullptr) return;
  for (std::size_t i = 0; i < slots.size(); ++i) backup->LoadTransformTR(slots[i], *nodes[i]);
}

}  // namespace

void CameraBackup::SaveTransformTR(const engine::Object& root, const engine::Object& pivot,
                                   const engine::Object& viewpoint) {
  Save(kHandOver, {&root, &pivot, &viewpoint});
}
void CameraBackup::SaveTransformTR2(const engine::Object& root, const engine::Object& pivot,
                                    const engine::Object& viewpoint) {
  Save(kFieldCamera, {&root, &pivot, &viewpoint});
}
void CameraBackup::LoadTransformTR(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint) {
  Load(kHandOver, {&root, &pivot, &viewpoint});
}
void CameraBackup::LoadTransformTR2(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint) {
  Load(kFieldCamera, {&root, &pivot, &viewpoint});
}

void CameraBackup::SaveTransformTR(std::string_view name, const engine::Object& transform) {
  m_WorkDictionary.insert_or_assign(std::string(name), Work{transform.position(), transform.rotation()});
}

void CameraBackup::LoadTransformTR(std::string_view name, engine::Object& transform) const {
  const auto slot = m_WorkDictionary.find(name);
  if (slot == m_WorkDictionary.end()) return;
  transform.SetPosition(slot->second.position);
  transform.SetRotation(slot->second.rotation);
}

}  // namespace field

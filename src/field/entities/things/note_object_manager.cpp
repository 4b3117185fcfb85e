#include "field/entities/things/note_object_manager.h"

#include "field/entities/works/city_block_note_manager.h"
#include "network/request/shared_records.h"
#include "ui/text/text_tag.h"

namespace field {

namespace {

constexpr int kNote = 300100202;

}  // namespace

void NoteObjectManager::Activate(const std::string& uniqId, const std::string& name,
                                 const glm::vec3& position, bool withEffect) {
  ThingObjectController& note = CreateIfNotExist(uniqId).block;
  note.Initialize(uniqId, {.modelId = kNote, .name = ui::TextTag::Literal(name)}, position);
  note.onPointerClick = [this](const std::string& id) { OnPointerClick(id); };
  Join(note);
  note.Activate();
  if (withEffect) note.Appear();
}

void NoteObjectManager::FollowRegistry() {
  auto* notes = map_.notes.get();
  if (notes == nullptr) return;
  notes->onActivation.Add(*this, [this](const CityBlockNoteManager::Activation& note) {
    Activate(note.uniqId, note.mapDisplayName, PlaceOf(map_, note.location), note.withEffect);
  });
  notes->onDeactivation.Add(*this, [this](const std::string& uniqId) { Release(uniqId); });
}

void NoteObjectManager::SetDisplayMode(DisplayMode displayMode) {
  realDisplayMode_ = displayMode;
  ThingManager::SetDisplayMode(mode_ == Mode::Remote ? DisplayMode::Off : displayMode);
}

void NoteObjectManager::SetMode(Mode mode) {
  mode_ = mode;
  SetDisplayMode(realDisplayMode_);
}

}  // namespace field

#include "ui/lists/list_slot.h"

namespace ui {

using namespace engine;

Object& ListSlot::ChangeActiveSlot(std::size_t index) {
  instances_.resize(m_SlotPrefabs.size());
  Ref<Object>& next = instances_.at(index);
  if (!next) {
    next = Instantiate("Slot", &object(), [&](Object& slot) {
      RectOf(slot).Fill();
      m_SlotPrefabs[index](slot);
    });
  }
  const std::size_t former = std::exchange(currentActiveIndex_, index);
  if (former != index) {
    instances_[former]->SetActive(false);
    next->SetActive(true);
  }
  return *next;
}

}  // namespace ui

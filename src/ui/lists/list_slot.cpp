#include "ui/lists/list_slot.h"

namespace ui {

using namespace engine;

Object& ListSlot::ChangeActiveSlot(std::size_t index) {
  m_Instances.resize(m_SlotPrefabs.size());
  Ref<Object>& next = m_Instances.at(index);
  if (!next) {
    next = Instantiate("Slot", &object(), [&](Object& slot) {
      RectOf(slot).Fill();
      m_SlotPrefabs[index](slot);
    });
  }
  const std::size_t former = std::exchange(m_CurrentActiveIndex, index);
  if (former != index) {
    m_Instances[former]->SetActive(false);
    next->SetActive(true);
  }
  return *next;
}

}  // namespace ui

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
  if (const auto& former = m_Instances[m_CurrentActiveIndex]) former->SetActive(false);
  m_CurrentActiveIndex = index;
  next->SetActive(true);
  return *next;
}

}  // namespace ui

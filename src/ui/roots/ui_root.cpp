#include "ui/roots/ui_root.h"

namespace ui {

engine::Object* UIRoot::FindRoot(std::string_view name) {
  const UIRoot* self = instance();
  if (self == nullptr) return nullptr;
  const auto found = self->m_Dictionary.find(name);
  return found == self->m_Dictionary.end() ? nullptr : found->second.get();
}

void UIRoot::OnCreateSingleton() {
  for (const auto& root : m_Roots) m_Dictionary.emplace(root->name, root);
}

}  // namespace ui

#include "ui/roots/ui_root.h"

namespace ui {

engine::Object* UIRoot::FindRoot(std::string_view name) {
  const UIRoot* self = instance();
  if (self == nullptr) return nullptr;
  const auto found = self->byName_.find(name);
  return found == self->byName_.end() ? nullptr : found->second.get();
}

void UIRoot::OnCreateSingleton() {
  for (const auto& root : m_Roots) byName_.emplace(root->name, root);
}

}  // namespace ui

#include "ui/roots/ui_root.h"

namespace ui {

engine::Object* UIRoot::FindRoot(std::string_view name) {
  const UIRoot* self = instance();
  if (self == nullptr) return nullptr;
  const auto found = self->dictionary_.find(name);
  return found == self->dictionary_.end() ? nullptr : found->second.get();
}

void UIRoot::OnCreateSingleton() {
  for (const auto& root : m_Roots) dictionary_.emplace(root->name, root);
}

}  // namespace ui

#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"
#include "framework/objects/singleton.h"

namespace ui {

// Finds the layers of the interface by the names of their objects: "Root Background", "Root Main", "Root
// Foreground", "Root System". Screens, windows and overlays are children of these layers.
class UIRoot : public framework::SingletonBehaviour<UIRoot> {
 public:
  std::vector<engine::Ref<engine::Object>> m_Roots;  // the layers, set by the template

  // Returns null if no layer has the name, or if the layers don't exist.
  static engine::Object* FindRoot(std::string_view name);
  const std::vector<engine::Ref<engine::Object>>& roots() const { return m_Roots; }

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override { byName_.clear(); }

 private:
  std::map<std::string, engine::Ref<engine::Object>, std::less<>> byName_;
};

}  // namespace ui

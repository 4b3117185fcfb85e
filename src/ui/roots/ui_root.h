#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"
#include "framework/objects/singleton.h"

namespace ui {

// The register of the interface's layers, by the names of their objects: "Root Background", "Root Main",
// "Root Foreground", "Root System". Screens, windows and overlays are made below them.
class UIRoot : public framework::SingletonBehaviour<UIRoot> {
 public:
  std::vector<engine::Ref<engine::Object>> m_Roots;  // set by the template

  // None where no layer has the name, or there are no layers at all.
  static engine::Object* FindRoot(std::string_view name);
  const std::vector<engine::Ref<engine::Object>>& roots() const { return m_Roots; }

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override { byName_.clear(); }

 private:
  std::map<std::string, engine::Ref<engine::Object>, std::less<>> byName_;
};

}  // namespace ui

#include "ui/roots/sheet.h"

#include "engine/canvas/rect.h"
#include "ui/roots/ui_root.h"

namespace App::UI {

using namespace engine;

namespace {

class SheetOwner : public Component {
 public:
  explicit SheetOwner(Object& sheet) : m_Sheet(sheet) {}
  void OnDestroy() override {
    if (m_Sheet) Destroy(*m_Sheet);
  }

 private:
  Ref<Object> m_Sheet;
};

}  // namespace

Object& AddSheet(Object& screen, std::string name) {
  Object& sheet = Object::Create(std::move(name), UIRoot::FindRoot("Root Main"));
  RectOf(sheet).SetAnchors({0, 0}, {1, 1});
  RectOf(sheet).Fill();
  screen.Add<SheetOwner>(sheet);
  return sheet;
}

}  // namespace App::UI

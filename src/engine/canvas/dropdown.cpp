#include "engine/canvas/dropdown.h"

#include <algorithm>

#include "engine/canvas/canvas.h"

namespace engine {

namespace {

constexpr int kListOrder = 30000;  // over every other canvas

void DrawApart(Object& object, int order) {
  Canvas& canvas = object.GetOrAdd<Canvas>();
  canvas.hasOwnOrder = true;
  canvas.order = order;
}

}  // namespace

void Dropdown::SetOptions(std::vector<std::string> options) {
  options_ = std::move(options);
  value_ = std::clamp(value_, 0, std::max(0, static_cast<int>(options_.size()) - 1));
  ShowCaption();
}

void Dropdown::Set(int value, bool notify) {
  value = std::clamp(value, 0, std::max(0, static_cast<int>(options_.size()) - 1));
  if (std::exchange(value_, value) == value) return;
  ShowCaption();
  if (notify) onValueChanged.Raise(value);
}

void Dropdown::ShowCaption() {
  if (caption) caption->SetText(options_.empty() ? "" : options_[value_]);
}

void Dropdown::Open() {
  const Canvas* canvas = RectOf(object()).canvas();
  if (!isUsable() || isOpen() || !list || !makeItem || canvas == nullptr) return;
  Object& curtain = Object::Create("Dropdown curtain", &canvas->root().object());
  DrawApart(curtain, kListOrder);
  curtain.Add<GraphicCast>().rect().Fill();
  curtain.Add<PointerTrigger>().Add(PointerTrigger::Click, [self = Ref<Dropdown>(*this)](PointerEvent&) {
    if (self) self->Close();
  });
  curtain_ = curtain;

  list->object().SetActive(true);
  DrawApart(list->object(), kListOrder + 1);
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
    Button& item = makeItem((content ? content : list)->object(), options_[i]);
    item.onClick.Add(*this, [this, i] {
      Close();
      Set(i);
    });
    items_.emplace_back(item.object());
  }
}

void Dropdown::Close() {
  if (!isOpen()) return;
  Destroy(*std::exchange(curtain_, {}));
  for (const auto& item : std::exchange(items_, {})) {
    if (item) Destroy(*item);
  }
  if (list) list->object().SetActive(false);
}

void Dropdown::OnCreate() {
  Selectable::OnCreate();
  if (list) list->object().SetActive(false);
  ShowCaption();
}

void Dropdown::OnDisable() {
  Close();
  Selectable::OnDisable();
}

void Dropdown::OnPointerClick(PointerEvent& event) {
  if (event.isPrimary()) Open();
}

}  // namespace engine

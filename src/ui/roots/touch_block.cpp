#include "ui/roots/touch_block.h"

#include "engine/canvas/graphic.h"
#include "engine/canvas/selectable.h"
#include "engine/scene/catalogue.h"
#include "framework/objects/call.h"
#include "ui/roots/ui_root.h"

namespace ui {

void TouchBlock::Show(std::function<void()> onClosed, bool isBlock) {
  const auto source = engine::Catalogue::Current().Load<engine::Template>("Prefabs/UI/TouchBlock");
  if (source == nullptr) return;
  engine::Object& object = engine::Instantiate(*source, UIRoot::FindRoot("Root System"));
  TouchBlock& block = *object.Get<TouchBlock>();
  Hide();
  instance_ = block;
  block.Setup(std::move(onClosed), isBlock);
}

void TouchBlock::Hide() {
  if (instance_) instance_->OnClickClose();
}

void TouchBlock::Setup(std::function<void()> onClosed, bool isBlock) {
  onClosed_ = std::move(onClosed);
  isBlock_ = isBlock;
  m_Button->SetInteractable(!isBlock);
  if (isBlock) {
    lock_ = BackKey::Hold();
  } else {
    BackKey::instance()->Push(&object(), framework::WhileAlive(*this, [this] { OnClickClose(); }));
  }
}

void TouchBlock::OnClickClose() {
  if (std::exchange(decided_, true)) return;
  if (isBlock_) {
    lock_ = nullptr;
  } else {
    BackKey::instance()->Pop(&object());
  }
  engine::Try("TouchBlock closed", [this] { framework::Call(onClosed_); });
  engine::Destroy(object());
}

void TouchBlock::OnDestroy() {
  onClosed_ = nullptr;
  if (instance_ == this) instance_ = nullptr;
}

void AddTouchBlockTemplate() {
  engine::Catalogue::Current().AddTemplate("Prefabs/UI/TouchBlock", [](engine::Object& object) {
    object.Add<engine::GraphicCast>().rect().Fill();
    auto& block = object.Add<TouchBlock>();
    auto& button = object.Add<engine::Button>();
    button.onClick.AddFixed([&block] { block.OnClickClose(); });
    block.m_Button = button;
  });
}

}  // namespace ui

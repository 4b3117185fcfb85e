#include "ui/gestures/forward_drags.h"

#include "ui/gestures/touch_receiver.h"

namespace ui {

using engine::Object;
using engine::PointerEvent;

void ForwardDrags(const Object& rows, engine::ScrollView& view) {
  for (auto* touch : rows.GetAllInChildren<TouchReceiver>(true)) {
    const auto passOn = [&](auto& event, void (engine::ScrollView::*to)(PointerEvent&)) {
      event.Add(view, [&view, to](Object&, PointerEvent& drag) { (view.*to)(drag); });
    };
    passOn(touch->onInitializePotentialDrag, &engine::ScrollView::OnInitializePotentialDrag);
    passOn(touch->onBeginDrag, &engine::ScrollView::OnBeginDrag);
    passOn(touch->onDrag, &engine::ScrollView::OnDrag);
    passOn(touch->onEndDrag, &engine::ScrollView::OnEndDrag);
  }
}

}  // namespace ui

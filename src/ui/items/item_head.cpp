#include "ui/items/item_head.h"

#include "state/game/items/item_work.h"
#include "ui/dialogs/dialog_template.h"

namespace ui {

void ItemHead::Show(const state::RewardWork& thing) const {
  const auto item = thing.itemWork();
  icon->Set(thing);
  ShowMarkedUp(*name, thing.name());
  ShowMarkedUp(*parameter, item ? item->parameter : "");
  parameter->object().SetActive(item && !item->parameter.empty());
  ShowMarkedUp(*description, thing.description());
}

ItemHead AddItemHead(DialogFrame& frame, float pictureSize) {
  ItemHead head;
  head.icon = AddRewardIcon(frame.AddRow("Picture", pictureSize), pictureSize);
  head.name = frame.AddTitle();
  head.parameter = frame.AddText();
  head.parameter->SetColour(theme::kPrimary);
  head.description = frame.AddText();
  return head;
}

engine::Text& AddCountBeside(RewardIcon& icon) {
  engine::Text& count = theme::AddText(icon.object(), "Count", "", theme::kTitleSize, theme::kPrimary,
                                       engine::TextAnchor::MiddleLeft);
  count.rect().Place({1, 0}, {70, 24}, {120, 48});
  return count;
}

}  // namespace ui

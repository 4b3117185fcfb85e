#pragma once

#include "ui/items/skin_scroll_list.h"

namespace ui {

// Chooses a skin in two steps: first the figure, then its colour. Only one of the lists is visible.
class SkinPicker : public engine::Component {
 public:
  using Skins = SkinScrollList::Skins;
  using SkinRef = Skins::value_type;

  // -- Parts of the template
  engine::Wired<SkinScrollList> m_ScrollListBody{"m_ScrollListBody"}, m_ScrollListColor{"m_ScrollListColor"};

  std::function<void()> onSelect;  // called when the choice has changed

  bool m_KeepsColour = true;  // whether another tap on the chosen figure keeps its colour

  // Offers the skins for which `isBody` is true as figures, in their order. Without `selected`, the first one
  // is chosen.
  void Setup(Skins skins, const std::function<bool(const state::SkinWork&)>& isBody,
             SkinRef selected = nullptr);
  void ShowBodies();
  void ShowColours();  // shows the colours of the chosen figure
  void Hide();

  const SkinRef& selected() const { return selected_; }
  void Select(const state::SkinWork& skin);

 private:
  Skins skins_, bodies_;
  SkinRef selected_;
};

// Adds a picker with the size of one list.
SkinPicker& AddSkinPicker(engine::Object& parent);

}  // namespace ui

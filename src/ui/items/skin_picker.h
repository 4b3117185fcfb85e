#pragma once

#include "ui/items/skin_scroll_list.h"

namespace ui {

// Chooses a skin in two steps: first a body, then its colour. One list shows at a time.
class SkinPicker : public engine::Component {
 public:
  using Skins = SkinScrollList::Skins;
  using SkinRef = Skins::value_type;

  // -- Parts of the template
  engine::Wired<SkinScrollList> m_ScrollListBody{"m_ScrollListBody"}, m_ScrollListColor{"m_ScrollListColor"};

  std::function<void()> onSelect;  // there is another choice

  bool m_KeepsColour = true;  // of the chosen body, when that is tapped again

  // Offers as bodies those of which isBody says so, in their order. Without a choice it begins with the
  // first.
  void Setup(Skins skins, const std::function<bool(const state::SkinWork&)>& isBody,
             SkinRef selected = nullptr);
  void ShowBodies();
  void ShowColours();  // of the chosen body
  void Hide();

  const SkinRef& selected() const { return selected_; }
  void Select(const state::SkinWork& skin);

 private:
  Skins skins_, bodies_;
  SkinRef selected_;
};

// The picker is as large as one list.
SkinPicker& AddSkinPicker(engine::Object& parent);

}  // namespace ui

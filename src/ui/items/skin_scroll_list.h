#pragma once

#include "engine/canvas/text.h"
#include "state/game/items/skin_work.h"
#include "ui/lists/paged_list.h"
#include "ui/widgets/game_picture.h"

namespace ui {

// The content of the cells: whole figures with their names, or one figure in its colours.
enum class SkinFace { Body, Colour };

// A list of skins with pages, in which a ring marks the chosen one.
//   screen.m_Bodies = AddSkinScrollList(room, SkinFace::Body);
//   …
//   m_Bodies->onSkinEquipped = [this](const SkinWork& skin) { return skin == *m_Selected; };
//   m_Bodies->onSkinSelected = [this](const SkinWork& skin) { return Select(skin); };
//   m_Bodies->Setup(skins);
class SkinScrollList : public engine::Component {
 public:
  using Skins = std::vector<std::shared_ptr<state::SkinWork>>;

  // -- Parts of the template
  engine::Wired<PagedList> m_List{"m_List"};

  std::function<bool(const state::SkinWork&)> onSkinEquipped;  // whether the skin is the chosen one
  // Called when the player taps a skin. If it returns true, the ring moves to the skin for which
  // onSkinEquipped is true.
  std::function<bool(const state::SkinWork&)> onSkinSelected;

  // Shows the skins on the page with the chosen one. If there is none, the list stays on the current page if
  // it still exists. The list is hidden until the first call.
  void Setup(Skins skins);
  void Teardown() { object().SetActive(false); }

  void OnClickIcon(const state::SkinWork& skin);

 private:
  Skins skins_;
};

// Adds a list with the width of a column.
SkinScrollList& AddSkinScrollList(engine::Object& parent, SkinFace face);
inline constexpr float kSkinListHeight = 246;

// A costume in the list.
class SkinIcon : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<GamePicture> m_RawImageIcon{"m_RawImageIcon"};
  engine::Wired<engine::Object> m_IsNewImage{"m_IsNewImage"}, m_Cursor{"m_Cursor"};
  engine::Ref<engine::Text> m_TextName;  // the name; missing in a list of colours
  SkinFace m_Face = SkinFace::Body;

  void Setup(std::shared_ptr<state::SkinWork> skin);
  const std::shared_ptr<state::SkinWork>& skinWork() const { return skin_; }

 private:
  std::shared_ptr<state::SkinWork> skin_;
};

}  // namespace ui

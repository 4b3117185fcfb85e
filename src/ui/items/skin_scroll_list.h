#pragma once

#include "engine/canvas/text.h"
#include "state/game/items/skin_work.h"
#include "ui/lists/paged_list.h"
#include "ui/widgets/game_picture.h"

namespace ui {

// What the cells of a list of skins show: whole figures with their names, or one figure in its colours.
enum class SkinFace { Body, Colour };

// Skins to choose from, page by page. A ring marks the chosen one.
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

  std::function<bool(const state::SkinWork&)> onSkinEquipped;  // is it the chosen one?
  // The player tapped it. When it is taken, the ring moves to whatever onSkinEquipped then says.
  std::function<bool(const state::SkinWork&)> onSkinSelected;

  // Shows them, and stays on the page where it is, if there is still such a one. Hidden before.
  void Setup(Skins skins);
  void Teardown() { object().SetActive(false); }

  void OnClickIcon(const state::SkinWork& skin);

 private:
  Skins skins_;
};

// The list is as wide as a column.
SkinScrollList& AddSkinScrollList(engine::Object& parent, SkinFace face);
inline constexpr float kSkinListHeight = 246;

// A costume in the list.
class SkinIcon : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<GamePicture> m_RawImageIcon{"m_RawImageIcon"};
  engine::Wired<engine::Object> m_IsNewImage{"m_IsNewImage"}, m_Cursor{"m_Cursor"};
  engine::Ref<engine::Text> m_TextName;  // of a body
  SkinFace m_Face = SkinFace::Body;

  void Setup(std::shared_ptr<state::SkinWork> skin);
  const std::shared_ptr<state::SkinWork>& skinWork() const { return skin_; }

 private:
  std::shared_ptr<state::SkinWork> skin_;
};

}  // namespace ui

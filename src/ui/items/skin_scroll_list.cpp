#include "ui/items/skin_scroll_list.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using namespace engine;
using framework::CallOr;
using state::SkinWork;

void SkinScrollList::Setup(Skins skins) {
  object().SetActive(true);
  skins_ = std::move(skins);
  m_List->Show<SkinIcon>(static_cast<int>(skins_.size()), [this](SkinIcon& icon, int index) {
    icon.Setup(skins_[index]);
    icon.m_Cursor->SetActive(CallOr(onSkinEquipped, false, *skins_[index]));
  });
  const auto chosen =
      std::ranges::find_if(skins_, [this](const auto& skin) { return CallOr(onSkinEquipped, false, *skin); });
  if (chosen != skins_.end()) m_List->GoTo(static_cast<int>(chosen - skins_.begin()));
}

void SkinScrollList::OnClickIcon(const SkinWork& skin) {
  if (!CallOr(onSkinSelected, false, skin)) return;
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  for (const auto* icon : object().GetAllInChildren<SkinIcon>(true)) {
    if (icon->skinWork()) icon->m_Cursor->SetActive(CallOr(onSkinEquipped, false, *icon->skinWork()));
  }
}

void SkinIcon::Setup(std::shared_ptr<SkinWork> skin) {
  skin_ = std::move(skin);
  m_IsNewImage->SetActive(skin_->isNew);
  if (m_TextName) m_TextName->SetText(skin_->name);
  if (m_Face == SkinFace::Body) {
    m_RawImageIcon->Show(GamePicture::Kind::Skin, skin_->skinTextureName);
  } else {
    m_RawImageIcon->Show(GamePicture::Kind::SkinColour, skin_->skinColorTextureName);
  }
}

namespace {

constexpr float kFoot = 76;  // height of the page number below the list
constexpr glm::vec2 kCell(theme::kColumnWidth / 4, kSkinListHeight - kFoot);

void BuildSkinIcon(Object& cell, SkinFace face, const Ref<SkinScrollList>& list) {
  constexpr float kEdge = 4, kLine = 5, kName = 40;
  const float foot = face == SkinFace::Body ? kName : 0;
  SkinIcon& icon = cell.Add<SkinIcon>();
  icon.m_Face = face;
  cell.Add<GraphicCast>();
  cell.Add<TouchReceiver>().onClick.AddFixed([list, &icon](Object&) { list->OnClickIcon(*icon.skinWork()); });
  theme::AddArea(cell, "Area", {}, theme::kPrimaryPale, theme::kRadius)
      .rect()
      .Fill(kEdge, kEdge, kEdge, kEdge);
  GamePicture& picture = AddGamePicture(cell, kCell.x - 4 * kEdge);
  picture.rect().SetAnchoredPosition(glm::vec2(0, foot / 2));
  icon.m_RawImageIcon = picture;
  if (face == SkinFace::Body) {
    Text& name = theme::AddText(cell, "Name", "", theme::kSmallSize);
    name.rect().Place({.5f, 0}, {0, kEdge + kLine + kName / 2}, {kCell.x - 4 * kEdge, kName});
    icon.m_TextName = name;
  }
  Image& cursor =
      theme::AddShape(cell, "Cursor", {}, theme::RoundedLine(theme::kRadius, kLine), theme::kAccent);
  cursor.rect().Fill(kEdge, kEdge, kEdge, kEdge);
  cursor.SetTakesHits(false);
  icon.m_Cursor = cursor.object();
  Image& isNew = theme::AddArea(cell, "New", glm::vec2(20), theme::kAccent, 10);
  isNew.rect().Place({1, 1}, glm::vec2(-kEdge - 14), glm::vec2(20));
  icon.m_IsNewImage = isNew.object();
}

}  // namespace

SkinScrollList& AddSkinScrollList(Object& parent, SkinFace face) {
  Object& object = Object::Create("SkinScrollList", &parent);
  RectOf(object).SetSizeDelta({theme::kColumnWidth, kSkinListHeight});
  auto& list = object.Add<SkinScrollList>();
  list.m_List = AddPagedList(
      object, {.size = {theme::kColumnWidth, kCell.y}, .cell = kCell},
      [face, list = Ref<SkinScrollList>(list)](Object& cell) { BuildSkinIcon(cell, face, list); });
  object.SetActive(false);
  return list;
}

}  // namespace ui

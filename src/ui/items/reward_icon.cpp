#include "ui/items/reward_icon.h"

#include <fmt/format.h>

#include <algorithm>

#include "masterdata/tables/items.h"
#include "state/game/items/item_work.h"
#include "ui/dialogs/client_text.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using masterdata::IconType;
using state::QuestIconKind;
using theme::Rgb;

namespace {

constexpr float kLargest = 128;  // of small pictures

Colour GroundOf(IconType type) {
  switch (type) {
    case IconType::Field:
      return Rgb(0xDDF0E2);
    case IconType::Accessory:
      return Rgb(0xFBE3EA);
    case IconType::Purchase:
      return Rgb(0xE6E2F5);
    default:
      return Rgb(0xF4EBD6);
  }
}

struct Sign {
  theme::Icon icon;
  Colour colour, ground;
};
Sign SignOf(QuestIconKind kind) {
  using theme::Icon;
  switch (kind) {
    case QuestIconKind::WalkStone:
      return {Icon::Stone, theme::kStone, Rgb(0xDDF1F8)};
    case QuestIconKind::Qmp:
      return {Icon::Walk, theme::kPrimary, Rgb(0xDDF0E2)};
    case QuestIconKind::Note:
      return {Icon::Note, theme::kAccent, Rgb(0xFDE8D8)};
    case QuestIconKind::TreasureBoxKey:
      return {Icon::Lock, Rgb(0xB98018), Rgb(0xFBEFCB)};
    default:
      return {Icon::Star, theme::kAccent, Rgb(0xFDE8D8)};
  }
}

}  // namespace

void RewardIcon::Set(const state::RewardWork& reward) {
  const auto item = reward.itemWork();
  const bool isItem = reward.type() == QuestIconKind::Item, isBadge = reward.type() == QuestIconKind::Appeal;
  const Sign sign = SignOf(reward.type());
  m_ImageIcon->SetEnabled(!isItem && !isBadge);
  m_ImageIcon->SetSprite(theme::Picture(sign.icon));
  m_ImageIcon->SetColour(sign.colour);
  m_ImageBackground->SetColour(isItem ? GroundOf(item ? item->iconType : IconType::None) : sign.ground);
  m_IsNewImage->SetActive(reward.isNew());
  if (isBadge)
    return m_RawImageIcon->Show(GamePicture::Kind::Appeal, fmt::format("Appeal_{}", reward.kind()));
  const auto kind = m_IsLarge ? GamePicture::Kind::ItemImage : GamePicture::Kind::ItemIcon;
  const std::string name = m_IsLarge && item ? item->detailedTextureName : item ? item->textureName : "";
  m_RawImageIcon->Show(kind, name);
}

namespace {

// On the corner, however small the picture.
Object& AddNewMark(Object& icon, float size) {
  const float height = std::clamp(size * .24f, 22.f, 36.f), width = height * 2.3f;
  Image& mark = theme::AddArea(icon, "New", {width, height}, theme::kAccentInk, height / 2);
  mark.rect().Place({0, 1}, {0, 0}, {width, height});
  mark.SetTakesHits(false);
  theme::AddText(mark.object(), "Text", ClientText("SYSTEM_NEW"),
                 std::max(theme::kSmallSize * height / 36, theme::kLeastSize), theme::kOnColour)
      .rect()
      .Fill();
  mark.object().SetActive(false);
  return mark.object();
}

}  // namespace

RewardIcon& AddRewardIcon(Object& parent, float size) {
  Object& object = Object::Create("RewardIcon", &parent);
  RectOf(object).SetSizeDelta(glm::vec2(size));
  RewardIcon& icon = object.Add<RewardIcon>();
  icon.m_IsLarge = size > kLargest;
  Image& ground =
      theme::AddArea(object, "Background", {}, theme::kPaperDeep, std::min(size / 4, theme::kRadius));
  ground.rect().Fill();
  ground.SetTakesHits(false);
  icon.m_ImageBackground = ground;
  Image& sign = theme::AddIcon(object, theme::Icon::Star, theme::kPrimary, size * .62f);
  sign.SetTakesHits(false);
  icon.m_ImageIcon = sign;
  icon.m_RawImageIcon = AddGamePicture(object, size * .84f);
  icon.m_IsNewImage = AddNewMark(object, size);
  return icon;
}

}  // namespace ui

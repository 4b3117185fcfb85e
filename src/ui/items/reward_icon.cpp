#include "ui/items/reward_icon.h"

#include "ui/theme/parts.h"

namespace App::UI {

using namespace engine;
using Data::IconType;
using Theme::Rgb;
using Work::QuestIconKind;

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
  Theme::Icon icon;
  Colour colour, ground;
};
Sign SignOf(QuestIconKind kind) {
  using Theme::Icon;
  switch (kind) {
    case QuestIconKind::WalkStone:
      return {Icon::Stone, Theme::kStone, Rgb(0xDDF1F8)};
    case QuestIconKind::Qmp:
      return {Icon::Walk, Theme::kPrimary, Rgb(0xDDF0E2)};
    case QuestIconKind::Note:
      return {Icon::Pen, Theme::kAccent, Rgb(0xFDE8D8)};
    case QuestIconKind::TreasureBoxKey:
      return {Icon::Lock, Rgb(0xB98018), Rgb(0xFBEFCB)};
    default:
      return {Icon::Star, Theme::kAccent, Rgb(0xFDE8D8)};
  }
}

}  // namespace

void RewardIcon::Set(const Work::RewardWork& reward) {
  const auto item = reward.itemWork();
  const bool isItem = reward.type() == QuestIconKind::Item;
  const Sign sign = SignOf(reward.type());
  m_ImageIcon->SetEnabled(!isItem);
  m_ImageIcon->SetSprite(Theme::Picture(sign.icon));
  m_ImageIcon->SetColour(sign.colour);
  m_ImageBackground->SetColour(isItem ? GroundOf(item ? item->iconType : IconType::None) : sign.ground);
  const auto kind = m_IsLarge ? GamePicture::Kind::ItemImage : GamePicture::Kind::ItemIcon;
  const std::string name = m_IsLarge && item ? item->detailedTextureName : item ? item->textureName : "";
  m_RawImageIcon->Show(kind, name);
}

RewardIcon& AddRewardIcon(Object& parent, float size) {
  Object& object = Object::Create("RewardIcon", &parent);
  RectOf(object).SetSizeDelta(glm::vec2(size));
  RewardIcon& icon = object.Add<RewardIcon>();
  icon.m_IsLarge = size > kLargest;
  Image& ground =
      Theme::AddArea(object, "Background", {}, Theme::kPaperDeep, std::min(size / 4, Theme::kRadius));
  ground.rect().Fill();
  ground.SetTakesHits(false);
  icon.m_ImageBackground = ground;
  Image& sign = Theme::AddIcon(object, Theme::Icon::Star, Theme::kPrimary, size * .62f);
  sign.SetTakesHits(false);
  icon.m_ImageIcon = sign;
  icon.m_RawImageIcon = AddGamePicture(object, size * .84f);
  return icon;
}

}  // namespace App::UI

#include "ui/items/reward_icon.h"

#include <fmt/format.h>

#include <algorithm>

#include "masterdata/tables/items.h"
#include "state/game/items/item_work.h"
#include "ui/dialogs/client_text.h"
#include "ui/items/item_sparkles.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using masterdata::IconType;
using state::QuestIconKind;
using theme::Rgb;

namespace {

constexpr float kLargest = 128;  // icons above this size have sparkles and a more detailed picture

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

void ShowSlots(Object& strip, int count) {
  DestroyChildren(strip);
  const float size = RectOf(strip).size().y;
  for (int i = 0; i < count; ++i) {
    const glm::vec2 at((static_cast<float>(i) - static_cast<float>(count - 1) / 2) * size * 1.15f, 0);
    Image& slot = theme::AddArea(strip, "Slot", glm::vec2(size), theme::kStone, size / 2);
    slot.rect().SetAnchoredPosition(at);
    slot.SetTakesHits(false);
    theme::AddArea(slot.object(), "Hole", glm::vec2(size * .6f), theme::kPaper, size * .3f)
        .SetTakesHits(false);
  }
}

}  // namespace

void RewardIcon::Set(const state::RewardWork& reward, bool isActive) {
  const auto lit = [light = isActive ? 1 : .5f](const Colour& c) {
    return Colour(c.r * light, c.g * light, c.b * light, c.a);
  };
  const auto item = reward.itemWork();
  const bool isItem = reward.type() == QuestIconKind::Item, isBadge = reward.type() == QuestIconKind::Appeal;
  const Sign sign = SignOf(reward.type());
  m_ImageIcon->SetEnabled(!isItem && !isBadge);
  m_ImageIcon->SetSprite(theme::Picture(sign.icon));
  m_ImageIcon->SetColour(lit(sign.colour));
  m_ImageBackground->SetColour(lit(isItem ? GroundOf(item ? item->iconType : IconType::None) : sign.ground));
  m_RawImageIcon->SetColour(lit(Colour(1)));
  m_IsNewImage->SetActive(reward.isNew());
  ShowSlots(*m_Slots, item ? item->orbSlot : 0);
  if (m_Sparkles) m_Sparkles->SetActive(isItem);
  if (isBadge)
    return m_RawImageIcon->Show(GamePicture::Kind::Appeal, fmt::format("Appeal_{}", reward.kind()));
  const auto kind = m_Sparkles ? GamePicture::Kind::ItemImage : GamePicture::Kind::ItemIcon;
  const std::string name = m_Sparkles && item ? item->detailedTextureName : item ? item->textureName : "";
  m_RawImageIcon->Show(kind, name);
}

namespace {

// Adds the mark "New" to the corner, with a readable size on small pictures, too.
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
  Image& ground =
      theme::AddArea(object, "Background", {}, theme::kPaperDeep, std::min(size / 4, theme::kRadius));
  ground.rect().Fill();
  ground.SetTakesHits(false);
  icon.m_ImageBackground = ground;
  if (size > kLargest) icon.m_Sparkles = AddItemSparkles(object, size);
  Image& sign = theme::AddIcon(object, theme::Icon::Star, theme::kPrimary, size * .62f);
  sign.SetTakesHits(false);
  icon.m_ImageIcon = sign;
  icon.m_RawImageIcon = AddGamePicture(object, size * .84f);
  Object& slots = Object::Create("Slots", &object);
  const float slot = std::max(size * .16f, 12.f);
  RectOf(slots).Place({.5f, 0}, {0, slot * .7f}, {size, slot});
  icon.m_Slots = slots;
  icon.m_IsNewImage = AddNewMark(object, size);
  return icon;
}

}  // namespace ui

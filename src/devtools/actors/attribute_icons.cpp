#include "devtools/actors/attribute_icons.h"

#include <array>

#include "ui/theme/drawing.h"

namespace devtools {

using enum AttributeType;

namespace {

constexpr std::array kOrder{Slash, Pierce, Beat, Fire, Cold, Thunder, Soil, Wind, Explosion, Dark, Light};

struct Look {
  const char *name, *drawing;
};
constexpr std::array<Look, kAttributeTypes> kLooks{{
    {"Nothing", "O12 12 6"},
    {"Beat", "M5 5L16 5L16 11L5 11ZM10.5 11L10.5 20"},
    {"Slash", "M19.5 4L8 15.5M5 12.5L11.5 19M8 15.5L4 19.5"},
    {"Explosion",
     "M12 3L12 8M12 16L12 21M3 12L8 12M16 12L21 12M5.6 5.6L9 9M15 15L18.4 18.4M18.4 5.6L15 9M9 "
     "15L5.6 18.4"},
    {"Pierce", "M4 20L19.5 4.5M12.5 4.5L19.5 4.5L19.5 11.5M4 15.5L4 20L8.5 20"},
    {"Fire", "A12 14.5 5.8 0 180L9 9.5L10.5 11.5L12 3L16.5 9.5Z"},
    {"Cold", "M12 3L12 21M4.2 7.5L19.8 16.5M19.8 7.5L4.2 16.5M9.5 4L12 6.5L14.5 4M9.5 20L12 17.5L14.5 20"},
    {"Thunder", "M13.5 3L6 13.5L11.5 13.5L10 21L18 10L12.5 10Z"},
    {"Dark", "A11 12 8 45 315A15.5 12 5.8 281 79"},
    {"Light",
     "O12 12 4M12 3L12 5M12 19L12 21M3 12L5 12M19 12L21 12M5.6 5.6L7 7M17 17L18.4 18.4M18.4 5.6L17 "
     "7M7 17L5.6 18.4"},
    {"Soil", "M3 19L9.5 7L13 13L15 10L21 19Z"},
    {"Wind", "M3 9L14 9A14 6.5 2.5 90 -150M3 13.5L18.5 13.5A18.5 16 2.5 -90 150M3 18L10 18"},
}};

const std::vector<std::shared_ptr<engine::Sprite>>& Signs() {
  static const auto signs = [] {
    std::vector<std::shared_ptr<engine::Sprite>> drawn;
    for (const Look& look : kLooks) drawn.push_back(ui::theme::DrawLines(look.drawing));
    return drawn;
  }();
  return signs;
}

template <class Test>
std::vector<AttributeType> Those(const AttributeBuffer& buffer, Test test) {
  std::vector<AttributeType> types;
  for (const AttributeType type : kOrder) {
    const AttributeFlags flag = FlagsOf(type);
    if (test(buffer.GetValue(flag) + buffer.GetCoefficient(flag) - 1)) types.push_back(type);
  }
  return types;
}

}  // namespace

const char* NameOf(AttributeType type) { return kLooks[static_cast<int>(type)].name; }

std::vector<AttributeType> StrongAttributes(const AttributeBuffer& buffer) {
  return Those(buffer, [](float more) { return more > 0; });
}
std::vector<AttributeType> WeakAttributes(const AttributeBuffer& buffer) {
  return Those(buffer, [](float more) { return more < 0; });
}

void AttributeIconList::SetupIcon(const std::vector<AttributeType>& types) {
  while (icons_.size() < types.size()) CreateIcon();
  for (std::size_t i = 0; i < icons_.size(); ++i) {
    icons_[i].m_Image->object().SetActive(i < types.size());
    if (i < types.size()) icons_[i].SetSpriteIndex(static_cast<int>(types[i]));
  }
}

void AttributeIconList::CreateIcon() {
  const float place = icons_.size() * (m_Size + m_Space) + m_Size / 2;
  auto& icon = engine::Object::Create("AttributeIcon", &object()).Add<engine::Image>();
  icon.SetColour(m_Colour);
  icon.SetTakesHits(false);
  icon.rect().Place({0, .5f}, {place, 0}, glm::vec2(m_Size));
  icons_.push_back({icon, Signs()});
}

}  // namespace devtools

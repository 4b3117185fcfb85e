#include "screens/progress/event_banner.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "app/resources/texture_loader.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace screens {

using namespace engine;
using app::TextureLoader;
namespace theme = ui::theme;

namespace {

constexpr glm::ivec2 kPixels(1000, 192);

// A way over green hills, in the colours of a season that the name chooses.
Colour ColourAt(glm::vec2 p, std::size_t season) {
  constexpr Colour kSkies[][2] = {{theme::Rgb(0x3F8FB5), theme::Rgb(0xBFE3EA)},
                                  {theme::Rgb(0xC96B55), theme::Rgb(0xF6CF9B)},
                                  {theme::Rgb(0x4D6FA8), theme::Rgb(0xE9C3C9)}};
  const auto& sky = kSkies[season % std::size(kSkies)];
  Colour colour = Lerp(sky[0], sky[1], p.y);
  const float sun = glm::distance(p * glm::vec2(5.2f, 1), {4.5f, .36f});
  if (sun < .3f) colour = Lerp(colour, theme::Rgb(0xFFF3C9), sun < .2f ? 1.f : .35f);
  const float far = .72f + .1f * std::sin(p.x * 9), near = .86f + .07f * std::sin(p.x * 6 + 2);
  if (p.y > far) colour = theme::Rgb(0x8DBE92);
  if (p.y > near) colour = theme::Rgb(0x5C9F74);
  const float step = std::fmod(p.x * 26, 1.f) - .5f, way = near + .06f;
  if (glm::length(glm::vec2(step * .2f, p.y - way)) < .035f) colour = theme::Rgb(0xFFFDF8);
  return colour;
}

std::shared_ptr<Texture> DrawBanner(std::string_view path) {
  const std::size_t season = std::hash<std::string_view>()(path);
  auto texture = std::make_shared<Texture>(kPixels.x, kPixels.y);
  std::uint8_t* at = texture->pixels.data();
  for (int y = 0; y < kPixels.y; ++y) {
    for (int x = 0; x < kPixels.x; ++x) {
      const Colour colour = ColourAt(glm::vec2(x, y) / glm::vec2(kPixels), season);
      for (const float part : {colour.r, colour.g, colour.b, 1.f}) *at++ = std::lround(part * 255);
    }
  }
  return texture;
}

}  // namespace

void EventBanner::Setup(std::string_view placement) {
  const auto row = m_Tables.GetEventBanner(placement);
  m_Placement = placement;
  m_Shown = row != nullptr ? row->bannerName : "";
  object().SetActive(!m_Shown.empty());
  if (m_Shown.empty()) return;
  const std::string words = ui::ClientText("EVENT_BANNER_" + row->bannerName);
  m_Words->SetText(words == "NO DATA" ? "" : words);
  TextureLoader::instance()->Load(
      TextureLoader::GetFullPath(row->bannerName, TextureLoader::TextureKind::EventBanner),
      framework::WhileAlive(*this,
                            [this](const auto&, const auto& texture) { m_Picture->SetTexture(texture); }),
      true);
}

void EventBanner::OnUpdate() {
  const auto row = m_Tables.GetEventBanner(m_Placement);
  if (row != nullptr && row->bannerName != m_Shown) Setup(std::string(m_Placement));
}

EventBanner& AddEventBanner(Object& parent, const masterdata::Database& tables) {
  Catalogue::Current().AddFolder<Texture>("Textures/EventBanner/", DrawBanner);
  Object& object = Object::Create("EventBanner", &parent);
  RectOf(object).SetSizeDelta({theme::kColumnWidth, kEventBannerHeight});
  EventBanner& banner = object.Add<EventBanner>(tables);
  theme::AddShadow(object, 8, .2f, 2);
  Object& picture = Object::Create("Picture", &object);
  RectOf(picture).Fill();
  banner.m_Picture = picture.Add<RawImage>();
  Text& words =
      theme::AddText(object, "Words", "", theme::kTextSize, theme::kOnColour, TextAnchor::MiddleLeft);
  words.rect().Fill(theme::kMargin, 18, 130, 0);  // above the hills
  theme::Embolden(words);
  banner.m_Words = words;
  return banner;
}

}  // namespace screens

#include "screens/spots/spot_page.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "engine/render/texture.h"
#include "field/entities/works/spot_text.h"
#include "screens/spots/spot_words.h"
#include "state/game/session/spot_attributes.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/link_text.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
using field::SpotCheckinState;
using field::SpotWork;
namespace theme = ui::theme;

namespace {

constexpr float kStampHeight = 44, kStampGap = 8;

bool IsCheckedInToday(const SpotWork& spot) {
  return spot.spotCheckinState == SpotCheckinState::DisableByTime;
}

// Adds a stamp, which is filled if the player has earned it.
Rect& AddStamp(Object& row, const std::string& name, bool earned) {
  constexpr float kIcon = 26, kSide = 14;
  const Colour ink = earned ? theme::kOnColour : theme::kInkSoft;
  Image& chip =
      theme::AddArea(row, "Stamp", {}, earned ? theme::kPrimary : theme::kPaperDeep, kStampHeight / 2);
  theme::AddIcon(chip.object(), earned ? theme::Icon::Check : theme::Icon::Stamp, ink, kIcon)
      .rect()
      .Place({0, .5f}, {kSide + kIcon / 2, 0}, glm::vec2(kIcon));
  Text& word = theme::AddText(chip.object(), "Text", name, theme::kSmallSize, ink, TextAnchor::MiddleLeft);
  const float most = RectOf(row).size().x - kIcon - 3 * kSide;
  const float width = std::min(word.preferredWidth() + 2, most);
  word.rect().Place({0, .5f}, {kSide + kIcon + 6 + width / 2, 0}, {width, kStampHeight});
  chip.rect().SetSizeDelta({width + kIcon + 6 + 2 * kSide, kStampHeight});
  return chip.rect();
}

}  // namespace

void SpotPage::Setup(const SpotWork& spot) {
  ui::AddLinkText(*m_Story, spot.description, TextAnchor::MiddleLeft);
  m_ConnectingIcon->SetActive(!spot.pictureId.empty());
  m_ImagePhoto->object().SetActive(false);
}

void SpotPage::Refresh(const SpotWork& spot) {
  m_TextHours->SetText(field::HoursText(spot));
  m_TextVisits->SetText(VisitsText(spot));
  ShowStamps(spot);
}

// Shows the stamps in as many rows as they need.
void SpotPage::ShowStamps(const SpotWork& spot) {
  DestroyChildren(*m_Stamps);
  const float room = RectOf(*m_Stamps).size().x;
  glm::vec2 place(0);
  for (const auto& [id, count] : spot.attributeCheckinCounts()) {
    const auto attribute = work_.spotAttributes().GetEnabled(id);
    if (attribute == nullptr) continue;
    Rect& stamp = AddStamp(*m_Stamps, attribute->name, count > 0);
    const glm::vec2 size = stamp.sizeDelta();
    if (place.x > 0 && place.x + size.x > room) place = {0, place.y + kStampHeight + kStampGap};
    stamp.SetPivot({0, 1});
    stamp.Place({0, 1}, {place.x, -place.y}, size);
    place.x += size.x + kStampGap;
  }
  m_Stamps->parent()->SetActive(place.x > 0);
  m_Stamps->Get<LayoutElement>()->SetPreferred(1, place.y + kStampHeight);
}

// Shows the picture as large as it fits into its frame.
void SpotPage::SetPicture(std::shared_ptr<Texture> texture) {
  m_ConnectingIcon->SetActive(false);
  m_Placeholder->SetActive(texture == nullptr);
  m_ImagePhoto->object().SetActive(texture != nullptr);
  if (texture != nullptr) {
    const glm::vec2 frame = RectOf(*m_ImagePhoto->object().parent()).size(),
                    size(texture->width, texture->height);
    m_ImagePhoto->rect().SetSizeDelta(size * std::min(frame.x / size.x, frame.y / size.y));
  }
  m_ImagePhoto->SetTexture(std::move(texture));
}

void SpotPage::UpdateState(const SpotWork& spot, const SpotWork::Player& player) {
  const bool isDone = IsCheckedInToday(spot);
  if (m_Postmark->activeSelf() != isDone) m_Postmark->SetActive(isDone);
  m_TextState->SetText(StateText(spot, player));
  m_TextButton->SetText(ui::ClientText(isDone                     ? "SPOT_BUTTON_CHECKED_IN"
                                       : spot.checkinCode.empty() ? "SPOT_BUTTON_CHECKIN"
                                                                  : "SPOT_BUTTON_CODE"));
  m_ButtonCheckin->SetInteractable(spot.IsCheckinActive());
}

void SpotPage::PlayPostmark() {
  m_Postmark->SetActive(true);
  for (const auto& tween : m_PostmarkTweens) tween->Begin(false);
  ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Fanfare);
}

}  // namespace screens

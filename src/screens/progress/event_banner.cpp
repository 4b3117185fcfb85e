#include "screens/progress/event_banner.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/system.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/localize_manager.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

void EventBanner::Setup(std::string_view placement) {
  const auto row = tables_.GetEventBanner(placement);
  placement_ = placement;
  shown_ = row != nullptr ? row->bannerName : "";
  object().SetActive(!shown_.empty());
  if (shown_.empty()) return;
  m_Picture->Show(ui::GamePicture::Kind::EventBanner, shown_);
  const std::string textId = "EVENT_BANNER_" + shown_;
  const bool hasWords = ui::LocalizeManager::instance()->HasClientText(textId);
  m_Words->object().parent()->SetActive(hasWords);
  if (!hasWords) return;
  m_Words->SetText(ui::ClientText(textId));
  RectOf(*m_Words->object().parent()).SetSize(0, m_Words->preferredWidth() + 2 * theme::kGap);
}

void EventBanner::OnUpdate() {
  const auto row = tables_.GetEventBanner(placement_);
  if (row != nullptr && row->bannerName != shown_) Setup(std::string(placement_));
}

EventBanner& AddEventBanner(Object& parent, const masterdata::Database& tables) {
  constexpr float kLine = 44;
  Object& object = Object::Create("EventBanner", &parent);
  RectOf(object).SetSizeDelta({theme::kColumnWidth, kEventBannerHeight});
  EventBanner& banner = object.Add<EventBanner>(tables);
  theme::AddShadow(object, 8, .2f, 2);
  theme::AddArea(object, "Ground", {}, theme::kPrimaryPale, 8).rect().Fill();
  banner.m_Picture = ui::AddGamePicture(object, 0);
  banner.m_Picture->rect().Fill();
  Image& paper = theme::AddArea(object, "Paper", {0, kLine}, theme::kGlass, kLine / 2);
  paper.rect().SetPivot({0, .5f});
  paper.rect().Place({0, .5f}, {theme::kGap, 0}, {0, kLine});
  Text& words = theme::AddText(paper.object(), "Words", "", theme::kSmallSize);
  words.rect().Fill();
  words.SetWrap(false);
  theme::Embolden(words);
  banner.m_Words = words;
  return banner;
}

}  // namespace screens

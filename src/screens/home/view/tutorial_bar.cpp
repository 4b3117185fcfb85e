#include "screens/home/view/tutorial_bar.h"

#include <algorithm>

#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/maths/map_math.h"
#include "framework/objects/call.h"
#include "screens/home/view/view_parts.h"
#include "state/game/player_work.h"
#include "state/game/session/profile.h"
#include "tiles/convert.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/theme/look.h"

namespace screens {

using engine::RectOf;
using state::TutorialGuideKind;

namespace {

std::optional<engine::GeoPoint> PlaceOfPlayer(const field::Map& map) {
  const auto* figure = field::PlayerFigure(map);
  if (figure == nullptr) return std::nullopt;
  return tiles::Convert::WorldPositionToLocation(map.centre->centerLocation(), figure->position());
}

}  // namespace

void TutorialBar::Show(TutorialGuideKind kind, OnClosed onClosed) {
  const bool isPaint = kind == TutorialGuideKind::RemotePaint;
  kind_ = kind;
  onClosed_ = std::move(onClosed);
  if (auto& begin = work_.tutorial().walkBegin; !begin) begin = PlaceOfPlayer(map_);
  if (isPaint) map_.city->replies().ResetPaintCount();
  m_RemoteSkipButton->SetActive(isPaint);
  // The first tutorial is below the status. The one for remote painting takes the place of the main menu,
  // which is hidden in that mode.
  engine::Rect& place = RectOf(object());
  place.SetPivot({0, isPaint ? 0 : 1});
  if (isPaint) {
    place.Place({0, 0}, {kEdge, kEdge}, {kWideRow, 86});
  } else {
    PlaceBelowStatus();
  }
  constexpr float kSide = ui::theme::kGap;
  const float above = isPaint ? 10 : 5;
  m_TextMessage->rect().Fill(kSide, above, isPaint ? 150 : kSide, above);
  isAtSea_ = IsAtSea(map_);
  ShowMessage();
  m_Base->SetActive(true);
}

// Places the bar below the status. A new rank may add the walking points there: the bar then moves down and
// becomes flat, so that notices don't cover it.
void TutorialBar::PlaceBelowStatus() {
  const bool hasPoints = work_.playerWork()->remoteEnabled();
  RectOf(object()).Place({0, 1}, {kEdge, hasPoints ? -134 : -84}, {kRow, hasPoints ? 62 : 108});
}

void TutorialBar::ShowMessage() {
  ui::ShowMarkedUp(*m_TextMessage,
                   ui::ClientText(kind_ == TutorialGuideKind::RemotePaint ? "TUTORIAL_REMOTE_PAINT_MESSAGE"
                                  : isAtSea_                              ? "TUTORIAL_SEA_MESSAGE"
                                                                          : "TUTORIAL_RANK0_MESSAGE"));
}

bool TutorialBar::IsAtSea(const field::Map& map) {
  constexpr float kSight = 150;
  const auto* figure = field::PlayerFigure(map);
  auto* city = map.city.get();
  return figure != nullptr && city != nullptr && city->IsComplete(figure->position(), kSight) &&
         city->BlocksNear(figure->position(), kSight).empty();
}

bool TutorialBar::IsDone() const {
  if (kind_ == TutorialGuideKind::RemotePaint) {
    const auto& replies = map_.city->replies();
    return replies.remotePaintCount + replies.localPaintCount > 0;  // what a ride has left costs nothing
  }
  return kind_ == TutorialGuideKind::Rank0 && !isAtSea_ && HasWalked();
}

// Whether the player has walked a few steps. It measures the distance, because the server counts it only once
// a minute.
bool TutorialBar::HasWalked() const {
  constexpr double kFewSteps = 20;  // metres
  const auto begin = work_.tutorial().walkBegin, now = PlaceOfPlayer(map_);
  return work_.profile().totalMoveDistance > kFewSteps ||
         (begin && now && framework::MapMath::CalculateDistanceHubeny(*begin, *now) > kFewSteps);
}

void TutorialBar::OnUpdate() {
  if (kind_ == TutorialGuideKind::Rank0) {
    PlaceBelowStatus();
    if (const bool isAtSea = IsAtSea(map_); std::exchange(isAtSea_, isAtSea) != isAtSea) ShowMessage();
  }
  if (kind_ != TutorialGuideKind::None && IsDone()) Close(false);
}

void TutorialBar::Close(bool isSkipped) {
  if (std::exchange(kind_, TutorialGuideKind::None) == TutorialGuideKind::None) return;
  m_Base->SetActive(false);
  framework::Call(std::exchange(onClosed_, nullptr), isSkipped);
}

}  // namespace screens

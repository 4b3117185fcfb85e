#pragma once

#include <optional>

#include "field/entities/works/spot_updater.h"
#include "field/loading/zoom_level_observer.h"
#include "screens/destinations/spot_detail.h"
#include "screens/kit/close_up_camera.h"
#include "screens/kit/screen.h"
#include "screens/spots/spot_page.h"

namespace screens {

// One spot of the field from near, and the place to check in there.
class SpotDetailScreen : public ScreenWith<SpotDetail> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<SpotPage> m_Page{"m_Page"};
  engine::Wired<CloseUpCamera> m_Camera{"m_Camera"};
  void OnClickCheckin();

  void Bootstrap(std::any& parameters, bool forward) override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void ShowState() override;

 private:
  using Checkin = field::SpotUpdater::Checkin;

  field::SpotWork* Spot() const;  // none once it has gone
  void Load();
  void ChooseCheckinAction(const field::SpotWork& spot);
  void PutCheckin();
  void OnSuccessCheckin();
  void ShowCheckinAction();
  void OnCheckin();

  bool isLoaded_ = false;
  std::optional<network::records::SpotCheckinAction> checkinAction_;
  field::ZoomLevelObserver::VisualLevel visualLevel_{};  // in which the map is to be found again
};

// Puts the screen and its window into the game.
void AddSpotDetailScreen(state::Game& game, const field::Map& map);

}  // namespace screens

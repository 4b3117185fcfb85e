#pragma once

#include <optional>

#include "field/entities/works/spot_updater.h"
#include "screens/destinations/spot_detail.h"
#include "screens/kit/close_up_camera.h"
#include "screens/kit/screen.h"
#include "screens/spots/spot_page.h"

namespace screens {

// Shows a spot close up, and lets the player check in there.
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
  void Renew() override;

 private:
  using Checkin = field::SpotUpdater::Checkin;

  field::SpotWork* Spot() const;  // null once the spot has gone
  void ChooseCheckinAction(const field::SpotWork& spot);
  void PutCheckin();
  void OnSuccessCheckin();
  void ShowCheckinAction();
  void OnCheckin();

  bool isLoaded_ = false;
  std::optional<network::records::SpotCheckinAction> checkinAction_;
};

void AddSpotDetailScreen(state::Game& game, const field::Map& map);

}  // namespace screens

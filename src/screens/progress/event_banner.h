#pragma once

#include "engine/canvas/names.h"
#include "ui/widgets/game_picture.h"

namespace masterdata {
class Database;
}

namespace screens {

// The picture of an event, with its words where the game knows them.
class EventBanner : public engine::Component {
 public:
  explicit EventBanner(const masterdata::Database& tables) : tables_(tables) {}

  // -- Parts of the template
  engine::Wired<ui::GamePicture> m_Picture{"m_Picture"};
  engine::Wired<engine::Text> m_Words{"m_Words"};

  // Shows the event of this place whose time has come. Hidden without one.
  void Setup(std::string_view placement);
  void OnUpdate() override;  // the next event may begin

 private:
  const masterdata::Database& tables_;
  std::string placement_, shown_;  // name of the picture
};

// The banner is as wide as a column.
EventBanner& AddEventBanner(engine::Object& parent, const masterdata::Database& tables);
inline constexpr float kEventBannerHeight = 96;

}  // namespace screens

#pragma once

#include "engine/canvas/names.h"
#include "ui/widgets/game_picture.h"

namespace masterdata {
class Database;
}

namespace screens {

// A banner with the picture of an event, and its text if it has one.
class EventBanner : public engine::Component {
 public:
  explicit EventBanner(const masterdata::Database& tables) : tables_(tables) {}

  // -- Parts of the template
  engine::Wired<ui::GamePicture> m_Picture{"m_Picture"};
  engine::Wired<engine::Text> m_Words{"m_Words"};

  // Shows the current event for this placement, or hides the banner if there is none.
  void Setup(std::string_view placement);
  void OnUpdate() override;  // changes the picture when the next event begins

 private:
  const masterdata::Database& tables_;
  std::string placement_, shown_;  // placement of the banner, and name of its picture
};

// Adds a banner as wide as a column.
EventBanner& AddEventBanner(engine::Object& parent, const masterdata::Database& tables);
inline constexpr float kEventBannerHeight = 96;

}  // namespace screens

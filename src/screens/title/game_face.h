#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/canvas/names.h"
#include "engine/geo/geo_point.h"
#include "engine/scene/wiring.h"
#include "ui/theme/night.h"

namespace save {
class Settings;
}

namespace screens {

class CountryView;

// The first picture of the game: the country, with the game's name on the sea. The loading screen and the
// title screen share it, and put their controls on the sea, too. It is destroyed when neither needs it any
// longer.
class GameFace : public engine::Component {
 public:
  static std::shared_ptr<GameFace> Make(const save::Settings& settings);
  explicit GameFace(const save::Settings& settings) : settings_(settings) {}

  // -- Parts of the template
  engine::Wired<CountryView> m_Country{"m_Country"};
  engine::Wired<engine::Rect> m_Room{"m_Room"}, m_Name{"m_Name"};  // m_Name: the name, with the line below it

  // The night of everything on the sea. It comes with the picture, which takes a moment to paint.
  engine::Recolouring night{ui::theme::ByNight};

  // The data of an existing player, who sees the painted prefectures, and the street in a round picture
  // beside the country.
  struct Player {
    std::optional<engine::GeoPoint> here;  // set as soon as the position is known
    std::map<int, float> painted{};        // painted shares of prefectures, by official code
  };
  std::optional<Player> player;

  // The space for texts or controls: beside the country in a wide window, and above or below it in a tall
  // one.
  struct Place {
    glm::vec2 anchor, position, size;
    void Take(engine::Rect& rect) const;
  };
  struct Places {
    bool isWide;
    Place name, controls, lens;
  };
  Places places() const;

  void OnStart() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  void ShowCountry(const Places& places, bool isNight);

  const save::Settings& settings_;
};

}  // namespace screens

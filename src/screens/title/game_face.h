#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/canvas/names.h"
#include "engine/geo/geo_point.h"
#include "engine/scene/wiring.h"
#include "engine/text/colour.h"

namespace save {
class Settings;
}

namespace screens {

class CountryView;

// The country, with the game's name on the sea: the first picture of all. It stays while the game loads and
// its title comes, whose controls stand on the sea, too, and goes with the last of them.
class GameFace : public engine::Component {
 public:
  static std::shared_ptr<GameFace> Make(const save::Settings& settings);
  explicit GameFace(const save::Settings& settings) : settings_(settings) {}

  // -- Parts of the template
  engine::Wired<CountryView> m_Country{"m_Country"};
  engine::Wired<engine::Rect> m_Room{"m_Room"}, m_Name{"m_Name"};  // with the line below it
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextLine{"m_TextLine"};

  // Whoever has one sees what is painted, and has a round look at the street beside the country.
  struct Player {
    std::optional<engine::GeoPoint> here;  // as soon as it is known
    std::map<int, float> painted{};        // shares of prefectures, by official code
  };
  std::optional<Player> player;

  // In a wide window the words stand beside the country, in a tall one above and below it.
  struct Place {
    glm::vec2 anchor, position, size;
    void Take(engine::Rect& rect) const;
  };
  struct Places {
    bool isWide;
    Place name, controls, lens;
  };
  Places places() const;
  engine::Colour ink() const;  // of words on the sea

  void OnStart() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  void ShowCountry(const Places& places, bool isNight);

  const save::Settings& settings_;
};

}  // namespace screens

#include "screens/title/game_face.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/text.h"
#include "engine/render/screen.h"
#include "field/environment/environment.h"
#include "screens/title/country_view.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/game_sign.h"
#include "ui/theme/parts.h"
#include "ui/widgets/safe_area.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr glm::vec2 kNameSize(270, 236), kControls(488, 232);

void AddName(GameFace& face, Object& room) {
  constexpr float kSign = 84;
  Object& base = Object::Create("Name", &room);
  RectOf(base).SetSizeDelta(kNameSize);
  base.Add<CanvasGroup>().recolouring = &face.night;
  face.m_Name = RectOf(base);
  engine::Rect& sign = theme::AddGameSign(base, kSign).rect();
  sign.Place({0, 1}, {kSign / 2 + 6, -kSign / 2 - 6}, sign.size());
  Text& name = theme::AddText(base, "TextName", "walkmap", 66, theme::kPrimary, TextAnchor::MiddleLeft);
  name.rect().Place({.5f, 1}, {0, -130}, {270, 80});
  theme::Embolden(name);
  Text& line = theme::AddText(base, "Line", "", 22, theme::kInk, TextAnchor::UpperLeft);
  line.rect().Place({.5f, 0}, {0, 32}, {270, 64});
  line.object().Add<ui::Localize>("TITLE_LINE");
}

}  // namespace

std::shared_ptr<GameFace> GameFace::Make(const save::Settings& settings) {
  Ref<GameFace> made;
  Instantiate("GameFace", ui::UIRoot::FindRoot("Root Background"), [&](Object& object) {
    RectOf(object).Fill();
    GameFace& face = object.Add<GameFace>(settings);
    object.Add<CanvasGroup>().SetTakesHits(false);
    face.m_Country = object.Add<CountryView>();
    Object& room = Object::Create("Room", &object);
    RectOf(room).Fill();
    room.Add<ui::SafeAreaBounds>();
    face.m_Room = RectOf(room);
    AddName(face, room);
    made = face;
  });
  return {made.get(), [made](GameFace*) {
            if (made) Destroy(made->object());
          }};
}

void GameFace::Place::Take(engine::Rect& rect) const { rect.Place(anchor, position, size); }

GameFace::Places GameFace::places() const {
  constexpr float kWide = 1.2f, kEdge = 34, kLens = 170, kLensInWide = 260, kMiddle = 284, kButton = 440;
  const glm::vec2 room = m_Room->size();
  if (room.x > kWide * room.y)
    return {.isWide = true,
            .name = {{0, .5f}, {kMiddle + (kNameSize.x - kButton) / 2, 150}, kNameSize},
            .controls = {{0, .5f}, {kMiddle, -150}, kControls},
            .lens = {{1, 0}, glm::vec2(-1, 1) * (kLensInWide / 2 + 2 * kEdge), glm::vec2(kLensInWide)}};
  return {.isWide = false,
          .name = {{0, 1}, kNameSize * glm::vec2(.5f, -.5f) + glm::vec2(kEdge, -kEdge), kNameSize},
          .controls = {{.5f, 0}, {0, kControls.y / 2}, kControls},
          .lens = {{1, 0}, {-kEdge - kLens / 2, kControls.y + kEdge + kLens / 2}, glm::vec2(kLens)}};
}

void GameFace::OnUpdate() {
  const Places where = places();
  where.name.Take(*m_Name);
  const bool isNight = field::Environment::IsNightNow(settings_);
  theme::night.share = isNight;  // until there is a map, with its dusk
  ShowCountry(where, isNight);
  night.share = m_Country->night();
}

void GameFace::ShowCountry(const Places& places, bool isNight) {
  CountryPainting::Wish wish;
  wish.size = Screen::size();
  wish.night = isNight;
  const auto corners = m_Room->corners();
  const glm::vec2 from(corners[0]), pixels = glm::vec2(corners[2]) - from, unit = pixels / m_Room->size();
  const auto keepClear = [&](const Place& place) {
    const glm::vec2 centre = from + place.anchor * pixels + place.position * unit,
                    half = place.size * unit * .5f;
    return wish.words.emplace_back(Area{centre - half, centre + half});
  };
  keepClear(places.name);
  keepClear(places.controls);
  if (player) {
    wish.here = player->here;
    wish.painted = player->painted;
    wish.lens = keepClear(places.lens);
  }
  m_Country->Show(wish);
}

}  // namespace screens

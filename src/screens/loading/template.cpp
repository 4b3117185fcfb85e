#include "app/boot/app_manager.h"
#include "app/boot/bootstrap.h"
#include "engine/canvas/image.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/kit/screen_template.h"
#include "screens/loading/loading.h"
#include "screens/title/game_face.h"
#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

void Fill(LoadingScreen& screen, Object& room) {
  screen.m_Face = GameFace::Make(screen.game.save.settings);
  Object& progress = Object::Create("Progress", &room);
  screen.m_Progress = progress;
  screen.m_TextMessage = theme::AddText(progress, "Message", "");
  screen.m_TextMessage->rect().SetSizeDelta({480, 40});
  screen.m_TextMessage->rect().SetAnchoredPosition(glm::vec2(0, 84));
  screen.m_SliderLoading = theme::AddProgressBar(progress, "Bar", 360);
  RectOf(screen.m_SliderLoading->object()).SetAnchoredPosition(glm::vec2(0, 40));
  screen.m_TextLoading = theme::AddText(progress, "Count", "", theme::kSmallSize);
  screen.m_TextLoading->rect().Place({.5f, .5f}, {0, 4}, {360, 30});
  const auto wayOut = theme::AddButton(progress, "ButtonReturnTitle", "");
  wayOut.rect.Place({.5f, .5f}, {0, -66}, {300, theme::kButtonHeight});
  wayOut.label.object().Add<ui::Localize>("SYSTEM_BUTTON_RETURN_TITLE");
  wayOut.button.onClick.AddFixed([] { app::AppManager::instance()->HotReset(); });
  wayOut.button.object().SetActive(false);
  screen.m_WayOut = wayOut.button.object();
}

}  // namespace

void AddLoadingScreen(state::Game& game, const field::Map& map) {
  AddScreen<LoadingScreen>(game, map,
                           {.name = app::Loading::kName,
                            .scene = "Default",
                            .group = app::FadeGroup::Loading,
                            .leftAs = app::FadeGroup::Map},
                           {.paper = false}, Fill);
}

}  // namespace screens

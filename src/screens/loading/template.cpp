#include "engine/canvas/image.h"
#include "screens/kit/screen_template.h"
#include "screens/loading/loading.h"
#include "ui/theme/parts.h"

namespace App::Sequence::Loading {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

void Fill(Main& screen, Object& room) {
  Theme::AddText(room, "Name", "walkmap", 56, Theme::kPrimary).rect().Place({.5f, .62f}, {0, 0}, {480, 80});
  screen.m_TextMessage = Theme::AddText(room, "Message", "");
  screen.m_TextMessage->rect().Place({.5f, .3f}, {0, 0}, {480, 40});
  screen.m_SliderLoading = Theme::AddProgressBar(room, "Progress", 360);
  RectOf(screen.m_SliderLoading->object()).Place({.5f, .3f}, {0, -44}, {360, 16});
  screen.m_TextLoading = Theme::AddText(room, "Count", "", 20);
  screen.m_TextLoading->rect().Place({.5f, .3f}, {0, -80}, {360, 30});
}

}  // namespace

void AddScreen() {
  Sequence::AddScreen<Main>({.name = "Loading", .scene = "Default", .group = Fwk::Scene::FadeGroup::Loading},
                            {.moves = false}, Fill);
}

}  // namespace App::Sequence::Loading

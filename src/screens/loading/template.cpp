#include "engine/canvas/image.h"
#include "screens/kit/screen_template.h"
#include "screens/loading/loading.h"
#include "ui/theme/screen_parts.h"

namespace App::Sequence::Loading {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

void Fill(Main& screen, Object& room) {
  Theme::AddGameName(room);
  Object& progress = Object::Create("Progress", &room);
  RectOf(progress).Place({.5f, 0}, {0, 236}, {480, 140});
  screen.m_Progress = progress;
  screen.m_TextMessage = Theme::AddText(progress, "Message", "");
  screen.m_TextMessage->rect().SetSizeDelta({480, 40});
  screen.m_TextMessage->rect().SetAnchoredPosition(glm::vec2(0, 44));
  screen.m_SliderLoading = Theme::AddProgressBar(progress, "Bar", 360);
  screen.m_TextLoading = Theme::AddText(progress, "Count", "", Theme::kSmallSize, Theme::kInkSoft);
  screen.m_TextLoading->rect().Place({.5f, .5f}, {0, -36}, {360, 30});
}

}  // namespace

void AddScreen() {
  Sequence::AddScreen<Main>({.name = "Loading", .scene = "Default", .group = Fwk::Scene::FadeGroup::Loading},
                            {.moves = false}, Fill);
}

}  // namespace App::Sequence::Loading

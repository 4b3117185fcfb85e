#include "app/flow/sequence_setting.h"
#include "engine/canvas/image.h"
#include "screens/loading/loading.h"
#include "ui/roots/sheet.h"
#include "ui/theme/parts.h"

namespace App::Sequence::Loading {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

void Build(Object& object) {
  Main& screen = object.Add<Main>();
  Object& sheet = UI::AddSheet(object, "Loading");
  sheet.Add<Image>().SetColour(Theme::kPaper);
  Theme::AddText(sheet, "Name", "walkmap", 56, Theme::kPrimary).rect().Place({.5f, .62f}, {0, 0}, {480, 80});
  screen.m_TextMessage = Theme::AddText(sheet, "Message", "");
  screen.m_TextMessage->rect().Place({.5f, .3f}, {0, 0}, {480, 40});
  screen.m_SliderLoading = Theme::AddProgressBar(sheet, "Progress", 360);
  RectOf(screen.m_SliderLoading->object()).Place({.5f, .3f}, {0, -44}, {360, 16});
  screen.m_TextLoading = Theme::AddText(sheet, "Count", "", 20);
  screen.m_TextLoading->rect().Place({.5f, .3f}, {0, -80}, {360, 30});
}

}  // namespace

void AddScreen() {
  using namespace Fwk::Scene;
  AddSequence({.name = "Loading", .build = Build, .scene = "Default", .group = FadeGroup::Loading});
}

}  // namespace App::Sequence::Loading

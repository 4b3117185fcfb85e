#include "screens/kit/screen_template.h"

#include "engine/scene/catalogue.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/safe_area.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

void AddTitleBar(Object& parent, Screen& screen, ScreenView& view, const ScreenLook& look) {
  const theme::TitleBar bar = theme::AddTitleBar(parent);
  // Extends the title bar to the edge of the screen.
  Image& above = theme::AddArea(parent, "AboveTitleBar", {}, theme::kPaper, 0);
  above.rect().SetPivot({.5f, 0});
  above.rect().SetAnchors({0, 1}, {1, 1});
  above.rect().SetSizeDelta({0, 0});
  above.object().Add<ui::SafeAreaHeader>();
  bar.back.onClick.AddFixed([&screen] { screen.OnClickBack(); });
  bar.back.object().Add<ui::ButtonClickSound>(ui::SoundSetting::Type::Cancel);
  view.m_TextTitle = bar.title.object().Add<ui::Localize>(look.titleId);
  if (!look.help) return;
  Button& help = theme::AddIconButton(*bar.back.object().parent(), "ButtonHelp", theme::Icon::Help);
  RectOf(help.object()).Place({1, .5f}, {-theme::kBarHeight / 2, 0}, glm::vec2(60));
  help.onClick.AddFixed(
      [desk = app::HelpDesk(screen.game), placement = *look.help] { desk.ShowByPlacement(placement); });
  help.object().Add<ui::ButtonClickSound>();
}

}  // namespace

void BuildView(Screen& screen, const ScreenLook& look, const std::function<void(Object& room)>& fill) {
  const Ref<Object> layer = ui::UIRoot::FindRoot("Root Main");
  Instantiate("View", &*layer, [&](Object& sheet) {
    RectOf(sheet).Fill();
    if (look.paper) sheet.Add<Image>().SetColour(theme::kPaper);
    ScreenView& view = sheet.Add<ScreenView>();
    view.m_CanvasGroup = sheet.Add<CanvasGroup>();

    Object& safe = Object::Create("SafeArea", &sheet);
    RectOf(safe).Fill();
    safe.Add<ui::SafeAreaBounds>();
    Object& room = Object::Create("Room", &safe);
    RectOf(room).Fill(0, 0, 0, look.titleId != nullptr ? theme::kBarHeight : 0);
    fill(room);
    if (look.titleId != nullptr) AddTitleBar(safe, screen, view, look);
    screen.m_View = view;
  });
}

}  // namespace screens

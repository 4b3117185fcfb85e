#include "screens/kit/screen_template.h"

#include "engine/scene/catalogue.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/safe_area.h"
#include "ui/widgets/sound_setting.h"

namespace App::Sequence {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

void AddTitleBar(Object& parent, Screen& screen, ScreenView& view, const ScreenLook& look) {
  const Theme::TitleBar bar = Theme::AddTitleBar(parent);
  bar.back.onClick.AddFixed([&screen] { screen.OnClickBack(); });
  bar.back.object().Add<UI::ButtonClickSound>(UI::SoundSetting::Type::Cancel);
  view.m_TextTitle = bar.title.object().Add<UI::Localize>(look.titleId);
  if (!look.help) return;
  Button& help = Theme::AddIconButton(*bar.back.object().parent(), "ButtonHelp", Theme::Icon::Help);
  RectOf(help.object()).Place({1, .5f}, {-Theme::kBarHeight / 2, 0}, glm::vec2(60));
  help.onClick.AddFixed([placement = *look.help] { HelpDesk::ShowByPlacement(placement); });
}

}  // namespace

void BuildView(Screen& screen, const ScreenLook& look, const std::function<void(Object& room)>& fill) {
  const Ref<Object> layer = UI::UIRoot::FindRoot("Root Main");
  Instantiate("View", &*layer, [&](Object& sheet) {
    RectOf(sheet).Fill();
    if (look.paper) sheet.Add<Image>().SetColour(Theme::kPaper);
    ScreenView& view = sheet.Add<ScreenView>();
    view.m_CanvasGroup = sheet.Add<CanvasGroup>();
    if (look.moves) view.m_TweenerArray.emplace_back(UI::AddFade(view.object()));

    Object& safe = Object::Create("SafeArea", &sheet);
    RectOf(safe).Fill();
    safe.Add<UI::SafeAreaBounds>();
    Object& room = Object::Create("Room", &safe);
    RectOf(room).Fill(0, 0, 0, look.titleId != nullptr ? Theme::kBarHeight : 0);
    fill(room);
    if (look.titleId != nullptr) AddTitleBar(safe, screen, view, look);
    screen.m_View = view;
  });
}

}  // namespace App::Sequence

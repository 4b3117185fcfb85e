#include "engine/canvas/image.h"
#include "screens/field/field_screen.h"
#include "screens/field/mark_guide.h"
#include "screens/field/remote_paint.h"
#include "screens/kit/screen_template.h"
#include "state/game/game_work_updater.h"
#include "ui/theme/screen_parts.h"

namespace App::Sequence {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

constexpr float kStatusHeight = 52;

// This far along the status line.
Text& AddCounter(Object& line, Theme::Icon icon, float place) {
  const Theme::Counter counter = Theme::AddCounter(line, icon);
  counter.rect.SetPivot({0, .5f});
  counter.rect.Place({place, .5f}, {}, counter.rect.size());
  return counter.number;
}

void Fill(FieldScreen& screen, Object& room) {
  AddMarkGuide(room);
  Image& status = Theme::AddArea(room, "Status", {}, Theme::Rgb(0xFFFDF8, .9f), kStatusHeight / 2);
  status.rect().Place({.5f, 1}, {0, -46}, {500, kStatusHeight});
  screen.m_TextRank = AddCounter(status.object(), Theme::Icon::Star, .05f);
  screen.m_TextWalkStone =
      AddCounter(status.object(), Theme::Icon::Stone, .55f).object().Add<UI::RunningNumber>();
  screen.m_Announcer = screen.object().Add<Announcer>();
  screen.m_Announcer->SetEnabled(false);

  UI::WalkingPointWindow& points = UI::AddWalkingPointWindow(room);
  RectOf(points.object()).SetAnchors({.5f, 0});
  RectOf(points.object()).SetAnchoredPosition(glm::vec2(-40, 100));
  points.onClickWalkingPointCharge = OfferCharge;
  points.onClickRemoteModeBegin = [&screen] { screen.SetRemoteMode(true); };
  points.onClickRemoteModeEnd = [&screen] { screen.SetRemoteMode(false); };
  points.SetRemoteMode(false, false);
  screen.m_WalkingPoints = points;

  Button& camera = Theme::AddIconButton(room, "ButtonCameraReset", Theme::Icon::Here);
  RectOf(camera.object()).Place({1, 0}, {-56, 60}, glm::vec2(60));
  camera.onClick.AddFixed([&screen] { screen.OnClickCameraReset(); });
  screen.m_ButtonCameraReset = camera;
}

}  // namespace

void AddFieldScreen() {
  AddScreen<FieldScreen>({.name = "Home",
                          .showsField = true,
                          .playsField = true,
                          .connect = Work::GameWorkUpdater::GetPlayerPackage},
                         {.paper = false}, Fill);
}

}  // namespace App::Sequence

// Measures the screens that Home opens, or those named as arguments: the longest frame while a screen opens,
// and the frames while it is open.

#include "bench/drawn_game.h"
#include "screens/kit/screen_view.h"
#include "state/game/game.h"

namespace {

const int kFrames = Length(150, 5);
constexpr int kEverything = 9000;  // enough experience to open all screens

bool IsShown(const std::string& screen) {
  const auto* view = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::ScreenView>();
  return WholeGame::IsOpen(screen) && view != nullptr && view->m_CanvasGroup->takesHits();
}

}  // namespace

int main(int count, char** words) {
  std::vector<std::string> screens(words + 1, words + count);
  if (screens.empty())
    screens = {"PlayerStatus", "SkinSelection", "Achievement", "StampRally",
               "MyMessageBox", "PresentBox",    "NoteList",    "OptionSetting"};
  DrawnGame bench;
  bench.RunUntilCalm();
  bench.game.state->work.ReflectRankExp(kEverything);
  bench.RunUntilCalm();
  for (const std::string& screen : screens) {
    DrawnGame::Times opening, shown;
    WholeGame::flow().RequestChange(app::SequenceManager::Destination(screen), true, false);
    glFinish();  // completes earlier drawing, so that it isn't measured
    while (!IsShown(screen)) bench.Frame(&opening);
    for (int frame = 0; frame < kFrames; ++frame) bench.Frame(&shown);
    fmt::print("{}: opening, longest {}; shown, p50 {}, p95 {}\n", screen, opening.At(1), shown.At(.5),
               shown.At(.95));
    WholeGame::flow().Back();
    bench.RunUntilCalm();
  }
}

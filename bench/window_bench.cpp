// Measures how fast each window opens over the live map. Opens all windows several times, with sample text in
// their empty labels. Prints the main thread's time from the tap until the first frame with the window, and
// the time of each frame while it moves in; "drawn" includes the drawing.

#include "bench/live_map.h"
#include "engine/scene/catalogue.h"
#include "ui/dialogs/dialog.h"

using namespace engine;
using ui::Dialog;
using ui::UIRoot;

namespace {

struct Times {
  std::vector<double> up, moving, drawn;

  void Print(const std::string& name) const {
    fmt::print(
        "{:30} up {:4.1f} ms, at most {:4.1f}; moving {:4.1f}, p95 {:4.1f}; drawn {:4.1f}, p95 {:4.1f}\n",
        name, Quantile(up, .5), Quantile(up, 1), Quantile(moving, .5), Quantile(moving, .95),
        Quantile(drawn, .5), Quantile(drawn, .95));
  }
};

Dialog& Open(const Template& source, int round) {
  Dialog& window = *Instantiate(source, UIRoot::FindRoot("Root System")).Get<Dialog>();
  window.SetEnabled(false);  // prevents updates, which need values that only Show sets
  const std::string words = "きょうは、となりの町まで歩きました。" + std::to_string(round);
  for (Text* text : window.object().GetAllInChildren<Text>()) {
    if (text->text().empty()) text->SetText(text->rect().size().x < 160 ? std::to_string(round) : words);
  }
  for (const auto& tween : window.m_Tweeners) tween->Begin();
  return window;
}

}  // namespace

int main(int count, char** names) {
  const int kRounds = Length(6, 1), kFrames = Length(8, 1);
  LiveMap map;
  Times street;
  const auto step = [&](std::vector<double>& main, std::vector<double>& drawn, const auto& before) {
    const auto tap = std::chrono::steady_clock::now();
    const double begin = MainTime();
    before();
    map.game.engine.Step(WholeGame::kFrame);
    main.push_back(MainTime() - begin);
    glFinish();
    drawn.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - tap).count());
  };
  const auto move = [&](Times& times) { step(times.moving, times.drawn, [] {}); };
  for (int frame = 0; frame < Length(200, 5); ++frame) move(street);
  street.up = street.moving;
  street.Print("the street alone");
  for (const auto& source : Catalogue::Current().LoadAll<Template>("Prefabs/UI/")) {
    if (count > 1 && source->name.find(names[1]) == std::string::npos) continue;
    if (source->Prototype().Get<Dialog>() == nullptr) continue;
    Times times;
    for (int round = 0; round < kRounds; ++round) {
      Ref<Dialog> window;
      step(times.up, times.drawn, [&] { window = Open(*source, round); });
      for (int frame = 0; frame < kFrames; ++frame) move(times);
      if (window) Destroy(window->object());
      for (int frame = 0; frame < 3; ++frame) move(street);
    }
    times.Print(source->name);
  }
}

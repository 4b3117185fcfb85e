#include "ui/dialogs/full_download_window.h"

#include "tests/ui/dialogs/dialog_world.h"

namespace ui {
namespace {

using State = FullDownloadWindow::State;
using testing::ElementsAre;
using testing::Key;

class FullDownloadTest : public DialogWorld {
 protected:
  // Shows the window with the same callbacks as the settings.
  void Show(State initial) {
    const auto go = [](State next) { return [next] { FullDownloadWindow::instance()->SetState(next); }; };
    FullDownloadWindow::Show({.aboutYes = go(State::DLProgress),
                              .aboutNo = go(State::End),
                              .interruption = go(State::Interruption),
                              .restartYes = go(State::DLProgress),
                              .restartNo = go(State::End),
                              .close = go(State::End)},
                             initial);
    Settle();
  }
  bool IsShown() { return Windows().back()->activeSelf(); }
};

TEST_F(FullDownloadTest, GoesFromTheQuestionToTheEndAndComesBack) {
  for (int round = 0; round < 2; ++round) {
    Show(State::ShowAbout);
    EXPECT_TRUE(IsShown());
    Buttons().at("はい")->Click();
    FullDownloadWindow::instance()->SetDownloadProgress(3, 10);
    EXPECT_TRUE(Shows("3") && Shows("10"));
    EXPECT_THAT(Buttons(), ElementsAre(Key("キャンセル")));
    Settle();
    PressBack();
    EXPECT_TRUE(Shows("ダウンロードを続けますか？"));
    Buttons().at("はい")->Click();
    FullDownloadWindow::instance()->SetState(State::CompleteFullDownload);
    Settle();
    PressBack();
    EXPECT_THAT(Buttons(), ElementsAre(Key("OK")));
    Buttons().at("OK")->Click();
    Settle();
    EXPECT_FALSE(IsShown());
    EXPECT_FALSE(PressBack());
    EXPECT_FALSE(backKey.isLocked());
  }
  FullDownloadWindow::DestroyInstance();
  Frames(1);
  EXPECT_THAT(Windows(), testing::IsEmpty());
}

TEST_F(FullDownloadTest, BackMeansNoToEachQuestion) {
  for (const State question : {State::ShowAbout, State::Interruption, State::FailDownload}) {
    Show(State::ShowAbout);
    FullDownloadWindow::instance()->SetState(question);
    Settle();
    PressBack();
    Settle();
    EXPECT_FALSE(IsShown());
  }
}

}  // namespace
}  // namespace ui

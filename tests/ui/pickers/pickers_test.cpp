#include "engine/canvas/slider.h"
#include "engine/files/files.h"
#include "engine/render/picture.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/zones.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/pickers/date_time_windows.h"
#include "ui/pickers/picture_window.h"
#include "ui/pickers/templates.h"

namespace ui {
namespace {

using framework::DateTime;
using testing::ElementsAre;
using testing::HasSubstr;
using namespace std::chrono;

struct DateTimeWindows : DialogWorld {
  DateTimeWindows() { AddDateTimeWindows(); }
  template <class Window>
  Window& Open(DateTime date) {
    Window::Show(date, [this](DateTime set) { chosen = set; });
    Settle();
    return *Windows().back()->Get<Window>();
  }
  std::optional<DateTime> chosen;
};

TEST_F(DateTimeWindows, ADayKeepsTheTime) {
  auto& window = Open<DateWindow>(local_days(2024y / 3 / 31) + 9h + 5min);
  window.OnClickMonth(-1);
  EXPECT_EQ(window.m_TextMonth->text(), "2024年2月");
  EXPECT_FALSE(Buttons().contains("30"));
  Buttons().at("29")->Click();
  EXPECT_EQ(chosen, local_days(2024y / 2 / 29) + 9h + 5min);
}

// The last time that can be stored is on 19 January 2038 in Japan, but still on the day before farther west.
TEST_F(DateTimeWindows, TheCalendarHasTheDaysThatCanBeKept) {
  InEachZone([this] {
    const bool isWest = framework::OnPlayersClock(0) < local_days(1970y / 1 / 1);
    auto& window = Open<DateWindow>(local_days(2037y / 11 / 1));
    for (int i = 0; i < 3; ++i) window.OnClickMonth(1);
    EXPECT_EQ(window.m_TextMonth->text(), "2038年1月");
    EXPECT_TRUE(Buttons().contains("18"));
    EXPECT_EQ(Buttons().contains("19"), !isWest);
    EXPECT_FALSE(Buttons().contains("20"));
    for (int i = 0; i < 12 * 70; ++i) window.OnClickMonth(-1);
    EXPECT_EQ(window.m_TextMonth->text(), isWest ? "1969年12月" : "1970年1月");
    EXPECT_EQ(Buttons().contains("30"), !isWest);
    Buttons().at("31")->Click();
    Settle();
  });
}

TEST_F(DateTimeWindows, ATimeKeepsTheDay) {
  auto& window = Open<TimeWindow>(local_days(2024y / 2 / 29) + 23h + 59min);
  EXPECT_EQ(window.m_TextTime->text(), "23:59");
  window.m_Hour->Set(0);
  window.m_Minute->Set(7);
  EXPECT_EQ(window.m_TextTime->text(), "0:07");
  window.OnClickSet();
  EXPECT_EQ(chosen, local_days(2024y / 2 / 29) + 7min);
}

// Tests the picture window with a separate home folder.
struct PictureWindowTest : DialogWorld {
  PictureWindowTest() {
    AddPictureWindow();
    setenv("HOME", folder.path.c_str(), 1);
    unsetenv("XDG_CONFIG_HOME");
  }
  ~PictureWindowTest() override { setenv("HOME", home.c_str(), 1); }

  void Save(const std::string& name, int width, int height, int age) {
    std::filesystem::create_directories((folder / name).parent_path());
    engine::WritePng(folder / name, engine::Texture(width, height));
    std::filesystem::last_write_time(folder / name,
                                     std::filesystem::file_time_type::clock::now() - hours(age));
  }
  void Open() {
    PictureWindow::Show([this](const auto& file) { calls.push_back(file.filename()); });
    RunUntil([] { return Window().m_TextEmpty->object().activeSelf() || !Cells().empty(); });
  }
  static PictureWindow& Window() { return *Windows().back()->Get<PictureWindow>(); }
  static std::vector<Thumbnail*> Cells() {
    std::vector<Thumbnail*> cells;
    for (auto* cell : Window().object().GetAllInChildren<Thumbnail>()) {
      if (!cell->file().empty()) cells.push_back(cell);
    }
    return cells;
  }
  template <class Done>
  void RunUntil(const Done& done) {
    for (int i = 0; i < 2000 && !done(); ++i) {
      std::this_thread::sleep_for(1ms);
      Frames();
    }
    ASSERT_TRUE(done());
  }

  engine::TempFolder folder;
  const std::string home = getenv("HOME") != nullptr ? getenv("HOME") : "";
};

TEST_F(PictureWindowTest, WithoutPicturesItSaysWhereTheyWouldBe) {
  Open();
  EXPECT_TRUE(Window().m_TextEmpty->object().activeSelf());
  EXPECT_THAT(Window().m_TextEmpty->text(), HasSubstr("Pictures"));
}

TEST_F(PictureWindowTest, ShowsTheNewestFirstAndGivesTheOneThatIsTapped) {
  Save("Pictures/trip/old.png", 40, 20, 3);
  Save("Downloads/new.png", 300, 600, 1);
  Save("Pictures/.hidden/secret.png", 8, 8, 0);
  engine::WriteFile(folder / "Pictures/notes.txt", "text");
  engine::WriteFile(folder / "Pictures/broken.jpg", "text");
  Open();
  std::vector<std::string> names;
  for (auto* cell : Cells()) names.push_back(cell->file().filename());
  EXPECT_THAT(names, ElementsAre("broken.jpg", "new.png", "old.png"));
  RunUntil([&] { return Cells()[1]->m_Image->enabled() && Cells()[2]->m_Image->enabled(); });
  EXPECT_FALSE(Cells()[0]->m_Image->enabled()) << "it can't be read";
  const glm::vec2 size = Cells()[1]->m_Image->rect().size();
  EXPECT_LE(size.y, 140);
  EXPECT_FLOAT_EQ(size.y, size.x * 2);
  EXPECT_EQ(Cells()[2]->m_Image->rect().size(), glm::vec2(40, 20)) << "a small one isn't blown up";

  Cells()[2]->object().Get<TouchReceiver>()->onClick.Raise(Cells()[2]->object());
  Settle();
  EXPECT_THAT(calls, ElementsAre("old.png"));
}

}  // namespace
}  // namespace ui

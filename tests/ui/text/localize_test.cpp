#include "ui/text/localize.h"

#include "engine/canvas/text.h"
#include "engine/canvas/ui.h"
#include "tests/ui/text/text_world.h"

using namespace ui;
using engine::Object;
using engine::Text;

namespace {

class LocalizeTest : public testing::Test, public TextWorld {
 protected:
  static constexpr const char* kTexts =
      "OK\t[TIME_S2M:60]分\t[TIME_S2M:60] min\n"
      "BACK\tもどる\tBack\n";
  engine::Ui ui;
};

TEST_F(LocalizeTest, SpeaksItsLanguage) {
  const LocalizeManager& texts = Speak("English", kTexts);
  ExpectError missing("there is no text ");
  EXPECT_EQ(texts.GetClientText("BACK"), "Back");
  EXPECT_EQ(texts.GetClientText("NONE"), "NO DATA");
  EXPECT_EQ(texts.GetServerText(2), "Wide circle");
  EXPECT_EQ(texts.GetServerText(3), "NO DATA");
  EXPECT_EQ(texts.GetLanguageText(masterdata::Term{.textJa = "規約", .textEn = "Terms"}), "Terms");
}

TEST_F(LocalizeTest, LabelsFollowTheTextsWhileEnabled) {
  LocalizeManager& texts = Speak("Japanese", kTexts);
  Object& object = Object::Create("label");
  Text& label = object.Add<Text>();
  Localize& localize = object.Add<Localize>("OK");
  EXPECT_EQ(label.text(), "") << "from its first frame on";
  engine.Step(.1f);
  EXPECT_EQ(label.text(), "1分");
  texts.Setup("English");
  EXPECT_EQ(label.text(), "1 min");

  object.SetActive(false);
  texts.Setup("Japanese");
  EXPECT_EQ(label.text(), "1 min");
  object.SetActive(true);
  EXPECT_EQ(label.text(), "1分");

  localize.SetValue("own");
  localize.SetId("OK");
  EXPECT_EQ(label.text(), "own") << "the same text is no change";
  localize.SetId("BACK");
  EXPECT_EQ(label.text(), "もどる");
}

TEST_F(LocalizeTest, SaysThatTheTableIsMissing) {
  ExpectError expected("no texts of the game in"), missing("there is no text OK");
  auto& texts = Object::Create("texts").Add<LocalizeManager>();
  EXPECT_EQ(texts.GetClientText("OK"), "NO DATA");
}

}  // namespace

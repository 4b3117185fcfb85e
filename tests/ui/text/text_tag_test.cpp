#include "ui/text/text_tag.h"

#include "tests/engine/text/equal_width_label.h"
#include "tests/ui/text/text_world.h"

using namespace ui;
using engine::EqualWidthLabel;
using engine::TextAnchor;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Case {
  const char* text;
  const char* result;
};

class TextTagTest : public testing::Test, public TextWorld {
 protected:
  TextTagTest() {
    Speak("Japanese",
          "NAMED\t[COLOR:red]赤[/COLOR][RR]い\t\n"
          "SELF\t([SYSTEM_NAME:SELF])\t\n");
  }
};

TEST_F(TextTagTest, ReplacesWhatItKnowsAndLeavesTheRest) {
  const Case cases[] = {
      {"A[COLOR:red]B[/COLOR]", "A<color=#ff0000ff>B</color>"},
      {"[COLOR:rot]B[/COLOR]", "[COLOR:rot]B</color>"},
      {"[COLOR:\nred]B", "<color=#ff0000ff>B"},
      {"[SIZE:24]x[/SIZE]", "<size=24>x</size>"},
      {"[SIZE:abc] [SIZE:] [SIZE]", "[SIZE:abc] [SIZE:] [SIZE]"},
      {"[SIZE:[TIME_S2M:1800]]", "<size=30>"},
      {"[TIME_S2H:7199] [TIME_S2M:-90] [TIME_S2D:172800]", "1 -1 2"},
      {"[TIME_S2M: +120 ] [TIME_S2M:1 2] [TIME_S2M:99999999999]", "2 [TIME_S2M:1 2] [TIME_S2M:99999999999]"},
      {"[LEN_M2KM:999] [LEN_M2KM:1000] [LEN_M2KM:1999] [LEN_M2KM:12345]", "999 1 1.9 12.3"},
      {"[SOMETHING:1][RR][CN][RT][color:red]", "[SOMETHING:1][RR][CN][RT][color:red]"},
      {"a ] [ b [] [TIME_S2M:60]", "a ] [ b [] 1"},
      {"[ITEM_NAME:1001] [ITEM_NAME:7]", "元気のドリンク [ITEM_NAME:7]"},
      {"[ITEM_NAME:1002]", "NO DATA"},
      {"[SYSTEM_NAME:NAMED] [SYSTEM_NAME:none] [SYSTEM_NAME]",
       "<color=#ff0000ff>赤</color>い NO DATA [SYSTEM_NAME]"},
      {"[ITEM_EFC_NAME_1:1001] [ITEM_EFC_VAL_1:1001] [ITEM_EFC_COF_1:1001]", "広いサークル 12 0.875"},
      {"[ITEM_EFC_PER_1:1001]% [ITEM_EFC_TIME_DURATION_1:1001]", "13% 3600"},
      {"[ITEM_EFC_VAL_2:1001]", "0"},                      // the table lacks the second effect
      {"[ITEM_EFC_VAL_3:1001]", "[ITEM_EFC_VAL_3:1001]"},  // a kind of effect without texts
      {"[ITEM_EFC_VAL_1:1002]", "[ITEM_EFC_VAL_1:1002]"},  // an item without effects
  };
  ExpectError missing("there is no text ");
  for (const Case& c : cases) EXPECT_EQ(ui::TextTag::Replace(c.text), c.result);
}

TEST_F(TextTagTest, ATextWithinItselfEnds) {
  EXPECT_EQ(ui::TextTag::Replace("[SYSTEM_NAME:SELF]"),
            std::string(10, '(') + "[SYSTEM_NAME:SELF]" + std::string(10, ')'));
}

TEST_F(TextTagTest, TurnsTheLabelsRichTextOnWhereNeededAndNeverOff) {
  EqualWidthLabel label(100);
  label.rich = false;
  ui::TextTag::Replace(label, "[TIME_S2M:60][CN]a[/CN]");
  EXPECT_FALSE(label.rich);
  ui::TextTag::Replace(label, "[COLOR:red]a[/COLOR]");
  EXPECT_TRUE(label.rich);
  ui::TextTag::Replace(label, "[TIME_S2M:60]");
  EXPECT_TRUE(label.rich);
}

// The player's name is shown as it was written, wherever it is inserted. It doesn't affect the tags around
// it.
TEST_F(TextTagTest, PlayersCanWriteNoMarkUp) {
  const auto visible = [](std::string text) {
    for (std::size_t at; (at = text.find("\u2060")) != text.npos;) text.erase(at, 3);
    return text;
  };
  for (const std::string name : {"[COLOR:red]A", "<size=99>A", "[", "]", "[CN]A[/CN]", "[ITEM_NAME:1001]"}) {
    LocalizeManager::instance()->m_PlayerName = [name] { return name; };
    EqualWidthLabel label(20);
    const std::string own = ui::TextTag::Replace(label, "[PLAYER_NAME][RT]a[/RT]");
    EXPECT_EQ(visible(own), name + "\n" + std::string(19, ' ') + "a");

    const std::string others =
        ui::TextTag::ReplaceValue("[VALUE:0][TIME_S2M:60]", ui::TextTag::Literal(name));
    const std::string shown = ui::TextTag::Replace(label, others);
    EXPECT_EQ(visible(shown), name + "1");
    EXPECT_EQ(label.Width(shown, label.Settings()), engine::CountCharacters(shown))
        << "no tags for the label";
  }
}

TEST_F(TextTagTest, FillsTheValuesThatAreGiven) {
  EXPECT_EQ(ui::TextTag::ReplaceValue("[VALUE:0]/[VALUE:1]", "3"), "3/[VALUE:1]");
  EXPECT_EQ(ui::TextTag::ReplaceValue("[VALUE:2][VALUE:0][RR][VALUE:0]", "a", {}, ""), "aa");
  EXPECT_EQ(ui::TextTag::ReplaceValue("[VALUE:0]", "[VALUE:0]"), "[VALUE:0]") << "not for ever";
}

TEST_F(TextTagTest, WrapsAtMarks) {
  struct {
    float room;
    const char* text;
    const char* result;
  } const cases[] = {
      {4, "abc[RR]def[RR]gh", "abc\ndef\ngh"},
      {5, "abc[RR]def[RR]gh", "abc\ndefgh"},
      {7, "abc[rr]def[RR]gh", "abc\ndefgh"},
      {8, "abc[RR]def[RR]gh", "abcdefgh"},
      {4, "abcdefgh", "abcdefgh"},                        // never cut without marks
      {4, "abcdefghi\nj[RR]k", "abcd\nefgh\ni\njk"},      // with marks, every line is cut
      {4, "歩いて町[RR]をぬろう", "歩いて町\nをぬろう"},  // counts characters, not bytes
      {3, "abcdefg[RR]hi[RR]j", "abc\ndef\nghi\nj"},      // after a cut elsewhere, marks are ignored
      {4, "[RR][RR]abcdefgh", "abcd\nefgh"},              // adds no empty lines
      {6, "<color=#ff0000ff>abcdef</color>[RR]gh", "<color=#ff0000ff>abcdef</color>\ngh"},
      {.5f, "ab[RR]cd", "abcd"},  // narrower than a character: no cuts
  };
  for (const auto& c : cases) {
    EqualWidthLabel label(c.room);
    EXPECT_EQ(ui::TextTag::Replace(label, c.text), c.result) << c.room;
  }
  EqualWidthLabel growing(4);
  growing.drivenByLayout = true;
  EXPECT_EQ(ui::TextTag::Replace(growing, "abc[RR]def"), "abcdef");
}

TEST_F(TextTagTest, AlignsBlocksWithSpaces) {
  using enum TextAnchor;
  struct {
    TextAnchor anchor;
    const char* text;
    const char* result;
  } const cases[] = {
      {UpperLeft, "abc[CN]xyz[/CN]def", "abc\n    xyz\ndef"},  // 3.5 spaces are rounded to 4
      {LowerRight, "[CN]xyz[/CN]", "xyz    "},
      {MiddleCenter, "[CN]xyz[/CN]", "xyz"},
      {MiddleLeft, "[RT]<b>ab</b>\nc[/RT]", "        <b>ab</b>\n         c"},
      {MiddleCenter, "[RT]ab[/RT]", "        ab"},
      {MiddleRight, "[RT]ab[/RT]", "ab"},
      {UpperLeft, "[RT]0123456789[/RT]\n[CN]0123456789x[/CN]", "0123456789\n0123456789x"},
      {UpperLeft, "a[cn]x[/cn]b", "a\n[cn]x[/cn]\nb"},
      {UpperLeft, "[CN]a[/RT]b[/CN]", "[CN]a[/RT]\nb[/CN]"},
      {UpperLeft, "a\r\n[RT]b[/RT]\r\nc", "a\n         b\nc"},
  };
  for (const auto& c : cases) {
    EqualWidthLabel label(10);
    label.anchored = c.anchor;
    EXPECT_EQ(ui::TextTag::Replace(label, c.text), c.result);
  }
}

using ui::TextTag::SplitData;
using ui::TextTag::TagKind;

TEST_F(TextTagTest, CutsTextsIntoPieces) {
  const SplitData here{TagKind::Link, "x", "a"};
  struct {
    const char* text;
    std::vector<SplitData> pieces;
  } const cases[] = {
      {"", {}},
      {"See [LINK:x]a[/LINK] now", {{TagKind::Message, {}, "See "}, here, {TagKind::Message, {}, " now"}}},
      {"[LINK:x]a[/LINK]", {here}},
      {"[LINK:x]a", {{TagKind::Link, "x", {}}, {TagKind::Message, {}, "a"}}},
      {"[IMAGE:p1][IMAGE:]", {{TagKind::Image, "p1", {}}, {TagKind::Image, {}, {}}}},
      {"[LINK_IMAGE:p]a[/LINK_IMAGE][ZENDESK:n][/ZENDESK]",
       {{TagKind::LinkImage, "p", "a"}, {TagKind::HelpDesk, "n", {}}}},
      {"text [IMAGE:", {{TagKind::Message, {}, "text "}}},
      {"text [IMAGE:p", {{TagKind::Message, {}, "text "}}},
  };
  for (const auto& c : cases) EXPECT_EQ(ui::TextTag::SplitLink(c.text), c.pieces) << c.text;
}

TEST_F(TextTagTest, TakesColourAndLinkOutOfALabel) {
  engine::Colour back;
  EXPECT_EQ(ui::TextTag::SplitColor("[BACK:blue]O[BACK:none]K[BACK:]", back), "OK");
  EXPECT_EQ(back, engine::Colour(0, 0, 1, 1));
  EXPECT_EQ(ui::TextTag::SplitColor("", back), "");
  EXPECT_EQ(back, engine::Colour(1));
  ui::TextTag::Value url;
  EXPECT_EQ(ui::TextTag::SplitUrl("Go [URL:a][URL:b]", url), "Go ");
  EXPECT_EQ(url, "b");
}

}  // namespace

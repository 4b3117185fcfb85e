/*
 * Checks how text is cut into lines, measured, coloured and turned into glyphs. Many of the tests
 * run with a font in which a character is as wide as the font size, so an expected width is a
 * count of characters times ten; others use a font of the machine, or none. The font in use is
 * shared by the process, so the fixtures install one in SetUp and take it away in TearDown. Tests
 * either compare the strings that Lines cuts from the source, or look at the sizes and characters
 * that LayOutText and MeasureText give.
 */
#include "engine/text/text_layout.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <numeric>

#include "engine/text/font.h"
#include "engine/unicode/utf8.h"
#include "tests/engine/text/equal_width_label.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatEq;
using testing::FloatNear;

namespace {

// Returns settings with a font size of 10 units, which is also the width of a character.
TextSettings Ten(float width = 0, bool wrap = true) {
  TextSettings settings;
  settings.size = 10;
  settings.wrap = wrap;
  // A width of 0 sets no limit: あいうえお in 0 stays on one line. The height stays 0 except in the
  // test of the anchors, which needs a box to place the text in.
  settings.extent = {width, 0};
  return settings;
}

// Cuts the source where the lines of its layout begin. Tags, line feeds and spaces at the end of a
// line stay in the strings, so a case also tells on which side of a break they fall.
std::vector<std::string> Lines(std::string_view text, const TextSettings& settings) {
  TextLayout layout;
  LayOutText(text, settings, layout);
  std::vector<std::string> lines;
  for (std::size_t i = 0; i < layout.lines.size(); ++i) {
    // The last line has no successor and runs to the end of the source. For "あ\nい\n" the lines
    // begin at 0, 2 and 4 and the source has 4 characters, so the third one is empty, yet still
    // within the range of substr.
    const std::size_t end = i + 1 < layout.lines.size() ? layout.lines[i + 1].first : layout.source.size();
    // Positions count characters, not bytes, so the UTF-32 source is cut first and encoded
    // afterwards.
    lines.push_back(EncodeUtf8(
        std::u32string_view(layout.source).substr(layout.lines[i].first, end - layout.lines[i].first)));
  }
  return lines;
}

class EqualWidth : public testing::Test {
 protected:
  void SetUp() override { Font::Use(std::make_shared<BoxFont>()); }
  void TearDown() override { Font::Use(nullptr); }
};

// At 10 units a character, a width of 30 holds three characters.
struct BreakCase {
  std::string text;
  float width;
  std::vector<std::string> lines;
};
// GoogleTest finds this by the namespace of its argument, so it has to stay next to BreakCase.
// Without it a failed case would be shown as raw bytes.
void PrintTo(const BreakCase& c, std::ostream* out) { *out << '"' << c.text << "\" in " << c.width; }
class Breaking : public EqualWidth, public testing::WithParamInterface<BreakCase> {};

TEST_P(Breaking, LinesEndWhereTheyMay) {
  EXPECT_EQ(Lines(GetParam().text, Ten(GetParam().width)), GetParam().lines);
}

// Two cases traced: in あいう。え three characters fit into 30, but 。 would begin the second line, so う
// goes down with it. 次の画面で許可してください。 has 14 characters and needs two lines of 100 in any case, so
// it breaks after the phrase 次の画面で, which gives 50 and 90, instead of filling the first line. Tags
// take no width, and one that stands at a break stays on the line above.
INSTANTIATE_TEST_SUITE_P(
    Texts, Breaking,
    testing::Values(BreakCase{"", 30, {""}}, BreakCase{"あいう", 30, {"あいう"}},
                    BreakCase{"あいうえお", 30, {"あいう", "えお"}},
                    BreakCase{"あ\nい\n", 30, {"あ\n", "い\n", ""}},
                    BreakCase{"ab cd ef", 50, {"ab cd ", "ef"}},        // a space may exceed the width
                    BreakCase{"a bcdefgh", 40, {"a ", "bcde", "fgh"}},  // a word longer than a line is cut
                    BreakCase{"GPSで歩く", 50, {"GPSで", "歩く"}}, BreakCase{"日本abc", 40, {"日本", "abc"}},
                    BreakCase{"あいう", 5, {"あ", "い", "う"}},  // too narrow for any character
                    BreakCase{"あいうえお", 0, {"あいうえお"}},
                    BreakCase{"あいう。え", 30, {"あい", "う。え"}},    // no line begins with 。
                    BreakCase{"アイウット", 30, {"アイ", "ウット"}},    // no line begins with ッ
                    BreakCase{"あい「う」", 30, {"あい", "「う」"}},    // no line ends with 「
                    BreakCase{"行くabc。次", 50, {"行く", "abc。次"}},  // abc and 。 stay together
                    BreakCase{"abcdef。", 60, {"abcde", "f。"}},        // no line begins with 。
                    BreakCase{"ab cdefgh」", 60, {"ab ", "cdefg", "h」"}},
                    // A line ends at the end of a phrase if that needs no additional line.
                    BreakCase{"次の画面で許可してください。", 100, {"次の画面で", "許可してください。"}},
                    BreakCase{"もう少し後からお試しください。", 100, {"もう少し後から", "お試しください。"}},
                    BreakCase{"すぐに使える「お試し」です。", 100, {"すぐに使える", "「お試し」です。"}},
                    BreakCase{"最大値が50増えて、550です。", 100, {"最大値が50増えて、", "550です。"}},
                    BreakCase{"町の中では、山へ行けません。", 100, {"町の中では、", "山へ行けません。"}},
                    BreakCase{"地図を切り替えましょう。", 100, {"地図を", "切り替えましょう。"}},
                    BreakCase{"画面からもう一度始めます。", 90, {"画面からもう一度", "始めます。"}},
                    BreakCase{"引き継ぐと、そのプレイヤーが使えます。",
                              100,
                              {"引き継ぐと、", "そのプレイヤーが", "使えます。"}},
                    // Words are cut only if there is no other place to break, even if that needs an
                    // additional line.
                    BreakCase{"歩いた道をふり返って。", 70, {"歩いた道を", "ふり返って。"}},
                    BreakCase{"名前の使い道です。", 60, {"名前の", "使い道です。"}},
                    BreakCase{"色はアイテムボックスで。", 100, {"色は", "アイテムボックスで。"}},
                    BreakCase{"ブロックが12個あります。", 80, {"ブロックが", "12個あります。"}},
                    BreakCase{"これ以上は持てません。", 100, {"これ以上は", "持てません。"}},
                    BreakCase{"次は「歩く」を押す。", 60, {"次は", "「歩く」を", "押す。"}},
                    BreakCase{"時間だけ見てください。", 80, {"時間だけ", "見てください。"}},
                    BreakCase{"アイテムがいっぱいです。", 80, {"アイテムが", "いっぱいです。"}},
                    BreakCase{"道が広がりました。", 70, {"道が", "広がりました。"}},
                    // Players write without kanji and commas.
                    BreakCase{"きょうはすごくあつかった", 80, {"きょうはすごく", "あつかった"}},
                    BreakCase{"このへんはねこがおおい", 70, {"このへんは", "ねこがおおい"}},
                    BreakCase{"たのしかった♪またはしろう", 80, {"たのしかった♪", "またはしろう"}},
                    BreakCase{"地図はhttps://a.jp/b", 140, {"地図は", "https://a.jp/b"}},
                    BreakCase{"See https://a.jp/help/new", 160, {"See ", "https://a.jp/", "help/new"}},
                    BreakCase{"Please try again.", 100, {"Please try ", "again."}},
                    BreakCase{"。。。。", 30, {"。。。", "。"}},  // no other break is possible
                    BreakCase{"<b>あい</b>う<color=#f00>えお</color>",
                              30,
                              {"<b>あい</b>う<color=#f00>", "えお</color>"}}));

// A line holds 20 characters here. "Never play while you" has exactly 20 and would leave 12 for
// the second line; a break before "you" gives 16 and 16.
TEST_F(EqualWidth, LinesAroundAMiddleAreAboutEquallyLong) {
  TextSettings settings = Ten(200);
  settings.anchor = TextAnchor::MiddleCenter;
  EXPECT_EQ(Lines("Never play while you are driving.", settings),
            (std::vector<std::string>{"Never play while ", "you are driving."}));
  // The long word has 22 characters with its full stop, so it can't be spared a cut. It fills a
  // line of 20 and leaves two, with no attempt at equal halves.
  EXPECT_EQ(Lines("An extraordinarylongword.", settings),
            (std::vector<std::string>{"An ", "extraordinarylongwor", "d."}))
      << "what has to be cut isn't cut more often";
  // Only the horizontal part of the anchor has changed, and the first line is filled to its 20
  // characters again.
  settings.anchor = TextAnchor::MiddleLeft;
  EXPECT_EQ(Lines("Never play while you are driving.", settings),
            (std::vector<std::string>{"Never play while you ", "are driving."}));
}

TEST_F(EqualWidth, EveryCharacterOfTheSourceKeepsItsPlace) {
  TextLayout layout;
  TextSettings settings = Ten(60);
  LayOutText("<color=#ff000080>あ</color>\nい<size=20>う</size>", settings, layout);
  // Tags and line feeds have entries of their own, which are invisible. An index into the source
  // is therefore also an index into the layout.
  ASSERT_EQ(layout.characters.size(), CountCharacters("<color=#ff000080>あ</color>\nい<size=20>う</size>"));
  // The opening tag takes the places 0 to 16, so あ is number 17.
  const LaidOutCharacter& a = layout.characters[17];
  EXPECT_TRUE(a.visible && a.coloured);
  // Red is in the lowest byte and alpha in the highest: ff, 00, 00, 80 become 0x800000ff.
  EXPECT_EQ(PackColour(a.colour), 0x800000ffu);
  EXPECT_EQ(
      std::count_if(layout.characters.begin(), layout.characters.end(), [](auto& c) { return c.visible; }),
      3);
  EXPECT_THAT(layout.size.x, FloatEq(30)) << "い at 10 and う at 20";
  // The greatest font size in a line sets its height: う at 20 doubles it, although い beside it has
  // 10.
  EXPECT_THAT(layout.lines[1].height, FloatEq(2 * layout.lines[0].height));
}

// A tag that is taken as such has no width, so the full count of characters proves that it stayed
// text. "a<b>b" measures 50 here; with a valid tag it would be 20.
TEST_F(EqualWidth, TagsThatMakeNoSenseStayText) {
  for (const char* text : {"a<b>b", "a</b>b", "<b><i>x</b>", "<size=x>a</size>", "<color=nocolour>a</color>",
                           "1 < 2", "<c>a</c>"}) {
    EXPECT_THAT(MeasureText(text, Ten()).x, FloatEq(CountCharacters(text) * 10)) << text;
  }
  EXPECT_THAT(MeasureText("<COLOR=red><b>x</b></COLOR>", Ten()).x, FloatEq(10));
  TextSettings plain = Ten();
  plain.richText = false;
  EXPECT_THAT(MeasureText("<b>x</b>", plain).x, FloatEq(80));
}

// The loop relies on the anchors having the values 0 to 8. In a box 100 wide, "ab" leaves 80 and
// "abcd" leaves 60, of which the pivot puts its share on the left: at .5 they start at 40 and 30.
TEST_F(EqualWidth, NineAnchorsPlaceTheText) {
  for (int i = 0; i < 9; ++i) {
    TextSettings settings = Ten(100);
    settings.extent.y = 100;
    settings.anchor = static_cast<TextAnchor>(i);
    TextLayout layout;
    LayOutText("ab\nabcd", settings, layout);
    const glm::vec2 pivot = PivotOf(settings.anchor);
    EXPECT_THAT(layout.lines[0].left, FloatEq(80 * pivot.x)) << i;
    EXPECT_THAT(layout.lines[1].left, FloatEq(60 * pivot.x)) << i;
    // Positions go down from 0 at the top of the box. Two lines take 24 of the 100, so a pivot of
    // 1 gives 0, one of .5 gives -38 and one of 0 gives -76.
    EXPECT_THAT(layout.lines[0].top, FloatNear(-(100 - 24) * (1 - pivot.y), .01f)) << i;
  }
}

TEST_F(EqualWidth, SpacesAtTheEndCount) {
  EXPECT_THAT(MeasureText(" ", Ten()).x, FloatEq(10));
  EXPECT_THAT(MeasureText("a  ", Ten()).x, FloatEq(30));
}

TEST(Colours, ReadHtmlNotations) {
  // The packed value holds alpha, blue, green and red from the highest byte to the lowest. A short
  // notation doubles its digits: #f80 is ff, 88, 00.
  const std::pair<const char*, std::uint32_t> cases[] = {{"#ff8000", 0xff0080ff},
                                                         {"#FF800040", 0x400080ff},
                                                         {"#f80", 0xff0088ff},
                                                         {"white", 0xffffffff},
                                                         {"Red", 0xff0000ff}};
  for (const auto& [text, packed] : cases) {
    // This has to stop the test on failure, since the next line dereferences the result.
    ASSERT_TRUE(ParseColour(text)) << text;
    EXPECT_EQ(PackColour(*ParseColour(text)), packed) << text;
  }
  for (const char* text : {"", "#", "#12345", "#gggggg", "ff8000", "whitish"})
    EXPECT_FALSE(ParseColour(text)) << text;
}

class RealFont : public testing::Test {
 protected:
  void SetUp() override {
    Font::Use(OpenSystemFont());
    TextLayout layout;
    TextSettings settings;
    settings.size = 24;
    LayOutText("日", settings, layout);
    // Glyph 0 is what a font shows for a character it doesn't have. A skip here leaves out the
    // body of the test, but TearDown still runs and takes the font away.
    if (layout.characters[0].glyph == 0) GTEST_SKIP() << "no Japanese font on this machine";
  }
  void TearDown() override { Font::Use(nullptr); }
};

TEST_F(RealFont, JapaneseIsEvenAndLatinIsProportional) {
  TextSettings settings;
  settings.size = 24;
  // Eight characters of 24 units: the comma and the full stop are as wide as a kanji.
  EXPECT_THAT(MeasureText("日本語のカナ、。", settings).x, FloatEq(8 * 24));
  EXPECT_LT(MeasureText("iiii", settings).x, MeasureText("WWWW", settings).x / 2);
  settings.pixelsPerUnit = 2;
  EXPECT_THAT(MeasureText("日本", settings).x, FloatEq(48)) << "in units, whatever the scale";
}

TEST_F(RealFont, EveryCharacterHasAGlyphOfItsOwn) {
  TextLayout layout;
  TextSettings settings;
  LayOutText("office が", settings, layout);  // a font may join ff or ffi in one glyph
  // Number 6 is the space, which has a place but nothing to show.
  for (std::size_t i : {0, 1, 2, 3, 4, 5, 7}) EXPECT_TRUE(layout.characters[i].visible) << i;
  EXPECT_FALSE(layout.characters[6].visible);
  const LaidOutCharacter& ga = layout.characters[7];
  const GlyphPicture picture = Font::Current().Draw(ga.glyph, ga.pixels, false);
  EXPECT_GT(picture.width, 10);
  // The initial 0 makes the sum an int, whatever the type of the alpha values.
  EXPECT_GT(std::accumulate(picture.alpha.begin(), picture.alpha.end(), 0), 5000) << "it has ink";
}

// The Japanese font has no glyphs for symbols and smileys.
TEST_F(RealFont, SymbolsAndSmileysShowAsTheyAre) {
  TextLayout layout;
  TextSettings settings;
  settings.size = 24;
  const auto draw = [&](const char* text) {
    LayOutText(text, settings, layout);
    return Font::Current().Draw(layout.characters[0].glyph, 24, settings.bold).alpha;
  };
  for (const bool bold : {false, true}) {
    settings.bold = bold;
    // Serves as the picture of a missing character. Ink alone wouldn't prove that a symbol was
    // found, so each one is also compared with this box, once in normal and once in bold type.
    const auto box = draw("\U000F0000");  // a private-use character, which no font contains
    for (const char* symbol : {"❤", "✨", "⭐", "😀", "🌸"}) {
      const auto drawn = draw(symbol);
      EXPECT_GT(std::accumulate(drawn.begin(), drawn.end(), 0), 5000) << symbol;
      EXPECT_NE(drawn, box) << symbol;
    }
  }
  LayOutText("あ❤\uFE0Fい", settings, layout);
  EXPECT_EQ(layout.characters[2].advance, 0) << "says only how to draw the heart";
  EXPECT_EQ(layout.characters[3].glyph, (LayOutText("い", settings, layout), layout.characters[0].glyph));
}

TEST_F(RealFont, MarksAndJoinedSymbolsKeepTheirShapes) {
  TextLayout layout;
  TextSettings settings;
  settings.size = 24;
  // Leaves its result in layout, which the checks after a call read.
  const auto drawn = [&](const char* text) {
    LayOutText(text, settings, layout);
    return std::count_if(layout.characters.begin(), layout.characters.end(),
                         [](const LaidOutCharacter& c) { return c.visible; });
  };
  // These are four characters, as the half-width marks stand alone: four times half of 24 units.
  EXPECT_EQ(drawn("ﾊﾟﾋﾞ"), 4);
  EXPECT_THAT(layout.size.x, FloatEq(4 * 12));
  // A flag is a pair of letters. A font may join them in one picture or show both, so the count
  // has only a lower bound.
  EXPECT_GE(drawn("🇯🇵"), 1);
  const float flag = layout.size.x;
  EXPECT_GT(flag, 10);
  // A character that was joined to its neighbour must not leave a gap.
  for (const LaidOutCharacter& c : layout.characters) EXPECT_TRUE(c.visible || c.advance == 0);
  drawn("👨\u200D👩");
  for (const LaidOutCharacter& c : layout.characters) EXPECT_TRUE(c.visible || c.advance == 0);
}

TEST(NoFont, TextShowsAsBoxes) {
  // The variable holds for the whole process and is removed as soon as the text is laid out, so
  // that later tests find the fonts of the machine.
  setenv("FONTCONFIG_FILE", std::filesystem::absolute(FIXTURES "/no_fonts.conf").c_str(), 1);
  EXPECT_EQ(OpenSystemFont(), nullptr);
  Font::Use(nullptr);
  TextLayout layout;
  LayOutText("日本", Ten(), layout);
  unsetenv("FONTCONFIG_FILE");
  EXPECT_THAT(layout.size.x, FloatEq(20));
  // Even after Use(nullptr) there is a current font, which measures and draws.
  EXPECT_GT(Font::Current().Draw(layout.characters[0].glyph, 24, false).width, 10);
  Font::Use(nullptr);
}

TEST(EqualWidthLabel, MeasuresLikeALabel) {
  const EqualWidthLabel label(100, 10);
  // The widest line counts: 20 for あい without its tags, 30 for abc. In the next line the tag isn't
  // closed, so its three characters count, too.
  EXPECT_THAT(label.Width("<b>あい</b>\nabc", label.Settings()), FloatEq(30));
  EXPECT_THAT(label.Width("<b>x", label.Settings()), FloatEq(40));
}

}  // namespace

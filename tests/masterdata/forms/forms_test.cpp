#include <gmock/gmock.h>

#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"

using namespace masterdata;
using testing::HasSubstr;

namespace {

// What a call complains about; empty when it doesn't.
std::string Complaint(const std::function<void()>& call) {
  try {
    call();
  } catch (const TableError& error) {
    return error.what();
  }
  return "";
}

const std::string kItems =
    "# comment\n"
    "id\tname"
    "TextId\ticonType\tspriteIndex\tillustId\tactionId\traceAtkValue\traceResistValue\tattrWind\n"
    "7\t-1\t127\t42\t43\tスキップ\\n\t0.5\t-2.25\t9\n"
    "\n"
    "8\t\t-128\n";
const std::string kRanks =
    "id\trank\trankExp\tlatitude\tplayerCircle\tvisit\treset\tremote\tmaxQmp\n"
    "1\t3\t9000000000\t35.68\t12.5\t1\t1\t0\t600\n";

template <class Row>
std::vector<std::string> Print(const std::vector<Row>& rows) {
  std::vector<std::string> lines;
  for (const Row& row : rows) lines.push_back(ToString(row));
  return lines;
}

TEST(TableForms, DownloadedAndShippedTablesGiveTheSameRows) {
  const auto items = ReadText<ItemData>(kItems);
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].actionId, "スキップ\n");
  EXPECT_EQ(items[1].iconType, -128);
  EXPECT_EQ(Print(ReadMessage<ItemData>(WriteMessage(items))), Print(items));
  EXPECT_EQ(Print(ReadLocal<ItemData>(WriteLocal(items))), Print(items));

  const auto ranks = ReadText<PlayerRank>(kRanks);
  EXPECT_EQ(ranks[0].rankExp, 9000000000);
  EXPECT_EQ(Print(ReadMessage<PlayerRank>(WriteMessage(ranks))), Print(ranks));
  EXPECT_EQ(Print(ReadLocal<PlayerRank>(WriteLocal(ranks))), Print(ranks));
}

// Bytes of one row, behind the row count.
template <class Row>
std::string RowBytes(const std::string& text) {
  return WriteLocal(ReadText<Row>(text)).substr(4);
}

TEST(LocalBinary, LaysRowsOutInTheirOwnOrderAndWidths) {
  const std::string item = RowBytes<ItemData>(kItems);
  EXPECT_EQ(item.substr(28, 1), "\x7F");
  EXPECT_EQ(item.substr(61, 8), std::string("\x2A\0\0\0\x2B\0\0\0", 8)) << "the picture follows the icon";
  const std::string rank = RowBytes<PlayerRank>(kRanks);
  EXPECT_EQ(rank.substr(100, 4), std::string("\0\1\1\0", 4)) << "account, visit, reset, remote";

  const std::string one = "id\n1\n";
  EXPECT_EQ(RowBytes<EfficacyDefine>(one).size(), 20u);
  EXPECT_EQ(RowBytes<EfficacyGroup>(one).size(), 26u);
  EXPECT_EQ(RowBytes<FieldEfficacyData>(one).size(), 28u);
  EXPECT_EQ(RowBytes<HarvestEarning>(one).size(), 56u);
  EXPECT_EQ(RowBytes<TextItem>("id\n7\n"), std::string("\7\0\0\0\0\0", 6));
  EXPECT_EQ(RowBytes<NgWord>("id\tword\n1\t" + std::string(200, 'a')).substr(4, 3),
            "\xC8\x01"
            "a");
}

TEST(LocalBinary, ChecksEveryLengthAgainstTheBytesThatAreLeft) {
  const std::string rows = WriteLocal(ReadText<NgWord>("id\tword\n1\tab\n2\tcd\n"));
  EXPECT_EQ(ReadLocal<NgWord>(rows + "more").size(), 2u);
  EXPECT_TRUE(ReadLocal<NgWord>(std::string(4, '\0')).empty());
  for (std::size_t size = 0; size < rows.size(); ++size) {
    EXPECT_THROW(ReadLocal<NgWord>(rows.substr(0, size)), TableError) << size;
  }
  const std::string one("\1\0\0\0\1\0\0\0", 8);
  EXPECT_THROW(ReadLocal<NgWord>("\xFF\xFF\xFF\x7F" + rows), TableError) << "two thousand million rows";
  EXPECT_THROW(ReadLocal<NgWord>("\xFF\xFF\xFF\xFF" + rows), TableError) << "less than none";
  EXPECT_THROW(ReadLocal<NgWord>(one + "\xFF\xFF\xFF\xFF\x0F"
                                       "a"),
               TableError)
      << "a text of 4 GB";
  EXPECT_THROW(ReadLocal<NgWord>(one + std::string(20, '\x80')), TableError) << "a length without end";
}

TEST(TableMessage, RefusesWhatDoesNotFit) {
  const std::string whole = WriteMessage(ReadText<EventBanner>("id\tplacement\n1\tachievement\n"));
  EXPECT_THROW(ReadMessage<EventBanner>(whole.substr(0, whole.size() - 1)), TableError);
  EXPECT_THROW(ReadMessage<EventBanner>("<html>502 Bad Gateway</html>"), TableError);
  EXPECT_TRUE(ReadMessage<EventBanner>("").empty());

  // A record with column 8, iconType, of 200, which takes two bytes.
  const std::string item = "\x0A\x05\x08\x01\x40\xC8\x01";
  EXPECT_THAT(Complaint([&] { ReadMessage<ItemData>(item); }), HasSubstr("iconType 200"));
}

TEST(TextForm, NamesThePlaceOfAMistake) {
  const std::pair<std::string, std::string> cases[] = {
      {"id\tnmae\n", "no column nmae"},
      {"id\tstart\n1\tsoon\n", "line 2, start: \"soon\""},
      {"id\n1\n3000000000\n", "line 3, id"},
      {"id\n1\t2\n", "line 2: 2 cells for 1 columns"},
      {"id\tbannerName\n\n1\ta\\b\n", "line 3: a backslash"},
  };
  for (const auto& [text, complaint] : cases) {
    EXPECT_THAT(Complaint([&] { ReadText<EventBanner>(text); }), HasSubstr(complaint));
  }
  EXPECT_THAT(Complaint([] { RequireReadColumns<ItemType>(TextTable("id\tkind1\tduplicate\n")); }),
              HasSubstr("column kind2 is missing"));
  EXPECT_EQ(ToString(ReadText<Appeal>("id\tisDefault\n5\t1\n")[0]),
            "Appeal id=5 textId=0 iconId=0 order=0 isDefault=True");
}

}  // namespace

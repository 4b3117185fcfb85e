#include <gmock/gmock.h>

#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"

using namespace masterdata;
using testing::HasSubstr;

namespace {

// Returns the error message of a call, or an empty string if it succeeds.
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

// Returns the bytes of a single row, without the row count before it.
template <class Row>
std::string RowBytes(const std::string& text) {
  return WriteLocal(ReadText<Row>(text)).substr(4);
}

struct Sample {
  std::int32_t id = 0;
  std::int8_t kind = 0;
  bool isOpen = false;
  Unread<std::int16_t> place;
  std::string name;
  std::int64_t area = 0;
};
BOOST_DESCRIBE_STRUCT(Sample, (), (id, kind, isOpen, place, name, area))

struct Word {
  std::int32_t id = 0;
  std::string word;
};
BOOST_DESCRIBE_STRUCT(Word, (), (id, word))

TEST(LocalBinary, LaysColumnsOutOneAfterTheOtherInTheirOwnWidths) {
  EXPECT_EQ(RowBytes<Sample>("id\tkind\tisOpen\tplace\tname\tarea\n7\t-1\t1\t258\tab\t1\n"),
            std::string("\7\0\0\0\xFF\1\2\1\2ab\1\0\0\0\0\0\0\0", 19));
  EXPECT_EQ(RowBytes<Word>("id\tword\n1\t" + std::string(200, 'a')).substr(4, 3),
            "\xC8\x01"
            "a");
}

// In table files, columns that were added later may be in another order than in the schema.
TEST(LocalBinary, KeepsThePlacesOfColumnsThatCameLater) {
  EXPECT_THAT(RowBytes<ItemData>(kItems), HasSubstr(std::string("\x2A\0\0\0\x2B\0\0\0", 8)))
      << "the picture follows the icon";
  EXPECT_THAT(RowBytes<PlayerRank>(kRanks), HasSubstr(std::string("\0\1\1\0", 4)))
      << "account, visit, reset, remote";
}

TEST(LocalBinary, ChecksEveryLengthAgainstTheBytesThatAreLeft) {
  const std::string rows = WriteLocal(ReadText<Word>("id\tword\n1\tab\n2\tcd\n"));
  EXPECT_EQ(ReadLocal<Word>(rows + "more").size(), 2u);
  EXPECT_TRUE(ReadLocal<Word>(std::string(4, '\0')).empty());
  for (std::size_t size = 0; size < rows.size(); ++size) {
    EXPECT_THROW(ReadLocal<Word>(rows.substr(0, size)), TableError) << size;
  }
  const std::string one("\1\0\0\0\1\0\0\0", 8);
  EXPECT_THROW(ReadLocal<Word>("\xFF\xFF\xFF\x7F" + rows), TableError) << "two thousand million rows";
  EXPECT_THROW(ReadLocal<Word>("\xFF\xFF\xFF\xFF" + rows), TableError) << "less than none";
  EXPECT_THROW(ReadLocal<Word>(one + "\xFF\xFF\xFF\xFF\x0F"
                                     "a"),
               TableError)
      << "a text of 4 GB";
  EXPECT_THROW(ReadLocal<Word>(one + std::string(20, '\x80')), TableError) << "a length without end";
}

TEST(TableMessage, RefusesWhatDoesNotFit) {
  const std::string whole = WriteMessage(ReadText<EventBanner>("id\tplacement\n1\tachievement\n"));
  EXPECT_THROW(ReadMessage<EventBanner>(whole.substr(0, whole.size() - 1)), TableError);
  EXPECT_THROW(ReadMessage<EventBanner>("<html>502 Bad Gateway</html>"), TableError);
  EXPECT_TRUE(ReadMessage<EventBanner>("").empty());

  // The record has the value 200 in column 8, iconType, which takes two bytes.
  const std::string item = "\x0A\x05\x08\x01\x40\xC8\x01";
  EXPECT_THAT(Complaint([&] { ReadMessage<ItemData>(item); }), HasSubstr("iconType 200"));
}

TEST(TextForm, NamesThePlaceOfAMistake) {
  const std::pair<std::string, std::string> cases[] = {
      {"id\tnmae\n", "line 1: EventBanner has no column nmae"},
      {"id\tstart\n1\tsoon\n", "line 2, start: \"soon\""},
      {"id\n1\n3000000000\n", "line 3, id"},
      {"id\n1\t2\n", "line 2: 2 cells for 1 columns"},
      {"id\tbannerName\n\n1\ta\\b\n", "line 3: a backslash"},
  };
  for (const auto& [text, complaint] : cases) {
    EXPECT_THAT(Complaint([&text = text] { ReadText<EventBanner>(text); }), HasSubstr(complaint));
  }
  const auto pack = [](const char* text) {
    return Complaint([=] { RequireWhole<ItemType>(TextTable(text)); });
  };
  EXPECT_EQ(pack("id\tkind1\tkind2\tduplicate\n1\t\t\t\n"), "");
  EXPECT_THAT(pack("#\nid\tkind1\tduplicate\n"), HasSubstr("line 2: the column kind2 is missing"));
  EXPECT_THAT(pack("id\tkind1\tkind2\tduplicate\n1\t10\t1\n"), HasSubstr("line 2: 3 cells for 4 columns"));
  EXPECT_EQ(ToString(ReadText<Appeal>("id\tisDefault\n5\t1\n")[0]),
            "Appeal id=5 textId=0 iconId=0 order=0 isDefault=True");
}

}  // namespace

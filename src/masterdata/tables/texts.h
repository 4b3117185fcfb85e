#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace masterdata {

// A text in both languages of the game, by number.
struct LanguageText {
  std::int32_t id = 0;
  std::string textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(LanguageText, (), (id, textJa, textEn))

// Every text that the other tables name by a text id.
struct TextData : LanguageText {};
BOOST_DESCRIBE_STRUCT(TextData, (LanguageText), ())

// The game's own texts, by name.
struct MessageLocal {
  std::string id, textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(MessageLocal, (), (id, textJa, textEn))

enum class MessageEventType : std::int8_t { Loading, Title, Field, RankUp };
enum class MessagePlatform : std::int8_t { Any, IOS, Android };
enum class TutorialKind : std::int8_t { None, Rank0, RemotePaint };

// An announcement for a moment of the game, a range of player ranks and a time.
struct Message {
  std::int32_t id = 0;        // kept in the save, so that nothing is shown twice
  std::int8_t eventType = 0;  // MessageEventType
  std::int8_t platform = 0;   // MessagePlatform
  std::string textJa, textEn;
  std::int32_t playerRankGte = 0, playerRankLte = 0;  // inclusive
  std::int8_t tutorialKind = 0;                       // TutorialKind that it starts
  std::int32_t start = 0, end = 0;                    // Unix seconds, inclusive; 0: open
};
BOOST_DESCRIBE_STRUCT(Message, (),
                      (id, eventType, platform, textJa, textEn, playerRankGte, playerRankLte, tutorialKind,
                       start, end))

enum class TermsType : std::int8_t { PredecessorMigration, TermsOfService };

struct Term {
  std::int32_t id = 0;
  std::int8_t type = 0;  // TermsType
  std::string textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(Term, (), (id, type, textJa, textEn))

}  // namespace masterdata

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

// The texts to which other tables refer by a text id.
struct TextData : LanguageText {};
BOOST_DESCRIBE_STRUCT(TextData, (LanguageText), ())

// A text that ships with the game, found by its name.
struct MessageLocal {
  std::string id, textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(MessageLocal, (), (id, textJa, textEn))

enum class MessageEventType : std::int8_t { Loading, Title, Field, RankUp };
enum class MessagePlatform : std::int8_t { Any, IOS, Android };
enum class TutorialKind : std::int8_t { None, Rank0, RemotePaint };

// An announcement that is shown at an event of the game, to players of certain ranks, during a period.
struct Message {
  std::int32_t id = 0;        // saved on the device, so that a message is shown only once
  std::int8_t eventType = 0;  // a value of MessageEventType
  std::int8_t platform = 0;   // a value of MessagePlatform
  std::string textJa, textEn;
  std::int32_t playerRankGte = 0, playerRankLte = 0;  // lowest and highest rank, inclusive
  std::int8_t tutorialKind = 0;                       // TutorialKind that the message starts
  std::int32_t start = 0, end = 0;                    // Unix seconds, inclusive; 0: no limit
};
BOOST_DESCRIBE_STRUCT(Message, (),
                      (id, eventType, platform, textJa, textEn, playerRankGte, playerRankLte, tutorialKind,
                       start, end))

enum class TermsType : std::int8_t { PredecessorMigration, TermsOfService };

struct Term {
  std::int32_t id = 0;
  std::int8_t type = 0;  // a value of TermsType
  std::string textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(Term, (), (id, type, textJa, textEn))

}  // namespace masterdata

#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace masterdata {

// The place of a help button in the game.
enum class HelpPlacement : std::int16_t {
  Terms,
  PrivacyPolicy,
  TradeLaw,
  PaymentLaw,
  Account,
  Achievement,
  BlockBonus,
  RemoteMode,
  Shop,
  ConvenientFunction,
  Option,
  StampRally,
  SpotDetail,
  PresentBox,
  PurchaseInfo,
  TakeOverAccount,
  PredecessorMigration,
  NoteList,
};
// The value that fills a field of the support form.
enum class FieldInputType : std::int8_t { PlayerId, PlayerName, Device, AppVersion, OS, OSDetail, Receipt };

// The help article that a button opens; the first row of a placement counts.
struct HelpArticle {
  std::int32_t id = 0;
  std::string articleId;
  std::int16_t placement = 0;  // a value of HelpPlacement
};
BOOST_DESCRIBE_STRUCT(HelpArticle, (), (id, articleId, placement))

// A custom field of the support form.
struct HelpField {
  std::int32_t id = 0;
  std::string fieldId;
  std::int8_t inputType = 0;  // a value of FieldInputType
  std::string defaultValue;   // sent if the game has no value for the field
};
BOOST_DESCRIBE_STRUCT(HelpField, (), (id, fieldId, inputType, defaultValue))

}  // namespace masterdata

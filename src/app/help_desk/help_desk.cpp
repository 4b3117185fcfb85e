#include "app/help_desk/help_desk.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/services/services.h"
#include "masterdata/tables/system.h"
#include "network/request/network_config.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/player_work.h"

namespace app {

using InputType = masterdata::FieldInputType;

namespace {

engine::HelpDesk& Desk() { return *engine::Services::Current().helpDesk; }

std::string PlayerName(const state::GameWork& work, HelpDesk::InquiryFrom from) {
  // Questions from the title screen don't name the player: the sender may be unable to log in, and may be
  // another person than the player who is stored on the device.
  if (from == HelpDesk::InquiryFrom::Title) return "【タイトルからの問い合わせのため未設定】";
  const auto* player = work.playerWork();
  return player != nullptr ? player->name() : "";
}

std::optional<std::string> ValueOf(const state::Game& game, InputType type, HelpDesk::InquiryFrom from) {
  const engine::DeviceFacts& device = engine::Services::Current().device->facts();
  const save::Account& account = game.save.account;
  switch (type) {
    case InputType::PlayerId:
      return account.playerId;
    case InputType::PlayerName:
      return PlayerName(game.work, from);
    case InputType::Device:
      return device.model;
    case InputType::AppVersion:
      return device.version;
    case InputType::OS:
      return "Linux";
    case InputType::OSDetail:
      return device.system;
    case InputType::Receipt:
      return account.receiptToken;
  }
  return std::nullopt;
}

std::string TagOf(HelpDesk::InquiryFrom from) {
  constexpr const char* kTags[] = {"タイトル", "オプション", "BAN警告ウィンドウ", "ロゴ表示"};
  return kTags[static_cast<int>(from)];
}

}  // namespace

void HelpDesk::Start(const std::string& url) {
  using network::NetworkConfig;
  Desk().SetUserLocale(engine::Services::Current().device->facts().language);
  Desk().Initialize(url, NetworkConfig::helpDeskApplicationId, NetworkConfig::helpDeskClientId);
}

void HelpDesk::ShowArticle(const std::string& id) { Desk().ShowArticle(id); }

void HelpDesk::ShowByPlacement(Placement placement) const {
  if (const auto article = game_.tables.GetHelpArticle(static_cast<int>(placement)))
    ShowArticle(article->articleId);
}

void HelpDesk::ShowHelp() { Desk().ShowHelpCenter(); }

void HelpDesk::ShowNews() const {
  // The category's number is too long for one constant of the tables, so two constants hold its digits.
  std::string digits;
  for (const char* name : {"ZENDESK_NEWS_CATEGORY_ID_1", "ZENDESK_NEWS_CATEGORY_ID_2"}) {
    const auto row = game_.tables.commonConstantDictionary().Find(name);
    if (!row) return;
    digits += std::to_string(row->parameter);
  }
  std::int64_t category = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), category);
  if (error == std::errc()) Desk().ShowCategory(category);
}

void HelpDesk::ShowInquiry(InquiryFrom from) const {
  std::map<std::string, std::string> fields;
  for (const auto& field : game_.tables.GetHelpFields()) {
    const auto value = ValueOf(game_, static_cast<InputType>(field->inputType), from);
    if (value) fields[field->fieldId] = value->empty() ? field->defaultValue : *value;
  }
  Desk().SetCustomFields(std::move(fields));
  Desk().ShowRequestForm({TagOf(from), "prod"});
}

}  // namespace app

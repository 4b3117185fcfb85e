#include "app/help_desk/help_desk.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/services/services.h"
#include "masterdata/store/database.h"
#include "network/request/network_config.h"
#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"

namespace app {

using masterdata::Database;

namespace {

engine::HelpDesk& Desk() { return *engine::Services::Current().helpDesk; }

// What the table HelpField can ask for.
enum class InputType { PlayerId, PlayerName, Device, AppVersion, System, SystemDetail, Receipt };

std::string PlayerName(HelpDesk::InquiryFrom from) {
  // A player may exist, but whoever asks from there can't get in.
  if (from == HelpDesk::InquiryFrom::Title) return "【タイトルからの問い合わせのため未設定】";
  const auto* game = state::GameWork::instance();
  const auto* player = game != nullptr ? game->playerWork() : nullptr;
  return player != nullptr ? player->name() : "";
}

std::optional<std::string> ValueOf(InputType type, HelpDesk::InquiryFrom from) {
  const engine::DeviceFacts& device = engine::Services::Current().device->facts();
  const auto& save = save::PlayerSave::instance().account;
  switch (type) {
    case InputType::PlayerId:
      return save.playerId;
    case InputType::PlayerName:
      return PlayerName(from);
    case InputType::Device:
      return device.model;
    case InputType::AppVersion:
      return device.version;
    case InputType::System:
      return "Linux";
    case InputType::SystemDetail:
      return device.system;
    case InputType::Receipt:
      return save.receiptToken;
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
  Desk().AuthenticateAnonymousIdentity();
}

void HelpDesk::ShowArticle(const std::string& id) { Desk().ShowArticle(id); }

void HelpDesk::ShowByPlacement(Placement placement) {
  const Database* tables = Database::instance();
  if (tables == nullptr) return;
  if (const auto article = tables->GetHelpArticle(static_cast<int>(placement)))
    ShowArticle(article->articleId);
}

void HelpDesk::ShowHelp() { Desk().ShowHelpCenter(); }

void HelpDesk::ShowNews() {
  const Database* tables = Database::instance();
  if (tables == nullptr) return ShowHelp();
  // The category's number is longer than a constant may be: its digits are spread over two.
  std::string digits;
  for (const char* name : {"ZENDESK_NEWS_CATEGORY_ID_1", "ZENDESK_NEWS_CATEGORY_ID_2"}) {
    const auto& constants = tables->commonConstantDictionary();
    const auto row = constants.Find(name);
    if (!row) return;
    digits += std::to_string(row->parameter);
  }
  std::int64_t category = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), category);
  if (error == std::errc()) Desk().ShowHelpCenter({category}, false);
}

void HelpDesk::ShowInquiry(InquiryFrom from) {
  std::map<std::string, std::string> fields;
  if (const Database* tables = Database::instance()) {
    for (const auto& field : tables->GetHelpFields()) {
      const auto value = ValueOf(static_cast<InputType>(field->inputType), from);
      if (value) fields[field->fieldId] = value->empty() ? field->defaultValue : *value;
    }
  }
  Desk().SetCustomFields(std::move(fields));
  Desk().ShowRequestForm({TagOf(from), "prod"});
}

}  // namespace app

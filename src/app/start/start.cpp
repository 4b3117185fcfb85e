#include "app/start/start.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>

#include "app/sound/cri_sound_manager.h"
#include "engine/scene/catalogue.h"
#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "network/request/app_info.h"
#include "network/request/network_config.h"
#include "network/services/accounts.h"
#include "network/services/players.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/save/user_data.h"
#include "ui/text/localize_manager.h"

namespace App {

using engine::Steps;
using engine::Until;
using Work::GameWorkUpdater;
using Work::UserData;

namespace {

constexpr char kNewPlayer[] = "あるく";

}  // namespace

Steps GameStart::Start() {
  engine::Instantiate("Texts", nullptr, [](engine::Object& o) {
    o.Add<UI::LocalizeManager>().m_TableFolder = MASTERDATA_FOLDER;
  });
  UserData::instance().Load();
  co_await ReadMeta();
  co_await LoadMasterData();
  CRISoundManager::instance().Initialize("DO.zad", {"CueSheet_System"});
  bool sounds = false;
  CRISoundManager::instance().Install([&] { sounds = true; });
  co_await Until{[&] { return sounds; }};
  co_await SignIn();
  co_await FindPlayer();
  bool done = false;
  std::make_shared<Network::Service::Login>()->Post(true, [&](const auto&) { done = true; });
  co_await Until{[&] { return done; }};
  Work::GameWork::instance()->InitializeWork();
  done = false;
  GameWorkUpdater::GetPlayer([&] { done = true; }, true);
  co_await Until{[&] { return done; }};
  engine::Instantiate("Field", nullptr, BuildField);
}

Steps GameStart::ReadMeta() {
  std::optional<Network::MetaData> meta;
  std::make_shared<Network::Meta>()->GetData([&](const auto& data) { meta = data; });
  co_await Until{[&] { return meta.has_value(); }};
  Network::NetworkConfig::SetEnvironemnt(*meta, 374);
}

Steps GameStart::LoadMasterData() {
  m_Local = std::make_unique<Data::FolderSource>(MASTERDATA_FOLDER);
  Data::Database::Create(
      {m_Server, *m_Local, [] { return General::TimeManager::instance()->GetUnixTime(); }});
  Data::Database::instance()->LoadMasterData();
  co_await Until{[] { return Data::Database::instance()->ready(); }};
}

Steps GameStart::SignIn() {
  const auto& user = UserData::instance();
  if (!user.accountId.empty() && !user.accountSecretKey().empty()) co_return;
  const auto provider = AccountProvider::Factory::Create(*this);
  co_await Until{[&] { return provider->Finished(); }};
  bool done = false;
  std::make_shared<Network::Service::Users>()->RegisterAccount([&](const auto&) { done = true; });
  co_await Until{[&] { return done; }};
}

// The account's latest player, or a new one.
Steps GameStart::FindPlayer() {
  auto& user = UserData::instance();
  if (!user.playerId.empty() && !user.secretKey().empty()) co_return;
  bool done = false;
  GameWorkUpdater::CreatePlayer(
      kNewPlayer, std::nullopt, "", [&](const std::string&) { done = true; },
      [&](auto) { spdlog::error("no player could be made"); });
  co_await Until{[&] { return done; }};
}

std::string GameStart::AccountId() const { return UserData::instance().accountId; }

void GameStart::OnSuccess(const AccountProvider::IProvider& provider) {
  auto& user = UserData::instance();
  user.accountId = provider.AccountId();
  user.accountProvider = provider.Name();
  user.Save();
}

}  // namespace App

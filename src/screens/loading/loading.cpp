#include "screens/loading/loading.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>

#include "app/analytics/analytics.h"
#include "app/boot/app_manager.h"
#include "app/boot/await.h"
#include "app/boot/downloader.h"
#include "app/boot/full_disk.h"
#include "app/links/dynamic_link_handler.h"
#include "app/sound/sound_manager.h"
#include "app/system_ui/system_ui.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/files/files.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "framework/cache/file_cache.h"
#include "masterdata/tables/texts.h"
#include "network/request/app_info.h"
#include "network/request/network_window.h"
#include "network/services/accounts.h"
#include "save/account.h"
#include "save/data_versions.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "save/settings.h"
#include "screens/destinations/start.h"
#include "screens/notes/note_changes.h"
#include "screens/notes/refused_words_window.h"
#include "screens/title/game_face.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/full_download_window.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace screens {

using engine::Steps;
using engine::Until;
using framework::FileCache;
using ui::FullDownloadWindow;

namespace {

constexpr double kPatience = 3;  // seconds without an answer until the player is told
constexpr char kDownload[] = "SYSTEM_DOWNLOAD", kNoAnswer[] = "SYSTEM_WAIT_FOR_SERVER";

// Returns the build number that is compared with the server's releases: the fourth part of the version. An
// unreadable version counts as older than all releases, an empty one as newer.
int MetaVersion() {
  constexpr int kNewest = 99999;
  if (const int forced = app::AppManager::instance()->forceUseClientVersion; forced > 0) return forced;
  const std::string& version = network::AppInfo::fullVersion();
  if (version.empty()) return kNewest;
  int build = 0;
  if (std::sscanf(version.c_str(), "%*[^.].%*[^.].%*[^.].%d", &build) != 1) return 0;
  return build > 0 ? build : kNewest;
}

// Returns the message for an account that can't be saved, because the disk is full.
std::string UnsavedText() {
  const engine::FullFolder folder{engine::Services::Current().folders.data};
  return app::FullDisk::TextOf(engine::FullFolders::First().value_or(folder));
}

}  // namespace

void LoadingScreen::OnCreate() {
  app::AppManager::instance()->InitializeGame();
  app::SystemUI::instance()->SetVisibleConnectingIcon(false);  // the progress bar replaces the icon
  save_.Load();
  if (const std::string& token = app::AppManager::instance()->pushToken;
      !token.empty() && save_.account.pushToken.empty()) {
    save_.account.pushToken = token;
    save_.account.Save();
  }
  engine::Services::Current().device->KeepAwake(!save_.settings.autoSleep);
}

void LoadingScreen::OnDestroy() {
  FullDownloadWindow::DestroyInstance();
  if (auto* ui = app::SystemUI::instance()) ui->SetVisibleConnectingIcon(true);
  Screen::OnDestroy();
}

void LoadingScreen::SetUp() {
  m_Progress->Add<engine::CanvasGroup>().recolouring = &m_Face->night;
  if (app::AppManager::instance()->loadAssetBundleAll) ShowFullDownload();
  Run(Start());
}

// Places the progress where the title screen will have its buttons.
void LoadingScreen::Arrange() {
  m_Face->player = save_.account.playerId.empty() ? std::nullopt : std::optional(GameFace::Player());
  m_Face->places().controls.Take(engine::RectOf(*m_Progress));
}

void LoadingScreen::ShowMessage(const std::string& id) { messageId_ = id; }

// Chooses the message. A full disk comes first, because nothing continues until there is room. The message is
// hidden while a window shows what the server has answered. The one about the data is hidden behind any
// window: it either shows the progress itself, or opens when the data is ready.
void LoadingScreen::OnUpdate() {
  Arrange();
  const auto fullDisk = app::FullDisk::Text();
  const bool isTold = network::NetworkWindow::instance()->showWindow() ||
                      (!fullDisk && messageId_ == kDownload && ui::Dialog::IsAnyOpen());
  m_TextMessage->object().SetActive(!isTold);
  m_TextMessage->SetText(fullDisk.value_or(ui::ClientText(messageId_)));
  m_WayOut->SetActive(!isTold && !fullDisk && messageId_ == kNoAnswer);
}

void LoadingScreen::SetLoading(int numerator, int denominator) {
  if (auto* window = isFullDownload_ ? FullDownloadWindow::instance() : nullptr)
    return window->SetDownloadProgress(numerator, denominator);
  m_SliderLoading->SetRange(0, static_cast<float>(std::max(denominator, 1)));
  m_SliderLoading->SetSilently(static_cast<float>(numerator));
  m_TextLoading->SetText(denominator > 0 ? fmt::format("{}/{}", numerator, denominator) : "");
}

Steps LoadingScreen::Start() {
  game.work.FinalizeWork();
  ShowMessage(kDownload);
  SetLoading(0, 0);
  app::SoundManager::instance().SetVolume(app::SoundManager::Category::SE, save_.settings.seVolume);
  app::SoundManager::instance().SetVolume(app::SoundManager::Category::BGM, save_.settings.bgmVolume);
  co_await app::Downloader::instance()->Create();
  co_await Until{[] { return !app::DynamicLinkHandler::IsPending(); }};
  co_await ReadMeta();
  co_await PurgeCache();
  co_await LoadData();
  co_await ShowFieldMessages();
  co_await SignIn();
  engine::Services::Current().analytics->SetUserId(save_.account.playerId);
  game.work.InitializeWork();
  MoveOn(Title{.isValidPlayer = !save_.account.playerId.empty(), .face = m_Face});
}

// Sends a request and waits for its answer without a time limit. After a while, the player reads that the
// server doesn't answer.
Steps LoadingScreen::Ask(const std::function<void(OnAnswer done)>& request) {
  const auto isAnswered = std::make_shared<bool>(false);
  {
    const network::Wait::Scope scope(std::make_shared<network::Wait>());
    request([isAnswered] { *isAnswered = true; });
  }
  co_await Until{[isAnswered, late = engine::RealTime() + kPatience] {
    return *isAnswered || engine::RealTime() >= late;
  }};
  if (*isAnswered) co_return;
  const std::string before = std::exchange(messageId_, kNoAnswer);
  co_await Until{[isAnswered] { return *isAnswered; }};
  messageId_ = before;
}

Steps LoadingScreen::ReadMeta() {
  co_await Ask([&versions = save_.versions](auto done) {
    std::make_shared<network::Meta>()->GetData([&versions, done](const network::MetaData& meta) {
      try {
        const auto line = network::NetworkConfig::SetEnvironment(meta, MetaVersion());
        network::NetworkConfig::RequireAddresses();
        versions.masterDataVersion = line.masterData;
        versions.assetBundleVersion = std::to_string(line.assetBundleVersion());
        versions.soundVersion = std::to_string(line.soundDataVersion());
        versions.mapDataVersion = line.maps;
        done();
      } catch (const network::OldBuild&) {
        network::ErrorInfo error;
        error.message = ui::ClientText("SYSTEM_UPDATE_REQUIRED");
        network::NetworkWindow::instance()->Entry(error, network::NetworkWindow::Type::AppVersion);
      }
    });
  });
}

Steps LoadingScreen::PurgeCache() {
  const bool master = save_.versions.isMasterDataVersionChanged(),
             map = save_.versions.isMapDataVersionChanged();
  if (master) FileCache::ClearCacheByPartitionId("master");
  if (map) FileCache::ClearCacheByPartitionId("map");
  FileCache::ClearCacheByPartitionId("myTiles");  // these tiles may be outdated, or belong to another player
  if (master || map) save_.versions.UpdateCacheDataVersion();
  co_await app::Downloader::instance()->WaitCache();
}

Steps LoadingScreen::LoadData() {
  app::Downloader& downloader = *app::Downloader::instance();
  downloader.LoadFirst();
  co_await Until{[&] { return downloader.IsFirstLoaded(); }};
  {
    const network::Wait::Scope scope(std::make_shared<network::Wait>());
    downloader.StartLoadingData();
  }
  while (!downloader.IsDataLoaded()) {
    const bool isStuck = framework::ConnectionManager::instance()->HasRetries();
    ShowMessage(isStuck ? kNoAnswer : kDownload);
    SetLoading(downloader.loadedCount(), downloader.totalCount());
    co_await engine::NextFrame{};
  }
  SetLoading(downloader.totalCount(), downloader.totalCount());
  if (auto* window = FullDownloadWindow::instance())
    window->SetState(FullDownloadWindow::State::CompleteFullDownload);
  co_await Until{[this] { return !isFullDownload_; }};
}

// Shows the full download that was requested in the settings. The player can stop it, and play with the files
// that are already there.
void LoadingScreen::ShowFullDownload() {
  isFullDownload_ = true;
  m_SliderLoading->object().SetActive(false);
  FullDownloadWindow::Show({.interruption =
                                [] {
                                  app::AppManager::instance()->loadAssetBundleAll = false;
                                  app::AppManager::instance()->HotReset();
                                },
                            .close =
                                [this] {
                                  isFullDownload_ = false;
                                  FullDownloadWindow::instance()->SetState(FullDownloadWindow::State::End);
                                }},
                           FullDownloadWindow::State::DLProgress);
}

// Shows a message and waits until the player has closed it.
Steps LoadingScreen::ShowFieldMessage(std::string text) {
  co_await app::Await([&text](auto onClosed) { ui::FieldMessageDialog::Show(text, onClosed); });
}

// Shows messages that every player has to read once.
Steps LoadingScreen::ShowFieldMessages() {
  while (const auto file = engine::TakeSetAside()) {
    co_await ShowFieldMessage(
        ui::TextTag::ReplaceValue(ui::ClientText("SYSTEM_FILE_SET_ASIDE"), file->string()));
  }
  constexpr int kType = static_cast<int>(masterdata::MessageEventType::Loading);
  for (const auto& message : game.tables.GetMessage(kType, save_.progress.playerRank())) {
    if (save_.progress.CheckMessageHistory(message->id)) continue;
    lastShownMessage_ = ui::LocalizeManager::instance()->GetLanguageText(*message);
    co_await ShowFieldMessage(lastShownMessage_);
    save_.progress.SetMessageHistory(message->id);
  }
}

// Logs the player in, and shows the unsent texts of a player who has left this device.
Steps LoadingScreen::SignIn() {
  save::Account& account = save_.account;
  const std::string before = account.playerId, key = account.accountSecretKey();
  do {
    isUnknown_ = false;
    co_await RegisterAccount();
    co_await FindPlayer();
    if (!isUnknown_ && !account.playerId.empty()) co_await Login();
  } while (isUnknown_);

  co_await TellWhoLeft(before, account.accountSecretKey() == key);
  co_await ShowUnsentWords();
}

Steps LoadingScreen::TellWhoLeft(const std::string& before, bool isSameAccount) {
  save::Account& account = save_.account;
  const std::string lost = account.lostPlayerId;
  if (lost.empty()) co_return;
  // Who has moved to another folder was lost before this start.
  const bool isAnyHere = !account.playerId.empty(),
             isUnknown = !isAnyHere && (hasBegunAnew_ || lost == before);
  if (isAnyHere || isUnknown) {  // if not, the title offers a way back
    account.lostPlayerId.clear();
    account.Save();
  }
  if (lost == account.playerId) {
    save_.progress.SetCelebratedRank(-1);  // the ranks reached in another folder were celebrated there
    co_return;
  }
  if (isUnknown) co_await ShowFieldMessage(ui::ClientText("SYSTEM_PLAYER_UNKNOWN"));
  // Another player was taken over, but the answer hasn't reached the game. In another world, the account has
  // another player, too, and another key.
  if (isAnyHere && lost == before && isSameAccount)
    co_await ShowFieldMessage(ui::ClientText("TAKE_OVER_SUCCESS"));
}

// Shows once what a player who has left hadn't sent.
Steps LoadingScreen::ShowUnsentWords() {
  save::Account& account = save_.account;
  if (account.unreadPlayerId.empty()) co_return;
  const bool isBack = account.unreadPlayerId == account.playerId;
  if (const std::string words = isBack ? "" : UnsentWords(account.unreadPlayerId); !words.empty()) {
    co_await app::Await(
        [&](auto onRead) { RefusedWordsWindow::Show(ui::ClientText("SYSTEM_WORDS_LEFT"), words, onRead); });
  }
  account.unreadPlayerId.clear();
  account.Save();
}

// Returns a handler for an account or player that the server doesn't know: it forgets them, and signing in
// starts again. This works only once; if the server doesn't know the new account either, that is an error
// like any other.
network::services::OnCode LoadingScreen::BeginAnew(std::function<void()> done) {
  if (hasBegunAnew_) return nullptr;
  return [this, done = std::move(done)](const std::string& code) {
    isUnknown_ = hasBegunAnew_ = true;
    if (code == network::NetworkError::NOT_FOUND_PLAYER) {
      save_.account.RevokePlayerSecret();  // the account may have another player
    } else {
      save_.account.ForgetAccount();
    }
    done();
  };
}

Steps LoadingScreen::RegisterAccount() {
  if (!save_.account.accountId.empty() && !save_.account.accountProvider.empty() &&
      !save_.account.accountSecretKey().empty()) {
    app::Analytics::SetUserPropertyAccountProvider(save_.account.accountProvider);
    co_return;
  }
  for (;; co_await engine::NextFrame{}) {
    authProvider_ = network::AccountProvider::Factory::Create(*this);
    co_await Until{[this] { return authProvider_->Finished(); }};
    if (authProvider_->Error().empty() && !authProvider_->AccountId().empty()) break;
    const std::string text = authProvider_->Error().empty() ? lastShownMessage_ : UnsavedText();
    if (!text.empty()) co_await ShowFieldMessage(text);
  }
  co_await Ask([this](auto done) {
    std::make_shared<network::services::Users>(save_.account)->RegisterAccount([done](const auto&) {
      done();
    });
  });
  app::Analytics::LogSignUp(save_.account.accountProvider);
  app::Analytics::SetUserPropertyAccountProvider(save_.account.accountProvider);
}

// Takes the latest player of the account.
Steps LoadingScreen::FindPlayer() {
  if (!save_.account.playerId.empty() && !save_.account.secretKey().empty()) co_return;
  co_await Ask([this](auto done) {
    const auto take = [done, &account = save_.account](const auto& list) {
      account.RevokePlayerSecret();
      const auto latest = std::ranges::max_element(
          list.players, {}, [](const auto& player) { return std::pair(player.createAtMsec, player.id); });
      if (latest != list.players.end()) {
        account.playerId = latest->id;
        account.SetSecretKey(latest->secretKey);
        account.Save();
      }
      done();
    };
    std::make_shared<network::services::Users>(save_.account)->GetPlayers(take, BeginAnew(done));
  });
}

Steps LoadingScreen::Login() {
  save_.account.initialized = true;
  ShowMessage("SYSTEM_GAME_START");
  co_await Ask([this](auto done) {
    const auto finish = [done, &account = save_.account](const auto&) {
      app::Analytics::LogLogin(account.accountProvider);
      done();
    };
    std::make_shared<network::services::Login>(save_.account)->Post(true, finish, BeginAnew(done));
  });
}

// ---- Signing in

std::string LoadingScreen::AccountId() const { return save_.account.accountId; }

void LoadingScreen::OnSuccess(const network::AccountProvider::IProvider& provider) {
  save_.account.accountId = provider.AccountId();
  save_.account.accountProvider = provider.Name();
  save_.account.idToken = provider.IdToken();
  save_.account.Save();
}

void LoadingScreen::OnCancel(const network::AccountProvider::IProvider&) {
  save_.account.accountId = save_.account.accountProvider = save_.account.idToken = "";
  save_.account.Save();
}

}  // namespace screens

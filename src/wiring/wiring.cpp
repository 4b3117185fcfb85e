#include "wiring/wiring.h"

#include <unistd.h>

#include "app/analytics/analytics.h"
#include "app/boot/app_manager.h"
#include "app/boot/busy_sign.h"
#include "app/help_desk/help_desk.h"
#include "app/purchases/test_purse.h"
#include "app/resources/texture_loader.h"
#include "app/sound/player_actions.h"
#include "app/sound/sound_manager.h"
#include "engine/services/services.h"
#include "field/look/game_pictures.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/cache/file_cache.h"
#include "framework/http/client.h"
#include "framework/http/curl_plugin.h"
#include "framework/location/gps_manager.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/services/downloads.h"
#include "network/services/game_hooks.h"
#include "network/services/late_answers.h"
#include "save/account.h"
#include "screens/account/taking_over_account.h"
#include "screens/achievements/achievement_screen.h"
#include "screens/costumes/skin_selection_screen.h"
#include "screens/home/home_screen.h"
#include "screens/inbox/inbox_screen.h"
#include "screens/loading/loading.h"
#include "screens/map_scene/map_scene.h"
#include "screens/note_list/note_list_screen.h"
#include "screens/notes/note_changes.h"
#include "screens/notes/note_window.h"
#include "screens/option_setting/option_setting_screen.h"
#include "screens/player_creation/player_creation_screen.h"
#include "screens/rallies/stamp_rally_screen.h"
#include "screens/rallies/stamp_rally_spots_screen.h"
#include "screens/shops/shop_screen.h"
#include "screens/spots/spot_detail_screen.h"
#include "screens/start/startup_screen.h"
#include "screens/status/player_status_screen.h"
#include "screens/title/title_screen.h"
#include "screens/treasure_box/box_screen.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/shop_offers.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/network_dialogs.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/dialogs/templates.h"
#include "ui/efficacies/efficacy_detail.h"
#include "ui/field_dialogs/templates.h"
#include "ui/items/item_detail.h"
#include "ui/logs/ui_initializer.h"
#include "ui/pickers/templates.h"
#include "ui/productions/templates.h"
#include "ui/text/text_tag.h"
#include "ui/widgets/hooks.h"

namespace wiring {

network::Hooks::Location LocationOfPlayer(const field::Map& map) {
  const auto* gps = framework::GPSManager::instance();
  if (gps == nullptr || !gps->location()) return {};  // while the receiver is silent, the last place counts
  return {.position = map.centre ? map.centre->playerLocation() : std::nullopt, .time = gps->time()};
}

namespace {

// What joins the layers leads to the game, and ends with it.
struct Joints : engine::Component {
  ~Joints() override {
    network::hooks = {};
    network::services::gameHooks = {};
    ui::hooks = {};
    framework::Client::Use(nullptr);
  }
};

void ConnectNetwork(const app::Options& options, state::Game& game, const field::Map& map) {
  network::NetworkConfig::metaEndpointPrefix = options.server;
  network::NetworkConfig::storeEndpoint = options.server + "/store";
  framework::Client::Use(std::make_unique<framework::CurlPlugin>());
  framework::FileCache::SetLocation({engine::Services::Current().folders.cache});
  network::hooks = {.account = &game.save.account,
                    .location = [&map] { return LocationOfPlayer(map); },
                    .language = ui::LocalizeManager::LanguageCode,
                    .clientText = ui::ClientText,
                    .showDialog = ui::ShowNetworkDialog,
                    .clearDialogs = ui::ClearNetworkDialogs,
                    .hotReset = [] { app::AppManager::instance()->HotReset(); },
                    .readLateAnswer = network::services::ReadLateAnswer};
  network::services::gameHooks = {
      .reflectBadgeCount = [&game](const auto& badge) { game.work.badges().Reflect(badge); },
      .showMessage =
          [](const std::string& message) {
            ui::NetworkErrorWindow::ShowWithoutCode(message, ui::NetworkErrorWindow::WindowType::OK, nullptr);
          },
      .serverText = [](int id) { return ui::LocalizeManager::instance()->GetServerText(id); },
      .onNoteSaved = [&map](const auto& note) { screens::PutNoteOnMap(map, note); },
      .onNoteDeleted = [&map](const auto& note) { screens::TakeNoteOffMap(map, note); },
      // Updates how often the player has bought each product, because this purchase may have reached the
      // limit.
      .onThingBought = [&game] { game.work.shopOffers().FetchThings([] { ui::Waiting::onAnswer.Raise(); }); },
      .placeOfBlock = screens::NearestNames};
}

void ConnectStore(const masterdata::Database& tables) {
  auto& services = engine::Services::Current();
  services.store =
      std::make_shared<engine::Store>(app::DesktopShop(tables), services.folders.state / "purchases.json");
}

// Copies the address of a page to the clipboard and tells the player. Used where no browser can open the
// page.
void ShowAddress(const std::string& url) {
  engine::Services::Current().device->SetClipboard(url);
  const char* why = geteuid() == 0 ? "SYSTEM_NO_BROWSER_FOR_ROOT" : "SYSTEM_NO_BROWSER";
  ui::MessageBox::Show(ui::TextTag::ReplaceValue(ui::ClientText(why), ui::TextTag::Literal(url)),
                       ui::ClientText("SYSTEM_DIALOG_INFORMATION"));
}

void TellDetails(const std::filesystem::path& file, std::function<void()> then) {
  std::string text = ui::ClientText("SYSTEM_INQUIRY_DETAILS");
  if (!file.empty()) {
    text += "\n\n" + ui::TextTag::ReplaceValue(ui::ClientText("SYSTEM_INQUIRY_FILE"),
                                               ui::TextTag::Literal(file.string()));
  }
  ui::MessageBox::Parameter look = ui::MessageBox::kDefault;
  look.textIdYes = "SYSTEM_BUTTON_NEXT";
  look.textIdNo = "SYSTEM_BUTTON_BACK";
  ui::MessageBox::ShowYesNo(text, ui::ClientText("SYSTEM_BUTTON_INQUIRY"), std::move(then), nullptr, look);
}

void LoadPicture(ui::GamePicture::Kind kind, const std::string& name, ui::Hooks::OnTexture onLoaded) {
  using app::TextureLoader;
  using enum TextureLoader::TextureKind;
  static constexpr TextureLoader::TextureKind kKinds[] = {
      IconItems,    IconItemImages, IconSkins,         IconCharacters, IconBlock,
      IconSpotLogo, IconAppeals,    IconMonsterImages, EventBanner,    IconShopBanner};
  const bool dependsOnScreen = kind != ui::GamePicture::Kind::SpotLogo;  // logos are kept for all screens
  TextureLoader::instance()->Load(
      TextureLoader::GetFullPath(name, kKinds[static_cast<int>(kind)]),
      [onLoaded = std::move(onLoaded)](const auto&, const auto& texture) { onLoaded(texture); },
      dependsOnScreen);
}

void LoadWebPicture(const std::string& address, ui::Hooks::OnTexture onLoaded) {
  std::make_shared<network::services::WebImage>()->Request(
      address, [onLoaded](const auto&, const auto& texture) { onLoaded(texture); },
      [onLoaded] { onLoaded(nullptr); });
}

void ConnectInterface(const app::Options& options, const state::Game& game) {
  engine::Services::Current().device->onNoBrowser = ShowAddress;
  engine::Services::Current().helpDesk->onDetails = TellDetails;
  app::HelpDesk::Start(options.server + "/help");
  const app::HelpDesk desk(game);
  ui::hooks = {.playSound = [](const std::string& id) { app::SoundManager::instance().Play(id); },
               .playSoundAt = [](auto& id, auto& place) { app::SoundManager::instance().Play(id, place); },
               .loadPicture = LoadPicture,
               .loadWebPicture = LoadWebPicture,
               .showNews = [desk] { desk.ShowNews(); },
               .showInquiry = [desk] { desk.ShowInquiry(app::HelpDesk::InquiryFrom::BanWindow); }};
}

void ConnectStatistics(state::GameWork& work) {
  work.onRankReached.Add([](std::int32_t rank, bool isNews) {
    app::Analytics::SetUserPropertyPlayerRank(rank);
    if (isNews) app::Analytics::LogRankup(rank);
  });
  work.onWalkStonesEarned.Add(app::Analytics::LogEarnVirtualCurrency);
  work.onWalkStonesSpent.Add(app::Analytics::LogSpendVirtualCurrency);
  work.onCheckin.Add(app::Analytics::LogCheckinSpot);
}

void ConnectSounds(state::GameWork& work) {
  work.onItemUsed.Add([](std::int32_t itemId) { app::PlayerActions::instance()->PlayItemSound(itemId); });
}

void AddTemplates(state::Game& game, field::Map& map) {
  auto& catalogue = engine::Catalogue::Current();
  catalogue.AddTemplate("Scenes/Default", [](engine::Object&) {});  // an empty scene below the loading screen
  field::AddGamePictures();
  ui::AddDialogTemplates();
  app::AddTestPurse();
  ui::AddItemTemplates(game);
  ui::AddFieldDialogTemplates(game);
  ui::AddProductionTemplates();
  ui::AddEfficacyTemplates();
  ui::AddDateTimeWindows();
  ui::AddPictureWindow();
  catalogue.AddTemplate("Prefabs/UI/Connecting", [](engine::Object& sign) {
    app::BuildBusySign(sign);
    engine::RectOf(sign).SetAnchors({1, 1});
    engine::RectOf(sign).SetAnchoredPosition(glm::vec2(-48, -384));  // beside the buttons of the map
  });
  screens::AddLoadingScreen(game, map);
  screens::AddTitleScreen(game, map);
  screens::AddStartScreens(game, map);
  screens::AddPlayerCreationScreen(game, map);
  screens::AddHomeScreen(game, map);
  screens::AddNoteWindows();
  screens::AddNoteListScreen(game, map);
  screens::AddOptionSettingScreen(game, map);
  screens::AddAccountTemplates(game);
  screens::AddMapScene(game, map);
  screens::AddSpotDetailScreen(game, map);
  screens::AddStampRallyScreen(game, map);
  screens::AddStampRallySpotsScreen(game, map);
  screens::AddAchievementScreen(game, map);
  screens::AddPlayerStatusScreen(game, map);
  screens::AddSkinSelectionScreen(game, map);
  screens::AddBoxScreens(game, map);
  screens::AddInboxScreens(game, map);
  screens::AddShopScreens(game, map);
}

}  // namespace

void ConnectLayers(const app::Options& options, state::Game& game, field::Map& map) {
  game.object().Add<Joints>();
  ConnectNetwork(options, game, map);
  ConnectInterface(options, game);
  ConnectSounds(game.work);
  game.work.onRefreshed.Add([] { ui::Waiting::onAnswer.Raise(); });  // open screens show the new values
  ConnectStatistics(game.work);
  ConnectStore(game.tables);
  AddTemplates(game, map);
}

}  // namespace wiring

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/services/sensors.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_visits.h"
#include "field/effects/effect_manager.h"
#include "field/entities/things/criterion_box_manager.h"
#include "field/labels/paint_percent_manager.h"
#include "field/labels/taken_places.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_manager.h"
#include "field/regions/region_block_manager.h"
#include "field/walk/speed_checker.h"
#include "field/world/world_ground.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/blocks.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/players.h"
#include "network/request/network_window.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "save/settings.h"
#include "screens/destinations/player.h"
#include "screens/destinations/rallies.h"
#include "screens/destinations/shops.h"
#include "screens/home/home_screen.h"
#include "screens/progress/progress_row.h"
#include "server/painting.h"
#include "server/regions.h"
#include "server/way_gains.h"
#include "state/game/reading/reading.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/home_state.h"
#include "state/game/session/range_paint.h"
#include "state/game/session/shop_offers.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/lessons.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/logs/information_log_manager.h"
#include "ui/text/text_tag.h"

// Tests the map when something goes wrong, or comes at an unusual moment.
namespace wiring {
namespace {

using server::Fault;

struct HomeTest : OnTheMap {
  // Returns a blank block that can be tapped in its middle. At the edge, that may lie in a tile that isn't
  // loaded.
  std::string FindFarBlock() {
    std::string id;
    game.RunUntil([&] {
      game.Press();
      game.map->city->ForEachBlock([&](const field::CityBlock& block) {
        if (block.canCommunicate() && !block.visited() && !block.selected() &&
            game.map->city->visits().Overlaps(block.uniqId(), block.position(), 0))
          id = block.uniqId();
      });
      return !id.empty();
    });
    return id;
  }
  screens::HomeScreen& home() const { return *game.flow().object().GetInChildren<screens::HomeScreen>(); }
  // Lets the player paint from afar, and returns two blocks whose prices are in sight.
  std::array<const field::CityBlock*, 2> FindTwoForSale() {
    std::vector<std::string> ids;
    game.map->city->ForEachBlock([&](const field::CityBlock& block) { ids.push_back(block.uniqId()); });
    ChangeOnServer([&](server::Call& call) {
      call.player().experience = 700;  // a rank that can hold points
      call.player().points = 10'000;
      server::Painting painting(call);
      for (std::size_t i = 0; i < ids.size(); i += 4) painting.Apply(ids[i], server::Touch::Paint);
      painting.Finish();
    });
    Restart();
    home().SetFieldMode(screens::FieldMode::Remote);
    std::array<const field::CityBlock*, 2> found{};
    game.RunUntil([&] {
      game.Press();
      if (home().isBusy() || !game.map->rig->zoom().isViewpointStopped()) return false;
      found = {};
      for (const auto& tag : home().m_Home->m_RemotePrices->m_Tags) {
        if (!tag.paper->object().activeInHierarchy()) continue;
        if (game.map->hiddenBoxes->HasBox(tag.blockId)) continue;  // is explained first
        const auto* block = game.map->city->GetBlock(tag.blockId);
        if (block->canCommunicate()) found = {block, found[0]};  // otherwise, the circle has reached it
      }
      return found[1] != nullptr;
    });
    return found;
  }
  bool IsTold(const char* textId) { return IsShown(ui::ClientText(textId)); }
  bool IsShown(std::string text) {
    std::erase(text, '\n');
    std::string words;  // text of all windows and notices
    for (const auto* line : game.InWindows<engine::Text>()) words += line->text();
    std::erase(words, '\n');
    return words.find(text) != std::string::npos;
  }
};

TEST_F(HomeTest, OpensWithoutTheServerAndSaysWhatIsWrong) {
  game.flow().RequestChange(screens::OptionSetting(), true, false);
  game.RunUntilScreen("OptionSetting");
  server.Misbehave({.kind = Fault::Reset, .path = "/api/", .times = 1 << 30});
  const double begin = game.engine.clock().realtime;
  GoBack();
  game.RunUntil([&] { return game.IsOpen("Home"); });
  EXPECT_LT(game.engine.clock().realtime - begin, 6);
  game.RunUntil([&] { return IsTold("LOG_CONNECTION_LOST"); });
  server.Behave();
  game.RunUntil([&] { return IsTold("LOG_CONNECTION_BACK"); });
}

TEST_F(HomeTest, HalfAnHourOfWalkingWithoutTheServerIsToldOnceAtEachEnd) {
  std::vector<std::string> told;
  std::string shown;
  const auto read = [&] {
    std::string now;
    for (const char* textId : {"LOG_CONNECTION_LOST", "LOG_CONNECTION_BACK"}) {
      if (IsTold(textId)) now = textId;
    }
    if (std::exchange(shown, now) != now && !now.empty()) told.push_back(now);
    EXPECT_TRUE(game.InWindows<ui::UrgentMessageBox>().empty()) << game.Words();
    EXPECT_FALSE(network::NetworkWindow::instance()->showWindow()) << game.Words();
    if (!game.Words().empty()) game.Press();  // closes a welcome message or a guide
  };
  // Waits for the last replies, since game time is faster than real time below, and they would come too late.
  game.RunUntil([] { return !framework::ConnectionManager::instance()->IsAsking(); });
  server.Misbehave({.kind = Fault::Reset, .path = "/", .times = 1 << 30});
  game.steering = {.direction = {0, 1}};
  for (const double end = game.engine.clock().realtime + 30 * 60;
       game.engine.clock().realtime < end && !HasFailure();) {
    read();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    game.engine.Step(.1f);
  }
  EXPECT_THAT(told, testing::ElementsAre("LOG_CONNECTION_LOST"));
  game.steering = {};
  server.Behave();
  game.RunUntil([&] { return read(), told.size() > 1; });
  EXPECT_THAT(told, testing::ElementsAre("LOG_CONNECTION_LOST", "LOG_CONNECTION_BACK"));
}

TEST_F(HomeTest, LooksFromWhereItDidAfterTheMapOfARally) {
  auto& camera = *game.map->rig;
  camera.zoom().SetZoomLevelIndex(9);
  game.RunUntil([&] { return camera.zoom().zoomLevelIndex() == 9; });
  game.flow().RequestChange(screens::StampRally(), true, false);
  screens::ProgressRow* row = nullptr;
  game.RunUntil([&] {
    row = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::ProgressRow>();
    return game.IsOpen("StampRally") && row != nullptr;
  });
  row->m_ButtonRow->Click();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && HasButton("ButtonMapOfAll"); });
  ButtonOfScreen("ButtonMapOfAll").Click();
  RunUntilMap();
  EXPECT_NE(camera.zoom().zoomLevelIndex(), 9);
  game.flow().RequestChange(screens::OptionSetting(), true, false);  // another screen interrupts the map
  game.RunUntilScreen("OptionSetting");
  GoBack();
  RunUntilMap();
  EXPECT_NE(camera.zoom().zoomLevelIndex(), 9);
  GoBack();  // back to the list of spots, to that of rallies, and to the map
  for (const char* screen : {"StampRallySpots", "StampRally"}) {
    game.RunUntil([&] { return game.IsOpen(screen); });
    GoBack();
  }
  RunUntilMap();
  EXPECT_EQ(camera.zoom().zoomLevelIndex(), 9);
  EXPECT_TRUE(camera.target().isLookAtMode());
}

TEST_F(HomeTest, TheWayBackToThePlayerLeadsOnDownToTheStreet) {
  constexpr int kCountry = 2;
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  auto& camera = *game.map->rig;
  const auto tap = [&] {  // taps a button once no message is open and the zoom level's buttons are there
    int calm = 0;
    game.RunUntil([&] {
      game.Press();
      calm = home.isInputLocked() ? 0 : calm + 1;
      return calm > 10;
    });
    home.Raise(&screens::HomeView::Events::onClickCameraReset);
  };
  camera.zoom().SetZoomLevelIndex(kCountry);
  camera.target().SetRootAmount({5000, 0, 0}, false);
  tap();
  EXPECT_TRUE(camera.target().isLookAtMode());
  EXPECT_EQ(camera.zoom().zoomLevelIndex(), kCountry);
  tap();
  EXPECT_EQ(camera.zoom().zoomLevelIndex(), field::kFirstZoom);
}

TEST_F(HomeTest, IsBackAtTheWalkAfterPaintingFromAfar) {
  using Events = screens::HomeView::Events;
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  auto& camera = *game.map->rig;
  const auto tap = [&](std::function<void()> Events::* button) {
    game.RunUntil([&] { return !home.isInputLocked(); });
    home.Raise(button);
  };
  camera.zoom().SetZoomLevelIndex(10);
  camera.target().SetRootAmount({300, 0, 0}, false);  // moves the map away from the player
  tap(&Events::onClickRemoteModeBegin);
  game.RunUntil([&] { return camera.zoom().zoomLevelIndex() < 9; });
  camera.target().SetRootAmount({500, 0, 0}, false);
  tap(&Events::onClickNormalModeReturn);
  game.RunUntil([&] { return camera.zoom().zoomLevelIndex() == 10; });
  EXPECT_TRUE(camera.target().isLookAtMode());
}

TEST_F(HomeTest, NothingIsPaintedFromAfarBeforeItsPriceIsInSight) {
  auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  auto& city = *game.map->city;
  const auto& prices = *home.m_Home->m_RemotePrices;
  home.SetFieldMode(screens::FieldMode::Remote);
  const field::CityBlock* paintable = nullptr;
  game.RunUntil([&] {
    game.Press();
    city.ForEachBlock([&](const field::CityBlock& block) {
      if (!city.selection().IsInCircle(block.uniqId()) && prices.IsShownOn(block.uniqId()))
        paintable = &block;
    });
    return paintable != nullptr;
  });
  game.map->rig->target().SetRootAmount(paintable->position() + glm::vec3(400, 0, 0), false);
  game.RunUntil([&] { return !prices.IsShownOn(paintable->uniqId()); });
  const auto tap = [&] { city.onPointerClick.Raise(paintable->uniqId(), paintable->position()); };
  tap();
  EXPECT_TRUE(paintable->canCommunicate()) << "it is being painted";
  game.RunUntil([&] { return prices.IsShownOn(paintable->uniqId()); });
  tap();
  game.RunUntil([&] { return !game.InWindows<ui::UseWalkStoneDialog>().empty(); });  // the points are used up
}

// A price may be larger than its block, and cover a neighbour with another price.
TEST_F(HomeTest, WhoeverTapsAPriceBuysItsBlock) {
  const auto [priced, covered] = FindTwoForSale();
  const auto& tags = home().m_Home->m_RemotePrices->m_Tags;
  const auto tag = std::ranges::find(tags, priced->uniqId(), [](const auto& t) { return t.blockId; });
  const auto corners = tag->paper->corners();
  const auto tapped = field::WorldGround::GetWorldPosition((corners[0] + corners[2]) / 2.f);
  game.map->city->onPointerClick.Raise(covered->uniqId(), *tapped);
  EXPECT_TRUE(priced->connecting());
  EXPECT_FALSE(covered->connecting());
}

// After the first tap of a double tap from afar, another block may be under the finger.
TEST_F(HomeTest, ADoubleTapBuysOneBlock) {
  const auto [first, other] = FindTwoForSale();
  const auto& prices = *home().m_Home->m_RemotePrices;
  const glm::vec2 middle = glm::vec2(engine::Screen::size()) / 2.f, place = middle - glm::vec2(0, 20);
  const auto tap = [&] {
    for (const auto kind : {engine::MouseEvent::Press, engine::MouseEvent::Release}) {
      game.input.Inject(engine::MouseEvent{kind, place});
      game.engine.Step(game.kFrame);
    }
  };
  const auto showPrice = [&](const field::CityBlock& block) {
    game.map->rig->target().SetRootAmount(block.position(), false);
    game.RunUntil([&] {
      game.Press();  // closes the news of a new rank
      return !home().isBusy() && prices.BlockAt(place) == block.uniqId();
    });
  };
  showPrice(*first);
  server.Misbehave({.kind = Fault::Reset, .path = "/api/", .times = 1 << 30});
  tap();
  EXPECT_TRUE(first->connecting());
  const auto ground = [](glm::vec2 screen) { return *field::WorldGround::GetWorldPosition(screen); };
  // The finger is now on the block, beside its price.
  game.map->rig->target().SetRootAmount(other->position() + ground(middle) - ground(place), false);
  game.engine.Step(game.kFrame);
  tap();
  ASSERT_FALSE(other->connecting());

  for (int frame = 0; frame < 20; ++frame) game.engine.Step(game.kFrame);
  showPrice(*other);
  tap();
  EXPECT_TRUE(other->connecting()) << "the tap is meant, though the server hasn't answered the first one";
}

// On the map of the country, a tap on the player's figure must not count for the region below it, as that
// would move the map.
TEST_F(HomeTest, ATapOnTheOwnFaceKeepsTheCountryThere) {
  auto& camera = *game.map->rig;
  camera.zoom().SetZoomLevelIndex(2);
  game.RunUntil([&] { return camera.zoom().isViewpointStopped(); });
  const auto& figure = *field::PlayerFigure(*game.map);
  const glm::vec3 feet(field::PlaceOfMap(*game.map) * glm::vec4(figure.position(), 1));
  const auto hit = engine::EventSystem::Find()->HitAt(engine::Camera::Main()->WorldToScreen(feet));
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->object.get(), &figure.object());
}

TEST_F(HomeTest, ATapFromAfarBringsItsPlaceToTheMiddle) {
  using engine::MouseEvent;
  auto& camera = *game.map->rig;
  const auto wait = [&] {
    game.RunUntil([&] {
      return camera.zoom().isViewpointStopped() && !camera.target().isGliding() &&
             camera.target().isRootStopped();
    });
  };
  const auto placeAt = [&](glm::vec2 screen) {
    return game.map->tiles->LocationAt(*field::WorldGround::GetWorldPosition(screen));
  };
  const glm::vec2 middle = glm::vec2(engine::Screen::size()) / 2.f, tapped = middle + glm::vec2(-90, 130);
  for (const int row : {4, 3}) {
    camera.zoom().SetZoomLevelIndex(row);
    wait();
    game.RunUntil([&] {
      const auto hit = engine::EventSystem::Find()->HitAt(tapped);
      return hit && hit->object->Get<field::RegionBlockManager>() != nullptr;
    });
    const engine::GeoPoint place = placeAt(tapped);
    const double height = std::abs(place.latitude - placeAt(middle).latitude);
    for (const auto kind : {MouseEvent::Press, MouseEvent::Release}) {
      game.input.Inject(MouseEvent{kind, tapped});
      game.engine.Step(game.kFrame);
    }
    game.RunUntil([&] { return std::abs(placeAt(middle).latitude - place.latitude) < height / 20; });
    wait();
    EXPECT_NEAR(placeAt(middle).latitude, place.latitude, height / 20) << row;
    EXPECT_NEAR(placeAt(middle).longitude, place.longitude, height / 20) << row;
  }
}

// On a map with a hundred names, the name of the player's own quarter must be visible.
TEST_F(HomeTest, TheOwnQuarterBearsItsNameAndShare) {
  const glm::vec3 player = field::PlayerFigure(*game.map)->position();
  game.RunUntil([&] { return game.map->city->IsComplete(player, 100); });
  std::string quarter;
  float nearest = 1e9f;
  game.map->city->ForEachBlock([&](const field::CityBlock& block) {
    const float distance = glm::distance(block.position(), player);
    if (distance >= nearest) return;
    nearest = distance;
    quarter = block.sectionBlockId();
  });
  auto& camera = *game.map->rig;
  camera.zoom().SetIdealAmountZ(-2200);
  game.RunUntil([&] {
    game.Press();
    const auto* label = game.map->regionNames->live().Find(quarter);
    return label != nullptr && label->isShown() && label->m_PercentInformation->activeSelf();
  });
}

// The player's head and the buttons push names aside. Farther away, a name would seem to belong to a
// neighbour.
TEST_F(HomeTest, FromAfarEachRegionHasItsNameNearby) {
  auto& camera = *game.map->rig;
  const auto& names = *game.map->regionNames;
  const float unit = names.object().Get<engine::Canvas>()->scaleFactor();
  for (float distance = 30'000; distance < 51'000; distance += 4'000) {
    SCOPED_TRACE(distance);
    camera.zoom().SetIdealAmountZ(-distance);
    const auto shown = [&] {
      int count = 0;
      names.live().ForEach([&](const std::string&, const auto& label) { count += label.isShown(); });
      return count;
    };
    game.RunUntil([&] { return camera.zoom().isViewpointStopped() && shown() >= 3; });
    for (int frame = 0; frame < 40; ++frame) game.engine.Step(game.kFrame);
    names.live().ForEach([&](const std::string&, const field::PaintPercentRenderer& label) {
      if (!label.isShown()) return;
      const glm::vec2 place(
          engine::Camera::Main()->WorldToScreen(game.map->tiles->PlaceOf(label.location())));
      const glm::vec2 away = glm::abs(engine::FindRect(label.object())->anchoredPosition() - place / unit);
      EXPECT_LE(away.x, label.size().x * .75f + 1);
      EXPECT_LE(away.y, label.size().y + 1);
    });
    EXPECT_GE(shown(), 3);
  }
}

TEST_F(HomeTest, TheViewFollowsThePhoneWhileTheMapTurnsWithThePlayer) {
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  auto& phone = *engine::Services::Current().sensors;
  const auto pitch = [this] { return game.map->rig->turning().GetPivotAngle().x; };
  home.Raise(&screens::HomeView::Events::onClickGyro);
  for (const float tilt : {20.f, 60.f}) {
    phone.tilt = tilt;
    game.RunUntil([&] { return std::abs(pitch() - tilt) < 1; });
  }
  home.Raise(&screens::HomeView::Events::onClickGyro);
  phone.tilt = 20;
  for (int frame = 0; frame < 60; ++frame) game.engine.Step(game.kFrame);
  EXPECT_NEAR(pitch(), 60, 1) << "the fingers turn it again";
}

TEST_F(HomeTest, WhatHappensMeanwhileIsToldOnTheMap) {
  game.flow().RequestChange(screens::WalkStoneShop(), true, false);
  RunUntilCalm("WalkStoneShop");
  ui::InformationLogManager::instance()->AddHarvestOver();
  for (int frame = 0; frame < 60; ++frame) game.engine.Step(game.kFrame);
  EXPECT_FALSE(IsTold("LOG_HARVEST_OVER")) << "it would lie over the buttons";
  GoBack();
  game.RunUntil([&] { return IsTold("LOG_HARVEST_OVER"); });
}

TEST_F(HomeTest, WhatHappensInTheMomentOfATapIsToldAfterTheReturn) {
  game.state->work.announces().Enqueue(state::StampRallyCompleteAnnounce{"港めぐり"});
  game.state->work.ReflectRankExp(9000);
  game.flow().object().GetInChildren<screens::HomeScreen>()->Visit(screens::WalkStoneShop());
  RunUntilCalm("WalkStoneShop");
  GoBack();
  for (const char* news : {"港めぐり", "1 → "}) {
    game.RunUntil([&] { return IsShown(news) || (game.Press(), false); });
  }
}

TEST_F(HomeTest, AreasThatWereCompletedTogetherAreCelebratedOnceAsTheLargest) {
  const auto area = [](const std::string& name, int level) {
    using namespace network::records;
    return BlockBonus{BlockBonusBlock{name, "日本|" + name, level}, BlockBonusReward{{}, 50, 1}};
  };
  game.state->work.announces().EnqueueBlockBonus(
      {area("駅前", 2), area("港", 3), area("川", 2), area("港", 3)});
  game.RunUntil(
      [&] { return game.Words().find("港 ほか2か所") != std::string::npos || (game.Press(), false); });
  std::string words;
  game.RunUntil([&] {
    for (const auto* line : game.InWindows<engine::Text>()) words += line->text();
    return words.find("150 WP") != std::string::npos;
  });
  EXPECT_EQ(words.find("駅前"), std::string::npos);
}

TEST_F(HomeTest, ATapOnAFarBlockSaysWhatItTakes) {
  game.RunUntil([&] {
    game.Press();
    game.map->city->ForEachBlock([&](const field::CityBlock& block) {
      if (block.canCommunicate() && !block.visited() && !block.selected())
        game.map->city->onPointerClick.Raise(block.uniqId(), block.position());
    });
    return IsTold("LOG_BLOCK_FAR");
  });
}

// The second click of a double click may come when the block has just been painted. The player must not be
// told that it is already painted.
TEST_F(HomeTest, AClickThatHasPaintedABlockNeedsNoWords) {
  using Type = masterdata::BlockFixtureType;
  const field::CityBlock* block = nullptr;
  const auto click = [&] { game.map->city->onPointerClick.Raise(block->uniqId(), block->position()); };
  const auto hasMore = [&] {  // whether the block isn't ordinary, but has a box, a field or another tap
    const auto type = static_cast<Type>(block->GetFixture()->type);
    return !game.IsOpen("Home") || type == Type::HarvestField || type == Type::Tappable;
  };
  do {
    RunUntilMap();
    const std::string id = FindFarBlock();
    ChangeOnServer([&](server::Call& call) {
      server::Painting painting(call);
      painting.Apply(id, server::Touch::Pass);  // a block that was passed on a ride can be painted by a tap
      painting.Finish();
    });
    game.map->city->states().ReadAgain({id});
    block = game.map->city->GetBlock(id);
    game.RunUntil([&] { return game.Press(), block->visited() && block->canCommunicate(); });
    server.Misbehave({.kind = Fault::LateAnswer, .path = "/tap", .delay = std::chrono::milliseconds(1500)});
    game.RunUntil([&] {
      if (block->canCommunicate() && !block->painted()) click();  // again, if a message was in the way
      return block->painted() && (block->canCommunicate() || !game.IsOpen("Home"));
    });
  } while (hasMore());
  click();
  for (int frame = 0; frame < 30; ++frame) {
    game.engine.Step(game.kFrame);
    EXPECT_FALSE(IsTold("LOG_BLOCK_PAINTED"));
  }
  // A later click opens the notice that the block is already painted.
  game.RunUntil([&] { return game.Press(), click(), IsTold("LOG_BLOCK_PAINTED"); });
}

// After a leap to another city, the blocks around the player glow only until the server knows that it was no
// ride.
TEST_F(HomeTest, ARideIsExplainedWhenItHasLeftBlocksBehind) {
  constexpr engine::GeoPoint kKyoto{35.01, 135.76};
  constexpr double kLook = 10;  // seconds
  constexpr const char* kWords = "HOME_RIDE_MESSAGE";
  const auto isAnyVisited = [&] {
    bool any = false;
    game.map->city->ForEachBlock([&](const auto& block) { any |= block.visited() && !block.painted(); });
    return any;
  };
  ChangeOnServer([](server::Call& call) {
    std::vector<server::ToldPoint> rest;
    for (int seconds = 60; seconds > 0; seconds -= 3)
      rest.push_back({{call.now - seconds, {app::kHomeTown.latitude, app::kHomeTown.longitude}, 20}, true});
    server::TellWay(call, rest, true);
  });
  game.map->speed->SetEnabled(false);  // the server isn't told of the new place
  engine::Services::Current().location->ExchangeSource(
      std::make_unique<engine::Walker>(kKyoto, [] { return engine::Walker::Steering(); }));
  game.RunUntil([&] { return game.Press(), isAnyVisited(); });
  for (const double end = engine::GameTime() + kLook; engine::GameTime() < end; game.Press()) {
    game.engine.Step(game.kFrame);
    ASSERT_FALSE(IsTold(kWords));
  }
  std::string id;  // of a block on the next street
  game.RunUntil([&] {
    game.Press();
    game.map->city->ForEachBlock([&](const field::CityBlock& block) {
      const float metres = glm::distance(block.position(), field::PlayerFigure(*game.map)->position());
      if (block.canCommunicate() && !block.visited() && metres > 150 && metres < 300) id = block.uniqId();
    });
    return !id.empty();
  });
  ChangeOnServer([&](server::Call& call) {
    server::Painting painting(call);
    painting.Apply(id, server::Touch::Pass);
    painting.Finish();
  });
  game.map->city->states().ReadAgain({id});
  game.RunUntil([&] {
    if (IsTold(kWords)) return true;
    game.Press();
    return false;
  });
}

TEST_F(HomeTest, NoNamesCoverThePlayersFigure) {
  using field::TakenPlaces;
  const field::CharacterObjectController& figure = *field::PlayerFigure(*game.map);
  const glm::vec2 middle(engine::Camera::Main()->WorldToScreen(figure.GetMiddle()));
  const auto kept = game.map->takenPlaces->Before(TakenPlaces::Icons, 1, TakenPlaces::Figure);
  ASSERT_EQ(kept.size(), 1u);
  EXPECT_LT(glm::distance(kept[0].centre, middle), kept[0].size.y / 3);
}

TEST_F(HomeTest, AFieldSaysWhatItWaitsFor) {
  auto& city = *game.map->city;
  const std::string id = FindFarBlock();
  const field::CityBlock& block = *city.GetBlock(id);
  const auto visit = [&](int secondsAgo) {
    ChangeOnServer([&](server::Call& call) {
      const int field = call.tables.Fixture(masterdata::BlockFixtureType::HarvestField, 1);
      call.store.Run("INSERT OR REPLACE INTO blocks VALUES(?, ?, ?, ?, ?, 0)", call.playerId, id,
                     server::BlockState::kPainted, field, call.now - secondsAgo);
    });
    city.states().ReadAgain({id});
  };
  const auto expect = [&](const std::string& words, int secondsSinceVisit) {
    visit(secondsSinceVisit);
    game.RunUntil([&] {
      if (block.painted() && block.canCommunicate()) city.onPointerClick.Raise(id, block.position());
      return IsShown(words);
    });
  };
  constexpr int kLongAgo = 3 * 24 * 3600;
  expect(ui::TextTag::ReplaceValue(ui::ClientText("LOG_HARVEST_LOCKED"), "3"), kLongAgo);

  ChangeOnServer([](server::Call& call) { call.player().experience = 90'000; });
  game.state->work.GetPlayer(nullptr);
  game.RunUntil(PutOffLessons);
  RunUntilMap();
  expect(ui::ClientText("LOG_FIELD_FAR"), kLongAgo);
  auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  home.SetFieldMode(screens::FieldMode::Remote);
  expect(ui::ClientText("LOG_BLOCK_PAINTED"), 0);  // a remote player can't harvest the ripe field

  home.SetFieldMode(screens::FieldMode::Normal);
  ChangeOnServer([](server::Call& call) {
    call.Put(server::kinds::kHarvest, std::to_string(server::DayOf(call.now)), 1000);
  });
  game.state->work.GetPlayer(nullptr);
  game.RunUntil([&] { return game.Press(), IsTold("LOG_HARVEST_OVER"); });  // by itself
  game.RunUntil([&] { return block.isHarvestable() && !IsTold("LOG_HARVEST_OVER"); });
  city.onPointerClick.Raise(id, block.position());
  game.RunUntil([&] { return IsTold("LOG_HARVEST_OVER"); });
}

TEST_F(HomeTest, TheCircleGrowsOnceTheNewRankWasTold) {
  const auto& circle = field::PlayerFigure(*game.map)->playerCircle();
  const float before = circle.radius();
  game.state->work.ReflectRankExp(9000);
  const float after = game.state->work.circle().radius();
  ASSERT_GT(after, before);
  const auto isCelebrated = [&] { return game.map->effects->object().Find("RankUpCircle") != nullptr; };
  game.RunUntil([&] {
    EXPECT_EQ(circle.radius(), before);
    EXPECT_FALSE(isCelebrated()) << "behind the window";
    return game.CanPress();
  });
  float least = before;
  game.RunUntil([&] {
    game.Press();
    least = std::min(least, circle.radius());
    return circle.radius() == after;
  });
  EXPECT_LE(least, 1) << "it shrinks first";
  EXPECT_TRUE(isCelebrated());
}

TEST_F(HomeTest, ThePlayerIsLedIntoPaintingFromAfarAndSeesTheWayOut) {
  const auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  auto& lesson = *home.m_Home->m_TutorialMessage;
  const auto isOn = [&] { return lesson.m_Base->activeInHierarchy(); };
  game.RunUntil(isOn);
  lesson.OnClickSkip();  // skips the lesson about the first walk
  const auto& menu = *home.m_Home->m_MainMenu;
  game.RunUntil([&] { return home.m_Home->OnClickRootMenu(), !menu.isOpened(); });
  const auto rise = [&](int rank) {
    game.state->work.ReflectRankExp(game.state->tables.GetPlayerRank(rank)->rankExp);
  };
  rise(3);
  game.RunUntil([&] { return game.Press(), game.state->save.progress.celebratedRank() == 3; });
  rise(4);
  std::set<std::string> told;
  game.RunUntil([&] {
    if (game.CanPress()) told.insert(game.Words());
    game.Press();
    return isOn();
  });
  using testing::HasSubstr;
  EXPECT_THAT(told, testing::UnorderedElementsAre(HasSubstr("歩いて行けない場所も塗れます"),
                                                  HasSubstr("遠くを塗る"), HasSubstr("光ります")));
  EXPECT_EQ(home.fieldMode(), screens::FieldMode::Remote);
  EXPECT_TRUE(lesson.m_RemoteSkipButton->activeInHierarchy());
  EXPECT_FALSE(home.m_Home->m_WalkingPoints->m_RemoteModeOn->object().activeInHierarchy()) << "it is locked";
  game.RunUntil([&] { return !home.m_Home->isInputLocked(); });
  GoBack();
  EXPECT_FALSE(isOn()) << "it was put off";
  game.RunUntil([&] { return home.fieldMode() == screens::FieldMode::Normal; });
  EXPECT_TRUE(menu.isOpened()) << "it contains the button that the lesson was about";
}

TEST_F(HomeTest, WhoeverHasFoundPaintingFromAfarIsNotAskedToBeginWithIt) {
  auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  auto& lesson = *home.m_Home->m_TutorialMessage;
  const auto isOn = [&] { return lesson.m_Base->activeInHierarchy(); };
  game.RunUntil(isOn);
  lesson.OnClickSkip();
  home.SetFieldMode(screens::FieldMode::Remote);
  game.state->work.ReflectRankExp(game.state->tables.GetPlayerRank(4)->rankExp);
  game.RunUntil([&] {
    EXPECT_THAT(game.Words(), testing::Not(testing::HasSubstr("遠くを塗ってみましょう")));
    game.Press();
    return isOn();
  });
}

TEST_F(HomeTest, WhoeverHasLeftPaintingFromAfarIsNotLedBackFromIt) {
  const auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  auto& lesson = *home.m_Home->m_TutorialMessage;
  game.RunUntil([&] { return lesson.m_Base->activeInHierarchy(); });
  lesson.OnClickSkip();
  using enum state::TutorialGuideKind;
  auto& step = game.state->work.tutorial().guide = NormalMode;
  game.state->work.announces().EnqueueTutorialGuide(step);
  game.RunUntil([&] {
    EXPECT_THAT(game.Words(), testing::Not(testing::HasSubstr("散歩に戻りましょう")));
    game.Press();
    return step == None;
  });
}

TEST_F(HomeTest, AWiderCircleIsOfferedWithItsTime) {
  using screens::HomeView;
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>();
  game.RunUntil([&] {  // requests the wider circle once the welcome message is closed
    if (game.Words().find("3倍") != std::string::npos) return true;
    if (game.InWindows<engine::Button>().empty()) {
      home.Raise(&HomeView::Events::onClickCircleExpansion);
    } else {
      game.Press();
    }
    return false;
  });
  EXPECT_THAT(game.Words(), testing::HasSubstr("2時間"));
}

TEST_F(HomeTest, TheFirstTapOnMarksOnlyTellsWhatTheyAre) {
  using screens::HomeView;
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>();
  const bool& isOn = game.state->save.settings.visibleFlag;
  const bool before = isOn;
  const auto tapOrRead = [&] {
    if (game.InWindows<engine::Button>().empty()) return home.Raise(&HomeView::Events::onClickFlag);
    game.Press();
  };
  game.RunUntil([&] {
    if (game.Words().find("「目じるし」") != std::string::npos) return true;
    tapOrRead();
    return false;
  });
  EXPECT_EQ(isOn, before);
  game.RunUntil([&] { return tapOrRead(), isOn != before; });
}

TEST_F(HomeTest, AWiderCircleThatWasNotWaitedForIsNotOfferedAgain) {
  using screens::HomeView;
  ChangeOnServer([](server::Call& call) { call.player().free_stones = 500; });
  game.state->work.GetWalkStone(nullptr);
  game.RunUntil([&] { return game.state->work.wallet().walkStone() >= 500; });
  server.Misbehave({.path = "/my/billingItemsShop", .times = 1 << 30});
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>();
  game.RunUntil([&] {
    if (!game.InWindows<ui::UrgentMessageBox>().empty()) return true;
    if (game.InWindows<engine::Button>().empty() && !home.isInputLocked()) {
      home.Raise(&HomeView::Events::onClickCircleExpansion);
    } else {
      game.Press();
    }
    return false;
  });
  for (auto* question : game.InWindows<ui::UrgentMessageBox>()) question->OnClickNo();
  EXPECT_FALSE(home.m_CircleExpansion->isRunning());
  home.Raise(&HomeView::Events::onClickCircleExpansion);  // has to wait for the result of the first request
  server.Behave();
  game.RunUntil([&] { return game.Words().find("広がっていて") != std::string::npos; });
  EXPECT_TRUE(home.m_CircleExpansion->isRunning());
}

// The server refuses to paint a block for lack of points. By then, the player has stopped painting remotely.
TEST_F(HomeTest, ABlockThatLackedPointsIsPaintedOnceTheyAreBought) {
  ChangeOnServer([](server::Call& call) {
    call.player().experience = 700;  // a rank that can hold points
    call.player().free_stones = 500;
  });
  auto& work = game.state->work;
  work.GetPlayer(nullptr);
  work.GetWalkStone(nullptr);
  const auto& city = *game.map->city;
  std::string blockId;
  game.RunUntil([&] {
    city.ForEachBlock([&](const field::CityBlock& block) {
      if (block.remoteTapEnabled()) blockId = block.uniqId();
    });
    return !blockId.empty() && work.wallet().walkStone() >= 500 && work.walkingPoints().max() > 0;
  });
  work.home().remoteShortagePointInformation = {blockId};
  game.RunUntil([&] {
    const auto offers = game.InWindows<ui::UseWalkStoneDialog>();
    if (offers.empty()) {
      game.Press();
    } else if (offers[0]->m_UseButton->activeSelf()) {
      offers[0]->OnClickUse();
    }
    return city.GetBlock(blockId)->painted();
  });
}

// While the question is open, the player walks on, and the wider circle ends. Somebody who is far away by
// then is asked anew.
TEST_F(HomeTest, ARangePaintPaintsWhatItHasPromised) {
  constexpr int kThreeTimesAsWide = 4, kMinute = 60;
  constexpr double kStep = .0003, kFar = .002;  // degrees of latitude: 33 and 222 metres
  const auto countPainted = [this] {
    std::int64_t count = 0;
    ChangeOnServer([&](auto& call) { count = call.player().counters[server::Counter::BlockPaintCount]; });
    return count;
  };
  // Moves the player, and waits until the blocks in the circle are painted.
  const auto goTo = [this](double north) {
    StandAt(engine::GeoPoint{app::kHomeTown.latitude + north, app::kHomeTown.longitude});
    int calm = 0;
    game.RunUntil([&] { return (calm = game.asking == 0 ? calm + 1 : 0) > 30; });
  };
  ui::UseWalkStoneDialog* question = nullptr;
  const auto readQuestion = [&] {  // returns how many blocks it promises
    game.RunUntil([&] {
      const auto open = game.InWindows<ui::UseWalkStoneDialog>();
      question = open.empty() ? nullptr : open.back();
      return question != nullptr && game.TakesHits(*question->m_UseButton);
    });
    const std::string words = question->m_MessageText->text(), colon = "：";
    return std::stoll(words.substr(words.rfind(colon) + colon.size()));
  };
  ChangeOnServer([](server::Call& call) {
    call.player().experience = 90'000;
    server::StartEfficacy(call, kThreeTimesAsWide);
    call.player().efficacies.back().duration = kMinute;
  });
  game.state->work.GetPlayer(nullptr);
  game.RunUntil(PutOffLessons);
  RunUntilMap();
  const auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  home.Raise(&screens::HomeView::Events::onClickRangePaint);
  readQuestion();
  goTo(kFar);
  const std::int64_t before = countPainted();
  question->OnClickUse();
  const std::int64_t promised = readQuestion();
  ahead = std::chrono::minutes(1);
  goTo(kFar + kStep);
  const std::int64_t onFoot = countPainted() - before;
  question->OnClickUse();
  game.RunUntil([&] { return IsShown("まわりの") || (game.Press(), false); });
  EXPECT_TRUE(IsShown(fmt::format("まわりの{}ブロックを塗りました", promised - onFoot)));
  EXPECT_EQ(countPainted() - before, promised);
}

// After a range paint, the new blocks count immediately, without leaving the map.
TEST_F(HomeTest, ARangePaintCountsAtOnce) {
  const auto& state = game.state->work;
  const auto near = [this] {
    return game.map->city->BlocksNear(field::PlayerFigure(*game.map)->position(), 1);
  };
  using screens::HomeView;
  const auto view = [] { return ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>(); };
  // The map loads piece by piece, and taps are ignored while a message is open.
  game.RunUntil([&] {
    game.Press();
    return !near().empty() && view() != nullptr && !view()->isInputLocked();
  });
  const std::string section = near()[0]->sectionBlockId();
  const std::int64_t before = state.playerWork()->rankExp(), readyAt = state.rangePaint().readyAt();
  view()->Raise(&HomeView::Events::onClickRangePaint);
  game.RunUntil([&] { return game.Press(), state.rangePaint().readyAt() > readyAt; });
  game.RunUntil([&] { return state.playerWork()->rankExp() > before; });
  game.RunUntil([&] {
    std::int64_t share = 0;
    ChangeOnServer([&](server::Call& call) { share = PercentOf(call, *town::FindRegion(section)); });
    const auto* paint = state.blockPaints().Find(state::BlockPaints::kSection, section);
    return paint != nullptr && paint->percent == share;
  });

  // The next one would cost walk stones, so it isn't offered where nothing is left to paint.
  bool isOffered = false;
  game.RunUntil([&] {
    isOffered |= IsTold("SYSTEM_BUTTON_CANCEL");
    if (IsTold("WOW_NO_VISIT")) return true;
    game.Press();
    if (view() != nullptr && !view()->isInputLocked()) view()->Raise(&HomeView::Events::onClickRangePaint);
    return false;
  });
  EXPECT_FALSE(isOffered);
}

// Another device has painted and harvested everything around the player, and the game doesn't know it yet.
TEST_F(HomeTest, ARangePaintIsNotOfferedForWhatAnotherDeviceHasPainted) {
  using screens::HomeView;
  constexpr float kReach = 200;  // metres; more than a beginner's range paint
  game.RunUntil([&] {
    game.Press();
    const bool isLoaded =
        game.map->city->visits().IsReadyForRangePaint(field::PlayerFigure(*game.map)->position(), kReach);
    return isLoaded && game.InWindows<engine::Button>().empty() && !ui::BackKey::instance()->isLocked();
  });
  ChangeOnServer([](server::Call& call) {
    const town::Place place{app::kHomeTown.latitude, app::kHomeTown.longitude};
    server::Painting painting(call);
    for (const std::string& id : call.town.BlocksTouched(place, kReach))
      painting.Apply(id, server::Touch::Paint);
    painting.Finish();
    call.Put(server::kinds::kHarvest, std::to_string(server::DayOf(call.now)), 1000);
  });
  ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>()->Raise(&HomeView::Events::onClickRangePaint);
  game.RunUntil([&] { return IsTold("WOW_NO_VISIT"); });
  ChangeOnServer([](server::Call& call) { EXPECT_EQ(call.player().last_wow, 0); });
}

// The fields stay ripe, but nothing more can be harvested today.
TEST_F(HomeTest, ARangePaintIsNotOfferedForFieldsAfterTheHarvestOfTheDay) {
  constexpr float kReach = 400;  // metres; more than a range paint
  const town::Place place{app::kHomeTown.latitude, app::kHomeTown.longitude};
  ChangeOnServer([&](server::Call& call) {
    const int field = call.tables.Fixture(masterdata::BlockFixtureType::HarvestField, 1);
    for (const std::string& id : call.town.BlocksTouched(place, kReach)) {
      call.store.Run("INSERT OR REPLACE INTO blocks VALUES(?, ?, ?, ?, ?, 0)", call.playerId, id,
                     server::BlockState::kPainted, field, call.now);
    }
    call.player().experience = 90'000;
    call.Put(server::kinds::kHarvest, std::to_string(server::DayOf(call.now)), 1000);
  });
  game.state->work.GetPlayer(nullptr);
  game.RunUntil(PutOffLessons);
  RunUntilMap();
  auto& view = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  bool isOffered = false;
  game.RunUntil([&] {
    isOffered |= !game.InWindows<ui::UseWalkStoneDialog>().empty();
    if (isOffered || IsTold("WOW_NO_VISIT")) return true;
    game.Press();
    if (!view.isInputLocked()) view.Raise(&screens::HomeView::Events::onClickRangePaint);
    return false;
  });
  EXPECT_FALSE(isOffered);
}

// The server's clock may have been changed, or the player has used another device.
TEST_F(HomeTest, ShowsAfterASleepWhatHasChanged) {
  const auto* view = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  ASSERT_FALSE(view->m_RangePaint->isRunning());
  ChangeOnServer([](server::Call& call) { call.player().last_wow = call.now; });
  game.engine.Pause(true);
  game.engine.Pause(false);
  game.RunUntil([&] { return view->m_RangePaint->isRunning(); });
}

TEST_F(HomeTest, RemindsOfNoTimeThatHasPassedInASleep) {
  constexpr int kWider = 4, kMinute = 60;
  auto& efficacies = game.state->work.efficacies();
  const std::string name = state::ServerText(game.state->tables.GetFieldEfficacyData(kWider)->nameTextId);
  efficacies.Reflect({{{kWider, static_cast<std::int32_t>(state::Now()), 20 * kMinute}}});
  for (const int minutes : {30, 20}) efficacies.onTimerFinish.Raise(name, 0, minutes * kMinute);
  game.RunUntil([&] { return game.Press(), IsShown("あと20分です"); });  // closes a message about a new rank
  EXPECT_FALSE(IsShown("あと30分です"));
}

TEST_F(HomeTest, TheShopBearsAMarkUntilItWasVisited) {
  const auto& offers = game.state->work.shopOffers();
  game.RunUntil([&] { return offers.CheckWalkStoneShopBadge(); });
  game.flow().RequestChange(screens::WalkStoneShop(), true, false);
  RunUntilCalm("WalkStoneShop");
  GoBack();
  RunUntilMap();
  EXPECT_FALSE(offers.CheckWalkStoneShopBadge());
}

// The player keeps all progress when signing in.
TEST_F(HomeTest, WhoPlaysWithoutAnAccountSignsInAtTheNextRank) {
  auto& user = game.save.account;
  const std::string player = user.playerId;
  user.accountProvider.clear();
  game.state->work.ReflectRankExp(9000);
  game.RunUntil([&] { return game.Press(), game.flow().sequenceName() == "Loading"; });
  RunUntilMap();
  EXPECT_TRUE(user.hasConnectedWithPhoneAccount());
  EXPECT_EQ(user.playerId, player);
}

// A guest is also recognized after a restart, when only the account shows the player's choice.
TEST_F(HomeTest, WhoChoseToBeAGuestPlaysOn) {
  game.save.account.accountProvider = "Anonymous";
  game.state->work.ReflectRankExp(9000);
  game.RunUntil([&] { return game.Press(), game.save.progress.celebratedRank() > 1; });
  RunUntilMap();
  EXPECT_EQ(game.save.account.accountProvider, "Anonymous");
}

}  // namespace
}  // namespace wiring

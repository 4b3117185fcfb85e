#include "devtools/viewers/viewers.h"

#include "app/flow/sequence_setting.h"
#include "devtools/requests/request_keeper.h"
#include "devtools/viewers/figure_receiver.h"
#include "devtools/viewers/viewer.h"
#include "devtools/wires/primitive_renderer.h"
#include "engine/files/files.h"
#include "engine/services/services.h"
#include "field/camera/camera_controller.h"
#include "field/entities/character_figure.h"
#include "network/services/debug.h"
#include "network/services/shops.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/on_the_map.h"

namespace devtools {
namespace {

struct ViewersTest : wiring::OnTheMap {
  ViewersTest() {
    RequestKeeper::Begin();
    std::make_shared<network::services::MyWalkStones>()->Get([this](const auto&) { answered = true; });
    game.RunUntil([this] { return answered; });
    AddActionViewer(*game.state);
    AddEffectViewer(*game.state);
    AddModelViewer(*game.state);
    AddPictureViewer(*game.state);
    AddSoundTest(*game.state);
    AddTableViewer(*game.state);
    AddRequestViewer(*game.state);
  }

  bool answered = false;

  void Run(int frames) {
    for (int i = 0; i < frames; ++i) game.engine.Step(WholeGame::kFrame);
  }
  Viewer& Open(const std::string& name) {
    game.flow().RequestChange(name, true, false);
    Viewer* viewer = nullptr;
    game.RunUntil([&] {
      for (const auto& root : game.engine.roots()) {
        if (auto* found = root->GetInChildren<Viewer>()) viewer = found;
      }
      return viewer != nullptr && !viewer->m_Selector->names().empty();
    });
    return *viewer;
  }
  static std::string Words(const Viewer& viewer) {
    return dynamic_cast<const TextViewer&>(viewer).m_Words->text();
  }
  static int Find(const Viewer& viewer, std::string_view part) {
    const auto& names = viewer.m_Selector->names();
    const auto found = std::ranges::find_if(names, [&](const auto& n) { return n.find(part) != n.npos; });
    EXPECT_NE(found, names.end()) << part;
    return static_cast<int>(found - names.begin());
  }
};

TEST_F(ViewersTest, EachShowsItsFirstAndItsLastAndLeadsBack) {
  for (const auto& [name, setting] : app::AllSequences()) {
    if (setting.group != app::FadeGroup::Viewer) continue;
    SCOPED_TRACE(name);
    Viewer& viewer = Open(name);
    viewer.m_Selector->Choose(static_cast<int>(viewer.m_Selector->names().size()) - 1);
    Run(5);
    viewer.m_Selector->Choose(0);
    Run(5);
    viewer.OnClickBack();
    RunUntilMap();
    const auto& eye = field::CameraController::instance()->viewpoint().position();
    EXPECT_LT(glm::distance(eye, field::MainCamera::instance()->cacheTransform().position()), .1f)
        << "the map has its camera back";
  }
}

TEST_F(ViewersTest, AnActionMovesTheFigureAndPlaysItsEffects) {
  Viewer& viewer = Open("ActionViewer");
  const auto& figure = *viewer.object().GetInChildren<FigureReceiver>();
  const auto& animator = *figure.object().Get<engine::Animator>();
  viewer.m_Selector->Choose(Find(viewer, ": jump"));
  game.RunUntil([&] { return animator.stateId() == engine::Animator::StateId("Base Layer.Jump"); });
  const auto playsOn = [](const engine::Object* node) {
    return node->GetInChildren<field::EffectPlayer>() != nullptr;
  };
  game.RunUntil([&] { return playsOn(figure.object().Find("-Middle")); });
  game.RunUntil([&] { return !playsOn(figure.object().Find("-Middle")); });
  EXPECT_EQ(animator.stateId(), engine::Animator::StateId(field::kFigureMoves));
}

TEST_F(ViewersTest, AHitShakesTheOtherFigureAndIsCounted) {
  Viewer& viewer = Open("ActionViewer");
  for (const char* action : {"player: snowball", ": pounce"}) {
    SCOPED_TRACE(action);
    viewer.m_Selector->Choose(Find(viewer, action));
    const auto figures = viewer.object().GetAllInChildren<FigureReceiver>();
    const auto actor =
        std::ranges::find_if(figures, [](const auto* f) { return f->target.get() != nullptr; });
    ASSERT_NE(actor, figures.end());
    const engine::Object& hit = (*actor)->target->object();
    const glm::vec3 place = hit.localPosition();
    game.RunUntil([&] { return hit.localPosition() != place; });
    EXPECT_NE(game.engine.Find("HitNumber"), nullptr);
    game.RunUntil([&] { return hit.localPosition() == place && game.engine.Find("HitNumber") == nullptr; });
  }
}

TEST_F(ViewersTest, EveryKindOfHitHasItsEffects) {
  const auto& table = field::EffectManager::instance()->table();
  for (const HitEffects& hit : kHitEffects) {
    for (const char* effect : {hit.onAnimal, hit.onPlayer, hit.heavy})
      EXPECT_TRUE(table.contains(effect)) << effect;
    EXPECT_GT(table.find(hit.heavy)->second.size(), table.find(hit.onPlayer)->second.size()) << hit.kind;
  }
}

TEST_F(ViewersTest, WhereAFigureCanBeHitIsShownAsLongAsTheActionSays) {
  Viewer& viewer = Open("ActionViewer");
  const auto shapes = [&] { return viewer.object().GetAllInChildren<PrimitiveRenderer>(); };
  viewer.m_Selector->Choose(Find(viewer, "player: guard"));
  game.RunUntil([&] { return !shapes().empty(); });
  std::vector<PrimitiveType> types;
  for (const auto* shape : shapes()) types.push_back(shape->primitive.type);
  using enum PrimitiveType;
  EXPECT_THAT(types, testing::UnorderedElementsAre(SPHERE, BOX, CAPSULE));
  game.RunUntil([&] { return shapes().empty(); });
}

TEST_F(ViewersTest, ATableIsReadRowByRow) {
  Viewer& viewer = Open("TableViewer");
  viewer.m_Selector->Choose(Find(viewer, "ItemData"));
  game.RunUntil([&] { return viewer.m_Selector->names().front() == "Other tables"; });
  viewer.m_Selector->Choose(Find(viewer, "500001000"));
  EXPECT_THAT(Words(viewer), testing::HasSubstr("id: 500001000\nnameTextId: 110011  ひろがるあめ玉"));
  viewer.m_Selector->Choose(0);
  EXPECT_GE(Find(viewer, "PlayerRank"), 0);
}

TEST_F(ViewersTest, ARequestIsKeptWithItsAnswer) {
  Viewer& viewer = Open("RequestViewer");
  viewer.m_Selector->Choose(Find(viewer, "/my/walkStones"));
  EXPECT_THAT(Words(viewer),
              testing::AllOf(testing::HasSubstr("answer 200"), testing::HasSubstr("\"paidWalkStone\"")));
}

TEST_F(ViewersTest, EachRequestThatCanBeSentIsAnswered) {
  state::GameWork& work = game.state->work;
  const std::string& player = work.playerWork()->uniqId;
  int gifts = 0;
  for (const int item : {500001000, 500002000})
    std::make_shared<network::services::Debug::DebugAddItem>()->Post({player, item, 1}, [&] { ++gifts; });
  std::make_shared<network::services::Debug::DebugAddFreeWalkStone>()->Post(
      {player, 100}, [&](const auto& result) {
        work.wallet().ReflectWalkStone(result.walkStone);
        ++gifts;
      });
  game.RunUntil([&] { return gifts == 3; });

  Viewer& viewer = Open("RequestViewer");
  viewer.m_SettingsTitle->object().GetInParents<engine::Toggle>()->Set(true);
  for (auto* button : viewer.m_Settings->object().GetAllInChildren<engine::Button>()) {
    SCOPED_TRACE(button->object().name);
    if (button->object().name == "Read the list again") continue;
    button->Click();
    game.RunUntil([&] { return Words(viewer).starts_with("answer"); });
    EXPECT_THAT(Words(viewer), testing::StartsWith("answer 200"));
    const Selector& list = *viewer.m_Selector;
    EXPECT_THAT(list.names()[list.chosen()], testing::StartsWith("200"));
  }
}

TEST_F(ViewersTest, LeadsBackAlsoWhileTimeStandsStill) {
  Viewer& viewer = Open("ActionViewer");
  engine::Engine::Current().SetTimeScale(0);
  viewer.OnClickBack();
  RunUntilMap();
  EXPECT_EQ(engine::Engine::Current().clock().scale, 1);
}

TEST_F(ViewersTest, TheArrowsStayInATableAndInAFolder) {
  Viewer& tables = Open("TableViewer");
  tables.m_Selector->Choose(Find(tables, "ItemData"));
  game.RunUntil([&] { return tables.m_Selector->names().front() == "Other tables"; });
  const int last = static_cast<int>(tables.m_Selector->names().size()) - 1;
  for (const auto& [by, chosen] : {std::pair(1, 1), {-1, last}, {1, 1}, {1, 2}}) {
    tables.m_Selector->Step(by);
    EXPECT_EQ(tables.m_Selector->chosen(), chosen);
  }
  tables.OnClickBack();
  RunUntilMap();

  const auto folder = engine::Services::Current().folders.data;
  std::filesystem::create_directories(folder / "a folder");
  ASSERT_TRUE(engine::WriteFile(folder / "broken.png", "no picture"));
  Selector& pictures = *Open("PictureViewer").m_Selector;
  pictures.Step(1);
  EXPECT_EQ(pictures.names()[pictures.chosen()], "broken.png");
}

TEST_F(ViewersTest, APictureThatCantBeReadSaysSo) {
  const auto folder = engine::Services::Current().folders.data;
  std::filesystem::create_directories(folder);
  ASSERT_TRUE(engine::WriteFile(folder / "broken.PNG", "no picture"));
  Viewer& viewer = Open("PictureViewer");
  viewer.m_Selector->Choose(Find(viewer, "broken.PNG"));
  const auto texts = viewer.m_Room->GetAllInChildren<engine::Text>();
  EXPECT_EQ(texts.front()->text(), "broken.PNG can't be read");
}

TEST_F(ViewersTest, ASearchNarrowsTheList) {
  Selector& models = *Open("ModelViewer").m_Selector;
  models.Search("pRoP 1");  // also 10 to 16
  for (int i = 0; i < 8; ++i) {
    models.Step(1);
    EXPECT_THAT(models.names()[models.chosen()], testing::StartsWith("Prop 1"));
  }
}

}  // namespace
}  // namespace devtools

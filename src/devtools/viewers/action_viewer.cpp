#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "devtools/actors/actor_plate.h"
#include "devtools/actors/efficacy_trial.h"
#include "devtools/menu/plate.h"
#include "devtools/viewers/figure_receiver.h"
#include "devtools/viewers/gesture_line.h"
#include "devtools/viewers/stage_viewer.h"
#include "devtools/viewers/viewers.h"
#include "devtools/wires/primitive_renderer.h"
#include "engine/scene/catalogue.h"
#include "field/actions/action_player.h"
#include "field/entities/things/thing_view.h"
#include "field/player/character_figure.h"
#include "field/world/map.h"
#include "masterdata/tables/players.h"
#include "save/settings.h"
#include "state/game/game.h"
#include "ui/text/localize_manager.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;
namespace fs = std::filesystem;

namespace {

constexpr int kFigure = 109010101;
constexpr float kAnimalHeight = 5;  // the same for all kinds, so that even small animals are easy to see
constexpr float kApart = 3.5f;      // distance of each figure from the middle, if there are two

// Plays the actions of all files in assets/ActionData: player actions with the player's figure, all others
// with each kind of animal. Hits are aimed at the other figure, and efficacies change their harm. A file is
// read again whenever one of its actions is chosen.
class ActionViewer : public StageViewer {
 public:
  using StageViewer::StageViewer;

  Wired<FigureReceiver> m_Figure{"m_Figure"}, m_Animal{"m_Animal"};
  Wired<field::Player> m_Player{"m_Player"};
  Wired<Text> m_Words{"m_Words"};
  Wired<Slider> m_Time{"m_Time"};
  Wired<ActorPlate> m_FigurePlate{"m_FigurePlate"}, m_AnimalPlate{"m_AnimalPlate"};
  Wired<GestureLine> m_Gesture{"m_Gesture"};
  FigureReceiver::Settings onStage;

  void OnUpdate() override {
    StageViewer::OnUpdate();
    constexpr float kFrames = 60;  // frames per second; the times of an action are counted in frames
    const field::Player& player = *m_Player;
    m_Words->SetText(fmt::format("{}\nframe {:.0f} of {:.0f}{}", source_,
                                 std::round(player.elapsedTime() * kFrames),
                                 std::round(player.totalTime() * kFrames), news_));
    m_Time->SetNormalized(player.totalTime() > 0 ? player.elapsedTime() / player.totalTime() : 0);
  }
  void Close() override {
    m_Player->Release();  // also releases the effects of the running action
    StageViewer::Close();
  }

 protected:
  void SetUp() override {
    m_Settings->AddSwitch("Again and again", false, [this](bool isOn) { loops_ = isOn; });
    m_Settings->AddSwitch("Moves as it acts", true, [this](bool isOn) {
      onStage.areStill = !isOn;
      m_Figure->object().Get<Animator>()->speed = isOn ? 1 : 0;
    });
    m_Settings->AddSwitch("Aims at the other one", true, [this](bool isOn) {
      aims_ = isOn;
      Show(std::max(0, m_Selector->chosen()));
    });
    m_Settings->AddSwitch("The camera stands still", false, [this](bool isOn) {
      isCameraFixed = isOn;
      if (isOn) LookFromTheFront();
    });
    m_Settings->AddSwitch("Each action is seen from the front", false,
                          [this](bool isOn) { turnsCamera_ = isOn; });
    m_Settings->AddSwitch("Where one can be hit", true, [this](bool isOn) {
      onStage.showsCollisions = isOn;
      for (auto* wires : m_Stand->GetAllInChildren<PrimitiveRenderer>()) wires->SetEnabled(isOn);
    });
    m_Player->onFinish = [this] {
      if (loops_) Show(m_Selector->chosen());
    };
    m_Figure->SetHeight(field::kFigureHeight);
    if (const auto& animals = game.tables.monsterDataDictionary(); animals.size() > 0)
      ShowAnimal(*animals.begin());  // the target of player actions, until another one is chosen
    StageViewer::SetUp();
    AddHits();
    AddEfficacies();
    AddGestures();
  }

  std::vector<std::string> Names() override {
    actions_.clear();
    const fs::path assets = Catalogue::Current().assets();
    std::error_code absent;
    std::vector<fs::path> files;
    for (const auto& file : fs::recursive_directory_iterator(assets / "ActionData", absent)) {
      if (file.is_regular_file()) files.push_back(fs::relative(file.path(), assets).replace_extension());
    }
    std::ranges::sort(files, std::greater());  // actions of players come first in the list
    for (const fs::path& file : files) {
      const auto content = Catalogue::Current().Load<field::ContentEntity>(file.string());
      if (content == nullptr) continue;
      if (file.parent_path().filename() == "Players") {
        Add(file, *content, file.stem().string(), nullptr);
      } else {
        AddForAnimals(file, *content);
      }
    }
    std::vector<std::string> names;
    std::ranges::transform(actions_, std::back_inserter(names), &Action::title);
    return names;
  }

  void Show(int index) override {
    const Action& action = actions_[index];
    source_ = fmt::format("{}, model {}", action.file, action.animal ? action.animal->prefabId : kFigure);
    m_Player->Release();
    if (action.animal != nullptr) ShowAnimal(*action.animal);
    animalActs_ = action.animal != nullptr;
    const auto content = Catalogue::Current().Load<field::ContentEntity>(action.file);
    if (content != nullptr) m_Player->Setup(*content, actor());
    const field::ActionEntity* entity = m_Player->GetActionEntity(action.name);
    const bool hits = entity != nullptr && !entity->hits.empty();
    actor().target = hits && aims_ ? &other() : nullptr;
    other().target = nullptr;
    Place(hits);
    if (turnsCamera_) LookFromTheFront();
    m_Player->Play(action.name);
  }

 private:
  struct Action {
    std::string title, file, name;
    const masterdata::MonsterData* animal;  // null: the player's figure acts
  };

  FigureReceiver& actor() const { return animalActs_ ? *m_Animal : *m_Figure; }
  FigureReceiver& other() const { return animalActs_ ? *m_Figure : *m_Animal; }

  void Add(const std::string& file, const field::ContentEntity& content, const std::string& who,
           const masterdata::MonsterData* animal) {
    for (const auto& action : content.actions)
      actions_.push_back({who + ": " + action.name, file, action.name, animal});
  }
  void AddForAnimals(const std::string& file, const field::ContentEntity& content) {
    for (const masterdata::MonsterData& animal : game.tables.monsterDataDictionary())
      Add(file, content, ui::LocalizeManager::instance()->GetServerText(animal.nameTextId), &animal);
  }

  void AddHits() {
    m_Settings->AddSwitch("Heavy hits", false, [this](bool isOn) { onStage.areHeavy = isOn; });
    m_Settings->AddText("What they hit with");
    std::vector<std::string> kinds;
    for (const HitEffects& hit : kHitEffects) kinds.emplace_back(devtools::NameOf(hit.kind));
    m_Settings->AddChoice(kinds, 0, [this](int kind) {
      onStage.hits = kind;
      Show(std::max(0, m_Selector->chosen()));
    });
  }
  void AddEfficacies() {
    m_Animal->work.defence.Add(FlagsOf(AttributeType::Cold), 0, 1);  // its fur protects the animal from cold
    m_Animal->work.defence.Add(FlagsOf(AttributeType::Fire), 0, -.5f);
    efficacies_.target = [this] { return EfficacyTarget{actor().work, other().work}; };
    efficacies_.onNews = [this](const std::string& words) { Tell(words); };
    efficacies_.AddTo(*m_Settings, game.tables);
    for (FigureReceiver* figure : {&*m_Figure, &*m_Animal}) {
      figure->work.onEfficacySucceeded.Add([this](const EfficacyWork& efficacy, const ActorWork& on) {
        ShowOutcome(on, "510100802");
        Tell(efficacy.data.name + " has taken hold of " + NameOf(on));
      });
      figure->work.onEfficacyFailed.Add([this](const EfficacyWork& efficacy, const ActorWork& on) {
        ShowOutcome(on, "500100202");
        Tell(efficacy.data.name + " has failed on " + NameOf(on));
      });
    }
    Tell("");
  }
  const char* NameOf(const ActorWork& actor) const {
    return &actor == &m_Figure->work ? "the player" : "the animal";
  }
  void ShowOutcome(const ActorWork& on, const char* effect) {
    if (!areTwo_.value_or(false)) Place(true);
    const FigureReceiver& figure = &on == &m_Figure->work ? *m_Figure : *m_Animal;
    map.effects->CreateEffectOneShot(
        effect, {.position = figure.object().Find(kMiddle)->position(), .layer = field::kFigureLayer});
  }
  void Tell(const std::string& words) {
    news_ = words.empty() ? "" : news_ + "\n" + words;
    const auto lines = 2 + std::ranges::count(news_, '\n');
    SheetOf(*m_Words).SetSizeDelta({320, 10 + 20 * lines});
    m_FigurePlate->Show(m_Figure->work);
    m_AnimalPlate->Show(m_Animal->work);
  }
  void AddGestures() {
    m_Settings->AddText("The way of a finger");
    std::vector<std::string> names{"None"};
    const std::vector<Gesture> gestures = ReadGestures();
    std::ranges::transform(gestures, std::back_inserter(names), &Gesture::name);
    m_Settings->AddChoice(names, 0, [this, gestures](int chosen) {
      if (chosen > 0) return m_Gesture->Render(gestures[chosen - 1].points);
      m_Gesture->ResetPoint();
    });
  }

  void ShowAnimal(const masterdata::MonsterData& animal) {
    auto& view = *m_Animal->object().Get<field::ThingView>();
    view.SetModel(animal.prefabId, {.turns = false});
    m_Animal->object().SetLocalScale(glm::vec3(kAnimalHeight / view.height()));
    m_Animal->SetHeight(view.height());
  }
  // Places one figure in the middle, or two of them half facing each other and half facing the camera.
  void Place(bool areTwo) {
    for (const auto& [figure, plate] :
         {std::pair(&*m_Figure, &*m_FigurePlate), std::pair(&*m_Animal, &*m_AnimalPlate)}) {
      figure->object().SetActive(areTwo || figure == &actor());
      plate->object().SetActive(areTwo);
    }
    const float x = areTwo ? kApart : 0, turn = areTwo ? 45 : 0;
    m_Figure->StandAt(-x, 180 - turn);
    m_Animal->StandAt(x, turn);  // the animal's model faces backwards
    if (std::exchange(areTwo_, areTwo) != areTwo) LookAt(field::kFigureHeight + (areTwo ? 1.5f : 0));
  }

  std::vector<Action> actions_;
  EfficacyTrial efficacies_;
  std::string source_;  // the file of the action, and the model that acts
  std::string news_;
  bool animalActs_ = false;
  std::optional<bool> areTwo_;
  bool loops_ = false, aims_ = true, turnsCamera_ = false;
};

void Fill(ActionViewer& viewer) {
  BuildStage(viewer);
  using Kind = FigureReceiver::Kind;
  Object& figure = Object::Create(kRoot, &*viewer.m_Stand);
  field::BuildCharacterFigure(figure, kFigure);
  viewer.m_Figure = figure.Add<FigureReceiver>(viewer.map, Kind::Player, viewer.onStage);
  Object& animal = Object::Create(kRoot, &*viewer.m_Stand);
  animal.Add<field::ThingView>();
  viewer.m_Animal = animal.Add<FigureReceiver>(viewer.map, Kind::Animal, viewer.onStage);
  viewer.m_Player = viewer.m_Stand->Add<field::Player>();
  viewer.m_Gesture = Object::Create("Gesture", &*viewer.m_Stand).Add<GestureLine>();
  viewer.m_Stand->SetLayerRecursively(field::kFigureLayer);
  viewer.m_Words = AddPlate(*viewer.m_Room, "Words", TextAnchor::MiddleCenter);
  SheetOf(*viewer.m_Words).SetPivot({.5f, 1});
  SheetOf(*viewer.m_Words).Place({.5f, 1}, {0, -4}, {320, 50});
  viewer.m_Time = theme::AddProgressBar(SheetOf(*viewer.m_Words).object(), "Time", 320);
  RectOf(viewer.m_Time->object()).Place({.5f, 0}, {0, -8}, {320, 16});
  Button& again = theme::AddIconButton(*viewer.m_Room, "ButtonAgain", theme::Icon::Again, 44);
  RectOf(again.object()).Place({.5f, 1}, {190, -29}, glm::vec2(44));
  again.onClick.AddFixed([&viewer] { viewer.m_Selector->Choose(viewer.m_Selector->chosen()); });
  for (const auto& [plate, side] : {std::pair(&viewer.m_FigurePlate, 0.f), {&viewer.m_AnimalPlate, 1.f}}) {
    *plate = AddActorPlate(*viewer.m_Room, "ActorPlate");
    RectOf((*plate)->object()).SetPivot({side, 0});
    RectOf((*plate)->object()).SetAnchors({side, 0}, {side, 0});
    RectOf((*plate)->object()).SetAnchoredPosition({side == 0 ? 92.f : -92.f, 36.f});
  }
}

}  // namespace

void AddActionViewer(state::Game& game, const field::Map& map) {
  AddViewer<ActionViewer>(game, map, "ActionViewer", true, Fill);
}

}  // namespace devtools

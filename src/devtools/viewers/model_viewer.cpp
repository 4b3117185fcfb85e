#include <fmt/format.h>

#include <algorithm>

#include "devtools/viewers/stage_viewer.h"
#include "devtools/viewers/viewers.h"
#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "engine/scene/maths.h"
#include "field/look/item_models.h"
#include "field/look/prop_models.h"
#include "field/look/thing_models.h"
#include "field/player/character_figure.h"
#include "masterdata/tables/items.h"
#include "masterdata/tables/players.h"
#include "state/game/game.h"
#include "ui/text/localize_manager.h"

namespace devtools {

using namespace engine;

namespace {

// Shows the models of all figures, things, props and items, and plays the motions of figures.
class ModelViewer : public StageViewer {
 public:
  using StageViewer::StageViewer;

 protected:
  std::vector<std::string> Names() override {
    AddFigures();
    for (const int id : field::ThingModels())
      Add(fmt::format("{} {}", KindOf(id), id), [id](Object& o) { AddSolids(o, field::ThingModel(id)); });
    for (int id = 0; id < field::kPropModels; ++id)
      Add(fmt::format("Prop {}", id), [id](Object& o) { field::AddModel(o, field::BuildPropModel(id)); });
    Add("Street lamp", [](Object& o) { field::AddModel(o, field::BuildStreetLamp()); });
    AddItems();
    std::vector<std::string> names;
    std::ranges::transform(models_, std::back_inserter(names), &Model::name);
    return names;
  }

  void Show(int index) override {
    if (shown_) Destroy(*shown_);
    m_Settings->Clear();
    AddStageSettings();
    shown_ = Instantiate("Model", &*m_Stand, models_[index].build);
    shown_->SetLayerRecursively(field::kFigureLayer);
    if (auto* animator = shown_->Get<Animator>()) AddMotions(*animator);
    LookAt(SizeOfShown());
  }

 private:
  struct Model {
    std::string name;
    std::function<void(Object&)> build;
  };

  void Add(std::string name, std::function<void(Object&)> build) {
    models_.push_back({std::move(name), std::move(build)});
  }
  static void AddSolids(Object& object, std::span<const field::Solid> solids) {
    field::AddModel(object, field::BuildModel(solids));
  }
  static const char* KindOf(int thing) {
    constexpr std::pair<int, const char*> kKinds[] = {{600, "Chest"},   {279, "Chest"}, {409, "Mark"},
                                                      {303, "Monster"}, {302, "Spot"},  {301, "Place"}};
    const auto kind = std::ranges::find(kKinds, thing / 1000000, &std::pair<int, const char*>::first);
    return kind != std::end(kKinds) ? kind->second : "Note";
  }

  void AddFigures() {
    for (const masterdata::Skin& skin : game.tables.skinDictionary()) {
      const std::string name = ui::LocalizeManager::instance()->GetServerText(skin.nameTextId);
      Add(fmt::format("{} {}", name, skin.prefabId), [id = skin.prefabId](Object& object) {
        object.SetLocalRotation(FromEuler({0, 180, 0}));
        field::BuildCharacterFigure(object, id);
      });
    }
  }
  void AddItems() {
    for (const masterdata::ItemData& item : game.tables.itemDataDictionary()) {
      if (item.illustId == 0) continue;
      const std::string name = ui::LocalizeManager::instance()->GetServerText(item.nameTextId);
      Add(fmt::format("{} {}", name, item.id),
          [id = item.illustId](Object& object) { AddSolids(object, field::ItemModel(id)); });
    }
  }
  void AddMotions(Animator& animator) {
    for (const auto& [name, value] : animator.plan()->parameters) {
      if (std::holds_alternative<bool>(value)) {
        m_Settings->AddButton(name, [&animator, name = name] { animator.SetTrigger(name); });
      } else {
        m_Settings->AddSlider(name + ", %", {0, 100, 0}, [&animator, name = name](float share) {
          animator.SetFloat(name, share / 100);
        });
      }
    }
  }
  float SizeOfShown() const {
    float size = 1;
    for (const MeshView* view : shown_->GetAllInChildren<MeshView>()) {
      const Bounds& bounds = view->mesh->bounds;
      const glm::vec3 top = view->object().position() - m_Stand->position() + bounds.max;
      size = std::max({size, top.y, bounds.max.x - bounds.min.x, bounds.max.z - bounds.min.z});
    }
    return size;
  }

  std::vector<Model> models_;
  Ref<Object> shown_;
};

}  // namespace

void AddModelViewer(state::Game& game, const field::Map& map) {
  AddViewer<ModelViewer>(game, map, "ModelViewer", true, BuildStage);
}

}  // namespace devtools

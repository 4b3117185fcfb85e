#include "devtools/actors/efficacy_trial.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/items.h"
#include "state/game/efficacies/efficacy_work.h"
#include "state/game/reading/reading.h"

namespace devtools {

using enum AttributeType;

namespace {

using Data = EfficacyWork::Data;
using Whom = EfficacyWork::Whom;

const std::vector<Data>& Own() {
  constexpr AttributeFlags kBlows = FlagsOf(Beat, Slash, Pierce);
  static const std::vector<Data> efficacies{
      {.name = "Stone skin", .whom = Whom::Myself, .flags = kBlows, .value = 40},
      {.name = "Anger",
       .whom = Whom::Myself,
       .side = &ActorWork::attack,
       .flags = kBlows,
       .coefficient = .5f},
      {.name = "Soaked", .flags = FlagsOf(Cold, Thunder), .coefficient = -.5f, .accuracy = 75},
      {.name = "Fear", .side = &ActorWork::attack, .flags = kBlows, .coefficient = -.5f, .accuracy = 50},
      {.name = "Moonless night",
       .whom = Whom::All,
       .flags = FlagsOf(Dark),
       .coefficient = -.3f,
       .accuracy = 50}};
  return efficacies;
}

}  // namespace

void EfficacyTrial::AddTo(Page& page, const masterdata::Database& tables) {
  page.AddText("Efficacies, which may fail");
  for (const Data& efficacy : Own()) page.AddButton(efficacy.name, [this, efficacy] { Use({efficacy}); });
  for (const masterdata::ItemData& item : tables.itemDataDictionary()) {
    std::vector<Data> efficacies;
    for (const state::EfficacyWork& work : state::EfficaciesOf(tables, item.efficacyGroupId))
      efficacies.push_back({.name = work.name, .updateTrigger = EfficacyWork::UpdateTrigger::Time});
    if (!efficacies.empty())
      page.AddButton(state::ServerText(item.nameTextId), [this, efficacies] { Use(efficacies); });
  }
  page.AddSwitch("None of them fails", false, [this](bool isOn) { force_ = isOn; });
  page.AddButton("End them all", [this] { EndAll(); });
}

void EfficacyTrial::Use(const std::vector<Data>& efficacies) {
  onNews("");
  EfficacyWorkList list;
  for (const Data& data : efficacies) list.push_back(std::make_shared<EfficacyWork>(data));
  std::ranges::copy(list, std::back_inserter(running_));
  ExecuteOneShot(list, target(), force_);
  for (const auto& waiting : list) onNews(waiting->data.name + " is left to the server");
}

void EfficacyTrial::EndAll() {
  for (const auto& efficacy : running_) efficacy->EndEfficacy();
  running_.clear();
  onNews("");
}

}  // namespace devtools

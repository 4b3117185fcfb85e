#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "app/flow/back_key.h"
#include "app/flow/sequence_manager.h"
#include "engine/input/input.h"
#include "engine/scene/catalogue.h"

namespace Fwk::Scene {

// The screen flow over plain screens that note what they are told. Every name is a screen but "Missing" and
// "Plain", a template without one.
struct Screens {
  class Screen : public SequenceBase {
   public:
    explicit Screen(Screens& world, std::string name) : world(world), name(std::move(name)) {}
    void Bootstrap(const Core::Parameters& parameters, bool forward) override {
      Note(forward ? "Bootstrap" : "Bootstrap back");
      if (parameters != nullptr && parameters->contains("left")) Note("was left");
    }
    void Backup(Core::Parameters& parameters) override {
      Note("Backup");
      if (parameters == nullptr) parameters = std::make_shared<Core::Parameters::element_type>();
      (*parameters)["left"] = true;
    }
    void ConnectFinish(const std::any&, bool success) override { Note(success ? "answer" : "no answer"); }
    bool IsInitialized() override { return !world.notReady.contains(name); }
    bool IsFinalized() override { return ++finalizing > 2; }
    void Open() override { Note("Open"); }
    void Close() override { Note("Close"); }

   private:
    void Note(const std::string& what) {
      world.log.push_back(name + " " + what);
      if (world.onNote) world.onNote(world.log.back());
    }
    Screens& world;
    std::string name;
    int finalizing = 0;
  };

  Screens() {
    engine::Catalogue::Current().AddTemplateFolder("Flow/", [this](engine::Object& o, std::string_view name) {
      if (name != "Plain") o.Add<Screen>(*this, std::string(name));
    });
    engine::Catalogue::Current().Add<engine::Template>("Flow/Missing", [](auto) { return nullptr; });
    flow.m_GetSequencePrefabPathEvent.Add([](const std::string& name) { return "Flow/" + name; });
    flow.m_IsFadeEvent.Add([](const std::string&, const std::string& next) { return next != "Near"; });
    flow.m_Fade = {.Out = [this] { fadeFrames = 3; },
                   .In = [this] { fadeFrames = 3; },
                   .isPlaying = [this] { return fadeFrames > 0; }};
  }

  void Step(int frames = 1) {
    while (frames-- > 0) {
      fadeFrames = std::max(0, fadeFrames - 1);
      engine.Step(1 / 30.f);
    }
  }
  void Settle() { Step(40); }
  void Enter(const std::string& name, bool stack = false) {
    flow.RequestChange(name, stack, false);
    Settle();
  }
  std::vector<std::string> TakeLog() { return std::exchange(log, {}); }
  std::size_t count() const { return flow.object().children().size(); }

  engine::Engine engine;
  engine::Input input{engine};
  BackKey& backKey = engine::Object::Create("back key").Add<BackKey>();
  SequenceManager& flow = engine::Object::Create("flow").Add<SequenceManager>();
  std::set<std::string> notReady;
  int fadeFrames = 0;
  std::vector<std::string> log;
  std::function<void(const std::string&)> onNote;
};

}  // namespace Fwk::Scene

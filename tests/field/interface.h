#pragma once

#include <string>
#include <vector>

#include "engine/canvas/text.h"
#include "engine/canvas/ui.h"
#include "engine/input/input.h"
#include "engine/scene/catalogue.h"
#include "state/game/game.h"
#include "ui/dialogs/templates.h"
#include "ui/logs/ui_initializer.h"
#include "ui/roots/back_key.h"
#include "ui/roots/layers.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize_manager.h"

// The dialogs and log lines with which the map informs the player, in Japanese. Lines appear without a delay.
struct Interface {
  Interface(engine::Engine& engine, const state::Game& game) : input(engine) {
    ui::CreateLayers();
    engine::Instantiate("texts", nullptr, [&](engine::Object& object) {
      auto& texts = object.Add<ui::LocalizeManager>();
      texts.m_TableFolder = MASTERDATA_FOLDER;
      texts.m_Tables = game.tables;
    });
    ui::AddDialogTemplates();
    engine::Object& logs = engine::Object::Create("logs");
    logs.Add<ui::BackKey>();
    logs.Add<ui::UIInitializer>(game.work);
    ui::InformationLogManager::instance()->m_NoticeLogManager.m_IntervalTime = 0;
    ui::AcquisitionLogManager::instance()->m_NoticeLogManager.m_IntervalTime = 0;
  }

  template <class T>
  static std::vector<T*> Find() {
    std::vector<T*> all;
    for (const char* layer : {"Root Foreground", "Root System"}) {
      for (T* found : ui::UIRoot::FindRoot(layer)->GetAllInChildren<T>()) all.push_back(found);
    }
    return all;
  }
  // Returns all text on the screen.
  static std::string Words() {
    std::string words;
    for (const auto* text : Find<engine::Text>()) words += text->text() + "\n";
    return words;
  }

  engine::Input input;
  engine::Ui ui{input};
};

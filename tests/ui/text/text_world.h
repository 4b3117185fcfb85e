#pragma once

#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "masterdata/store/database.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/masterdata/store/add_database.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/support/log_guard.h"
#include "ui/text/localize_manager.h"

// A game with a few rows of master data and the texts of the test.
class TextWorld {
 public:
  TextWorld() {
    using namespace masterdata;
    local_.Answer("MasterData/TextColorDefine",
                  WriteLocal(ReadText<TextColorDefine>("id\tcolor16\nred\tff0000\nblue\t0000ff\n")));
    local_.Answer("MasterData/Sound", std::string(4, '\0'));
    local_.Answer("MasterData/DebugBlockAttribute", std::string(4, '\0'));
    tables_.LoadMasterData();
    Answer<TextData>(
        "id\ttextJa\ttextEn\n"
        "1\t元気の[RR]ドリンク\tEnergy[RR] drink\n"
        "2\t広い[RR]サークル\tWide circle\n");
    Answer<ItemData>("id\tnameTextId\tefficacyGroupId\n1001\t1\t5\n1002\t99\t0\n");
    Answer<EfficacyGroup>(
        "id\tefficacyDataId1\tefficacyClass1\tefficacyDataId2\tefficacyClass2\tefficacyDataId3\t"
        "efficacyClass3\n"
        "5\t7\t120\t8\t120\t7\t130\n");
    Answer<FieldEfficacyData>(
        "id\tnameTextId\tefficacyValue\tefficacyCoefficient\tefficacyDuration\n"
        "7\t2\t12\t-0.125\t3600\n");
    server_.AnswerAllEmpty();
  }

  ui::LocalizeManager& Speak(const std::string& language, const std::string& clientTexts) {
    using namespace masterdata;
    engine::WriteFile(folder_.path / "MasterData/MessageLocal",
                      WriteLocal(ReadText<MessageLocal>("id\ttextJa\ttextEn\n" + clientTexts)));
    return *engine::Instantiate("texts", nullptr, [&](engine::Object& o) {
              auto& texts = o.Add<ui::LocalizeManager>();
              texts.m_Language = language;
              texts.m_TableFolder = folder_.path;
              texts.m_Tables = tables_;
            }).Get<ui::LocalizeManager>();
  }

  engine::Engine engine;

 private:
  template <class Row>
  void Answer(const std::string& text) {
    server_.Answer(masterdata::TableName<Row>() + ".pbf",
                   masterdata::WriteMessage(masterdata::ReadText<Row>(text)));
  }

  engine::TempFolder folder_;
  FakeSource server_, local_;
  masterdata::Database& tables_ = AddDatabase({server_, local_, [] { return 0; }});
};

#include "app/flow/sequence_setting.h"

namespace app {

namespace {

std::map<std::string, SequenceSetting>& Settings() {
  static std::map<std::string, SequenceSetting> settings;
  return settings;
}

}  // namespace

void AddSequence(SequenceSetting setting) { Settings().insert_or_assign(setting.name, std::move(setting)); }

const SequenceSetting& SequenceSettingOf(const std::string& name) { return Settings().at(name); }

const std::map<std::string, SequenceSetting>& AllSequences() { return Settings(); }

}  // namespace app

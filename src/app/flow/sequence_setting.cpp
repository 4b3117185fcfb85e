#include "app/flow/sequence_setting.h"

namespace app {

namespace {

std::map<std::string, SequenceSetting, std::less<>>& Settings() {
  static std::map<std::string, SequenceSetting, std::less<>> settings;
  return settings;
}

}  // namespace

void AddSequence(SequenceSetting setting) { Settings().insert_or_assign(setting.name, std::move(setting)); }

const SequenceSetting& SequenceSettingOf(std::string_view name) {
  static const SequenceSetting unknown{.scene = "Default", .group = FadeGroup::None};
  const auto found = Settings().find(name);
  return found != Settings().end() ? found->second : unknown;
}

const std::map<std::string, SequenceSetting, std::less<>>& AllSequences() { return Settings(); }

}  // namespace app

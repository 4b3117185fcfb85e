#include "engine/audio/cue_sheet.h"

#include <spdlog/spdlog.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace engine {

CueSheet::CueSheet(const std::string& name, std::string_view description, std::string_view sounds) {
  const auto json = nlohmann::json::parse(description);
  for (const auto& row : json.at("cues")) {
    Cue cue;
    cue.name = row.at("name").get<std::string>();
    cue.categories = row.value("categories", cue.categories);
    cue.volume = row.value("volume", cue.volume);
    cue.loop = row.value("loop", cue.loop);
    cue.leads = row.value("leads", cue.leads);
    cue.apart = row.value("apart", cue.apart);
    for (const auto& piece : row.at("sounds")) {
      const auto offset = piece.at("offset").get<std::size_t>(), size = piece.at("size").get<std::size_t>();
      try {
        if (offset > sounds.size() || size > sounds.size() - offset) throw std::runtime_error("cut off");
        cue.sounds.push_back(std::make_shared<Sound>(std::string(sounds.substr(offset, size))));
      } catch (const std::exception& e) {
        spdlog::error("sound of cue {} in {} is broken and stays silent: {}", cue.name, name, e.what());
      }
    }
    cues_.insert_or_assign(cue.name, std::move(cue));
  }
}

Cue* CueSheet::Find(std::string_view cue) {
  const auto found = cues_.find(cue);
  return found != cues_.end() ? &found->second : nullptr;
}

}  // namespace engine

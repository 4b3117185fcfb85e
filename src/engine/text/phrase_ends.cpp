#include "engine/text/phrase_ends.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <string>
#include <unordered_map>

#include "engine/unicode/utf8.h"

namespace engine {

namespace {

constexpr std::string_view kModel =
#include "engine/text/budoux/ja.inc"
    ;

// A piece of one to three characters speaks for or against an end at these places: from two characters before
// the piece to three after its beginning.
constexpr std::size_t kPlaces = 6, kPlacesBefore = 2;

struct Model {
  std::unordered_map<std::u32string, std::array<int, kPlaces>> pieces;
  int sum = 0;
};

// The model groups its pieces by their length and place. UW1 is the third character before an end, UW6 the
// third one behind it; BW1 to BW3 are the pairs around the end, and TW1 to TW4 the groups of three.
Model ReadModel() {
  Model model;
  const auto groups = nlohmann::json::parse(kModel);
  for (const auto& [group, pieces] : groups.items()) {
    const int place = (group[0] == 'B' ? 5 : 6) - (group[2] - '0');
    for (const auto& [piece, weight] : pieces.items()) {
      model.pieces[DecodeUtf8(piece)][place] = weight;
      model.sum += weight.get<int>();
    }
  }
  return model;
}

}  // namespace

std::vector<int> RatePhraseEnds(std::u32string_view text) {
  static const Model model = ReadModel();
  std::vector<int> ends(text.size() + kPlaces, -model.sum / 2);
  for (std::size_t begin = 0; begin < text.size(); ++begin) {
    for (std::size_t length = 1; length <= std::min<std::size_t>(3, text.size() - begin); ++length) {
      const auto piece = model.pieces.find(std::u32string(text.substr(begin, length)));
      if (piece == model.pieces.end()) continue;
      for (std::size_t i = 0; i < kPlaces; ++i) ends[begin + i] += piece->second[i];
    }
  }
  return {ends.begin() + kPlacesBefore, ends.begin() + kPlacesBefore + text.size()};
}

}  // namespace engine

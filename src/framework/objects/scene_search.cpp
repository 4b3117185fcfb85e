/*
 * Walks the object tree by name. The searches for a single object share one walk and differ only
 * in the test they hand to it, while the search for all matches has its own recursion, because it
 * must go on after a match.
 */
#include "framework/objects/scene_search.h"

namespace framework {

using engine::Object;

namespace {

template <class F>
Object* FindWhere(Object& self, const F& matches) {
  if (matches(std::string_view(self.name))) return &self;
  // A match deep below the first child wins over the second child itself.
  for (const auto& child : self.children()) {
    if (Object* found = FindWhere(*child, matches)) return found;
  }
  return nullptr;
}

bool HasPart(std::string_view name, std::string_view input, const std::vector<std::string_view>& separators) {
  // An empty input would otherwise match the empty part between two adjacent separators.
  if (input.empty()) return false;
  std::size_t begin = 0;
  for (std::size_t at = 0; at <= name.size();) {
    // The end of the name counts as a separator of length 1, so that the last part is compared too
    // and the loop then ends. In "Icon_Spot", "Icon" is compared at 4 and "Spot" at 9.
    std::size_t separator = at == name.size() ? 1 : 0;
    for (const std::string_view s : separators) {
      // The first separator in the list that fits is taken, so "__" must stand before "_" to have
      // an effect.
      if (separator == 0 && !s.empty() && name.substr(at).starts_with(s)) separator = s.size();
    }
    if (separator == 0) {
      ++at;
      continue;
    }
    if (name.substr(begin, at - begin) == input) return true;
    at += separator;
    begin = at;
  }
  return false;
}

}  // namespace

Object* FindRecursively(Object& self, std::string_view name) {
  return FindWhere(self, [&](std::string_view n) { return n == name; });
}

Object* StartsWithRecursively(Object& self, std::string_view name) {
  return FindWhere(self, [&](std::string_view n) { return n.starts_with(name); });
}

Object* EndsWithRecursively(Object& self, std::string_view name) {
  return FindWhere(self, [&](std::string_view n) { return n.ends_with(name); });
}

Object* MatchRecursively(Object& self, std::string_view input,
                         const std::vector<std::string_view>& separators) {
  return FindWhere(self, [&](std::string_view n) { return HasPart(n, input, separators); });
}

void MatchesRecursively(Object& self, std::vector<Object*>& found, std::string_view input,
                        const std::vector<std::string_view>& separators) {
  if (HasPart(self.name, input, separators)) {
    // Appends to what the caller's list already holds.
    found.push_back(&self);
    return;
  }
  for (const auto& child : self.children()) MatchesRecursively(*child, found, input, separators);
}

}  // namespace framework

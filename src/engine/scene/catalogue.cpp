#include "engine/scene/catalogue.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <optional>

#include "engine/scene/wiring.h"

namespace engine {

namespace {

struct ListedPart {
  const WiredPart* part;
  const Component* owner;
};
// Wired parts of the template that is being built. Main thread only.
std::optional<std::vector<ListedPart>> listed;

std::string_view FileName(std::string_view path) {
  const std::size_t slash = path.rfind('/');
  return slash == path.npos ? path : path.substr(slash + 1);
}

}  // namespace

WiredPart::WiredPart(const char* name) : name_(name) {
  if (listed) listed->push_back({this, nullptr});
}

WiredPart::~WiredPart() {
  if (listed) std::erase_if(*listed, [this](const ListedPart& l) { return l.part == this; });
}

Wiring::Wiring() : outermost_(!listed) {
  if (outermost_) listed.emplace();
}

Wiring::~Wiring() {
  if (outermost_) listed.reset();
}

void Wiring::Check(const std::string& templateName) const {
  if (!outermost_) return;
  for (const ListedPart& l : *listed) {
    if (!l.part->wired()) {
      throw UnwiredPart(fmt::format("template {}: {} has no {}", templateName,
                                    l.owner != nullptr ? l.owner->Name() : "a component", l.part->name()));
    }
  }
}

void Wiring::Claim(Component& component) {
  if (!listed) return;
  for (auto l = listed->rbegin(); l != listed->rend() && l->owner == nullptr; ++l) l->owner = &component;
}

Object& Instantiate(std::string name, Object* parent, std::function<void(Object&)> build) {
  auto made = std::unique_ptr<Object>(new Object(name));
  Object& object = *made;
  object.Attach(std::move(made), parent);
  try {
    Wiring wiring;
    build(object);
    wiring.Check(name);
  } catch (...) {
    object.Detach();  // the object was never woken, so no hook has to run
    throw;
  }
  if (parent == nullptr || parent->life_ != Object::Life::Asleep) object.Wake();
  return object;
}

Object& Instantiate(const Template& source, Object* parent) {
  return Instantiate(source.name + "(Clone)", parent, source.build);
}

Object& Template::Prototype() const {
  if (prototype_ == nullptr) {
    prototype_.reset(new Object(name));
    Wiring wiring;
    build(*prototype_);
    wiring.Check(name);
  }
  return *prototype_;
}

Catalogue& Catalogue::Current() {
  static Catalogue catalogue;
  return catalogue;
}

std::string Catalogue::Key(std::string_view path) {
  std::string key(path);
  std::ranges::transform(key, key.begin(), [](unsigned char c) { return std::tolower(c); });
  return key;
}

void Catalogue::AddTemplate(std::string path, std::function<void(Object&)> build) {
  auto source = std::make_shared<Template>();
  source->name = FileName(path);
  source->build = std::move(build);
  Add<Template>(std::move(path), [source](std::string_view) { return source; });
}

Catalogue::Any Catalogue::LoadAny(const Kind& kind, std::string_view path) const {
  if (path.find("..") != path.npos || path.starts_with('/')) return nullptr;
  try {
    for (const auto& [extension, read] : kind.files) {
      const std::filesystem::path file = assets_ / (std::string(path) + extension);
      std::error_code none;
      if (!assets_.empty() && std::filesystem::is_regular_file(file, none)) {
        if (Any found = read(file)) return found;
      }
    }
    const std::string key = Key(path);
    if (const auto exact = kind.exact.find(key); exact != kind.exact.end()) return exact->second(path);
    const std::string_view folder = std::string_view(key).substr(0, key.rfind('/') + 1);
    if (const auto made = kind.folders.find(folder); made != kind.folders.end()) return made->second(path);
  } catch (const std::exception& e) {
    spdlog::error("resource {}: {}", path, e.what());
  }
  return nullptr;
}

}  // namespace engine

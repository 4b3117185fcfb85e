#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/scene/object.h"

namespace engine {

// The plan of an object tree. `build` adds children and components, sets their values and wires them.
struct Template {
  std::string name;
  std::function<void(Object&)> build;
  // Returns a tree that was built but never woken, for code that needs sizes before it makes copies.
  Object& Prototype() const;

 private:
  mutable std::shared_ptr<Object> prototype_;
};

// Builds the whole tree, checks that every Wired part is filled, and only then wakes it: all creation hooks
// run inside this call, parents first. Throws UnwiredPart.
Object& Instantiate(const Template& source, Object* parent = nullptr);
Object& Instantiate(std::string name, Object* parent, std::function<void(Object&)> build);

struct UnwiredPart : std::logic_error {
  using std::logic_error::logic_error;
};

// Catalogue creates the game's resources by path: templates, scenes, textures, sounds and others. A file
// below the assets folder comes first, then the maker for the exact path, then the maker for its folder. With
// a maker for a folder, every numbered model or icon exists, as a stand-in drawn from its name.
class Catalogue {
 public:
  static Catalogue& Current();

  template <class T>
  using Maker = std::function<std::shared_ptr<T>(std::string_view path)>;

  template <class T>
  void Add(std::string path, Maker<T> maker) {
    Of<T>().exact[Key(path)] = Erase<T>(std::move(maker));
  }
  // Adds a maker for every path directly below a folder such as "Textures/Icons/".
  template <class T>
  void AddFolder(std::string folder, Maker<T> maker) {
    Of<T>().folders[Key(folder)] = Erase<T>(std::move(maker));
  }
  // Adds a way to read a T from files with an extension such as ".png".
  template <class T>
  void AddFileType(std::string extension,
                   std::function<std::shared_ptr<T>(const std::filesystem::path&)> read) {
    Of<T>().files.emplace_back(
        std::move(extension),
        [read = std::move(read)](const std::filesystem::path& p) -> Any { return read(p); });
  }
  void AddTemplate(std::string path, std::function<void(Object&)> build);

  // Returns the resource at a path. Null if there is none, or if its maker failed, which is logged.
  template <class T>
  std::shared_ptr<T> Load(std::string_view path) {
    return std::static_pointer_cast<T>(LoadAny(Of<T>(), path));
  }

  // Returns all resources that were added with an exact path and whose path begins like this, for tools that
  // show them.
  template <class T>
  std::vector<std::shared_ptr<T>> LoadAll(std::string_view beginning) {
    std::vector<std::shared_ptr<T>> found;
    for (const auto& [path, make] : Of<T>().exact) {
      if (path.starts_with(Key(beginning))) found.push_back(std::static_pointer_cast<T>(make(path)));
    }
    return found;
  }

  void SetAssets(std::filesystem::path folder) { assets_ = std::move(folder); }
  const std::filesystem::path& assets() const { return assets_; }

 private:
  using Any = std::shared_ptr<void>;
  using Make = std::function<Any(std::string_view)>;
  struct Kind {
    std::map<std::string, Make, std::less<>> exact, folders;
    std::vector<std::pair<std::string, std::function<Any(const std::filesystem::path&)>>> files;
  };

  template <class T>
  static Make Erase(Maker<T> maker) {
    return [maker = std::move(maker)](std::string_view path) -> Any { return maker(path); };
  }
  template <class T>
  Kind& Of() {
    return kinds_[typeid(T)];
  }
  static std::string Key(std::string_view path);  // makes paths equal that differ only in case
  Any LoadAny(const Kind& kind, std::string_view path) const;

  std::map<std::type_index, Kind> kinds_;
  std::filesystem::path assets_;
};

}  // namespace engine

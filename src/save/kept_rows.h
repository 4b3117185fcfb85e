#pragma once

#include <ctime>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "save/kept.h"

// Reads and writes the parts of the save. Only the source files of the parts include this header. Each lists
// its rows and then instantiates its base class:
//   template class Kept<Settings>;
namespace save {

inline engine::Preferences& Preferences() { return *engine::Services::Current().preferences; }
inline engine::ProtectedStore& Secrets() { return *engine::Services::Current().secrets; }

std::string DateText(framework::DateTime date);
framework::DateTime ReadDate(const std::string& text);
Ids ReadJsonList(const std::string& text, const char* name);
std::string WriteJsonList(const Ids& ids, const char* name);

// The version and time of the whole save. Every part updates them when it is saved.
inline constexpr char kVersion[] = "VERSION", kSavedAt[] = "DATE_TIME";

enum Trait {
  KeptByClear = 1,
  KeptByReset = 2,
  Secret = 4,
};

// One value of the save: its key on the device and its member in memory. Keys must not change, because
// players already have saves.
template <class Part>
struct Row {
  const char* key;
  std::variant<std::int32_t Part::*, bool Part::*, float Part::*, std::string Part::*,
               framework::DateTime Part::*, Ids Part::*>
      member;
  int traits = 0;
  const char* listName = nullptr;  // name of the list in its JSON

  bool Is(Trait trait) const { return (traits & trait) != 0; }
  std::string& SecretOf(Part& part) const { return part.*std::get<std::string Part::*>(member); }

  void Read(Part& part) const {
    const engine::Preferences& store = Preferences();
    std::visit(
        [&]<class T>(T Part::* place) {
          if constexpr (std::is_same_v<T, bool>) {
            part.*place = store.Get<std::int32_t>(key) != 0;
          } else if constexpr (std::is_same_v<T, framework::DateTime>) {
            part.*place = ReadDate(store.Get<std::string>(key));
          } else if constexpr (std::is_same_v<T, Ids>) {
            part.*place = ReadJsonList(store.Get<std::string>(key), listName);
          } else {
            part.*place = store.Get<T>(key);
          }
        },
        member);
  }

  void Write(const Part& part) const {
    std::visit(
        [&]<class T>(T Part::* place) {
          if constexpr (std::is_same_v<T, bool>) {
            Preferences().Set(key, static_cast<std::int32_t>(part.*place));
          } else if constexpr (std::is_same_v<T, framework::DateTime>) {
            Preferences().Set(key, DateText(part.*place));
          } else if constexpr (std::is_same_v<T, Ids>) {
            Preferences().Set(key, WriteJsonList(part.*place, listName));
          } else {
            Preferences().Set(key, part.*place);
          }
        },
        member);
  }

  void Copy(const Part& from, Part& to) const {
    std::visit([&](auto place) { to.*place = from.*place; }, member);
  }
};

template <class Part>
void Kept<Part>::Load() {
  static const Part kDefaults;
  engine::Preferences& store = Preferences();
  bool moved = false;
  for (const Row<Part>& row : Part::Rows()) {
    if (row.Is(Secret)) {
      if (store.Has(row.key)) {  // earlier versions kept secrets among the settings
        row.Read(self());
        if (!Secrets().Set(row.key, row.SecretOf(self()))) continue;
        store.Delete(row.key);
        moved = true;
      } else {
        row.SecretOf(self()) = Secrets().Get(row.key);
      }
    } else if (store.Has(row.key)) {
      row.Read(self());
    } else {
      row.Copy(kDefaults, self());
    }
  }
  if (moved) store.Flush();
  isOpen_ = true;
  if (!store.Has(kVersion)) self().Clear();  // no save yet
}

// Deletes old secrets first and writes new ones last: whenever the device fails, no secret is left beside the
// name of another account or player. A missing secret is requested at the next start.
template <class Part>
void Kept<Part>::Save() {
  if (!isOpen_) return;
  Preferences().Set(kVersion, kSaveVersion);
  Preferences().Set(kSavedAt, DateText(framework::TimeManager::UnixTimeToDate(std::time(nullptr))));
  for (const Row<Part>& row : Part::Rows()) {
    if (!row.Is(Secret)) {
      row.Write(self());
    } else if (Secrets().Has(row.key) && Secrets().Get(row.key) != row.SecretOf(self())) {
      Secrets().Delete(row.key);
    }
  }
  if (!Preferences().Flush()) return;
  for (const Row<Part>& row : Part::Rows()) {
    if (row.Is(Secret) && !row.SecretOf(self()).empty() && !Secrets().Has(row.key)) {
      Secrets().Set(row.key, row.SecretOf(self()));
    }
  }
}

template <class Part>
void Kept<Part>::Clear() {
  static const Part kDefaults;
  for (const Row<Part>& row : Part::Rows()) {
    if (!row.Is(KeptByClear)) row.Copy(kDefaults, self());
  }
}

template <class Part>
void Kept<Part>::Close() {
  self().Clear();
  isOpen_ = false;
}

template <class Part>
void Kept<Part>::Reset() {
  for (const Row<Part>& row : Part::Rows()) {
    if (row.Is(Secret)) {
      Secrets().Delete(row.key);
    } else if (!row.Is(KeptByReset)) {
      Preferences().Delete(row.key);
    }
  }
  Preferences().Delete(kVersion);
  Preferences().Delete(kSavedAt);
  Preferences().Flush();
  self().Clear();
}

}  // namespace save

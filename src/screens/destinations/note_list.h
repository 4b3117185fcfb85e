#pragma once

namespace screens {

struct NoteList {
  static constexpr char kName[] = "NoteList";
};

}  // namespace screens

#pragma once

#include "screens/kit/server_list.h"
#include "screens/notes/note_row.h"

namespace field {
struct Map;
}

namespace screens {

// Lists all notes of the player, who can read or edit them, or show them on the map.
class NoteListScreen : public Screen {
 public:
  NoteListScreen(state::Game& game, const field::Map& map);

  // -- Parts of the template
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Text> m_TextSort{"m_TextSort"};
  void OnClickSort();

  void OnClickBack() override;
  void Bootstrap(std::any& parameters, bool forward) override;

 protected:
  bool IsReady() override { return notes_.isLoaded(); }
  void SetUp() override;
  void ShowState() override;

 private:
  using Sort = network::services::MyNotes::Sort;

  void Read(const NoteWorkRef& note);
  void Edit(const NoteWorkRef& note);

  ServerList<NoteWorkRef, Sort, std::monostate> notes_;
};

void AddNoteListScreen(state::Game& game, const field::Map& map);

}  // namespace screens

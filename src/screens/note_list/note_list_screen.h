#pragma once

#include "app/system_ui/paging_request.h"
#include "screens/kit/screen.h"
#include "screens/notes/note_row.h"
#include "ui/lists/list_view.h"

namespace screens {

// All notes of the player, to be read, changed and found again on the map. Goes by the name "NoteList".
class NoteListScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Text> m_TextSort{"m_TextSort"};
  void OnClickSort();

  void OnClickBack() override;
  void Bootstrap(const framework::Parameters& parameters, bool forward) override;

 protected:
  bool IsReady() override { return m_IsLoaded; }
  void SetUp() override;

 private:
  using Sort = network::services::MyNotes::Sort;
  using Notes = std::vector<network::records::Note>;
  struct Everything {};
  struct Source : app::IPaging<Notes, Sort, Everything> {
    Source() { sort = Sort::UserDateDesc; }
    void GetPaging(int limit, int offset, OnFinish onFinish) override;
  };

  void Load(std::function<void()> then);
  void Reload();  // from the top, while nothing can be touched
  void ShowList();
  void Put(const Notes& notes, int offset);
  void FillRow(NoteRow& row, int index);
  void Read(const NoteWorkRef& note);
  void Edit(const NoteWorkRef& note);

  std::shared_ptr<Source> m_Source = std::make_shared<Source>();
  app::PagingRequest<Notes, Sort, Everything> m_Pages{m_Source};
  std::vector<NoteWorkRef> m_Notes;  // none where the page has not come
  bool m_IsLoaded = false;
};

void AddNoteListScreen(state::Game& game);

}  // namespace screens

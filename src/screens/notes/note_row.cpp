#include "screens/notes/note_row.h"

#include "engine/canvas/selectable.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/sound_setting.h"
#include "ui/widgets/text_clip.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using field::NoteWork;

void NoteRow::Setup(NoteWorkRef note) {
  note_ = std::move(note);
  object().SetActive(note_ != nullptr);
  if (note_ == nullptr) return;
  const auto show = [](Text& line, const std::string& words) { line.SetText(ui::ClipString(line, words)); };
  const NoteWork now = note_->WithLastWord();
  show(*m_TextTitle, now.GetDisplayTitle());
  show(*m_TextDetail, NoteWork::GetDateTimeName("NOTE_DATE_TIME_S", now.userDate) + "  " + now.viewName);
  m_NoteImage->Set(now.imageId, now.imageUrl);
}

NoteRow& BuildNoteRow(Object& object, const NoteRowLook& look) {
  constexpr float kPen = 44, kInset = 6;
  const float picture = look.height - 2 * kInset;
  NoteRow& row = object.Add<NoteRow>();
  Image& area = theme::AddArea(object, "Area", {});
  area.rect().Fill();
  Object& o = area.object();
  theme::AddControl<Button>(o).onClick.AddFixed([&row] { row.onClick(row.note()); });
  o.Add<ui::ButtonClickSound>();

  Object& frame = Object::Create("Picture", &o);
  RectOf(frame).Place({0, .5f}, {look.height / 2, 0}, glm::vec2(picture));
  row.m_NoteImage = AddNoteImage(frame);
  row.m_NoteImage->object().Get<Image>()->SetEnabled(false);  // its ground is the row

  // Both lines together are centred vertically.
  const auto line = [&](const char* name, float from, float to, float size, const Colour& colour) {
    Text& text = theme::AddText(o, name, "", size, colour, TextAnchor::MiddleLeft);
    text.SetRichText(false);
    text.rect().SetAnchors({0, .5f}, {1, .5f});
    text.rect().SetOffsetMin({look.height + kInset, from});
    text.rect().SetOffsetMax({-kPen - kInset - theme::kGap, to});
    return &text;
  };
  const float top = look.titleSize * 1.35f, bottom = look.detailSize * 1.5f, middle = (bottom - top) / 2;
  row.m_TextTitle = *line("TextTitle", middle, middle + top, look.titleSize, theme::kInk);
  row.m_TextTitle->SetWrap(false);
  row.m_TextDetail = *line("TextDetail", middle - bottom, middle, look.detailSize, theme::kInkSoft);
  row.m_TextDetail->SetWrap(false);

  Button& edit = theme::AddIconButton(o, "ButtonEdit", theme::Icon::Pen, kPen);
  RectOf(edit.object()).Place({1, .5f}, {-kPen / 2 - theme::kGap, 0}, glm::vec2(kPen));
  edit.onClick.AddFixed([&row] { row.onEdit(row.note()); });
  edit.object().Add<ui::ButtonClickSound>();
  return row;
}

}  // namespace screens

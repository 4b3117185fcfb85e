#include <fmt/format.h>

#include "devtools/requests/request_keeper.h"
#include "devtools/viewers/viewer.h"
#include "devtools/viewers/viewers.h"

namespace devtools {

namespace {

// The last requests of the game, the newest first: what was sent, and what came of it.
class RequestViewer : public TextViewer {
 public:
  using TextViewer::TextViewer;

 protected:
  void SetUp() override {
    m_Settings->AddButton("Read the list again", [this] { m_Selector->SetNames(Names()); });
    TextViewer::SetUp();
  }
  std::vector<std::string> Names() override {
    m_Entries.assign(RequestKeeper::entries().begin(), RequestKeeper::entries().end());
    std::vector<std::string> names;
    for (const auto& entry : m_Entries) {
      const std::size_t host = entry->url.find("//") + 2;
      names.push_back(fmt::format("{} {} {:.0f} ms {}", entry->code, NameOf(entry->method),
                                  entry->seconds * 1000, entry->url.substr(entry->url.find('/', host))));
    }
    return names;
  }
  void Show(int index) override {
    const auto& entry = *m_Entries[index];
    m_Words->SetText(fmt::format("{} {}\n{}\n{}\n\n{}", NameOf(entry.method), entry.url,
                                 entry.code != 0 ? fmt::format("answer {}", entry.code) : "no answer",
                                 entry.error, entry.sent));
  }

 private:
  std::vector<std::shared_ptr<const RequestKeeper::Entry>> m_Entries;
};

}  // namespace

void AddRequestViewer(state::Game& game) {
  AddViewer<RequestViewer>(game, "RequestViewer", false, FillWithWords);
}

}  // namespace devtools

#include "server/help.h"

#include <fmt/format.h>

#include <sstream>
#include <string_view>

#include "engine/files/files.h"

namespace server {

namespace {

struct Article {
  std::string title, text;
};

Article Read(const std::filesystem::path& page) {
  const std::string text = engine::ReadFile(page).value_or("\n");
  const size_t end = text.find('\n');
  return {text.substr(0, end), text.substr(end + 1)};
}

std::string Page(const Article& article, const std::string& language) {
  return fmt::format(
      "<!doctype html><html lang=\"{}\"><meta charset=\"utf-8\"><title>{} – walkmap</title>"
      "<style>body{{font:18px/1.7 sans-serif;max-width:34em;margin:2em auto;padding:0 1em;"
      "color:#2f3b45;background:#fffdf8}}a,h1{{color:#1f7651}}p{{white-space:pre-line}}"
      "@media(prefers-color-scheme:dark){{:root{{color-scheme:dark}}body{{color:#cdd9e3;background:#192856}}"
      "a,h1{{color:#78cfab}}}}</style>"
      "<h1>{}</h1><p>{}",
      language, article.title, article.title, article.text);
}

std::string List(const std::filesystem::path& folder, const std::string& language, bool newsOnly) {
  std::string links = "<ul>";
  std::istringstream lines(engine::ReadFile(folder / "pages.txt").value_or(""));
  for (std::string line, id, kind; std::getline(lines, line); kind.clear()) {
    std::istringstream(line) >> id >> kind;
    if (newsOnly && kind != "news") continue;
    links += fmt::format("<li><a href=\"/help/{}/articles/{}\">{}</a>", language, id,
                         Read(folder / language / (id + ".txt")).title);
  }
  return links;
}

}  // namespace

std::string HelpPage(const std::filesystem::path& folder, const std::string& path, const town::Text& terms) {
  constexpr std::string_view kArticles = "/articles/";
  const bool english = path.starts_with("/en");
  if (!english && !path.starts_with("/ja")) return "";
  const std::string language = path.substr(1, 2), page = path.substr(3);
  if (page.empty()) return Page({english ? "Help" : "ヘルプ", List(folder, language, false)}, language);
  if (page.starts_with("/categories/"))
    return Page({english ? "News" : "お知らせ", List(folder, language, true)}, language);
  std::string id = page == "/requests/new" ? "contact" : "";
  if (page.starts_with(kArticles)) id = page.substr(kArticles.size());
  if (id.find('/') != id.npos) return "";
  Article article = Read(folder / language / (id + ".txt"));
  if (id == "terms") article.text = english ? terms.en : terms.ja;
  return article.title.empty() ? "" : Page(article, language);
}

}  // namespace server

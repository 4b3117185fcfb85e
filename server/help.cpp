#include "server/help.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>

#include "server/reserved.h"

namespace server {

namespace {

struct Words {
  const char *ja, *en;
  const char* In(bool english) const { return english ? en : ja; }
};
struct Article {
  const char* id;
  Words title, text;
  bool isNews = false;
};

constexpr Article kArticles[] = {
    {"terms",
     {"利用規約", "Terms of service"},
     {"交通ルールを守り、まわりの人に気をつけて歩いてください。ほかの人を傷つける内容をメモに書かないでくださ"
      "い。",
      "Keep to the traffic rules and mind the people around you. Don't write notes that hurt others."}},
    {"privacy",
     {"プライバシーポリシー", "Privacy policy"},
     {"位置情報は、地図を塗るためだけに使います。このサーバーはお使いのパソコンで動いていて、データは外に送ら"
      "れません。",
      "Your position is used only to paint the map. This server runs on your own machine, and nothing leaves "
      "it."}},
    {"trade-law",
     {"特定商取引法に基づく表示", "Transactions Act"},
     {"このサーバーのショップは練習用です。お金はかかりません。",
      "The shop of this server is for practice. No real money is charged."}},
    {"payment-law",
     {"資金決済法に基づく表示", "Payment Services Act"},
     {"有償のあゆみ石と無償のあゆみ石の数は、設定の「アカウント」で確かめられます。無償のものから先に使われま"
      "す。",
      "Settings, \"Account\", shows how many paid and free walk stones you have. Free ones are used first."}},
    {"player",
     {"ランク", "Ranks"},
     {"ブロックを塗ると経験値がたまり、ランクが上がります。ランクが上がるたびに、あゆみ石がもらえます。サーク"
      "ルが広がるランクや、新しい機能が使えるようになるランクもあります。自分の足で歩いたブロックからは、経験"
      "値と、宝箱のあゆみ石がすべてもらえます。歩かずに塗ったブロックからは、その10分の1です。1個に満たないあ"
      "ゆみ石は、たまると1個になります。",
      "Painting blocks earns experience and ranks. Each rank brings walk stones; some also widen your circle "
      "or open something new. Blocks that you walk to bring all their experience, and all the walk stones of "
      "their chests; those that you paint in any other way bring a tenth. Parts of a stone add up."}},
    {"rides",
     {"電車や車に乗るとき", "On a train or in a car"},
     {"乗り物で通ったブロックは塗られずに、1日だけ光ります。そのあいだにタップするか、もう一度歩くと塗れます"
      "。自動ペイントが動いていれば、自動で塗られます。歩かずに塗ったときの経験値は、10分の1です。",
      "Blocks that you pass in a vehicle aren't painted, but glow for a day. Tap them, or walk there, to "
      "paint them. Auto paint does it by itself. Without a walk, they bring a tenth of the experience."}},
    {"achievements",
     {"実績", "Goals"},
     {"歩いた距離や塗ったブロックの数で達成されます。報酬は、実績の画面で受け取れます。",
      "Walk far and paint many blocks to reach them. Collect their rewards on the same page."}},
    {"block-bonus",
     {"エリア達成ボーナス", "Area bonuses"},
     {"町などのエリアをすべて塗ると、ごほうびにWPがもらえます。",
      "Paint all of an area, such as a neighbourhood, to earn WP."}},
    {"remote-mode",
     {"遠くを塗る", "Painting from afar"},
     {"塗ったブロックのとなりは、歩かなくても塗れます。必要なWP（ウォーキングポイント）は歩くとたまり、時間が"
      "たつと回復します。歩かずに塗ったときの経験値は、10分の1です。",
      "The neighbours of painted blocks can be painted without going there. It takes WP, your walking "
      "points, which come back with time and with every step. Without a walk, blocks bring a tenth of the "
      "experience."}},
    {"shop",
     {"ショップ", "The shop"},
     {"あゆみ石を購入できます。このサーバーではお金はかかりません。",
      "You can buy walk stones here. On this server they cost nothing."}},
    {"convenient-functions",
     {"便利機能", "Extras"},
     {"まとめ塗りや自動ペイントを買ったり、あゆみ石をアイテムと交換したりできます。使う前に、必要な数と残りの"
      "数が表示されます。",
      "Buy batch paint and auto paint, or exchange walk stones for items. You are told the price, and what "
      "is left, before anything is spent."}},
    {"batch-paint",
     {"まとめ塗り", "Batch paint"},
     {"アプリを閉じて歩いたブロックは、1日{free}"
      "ブロックまではその場で塗られます。残りと、乗り物で通ったブロックは、たまっていきます。まとめ塗りを買う"
      "と、たまったブロックが古い順に塗られ、使わなかった分は次の散歩に持ち越されます。もう一度そこを歩いて塗"
      "ることもできます。経験値は、歩いたブロックならすべて、乗り物で通っただけのブロックなら10分の1です。",
      "Of the blocks that you walk with the app closed, the first {free} of a day are painted at once. The "
      "others wait, and so do those that you pass in a vehicle. Batch paint paints what waits, oldest first; "
      "what you don't use of it is kept for your next walks. You can also walk there again. Blocks that you "
      "walked bring all their experience, those that you only passed in a vehicle a tenth."}},
    {"auto-paint",
     {"自動ペイント", "Auto paint"},
     {"電車や車に乗る日と、アプリを閉じて長く歩く日のためのものです。動いているあいだは、乗り物で通ったブロッ"
      "クも、アプリを閉じて歩いたブロックも、すべて塗られます。歩いたブロックは、1日{free}"
      "ブロックまでなら、自動ペイントがなくても塗られます。買うとすぐに始まります。残り時間は、地図の上のアイ"
      "コンで確かめられます。",
      "It is for rides, and for long walks with the app closed: meanwhile all blocks that you pass are "
      "painted. The first {free} that you walk on a day are painted without it. It begins at once, and an "
      "icon on the map tells how long it still lasts."}},
    {"settings",
     {"設定", "Settings"},
     {"音、地図の見え方、カメラの動かし方を変えられます。変えるとすぐに反映されます。",
      "Change the sound, the look of the map and how the camera moves. Every change takes effect at once."}},
    {"stamp-rally",
     {"スタンプラリー", "Stamp rallies"},
     {"決められたスポットでチェックインすると、スタンプがたまります。すべて集めると、あゆみ石が届きます。ラ"
      "リーを3つ達成するごとに、あゆみ石の代わりに新しい衣装がもらえます（衣装が全部そろうまで）。"
      "「今月のさんぽ帖」だけは、月の終わりまでです。",
      "Check in at the spots of a rally to collect its stamps. Collect them all for walk stones; every third "
      "rally brings a new costume instead, until you have them all. Only \"Walks of the month\" has an end: "
      "that of the month."}},
    {"spots",
     {"スポット", "Spots"},
     {"スポットに近づくとチェックインできます。時間が決まっているスポットもあります。",
      "Go near a spot to check in. Some are open only at certain hours."}},
    {"presents",
     {"プレゼント", "Presents"},
     {"持ちきれなかったアイテムは、受信箱の「プレゼント」に届きます。期限までに受け取ってください。これ以上持"
      "てないアイテムの代わりに、あゆみ石が見つかります。",
      "What doesn't fit into your item box waits among the presents in your inbox, for a while. In place of "
      "what you have plenty of, you find walk stones."}},
    {"purchases",
     {"購入について", "About purchases"},
     {"途中で止まった購入は、次にゲームを始めたときに続きから処理されます。二重に請求されることはありません"
      "。",
      "A purchase that was interrupted is finished when the game starts again. Nothing is charged twice."}},
    {"recovery-code",
     {"引き継ぎコード", "Transfer codes"},
     {"設定の「アカウント」で引き継ぎコードを発行し、新しい端末のタイトル画面で、名前とコードを入力してくださ"
      "い。",
      "Get a code in Settings, \"Account\". On the new device, enter your name and the code on the title "
      "screen."}},
    {"earlier-app",
     {"以前のアプリの記録", "Records from the earlier app"},
     {"以前のアプリのプレイヤーIDを入力すると、記録を一度だけ引き継げます。",
      "Enter your player ID from the earlier app to transfer its record. This works once."}},
    {"notes",
     {"メモ", "Notes"},
     {"好きな場所にメモを置けます。写真を付けることもできます。",
      "Leave notes at places you like, with a picture if you want."}},
    {"ways",
     {"歩いた道が、あなたの地図になります", "The streets you walk become your map"},
     {"ブロックの上を歩くと、そこに色がつきます。まずは近くの公園まで歩いてみましょう。",
      "Walk over a block to colour it. Why not begin with the park around the corner?"},
     true},
    {"seasons",
     {"季節のウォークと、今月のさんぽ帖", "Walks of the seasons and of the month"},
     {"年の瀬、お正月、お花見、夕涼み、もみじ。季節ごとのウォークで歩くと、実績の「イベント」であゆみ石がもら"
      "えます。スタンプラリーの「今月のさんぽ帖」は、月が変わると新しくなります。",
      "Year's end, New Year, blossoms, summer evenings, autumn leaves: walk with the season and collect walk "
      "stones under Goals, \"Events\". The rally \"Walks of the month\" starts again every month."},
     true},
};

std::string Page(const std::string& title, const std::string& body, bool english) {
  return fmt::format(
      "<!doctype html><html lang=\"{}\"><meta charset=\"utf-8\"><title>{} – "
      "walkmap</title><style>body{{font:18px/1.7 sans-serif;max-width:34em;margin:2em auto;padding:0 "
      "1em;color:#2f3b45;background:#fffdf8}}a,h1{{color:#1f7651}}</style><h1>{}</h1>{}",
      english ? "en" : "ja", title, title, body);
}

std::string List(bool english, bool newsOnly) {
  std::string links;
  for (const Article& article : kArticles) {
    if (newsOnly && !article.isNews) continue;
    links += fmt::format("<li><a href=\"/help/{}/articles/{}\">{}</a>", english ? "en" : "ja", article.id,
                         article.title.In(english));
  }
  return "<ul>" + links + "</ul>";
}

}  // namespace

std::string HelpPage(const std::string& path) {
  const bool english = path.starts_with("/en");
  if (!english && !path.starts_with("/ja")) return "";
  const std::string page = path.substr(3);
  constexpr std::string_view kArticlePath = "/articles/";
  if (page.empty()) return Page(english ? "Help" : "ヘルプ", List(english, false), english);
  if (page.starts_with("/categories/"))
    return Page(english ? "News" : "お知らせ", List(english, true), english);
  if (page == "/requests/new") {
    return Page(english ? "Contact us" : "お問い合わせ",
                english ? "This server runs on your own machine: nobody else reads what you write here."
                        : "このサーバーはお使いのパソコンで動いています。お問い合わせはどこにも届きません。",
                english);
  }
  const std::string id = page.starts_with(kArticlePath) ? page.substr(kArticlePath.size()) : "";
  const Article* article =
      std::ranges::find(kArticles, id, [](const Article& a) { return std::string(a.id); });
  if (article == std::end(kArticles)) return "";
  const std::string text = fmt::format(fmt::runtime(article->text.In(english)), fmt::arg("free", kFreeOfDay));
  return Page(article->title.In(english), text, english);
}

}  // namespace server

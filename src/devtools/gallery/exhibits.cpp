/*
 * Assembles the gallery's list, in which each entry pairs a name with a function that builds the
 * picture only when it is called. AllExhibits joins the hand-written exhibits first, wrapping
 * those that rely on a player with WithPlayer. It then compares the first word of each name with
 * the window templates and the screen sequences, and adds an entry for those not found. These
 * added entries go through ShowWindow, or through ViewOf without a fill function, and get their
 * text from SampleWords. The names are therefore keys as well as captions.
 */
#include "devtools/gallery/exhibits.h"

#include <algorithm>

#include "app/flow/sequence_setting.h"
#include "devtools/gallery/stage.h"
#include "engine/canvas/input_field.h"
#include "engine/scene/catalogue.h"
#include "framework/clock/time_manager.h"
#include "masterdata/store/folder_source.h"
#include "network/request/shared_records.h"
#include "screens/kit/screen_view.h"
#include "screens/spots/checkin_code_dialog.h"
#include "state/game/game.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/error_window.h"
#include "ui/dialogs/full_download_window.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/efficacies/efficacy_detail.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/purchase_window.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/field_dialogs/reward_receive_dialog.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/field_dialogs/walking_point_charge_dialog.h"
#include "ui/productions/production.h"
#include "ui/roots/ui_root.h"

namespace devtools {

using namespace engine;
using namespace ui;

namespace {

std::string Title() { return Say("きょうのさんぽ", "Today's walk"); }
// Contains a colour tag and a line break, so each window that uses it shows how it handles both.
std::string Words() {
  return Say("みどり町の<color=#B34615>12ブロック</color>を塗りました。\nとなりの町まで、あと少しです。",
             "You painted <color=#B34615>12 blocks</color> of Midori.\nThe next town is not far away.");
}

// Creates a player with some walk stones, unless there is one.
void AddPlayer(state::GameWork& work) {
  // Many exhibits call this in turn, so a player that already exists keeps its state. FillPlayer
  // and the EfficacyDetail exhibit read the time from TimeManager::instance(), so this has to run
  // before them.
  if (work.isEnabled()) return;
  Object& state = Object::Create("State");
  state.KeepAlive();
  state.Add<framework::TimeManager>();
  work.InitializeWork();
  work.wallet().ReflectWalkStone(
      network::records::WalkStone{.paidWalkStone = "0", .freeWalkStone = "250", .earned = 0, .spend = 0});
}

// Returns windows with the content that the game gives them. An exhibit's name begins with the name of its
// template. Windows that aren't listed here are added later, with sample text in their empty labels.
std::vector<Exhibit> ListedWindows() {
  // Returns a function that holds its own copy of the size, because it is called long after this
  // list has been built.
  const auto sized = [](MessageBox::WindowType size) {
    return [size] { MessageBox::Show(Words(), Title(), MessageBox::Parameter{.windowSize = size}); };
  };
  const auto linked = [](MessageBox::WindowType size) {
    // The link is put together when the list is made, while Words and Title are called when the
    // window is shown. It stands between two copies of the text, so that it appears in the middle
    // of a message and not at its end.
    const std::string link = "[LINK:/news/1]" + Say("くわしく見る", "Read more") + "[/LINK]";
    return [size, link] {
      LinkMessageBox::Show(Words() + link + Words(), Title(), LinkMessageBox::Parameter{.windowSize = size});
    };
  };
  // Words after the first space only tell variants apart: "MessageBox yes or no" still counts as
  // MessageBox in AllExhibits. A new entry whose first word differs from its template's name would
  // leave that template to be added a second time with sample text.
  return {
      {"MessageBox", [] { MessageBox::Show(Words(), Title()); }},
      {"MessageBox yes or no", [] { MessageBox::ShowYesNo(Words(), Title(), nullptr, nullptr); }},
      {"MessageBox for good",
       [] { MessageBox::ShowYesNo(Words(), Title(), nullptr, nullptr, {.isFinal = true}); }},
      {"UrgentMessageBox", [] { UrgentMessageBox::ShowYesNo(Words(), Title(), nullptr, nullptr); }},
      {"MessageBoxL", sized(MessageBox::WindowType::Large)},
      {"MessageBoxXL", sized(MessageBox::WindowType::XLarge)},
      {"AutoCloseMessageBox", [] { AutoCloseMessageBox::Show(Words(), 60); }},
      {"NetworkErrorWindow",
       [] { NetworkErrorWindow::Show("10500", NetworkErrorWindow::WindowType::Retry, nullptr); }},
      {"ErrorWindow", [] { ErrorWindow::Show(Words(), Title(), "10500", nullptr); }},
      {"InputMessageBox", [] { InputMessageBox::Show(Say("さくら", "Sakura"), Title(), nullptr, nullptr); }},
      {"MaintenanceWindow", [] { MaintenanceWindow::Show(Words(), nullptr, nullptr); }},
      {"LinkMessageBox", linked(MessageBox::WindowType::Medium)},
      {"LinkMessageBoxL", linked(MessageBox::WindowType::Large)},
      {"LinkMessageBoxXL", linked(MessageBox::WindowType::XLarge)},
      {"LinkMessageBoxXXL", linked(MessageBox::WindowType::XXLarge)},
      {"FullDownloadWindowBox", [] { FullDownloadWindow::Show({}, FullDownloadWindow::State::ShowAbout); }},
      {"FullDownloadWindowBox running",
       [] {
         // Show has to come first, because the next line uses the window through instance().
         FullDownloadWindow::Show({}, FullDownloadWindow::State::DLProgress);
         FullDownloadWindow::instance()->SetDownloadProgress(34, 120);
       }},
      {"BanWindow", [] { BanWindow::Show(Words(), BanWindow::WindowType::Ban, nullptr); }},
  };
}

// The windows of the map, with prices and ranks.
std::vector<Exhibit> WindowsOfTheMap(state::GameWork& work) {
  using Use = UseWalkStoneDialog;
  // This list isn't wrapped by WithPlayer, so entries that need a player add one themselves. The
  // parameter is copied into the function, but `work` is only referred to and must outlive the
  // exhibits.
  const auto use = [&work](Use::Parameter parameter) {
    return [&work, parameter] {
      AddPlayer(work);
      Use::Show(parameter);
    };
  };
  // The sample numbers of the remote case fit together: 720 points need 3 charges of 300, which
  // give 900 points and cost 3 times 100 = 300 walk stones. That is more than the 250 that
  // AddPlayer hands out.
  return {
      {"UseWalkStoneDialog", use({.mode = Use::Mode::RangePaint, .requiredWalkStone = 10})},
      {"UseWalkStoneDialog free", use({.mode = Use::Mode::RangePaint})},
      {"UseWalkStoneDialog afar", use({.mode = Use::Mode::RemoteWalkingPoints,
                                       .requiredWalkStone = 300,
                                       .chargePoints = 900,
                                       .requiredPoints = 720,
                                       .requiredChargeCount = 3})},
      {"QmpChargeWalkStoneDialog",
       [] {
         // The 50 stones at hand are fewer than the 100 that the charge needs.
         WalkingPointChargeDialog::Show({.maxPoints = 300, .currentWalkStone = 50, .requiredWalkStone = 100});
       }},
      {"RankUpDialog",
       [&work] {
         AddPlayer(work);
         RankUpDialog::Show(3, 4, nullptr, nullptr, nullptr);
       }},
      {"RankUpDialog several ranks",
       [&work] {
         AddPlayer(work);
         RankUpDialog::Show(1, 3, nullptr, nullptr, nullptr);
       }},
      {"RankUpDialog many ranks",
       [&work] {
         AddPlayer(work);
         RankUpDialog::Show(1, 9, nullptr, nullptr, nullptr);
       }},
      {"RewardReceive",
       [] {
         using state::RewardWork;
         RewardReceiveDialog::Show(
             {std::make_shared<RewardWork>(state::QuestIconKind::WalkStone, 0, 1250),
              std::make_shared<RewardWork>(state::QuestIconKind::Qmp, 0, 300, false, 0, true)},
             Title(), Words(), nullptr);
       }},
      {"PurchaseWindow",
       [] {
         const auto thing = [](state::QuestIconKind kind, int count) {
           return std::make_shared<state::RewardWork>(kind, 0, count);
         };
         // The prices and counts are plain samples; `price` is text, unlike the numbers in the
         // parts.
         PurchaseWindow::Show({.name = Title(),
                               .description = Words(),
                               .parts = {{thing(state::QuestIconKind::WalkStone, 1250), 12},
                                         {thing(state::QuestIconKind::Note, 30), 80, 99}},
                               .price = "120",
                               .isForWalkStones = true});
       }},
      {"CheckinCodeDialog", [] { screens::CheckinCodeDialog::Show("", nullptr); }},
      {"RankupProduction", [] { RankupProduction::Show(7, 8, nullptr); }},
      {"BlockBonusProduction", [] { BlockBonusProduction::Show(Title(), 3, nullptr); }},
      {"PlaceLvupProduction", [] { PlaceLvupProduction::Show(1, nullptr); }},
      {"StampRallyCompleteProduction", [] { StampRallyCompleteProduction::Show(Title(), nullptr); }},
      {"EfficacyDetail",
       [&work] {
         // The player must come first, because the start time below is read from the TimeManager.
         // The efficacy began 600 seconds ago and lasts 1800, so 20 minutes are left.
         AddPlayer(work);
         EfficacyDetail::Show({.name = Title(),
                               .description = Words(),
                               .iconType = masterdata::EfficacyIconType::UpCircle,
                               .appliedTime = framework::TimeManager::instance()->GetUnixTime() - 600,
                               .expireTime = 1800});
       }},
  };
}

// Writes sample text into labels that are still empty, one frame after the fixed texts were set.
class SampleWords : public Component {
 public:
  void OnLateUpdate() override {
    // One pass is enough, so the component switches itself off before it starts.
    SetEnabled(false);
    for (Text* text : object().GetAllInChildren<Text>()) {
      // Text inside an input field stands for what a player types, so an empty one stays empty.
      if (!text->text().empty() || text->object().GetInParents<InputField>()) continue;
      const auto has = [&](const char* part) { return text->object().name.find(part) != std::string::npos; };
      // A label narrower than 160 units is treated as a number whatever its name, because a
      // sentence wouldn't fit. This test wins over the next one: a label called "TitleCount" gets
      // "1,234", and a wide one called "Title" gets the title. The names are compared with their
      // capitals.
      const bool isNumber = has("Number") || has("Count") || text->rect().size().x < 160;
      text->SetText(isNumber ? "1,234" : has("Title") || has("Name") ? Title() : Words());
    }
  }
};

// Puts the template on the layer directly, without the window's own Show method, so nothing but
// SampleWords supplies content.
void ShowWindow(const Template& source) {
  Object& window = Instantiate(source, UIRoot::FindRoot("Root System"));
  window.Add<SampleWords>();
  auto* dialog = window.Get<Dialog>();
  if (dialog == nullptr) return;
  // Brings the opening tweens to their end at once, so that the picture shows the finished window
  // and not a moment of its animation.
  for (const auto& tween : dialog->m_Tweeners) tween->ReflectEnd();
}

// `asleep` belongs to the caller, because the prototype has to stay alive after this function
// returns.
void ShowScreen(const std::string& screen, Template& asleep, const std::function<void(Object& view)>& fill) {
  // Starts from a fresh template, so that showing the same exhibit again doesn't work with the
  // prototype of the last time.
  asleep = Template();
  asleep.build = app::AllSequences().at(screen).build;
  asleep.Prototype();
  // The views are found by their layer, as Prototype isn't asked for them. Everything on "Root
  // Main" is treated as part of this screen, so the layer should be empty before the call.
  for (const auto& view : UIRoot::FindRoot("Root Main")->children()) {
    if (fill) {
      fill(*view);
    } else {
      view->Add<SampleWords>();
    }
    // Opens the view only after `fill` has set its content.
    if (auto* sheet = view->Get<screens::ScreenView>()) sheet->Open();
  }
}

// Adds a player to the game before each exhibit.
std::vector<Exhibit> WithPlayer(state::GameWork& work, std::vector<Exhibit> exhibits) {
  for (Exhibit& exhibit : exhibits) {
    // The old function moves into the capture before the new one is assigned to the same member.
    // Calling exhibit.show inside instead would refer to a loop variable that no longer exists.
    exhibit.show = [&work, show = std::move(exhibit.show)] {
      AddPlayer(work);
      show();
    };
  }
  return exhibits;
}

}  // namespace

Exhibit ViewOf(const std::string& screen, std::string name, std::function<void(Object& view)> fill) {
  // A std::function may be copied, and its copies then share this one template. The pointer also
  // lets the function change the template although its own captures are constant.
  return {std::move(name), [screen, fill = std::move(fill), asleep = std::make_shared<Template>()] {
            ShowScreen(screen, *asleep, fill);
          }};
}

std::vector<Exhibit> AllExhibits(state::Game& game) {
  std::vector<Exhibit> all = WidgetPages();
  std::ranges::move(ListedWindows(), std::back_inserter(all));
  std::ranges::move(WindowsOfTheMap(game.work), std::back_inserter(all));
  // The elements of a braced list are constant, so each one is copied into `exhibits` before it
  // can be moved on.
  for (auto exhibits : {Items(game), WindowsInUse(), ScreensInUse(game), HomeInUse(game), InboxAndShops(game),
                        StatusAndCostumes(game)}) {
    std::ranges::move(WithPlayer(game.work, std::move(exhibits)), std::back_inserter(all));
  }
  // Whether no exhibit shows this window or screen yet. The missing ones are added as their templates define
  // them.
  const auto isMissing = [&](const std::string& name) {
    // Compares only the part before the first space, so "Home busy" stands for "Home". Without a
    // space, find returns npos and substr yields the whole name.
    return std::ranges::none_of(all,
                                [&](const Exhibit& e) { return e.name.substr(0, e.name.find(' ')) == name; });
  };
  // Collected apart from `all`, so that isMissing sees only the hand-written exhibits. A screen
  // that shares its name with an added window still gets an entry of its own.
  std::vector<Exhibit> rest;
  for (const auto& source : Catalogue::Current().LoadAll<Template>("Prefabs/UI/")) {
    // Copies the pointer to the template into the function, since the loop variable is gone when
    // the exhibit is shown.
    if (isMissing(source->name)) rest.push_back({source->name, [=] { ShowWindow(*source); }});
  }
  for (const auto& [name, setting] : app::AllSequences()) {
    if (isMissing(name)) rest.push_back(ViewOf(name, name, nullptr));
  }
  std::ranges::move(rest, std::back_inserter(all));
  return all;
}

}  // namespace devtools

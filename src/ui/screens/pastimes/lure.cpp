#include "ui/screens/pastimes/lure.h"

#include "features/lure.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr const char* kLevels[] = {"無し", "半分", "標準", "２倍", "３倍"};

}  // namespace

void Game01_Call_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "魔寄せ");
    news_ = IsMayoseGaugeOpen(app);
    levels_ = GetMayoseLvTbl(app);
    const int count = static_cast<int>(levels_.size());
    const auto places = Layout::make_copies(screen(), "select_button", count, true);
    for (int i = 0; i < count; ++i) {
        rt::Object& place = *places[i];
        rt::ui::box_of(place).position.x =
            (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * 180;
        const int level = levels_[i];
        buttons_.add(app, Mapper(place), kLevels[level], [this, level] { choose(level); });
    }
    buttons_.add(app, screen().child("mon_call"), "すぐに戦闘開始！（３連続戦闘）",
                 [this] { ask(); });
    under_cursor_ = count;
    show_level();
}

void Game01_Call_Controller::Setup() {
    buttons_.take_focus(app, call(), under_cursor_);
    // The call stands alone below the row of levels.
    for (int i = 0; i < call(); ++i) {
        for (const auto dir : {ESelectableDir::Up, ESelectableDir::Down})
            buttons_[i].Move.link(dir, &buttons_[call()]);
    }
    show_level();
    if (!news_) return;
    say("この場所の敵遭遇率設定が\n全て使用可能になった！");
}

/// The level under the cursor holds at once.
void Game01_Call_Controller::Run() {
    buttons_.run();
    if (buttons_.selected() == under_cursor_) return;
    under_cursor_ = buttons_.selected();
    if (under_cursor_ < call()) choose(levels_[under_cursor_]);
}

void Game01_Call_Controller::choose(int level) {
    SetMayoseLv(app, level);
    show_level();
}

void Game01_Call_Controller::show_level() {
    const int now = GetMayoseLv(app);
    screen().get<rt::ui::Text>("category2/TEXT2")->text = kLevels[now];
    for (int i = 0; i < call(); ++i) {
        const bool holds = levels_[i] == now;
        Mapper(*buttons_[i].Root()).object("now")->set_active(holds);
        if (!holds) continue;
        for (const auto dir : {ESelectableDir::Up, ESelectableDir::Down})
            buttons_[call()].Move.link(dir, &buttons_[i]);
    }
}

void Game01_Call_Controller::ask() {
    Bridge::ask(app, this,
                {.text = "周辺の敵を引き寄せますか？\n※３連続戦闘が発生します",
                 .answers = {"引き寄せて戦闘する", "やめておく"}},
                [this] {
                    MayoseBattleSet(app);
                    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
                });
}

namespace {

const Screen<Game01_Call_Controller> kGame01Call{"Game01_Call"};

}  // namespace

}  // namespace seirinki::XdGUI

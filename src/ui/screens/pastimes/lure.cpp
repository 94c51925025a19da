/*
 * Lets the player set the rate of encounters or start a fight at once. The buttons of the levels
 * and the two that call monsters share one grid, so an index below call() is a level and the two
 * from call() on start a fight. Run() applies a level as soon as the cursor reaches it, while the
 * call buttons first ask for confirmation. show_level() reads the level back from the game instead
 * of keeping a copy here.
 */
#include "ui/screens/pastimes/lure.h"

#include "battle/flow/chains.h"
#include "common/text.h"
#include "features/lure.h"
#include "platform/purse.h"
#include "say/pastimes.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// Indexed by the level itself, not by the position of its button, so the levels used here have to
// be 0 to 4.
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
        // Centers the row on x = 0 with steps of 180. Three levels are at -180, 0 and 180.
        rt::ui::box_of(place).position.x =
            (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * 180;
        const int level = levels_[i];
        buttons_.add(app, Mapper(place), kLevels[level], [this, level] { choose(level); });
    }
    buttons_.add(app, screen().child("mon_call"), say::fight_at_once,
                 [this] { ask(Lured::nearby); });
    buttons_
        .add(app, screen().child("rare_call"), say::call_rare_enemy(full_width(kPreciousLurePrice)),
             [this] { ask(Lured::rare); })
        .SetGrayDown(!IsMayoseBattleOK(app, Lured::rare));
    screen().get<rt::ui::Text>("stones/TEXT1")->text = std::to_string(kakin_dat_get(app));
    // Starts on the first call button. Run() acts only when the cursor moves away from this index,
    // so opening the screen doesn't change the level.
    under_cursor_ = call();
    show_level();
}

void Game01_Call_Controller::Setup() {
    buttons_.take_focus(app, call(), under_cursor_);
    // The two buttons that call monsters are below the row of encounter rates, one above the other.
    UiButtonExt &near = buttons_[call()], &rare = buttons_[call() + 1];
    for (int i = 0; i < call(); ++i) {
        buttons_[i].Move.link(ESelectableDir::Up, &rare);
        buttons_[i].Move.link(ESelectableDir::Down, &near);
    }
    near.Move.link(ESelectableDir::Down, &rare);
    rare.Move.link(ESelectableDir::Up, &near);
    // Adds the links from the call buttons back to the row. With the links above, Down leads from
    // the row to the near button, then to the rare one and back to the row.
    show_level();
    if (!news_) return;
    say(say::all_rates_open);
}

/// Applies the encounter rate under the cursor immediately.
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

// Marks the level that is in force and makes it the place where the cursor returns to the row: Up
// from the near button and Down from the rare one. These links have to follow each change of
// level. If the level has no button, no mark is shown and the links stay as they were.
void Game01_Call_Controller::show_level() {
    const int now = GetMayoseLv(app);
    screen().get<rt::ui::Text>("category2/TEXT2")->text = kLevels[now];
    for (int i = 0; i < call(); ++i) {
        const bool holds = levels_[i] == now;
        Mapper(*buttons_[i].Root()).object("now")->set_active(holds);
        if (!holds) continue;
        buttons_[call()].Move.link(ESelectableDir::Up, &buttons_[i]);
        buttons_[call() + 1].Move.link(ESelectableDir::Down, &buttons_[i]);
    }
}

// Checks the condition before the question, so a gray button that is pressed anyway gets an
// explanation. The fight is set only in the callback of the question, before the screen closes.
void Game01_Call_Controller::ask(Lured who) {
    if (!IsMayoseBattleOK(app, who)) return say(say::too_few_stones_to_lure);
    const std::string text = who == Lured::rare
                                 ? say::lure_rare_enemy(full_width(kPreciousLurePrice))
                                 : say::lure_nearby;
    Bridge::ask(app, this, {.text = text, .answers = {"引き寄せて戦闘する", "やめておく"}},
                [this, who] {
                    MayoseBattleSet(app, who);
                    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
                });
}

namespace {

const Screen<Game01_Call_Controller> kGame01Call{"Game01_Call"};

}  // namespace

}  // namespace seirinki::XdGUI

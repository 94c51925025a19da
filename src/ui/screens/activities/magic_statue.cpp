/*
 * Lets the player choose an encounter rate or start a battle at a magic statue. A single
 * `ButtonGrid` holds one button per available rate, followed by the button for nearby monsters and
 * the one for a rare enemy, so positions in it are derived from the size of `levels_`. Moving the
 * cursor to a rate applies it at once, while a battle needs a confirmation. Each change of the
 * rate goes through `show_level`, which also updates where the direction keys lead.
 */
#include "ui/screens/activities/magic_statue.h"

#include "activities/magic_statue.h"
#include "battle/flow/battle_series.h"
#include "common/text.h"
#include "messages/activities.h"
#include "platform/purse.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// The names of the encounter rates, by level: none, half, normal, double, triple.
constexpr const char* kRateNames[] = {"無し", "半分", "標準", "２倍", "３倍"};
constexpr int kRareEnemyPrice = kPreciousLurePrice;  ///< in star stones

}  // namespace

void Game01_Call_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "魔寄せ");
    has_new_rates_ = IsMayoseGaugeOpen(app);
    // Must be filled before anything uses `rate_count` or the positions of the two battle buttons.
    levels_ = GetMayoseLvTbl(app);
    constexpr float kButtonDistance = 180;
    const int count = static_cast<int>(levels_.size());
    // Centres the row around 0. Five rates give x = -360, -180, 0, 180 and 360, four give -270,
    // -90, 90 and 270.
    const float middle = static_cast<float>(count - 1) / 2;
    const auto copies = Layout::make_copies(screen(), "select_button", count);
    for (int i = 0; i < count; ++i) {
        rt::Object& copy = *copies[i];
        rt::ui::box_of(copy).position.x = (static_cast<float>(i) - middle) * kButtonDistance;
        // The position of a button isn't its level, since the list of levels decides which ones
        // are offered. Each level must be a valid index of `kRateNames`.
        const int level = levels_[i];
        buttons_.add(app, Mapper(copy), kRateNames[level], [this, level] { set_level(level); });
    }
    buttons_.add(app, screen().child("mon_call"), message::fight_at_once,
                 [this] { confirm_battle(LureKind::nearby); });
    buttons_
        .add(app, screen().child("rare_call"),
             message::call_rare_enemy(full_width(kRareEnemyPrice)),
             [this] { confirm_battle(LureKind::rare); })
        .SetGrayDown(!IsMayoseBattleOK(app, LureKind::rare));
    screen().get<rt::ui::Text>("stones/TEXT1")->text = std::to_string(kakin_dat_get(app));
    // The cursor starts on a battle button, so opening the screen doesn't change the rate.
    cursor_button_ = nearby_call_button();
    show_level();
}

void Game01_Call_Controller::Setup() {
    buttons_.take_focus(app, rate_count(), cursor_button_);
    // The two buttons that call monsters are below the row of encounter rates, one above the other.
    UiButtonExt &nearby_button = buttons_[nearby_call_button()],
                &rare_button = buttons_[rare_call_button()];
    // The vertical links form a ring: down from a rate leads to the nearby button, then to the
    // rare one, and from there back to the current rate.
    for (int i = 0; i < rate_count(); ++i) {
        buttons_[i].Move.link(ESelectableDir::Up, &rare_button);
        buttons_[i].Move.link(ESelectableDir::Down, &nearby_button);
    }
    nearby_button.Move.link(ESelectableDir::Down, &rare_button);
    rare_button.Move.link(ESelectableDir::Up, &nearby_button);
    show_level();  // links the two buttons with the current rate
    if (has_new_rates_) show_message(message::all_rates_open);
}

/// Applies the encounter rate under the cursor immediately.
void Game01_Call_Controller::Run() {
    buttons_.animate_cursor();
    if (buttons_.selected() == cursor_button_) return;
    cursor_button_ = buttons_.selected();
    // On a battle button the last rate stays in force. With five rates, positions 5 and 6 set
    // nothing.
    if (cursor_button_ < rate_count()) set_level(levels_[cursor_button_]);
}

void Game01_Call_Controller::set_level(int level) {
    SetMayoseLv(app, level);
    show_level();
}

// Marks the current rate and points both battle buttons to it. If the current level isn't among
// `levels_`, no button is marked and the links stay as they were.
void Game01_Call_Controller::show_level() {
    const int current_level = GetMayoseLv(app);
    screen().get<rt::ui::Text>("category2/TEXT2")->text = kRateNames[current_level];
    for (int i = 0; i < rate_count(); ++i) {
        const bool is_current = levels_[i] == current_level;
        Mapper(*buttons_[i].Root()).object("now")->set_active(is_current);
        if (!is_current) continue;
        // The keys move from the buttons that call monsters to the current rate.
        buttons_[nearby_call_button()].Move.link(ESelectableDir::Up, &buttons_[i]);
        buttons_[rare_call_button()].Move.link(ESelectableDir::Down, &buttons_[i]);
    }
}

// Checks the conditions again when pressed, as the grey state of the rare button was set only once
// in `Initialize`.
void Game01_Call_Controller::confirm_battle(LureKind kind) {
    if (!IsMayoseBattleOK(app, kind)) return show_message(message::too_few_stones_to_lure);
    const std::string text = kind == LureKind::rare
                                 ? message::lure_rare_enemy(full_width(kRareEnemyPrice))
                                 : message::lure_nearby;
    Bridge::ask_question(app, this, {.text = text, .answers = {"引き寄せて戦闘する", "やめておく"}},
                         [this, kind] {
                             // The battle is set up only after the player agrees, and before the
                             // screen closes.
                             MayoseBattleSet(app, kind);
                             Bridge::XdGUIEnd(app, ETransition::FadeLayer);
                         });
}

namespace {

const Screen<Game01_Call_Controller> kGame01Call{"Game01_Call"};

}  // namespace

}  // namespace seirinki::XdGUI

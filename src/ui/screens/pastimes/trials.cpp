/*
 * Lets the player pick a trial and passes the choice on through choose_trial(). Cups, arrows and
 * the direction keys all end in select(), which stores level_ and rewrites the texts and the
 * cursor to match, so these can't drift apart. The screen closes through leave(), either with the
 * confirmed level or with kNoTrial.
 */
#include "ui/screens/pastimes/trials.h"

#include "common/text.h"
#include "features/arena.h"
#include "say/pastimes.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Game01_Arena02_Controller::Initialize() {
    constexpr int kFirstCup = 205;
    UtilityUI::SetTitleText(screen(), "メテオジム");
    const int count = GetArenaSelectMax(app);
    cups_ = Layout::Make<UiTrophyCup>(
        app, screen(), "obj_all_button", count, [this, count](UiTrophyCup& cup, int level) {
            // Centers the row on x = 0 with steps of 122. Four cups are at -183, -61, 61 and 183.
            rt::ui::box_of(*cup.Root()).position.x =
                (static_cast<float>(level) - static_cast<float>(count - 1) / 2) * 122;
            // The listener gets this number back as its argument, and select() compares it with
            // the level to place the cursor. It therefore has to be the level itself.
            cup.button()->Id = level;
            cup.button()->SetIconImg(kFirstCup + level);
            cup.button()->SetOnClickListener([this](int id) {
                Bridge::Sound::PlaySe(app, ESound::OK);
                select(id);
            });
            if (ChkArenaClear(app, level)) cup.SetClearStates();
        });
    const auto arrow = [&](std::string_view name, int by) {
        auto button = std::make_unique<UiButtonImgOnly>(app, *screen().object(name), 0);
        button->SetOnClickListener([this, by](int) { step(by); });
        button->SetGrayDown(count < 2);
        return button;
    };
    left_ = arrow("scroll_L_sc_button", -1);
    right_ = arrow("scroll_R_sc_button", 1);
    go_.add(app, screen().child("tyousen_sc_button"), "挑戦する", [this] { ask(); });
    // Opens on the last cup of the row. This comes after the cups are made, because select() sets
    // their cursors.
    select(count - 1);
}

void Game01_Arena02_Controller::Setup() {
    go_.take_focus(app, 1);
    go_.take_key(app);
    // The focus is on the start button, so left and right are free to change the trial while that
    // button stays selected.
    go_[0].Move.FuncDir = [this](ESelectableDir dir) {
        if (dir == ESelectableDir::Left) step(-1);
        if (dir == ESelectableDir::Right) step(1);
        return false;
    };
}

// Shared by the arrows and the keys. With fewer than two cups there is nothing to change to, so it
// returns before the sound. The keys need this check, because graying affects only the arrows.
void Game01_Arena02_Controller::step(int by) {
    const int count = static_cast<int>(cups_.size());
    if (count < 2) return;
    Bridge::Sound::PlaySe(app, ESound::Select);
    select(InputFocus::next_value(app, level_, by, count));
}

void Game01_Arena02_Controller::select(int level) {
    level_ = level;
    const auto write = [&](const std::string& text, std::string words) {
        screen().get<rt::ui::Text>(text)->text = std::move(words);
    };
    // The level after the last trial is asked for as well. A negative answer means that there is
    // no further trial.
    const int cap = GetArenaLvCap(level), next = GetArenaLvCap(level + 1);
    write("category1/TEXT2", "LV " + std::to_string(cap));
    // The first victory in a trial unlocks the next one. `next` is the level of the enemies there.
    const std::string then = "LV " + std::to_string(next);
    // Decides between the texts for a next trial that exists. If GetArenaLevelNum() is 4, level 2
    // announces that level 3 opens, while level 3 says that the next one comes after the ending.
    const bool opens = level + 1 < GetArenaLevelNum(app);
    write("category2/TEXT2", next < 0 ? say::last_trial
                             : opens  ? say::next_trial_opens(then)
                                      : say::next_trial_after_ending(then));
    write("category2/TEXT4", std::to_string(GetArenaCoin(level)) + "枚");
    // Teams count from 0, but the objects and the rounds shown to the player count from 1.
    for (int team = 0; team < 3; ++team) {
        const std::string course = "course" + std::to_string(team + 1);
        write(course + "/TEXT1", std::to_string(team + 1) + "回戦");
        write(course + "/TEXT2", GetArenaTeamName(level, team));
    }
    // Goes through all cups, so the one selected before loses its cursor.
    for (const auto& cup : cups_) cup->button()->SetCursor(cup->button()->Id == level);
}

// The question shows the level of the enemies, but the callback passes on level_, which is the
// number of the trial.
void Game01_Arena02_Controller::ask() {
    Bridge::ask(app, this,
                {.text = say::begin_trial(full_width(GetArenaLvCap(level_))),
                 .answers = {"挑戦する", "やめておく"}},
                [this] { leave(level_); });
}

// Stores the choice before the screen begins to close. Confirming and going back both come through
// here.
void Game01_Arena02_Controller::leave(int level) {
    choose_trial(app, level);
    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
}

// Reports kNoTrial instead of just closing, so that leaving without a choice is passed on, too. It
// returns true because leave() already closes the screen.
bool Game01_Arena02_Controller::Back() {
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    leave(kNoTrial);
    return true;
}

namespace {

const Screen<Game01_Arena02_Controller> kGame01Arena02{"Game01_Arena02"};

}  // namespace

}  // namespace seirinki::XdGUI

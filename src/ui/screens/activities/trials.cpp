/*
 * Shows the arena's trials as a centred row of cups and passes the chosen one on after a
 * confirmation. A tap on a cup, the arrow buttons and the left and right keys all end in
 * `select_trial`, which keeps `level_`, the texts and the cursor in step. It walks `cups_`, so the
 * cups have to exist before its first call. Starting a trial and going back both leave through
 * `choose_and_close`, which passes on the choice before it closes the screen.
 */
#include "ui/screens/activities/trials.h"

#include "activities/arena.h"
#include "common/text.h"
#include "messages/activities.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

namespace {

/// Returns the text about the trial after this one. The first victory in a trial unlocks the next.
std::string next_trial_text(const GameLib& app, int level) {
    const int next = level + 1, next_enemy_level = GetArenaLvCap(next);
    // A negative level cap means that there is no such trial, so this test comes before the number
    // is put into a text.
    if (next_enemy_level < 0) return message::last_trial;
    const std::string text = "LV " + std::to_string(next_enemy_level);
    const bool can_be_unlocked_now = next < GetArenaLevelNum(app);
    if (can_be_unlocked_now) return message::next_trial_opens(text);
    return message::next_trial_after_ending(text);
}

}  // namespace

void Game01_Arena02_Controller::Initialize() {
    constexpr int kFirstCup = 205;
    constexpr float kCupDistance = 122;
    UtilityUI::SetTitleText(screen(), "メテオジム");
    const int count = GetArenaSelectMax(app);
    // The row is centred on 0: with 4 cups the middle is 1.5 and the cups stand at -183, -61, 61
    // and 183.
    const float middle = static_cast<float>(count - 1) / 2;
    const auto set_up_cup = [this, middle](UiTrophyCup& cup, int level) {
        rt::ui::box_of(*cup.Root()).position.x =
            (static_cast<float>(level) - middle) * kCupDistance;
        // The id is the trial's level. The listener below hands it to `select_trial`, which also
        // compares it to place the cursor.
        cup.button()->Id = level;
        cup.button()->SetIconImg(kFirstCup + level);
        cup.button()->SetOnClickListener([this](int id) {
            Bridge::Sound::PlaySe(app, ESound::OK);
            select_trial(id);
        });
        if (ChkArenaClear(app, level)) cup.SetClearStates();
    };
    cups_ = Layout::Make<UiTrophyCup>(app, screen(), "obj_all_button", count, set_up_cup);
    const auto arrow = [&](std::string_view name, int by) {
        auto button = std::make_unique<UiButtonImgOnly>(app, *screen().object(name), 0);
        button->SetOnClickListener([this, by](int) { change_trial(by); });
        // Greyed out under the same condition that makes `change_trial` return early, so the
        // arrows and the keys agree.
        button->SetGrayDown(count < 2);
        return button;
    };
    left_ = arrow("scroll_L_sc_button", -1);
    right_ = arrow("scroll_R_sc_button", 1);
    start_button_.add(app, screen().child("tyousen_sc_button"), "挑戦する",
                      [this] { confirm_trial(); });
    // The last trial is selected at first. This comes after the cups are made, because their
    // cursors are set here.
    select_trial(count - 1);
}

void Game01_Arena02_Controller::Setup() {
    start_button_.take_focus(app);
    start_button_.bind_y_key(app);
    start_button_[0].Move.FuncDir = [this](ESelectableDir dir) {
        if (dir == ESelectableDir::Left) change_trial(-1);
        if (dir == ESelectableDir::Right) change_trial(1);
        return false;  // the focus stays on the button
    };
}

void Game01_Arena02_Controller::change_trial(int by) {
    const int count = static_cast<int>(cups_.size());
    // Returning here also keeps the sound from playing when there is no other trial to go to.
    if (count < 2) return;
    Bridge::Sound::PlaySe(app, ESound::Select);
    select_trial(InputFocus::next_list_index(app, level_, by, count));
}

void Game01_Arena02_Controller::select_trial(int level) {
    level_ = level;
    const auto write = [&](const std::string& path, std::string text) {
        screen().get<rt::ui::Text>(path)->text = std::move(text);
    };
    write("category1/TEXT2", "LV " + std::to_string(GetArenaLvCap(level)));
    write("category2/TEXT2", next_trial_text(app, level));
    write("category2/TEXT4", std::to_string(GetArenaCoin(level)) + "枚");
    constexpr int kTeams = 3;
    for (int team = 0; team < kTeams; ++team) {
        const std::string course = "course" + std::to_string(team + 1);
        // Teams count from 0 in the code but from 1 on the screen: team 0 fills `course1` and is
        // shown as "1回戦".
        write(course + "/TEXT1", std::to_string(team + 1) + "回戦");
        write(course + "/TEXT2", GetArenaTeamName(level, team));
    }
    // Each cup is set on every call, so the cursor of the previous trial goes away without being
    // remembered.
    for (const auto& cup : cups_) cup->button()->SetCursor(cup->button()->Id == level);
}

void Game01_Arena02_Controller::confirm_trial() {
    Bridge::ask_question(app, this,
                         {.text = message::begin_trial(full_width(GetArenaLvCap(level_))),
                          .answers = {"挑戦する", "やめておく"}},
                         [this] { choose_and_close(level_); });
}

void Game01_Arena02_Controller::choose_and_close(int level) {
    choose_trial(app, level);
    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
}

bool Game01_Arena02_Controller::Back() {
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    // Going back passes on `kNoTrial` instead of the selected level, which would otherwise count
    // as chosen.
    choose_and_close(kNoTrial);
    return true;
}

namespace {

const Screen<Game01_Arena02_Controller> kGame01Arena02{"Game01_Arena02"};

}  // namespace

}  // namespace seirinki::XdGUI

/*
 * Turns the raw state in GameLib into yes-or-no answers and readable text. The tests combine the
 * game phase with flags for messages, scenes and transitions, because none of these alone tells
 * what the player can do. The text functions build on the tests: `message_text`, for example, asks
 * `is_question_open` before it lists answers. Names of characters and events come from a text file
 * for the current map, which `for_each_name` reads anew on each call. No result is kept between
 * calls, so an answer only describes the moment of the call.
 */
#include "devtools/game_observer.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <string>
#include <utility>

#include "devtools/contact_sheet.h"
#include "devtools/menu_navigator.h"
#include "devtools/play_pathfinding.h"
#include "devtools/start_point.h"
#include "field/actors/collisions.h"
#include "field/actors/tap_walk.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/tactics.h"
#include "platform/saves.h"
#include "render/render_state.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

// Positions are stored in pixels. The division drops the offset within the cell.
std::string format_cell(const GameLib& app, int num) {
    return std::to_string(app.gchr_x[num] / kCellSize) + " " +
           std::to_string(app.gchr_y[num] / kCellSize);
}

}  // namespace

GameObserver::GameObserver(rt::Machine& machine, GameLib& app, std::filesystem::path names_folder)
    : machine_(machine), app_(app), names_folder_(std::move(names_folder)) {}

bool GameObserver::in_battle() const {
    // The phases before and after the fight itself count as battle too, up to the return to the
    // field.
    constexpr std::array kPhases{kPhaseBattleStart, kPhaseBattleScene, kPhaseBattle,
                                 kPhaseBattleExit,  kPhaseBattleEnd,   kPhaseBattleRetry,
                                 kPhaseBattleData,  kPhasePartyModels, kPhasePartyBattlers,
                                 kPhaseEnemies,     kPhaseFirstTurn,   kPhaseFieldReturn};
    return std::ranges::find(kPhases, app_.gamPha) != kPhases.end();
}

bool GameObserver::in_story_battle() const {
    // Scenes request their battles as a feature, like shops.
    return in_battle() && get(app_, saved::feature_request_state) != feature_state::none;
}

// The field phase also lasts through scenes, messages and transitions, so each of them has to be
// ruled out separately.
bool GameObserver::can_act() const {
    const bool is_entering_map = app_.worpWalk, is_dialog_open = app_.dialogFlg;
    return app_.gamPha == kPhaseField && gchr_chk_life(app_, app_.plyIdx) &&
           !is_scene_running(app_) && !is_message_open(app_) && !is_entering_map &&
           !is_dialog_open && !is_transition_running(app_);
}

// Recognizes the damage by exclusion: a transition on the field that belongs to no scene, message
// or encounter. `can_act` is false at that moment, because it rejects every running transition.
bool GameObserver::is_hurt_by_ground() const {
    return app_.gamPha == kPhaseField && is_transition_running(app_) && !is_scene_running(app_) &&
           !is_message_open(app_) && !app_.encounter_transition_mode;
}

bool GameObserver::is_question_open() const {
    // Waiting for a choice isn't enough: there must be answers, and `scr_msg_sel_wait` must have
    // ended.
    return app_.scr_msg_wait == kWaitForChoice && answer_count(app_) > 0 && !app_.scr_msg_sel_wait;
}

bool GameObserver::is_page_waiting() const {
    // The put count must have reached its maximum, so a page that is still being written doesn't
    // count as waiting.
    return app_.scr_msg_wait == kWaitForKey && app_.scr_msg_put_cnt >= app_.scr_msg_cnt_max &&
           !app_.mov_next_flg && !app_.msgSendWait && !is_transition_running(app_);
}

std::string GameObserver::question_text() const {
    std::string text;
    // The lines are joined without a separator, so a sentence that wraps on the screen becomes
    // continuous text.
    for (const std::string& line : app_.sys->sel_a_msg) text += line;
    return text;
}

std::vector<std::string> GameObserver::displayed_answers() const {
    // The answers are consecutive lines of `a_msg`, starting at this one. Index 0 of the result is
    // therefore the first answer, whatever lines stand above it.
    const int first_line = app_.rnd_line_sta;
    std::vector<std::string> answers;
    for (int i = 0; i < answer_count(app_); ++i) answers.push_back(app_.a_msg[first_line + i]);
    return answers;
}

bool GameObserver::is_screen_open() const { return XdGUI::Bridge::IsActive(app_); }

// An open screen alone could also be one that no scene is waiting for. The wait state of the
// message tells them apart.
bool GameObserver::is_feature_open() const {
    return app_.scr_msg_wait == kWaitForFeature && is_screen_open();
}

void GameObserver::for_each_name(const std::string& kind,
                                 const std::function<void(const std::string&, int)>& visit) const {
    char file[32];
    // Saved map numbers start at 0, but the files are numbered from 1: map 3 reads names_004.txt.
    std::snprintf(file, sizeof file, "names_%03d.txt", get(app_, saved::map) + 1);
    const rt::FileContent content = rt::read_file(names_folder_ / file);
    rt::for_each_line(rt::as_text(content.bytes), file, [&](rt::Words words, int) {
        // A line consists of kind, number and name. "person 12 guard" calls `visit("guard", 12)`
        // if the kind is "person". Lines with another kind or word count are skipped.
        if (words.size() == 3 && words[0] == kind) visit(words[2], std::atoi(words[1].c_str()));
    });
}

bool GameObserver::is_on_map(const std::string& person) const {
    bool found = false;
    for_each_name("person", [&](const std::string& name, int num) {
        // The visit can't be stopped early, so a match must survive the names that follow. If a
        // name is listed several times, one present character is enough.
        found = found || (name == person && is_present(app_, num));
    });
    return found;
}

int GameObserver::find_id(const std::string& name, const std::string& kind) const {
    int id = -1;
    std::string names;
    for_each_name(kind, [&](const std::string& candidate, int num) {
        // If the name occurs more than once, the last number wins. All names are collected along
        // the way for the error message, and `fail` throws, so the caller never receives -1.
        if (candidate == name) id = num;
        names += (names.empty() ? "" : ", ") + candidate;
    });
    if (id < 0) fail("this map has no " + kind + " called " + name + "; there are: " + names);
    return id;
}

// Functions that describe the state of the game as text

std::string GameObserver::describe_position() const {
    const int player = app_.plyIdx;
    // Prints the map number as saved, which is one less than the number in the name of the map's
    // file. The facing is an index into the four names, so it must be from 0 to 3.
    return format_cell(app_, player) + " on map " + std::to_string(get(app_, saved::map)) +
           ", facing " + kFacingNames[straight_facing(app_.gchr_muki[player])];
}

std::string GameObserver::describe_people() const {
    std::string people;
    for_each_name("person", [&](const std::string& name, int num) {
        // The range is tested first, so that the calls after it only receive numbers from 1 to
        // `kFieldCharacters` - 1.
        if (num <= 0 || num >= kFieldCharacters || !is_present(app_, num)) return;
        people += (people.empty() ? "" : ", ") + name + " " + format_cell(app_, num);
    });
    return people;
}

std::string GameObserver::describe_goal() const {
    const auto [place, purpose] = XdGUI::Bridge::Menu::GetNowQuestText(app_);
    const std::string hint = XdGUI::Bridge::Menu::GetCharWordText(app_);
    std::string goal = place + " / " + purpose + " / " + hint + " / marked:";
    for_each_name("person", [&](const std::string& name, int num) {
        if (num <= 0 || num >= kFieldCharacters || !is_present(app_, num)) return;
        const int event = app_.gchr_eve[num];  // the character's event, from 1; 0 = none
        // Events count from 1 but balloons from 0, so event 5 uses entry 4. Testing for 0 first
        // avoids reading entry -1.
        const bool has_balloon = event > 0 && get(app_, saved::event_balloons[event - 1]);
        if (has_balloon) goal += " " + name;
    });
    return goal;
}

std::string GameObserver::message_text() const {
    if (!is_message_open(app_)) return "";
    std::string text;
    // A message without a speaker can be marked in either field, so both must be set before the
    // name is looked up.
    const bool has_speaker = app_.name_win_idx != -1 && app_.name_win_cod != kNoSpeaker;
    if (has_speaker) text = get_chr_name(app_, app_.name_win_idx) + "：";
    if (is_question_open()) {
        text += question_text();
        // Numbers start at 1 here, while `displayed_answers` is indexed from 0.
        int number = 0;
        for (const std::string& answer : displayed_answers())
            text += "\n  " + std::to_string(++number) + " " + answer;
        return text;
    }
    // `scr_msg_line` is an index, so 2 means three lines. The limit keeps the loop within `a_msg`.
    const int line_count = std::min(app_.scr_msg_line + 1, static_cast<int>(app_.a_msg.size()));
    for (int i = 0; i < line_count; ++i) text += app_.a_msg[i];
    return text;
}

std::vector<int> GameObserver::party_members() const {
    std::vector<int> members;
    for (int slot = 0; slot < leader_num_get(app_); ++slot)
        members.push_back(GetCharaID(app_, slot));
    return members;
}

int GameObserver::party_level() const {
    const std::vector<int> members = party_members();
    int sum = 0;
    // Saved levels start at 0. For the saved values 4 and 7, the sum is 5 + 8 = 13 and the average
    // is rounded down to 6. An empty party gives 0 instead of a division by zero.
    for (const int character : members) sum += get(app_, saved::level_index[character]) + 1;
    return members.empty() ? 0 : sum / static_cast<int>(members.size());
}

std::string GameObserver::describe_party() const {
    constexpr std::array kStats{StatValue::hp,     StatValue::max_hp, StatValue::ep,
                                StatValue::max_ep, StatValue::attack, StatValue::defence};
    // Each entry is the text before the value at the same index of `kStats`, so both lists must
    // keep the same order and length. The slashes join pairs, as in "HP 40/55".
    constexpr std::array kNames{" HP ", "/", " EP ", "/", " attack ", " defence "};
    std::string text;
    for (const int character : party_members()) {
        text += (text.empty() ? "" : "\n") + std::string(get_chr_name(app_, character)) + " Lv " +
                std::to_string(get(app_, saved::level_index[character]) + 1);
        for (std::size_t i = 0; i < kStats.size(); ++i)
            text += kNames[i] + std::to_string(chr_para_get(app_, character, kStats[i]));
        text += " ranks";
        for (int element = 0; element < kElements; ++element) {
            // Elements that the character can't use are left out, so a rank's place in the list
            // doesn't tell its element.
            if (IsChrUseZokusei(app_, character, element))
                text += " " + std::to_string(GetCharaSkillLv(app_, character, element) + 1);
        }
        for (const int skill : learned_active_skills(app_, character, 0, kPartySkills))
            text += " " + GetSkillName(skill);
    }
    return text;
}

// Inverts `map_position` by measuring two screen points and interpolating. If the left edge shows
// map pixel 100 and 1000 screen pixels span 500 map pixels, map pixel 350 is at (350 - 100) * 1000
// / 500 = 500.
std::pair<int, int> GameObserver::screen_position(int cell_x, int cell_y, int dx, int dy) const {
    // Find out which part of the map is visible in a square of the screen. It depends on the zoom.
    constexpr int kScreenPixels = 1000;
    const PixelPosition corner = map_position(app_, 0, 0),
                        opposite = map_position(app_, kScreenPixels, kScreenPixels);
    const int map_width = opposite.x - corner.x, map_height = opposite.y - corner.y;
    // Multiplies before dividing, because integer division would lose the fraction. Points outside
    // the visible part aren't clamped and can give negative results.
    return {(cell_x * kCellSize + dx - corner.x) * kScreenPixels / map_width,
            (cell_y * kCellSize + dy - corner.y) * kScreenPixels / map_height};
}

}  // namespace seirinki

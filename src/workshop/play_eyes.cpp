/*
 * Answers questions about the running game for an automated play and describes its state as text.
 * The yes-or-no methods combine the game phase with the flags of scripts, messages and
 * transitions, to tell whether the party can walk or what a message waits for. Names of people and
 * events come from a text file for the current map, which `each_name` goes through for the other
 * methods. Numbers that the game stores from 0, such as levels and ranks, are shown from 1.
 */
#include "workshop/play_eyes.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <string>
#include <utility>

#include "field/actors/hits.h"
#include "field/actors/tap_walk.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/tactics.h"
#include "platform/saves.h"
#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/data/menu_top.h"
#include "ui/framework/bridge.h"
#include "workshop/contact_sheet.h"
#include "workshop/play_menu.h"
#include "workshop/play_start.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

// Positions are stored in dots; the division gives the cell that contains them.
std::string cell_text(const GameLib& app, int num) {
    return std::to_string(app.gchr_x[num] / kCell) + " " + std::to_string(app.gchr_y[num] / kCell);
}

}  // namespace

PlayEyes::PlayEyes(rt::Machine& machine, GameLib& app, std::filesystem::path names)
    : machine_(machine), app_(app), names_(std::move(names)) {}

// Covers the whole chain of phases around a fight and not just `kPhaseBattle`, so the answer stays
// true while one step hands over to the next.
bool PlayEyes::battle() const {
    constexpr std::array kPhases{kPhaseBattleStart, kPhaseBattleScene, kPhaseBattle,
                                 kPhaseBattleLeft,  kPhaseBattleEnd,   kPhaseBattleAgain,
                                 kPhaseBattleData,  kPhasePartyModels, kPhasePartyBattlers,
                                 kPhaseEnemies,     kPhaseFirstTurn,   kPhaseFieldAgain};
    return std::ranges::find(kPhases, app_.gamPha) != kPhases.end();
}

// Every condition has to hold, because the phase stays `kPhaseField` while scenes, messages and
// transitions run on the map. Never true together with `flashes`, which needs a running
// transition.
bool PlayEyes::free() const {
    return app_.gamPha == kPhaseField && gchr_chk_life(app_, app_.plyIdx) && !scene_runs(app_) &&
           !message_runs(app_) && !app_.worpWalk && !app_.dialogFlg && !transition_runs(app_);
}

bool PlayEyes::flashes() const {
    return app_.gamPha == kPhaseField && transition_runs(app_) && !scene_runs(app_) &&
           !message_runs(app_) && !app_.map_effect_mode;
}

// Needs answers to exist and `scr_msg_sel_wait` to be clear, so a question that is still being set
// up doesn't count.
bool PlayEyes::asked() const {
    return app_.scr_msg_wait == kForChoice && answer_count(app_) > 0 && !app_.scr_msg_sel_wait;
}

// The page counts as standing once as many characters are put out as it has, with nothing else
// holding up the message.
bool PlayEyes::page_stands() const {
    return app_.scr_msg_wait == kForKey && app_.scr_msg_put_cnt >= app_.scr_msg_cnt_max &&
           !app_.mov_next_flg && !app_.msgSendWait && !transition_runs(app_);
}

// The script's wait alone isn't enough: the screen must be active as well, so that there is
// something to operate.
bool PlayEyes::in_feature() const {
    return app_.scr_msg_wait == kForFeature && XdGUI::Bridge::IsActive(app_);
}

// File names count maps from 1, so map 3 uses names_004.txt. A line holds kind, number and name:
// "person 12 guard" calls `visit` with "guard" and 12. Lines of another kind or without exactly
// three words are skipped.
void PlayEyes::each_name(const std::string& kind,
                         const std::function<void(const std::string&, int)>& visit) const {
    char file[32];
    std::snprintf(file, sizeof file, "names_%03d.txt", get(app_, place::map) + 1);
    const rt::FileContent content = rt::read_file(names_ / file);
    rt::each_line(rt::as_text(content.bytes), file, [&](rt::Words words, int) {
        if (words.size() == 3 && words[0] == kind) visit(words[2], std::atoi(words[1].c_str()));
    });
}

bool PlayEyes::is_here(const std::string& person) const {
    bool here = false;
    each_name("person", [&](const std::string& name, int num) {
        // A name may be listed more than once; one bearer who is present is enough.
        here = here || (name == person && is_there(app_, num));
    });
    return here;
}

// Finds the number whether or not the person is present, unlike `is_here`. If a name occurs twice,
// the last entry wins. Without a match, the message lists the names that would have worked.
int PlayEyes::numbered(const std::string& name, const std::string& kind) const {
    int number = -1;
    std::string known;
    each_name(kind, [&](const std::string& there, int num) {
        if (there == name) number = num;
        known += (known.empty() ? "" : ", ") + there;
    });
    if (number < 0) fail("this map has no " + kind + " called " + name + "; there are: " + known);
    return number;
}

// Functions that describe the state of the game as text

std::string PlayEyes::cell() const {
    // The order follows the values of `gchr_muki`. Only its lowest two bits are used, which keeps
    // the index within the four names: 6 gives 2, "left".
    constexpr std::array kFacings{"right", "up", "left", "down"};
    const int me = app_.plyIdx;
    return cell_text(app_, me) + " on map " + std::to_string(get(app_, place::map)) + ", facing " +
           kFacings[app_.gchr_muki[me] & 3];
}

std::string PlayEyes::people() const {
    std::string all;
    each_name("person", [&](const std::string& name, int num) {
        // The range is checked first because the number comes from a file and is used as an index
        // into the character arrays.
        if (num <= 0 || num >= kFieldCharacters || !is_there(app_, num)) return;
        all += (all.empty() ? "" : ", ") + name + " " + cell_text(app_, num);
    });
    return all;
}

std::string PlayEyes::goal() const {
    const auto [place, purpose] = XdGUI::Bridge::Menu::GetNowQuestText(app_);
    std::string all =
        place + " / " + purpose + " / " + XdGUI::Bridge::Menu::GetCharWordText(app_) + " / marked:";
    each_name("person", [&](const std::string& name, int num) {
        if (num <= 0 || num >= kFieldCharacters || !is_there(app_, num)) return;
        // Events count from 1 here and 0 means none, while the balloons are indexed from 0: event
        // 5 has balloon 4.
        const int event = app_.gchr_eve[num];
        if (event > 0 && get(app_, place::event_balloons[event - 1])) all += " " + name;
    });
    return all;
}

std::string PlayEyes::text() const {
    if (!message_runs(app_)) return "";
    std::string all;
    // The name is put in front only if there is a speaker; -1 and 999 both stand for a message
    // without one.
    const bool spoken = app_.name_win_idx != -1 && app_.name_win_cod != 999;
    if (spoken) all = get_chr_name(app_, app_.name_win_idx) + "：";
    // `scr_msg_line` is the index of the last line, hence the 1; no more than ten lines are read.
    const int lines = std::min(app_.scr_msg_line + 1, 10);
    if (asked()) {
        // A question is kept apart from its answers, which stand in `a_msg` from `rnd_line_sta`
        // on. Answer 3 is therefore line `rnd_line_sta` + 2.
        for (const std::string& line : app_.sys->sel_a_msg) all += line;
        for (int i = 0; i < answer_count(app_); ++i)
            all += "\n  " + std::to_string(i + 1) + " " + app_.a_msg[app_.rnd_line_sta + i];
        return all;
    }
    for (int i = 0; i < lines; ++i) all += app_.a_msg[i];
    return all;
}

// The division rounds down: levels 5, 6 and 6 give 17 / 3 = 5. A party without members gives 0.
int PlayEyes::level() const {
    int sum = 0, members = 0;
    for (int slot = 0; slot < leader_num_get(app_); ++slot, ++members)
        sum += get(app_, place::level_index[GetCharaID(app_, slot)]) + 1;
    return members ? sum / members : 0;
}

std::string PlayEyes::party() const {
    constexpr std::array kShown{StatValue::hp,     StatValue::max_hp, StatValue::ep,
                                StatValue::max_ep, StatValue::attack, StatValue::defence};
    // Labels in the order of `kShown`, which must stay in step. Together they read like " HP 30/45
    // EP 10/12 attack 8 defence 6".
    constexpr std::array kNames{" HP ", "/", " EP ", "/", " attack ", " defence "};
    std::string all;
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        const int character = GetCharaID(app_, slot);
        all += (slot ? "\n" : "") + std::string(get_chr_name(app_, character)) + " Lv " +
               std::to_string(get(app_, place::level_index[character]) + 1);
        for (std::size_t i = 0; i < kShown.size(); ++i)
            all += kNames[i] + std::to_string(chr_para_get(app_, character, kShown[i]));
        all += " ranks";
        for (int element = 0; element < kElements; ++element) {
            // Elements that the character can't use are left out, so the ranks have no fixed
            // positions.
            if (IsChrUseZokusei(app_, character, element))
                all += " " + std::to_string(GetCharaSkillLv(app_, character, element) + 1);
        }
        for (const int skill : learned_active_skills(app_, character, 0, kPartySkills))
            all += " " + GetSkillName(skill);
    }
    return all;
}

// Reverses `dot_of_map`: two sample points give the offset and scale of each axis, which are
// assumed to be the same everywhere. With corner.x 400 and far.x 2400, a point at 1000 dots gives
// 600 * 1000 / 2000 = 300. The result isn't limited to the screen, so a cell outside the view
// gives a position outside it.
std::pair<int, int> PlayEyes::on_screen(int cell_x, int cell_y, int dx, int dy) const {
    constexpr int kWide = 1000;  // any distance on the map, to measure the zoom of the world map
    const Dot corner = dot_of_map(app_, 0, 0), far = dot_of_map(app_, kWide, kWide);
    const int x = (cell_x * kCell + dx - corner.x) * kWide / (far.x - corner.x);
    const int y = (cell_y * kCell + dy - corner.y) * kWide / (far.y - corner.y);
    return {x, y};
}

}  // namespace seirinki

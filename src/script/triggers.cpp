#include "script/triggers.h"

#include <algorithm>
#include <utility>

#include "common/travel.h"
#include "data/engine/scripts.h"
#include "data/tables/items.h"
#include "field/actors/character_table.h"
#include "field/actors/script_links.h"
#include "field/actors/warps.h"
#include "field/map/entry.h"
#include "field/map/map_music.h"
#include "field/map/views.h"
#include "party/items.h"
#include "script/conditions.h"
#include "script/image.h"
#include "script/message_pages.h"
#include "script/sections.h"
#include "script/transitions.h"
#include "script/variables.h"
#include "state/cell.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kWarpEntry = 224, kTableEnds = 254, kEntryEnds = 255;
constexpr int kLastInList = 220;
constexpr int kBoxKind = 13, kPlayer = 230;
/// The position of the traits in a character's entry, and the bit in them that marks an
/// alternative: the entry is only used if the conditions of the previous entry don't hold.
constexpr int kTraits = 13, kStandsIn = 2;

bool ends_entry(int code) { return code == kWarpEntry || code == kEntryEnds || code == kTableEnds; }

/// A trigger is an entry of an event table. This struct reads the codes of one trigger.
struct Trigger {
    GameLib& app;
    int at;            ///< position of the next code
    bool may_act;      ///< actions are carried out as long as all conditions hold
    bool looks_only;   ///< the parameters of the event aren't stored
    bool all = true;   ///< all ordinary conditions have held
    bool any = false;  ///< a condition that is sufficient on its own has held
    bool names_causer = false;

    int next() { return get_byte_code(app, at++); }
    bool in_list() const { return at < app.all_scr_size && get_byte_code(app, at) <= kLastInList; }
    bool acts() const { return may_act && all; }
    void require(bool condition) { all = all && condition; }
};

// Conditions.

void switches(Trigger& trigger, int code) {
    while (trigger.in_list())
        trigger.require(get(trigger.app, place::story_bits[trigger.next()]) == (code == 223));
}

/// Flags 6 to 9 are sets of bits that are valid for one visit to a map. Flag 10 selects the bit.
bool is_mark(int flag) { return flag >= 6 && flag <= 9; }

int flag_value(const GameLib& app, int flag) {
    if (is_mark(flag))
        return get(app, place::save_u8(flag)) >> (get(app, place::acting_character) & 7) & 1;
    return get(app, flag == place::third_vehicle_call.at ? place::third_vehicle_parked
                                                         : place::save_byte(flag));
}
void flags(Trigger& trigger, int code) {
    while (trigger.in_list())
        trigger.require(flag_value(trigger.app, trigger.next()) == (code == 253));
}

void variable_is_enough(Trigger& trigger, int code) {
    const int variable = trigger.next(), value = trigger.next();
    if (chk_hensu(trigger.app, variable, value, code)) trigger.any = true;
}
void variable(Trigger& trigger, int code) {
    const int number = trigger.next(), value = trigger.next();
    trigger.require(chk_hensu(trigger.app, number, value, code));
}
void flag(Trigger& trigger, int code) {
    const int number = trigger.next(), value = trigger.next();
    trigger.require(chk_flg(trigger.app, number, value, code));
}

void player_place(Trigger& trigger, int) {
    const bool area = (trigger.next() & 15) == 1;
    const int x = trigger.next() * kCell, y = trigger.next() * kCell;
    const int width = area ? trigger.next() * kCell : 0, height = area ? trigger.next() * kCell : 0;
    const int px = get(trigger.app, place::player_x), py = get(trigger.app, place::player_y);
    trigger.require(px >= x && px <= x + width && py >= y && py <= y + height);
}

bool list_has(Trigger& trigger, int number) {
    bool found = false;
    while (trigger.in_list()) found |= trigger.next() == number;
    return found;
}
void target(Trigger& trigger, int) {
    trigger.require(list_has(trigger, get(trigger.app, place::event_target)));
}
void causer(Trigger& trigger, int) {
    trigger.require(list_has(trigger, get(trigger.app, place::event_causer)));
    trigger.names_causer = true;
}

void items(Trigger& trigger, int) {
    const int group = trigger.next(), number = trigger.next(), answer = trigger.next();
    const int count = trigger.in_list() ? trigger.next() : 1;
    trigger.require(chk_data(trigger.app, GDAT::item_base_tbl[group] + number, answer, count));
}

void question(Trigger& trigger, int) { trigger.require(question_holds(trigger.app, trigger.at)); }

// Actions.

/// Shows or hides characters. First operand: 0 = show them at their initial positions, 1 = hide
/// them, 2 = show them at their current positions.
void show_characters(Trigger& trigger, int) {
    constexpr int kHidden = 0xc2, kGone = 0x10;
    GameLib& app = trigger.app;
    const int deed = trigger.next();
    while (trigger.in_list()) {
        const int character = trigger.next();
        const auto c = static_cast<std::size_t>(character);
        if (!trigger.acts() || c >= app.gchr_flg.size()) continue;
        if (deed == 1) app.gchr_flg[c] |= kHidden;
        if (deed == 2) app.gchr_flg[c] &= ~kHidden;
        if (deed != 0) continue;
        app.gchr_flg[c] &= ~kGone;
        gchr_Reset(app, character);
        trigger.names_causer = true;
    }
}

void need_item(Trigger& trigger, int) {
    const int item = trigger.next(), deed = trigger.next();
    if (trigger.acts()) item_chk(trigger.app, item, static_cast<ItemDeed>(deed));
}

void write_variable(Trigger& trigger, int) {
    const int number = trigger.next(), value = trigger.next();
    if (!trigger.acts()) return;
    set(trigger.app, place::save16(number), value);
    MapChrUpdateChkFlgON(trigger.app);
}

void write_flag(Trigger& trigger, int) {
    GameLib& app = trigger.app;
    const int number = trigger.next();
    int value = trigger.next();
    if (!trigger.acts()) return;
    if (is_mark(number)) {
        const int bit = 1 << (get(app, place::acting_character) & 7);
        const int before = get(app, place::save_u8(number));
        value = value ? before | bit : before & ~bit;
    }
    set(app, place::save_byte(number), value);
    MapChrUpdateChkFlgON(app);
}

void parameters(Trigger& trigger, int) {
    GameLib& app = trigger.app;
    const bool keep = trigger.all && !trigger.looks_only;
    if (trigger.all) {
        app.makParCnt = 0;
        app.set_par_flg = 1;
    }
    while (trigger.in_list()) {
        const int value = trigger.next();
        const auto n = static_cast<std::size_t>(app.makParCnt);
        if (!keep || n >= app.makParDat.size()) continue;
        app.makParDat[n] = value;
        ++app.makParCnt;
    }
}

struct Code {
    int first, last;
    void (*run)(Trigger& trigger, int code);
};
constexpr Code kCodes[] = {
    {kQuestionCode, kQuestionCode, question},
    {222, 223, switches},
    {225, 228, variable_is_enough},
    {229, 230, variable},
    {231, 231, player_place},
    {232, 232, show_characters},
    {233, 233, need_item},
    {234, 234, write_variable},
    {235, 235, write_flag},
    {236, 236, parameters},
    {237, 237, target},
    {238, 238, causer},
    {239, 239, items},
    {240, 245, flag},
    {246, 251, variable},
    {252, 253, flags},
};

/// Reads the codes of a trigger, except the one that ends it. Returns false for an unknown code.
bool read_codes(Trigger& trigger) {
    while (trigger.at < trigger.app.all_scr_size) {
        const int code = get_byte_code(trigger.app, trigger.at);
        if (ends_entry(code)) return true;
        const auto* known = std::ranges::find_if(
            kCodes, [code](const Code& c) { return code >= c.first && code <= c.last; });
        if (known == std::end(kCodes)) return false;
        ++trigger.at;
        known->run(trigger, code);
    }
    return false;
}

// Offset areas (see triggers.h). A table lists them before the characters.

int signed_difference(const GameLib& app, int to, int from) {
    return getScrShortData(app, to) - getScrShortData(app, from);
}

void keep_area(GameLib& app, int at) {
    const auto n = static_cast<std::size_t>(app.makChrOfsCnt);
    if (n >= app.makMapOfsSX.size()) return;
    const auto small = [](int value) { return static_cast<std::int16_t>(value); };
    app.makMapOfsSX[n] = small(getScrShortData(app, at + 4));
    app.makMapOfsSY[n] = small(getScrShortData(app, at + 6));
    app.makMapOfsSZX[n] = small(get_byte_code(app, at + 8));
    app.makMapOfsSZY[n] = small(get_byte_code(app, at + 9));
    app.makMapOfsADDX[n] = small(signed_difference(app, at + 10, at + 4));
    app.makMapOfsADDY[n] = small(signed_difference(app, at + 12, at + 6));
    app.makMapOfsADDAREAX[n] = small(get_byte_code(app, at + 14));
    app.makMapOfsADDAREAY[n] = small(get_byte_code(app, at + 15));
    ++app.makChrOfsCnt;
}

void reset_view_limits(GameLib& app) {
    app.scr_min_x = app.scr_min_base_x;
    app.scr_min_y = app.scr_min_base_y;
    app.scr_max_x = app.scr_max_base_x;
    app.scr_max_y = app.scr_max_base_y;
}

int skip_areas(GameLib& app, int at, int head, bool keep) {
    if (keep) {
        app.makChrOfsCnt = 0;
        reset_view_limits(app);
    }
    while (get_byte_code(app, at) == 0xff && get_byte_code(app, at + 1) == 0xff) {
        if (keep) keep_area(app, at);
        at += head;
    }
    return at;
}

void set_area(GameLib& app, std::size_t n) {
    app.map_move_ofs_x = static_cast<std::int16_t>(app.makMapOfsADDX[n] * kCell);
    app.map_move_ofs_y = static_cast<std::int16_t>(app.makMapOfsADDY[n] * kCell);
    app.map_area_addx = static_cast<std::int16_t>(app.makMapOfsADDAREAX[n] * kCell);
    app.map_area_addy = static_cast<std::int16_t>(app.makMapOfsADDAREAY[n] * kCell);
}
void set_no_area(GameLib& app) {
    app.map_move_ofs_x = app.map_move_ofs_y = app.map_area_addx = app.map_area_addy = 0;
}

/// Returns the offset area that contains a cell, or -1. If `moved` is set, the cell is a position
/// on the map, which includes the area's offset. Otherwise, it is a position from the script.
int area_at(const GameLib& app, int x, int y, bool moved) {
    for (int i = 0; i < app.makChrOfsCnt; ++i) {
        const int left = app.makMapOfsSX[i] + (moved ? app.makMapOfsADDX[i] : 0);
        const int top = app.makMapOfsSY[i] + (moved ? app.makMapOfsADDY[i] : 0);
        if (x >= left && x < left + app.makMapOfsSZX[i] && y >= top &&
            y < top + app.makMapOfsSZY[i]) {
            return i;
        }
    }
    return -1;
}

/// Adds a character or warp from the table to the map's list of characters or warps. If its
/// conditions don't hold, adds 0 instead.
void keep_character(GameLib& app, int at, bool holds) {
    const int value = holds ? at : 0;
    if (get_byte_code(app, at) != kWarpEntry) {
        // Some entries take the place of the previous one if the conditions of the previous one
        // don't hold.
        if (get_byte_code(app, at + kTraits) & kStandsIn && app.makFlgCnt > 0) {
            int& before = app.makFlgIdx[app.makFlgCnt - 1];
            if (before == 0) before = value;
            return;
        }
        const auto n = static_cast<std::size_t>(app.makFlgCnt);
        if (n >= app.makFlgIdx.size()) return;
        app.makFlgIdx[n] = value;
        ++app.makFlgCnt;
        return;
    }
    const auto n = static_cast<std::size_t>(app.makWorpCnt);
    if (get_byte_code(app, at + 3) >> 4 != 0xd || n >= app.makWorpIdx.size()) return;
    app.makWorpIdx[n] = value;
    ++app.makWorpCnt;
}

// Automatic events.

constexpr int kRecordEnds = 0xa5a5, kQuestion = 0x0100;

int words_of(int condition) {
    if (condition == kQuestion) return 5;
    if (condition & 0x4000) return 4;
    return condition & 0x0e00 ? 3 : 2;
}

bool condition_holds(const GameLib& app, const AutomaticEvent& event, std::size_t at) {
    const auto word = [&](std::size_t i) { return at + i < event.size() ? event[at + i] : 0; };
    const int value = get(app, place::save16(word(1)));
    switch (static_cast<std::uint16_t>(word(0))) {
        case kQuestion:
            return asked(app, word(1), word(2), word(3) + 10'000 * word(4) - 1);
        case 0x0200:
            return value >= word(2);
        case 0x0400:
            return value == word(2);
        case 0x0800:
            return value <= word(2);
        case 0x1000:
            return !get(app, place::save_byte(word(1)));
        case 0x2000:
            return get(app, place::save_byte(word(1)));
        case 0x4000:
            return get_have_item_num(app, GDAT::item_base_tbl[word(1)] + word(2)) >= word(3);
        default:
            return true;
    }
}

bool is_due(const GameLib& app, const AutomaticEvent& event) {
    constexpr int kRemembered = 149;
    if (event[0] <= kRemembered && get(app, place::events_seen[event[0]])) return false;
    for (std::size_t at = 1; at < event.size();
         at += static_cast<std::size_t>(words_of(event[at]))) {
        if (!condition_holds(app, event, at)) return false;
    }
    return true;
}

}  // namespace

int scr_action_chk_sub(GameLib& app, int start, EventTable table, bool look_only) {
    const bool builds = table == EventTable::characters, kinds = table == EventTable::kinds;
    const int head = SYSDAT::tbl_make[static_cast<int>(table)].base;
    app.set_par_flg = 0;
    app.makFlgCnt = app.makSprCnt = 0;
    app.makWorpCnt = app.makObjCnt = app.makMstCnt = 0;
    bool foreign = false;
    if (kinds) {
        start = get(app, place::kind_scan_at);
        set(app, place::event_kind, 0);
        const int by = get(app, place::event_causer);
        foreign = by != kPlayer && by != app.plyIdx;
        if (get_byte_code(app, start) == kTableEnds) {
            set(app, place::kind_scan_at, 0);
            return -1;
        }
    }
    int at = skip_areas(app, start, head, builds);
    chk_area_move(app, -1, -1);

    while (at < app.all_scr_size) {
        const bool opened_box =
            get_byte_code(app, at + 1) == kBoxKind && get(app, place::item_status);
        Trigger trigger{app, at + head, !look_only && !opened_box, look_only};
        if (!read_codes(trigger)) return 0;
        bool holds = trigger.any || trigger.all;
        if (foreign && !trigger.names_causer) holds = false;
        const bool last = get_byte_code(app, trigger.at) == kTableEnds;
        if (builds) {
            keep_character(app, at, holds);
            if (last) return 0;
        } else if (holds || last) {
            if (kinds) set(app, place::kind_scan_at, trigger.at);
            return holds ? at : -1;
        }
        at = trigger.at;
    }
    return -1;
}

void mes_chr_make_chk(GameLib& app) {
    const int table = get(app, place::character_table_at);
    if (!app.chrMakChk || !table) return;
    if (scr_action_chk_sub(app, table, EventTable::characters) >= 0) char_make_ctrl(app);
    app.chrMakChk = false;
}

void chk_area_move(GameLib& app, int x, int y) {
    const auto viewed = static_cast<std::size_t>(app.v2_scr_chr);
    reset_view_limits(app);
    const bool follow = x == -1 && y == -1 && viewed < app.gchr_x.size();
    if (follow) {
        x = app.gchr_x[viewed] - app.gchr_make_base_x[viewed];
        y = app.gchr_y[viewed] - app.gchr_make_base_y[viewed];
    }
    if (!follow || !app.makChrOfsCnt) set_no_area(app);
    if (app.makChrOfsCnt && !app.map_move_ofs_x && !app.map_move_ofs_y) {
        const bool only_one = get(app, place::map) == 0 && app.makChrOfsCnt == 1;
        const int area = only_one ? 0 : area_at(app, x / kCell, y / kCell, false);
        set_no_area(app);
        if (area != -1) set_area(app, static_cast<std::size_t>(area));
        if (!follow) {
            if (area != -1) gctrl_map_stop_set(app, x + app.map_move_ofs_x, y + app.map_move_ofs_y);
            return;
        }
    }
    if (follow) gctrl_map_stop_set(app, app.gchr_x[viewed], app.gchr_y[viewed]);
}

int chk_area_move_no(GameLib& app, int x, int y) {
    const int area = area_at(app, x / kCell, y / kCell, true);
    if (area == -1) {
        set_no_area(app);
        return -1;
    }
    set_area(app, static_cast<std::size_t>(area));
    gctrl_map_stop_set(app, x / kCell * kCell, y / kCell * kCell);
    return area;
}

void make_eve_field_map_tbl(GameLib& app, int idx) {
    const auto map = static_cast<std::size_t>(get(app, place::map));
    auto& maps = app.sys->eve_field_map_tbl;
    if (map >= maps.size() || !maps[map].empty()) return;
    AutomaticEvent event;
    for (; idx < app.all_scr_size && !isScrLabelData(app, idx); idx += 2) {
        const int word = getScrShortData(app, idx);
        if (word != kRecordEnds) {
            event.push_back(static_cast<std::int16_t>(word));
            continue;
        }
        if (event.empty()) return;
        maps[map].push_back(std::exchange(event, {}));
    }
}

void delete_eve_field_map_tbl(GameLib& app) { app.sys->eve_field_map_tbl.fill({}); }

int chk_event(const GameLib& app, int map) {
    const auto& maps = app.sys->eve_field_map_tbl;
    const auto m = static_cast<std::size_t>(map);
    if (m >= maps.size()) return kNoEvent;
    for (const AutomaticEvent& event : maps[m]) {
        if (event[0] < 0) return kNoEvent;
        if (is_due(app, event)) return event[0];
    }
    return kNoEvent;
}

bool eve_msg_go_chk(GameLib& app) {
    const int event = chk_event(app, get(app, place::map));
    set(app, place::automatic_event, event);
    app.map_msg_eve = event;
    return eve_msg_go_chk_sub(app, event);
}

bool eve_msg_go_chk_sub(GameLib& app, int event) {
    constexpr int kFirstMessage = 10'000;
    const int messages = get(app, place::event_messages_at);
    const int message = event + kFirstMessage;
    if (event == kNoEvent || chk_scr_msg(app, messages, message) == -1) {
        set(app, place::event_message, kNoEvent);
        SetDisableAutoEveFadeOutStart(app);
        return false;
    }
    app.sys->m_IsEnableAutoEveFadeOutStart = false;
    set(app, place::event_message, message);
    scr_msg_clr(app);
    return true;
}

void mes_worp_chk(GameLib& app) {
    constexpr int kThisMap = 207, kByDoor = 4, kByStairs = 2;
    if (!std::exchange(app.mes_worp_flg, 0)) return;
    const bool stays = app.worpMap == kThisMap || app.worpMap == app.mapNum;
    if (!stays || get(app, place::warp_reloads_map)) {
        set(app, place::map_change_request, map_request::other_map);
        return;
    }
    chara_worp(app, app.worpPosX, app.worpPosY, app.worpMuki);
    app.worpFlg = 0;  // the warp is over, so places show their names again
    const int kind = get(app, place::warp_kind);
    if (kind == kByDoor) efe_set(app, kFadeIn, 80);
    if (kind == kByStairs) efe_set(app, kIrisOpen, 8, kMiddleX, kMiddleY);
    if (kind == kByDoor || kind == kByStairs) set(app, place::warp_kind, 0);
    if (get(app, place::music_request) != -1) map_bgm_req_set(app);
}

}  // namespace seirinki

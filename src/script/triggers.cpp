#include "script/triggers.h"

#include <algorithm>
#include <utility>

#include "common/travel.h"
#include "data/engine/scripts.h"
#include "data/tables/items.h"
#include "field/actors/character_table.h"
#include "field/actors/script_interface.h"
#include "field/actors/warps.h"
#include "field/map/map_entry.h"
#include "field/map/map_music.h"
#include "field/map/views.h"
#include "party/items.h"
#include "script/conditions.h"
#include "script/message_pages.h"
#include "script/script_image.h"
#include "script/sections.h"
#include "script/transitions.h"
#include "script/variables.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kWarpEntry = 224, kEndOfTable = 254, kEndOfEntry = 255;
constexpr int kMaxListValue = 220;
constexpr int kBoxKind = 13, kPlayer = 230;
/// The position of the traits in a character's entry, and the bit in them that marks an
/// alternative: the entry is only used if the conditions of the previous entry don't hold.
constexpr int kTraitsOffset = 13, kReplacesPrevious = 2;

bool is_end_code(int code) {
    return code == kWarpEntry || code == kEndOfEntry || code == kEndOfTable;
}

/// A trigger is an entry of an event table. This struct reads the codes of one trigger.
struct Trigger {
    GameLib& app;
    int at;                       ///< position of the next code
    bool can_act;                 ///< actions are carried out as long as all conditions hold
    bool ignores_parameters;      ///< the parameters of the event aren't stored
    bool all_true = true;         ///< all ordinary conditions have held
    bool any_sufficient = false;  ///< a condition that is sufficient on its own has held
    bool names_initiator = false;

    int next() { return get_byte_code(app, at++); }
    bool has_list_value() const {
        return at < app.all_scr_size && get_byte_code(app, at) <= kMaxListValue;
    }
    bool should_act() const { return can_act && all_true; }
    void require(bool condition) { all_true = all_true && condition; }
};

// Conditions.

void check_switches(Trigger& trigger, int code) {
    while (trigger.has_list_value())
        trigger.require(get(trigger.app, saved::story_flags[trigger.next()]) == (code == 223));
}

/// Flags 6 to 9 are sets of bits that are valid for one visit to a map. Flag 10 selects the bit.
bool is_visit_flag(int flag) { return flag >= 6 && flag <= 9; }

int flag_value(const GameLib& app, int flag) {
    if (is_visit_flag(flag))
        return get(app, saved::save_u8(flag)) >> (get(app, saved::leader_flag_bit) & 7) & 1;
    return get(app, flag == saved::third_vehicle_call.index ? saved::third_vehicle_parked
                                                            : saved::save_byte(flag));
}
void check_flags(Trigger& trigger, int code) {
    while (trigger.has_list_value())
        trigger.require(flag_value(trigger.app, trigger.next()) == (code == 253));
}

void check_sufficient_variable(Trigger& trigger, int code) {
    const int variable = trigger.next(), value = trigger.next();
    if (chk_hensu(trigger.app, variable, value, code)) trigger.any_sufficient = true;
}
void check_variable(Trigger& trigger, int code) {
    const int number = trigger.next(), value = trigger.next();
    trigger.require(chk_hensu(trigger.app, number, value, code));
}
void check_flag(Trigger& trigger, int code) {
    const int number = trigger.next(), value = trigger.next();
    trigger.require(chk_flg(trigger.app, number, value, code));
}

void check_player_position(Trigger& trigger, int) {
    const bool is_area = (trigger.next() & 15) == 1;
    const int x = trigger.next() * kCellSize, y = trigger.next() * kCellSize;
    const int width = is_area ? trigger.next() * kCellSize : 0,
              height = is_area ? trigger.next() * kCellSize : 0;
    const int px = get(trigger.app, saved::player_x), py = get(trigger.app, saved::player_y);
    trigger.require(px >= x && px <= x + width && py >= y && py <= y + height);
}

bool list_contains(Trigger& trigger, int number) {
    bool found = false;
    while (trigger.has_list_value()) found |= trigger.next() == number;
    return found;
}
void check_target(Trigger& trigger, int) {
    trigger.require(list_contains(trigger, get(trigger.app, saved::event_target)));
}
void check_initiator(Trigger& trigger, int) {
    trigger.require(list_contains(trigger, get(trigger.app, saved::event_initiator)));
    trigger.names_initiator = true;
}

void check_items(Trigger& trigger, int) {
    const int group = trigger.next(), number = trigger.next(), answer = trigger.next();
    const int count = trigger.has_list_value() ? trigger.next() : 1;
    trigger.require(chk_data(trigger.app, GDAT::item_base_tbl[group] + number, answer, count));
}

void check_condition(Trigger& trigger, int) {
    trigger.require(evaluate_next_condition(trigger.app, trigger.at));
}

// Actions.

/// Shows or hides characters. First operand: 0 = show them at their initial positions, 1 = hide
/// them, 2 = show them at their current positions.
void show_characters(Trigger& trigger, int) {
    constexpr int kHiddenFlags = 0xc2, kRemovedFlag = 0x10;
    GameLib& app = trigger.app;
    const int action = trigger.next();
    while (trigger.has_list_value()) {
        const int character = trigger.next();
        const auto c = static_cast<std::size_t>(character);
        if (!trigger.should_act() || c >= app.gchr_flg.size()) continue;
        if (action == 1) app.gchr_flg[c] |= kHiddenFlags;
        if (action == 2) app.gchr_flg[c] &= ~kHiddenFlags;
        if (action != 0) continue;
        app.gchr_flg[c] &= ~kRemovedFlag;
        gchr_Reset(app, character);
        trigger.names_initiator = true;
    }
}

void run_item_action(Trigger& trigger, int) {
    const int item = trigger.next(), action = trigger.next();
    if (trigger.should_act()) item_chk(trigger.app, item, static_cast<ItemAction>(action));
}

void write_variable(Trigger& trigger, int) {
    const int number = trigger.next(), value = trigger.next();
    if (!trigger.should_act()) return;
    set(trigger.app, saved::save16(number), value);
    MapChrUpdateChkFlgON(trigger.app);
}

void write_flag(Trigger& trigger, int) {
    GameLib& app = trigger.app;
    const int number = trigger.next();
    int value = trigger.next();
    if (!trigger.should_act()) return;
    if (is_visit_flag(number)) {
        const int bit = 1 << (get(app, saved::leader_flag_bit) & 7);
        const int before = get(app, saved::save_u8(number));
        value = value ? before | bit : before & ~bit;
    }
    set(app, saved::save_byte(number), value);
    MapChrUpdateChkFlgON(app);
}

void store_parameters(Trigger& trigger, int) {
    GameLib& app = trigger.app;
    const bool should_store = trigger.all_true && !trigger.ignores_parameters;
    if (trigger.all_true) {
        app.makParCnt = 0;
        app.set_par_flg = 1;
    }
    while (trigger.has_list_value()) {
        const int value = trigger.next();
        const auto n = static_cast<std::size_t>(app.makParCnt);
        if (!should_store || n >= app.makParDat.size()) continue;
        app.makParDat[n] = value;
        ++app.makParCnt;
    }
}

struct CodeHandler {
    int first, last;
    void (*run)(Trigger& trigger, int code);
};
constexpr CodeHandler kCodeHandlers[] = {
    {kConditionCode, kConditionCode, check_condition},
    {222, 223, check_switches},
    {225, 228, check_sufficient_variable},
    {229, 230, check_variable},
    {231, 231, check_player_position},
    {232, 232, show_characters},
    {233, 233, run_item_action},
    {234, 234, write_variable},
    {235, 235, write_flag},
    {236, 236, store_parameters},
    {237, 237, check_target},
    {238, 238, check_initiator},
    {239, 239, check_items},
    {240, 245, check_flag},
    {246, 251, check_variable},
    {252, 253, check_flags},
};

/// Reads the codes of a trigger, except the one that ends it. Returns false for an unknown code.
bool read_codes(Trigger& trigger) {
    while (trigger.at < trigger.app.all_scr_size) {
        const int code = get_byte_code(trigger.app, trigger.at);
        if (is_end_code(code)) return true;
        const auto* handler = std::ranges::find_if(kCodeHandlers, [code](const CodeHandler& c) {
            return code >= c.first && code <= c.last;
        });
        if (handler == std::end(kCodeHandlers)) return false;
        ++trigger.at;
        handler->run(trigger, code);
    }
    return false;
}

// Offset areas (see triggers.h). A table lists them before the characters.

int signed_difference(const GameLib& app, int to, int from) {
    return getScrShortData(app, to) - getScrShortData(app, from);
}

void store_offset_area(GameLib& app, int at) {
    const auto n = static_cast<std::size_t>(app.makChrOfsCnt);
    if (n >= app.makMapOfsSX.size()) return;
    const auto to_int16 = [](int value) { return static_cast<std::int16_t>(value); };
    app.makMapOfsSX[n] = to_int16(getScrShortData(app, at + 4));
    app.makMapOfsSY[n] = to_int16(getScrShortData(app, at + 6));
    app.makMapOfsSZX[n] = to_int16(get_byte_code(app, at + 8));
    app.makMapOfsSZY[n] = to_int16(get_byte_code(app, at + 9));
    app.makMapOfsADDX[n] = to_int16(signed_difference(app, at + 10, at + 4));
    app.makMapOfsADDY[n] = to_int16(signed_difference(app, at + 12, at + 6));
    app.makMapOfsADDAREAX[n] = to_int16(get_byte_code(app, at + 14));
    app.makMapOfsADDAREAY[n] = to_int16(get_byte_code(app, at + 15));
    ++app.makChrOfsCnt;
}

void reset_view_limits(GameLib& app) {
    app.scr_min_x = app.scr_min_base_x;
    app.scr_min_y = app.scr_min_base_y;
    app.scr_max_x = app.scr_max_base_x;
    app.scr_max_y = app.scr_max_base_y;
}

int read_offset_areas(GameLib& app, int at, int header_size, bool should_store) {
    if (should_store) {
        app.makChrOfsCnt = 0;
        reset_view_limits(app);
    }
    while (get_byte_code(app, at) == 0xff && get_byte_code(app, at + 1) == 0xff) {
        if (should_store) store_offset_area(app, at);
        at += header_size;
    }
    return at;
}

void apply_offset_area(GameLib& app, std::size_t n) {
    app.map_move_ofs_x = static_cast<std::int16_t>(app.makMapOfsADDX[n] * kCellSize);
    app.map_move_ofs_y = static_cast<std::int16_t>(app.makMapOfsADDY[n] * kCellSize);
    app.map_area_addx = static_cast<std::int16_t>(app.makMapOfsADDAREAX[n] * kCellSize);
    app.map_area_addy = static_cast<std::int16_t>(app.makMapOfsADDAREAY[n] * kCellSize);
}
void clear_offset_area(GameLib& app) {
    app.map_move_ofs_x = app.map_move_ofs_y = app.map_area_addx = app.map_area_addy = 0;
}

/// Returns the offset area that contains a cell, or -1. If `includes_offset` is set, the cell is a
/// position on the map, which includes the area's offset. Otherwise, it is a position from the
/// script.
int find_offset_area(const GameLib& app, int x, int y, bool includes_offset) {
    for (int i = 0; i < app.makChrOfsCnt; ++i) {
        const int left = app.makMapOfsSX[i] + (includes_offset ? app.makMapOfsADDX[i] : 0);
        const int top = app.makMapOfsSY[i] + (includes_offset ? app.makMapOfsADDY[i] : 0);
        if (x >= left && x < left + app.makMapOfsSZX[i] && y >= top &&
            y < top + app.makMapOfsSZY[i]) {
            return i;
        }
    }
    return -1;
}

/// Adds a character or warp from the table to the map's list of characters or warps. If its
/// conditions don't hold, adds 0 instead.
void add_character_or_warp(GameLib& app, int at, bool holds) {
    const int value = holds ? at : 0;
    if (get_byte_code(app, at) != kWarpEntry) {
        // Some entries take the place of the previous one if the conditions of the previous one
        // don't hold.
        if (get_byte_code(app, at + kTraitsOffset) & kReplacesPrevious && app.makFlgCnt > 0) {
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

constexpr int kEndOfEvent = 0xa5a5, kConditionWord = 0x0100;

int condition_length(int condition) {
    if (condition == kConditionWord) return 5;
    if (condition & 0x4000) return 4;
    return condition & 0x0e00 ? 3 : 2;
}

bool condition_holds(const GameLib& app, const AutomaticEvent& event, std::size_t at) {
    const auto word = [&](std::size_t i) { return at + i < event.size() ? event[at + i] : 0; };
    const int value = get(app, saved::save16(word(1)));
    switch (static_cast<std::uint16_t>(word(0))) {
        case kConditionWord:
            return is_condition_true(app, word(1), word(2), word(3) + 10'000 * word(4) - 1);
        case 0x0200:
            return value >= word(2);
        case 0x0400:
            return value == word(2);
        case 0x0800:
            return value <= word(2);
        case 0x1000:
            return !get(app, saved::save_byte(word(1)));
        case 0x2000:
            return get(app, saved::save_byte(word(1)));
        case 0x4000:
            return get_have_item_num(app, GDAT::item_base_tbl[word(1)] + word(2)) >= word(3);
        default:
            return true;
    }
}

bool is_event_due(const GameLib& app, const AutomaticEvent& event) {
    constexpr int kLastRememberedEvent = 149;
    if (event[0] <= kLastRememberedEvent && get(app, saved::events_seen[event[0]])) return false;
    for (std::size_t at = 1; at < event.size();
         at += static_cast<std::size_t>(condition_length(event[at]))) {
        if (!condition_holds(app, event, at)) return false;
    }
    return true;
}

}  // namespace

int scr_action_chk_sub(GameLib& app, int start, EventTable table, bool look_only) {
    const bool is_character_table = table == EventTable::characters,
               is_kind_table = table == EventTable::kinds;
    const int header_size = SYSDAT::tbl_make[static_cast<int>(table)].base;
    app.set_par_flg = 0;
    app.makFlgCnt = app.makSprCnt = 0;
    app.makWorpCnt = app.makObjCnt = app.makMstCnt = 0;
    bool by_other_character = false;
    if (is_kind_table) {
        start = get(app, saved::event_kind_scan_offset);
        set(app, saved::event_kind, 0);
        const int initiator = get(app, saved::event_initiator);
        by_other_character = initiator != kPlayer && initiator != app.plyIdx;
        if (get_byte_code(app, start) == kEndOfTable) {
            set(app, saved::event_kind_scan_offset, 0);
            return -1;
        }
    }
    int at = read_offset_areas(app, start, header_size, is_character_table);
    chk_area_move(app, -1, -1);

    while (at < app.all_scr_size) {
        const bool opened_box =
            get_byte_code(app, at + 1) == kBoxKind && get(app, saved::item_status);
        Trigger trigger{app, at + header_size, !look_only && !opened_box, look_only};
        if (!read_codes(trigger)) return 0;
        bool holds = trigger.any_sufficient || trigger.all_true;
        if (by_other_character && !trigger.names_initiator) holds = false;
        const bool last = get_byte_code(app, trigger.at) == kEndOfTable;
        if (is_character_table) {
            add_character_or_warp(app, at, holds);
            if (last) return 0;
        } else if (holds || last) {
            if (is_kind_table) set(app, saved::event_kind_scan_offset, trigger.at);
            return holds ? at : -1;
        }
        at = trigger.at;
    }
    return -1;
}

void mes_chr_make_chk(GameLib& app) {
    const int table = get(app, saved::character_table_offset);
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
    if (!follow || !app.makChrOfsCnt) clear_offset_area(app);
    if (app.makChrOfsCnt && !app.map_move_ofs_x && !app.map_move_ofs_y) {
        const bool only_one = get(app, saved::map) == 0 && app.makChrOfsCnt == 1;
        const int area = only_one ? 0 : find_offset_area(app, x / kCellSize, y / kCellSize, false);
        clear_offset_area(app);
        if (area != -1) apply_offset_area(app, static_cast<std::size_t>(area));
        if (!follow) {
            if (area != -1) gctrl_map_stop_set(app, x + app.map_move_ofs_x, y + app.map_move_ofs_y);
            return;
        }
    }
    if (follow) gctrl_map_stop_set(app, app.gchr_x[viewed], app.gchr_y[viewed]);
}

int chk_area_move_no(GameLib& app, int x, int y) {
    const int area = find_offset_area(app, x / kCellSize, y / kCellSize, true);
    if (area == -1) {
        clear_offset_area(app);
        return -1;
    }
    apply_offset_area(app, static_cast<std::size_t>(area));
    gctrl_map_stop_set(app, x / kCellSize * kCellSize, y / kCellSize * kCellSize);
    return area;
}

void make_eve_field_map_tbl(GameLib& app, int idx) {
    const auto map = static_cast<std::size_t>(get(app, saved::map));
    auto& maps = app.sys->eve_field_map_tbl;
    if (map >= maps.size() || !maps[map].empty()) return;
    AutomaticEvent event;
    for (; idx < app.all_scr_size && !isScrLabelData(app, idx); idx += 2) {
        const int word = getScrShortData(app, idx);
        if (word != kEndOfEvent) {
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
        if (is_event_due(app, event)) return event[0];
    }
    return kNoEvent;
}

bool eve_msg_go_chk(GameLib& app) {
    const int event = chk_event(app, get(app, saved::map));
    set(app, saved::automatic_event, event);
    app.map_msg_eve = event;
    return eve_msg_go_chk_sub(app, event);
}

bool eve_msg_go_chk_sub(GameLib& app, int event) {
    constexpr int kFirstEventSection = 10'000;
    const int messages = get(app, saved::event_messages_offset);
    const int message = event + kFirstEventSection;
    if (event == kNoEvent || chk_scr_msg(app, messages, message) == -1) {
        set(app, saved::event_message, kNoEvent);
        SetDisableAutoEveFadeOutStart(app);
        return false;
    }
    app.sys->m_IsEnableAutoEveFadeOutStart = false;
    set(app, saved::event_message, message);
    scr_msg_clr(app);
    return true;
}

void mes_worp_chk(GameLib& app) {
    constexpr int kThisMap = 207, kByDoor = 4, kByStairs = 2;
    if (!std::exchange(app.mes_worp_flg, 0)) return;
    const bool stays = app.worpMap == kThisMap || app.worpMap == app.mapNum;
    if (!stays || get(app, saved::warp_reloads_map)) {
        set(app, saved::map_change_request, map_request::other_map);
        return;
    }
    chara_worp(app, app.worpPosX, app.worpPosY, app.worpMuki);
    app.worpFlg = 0;  // the warp is over, so places show their names again
    const int kind = get(app, saved::warp_kind);
    if (kind == kByDoor) efe_set(app, kFadeIn, 80);
    if (kind == kByStairs) efe_set(app, kIrisOpen, 8, kCentreX, kCentreY);
    if (kind == kByDoor || kind == kByStairs) set(app, saved::warp_kind, 0);
    if (get(app, saved::music_request) != -1) map_bgm_req_set(app);
}

}  // namespace seirinki

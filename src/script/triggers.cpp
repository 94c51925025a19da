#include "script/triggers.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "common/travel.h"
#include "data/engine/scripts.h"
#include "data/tables/items.h"
#include "field/actors/character_flags.h"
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
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kSwitchesOff = 222, kSwitchesOn = 223, kFlagsClear = 252, kFlagsSet = 253;
constexpr int kWarpEntry = 224, kEndOfTable = 254, kEndOfEntry = 255;
constexpr int kMaxListValue = 220;
constexpr int kCharacterInView = -1;  ///< a position for `chk_area_move`
/// The position of the traits in a character's entry, and the bit in them that marks an
/// alternative: the entry is only used if the conditions of the previous entry don't hold.
constexpr int kTraitsOffset = 13, kReplacesPrevious = 2;

bool is_end_code(int code) {
    return code == kWarpEntry || code == kEndOfEntry || code == kEndOfTable;
}

/// Returns the size of the head of each entry.
int header_size(EventTable table) { return SYSDAT::tbl_make[static_cast<int>(table)].base; }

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
    const bool expected = code == kSwitchesOn;
    while (trigger.has_list_value())
        trigger.require(get(trigger.app, saved::story_flags[trigger.next()]) == expected);
}

/// Flags 6 to 9 are sets of bits that are valid for one visit to a map. Flag 10 selects the bit.
bool is_visit_flag(int flag) { return flag >= 6 && flag <= 9; }

int visit_flag_mask(const GameLib& app) { return 1 << (get(app, saved::leader_flag_bit) & 7); }

/// Returns the value of a flag for a condition. The flag that calls the third vehicle is only
/// written. Whether the vehicle is there is stored in another flag.
int flag_value(const GameLib& app, int flag) {
    if (is_visit_flag(flag)) return (get(app, saved::save_u8(flag)) & visit_flag_mask(app)) != 0;
    if (flag == saved::third_vehicle_call.index) return get(app, saved::third_vehicle_parked);
    return get(app, saved::save_byte(flag));
}
void check_flags(Trigger& trigger, int code) {
    const bool expected = code == kFlagsSet;
    while (trigger.has_list_value())
        trigger.require(flag_value(trigger.app, trigger.next()) == expected);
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
    constexpr int kArea = 1;
    const int shape = trigger.next() & 0xf;  // the upper half of the byte isn't used
    const bool is_area = shape == kArea;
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

/// Stops characters, lets them move again, or puts them back on the map at their initial positions.
void control_characters(Trigger& trigger, int) {
    enum { kReset, kStop, kRelease };
    constexpr std::uint32_t kStoppedFlags =
        character_flag::takes_no_steps | character_flag::frozen | character_flag::keeps_facing;
    GameLib& app = trigger.app;
    const int action = trigger.next();
    while (trigger.has_list_value()) {
        const int character = trigger.next();
        if (!trigger.should_act() || character >= kFieldCharacters) continue;
        if (action == kStop) set_flags(app, character, kStoppedFlags);
        if (action == kRelease) clear_flags(app, character, kStoppedFlags);
        if (action != kReset) continue;
        clear_flags(app, character, character_flag::off_map);
        gchr_Reset(app, character);
        trigger.names_initiator = true;  // this entry doesn't have to name one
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
    const int number = trigger.next(), value = trigger.next();
    if (!trigger.should_act()) return;
    int stored_byte = value;
    if (is_visit_flag(number)) {
        const int mask = visit_flag_mask(app), before = get(app, saved::save_u8(number));
        stored_byte = value ? before | mask : before & ~mask;
    }
    set(app, saved::save_byte(number), stored_byte);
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
    {kSwitchesOff, kSwitchesOn, check_switches},
    {225, 228, check_sufficient_variable},
    {229, 230, check_variable},
    {231, 231, check_player_position},
    {232, 232, control_characters},
    {233, 233, run_item_action},
    {234, 234, write_variable},
    {235, 235, write_flag},
    {236, 236, store_parameters},
    {237, 237, check_target},
    {238, 238, check_initiator},
    {239, 239, check_items},
    {240, 245, check_flag},
    {246, 251, check_variable},
    {kFlagsClear, kFlagsSet, check_flags},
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

/// An entry of the table, in cells.
struct OffsetArea {
    int x, y;  ///< position in the script
    int width, height;
    int map_x, map_y;                  ///< position on the map
    int view_margin_x, view_margin_y;  ///< how far the view can move beyond the area
};

OffsetArea read_offset_area(const GameLib& app, int at) {
    return {.x = getScrShortData(app, at + 4),
            .y = getScrShortData(app, at + 6),
            .width = get_byte_code(app, at + 8),
            .height = get_byte_code(app, at + 9),
            .map_x = getScrShortData(app, at + 10),
            .map_y = getScrShortData(app, at + 12),
            .view_margin_x = get_byte_code(app, at + 14),
            .view_margin_y = get_byte_code(app, at + 15)};
}

void store_offset_area(GameLib& app, const OffsetArea& area) {
    const auto n = static_cast<std::size_t>(app.makChrOfsCnt);
    if (n >= app.makMapOfsSX.size()) return;
    const auto to_int16 = [](int value) { return static_cast<std::int16_t>(value); };
    app.makMapOfsSX[n] = to_int16(area.x);
    app.makMapOfsSY[n] = to_int16(area.y);
    app.makMapOfsSZX[n] = to_int16(area.width);
    app.makMapOfsSZY[n] = to_int16(area.height);
    app.makMapOfsADDX[n] = to_int16(area.map_x - area.x);
    app.makMapOfsADDY[n] = to_int16(area.map_y - area.y);
    app.makMapOfsADDAREAX[n] = to_int16(area.view_margin_x);
    app.makMapOfsADDAREAY[n] = to_int16(area.view_margin_y);
    ++app.makChrOfsCnt;
}

void reset_view_limits(GameLib& app) {
    app.scr_min_x = app.scr_min_base_x;
    app.scr_min_y = app.scr_min_base_y;
    app.scr_max_x = app.scr_max_base_x;
    app.scr_max_y = app.scr_max_base_y;
}

/// Stores the offset areas at the beginning of a table of characters. Returns the position of the
/// first character.
int store_offset_areas(GameLib& app, int at) {
    constexpr int kAreaMarker = 0xffff;
    app.makChrOfsCnt = 0;
    reset_view_limits(app);
    for (; getScrShortData(app, at) == kAreaMarker; at += header_size(EventTable::characters))
        store_offset_area(app, read_offset_area(app, at));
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

/// What a position refers to. On the map, it includes the offset of its area.
enum class Coordinates { script, map };

/// Returns the offset area that contains a cell, or -1.
int find_offset_area(const GameLib& app, int x, int y, Coordinates coordinates) {
    const bool includes_offset = coordinates == Coordinates::map;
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

/// Makes the offset area that contains a position from the script the current one. Returns false if
/// there is none.
bool select_offset_area(GameLib& app, int x, int y) {
    const bool only_one = get(app, saved::map) == 0 && app.makChrOfsCnt == 1;
    const int area =
        only_one ? 0 : find_offset_area(app, x / kCellSize, y / kCellSize, Coordinates::script);
    clear_offset_area(app);
    if (area != -1) apply_offset_area(app, static_cast<std::size_t>(area));
    return area != -1;
}

/// Keeps the view within the scroll area around a character. First selects the character's offset
/// area, unless an offset already applies.
void limit_view_around(GameLib& app, std::size_t viewed) {
    const bool has_offset = app.map_move_ofs_x || app.map_move_ofs_y;
    if (!app.makChrOfsCnt || !has_offset) {
        select_offset_area(app, app.gchr_x[viewed] - app.gchr_make_base_x[viewed],
                           app.gchr_y[viewed] - app.gchr_make_base_y[viewed]);
    }
    gctrl_map_stop_set(app, app.gchr_x[viewed], app.gchr_y[viewed]);
}

/// Adds a character from the table to the map's list of characters. `entry` is its position in the
/// table, or 0 if its conditions don't hold.
void add_character(GameLib& app, int entry, bool replaces_previous) {
    if (replaces_previous && app.makFlgCnt > 0) {
        int& previous = app.makFlgIdx[app.makFlgCnt - 1];
        if (previous == 0) previous = entry;
        return;
    }
    const auto n = static_cast<std::size_t>(app.makFlgCnt);
    if (n >= app.makFlgIdx.size()) return;
    app.makFlgIdx[n] = entry;
    ++app.makFlgCnt;
}

/// Like `add_character`, but for a warp and the map's list of warps.
void add_warp(GameLib& app, int entry) {
    const auto n = static_cast<std::size_t>(app.makWorpCnt);
    if (n >= app.makWorpIdx.size()) return;
    app.makWorpIdx[n] = entry;
    ++app.makWorpCnt;
}

// Searching a table.

/// An entry whose conditions have been checked.
struct CheckedEntry {
    bool holds;            ///< all conditions hold
    bool names_initiator;  ///< the entry says who can start the event
    bool is_last;
    int next;  ///< position of the next entry
};

/// Checks the conditions of an entry. If they hold, also carries out its actions, unless
/// `look_only` is set. Returns nothing if the entry contains an unknown code.
std::optional<CheckedEntry> check_entry(GameLib& app, EventTable table, int at, bool look_only) {
    const bool is_opened_box =
        get_byte_code(app, at + 1) == event_kind::box && get(app, saved::item_status);
    Trigger trigger{.app = app,
                    .at = at + header_size(table),
                    .can_act = !look_only && !is_opened_box,
                    .ignores_parameters = look_only};
    if (!read_codes(trigger)) return std::nullopt;
    return CheckedEntry{.holds = trigger.any_sufficient || trigger.all_true,
                        .names_initiator = trigger.names_initiator,
                        .is_last = get_byte_code(app, trigger.at) == kEndOfTable,
                        .next = trigger.at};
}

/// Lists the characters and warps of the map. Returns 0, or -1 if the table has no end.
int list_characters(GameLib& app, int start, bool look_only) {
    constexpr int kWarpMarker = 0xd;  // in the upper half of a warp's fourth byte
    int at = store_offset_areas(app, start);
    chk_area_move(app, kCharacterInView, kCharacterInView);
    while (at < app.all_scr_size) {
        const auto checked = check_entry(app, EventTable::characters, at, look_only);
        if (!checked) return 0;
        const int entry = checked->holds ? at : 0;
        const bool is_character = get_byte_code(app, at) != kWarpEntry;
        const bool replaces_previous = get_byte_code(app, at + kTraitsOffset) & kReplacesPrevious;
        if (is_character)
            add_character(app, entry, replaces_previous);
        else if (get_byte_code(app, at + 3) >> 4 == kWarpMarker)
            add_warp(app, entry);
        if (checked->is_last) return 0;
        at = checked->next;
    }
    return -1;
}

struct SearchResult {
    int entry;  ///< position of the entry, `kNotFound` or `kUnknownCode`
    int next;   ///< position at which the search can continue
};
constexpr int kNotFound = -1, kUnknownCode = 0;

/// Searches from `at` on for an entry whose conditions hold.
SearchResult find_entry(GameLib& app, EventTable table, int at, bool must_name_initiator,
                        bool look_only) {
    while (at < app.all_scr_size) {
        const auto checked = check_entry(app, table, at, look_only);
        if (!checked) return {.entry = kUnknownCode, .next = at};
        if (checked->holds && (checked->names_initiator || !must_name_initiator))
            return {.entry = at, .next = checked->next};
        at = checked->next;
        if (checked->is_last) break;
    }
    return {.entry = kNotFound, .next = at};
}

/// Returns the position of the next entry about `event_target`, or `kNotFound`. The search
/// continues after the entry that was found last.
int find_event_kind(GameLib& app, bool look_only) {
    const int start = get(app, saved::event_kind_scan_offset);
    set(app, saved::event_kind, 0);
    if (get_byte_code(app, start) == kEndOfTable) {
        set(app, saved::event_kind_scan_offset, 0);
        return kNotFound;
    }
    chk_area_move(app, kCharacterInView, kCharacterInView);
    const int initiator = get(app, saved::event_initiator);
    const bool is_other_character = initiator != kNoEventCharacter && initiator != app.plyIdx;
    const SearchResult found =
        find_entry(app, EventTable::kinds, start, is_other_character, look_only);
    set(app, saved::event_kind_scan_offset, found.next);
    return found.entry;
}

// Automatic events.

constexpr int kEndOfEvent = 0xa5a5;

/// The conditions of an automatic event. Each is followed by its operands.
enum EventCondition {
    kAnyCondition = 0x0100,  ///< a condition that `is_condition_true` checks
    kVariableAtLeast = 0x0200,
    kVariableEquals = 0x0400,
    kVariableAtMost = 0x0800,
    kFlagClear = 0x1000,
    kFlagSet = 0x2000,
    kHasItems = 0x4000,
};

/// Reads the words of an automatic event one after another: its number, then its conditions.
struct EventReader {
    const AutomaticEvent& event;
    std::size_t at = 0;

    bool is_at_end() const { return at >= event.size(); }
    int next() { return is_at_end() ? 0 : event[at++]; }
};

/// Reads a condition with its operands. Returns whether it holds.
bool next_condition_holds(const GameLib& app, EventReader& words) {
    const int condition = words.next(), operand = words.next();
    const auto variable = [&] { return get(app, saved::save16(operand)); };
    switch (condition) {
        case kAnyCondition: {
            const int code = operand, element = words.next();
            const int low_digits = words.next(), high_digits = words.next();
            // The compared value is stored + 1, so that it can be -1.
            const int stored_value = low_digits + 10'000 * high_digits;
            return is_condition_true(app, code, element, stored_value - 1);
        }
        case kVariableAtLeast:
            return variable() >= words.next();
        case kVariableEquals:
            return variable() == words.next();
        case kVariableAtMost:
            return variable() <= words.next();
        case kFlagClear:
            return !get(app, saved::save_byte(operand));
        case kFlagSet:
            return get(app, saved::save_byte(operand));
        case kHasItems: {
            const int item = GDAT::item_base_tbl[operand] + words.next(), count = words.next();
            return get_have_item_num(app, item) >= count;
        }
        default:
            return true;
    }
}

int automatic_event_number(const AutomaticEvent& event) { return event.front(); }

bool is_event_due(const GameLib& app, const AutomaticEvent& event) {
    EventReader words{event};
    const int number = words.next();
    if (number <= kLastRememberedEvent && get(app, saved::events_seen[number])) return false;
    while (!words.is_at_end()) {
        if (!next_condition_holds(app, words)) return false;
    }
    return true;
}

}  // namespace

int scr_action_chk_sub(GameLib& app, int start, EventTable table, bool look_only) {
    app.set_par_flg = 0;
    app.makFlgCnt = app.makSprCnt = 0;
    app.makWorpCnt = app.makObjCnt = app.makMstCnt = 0;
    if (table == EventTable::characters) return list_characters(app, start, look_only);
    if (table == EventTable::kinds) return find_event_kind(app, look_only);
    chk_area_move(app, kCharacterInView, kCharacterInView);
    constexpr bool kMustNameInitiator = false;
    return find_entry(app, table, start, kMustNameInitiator, look_only).entry;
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
    const bool follows_character =
        x == kCharacterInView && y == kCharacterInView && viewed < app.gchr_x.size();
    if (follows_character) return limit_view_around(app, viewed);
    const bool is_in_area = select_offset_area(app, x, y);
    if (is_in_area) gctrl_map_stop_set(app, x + app.map_move_ofs_x, y + app.map_move_ofs_y);
}

int chk_area_move_no(GameLib& app, int x, int y) {
    const int area = find_offset_area(app, x / kCellSize, y / kCellSize, Coordinates::map);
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
        if (automatic_event_number(event) < 0) return kNoEvent;
        if (is_event_due(app, event)) return automatic_event_number(event);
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
    if (!std::exchange(app.mes_worp_flg, 0)) return;
    const bool stays = app.worpMap == kWarpWithinMap || app.worpMap == app.mapNum;
    if (!stays || get(app, saved::warp_reloads_map)) {
        set(app, saved::map_change_request, map_request::other_map);
        return;
    }
    chara_worp(app, app.worpPosX, app.worpPosY, app.worpMuki);
    app.worpFlg = 0;  // the warp is over, so places show their names again
    const int kind = get(app, saved::warp_kind);
    constexpr int kFadeTime = 80, kIrisTime = 8;
    if (kind == warp_kind::fade) efe_set(app, kFadeIn, kFadeTime);
    if (kind == warp_kind::iris) efe_set(app, kIrisOpen, kIrisTime, kCentreX, kCentreY);
    if (kind == warp_kind::fade || kind == warp_kind::iris)
        set(app, saved::warp_kind, warp_kind::none);
    if (get(app, saved::music_request) != -1) map_bgm_req_set(app);
}

}  // namespace seirinki

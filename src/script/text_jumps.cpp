// Commands that make the message jump to another section, or that warp the party. They only request
// this. It is carried out when the player has read the page (script/sections.h).

#include <algorithm>
#include <array>

#include "common/text.h"
#include "common/travel.h"
#include "data/engine/map_rules.h"
#include "data/engine/world.h"
#include "field/actors/current_ride.h"
#include "script/conditions.h"
#include "script/message.h"
#include "script/sections.h"
#include "script/text_commands.h"
#include "script/text_pass.h"
#include "script/triggers.h"
#include "script/variables.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

struct JumpTarget {
    int section = 0, map = 0, x = -1, y = -1, facing = -1;
    std::string name;
    bool is_position = false;
};

/// Reads a section: its number ("12"), a variable that contains its number ("H12"), or its name
/// ("Lname").
void read_section(const GameLib& app, Argument argument, JumpTarget& target) {
    target.is_position = argument.is_position();
    const bool by_variable = argument.text.starts_with('H');
    if (by_variable) argument.text.remove_prefix(1);
    if (argument.text.starts_with('L')) {
        target.name = argument.text.substr(1);
        target.section = kSectionByName;
        return;
    }
    const int number = argument.number();
    target.section = by_variable ? get(app, saved::save_u16(number)) : number;
}

/// Reads the target of a jump: a section, or "map,x,y,facing,section".
JumpTarget read_target(const GameLib& app, const Arguments& arguments) {
    JumpTarget target{.map = get(app, saved::map)};
    if (arguments.size() < 5) {
        read_section(app, arguments[0], target);
        return target;
    }
    target.map = arguments[0].number();
    target.x = arguments[1].number();
    target.y = arguments[2].number();
    target.facing = arguments[3].number();
    read_section(app, arguments[4], target);
    return target;
}

void request_jump(GameLib& app, const JumpTarget& target, Jump kind) {
    app.msg_jmp_flg = static_cast<std::int8_t>(kind);
    app.msg_jmp_lavel = target.section;
    app.msg_jmp_lavel_str = target.name;
    app.msg_jmp_lavel_num.clear();
    app.msg_jmp_map = target.map;
    app.msg_jmp_x = target.x;
    app.msg_jmp_y = target.y;
    app.msg_jmp_muki = target.facing;
}

void request_command_jump(TextPass& pass, const CommandParameters& parameters, Jump kind) {
    if (!parameters.has_arguments || pass.app.msg_jmp_flg) return;
    const JumpTarget target = read_target(pass.app, parameters.arguments());
    request_jump(pass.app, target, target.is_position ? kToPosition : kind);
}

/// Whether all conditions of a text such as "FON=5&HGE=1,10" hold.
bool conditions_hold(GameLib& app, std::string_view text) {
    bool hold = true;
    for (const Argument& condition : Arguments(text, "&")) {
        const auto [word, numbers] = condition.key_value();
        const Arguments n(numbers.text);
        const bool fails = ScrIfChk(app, word, n[0].number(), n[1].number(), n[2].number()) != 0;
        if (fails) hold = false;
    }
    return hold;
}

/// The facings that `%t` accepts, in the order of their numbers.
constexpr std::array<std::string_view, 8> kFacings{"R", "U", "L", "D", "RU", "LU", "LD", "RD"};

/// A map's number in scripts. The last two bits select a part of the map.
constexpr int code_of_map(int map) { return map * 4; }

struct Destination {
    int map_code = kWarpWithinMap;
    int x = 0, y = 0, facing = 0;
};

Destination read_destination(const GameLib& app, const Arguments& arguments) {
    const auto leader = static_cast<std::size_t>(app.plyIdx);
    Destination to;
    if (leader < app.gchr_x.size()) {
        to.x = app.gchr_x[leader] / kCellSize * kCellSize;
        to.y = app.gchr_y[leader] / kCellSize * kCellSize;
        to.facing = app.gchr_muki[leader];
    }
    const auto coordinate = [](std::string_view text, int shift) {
        constexpr int kFixedCell = 255;  // like 0, isn't shifted
        const int pixels = Argument{text}.pixels();
        const bool is_fixed = pixels == 0 || pixels == kFixedCell * kCellSize;
        return is_fixed ? pixels : pixels + shift;
    };
    for (const Argument& argument : arguments) {
        const std::string_view text = argument.text;
        if (text.starts_with("0x")) to.map_code = argument.number();
        if (text.starts_with('X')) to.x = coordinate(text.substr(1), app.map_move_ofs_x);
        if (text.starts_with('Y')) to.y = coordinate(text.substr(1), app.map_move_ofs_y);
        const auto* facing = std::ranges::find(kFacings, text);
        if (facing != kFacings.end()) to.facing = static_cast<int>(facing - kFacings.begin());
    }
    return to;
}

/// Returns the cell to which the exit of a map leads. For some maps this cell changes at a certain
/// point of the story.
Position exit_cell(const GameLib& app, int map, Position default_cell) {
    for (const SYSDAT::MovedExit& exit : SYSDAT::map_escape_change_tbl) {
        if (exit.map == map && get(app, saved::save16(exit.variable)) >= exit.threshold)
            return exit.cell;
    }
    return default_cell;
}

/// Stores in `escapePosChgTblIdx` the row of the part of the dungeon in which the party is, or -1
/// if that part doesn't have its own exit.
void EscapePosChgChk(GameLib& app) {
    const int mx = app.gchr_object_x[app.plyIdx] / kCellSize;
    const int my = app.gchr_object_y[app.plyIdx] / kCellSize,
              current_location = get(app, saved::location);
    const auto& parts = SYSDAT::map_escape_chg_ex_tbl;
    const auto* part = std::ranges::find_if(parts, [&](const SYSDAT::PartExit& p) {
        return p.location == current_location && mx >= p.first.x && my >= p.first.y &&
               mx <= p.last.x && my <= p.last.y;
    });
    const auto row = part == parts.end() ? -1 : part - parts.begin();
    app.escapePosChgTblIdx = static_cast<std::int8_t>(row);
}

/// Updates `saved::location` when the party leaves a dungeon, and returns the party's destination.
/// This is the dungeon's entrance, unless the party is in a part that has its own exit.
Destination leave_dungeon(GameLib& app, Destination current) {
    EscapePosChgChk(app);
    if (app.escapePosChgTblIdx >= 0) {
        const SYSDAT::PartExit exit = SYSDAT::map_escape_chg_ex_tbl[app.escapePosChgTblIdx];
        if (exit.to_place >= 0) set(app, saved::location, exit.to_place);
        return {code_of_map(exit.to_map), exit.to_cell.x * kCellSize, exit.to_cell.y * kCellSize,
                current.facing};
    }
    const int place = get(app, saved::location);  // from 1; 0 = none
    if (place < 1) {
        set(app, saved::location, 0);
        return {.map_code = code_of_map(kWorldMap), .facing = current.facing};
    }
    const WarpDestination exit = SYSDAT::map_escape_tbl[place - 1];
    const Position cell = exit_cell(app, exit.map, exit.cell);
    return {code_of_map(exit.map), cell.x * kCellSize, cell.y * kCellSize, current.facing};
}

}  // namespace

void jump_to_section(TextPass& pass, const CommandParameters& parameters) {
    request_command_jump(pass, parameters, kToSection);
}
void jump_in_event(TextPass& pass, const CommandParameters& parameters) {
    request_command_jump(pass, parameters, kToEventSection);
}

/// Calls a section. Parameters: (section, character, key) or (Lname, variable, character, key). The
/// value of the variable is appended to the name as five digits. Section 0 returns to the caller.
/// The parameter `key` has no effect.
void call_section(TextPass& pass, const CommandParameters& parameters) {
    GameLib& app = pass.app;
    if (!parameters.has_arguments || app.msg_jmp_flg) return;
    const Arguments a = parameters.arguments();
    JumpTarget target{.map = get(app, saved::map)};
    read_section(app, a[0], target);
    const bool by_name = target.section == kSectionByName;
    const int character = a[by_name ? 2 : 1].number(-1);
    const bool is_return = target.section == 0;
    if (is_return) {
        suppress_rendering(app, get(app, saved::undrawn_frames_on_return));
        set(app, saved::undrawn_frames_on_return, 0);
    }
    request_jump(app, target, is_return ? kReturn : kCall);
    if (by_name && a[1].is_given() && a[1].number() != -1)
        app.msg_jmp_lavel_num = ZeroFill(get(app, saved::save16(a[1].number())), 5);
    app.msg_not_clr_cnt = 1;
    app.not_flip_cnt += 2;
    if (character != -1 || app.wk_scr_gosub_cnt < 0) app.wk_scr_gosub_chr = character;
    app.scr_msg_wait = kWaitForJump;
}

/// Jumps depending on conditions, which are written as "conditions:yes:no#conditions:yes:no". The
/// first clause whose conditions hold jumps to its first target. If there is none, the last clause
/// jumps to its second target. Section 0 means no jump.
void jump_by_condition(TextPass& pass, const CommandParameters& parameters) {
    GameLib& app = pass.app;
    if (app.msg_if_jyoken != -1) return;
    const Arguments clauses(parameters.list, "#");
    for (const Argument& clause : clauses) {
        const Arguments parts(clause.text, ":");
        const bool hold = conditions_hold(app, parts[0].text);
        const bool last = &clause == clauses.end() - 1;
        if (!hold && !last) continue;
        const JumpTarget target = read_target(app, Arguments(parts[hold ? 1 : 2].text));
        if (target.section == 0) return;
        app.msg_if_jmp_cnt = 1;
        app.msg_if_jyoken = 0;
        app.msg_if_jmp_lavel = target.section;
        app.msg_if_jmp_lavel_adr = target.is_position;
        app.msg_if_jmp_map = target.map;
        app.msg_if_jmp_x = target.x;
        app.msg_if_jmp_y = target.y;
        app.msg_if_jmp_muki = target.facing;
        return;
    }
}

/// Warps the party. Parameters: a map, a cell and a facing, such as (0x1A4,X10,Y5,D). Values that
/// aren't given don't change.
void warp_party(TextPass& pass, const CommandParameters& parameters) {
    GameLib& app = pass.app;
    if (app.mes_worp_flg) return;
    Destination to = read_destination(app, parameters.arguments());
    MapEntry entry = MapEntry::appear;
    if (get(app, saved::warp_kind) == warp_kind::leave_dungeon) {
        set(app, saved::warp_kind, warp_kind::iris);
        to = leave_dungeon(app, to);
        entry = MapEntry::appear_with_name;
    } else if (get(app, saved::arrive_by_airship)) {
        set(app, saved::warp_kind, warp_kind::iris_around_airship);
    } else if (get(app, saved::warp_to_stored_position)) {
        to.x = get(app, saved::stored_x);
        to.y = get(app, saved::stored_y);
        to.facing = static_cast<std::int8_t>(get(app, saved::stored_facing));
        set(app, saved::warp_to_stored_position, 0);
    }
    app.worpMap = to.map_code;
    // A scene may have interrupted an earlier warp. Forget the names that were stored for its
    // destination.
    app.worp_name_bk = app.worp_bit_bk = -1;
    set_arrival(app, {to.x, to.y}, to.facing, entry);
    app.mes_worp_flg = 1;
    const int event = get(app, saved::automatic_event);
    if (event != kNoEvent) flg_eve_sys_set(app, event);
}

}  // namespace seirinki

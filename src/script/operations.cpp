/*
 * Holds the script's operations as a table that pairs each code with a handler, which
 * `find_operation` looks up. A handler starts with `scr_idx` just past its one-byte code and reads
 * its operands through `Operands`. The read position lives in `app.scr_idx`, so an `Operands`
 * passed by value still moves the shared counter. Jumps and calls overwrite `scr_idx`, so a
 * handler must read its operands before it jumps. The returned `Flow` tells whether the script
 * goes on in the same frame.
 */
#include "script/operations.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <utility>

#include "field/actors/move_lists.h"
#include "field/actors/script_interface.h"
#include "script/conditions.h"
#include "script/message_pages.h"
#include "script/script_image.h"
#include "script/sections.h"
#include "script/triggers.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// A call made while `kMaxCallDepth` return positions are stored is ignored. `kKeyDelayFrames` goes
// into `joy_wait` when a message starts.
constexpr int kMaxCallDepth = 7, kKeyDelayFrames = 3;

// Operations that pause, skip or jump.

Flow pause(GameLib& app, Operands) {
    mes_chr_make_chk(app);
    return Flow::pause;
}
Flow no_operation(GameLib&, Operands) { return Flow::proceed; }
Flow skip_operand(GameLib&, Operands in) {
    // The number is dropped, but reading it moves the counter past the operand's two bytes.
    // Otherwise they would be taken for the next operation.
    in.next_raw_value();
    return Flow::proceed;
}

// An address of -1 leaves the counter behind the operand, so the script goes on with the next
// operation.
Flow jump(GameLib& app, Operands in) {
    const int to = in.next_address();
    if (to != -1) app.scr_idx = to;
    return Flow::proceed;
}

// Reads all three operands even if the comparison fails, so that the counter then stands at the
// next operation. With the code at 100, the operands are at 101, 103 and 105, and the script goes
// on at 107.
template <class Comparison>
Flow jump_if(GameLib& app, Operands in, Comparison holds) {
    const int a = in.next_value(), b = in.next_value(), to = in.next_address();
    if (holds(a, b) && to != -1) app.scr_idx = to;
    return Flow::proceed;
}

/// Returns the position stored at an index of a table of labels, or -1.
int table_entry(const GameLib& app, Operands& in) {
    // Initializers in one declaration run from left to right, so the table is read before the
    // index, as the script stores them.
    const int table = in.next_address(), index = in.next_value();
    // Entries take two bytes each: index 3 of a table at 200 is read at 206.
    return table == -1 ? -1 : get_scr_code(app, table + 2 * index, Operand::address);
}
Flow jump_by_table(GameLib& app, Operands in) {
    const int to = table_entry(app, in);
    if (to != -1) app.scr_idx = to;
    return Flow::proceed;
}

// The callers read their operands before this runs, so `scr_idx` already points behind the call
// and can be stored as the return position. If the target is -1 or the stack is full, the script
// goes on as if there were no call.
Flow call(GameLib& app, int to) {
    if (to == -1 || app.ret_cnt >= kMaxCallDepth) return Flow::proceed;
    app.ret_idx[app.ret_cnt++] = app.scr_idx;
    app.scr_idx = to;
    return Flow::proceed;
}
Flow call_label(GameLib& app, Operands in) { return call(app, in.next_address()); }
// Takes a number instead of a label, so it can call a position that `store_position` has put into
// a variable.
Flow call_position(GameLib& app, Operands in) { return call(app, in.next_value()); }
Flow call_by_table(GameLib& app, Operands in) { return call(app, table_entry(app, in)); }
// Without a stored position this does nothing, and the script goes on with the next operation.
Flow return_to_caller(GameLib& app, Operands) {
    if (app.ret_cnt > 0) app.scr_idx = app.ret_idx[--app.ret_cnt];
    return Flow::proceed;
}

Flow jump_if_flag(GameLib& app, Operands in) {
    const int flag = in.next_value(), number = in.next_value(), to = in.next_address();
    if (get(app, saved::save_byte(flag)) == number && to != -1) app.scr_idx = to;
    return Flow::proceed;
}
Flow jump_if_variable(GameLib& app, Operands in) {
    // The variable's number is read raw, so that it isn't replaced by the content of a label that
    // it happens to look like.
    const int mode = in.next_value(), variable = in.next_raw_value(), number = in.next_value(),
              to = in.next_address();
    if (chk_hensu(app, variable, number, mode) && to != -1) app.scr_idx = to;
    return Flow::proceed;
}

// Operations on the script's own variables.

Flow store_value_or_one(GameLib&, Operands in) {
    // Here the number comes before the variable, the other way round than in `calculate`.
    const int number = in.next_value();
    in.next_variable().store(number == 0 ? 1 : number);
    return Flow::proceed;
}

// Reads the variable first, then the second number, and writes the result back to the same
// variable. With 7 in the variable and an operand of 2, code 16 stores 5, code 18 stores 3 and
// code 19 stores 1. For a divisor of 0, codes 18 and 19 store 0.
template <class Calculation>
Flow calculate(Operands in, Calculation compute) {
    const auto variable = in.next_variable();
    variable.store(compute(variable.value, in.next_value()));
    return Flow::proceed;
}

Flow read_flag(GameLib& app, Operands in) {
    const auto variable = in.next_variable();
    variable.store(get(app, saved::save_byte(in.next_value())));
    return Flow::proceed;
}
Flow read_variable(GameLib& app, Operands in) {
    const auto variable = in.next_variable();
    variable.store(get(app, saved::save16(in.next_raw_value())));
    return Flow::proceed;
}
// Stores where the label is, not what is there. The result can later be used by operations that
// take a position, such as `call_position`.
Flow store_position(GameLib&, Operands in) {
    const auto variable = in.next_variable();
    variable.store(in.next_address());
    return Flow::proceed;
}
Flow store_table_entry(GameLib& app, Operands in) {
    const auto variable = in.next_variable();
    variable.store(table_entry(app, in));
    return Flow::proceed;
}
Flow read_parameter(GameLib& app, Operands in) {
    // Both operands are read before the number is checked. If there is no such parameter, the
    // variable keeps its value.
    const int number = in.next_value();
    const auto variable = in.next_variable();
    if (number < app.makParCnt) variable.store(app.makParDat[number]);
    return Flow::proceed;
}

// Operations that start messages.

Flow begin_message(GameLib& app, Operands in) {
    app.joy_wait = kKeyDelayFrames;
    app.scr_msg_idx = in.next_address();
    scr_msg_clr(app);
    return Flow::proceed;
}

/// Starts a message at a section. If `scr_work32` isn't 0, it is used instead of `section`, because
/// it can hold numbers that are too large for an operand.
Flow begin_section(GameLib& app, int block, int section) {
    app.joy_wait = kKeyDelayFrames;
    // The exchange also resets `scr_work32`, so a long number counts for one start only, even if
    // no section is found and `scr_msg_clr` isn't called.
    if (const int long_section = std::exchange(app.scr_work32, 0)) section = long_section;
    app.scr_msg_idx = chk_scr_msg(app, block, section);
    // If the index is -1, the current page is kept.
    if (app.scr_msg_idx != -1) scr_msg_clr(app);
    return Flow::proceed;
}
Flow begin_section_at_label(GameLib& app, Operands in) {
    // Read in its own statement, because C++ doesn't fix the order in which arguments of a call
    // are evaluated. Both reads move the counter, so the block must come first.
    const int block = in.next_address();
    return begin_section(app, block, in.next_value());
}
Flow begin_section_at_position(GameLib& app, Operands in) {
    const int block = in.next_value();
    return begin_section(app, block, in.next_value());
}

// Operations on event tables and moves.

Flow refresh_map_characters(GameLib& app, Operands in) {
    if (scr_action_chk_sub(app, in.next_address(), EventTable::characters) >= 0)
        char_make_ctrl(app);
    return Flow::proceed;
}
/// Stores the kind of the next event. Before a conversation or a scene, also creates the map's
/// characters again, unless the leader is doing something.
Flow store_event_kind(GameLib& app, Operands in) {
    // The result is a position in the script. The kind is the byte that follows it.
    const int found = scr_action_chk_sub(app, in.next_address(), EventTable::kinds);
    if (found < 0) return Flow::proceed;
    const int kind = get_byte_code(app, found + 1);
    set(app, saved::event_kind, kind);
    // A negative index becomes a huge number here, so the size check below rejects it and the
    // leader doesn't count as idle.
    const auto leader = static_cast<std::size_t>(app.plyIdx);
    const bool is_idle = leader < app.gchr_flg.size() && app.gchr_flg[leader] == 0;
    const bool is_scene = kind == event_kind::map_entry || kind == event_kind::talk;
    if (!is_idle || !is_scene) return Flow::proceed;
    // Only this path ends the frame; the others let the script go on at once.
    char_make_ctrl(app);
    return Flow::pause;
}
Flow find_message(GameLib& app, Operands in) {
    const int found = scr_action_chk_sub(app, in.next_address(), EventTable::messages);
    if (found < 0) return Flow::proceed;
    // Entries of this table hold a two-byte address after the position found, where
    // `store_event_kind` reads a single byte.
    app.scr_msg_idx = get_scr_code(app, found + 1, Operand::address);
    scr_msg_clr(app);
    return Flow::proceed;
}

/// Moves characters along their paths. The operation is repeated in each frame until all have
/// arrived.
Flow move_characters(GameLib& app, Operands in) {
    // Must be taken before the operand is read. With the code at 100, `scr_idx` is 101 on entry
    // and 103 after the operand; setting it back to 100 makes the next frame read the same code
    // again.
    const int operation_start = app.scr_idx - 1;
    if (chr_mov_ctrl(app, in.next_address())) return Flow::proceed;
    app.scr_idx = operation_start;
    return Flow::pause;
}

// Codes must be unique, since the search stops at the first match. The order of the rows doesn't
// matter, and gaps such as 5 and 20 fall back to `kNoOperation`.
constexpr Operation kOperations[] = {
    {0, pause},
    {1, jump},
    {2, begin_message},
    {3, store_value_or_one},
    {4, jump_by_table},
    {6, refresh_map_characters},
    {7, store_event_kind},
    {8, find_message},
    {9, [](GameLib& app, Operands in) { return jump_if(app, in, std::equal_to{}); }},
    {10, [](GameLib& app, Operands in) { return jump_if(app, in, std::not_equal_to{}); }},
    {11, [](GameLib& app, Operands in) { return jump_if(app, in, std::less{}); }},
    {12, [](GameLib& app, Operands in) { return jump_if(app, in, std::greater{}); }},
    {13, [](GameLib& app, Operands in) { return jump_if(app, in, std::less_equal{}); }},
    {14, [](GameLib& app, Operands in) { return jump_if(app, in, std::greater_equal{}); }},
    {15, [](GameLib&, Operands in) { return calculate(in, std::plus{}); }},
    {16, [](GameLib&, Operands in) { return calculate(in, std::minus{}); }},
    {17,
     [](GameLib&, Operands in) {
         // Multiplying in 64 bits avoids signed overflow, which is undefined. The cast keeps the
         // low 32 bits: 100000 * 100000 gives 1410065408.
         return calculate(in, [](int a, int b) { return static_cast<int>(std::int64_t{a} * b); });
     }},
    {18, [](GameLib&,
            Operands in) { return calculate(in, [](int a, int b) { return b ? a / b : 0; }); }},
    {19, [](GameLib&,
            Operands in) { return calculate(in, [](int a, int b) { return b ? a % b : 0; }); }},
    {21, [](GameLib&, Operands in) { return calculate(in, [](int, int b) { return b; }); }},
    {22, begin_section_at_label},
    {23, write_flag},
    {24, write_variable},
    {25, jump_if_flag},
    {26, jump_if_variable},
    {27, read_flag},
    {28, read_variable},
    {29, call_label},
    {30, call_position},
    {31, return_to_caller},
    {32, store_position},
    {33, leave_map},
    {34, move_characters},
    {35, call_by_table},
    {36, check_item},
    {37, begin_section_at_position},
    {38, compute_event_number},
    {39, open_box},
    {40, store_table_entry},
    {41, read_parameter},
    {42, run_transition},
    {43, play_music},
    {44, skip_operand},
    {45, play_sound},
    {46, build_table},
    {255, skip_operand},  // a label, which the program skips
};
// Stands in for each code that isn't in the table, so its own `code` needn't equal the one
// searched for. It reads no operands.
constexpr Operation kNoOperation{5, no_operation};

}  // namespace

int Operands::next_value() {
    // The counter moves first, so the operand is read two bytes behind it: from 101 it goes to
    // 103, and the number at 101 is returned.
    app.scr_idx += 2;
    return get_scr_code(app, app.scr_idx - 2, Operand::value);
}
int Operands::next_address() {
    app.scr_idx += 2;
    return get_scr_code(app, app.scr_idx - 2, Operand::address);
}
int Operands::next_raw_value() {
    app.scr_idx += 2;
    return get_scr_code(app, app.scr_idx - 2, Operand::raw);
}
// The operand is the variable's address. `value` is a copy made now; a later `store` changes the
// script but not this copy.
Operands::Variable Operands::next_variable() {
    const int at = next_address();
    return {app, at, getScrShortData(app, at)};
}
void Operands::Variable::store(int number) const { set_scr_work(app, at, number); }

// The reference stays valid, because both the table and `kNoOperation` exist for the whole run of
// the program.
const Operation& find_operation(int code) {
    const auto* found = std::ranges::find(kOperations, code, &Operation::code);
    return found == std::end(kOperations) ? kNoOperation : *found;
}

}  // namespace seirinki

#include "script/sections.h"

#include <algorithm>
#include <cctype>
#include <initializer_list>
#include <string>
#include <utility>

#include "common/travel.h"
#include "field/actors/warps.h"
#include "script/message.h"
#include "script/portraits.h"
#include "script/script_image.h"
#include "script/text_arguments.h"
#include "script/triggers.h"
#include "script/variables.h"
#include "state/cell_size.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the position of the next `mark` in the block, or -1. Skips the second bytes of two-byte
/// characters, which may have the same value as the mark.
int find_mark(const GameLib& app, int idx, char mark) {
    while (idx >= 0 && idx < app.all_scr_size && !isScrLabelData(app, idx)) {
        const int byte = get_byte_code(app, idx);
        if (byte == mark) return idx;
        idx += is_lead_byte(byte) ? 2 : 1;
    }
    return -1;
}

/// Returns the line that begins at `idx`, up to its end mark.
std::string line_at(const GameLib& app, int idx) {
    std::string line;
    for (; idx < app.all_scr_size && get_byte_code(app, idx) != 0; ++idx) {
        if (isScrLabelData(app, idx)) break;
        line += static_cast<char>(get_byte_code(app, idx));
    }
    return line;
}

/// Whether a text is a number that `std::stoi` can convert.
bool is_number(const std::string& text) {
    constexpr std::size_t kMaxDigits = 9;
    return !text.empty() && text.size() <= kMaxDigits &&
           std::ranges::all_of(text, [](unsigned char c) { return std::isdigit(c); });
}

/// Searches several parts of the block for a section, which is given by its number or its name.
/// Returns the position of the section's text, or -1.
template <class Section>
int find_section(const GameLib& app, std::initializer_list<int> starts, const Section& section) {
    for (const int start : starts) {
        const int found = chk_scr_msg(app, start, section);
        if (found != -1) return found;
    }
    return -1;
}

void reset_choice(GameLib& app) { app.uin_cnt = app.uin_cnt_max = app.uin_sindo = app.sel_idx = 0; }

/// Requests the jump that the conditions of the page have chosen.
void apply_condition_jump(GameLib& app) {
    if (app.msg_if_jyoken == -1) return;
    if (app.msg_if_jmp_cnt > 0 && app.msg_if_jmp_lavel > 0) {
        app.msg_jmp_flg = app.msg_if_jmp_lavel_adr ? kToPosition : kToSection;
        app.msg_jmp_lavel = app.msg_if_jmp_lavel;
        app.msg_jmp_map = app.msg_if_jmp_map;
        app.msg_jmp_x = app.msg_if_jmp_x;
        app.msg_jmp_y = app.msg_if_jmp_y;
        app.msg_jmp_muki = app.msg_if_jmp_muki;
    }
    reset_choice(app);
    app.msg_if_jyoken = -1;
}

/// Returns the position at which the shopkeeper's question begins in the message, or -1 if there is
/// none.
int shop_question_position(const GameLib& app) {
    constexpr std::string_view kShopQuestion = "%c(SH_MSG=";
    const auto length = static_cast<int>(kShopQuestion.size());
    for (int at = app.scr_msg_idx; at >= 0 && !isScrLabelData(app, at); --at)
        if (get_byte_code(app, at) == '%' && script_text(app, at, length) == kShopQuestion)
            return at;
    return -1;
}

void push_call(GameLib& app) {
    const auto next = static_cast<std::size_t>(app.wk_scr_gosub_cnt + 1);
    if (next >= app.wk_scr_gosub.size()) return;
    app.wk_scr_gosub[next] = app.scr_msg_idx + 1;
    app.wk_scr_gosub_cnt = static_cast<int>(next);
}

void return_from_call(GameLib& app) {
    if (app.wk_scr_gosub_cnt < 0) return;
    app.scr_msg_idx = app.wk_scr_gosub[app.wk_scr_gosub_cnt--];
}

void begin_event(GameLib& app, int target) {
    if (target >= kFirstEventSection) {
        flg_eve_sys_set(app, get(app, saved::automatic_event));
        app.map_msg_eve = target - kFirstEventSection;
        set(app, saved::automatic_event, app.map_msg_eve);
    }
    set(app, saved::next_section, target);
}

/// Returns the position at which the message continues after a jump, or -1 if there is no such
/// section. Sections are searched for from the position `current` on, then in the event's messages,
/// then in the common ones.
int find_jump_position(const GameLib& app, Jump kind, int current) {
    const int event = get(app, saved::event_messages_offset),
              common = get(app, saved::shared_messages_offset);
    const int target = app.msg_jmp_lavel;
    if (kind == kToPosition) return target;
    if (kind == kToEventSection) return find_section(app, {event, common}, target);
    if (target != kSectionByName) return find_section(app, {current, event, common}, target);
    const std::string& name = app.msg_jmp_lavel_str;
    const int found = find_section(app, {current, event, common}, name + app.msg_jmp_lavel_num);
    // There may be no section of its own for the value that was appended to the name.
    return found != -1 ? found : find_section(app, {current, event, common}, name);
}

void continue_at_target(GameLib& app, Jump kind) {
    const int current = app.scr_msg_idx != -1 ? app.scr_msg_idx : app.scr_msg_idx_mem;
    app.scr_msg_idx = find_jump_position(app, kind, current);
    set(app, saved::next_section, kAnySection);
}

void jump_within_map(GameLib& app, Jump kind) {
    continue_at_target(app, kind);
    if (app.msg_jmp_x < 0) return;
    chara_worp(app, app.msg_jmp_x * kCellSize, app.msg_jmp_y * kCellSize, app.msg_jmp_muki);
    app.msg_jmp_x = -1;
}

/// Stores the parameters of a feature. They are written as "(G=kind,P=group,F=background)".
void store_feature_parameters(GameLib& app, std::string_view list) {
    for (const Argument& entry : Arguments(list)) {
        const auto [name, value] = entry.key_value();
        if (name == "G") {
            app.scr_btl_field = -1;
            set(app, saved::requested_feature, value.number());
        }
        if (name == "P") set(app, saved::monster_group, value.number());
        if (name == "F") app.scr_btl_field = static_cast<std::int16_t>(value.number());
    }
}

/// Reads the letter that follows a feature: E ends the message, and K continues it.
void read_feature_end(GameLib& app) {
    if (get_byte_code(app, app.scr_msg_idx) != 'E') {
        ++app.scr_msg_idx;
        return;
    }
    app.scr_msg_idx_mem = app.scr_msg_idx;
    app.scr_msg_idx = -1;
    if (get(app, saved::is_skipping_text)) suppress_rendering(app, 3);
}

void jump_to_map(GameLib& app) {
    travel_to(app, app.msg_jmp_map, {app.msg_jmp_x, app.msg_jmp_y}, app.msg_jmp_muki);
    app.mes_worp_flg = 1;
}

}  // namespace

int chk_scr_msg(const GameLib& app, int start, int number) {
    for (int at = find_mark(app, start, '\\'); at != -1; at = find_mark(app, at + 1, '\\')) {
        const std::string label = line_at(app, at + 1);
        if (!is_number(label)) continue;
        const int found = std::stoi(label);
        if (found != number && found != kAnySection) continue;
        return at + 2 +
               static_cast<int>(label.size());  // skips the backslash, the number and its end mark
    }
    return -1;
}

int chk_scr_msg(const GameLib& app, int start, std::string_view name) {
    for (int at = find_mark(app, start, '$'); at != -1; at = find_mark(app, at + 1, '$')) {
        if (line_at(app, at + 1) != name) continue;
        return at + 2 + static_cast<int>(name.size());  // skips "$", the name and its end mark
    }
    return -1;
}

int next_command_search(const GameLib& app, int idx, char command, int area) {
    const int end = std::min(idx + area, app.all_scr_size - 1);
    bool begins_command = true;  // every other "%" is the end of a command
    while (idx < end) {
        if (get_byte_code(app, idx) != '%') {
            ++idx;
            continue;
        }
        if (begins_command && get_byte_code(app, idx + 1) == command) return idx;
        begins_command = !begins_command;
        idx += 2;  // the byte after a "%" isn't checked
    }
    return -1;
}

void msg_jmp_chk(GameLib& app) {
    apply_condition_jump(app);
    const auto kind = static_cast<Jump>(std::exchange(app.msg_jmp_flg, kNoJump));
    if (kind == kNoJump) return;
    if (kind == kReturn) return return_from_call(app);
    if (kind == kCall) {
        push_call(app);
        continue_at_target(app, kToSection);
        return reset_choice(app);
    }
    if (kind != kToPosition) begin_event(app, app.msg_jmp_lavel);
    const bool is_on_this_map = app.msg_jmp_map == get(app, saved::map);
    is_on_this_map ? jump_within_map(app, kind) : jump_to_map(app);
    reset_choice(app);
}

void msg_game_set(GameLib& app) {
    set(app, saved::feature_request_state, feature_state::requested);
    const std::string line = line_at(app, app.scr_msg_idx);
    const std::size_t end = std::min(line.find('\\'), line.size());
    store_feature_parameters(app, std::string_view(line).substr(0, end));
    // After the player has looked at the goods, the shopkeeper asks the question again.
    const int question =
        get(app, saved::requested_feature) == feature::shop ? shop_question_position(app) : -1;
    app.scr_msg_idx += static_cast<int>(end) + 1;  // past the parameters and the backslash
    read_feature_end(app);
    if (question >= 0) app.scr_msg_idx = question;
    if (get(app, saved::requested_feature) != feature::arena) close_name_window(app);
    bup_set(app, kNoPortrait, kAllPositions);
    app.sftKeyChg = app.sftKeyChg2 = 0;
}

}  // namespace seirinki

#include "script/text_commands.h"

#include <algorithm>
#include <array>

#include "activities/arena.h"
#include "common/name_slots.h"
#include "common/text.h"
#include "data/tables/items.h"
#include "field/actors/motions.h"
#include "field/actors/script_interface.h"
#include "field/map/views.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/sound.h"
#include "render/patterns.h"
#include "render/text.h"
#include "script/banners.h"
#include "script/choices.h"
#include "script/sounds.h"
#include "script/text_pass.h"
#include "script/transitions.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// The passes over a text (see `PassMode` in text_pass.h) in which a command takes effect. Commands
/// that change the game only take effect when the commands of a page run, which happens once.
enum class CommandPass { any, drawing, running };

// Flags and variables.

void change_flag(TextPass& pass, int flag, int value) {
    scr_flg_set(pass.app, flag, value);
    MapChrUpdateChkFlgON(pass.app);
}
void clear_flag(TextPass& pass, const CommandParameters& p) {
    change_flag(pass, p.arguments()[0].number(), 0);
}
void enable_flag(TextPass& pass, const CommandParameters& p) {
    change_flag(pass, p.arguments()[0].number(), 1);
}
void set_flag(TextPass& pass, const CommandParameters& p) {
    change_flag(pass, p.arguments()[0].number(), p.arguments()[1].number());
}
/// A flag is a byte, so it can hold other values than 0 and 1.
void add_to_flag(TextPass& pass, const CommandParameters& p) {
    const int flag = p.arguments()[0].number();
    const int sum = get(pass.app, saved::save_byte(flag)) + p.arguments()[1].number();
    change_flag(pass, flag, sum);
}

void change_variable(TextPass& pass, int variable, int value) {
    scr_hensu_set(pass.app, variable, value);
    MapChrUpdateChkFlgON(pass.app);
}
void increase_variable(TextPass& pass, int variable, int by) {
    const int sum = get(pass.app, saved::save16(variable)) + by;
    change_variable(pass, variable, hensu_min_max_chk(variable, sum));
}
void set_variable(TextPass& pass, const CommandParameters& p) {
    change_variable(pass, p.arguments()[0].number(), p.arguments()[1].number());
}
void add_to_variable(TextPass& pass, const CommandParameters& p) {
    increase_variable(pass, p.arguments()[0].number(), p.arguments()[1].number());
}
int source_value(const TextPass& pass, const CommandParameters& p) {
    return get(pass.app, saved::save16(p.arguments()[1].number()));
}
void copy_variable(TextPass& pass, const CommandParameters& p) {
    change_variable(pass, p.arguments()[0].number(), source_value(pass, p));
}
void add_other_variable(TextPass& pass, const CommandParameters& p) {
    increase_variable(pass, p.arguments()[0].number(), source_value(pass, p));
}
void set_switch(TextPass& pass, const CommandParameters& p) {
    set(pass.app, saved::story_flags[p.arguments()[0].number()], 1);
    MapChrUpdateChkFlgON(pass.app);
}
void clear_switch(TextPass& pass, const CommandParameters& p) {
    set(pass.app, saved::story_flags[p.arguments()[0].number()], 0);
    MapChrUpdateChkFlgON(pass.app);
}

// Items and money.

/// Sets the level of a weapon or armour that is the prize of an arena.
void set_prize_level(GameLib& app, int item) {
    const int level = GetArenaBuguSetLv(item);
    if (level == 0) return;
    auto& parameters = IsWeapon(item) ? app.tbox_wep_param : app.tbox_amr_param;
    constexpr int kIsRequested = 0, kLevel = 1;  // columns
    parameters.fill(0);
    parameters[kIsRequested] = 1;
    parameters[kLevel] = static_cast<std::int16_t>(level);
}

/// Gives or takes an item. Parameters: "(group, number in the group, amount)", or two digits. The
/// next `%C7` shows the icon of the item.
void change_item(TextPass& pass, const CommandParameters& p, ItemAction action) {
    GameLib& app = pass.app;
    int item = p.digit(0, 2);
    if (p.has_arguments) {
        const Arguments arguments = p.arguments();
        item = GDAT::item_base_tbl[arguments[0].number()] + arguments[1].number();
        app.item_col_idx2 = get_item_icon(item);
        app.item_chk_cnt = arguments[2].number(1);
        if (action == ItemAction::add_unique) set_prize_level(app, item);
    }
    set(app, saved::item_check_result, item_chk(app, item, action));
}
void take_item(TextPass& pass, const CommandParameters& p) {
    change_item(pass, p, ItemAction::remove);
}
void give_item(TextPass& pass, const CommandParameters& p) {
    change_item(pass, p, ItemAction::add_unique);
}

void give_gold(TextPass& pass, const CommandParameters& p) {
    hen_gold_add(pass.app, p.arguments()[0].number());
}

void change_elements(TextPass& pass, const CommandParameters& p) {
    constexpr int kMaxSpent = 99'999'999;
    GameLib& app = pass.app;
    const int amount = p.arguments()[0].number();
    add_energy_elements(app, amount);
    if (amount < 0) {
        set(app, saved::energy_elements_spent,
            std::min(get(app, saved::energy_elements_spent) - amount, kMaxSpent));
    }
    app.item_col_idx2 = get_item_icon(item_id::energy_element);
}

// Sound, light and the view.

/// Plays a sound. Parameters: a digit for the channel, then a two-digit number.
void play_sound(TextPass& pass, const CommandParameters& p) {
    scr_snd_req(pass.app, p.digit(), p.digit(1, 2));
}

void vibrate(TextPass& pass, const CommandParameters& p) { vib_time_set(pass.app, p.digit(0, 2)); }

void start_transition(TextPass& pass, const CommandParameters& p) {
    GameLib& app = pass.app;
    if (app.efe_draw_flg && app.efe_fade_draw_flg) return;
    const Arguments a = p.arguments();
    // Either a list, or one digit for the kind and two digits for each of the others.
    const int kind = p.has_arguments ? a[0].number() : p.digit(0),
              time = p.has_arguments ? a[1].number() : p.digit(1, 2),
              speed = p.has_arguments ? a[2].number() : p.digit(3, 2),
              colour = p.has_arguments ? a[3].number() : p.digit(5, 2),
              key_wait = p.has_arguments ? a[4].number() : p.digit(7, 2);
    efe_set(app, kind, time, speed, colour, key_wait);
}

/// Starts an effect on the map, at a cell or beside a character. Parameters: (effect, x, y, slot,
/// character). Effect 9999 ends the effect that is stored in the slot.
void run_map_effect(TextPass& pass, const CommandParameters& p) {
    constexpr int kEnd = 9999;
    GameLib& app = pass.app;
    const Arguments a = p.arguments();
    const int effect = a[0].number(), slot = a[3].number() - 1;
    if (effect == kEnd) return end_scene_effect(app, slot);
    const int character = gchr_idx_chg(app, a[4].number(-1));
    // Beside a character, the position is given in pixels, otherwise in cells. -1 = as stored.
    const auto coordinate = [&](const Argument& argument, SavedValue stored) {
        if (argument.number() == -1) return get(app, stored);
        return character >= 0 ? argument.number() : argument.pixels();
    };
    const int x = coordinate(a[1], saved::stored_x), y = coordinate(a[2], saved::stored_y);
    begin_scene_effect(app, effect, x, y, slot, character);
}

/// Makes the view follow a character. With the digit 0 there are two characters, and each gets half
/// of the screen.
void set_view_target(TextPass& pass, const CommandParameters& p) {
    const Arguments a = p.arguments();
    const bool split = p.digit() == 0;
    show_views(pass.app, a[0].number(), split ? a[1].number(1) : -1);
}

/// Draws a character higher or lower for some frames.
void set_draw_offset(GameLib& app, int character, int pixels, int frames) {
    const auto c = static_cast<std::size_t>(character);
    if (c >= app.gchr_ofy.size()) return;
    app.gchr_ofy[c] = static_cast<std::int16_t>(pixels);
    app.gchr_ofy_tim[c] = static_cast<std::int16_t>(frames);
}

/// Runs "(5,-12,30)", which draws character 5 higher by 12 pixels for 30 frames, or "(tm5)", which
/// lets it hop on the spot. The letter after "t" has no meaning.
void raise_or_hop(TextPass& pass, const CommandParameters& p) {
    const Arguments a = p.arguments();
    std::string_view first = a[0].text;
    if (!first.starts_with('t'))
        return set_draw_offset(pass.app, a[0].number(-1), a[1].number(), a[2].number());
    first.remove_prefix(std::min<std::size_t>(2, first.size()));
    start_hops(pass.app, Argument{first}.number(-1));
}

// The look of the text.

void change_style(TextPass& pass, const CommandParameters& p) {
    pass.flush();
    pass.format.style = p.digit();
}

/// Draws the icon of an item and moves the pen past it.
void draw_item_icon(TextPass& pass, int icon) {
    GameLib& app = pass.app;
    const int height = get_ptn_height(app, icon);
    if (height > 0 && pass.line.draw) {
        const float zoom =
            100.f * static_cast<float>(getItemIconSize()) / static_cast<float>(height);
        const float y = static_cast<float>(app.sys->font_size - getItemIconSize()) / 2;
        draw_ptn_sub2(app, icon, pass.pen.x + static_cast<float>(app.cur_ofs_x), pass.pen.y + y,
                      {.zoom = Vec2(zoom)});
    }
    pass.pen.x += static_cast<float>(getItemIconSize());
}

/// Changes the colour of the text. Two colours show an icon instead: that of the last item that the
/// party has received or lost, or that of an energy element. The text after an icon is white.
/// Before the first item, neither icon is shown.
void change_colour(TextPass& pass, const CommandParameters& p) {
    constexpr int kEnergyElement = 4, kLastItem = 7, kWhite = 10, kNoItemYet = -1;
    GameLib& app = pass.app;
    const int colour = p.digit(), last_item_icon = app.item_col_idx2;
    const bool is_icon = colour == kLastItem || colour == kEnergyElement;
    const bool has_icon = is_icon && last_item_icon != kNoItemYet;
    // The width of a centred line includes the icon, so subtract it if there is none.
    if (colour == kLastItem && !has_icon && pass.format.align != Align::left)
        app.cur_msg_len = static_cast<std::int16_t>(app.cur_msg_len - getItemIconSize());
    pass.centre_pen();
    pass.format.colour = has_icon ? kWhite : colour;
    if (!has_icon || app.scr_tbox_msg_flg || !pass.is_drawing()) return;
    draw_item_icon(pass,
                   colour == kLastItem ? last_item_icon : get_item_icon(item_id::energy_element));
}

void draw_button_icon(TextPass& pass, const CommandParameters& p) {
    constexpr int kFirstIconPattern = 250;
    pass.centre_pen();
    if (p.digit() > 1 || !pass.is_drawing()) return;
    if (pass.line.draw) draw_ptn(pass.app, kFirstIconPattern + p.digit(), pass.pen.x, pass.pen.y);
    pass.pen.x += static_cast<float>(getItemIconSize());
}

void centre_text(TextPass& pass, const CommandParameters&) {
    pass.flush();
    pass.format.align = Align::screen;
    pass.centres_next_letter = true;
}

void set_font_size(TextPass& pass, const CommandParameters& p) {
    pass.flush();
    if (p.has_arguments) setFont(pass.app, p.arguments()[0].number());
}
void set_text_offset(TextPass& pass, const CommandParameters& p) {
    if (p.has_arguments) pass.app.cur_ofs_x = static_cast<std::int16_t>(-p.arguments()[0].number());
}

void set_text_position(TextPass& pass, const CommandParameters& p) {
    if (!p.has_arguments) return;
    pass.app.scr_msg_user_x = p.arguments()[0].number();
    pass.app.scr_msg_user_y = p.arguments()[1].number();
}

/// Handles a mark that begins or ends an answer. The answer under the cursor is highlighted.
void handle_answer_mark(TextPass& pass, const CommandParameters&) {
    constexpr int kHighlight = 2, kAnswerOffsetY = 2;
    GameLib& app = pass.app;
    const auto answer = static_cast<std::size_t>(app.uin_cnt / kMarksPerAnswer);
    const bool begins = app.uin_cnt % kMarksPerAnswer == 0;
    if (answer >= app.uin_posi.size()) return;
    const int width = str_getWidth(app, pass.segment);
    // Each row contains x and y of the answer's beginning, then x and y of its end.
    auto& row = app.uin_posi[answer];
    const std::size_t x_column = begins ? 0 : 2;
    row[x_column] = static_cast<std::int16_t>(pass.pen.x + static_cast<float>(width));
    row[x_column + 1] = static_cast<std::int16_t>(pass.pen.y);
    pass.flush();
    if (begins && app.sel_idx == static_cast<int>(answer)) pass.format.style = kHighlight;
    ++app.uin_cnt;
    pass.y_offset = kAnswerOffsetY;
}

// Words that the game inserts.

void insert_name(TextPass& pass, const CommandParameters& p) {
    pass.add_text(SMINC_GetName(pass.app, p.digit()));
}
void insert_text_parameter(TextPass& pass, const CommandParameters& p) {
    const TextParameter parameter = text_parameter(pass.app, p.digit());
    pass.add_text(parameter.text);
    if (parameter.is_centred)
        pass.pen.x -= static_cast<float>(str_getWidth(pass.app, pass.segment)) / 2;
}
void insert_number(TextPass& pass, const CommandParameters& p) {
    const auto& numbers = pass.app.code_put_work;
    const auto slot = static_cast<std::size_t>(p.digit());
    if (slot < numbers.size()) pass.add_text(NumKeta(numbers[slot], 0));
}

void show_banner(TextPass& pass, const CommandParameters& p) {
    const Arguments a = p.arguments();
    if (!p.has_arguments) return;
    // The third number has no effect.
    reserve_banner(pass.app, {.x = a[0].number(),
                              .y = a[1].number(),
                              .colour = a[3].number(),
                              .style = a[4].number(),
                              .delay_frames = a[5].number(),
                              .frames = a[6].number(),
                              .font = a[7].number()});
}

/// Gathers the followers around the leader, or makes them disappear.
void update_followers(TextPass& pass, const CommandParameters& p) {
    constexpr int kGather = 0, kGather2 = 2;
    GameLib& app = pass.app;
    if (!p.has_arguments) return;
    const int action = p.arguments()[0].number();
    if (action == kGather || action == kGather2)
        for (const auto callback : app.sys->after_leader_change) callback(app);
    else if (get(app, saved::followers_visible))
        app.fairy_end_flg = 1;
}

void return_to_title(TextPass& pass, const CommandParameters&) {
    pass.app.gamPha = kPhaseTitleSetUp;
}

/// What follows the letter of a command. A list is in parentheses.
enum class Format { digits, digits_or_list, optional_digit, digit_and_optional_list };

struct TextCommand {
    char letter;
    int digits;  ///< number of digits, unless there is only a list
    Format format;
    CommandPass pass;
    void (*run)(TextPass& pass, const CommandParameters& parameters);
};

constexpr TextCommand kCommands[] = {
    {'@', 0, Format::digits, CommandPass::drawing, handle_answer_mark},
    {'A', 1, Format::digits_or_list, CommandPass::running, add_to_variable},
    {'B', 1, Format::digits, CommandPass::any, change_style},
    {'C', 1, Format::digits, CommandPass::any, change_colour},
    {'D', 1, Format::digits_or_list, CommandPass::running, clear_flag},
    {'E', 9, Format::digits_or_list, CommandPass::running, start_transition},
    {'F', 1, Format::digits_or_list, CommandPass::running, set_flag},
    {'G', 1, Format::optional_digit, CommandPass::any, centre_text},
    {'H', 1, Format::digits_or_list, CommandPass::running, set_variable},
    {'I', 2, Format::digits_or_list, CommandPass::running, take_item},
    {'J', 1, Format::digits_or_list, CommandPass::running, jump_to_section},
    {'K', 1, Format::digits_or_list, CommandPass::running, change_elements},
    {'L', 1, Format::digits_or_list, CommandPass::drawing, set_text_offset},
    {'M', 3, Format::digits, CommandPass::running, play_sound},
    {'N', 3, Format::digits, CommandPass::running, set_speaker},
    {'O', 1, Format::digits_or_list, CommandPass::drawing, set_font_size},
    {'P', 1, Format::digits_or_list, CommandPass::running, set_switch},
    {'R', 1, Format::digits_or_list, CommandPass::running, jump_in_event},
    {'S', 1, Format::digits_or_list, CommandPass::running, clear_switch},
    {'T', 1, Format::digits_or_list, CommandPass::running, show_banner},
    {'U', 1, Format::digits_or_list, CommandPass::running, enable_flag},
    {'V', 2, Format::digits, CommandPass::running, vibrate},
    {'W', 1, Format::digits, CommandPass::any, insert_number},
    {'X', 1, Format::digit_and_optional_list, CommandPass::running, set_view_target},
    {'Y', 1, Format::digits, CommandPass::any, draw_button_icon},
    {'Z', 1, Format::digits_or_list, CommandPass::running, call_section},
    {'a', 1, Format::digits_or_list, CommandPass::running, raise_or_hop},
    {'b', 1, Format::digits, CommandPass::any, insert_name},
    {'c', 1, Format::digits_or_list, CommandPass::running, run_keywords},
    {'d', 0, Format::digits, CommandPass::running, return_to_title},
    {'e', 1, Format::digits_or_list, CommandPass::running, run_map_effect},
    {'f', 1, Format::digits_or_list, CommandPass::running, add_to_flag},
    {'h', 3, Format::digits, CommandPass::running, change_portrait},
    {'i', 2, Format::digits_or_list, CommandPass::running, give_item},
    {'j', 1, Format::digits_or_list, CommandPass::running, jump_by_condition},
    {'l', 7, Format::digits, CommandPass::running, place_portrait},
    {'p', 1, Format::digits_or_list, CommandPass::running, set_text_position},
    {'t', 1, Format::digits_or_list, CommandPass::running, warp_party},
    {'u', 1, Format::digits_or_list, CommandPass::running, copy_variable},
    {'v', 0, Format::digits, CommandPass::running, defer_portraits},
    {'w', 1, Format::digits, CommandPass::any, insert_text_parameter},
    {'x', 1, Format::digits_or_list, CommandPass::running, add_other_variable},
    {'y', 1, Format::digits_or_list, CommandPass::running, give_gold},
    {'z', 1, Format::digits_or_list, CommandPass::running, update_followers},
    {'~', 3, Format::digits, CommandPass::any, nullptr},
};
/// Unknown letters do nothing, but a digit or a list after them is skipped.
constexpr TextCommand kUnknown{' ', 1, Format::digits_or_list, CommandPass::any, nullptr};

const TextCommand& find_command(char letter) {
    const auto* found = std::ranges::find(kCommands, letter, &TextCommand::letter);
    return found == std::end(kCommands) ? kUnknown : *found;
}

bool runs_in_pass(const TextCommand& command, const TextPass& pass) {
    switch (command.pass) {
        case CommandPass::drawing:
            return pass.is_drawing();
        case CommandPass::running:
            return !pass.is_drawing();
        default:
            return true;
    }
}

/// Removes the command's digits or its list from the text and returns them.
CommandParameters take_parameters(std::string_view& rest, const TextCommand& command) {
    const auto take = [&](std::size_t length) {
        const std::string_view taken = rest.substr(0, length);
        rest.remove_prefix(taken.size());
        return taken;
    };
    const auto take_list = [&] {
        const std::string_view list = take(rest.find(')')).substr(1);
        take(1);
        return list;
    };
    const auto digits = static_cast<std::size_t>(command.digits);
    switch (command.format) {
        case Format::digits_or_list:
            if (rest.starts_with('(')) return {.list = take_list(), .has_arguments = true};
            break;
        case Format::digit_and_optional_list: {
            const std::string_view digit = take(digits);
            if (!rest.starts_with('(')) return {.digits = digit};
            return {.digits = digit, .list = take_list(), .has_arguments = true};
        }
        case Format::optional_digit:
            if (rest.empty() || rest.front() < '0' || rest.front() > '9') return {};
            break;
        case Format::digits:
            break;
    }
    return {.digits = take(digits)};
}

}  // namespace

void run_text_command(TextPass& pass) {
    pass.remaining.remove_prefix(1);
    if (pass.remaining.empty()) return;
    const char letter = pass.remaining.front();
    pass.remaining.remove_prefix(1);
    if (letter == 'm') return move_characters(pass);
    const TextCommand& command = find_command(letter);
    const CommandParameters parameters = take_parameters(pass.remaining, command);
    if (!command.run || !runs_in_pass(command, pass)) return;
    command.run(pass, parameters);
}

}  // namespace seirinki

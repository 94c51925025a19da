#include "script/text_commands.h"

#include <algorithm>
#include <array>

#include "common/name_slots.h"
#include "common/text.h"
#include "data/tables/items.h"
#include "features/arena.h"
#include "field/actors/motions.h"
#include "field/actors/script_links.h"
#include "field/map/views.h"
#include "party/counters.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/sound.h"
#include "render/patterns.h"
#include "render/text.h"
#include "script/banners.h"
#include "script/sounds.h"
#include "script/text_walk.h"
#include "script/transitions.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The passes over a text (see `Walk` in text_walk.h) in which a command takes effect. Commands
/// that change the game only take effect when the commands of a page run, which happens once.
enum class In { every, drawing, running };

// Flags and variables.

void change_flag(TextWalk& walk, int flag, int value) {
    scr_flg_set(walk.app, flag, value);
    MapChrUpdateChkFlgON(walk.app);
}
void clear_flag(TextWalk& walk, const Written& w) {
    change_flag(walk, w.arguments()[0].number(), 0);
}
void raise_flag(TextWalk& walk, const Written& w) {
    change_flag(walk, w.arguments()[0].number(), 1);
}
void set_flag(TextWalk& walk, const Written& w) {
    change_flag(walk, w.arguments()[0].number(), w.arguments()[1].number());
}
void add_flag(TextWalk& walk, const Written& w) {
    const int flag = w.arguments()[0].number();
    const int sum = get(walk.app, place::save_byte(flag)) + w.arguments()[1].number();
    change_flag(walk, flag, sum);
}

void change_variable(TextWalk& walk, int variable, int value) {
    scr_hensu_set(walk.app, variable, value);
    MapChrUpdateChkFlgON(walk.app);
}
void raise_variable(TextWalk& walk, int variable, int by) {
    const int sum = get(walk.app, place::save16(variable)) + by;
    change_variable(walk, variable, hensu_min_max_chk(variable, sum));
}
void set_variable(TextWalk& walk, const Written& w) {
    change_variable(walk, w.arguments()[0].number(), w.arguments()[1].number());
}
void add_variable(TextWalk& walk, const Written& w) {
    raise_variable(walk, w.arguments()[0].number(), w.arguments()[1].number());
}
int other_variable(const TextWalk& walk, const Written& w) {
    return get(walk.app, place::save16(w.arguments()[1].number()));
}
void copy_variable(TextWalk& walk, const Written& w) {
    change_variable(walk, w.arguments()[0].number(), other_variable(walk, w));
}
void add_other_variable(TextWalk& walk, const Written& w) {
    raise_variable(walk, w.arguments()[0].number(), other_variable(walk, w));
}
void set_switch(TextWalk& walk, const Written& w) {
    set(walk.app, place::story_bits[w.arguments()[0].number()], 1);
    MapChrUpdateChkFlgON(walk.app);
}
void clear_switch(TextWalk& walk, const Written& w) {
    set(walk.app, place::story_bits[w.arguments()[0].number()], 0);
    MapChrUpdateChkFlgON(walk.app);
}

// Items and money.

/// Sets the level of a weapon or armour that is the prize of an arena.
void forge_prize(GameLib& app, int item) {
    const int level = GetArenaBuguSetLv(item);
    if (level == 0) return;
    auto& asked = IsWeapon(item) ? app.tbox_wep_param : app.tbox_amr_param;
    asked.fill(0);
    asked[0] = 1;
    asked[1] = static_cast<std::int16_t>(level);
}

/// Gives or takes an item. Parameters: "(group, number in the group, amount)", or two digits. The
/// next `%C7` shows the icon of the item.
void change_item(TextWalk& walk, const Written& w, ItemDeed deed) {
    GameLib& app = walk.app;
    int item = w.digit(0, 2);
    if (w.has_list) {
        const Arguments arguments = w.arguments();
        item = GDAT::item_base_tbl[arguments[0].number()] + arguments[1].number();
        app.item_col_idx2 = get_item_icon(item);
        app.item_chk_cnt = arguments[2].number(1);
        if (deed == ItemDeed::give) forge_prize(app, item);
    }
    set(app, place::item_check_result, item_chk(app, item, deed));
}
void take_item(TextWalk& walk, const Written& w) { change_item(walk, w, ItemDeed::remove); }
void give_item(TextWalk& walk, const Written& w) { change_item(walk, w, ItemDeed::give); }

void give_gold(TextWalk& walk, const Written& w) {
    hen_gold_add(walk.app, w.arguments()[0].number());
}

void give_medals(TextWalk& walk, const Written& w) {
    constexpr int kMostSpent = 99'999'999;
    GameLib& app = walk.app;
    const int amount = w.arguments()[0].number();
    add_elements(app, amount);
    if (amount < 0) {
        set(app, place::guild_points_spent,
            std::min(get(app, place::guild_points_spent) - amount, kMostSpent));
    }
    app.item_col_idx2 = get_item_icon(thing::energy_element);
}

// Sound, light and the view.

/// Plays a sound. Parameters: a digit for the channel, then a two-digit number.
void play_sound(TextWalk& walk, const Written& w) {
    scr_snd_req(walk.app, w.digit(), w.digit(1, 2));
}

void vibrate(TextWalk& walk, const Written& w) { vib_time_set(walk.app, w.digit(0, 2)); }

void screen_transition(TextWalk& walk, const Written& w) {
    GameLib& app = walk.app;
    if (app.efe_draw_flg && app.efe_fade_draw_flg) return;
    const Arguments a = w.arguments();
    if (w.has_list)
        efe_set(app, a[0].number(), a[1].number(), a[2].number(), a[3].number(), a[4].number());
    else
        efe_set(app, w.digit(0), w.digit(1, 2), w.digit(3, 2), w.digit(5, 2), w.digit(7, 2));
}

/// Starts an effect on the map, at a cell or beside a character. Parameters: (effect, x, y, slot,
/// character). Effect 9999 ends the effect that is stored in the slot.
void map_effect(TextWalk& walk, const Written& w) {
    constexpr int kEnd = 9999;
    GameLib& app = walk.app;
    const Arguments a = w.arguments();
    const int slot = a[3].number() - 1;
    if (a[0].number() == kEnd) return end_map_effect(app, slot);
    const int character = gchr_idx_chg(app, a[4].number(-1));
    int x = character >= 0 ? a[1].number() : a[1].dots();
    int y = character >= 0 ? a[2].number() : a[2].dots();
    if (a[1].number() == -1) x = get(app, place::stored_x);
    if (a[2].number() == -1) y = get(app, place::stored_y);
    begin_map_effect(app, a[0].number(), x, y, slot, character);
}

/// Makes the view follow a character. With the digit 0 there are two characters, and each gets half
/// of the screen.
void follow_view(TextWalk& walk, const Written& w) {
    const Arguments a = w.arguments();
    const bool split = w.digit() == 0;
    show_views(walk.app, a[0].number(), split ? a[1].number(1) : -1);
}

/// Draws a character higher or lower for some frames. Parameters: (character, pixels, frames). If
/// "t" and another letter precede the character's number, the character hops on the spot instead.
void draw_offset(TextWalk& walk, const Written& w) {
    GameLib& app = walk.app;
    const Arguments a = w.arguments();
    if (a[0].text.starts_with('t')) {
        const Argument who{a[0].text.substr(std::min<std::size_t>(2, a[0].text.size()))};
        return hop_on_the_spot(app, who.number(-1));
    }
    const auto c = static_cast<std::size_t>(a[0].number(-1));
    if (c >= app.gchr_ofy.size()) return;
    app.gchr_ofy[c] = static_cast<std::int16_t>(a[1].number());
    app.gchr_ofy_tim[c] = static_cast<std::int16_t>(a[2].number());
}

// The look of the text.

void change_style(TextWalk& walk, const Written& w) {
    walk.flush();
    walk.look.style = w.digit();
}

/// Changes the colour of the text. Colour 7 also shows the icon of the last item, and colour 4 that
/// of an energy element. The text after an icon is white.
void change_colour(TextWalk& walk, const Written& w) {
    constexpr int kWhite = 10;
    GameLib& app = walk.app;
    const int colour = w.digit(),
              icon = colour == 7 ? app.item_col_idx2 : get_item_icon(thing::energy_element);
    const bool with_icon = (colour == 7 || colour == 4) && app.item_col_idx2 != -1;
    if (colour == 7 && !with_icon && walk.look.align != Align::left)
        app.cur_msg_len = static_cast<std::int16_t>(app.cur_msg_len - getItemIconSize());
    walk.place_centred();
    walk.look.colour = with_icon ? kWhite : colour;
    if (!with_icon || app.scr_tbox_msg_flg || !walk.draws()) return;
    const int height = get_ptn_height(app, icon);
    if (height > 0 && walk.line.draw) {
        const float zoom =
            100.f * static_cast<float>(getItemIconSize()) / static_cast<float>(height);
        const float y = static_cast<float>(app.sys->font_size - getItemIconSize()) / 2;
        draw_ptn_sub2(app, icon, walk.pen.x + static_cast<float>(app.cur_ofs_x), walk.pen.y + y,
                      {.zoom = Vec2(zoom)});
    }
    walk.pen.x += static_cast<float>(getItemIconSize());
}

void button_mark(TextWalk& walk, const Written& w) {
    constexpr int kFirstMark = 250;
    walk.place_centred();
    if (w.digit() > 1 || !walk.draws()) return;
    if (walk.line.draw) draw_ptn(walk.app, kFirstMark + w.digit(), walk.pen.x, walk.pen.y);
    walk.pen.x += static_cast<float>(getItemIconSize());
}

void centre(TextWalk& walk, const Written&) {
    walk.flush();
    walk.look.align = Align::screen;
    walk.centre_next = true;
}

void font_size(TextWalk& walk, const Written& w) {
    walk.flush();
    if (w.has_list) setFont(walk.app, w.arguments()[0].number());
}
void icon_offset(TextWalk& walk, const Written& w) {
    if (w.has_list) walk.app.cur_ofs_x = static_cast<std::int16_t>(-w.arguments()[0].number());
}

void text_position(TextWalk& walk, const Written& w) {
    if (!w.has_list) return;
    walk.app.scr_msg_user_x = w.arguments()[0].number();
    walk.app.scr_msg_user_y = w.arguments()[1].number();
}

/// Handles a mark that begins or ends an answer. The answer under the cursor is highlighted.
void choice_mark(TextWalk& walk, const Written&) {
    constexpr int kHighlight = 2;
    GameLib& app = walk.app;
    const auto answer = static_cast<std::size_t>(app.uin_cnt / 2);
    const bool begins = app.uin_cnt % 2 == 0;
    if (answer >= app.uin_posi.size()) return;
    const int width = str_getWidth(app, walk.segment);
    auto& row = app.uin_posi[answer];
    row[begins ? 0 : 2] = static_cast<std::int16_t>(walk.pen.x + static_cast<float>(width));
    row[begins ? 1 : 3] = static_cast<std::int16_t>(walk.pen.y);
    walk.flush();
    if (begins && app.sel_idx == static_cast<int>(answer)) walk.look.style = kHighlight;
    ++app.uin_cnt;
    walk.lowered = 2;
}

// Words that the game inserts.

void insert_name(TextWalk& walk, const Written& w) {
    walk.insert(SMINC_GetName(walk.app, w.digit()));
}
void insert_words(TextWalk& walk, const Written& w) {
    walk.insert(work_words(walk.app, w.digit()));
    if (w.digit() >= 2) return;
    // Slots 0 and 1 are centred on the pen.
    walk.pen.x -= static_cast<float>(str_getWidth(walk.app, walk.segment)) / 2;
}
void insert_number(TextWalk& walk, const Written& w) {
    const auto& numbers = walk.app.code_put_work;
    const auto slot = static_cast<std::size_t>(w.digit());
    if (slot < numbers.size()) walk.insert(NumKeta(numbers[slot], 0));
}

void banner(TextWalk& walk, const Written& w) {
    const Arguments a = w.arguments();
    if (!w.has_list) return;
    reserve_banner(walk.app, {.x = a[0].number(),
                              .y = a[1].number(),
                              .colour = a[3].number(),
                              .style = a[4].number(),
                              .delay = a[5].number(),
                              .time = a[6].number(),
                              .font = a[7].number()});
}

void followers(TextWalk& walk, const Written& w) {
    GameLib& app = walk.app;
    if (!w.has_list) return;
    const int kind = w.arguments()[0].number();
    if (kind == 0 || kind == 2)
        for (const auto step : app.sys->leader_changed) step(app);
    else if (get(app, place::followers_shown))
        app.fairy_end_flg = 1;
}

void back_to_title(TextWalk& walk, const Written&) { walk.app.gamPha = kPhaseTitleSetUp; }

constexpr int kDigitOrNone = -1, kDigitAndList = -2;

struct TextCommand {
    char letter;
    int digits;  ///< number of characters after the letter, unless there is a list
    bool list;   ///< may have a list in parentheses
    In in;
    void (*run)(TextWalk& walk, const Written& written);
};

constexpr TextCommand kCommands[] = {
    {'@', 0, false, In::drawing, choice_mark},
    {'A', 1, true, In::running, add_variable},
    {'B', 1, false, In::every, change_style},
    {'C', 1, false, In::every, change_colour},
    {'D', 1, true, In::running, clear_flag},
    {'E', 9, true, In::running, screen_transition},
    {'F', 1, true, In::running, set_flag},
    {'G', kDigitOrNone, false, In::every, centre},
    {'H', 1, true, In::running, set_variable},
    {'I', 2, true, In::running, take_item},
    {'J', 1, true, In::running, jump_to_section},
    {'K', 1, true, In::running, give_medals},
    {'L', 1, true, In::drawing, icon_offset},
    {'M', 3, false, In::running, play_sound},
    {'N', 3, false, In::running, name_speaker},
    {'O', 1, true, In::drawing, font_size},
    {'P', 1, true, In::running, set_switch},
    {'R', 1, true, In::running, jump_in_event},
    {'S', 1, true, In::running, clear_switch},
    {'T', 1, true, In::running, banner},
    {'U', 1, true, In::running, raise_flag},
    {'V', 2, false, In::running, vibrate},
    {'W', 1, false, In::every, insert_number},
    {'X', kDigitAndList, true, In::running, follow_view},
    {'Y', 1, false, In::every, button_mark},
    {'Z', 1, true, In::running, call_section},
    {'a', 1, true, In::running, draw_offset},
    {'b', 1, false, In::every, insert_name},
    {'c', 1, true, In::running, keyword_list},
    {'d', 0, false, In::running, back_to_title},
    {'e', 1, true, In::running, map_effect},
    {'f', 1, true, In::running, add_flag},
    {'h', 3, false, In::running, change_portrait},
    {'i', 2, true, In::running, give_item},
    {'j', 1, true, In::running, jump_by_condition},
    {'l', 7, false, In::running, place_portrait},
    {'p', 1, true, In::running, text_position},
    {'t', 1, true, In::running, warp_party},
    {'u', 1, true, In::running, copy_variable},
    {'v', 0, false, In::running, portraits_later},
    {'w', 1, false, In::every, insert_words},
    {'x', 1, true, In::running, add_other_variable},
    {'y', 1, true, In::running, give_gold},
    {'z', 1, true, In::running, followers},
    {'~', 3, false, In::every, nullptr},
};
/// Unknown letters do nothing, but a digit or a list after them is skipped.
constexpr TextCommand kUnknown{' ', 1, true, In::every, nullptr};

const TextCommand& command_of(char letter) {
    const auto* found = std::ranges::find(kCommands, letter, &TextCommand::letter);
    return found == std::end(kCommands) ? kUnknown : *found;
}

bool takes_part(const TextCommand& command, const TextWalk& walk) {
    switch (command.in) {
        case In::drawing:
            return walk.draws();
        case In::running:
            return !walk.draws();
        default:
            return true;
    }
}

/// Removes the command's digits or its list from the text and returns them.
Written take_written(std::string_view& rest, const TextCommand& command) {
    const auto take = [&](std::size_t length) {
        const std::string_view taken = rest.substr(0, length);
        rest.remove_prefix(taken.size());
        return taken;
    };
    const bool both = command.digits == kDigitAndList;
    const std::string_view first = both ? take(1) : "";
    if (command.list && rest.starts_with('(')) {
        const std::string_view list = take(rest.find(')')).substr(1);
        take(1);
        return {first, list, true};
    }
    if (both) return {first, {}, false};
    const bool digit_next = !rest.empty() && rest.front() >= '0' && rest.front() <= '9';
    const bool maybe = command.digits == kDigitOrNone;
    return {take(maybe ? digit_next : static_cast<std::size_t>(command.digits)), {}, false};
}

}  // namespace

void run_text_command(TextWalk& walk) {
    walk.rest.remove_prefix(1);
    if (walk.rest.empty()) return;
    const char letter = walk.rest.front();
    walk.rest.remove_prefix(1);
    if (letter == 'm') return move_characters(walk);
    const TextCommand& command = command_of(letter);
    const Written written = take_written(walk.rest, command);
    if (!command.run || !takes_part(command, walk)) return;
    command.run(walk, written);
}

}  // namespace seirinki

#include "script/message_feed.h"

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "common/name_slots.h"
#include "common/text.h"
#include "runtime/text/utf8.h"
#include "script/banners.h"
#include "script/choices.h"
#include "script/image.h"
#include "script/message.h"
#include "script/message_pages.h"
#include "script/portraits.h"
#include "script/sections.h"
#include "script/text_arguments.h"
#include "script/text_walk.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kPageLines = 10, kPerLetter = 20;
constexpr std::string_view kUnreadable = "##エラー##";

enum BannerFeed { kNoBanner, kBannerBegins, kBannerTaken };

/// What was read from the message in this frame.
struct Fed {
    bool anything = false;
    bool commands = false;    ///< the message contained commands
    bool jump_last = false;   ///< the last command was a jump
    bool label_line = false;  ///< the line is the name of a section and isn't shown
};

/// Reads the message piece by piece, and adds it to the page.
struct Feeder {
    GameLib& app;
    Fed notes{};
    bool line_begins = true;

    int byte(int ahead = 0) const { return get_byte_code(app, app.scr_msg_idx + ahead); }
    std::size_t line() const { return static_cast<std::size_t>(app.scr_msg_line); }
    bool page_full() const { return app.scr_msg_line >= kPageLines; }
    /// Returns the number in the `count` digits after the letter of an escape sequence, or -1.
    int digits(int count) const {
        const std::string text = script_text(app, app.scr_msg_idx + 2, count);
        return Argument{text}.number(-1);
    }

    void show(std::string_view words);  ///< adds to the text that can be read
    void keep(std::string_view code);   ///< adds to the text that is drawn, which includes commands
    void command(std::string_view written);  ///< adds to the commands that the page will run
};

void Feeder::show(std::string_view words) {
    if (page_full() || words.empty()) return;
    const int letters = length_of(words);
    app.a_msg[line()] += words;
    app.scr_msg_cnt[line()] += letters;
    app.scr_msg_cnt_max += letters * kPerLetter;
    app.msg_null_flg = app.old_scr_msg_wait = 0;
}

void Feeder::keep(std::string_view code) {
    if (!page_full()) app.scr_msg[line()] += code;
}

void Feeder::command(std::string_view written) {
    if (std::exchange(line_begins, false)) app.page_commands.emplace_back();
    (app.page_commands.back() += '%') += written;
}

void feed_letter(Feeder& feed) {
    const int length = begins_pair(feed.byte()) ? 2 : 1;
    const std::string letter = script_text(feed.app, feed.app.scr_msg_idx, length);
    feed.show(letter);
    feed.keep(letter);
    feed.app.scr_msg_idx += length;
}

/// Ends a line. Lines without visible text take up no space on the page.
void end_line(Feeder& feed) {
    GameLib& app = feed.app;
    ++app.scr_msg_idx;
    feed.line_begins = true;
    if (app.old_scr_msg_wait) {
        app.old_scr_msg_wait = 0;
        return;
    }
    if (feed.page_full()) {
        app.scr_msg_wait = kForKey;
        return;
    }
    const auto line = feed.line();
    const bool is_answer = app.scr_msg[line].find("%@") != std::string::npos;
    const bool visible = is_answer || !app.a_msg[line].empty();
    if (visible && !feed.notes.label_line) {
        ++app.scr_msg_line;
        return;
    }
    app.scr_msg_cnt_max -= app.scr_msg_cnt[line] * kPerLetter;
    app.scr_msg_cnt[line] = 0;
    app.scr_msg[line].clear();
    app.a_msg[line].clear();
    feed.notes.label_line = false;
    if (app.scr_msg_cnt_max == 0 && line == 0) app.msg_null_flg = 1;
}

// Commands that are replaced by words. The words are inserted here, so that the width of the page
// is known.

std::string party_name(const GameLib& app, std::string_view written) {
    const int slot = Argument{written.substr(0, 1)}.number(-1);
    const auto longest = static_cast<std::size_t>(Argument{written.substr(1)}.number(99));
    if (slot == 8) {
        if (get(app, place::number_is_record))
            return std::to_string(get(app, place::message_number));
        if (get(app, place::number_is_training)) return std::to_string(app.btl_total_dam_kakasi);
        return {};
    }
    const auto s = static_cast<std::size_t>(slot);
    if (s >= app.ply_name_tbl.size()) return std::string(kUnreadable);
    std::string_view rest = app.ply_name_tbl[s];
    std::string name;
    for (std::size_t i = 0; i < longest && !rest.empty(); ++i) {
        // In a name, "%" and "\" are ordinary characters, but on the page they would begin a
        // command.
        const char32_t letter = rt::next_character(rest);
        append(name, letter == U'%' ? U'％' : letter == U'\\' ? U'＼' : letter);
    }
    return name;
}

/// Reads "(KO,E)", for example "(1-5,300)". K is one digit: 0 for a flag, anything else for a
/// variable. E is the number of the flag or variable. O is an optional number. Returns the value of
/// the flag or variable plus O, or nothing if a number is missing.
std::optional<int> stored_number(const GameLib& app, std::string_view written) {
    const Arguments arguments(written);
    const std::string_view first = arguments[0].text;
    const Argument offset{first.substr(std::min<std::size_t>(1, first.size()))};
    if (!arguments[1].is_number() || (offset.given() && !offset.is_number())) return {};
    const int element = arguments[1].number();
    const Place at = first.starts_with('0') ? place::save_byte(element) : place::save16(element);
    return offset.number() + get(app, at);
}

/// Returns the words that replace a command and stay the same while the page is shown, or an empty
/// string for other commands. They are part of both the readable text and the text that is drawn.
std::string fixed_words(const GameLib& app, std::string_view command) {
    const std::string_view written = command.substr(1);
    switch (command.front()) {
        case 'n':
            return party_name(app, written);
        case 'q':
        case 'Q': {
            const auto number = stored_number(app, written);
            if (!number) return std::string(kUnreadable);
            return command.front() == 'q' ? std::to_string(*number) : full_width(*number);
        }
        case 'w':
        case 'W':
            return Argument{written}.is_number() ? "" : std::string(kUnreadable);
        default:
            return {};
    }
}

/// Returns the words that a command inserts each time its line is drawn.
std::string inserted_words(const GameLib& app, std::string_view command) {
    const int slot = Argument{command.substr(1)}.number();
    switch (command.front()) {
        case 'b':
            return std::string(SMINC_GetName(app, slot));
        case 'w':
            return std::string(work_words(app, slot));
        case 'W': {
            const auto s = static_cast<std::size_t>(slot);
            return s < app.code_put_work.size() ? std::to_string(app.code_put_work[s]) : "";
        }
        default:
            return {};
    }
}

/// Reads a command from the message: from "%" to the next "%", or to the end of its line.
std::string take_command(GameLib& app) {
    const int start = ++app.scr_msg_idx;
    int& at = app.scr_msg_idx;
    while (at < app.all_scr_size && get_byte_code(app, at) != '%' && get_byte_code(app, at) != 0 &&
           !isScrLabelData(app, at)) {
        ++at;
    }
    std::string command = script_text(app, start, at - start);
    if (get_byte_code(app, at) == '%') ++at;
    return command;
}

/// Reads a pause such as "(40)", which means that no new letter appears for 40 frames. A page with
/// a pause at its end turns automatically.
void pause_here(GameLib& app, std::string_view written) {
    const int frames = Arguments(written)[0].number();
    if (!get(app, place::skip_text)) app.page_pauses.push_back({app.scr_msg_cnt_max, frames});
}

void feed_command(Feeder& feed) {
    GameLib& app = feed.app;
    const std::string command = take_command(app);
    if (command.empty()) return;
    constexpr std::string_view kJumps = "jRZ";
    feed.notes.commands = true;
    feed.notes.jump_last = kJumps.find(command.front()) != kJumps.npos;
    if (command.starts_with("T(")) app.top_msg_flg = kBannerBegins;
    if (command.starts_with("o(")) return pause_here(app, command.substr(1));
    if (const std::string words = fixed_words(app, command); !words.empty()) {
        feed.show(words);
        feed.keep(words);
        return;
    }
    feed.show(del_help_com_str(inserted_words(app, command)));
    feed.keep("%" + command);
    feed.command(command);
}

// Escape sequences.

/// Looks ahead for the next speaker, and stores their number in `next_speaker`.
void announce_speaker(GameLib& app) {
    constexpr int kAhead = 100;
    const int at = next_command_search(app, app.scr_msg_idx + 2, 'N', kAhead);
    if (at == -1) return;
    const int speaker = Argument{script_text(app, at + 2, 3)}.number(-1);
    if (speaker != -1) set(app, place::next_speaker, speaker);
}

/// Moves the text of the page to the banner, and empties the page.
void end_banner_page(GameLib& app) {
    std::string line;
    for (const std::string& part : app.scr_msg) line += part;
    set_banner_text(app, line);
    app.scr_msg.fill({});
    app.a_msg.fill({});
    app.scr_msg_cnt.fill(0);
    app.scr_msg_line = app.scr_msg_cnt_max = 0;
    app.msg_null_flg = 1;
    app.top_msg_flg = kNoBanner;
    app.scr_msg_wait = kCommandsOnly;
}

void end_page(Feeder& feed, char letter) {
    GameLib& app = feed.app;
    announce_speaker(app);
    if (letter == 's') {
        hide_passes(app, 8);
        app.next_key_wait_off = true;
    }
    if (letter == 'B') app.bup_not_clr = true;
    if (letter == 'N' && !get(app, place::skip_text)) {
        app.mov_next_chk = true;
        HoseiBupNameEnN(app);
        hide_passes(app, 2);
    }
    app.sys->m_IsBupKeep = false;
    app.scr_msg_idx += 2;
    app.scr_msg_wait_mode = 0;
    if (app.top_msg_flg == kBannerBegins) return end_banner_page(app);
    app.scr_msg_wait = kForKey;
    if (!app.msg_null_flg || !feed.notes.commands) return;
    app.scr_msg_wait = feed.notes.jump_last ? kForJump : kCommandsOnly;
    app.scr_msg_wait_mode = letter == 'k';
}

void end_run(Feeder& feed, char letter) {
    GameLib& app = feed.app;
    if (letter == 'F' || get(app, place::skip_text)) hide_passes(app, 3);
    app.scr_msg_idx_mem = app.scr_msg_idx + 1;
    app.scr_msg_idx = -1;
    app.wk_scr_gosub_cnt = -1;
    app.wk_scr_ofs_x = app.wk_scr_ofs_chr = 0;
    if (app.top_msg_flg == kBannerBegins) return end_banner_page(app);
    app.scr_msg_wait = feed.notes.commands && app.msg_null_flg ? kCommandsOnly : kForKey;
}

void pause_for_key(Feeder& feed, char) {
    feed.app.scr_msg_idx += 2;
    feed.app.scr_msg_wait_mode = 0;
    feed.app.scr_msg_wait_cnt = 30;
    feed.app.scr_msg_wait = kForKey;
}

void begin_feature(Feeder& feed, char) {
    GameLib& app = feed.app;
    app.scr_msg_idx += 2;
    app.scr_msg_wait = kForFeature;
    app.mov_next_chk = app.mov_next_flg = false;
    msg_game_set(app);
}

void answer_mark(Feeder& feed, char) {
    GameLib& app = feed.app;
    feed.keep("%@");
    ++app.sel_cnt;
    app.rnd_line_sta = std::min(app.rnd_line_sta, app.scr_msg_line);
    app.rnd_line_end = std::max(app.rnd_line_end, app.scr_msg_line);
    app.scr_msg_idx += 2;
}

void begin_choice(Feeder& feed, char) {
    GameLib& app = feed.app;
    const int depth = feed.digits(1);
    app.scr_msg_idx += depth < 0 ? 2 : 3;
    app.uin_sindo = static_cast<std::int16_t>(std::max(depth, 0) + 1);
    app.scr_msg_wait = kForChoice;
    app.kaiwa_time = 0;
    app.not_flip_cnt = 1;
    set(app, place::skip_text, 0);
}

void timed_choice(Feeder& feed, char) {
    GameLib& app = feed.app;
    app.kaiwa_sel_flg = 1;
    app.kaiwa_time = 0;
    app.kaiwa_time_add = static_cast<std::int16_t>(static_cast<std::int8_t>(feed.digits(3)) / 10);
    app.scr_msg_idx += 5;
}

void shuffle(Feeder& feed, char) {
    shuffle_answers(feed.app);
    feed.app.scr_msg_idx += 2;
}
void quest_message(Feeder& feed, char) {
    feed.app.mes_quest_data_draw = 1;
    feed.app.scr_msg_idx += 2;
}
void read_cancel_answer(Feeder& feed, char) {
    feed.app.can_idx = feed.digits(1);
    feed.app.scr_msg_idx += 3;
}
void first_answer(Feeder& feed, char) {
    feed.app.sel_idx = static_cast<std::int16_t>(std::max(feed.digits(1), 0));
    feed.app.scr_msg_idx += 3;
}
void answer_layout(Feeder& feed, char) {
    feed.app.uin_cnt_max = static_cast<std::int16_t>(std::max(feed.digits(1), 0));
    feed.app.scr_msg_idx += 3;
}

struct Escape {
    std::string_view letters;
    void (*run)(Feeder& feed, char letter);
};
constexpr Escape kEscapes[] = {
    {"BKNks", end_page},  {"EF", end_run},           {"W", pause_for_key}, {"G", begin_feature},
    {"P", answer_mark},   {"U", begin_choice},       {"T", timed_choice},  {"R", shuffle},
    {"Q", quest_message}, {"C", read_cancel_answer}, {"S", first_answer},  {"M", answer_layout},
};

void feed_escape(Feeder& feed) {
    const char letter = static_cast<char>(feed.byte(1));
    for (const Escape& escape : kEscapes) {
        if (escape.letters.find(letter) != std::string_view::npos) return escape.run(feed, letter);
    }
    feed.notes.label_line = letter >= '0' && letter <= '9';
    ++feed.app.scr_msg_idx;
}

void end_of_block(Feeder& feed) {
    GameLib& app = feed.app;
    app.scr_msg_wait = kForKey;
    app.scr_msg_wait_mode = 0;
    app.scr_msg_idx_mem = app.scr_msg_idx;
    app.scr_msg_idx = -1;
}

void step(Feeder& feed) {
    GameLib& app = feed.app;
    if (app.scr_msg_wait_cnt) --app.scr_msg_wait_cnt;
    feed.notes.anything = true;
    const int byte = feed.byte();
    const bool block_ends = byte == 0xff && feed.byte(1) >= 0xfc;
    const bool names_section =
        byte == '$' && feed.line() < app.a_msg.size() && app.scr_msg[feed.line()].empty();
    if (app.scr_msg_idx >= app.all_scr_size || block_ends) return end_of_block(feed);
    if (byte == 0) return end_line(feed);
    if (byte == '\\') return feed_escape(feed);
    if (byte == '%') return feed_command(feed);
    if (names_section) feed.notes.label_line = true;
    feed_letter(feed);
}

}  // namespace

bool feed_message(GameLib& app) {
    Feeder feed{app};
    do {
        if (app.scr_msg_idx == -1 || app.scr_msg_wait != kFeeding) break;
        step(feed);
    } while (!app.scr_msg_spd && !app.scr_msg_wait_cnt);
    return feed.notes.anything;
}

}  // namespace seirinki

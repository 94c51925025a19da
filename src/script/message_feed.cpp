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
#include "script/message.h"
#include "script/message_pages.h"
#include "script/portraits.h"
#include "script/script_image.h"
#include "script/sections.h"
#include "script/text_arguments.h"
#include "script/text_pass.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kPageLines = 10, kUnitsPerLetter = 20;
constexpr std::string_view kErrorText = "##エラー##";

enum BannerState { kNoBanner, kBannerBegins };

/// What was read from the message in this frame.
struct ReadResult {
    bool has_input = false;
    bool has_commands = false;    ///< the message contained commands
    bool ends_with_jump = false;  ///< the last command was a jump
    bool is_label_line = false;   ///< the line is the name of a section and isn't shown
};

/// Reads the message piece by piece, and adds it to the page.
struct MessageReader {
    GameLib& app;
    ReadResult result{};
    bool at_line_start = true;

    int byte(int ahead = 0) const { return get_byte_code(app, app.scr_msg_idx + ahead); }
    std::size_t line() const { return static_cast<std::size_t>(app.scr_msg_line); }
    bool is_page_full() const { return app.scr_msg_line >= kPageLines; }
    /// Moves past an escape sequence: a backslash, a letter and `digits` digits.
    void skip_escape(int digits = 0) { app.scr_msg_idx += 2 + digits; }
    /// Returns the number in the `count` digits after the letter of an escape sequence, or -1.
    int escape_argument(int count) const {
        const std::string text = script_text(app, app.scr_msg_idx + 2, count);
        return Argument{text}.number(-1);
    }

    void add_readable_text(std::string_view text);  ///< adds to the text that can be read
    void add_drawn_text(
        std::string_view code);  ///< adds to the text that is drawn, which includes commands
    void add_command(std::string_view command);  ///< adds to the commands that the page will run
};

void MessageReader::add_readable_text(std::string_view text) {
    if (is_page_full() || text.empty()) return;
    const int letters = text_length(text);
    app.a_msg[line()] += text;
    app.scr_msg_cnt[line()] += letters;
    app.scr_msg_cnt_max += letters * kUnitsPerLetter;
    app.msg_null_flg = app.old_scr_msg_wait = 0;
}

void MessageReader::add_drawn_text(std::string_view code) {
    if (!is_page_full()) app.scr_msg[line()] += code;
}

void MessageReader::add_command(std::string_view command) {
    if (at_line_start) app.page_commands.emplace_back();  // the commands of a line run together
    at_line_start = false;
    (app.page_commands.back() += '%') += command;
}

void read_text_character(MessageReader& reader) {
    const int length = is_lead_byte(reader.byte()) ? 2 : 1;
    const std::string letter = script_text(reader.app, reader.app.scr_msg_idx, length);
    reader.add_readable_text(letter);
    reader.add_drawn_text(letter);
    reader.app.scr_msg_idx += length;
}

/// Ends a line. Lines without visible text take up no space on the page.
void end_line(MessageReader& reader) {
    GameLib& app = reader.app;
    ++app.scr_msg_idx;
    reader.at_line_start = true;
    if (app.old_scr_msg_wait) {  // this line end belongs to the previous page
        app.old_scr_msg_wait = 0;
        return;
    }
    if (reader.is_page_full()) {
        app.scr_msg_wait = kWaitForKey;
        return;
    }
    const auto line = reader.line();
    const bool is_answer = app.scr_msg[line].find("%@") != std::string::npos;
    const bool visible = is_answer || !app.a_msg[line].empty();
    if (visible && !reader.result.is_label_line) {
        ++app.scr_msg_line;
        return;
    }
    app.scr_msg_cnt_max -= app.scr_msg_cnt[line] * kUnitsPerLetter;
    app.scr_msg_cnt[line] = 0;
    app.scr_msg[line].clear();
    app.a_msg[line].clear();
    reader.result.is_label_line = false;
    if (app.scr_msg_cnt_max == 0 && line == 0) app.msg_null_flg = 1;
}

// Commands that are replaced by words. The words are inserted here, so that the width of the page
// is known.

/// Returns the number that the game has prepared for this message, or an empty string if there is
/// none.
std::string prepared_number(const GameLib& app) {
    if (get(app, saved::message_shows_number))
        return std::to_string(get(app, saved::message_number));
    if (get(app, saved::message_shows_training_damage))
        return std::to_string(app.btl_total_dam_kakasi);
    return {};
}

/// Returns the name in one of the party's slots, shortened to a number of letters.
std::string party_name(const GameLib& app, int slot, std::size_t max_letters) {
    const auto s = static_cast<std::size_t>(slot);
    if (s >= app.ply_name_tbl.size()) return std::string(kErrorText);
    std::string_view rest = app.ply_name_tbl[s];
    std::string name;
    for (std::size_t i = 0; i < max_letters && !rest.empty(); ++i) {
        // In a name, "%" and "\" are ordinary characters, but on the page they would begin a
        // command.
        const char32_t letter = rt::next_character(rest);
        if (letter == U'%')
            append(name, U'％');
        else
            append(name, letter == U'\\' ? U'＼' : letter);
    }
    return name;
}

/// Returns the value of a flag or variable plus an offset, or nothing if a number is missing. For
/// example, "(1-5,300)" is variable 300 minus 5. The first digit is 0 for a flag and anything else
/// for a variable. The offset follows it directly and is optional.
std::optional<int> stored_number(const GameLib& app, std::string_view parameters) {
    const Arguments arguments(parameters);
    const std::string_view kind_and_offset = arguments[0].text;
    const bool is_flag = kind_and_offset.starts_with('0');
    const Argument offset{kind_and_offset.substr(std::min<std::size_t>(1, kind_and_offset.size()))};
    if (!arguments[1].is_number() || (offset.is_given() && !offset.is_number())) return {};
    const int element = arguments[1].number();
    return get(app, is_flag ? saved::save_byte(element) : saved::save16(element)) + offset.number();
}

/// Returns the words that replace a command and stay the same while the page is shown, or an empty
/// string for other commands. They are part of both the readable text and the text that is drawn.
std::string static_replacement(const GameLib& app, std::string_view command) {
    const std::string_view parameters = command.substr(1);
    switch (command.front()) {
        case 'n': {  // a digit for the slot, then the maximum number of letters
            constexpr int kPreparedNumber = 8;
            const int slot = Argument{parameters.substr(0, 1)}.number(-1);
            const int max_letters = Argument{parameters.substr(1)}.number(99);
            return slot == kPreparedNumber
                       ? prepared_number(app)
                       : party_name(app, slot, static_cast<std::size_t>(max_letters));
        }
        case 'q':
        case 'Q': {  // with full-width digits
            const auto number = stored_number(app, parameters);
            if (!number) return std::string(kErrorText);
            return command.front() == 'q' ? std::to_string(*number) : full_width(*number);
        }
        case 'w':
        case 'W':  // `dynamic_replacement` inserts these words, so only check the parameter
            return Argument{parameters}.is_number() ? "" : std::string(kErrorText);
        default:
            return {};
    }
}

/// Returns the words that a command inserts each time its line is drawn.
std::string dynamic_replacement(const GameLib& app, std::string_view command) {
    const int slot = Argument{command.substr(1)}.number();
    switch (command.front()) {
        case 'b':
            return std::string(SMINC_GetName(app, slot));
        case 'w':
            return std::string(text_parameter(app, slot).text);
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
    int& at = app.scr_msg_idx;
    ++at;
    const int start = at;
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
void add_page_pause(GameLib& app, std::string_view parameters) {
    const int frames = Arguments(parameters)[0].number();
    if (!get(app, saved::is_skipping_text))
        app.page_pauses.push_back({app.scr_msg_cnt_max, frames});
}

void process_command(MessageReader& reader) {
    GameLib& app = reader.app;
    const std::string command = take_command(app);
    if (command.empty()) return;
    constexpr std::string_view kImmediateJumps = "jRZ";  // see text_commands.cpp
    reader.result.has_commands = true;
    reader.result.ends_with_jump = kImmediateJumps.find(command.front()) != kImmediateJumps.npos;
    const bool is_banner = command.starts_with("T("), is_pause = command.starts_with("o(");
    if (is_banner) app.top_msg_flg = kBannerBegins;
    if (is_pause) return add_page_pause(app, command.substr(1));
    if (const std::string replacement = static_replacement(app, command); !replacement.empty()) {
        reader.add_readable_text(replacement);
        reader.add_drawn_text(replacement);
        return;
    }
    reader.add_readable_text(del_help_com_str(dynamic_replacement(app, command)));
    reader.add_drawn_text("%" + command);
    reader.add_command(command);
}

// Escape sequences.

/// Looks ahead for the next speaker, and stores their number in `next_speaker`.
void store_next_speaker(GameLib& app) {
    constexpr int kLookAheadBytes = 100;
    const int at = next_command_search(app, app.scr_msg_idx + 2, 'N', kLookAheadBytes);
    if (at == -1) return;
    const int speaker = Argument{script_text(app, at + 2, 3)}.number(-1);  // such as "%N012"
    if (speaker != -1) set(app, saved::next_speaker, speaker);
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

/// Ends a page. The letters mean:
/// - K: an ordinary page
/// - B: the portraits stay visible
/// - N: the next page appears while characters still move
/// - k: a page without text doesn't wait for moves
/// - s: the page turns automatically
void end_page(MessageReader& reader, char letter) {
    GameLib& app = reader.app;
    store_next_speaker(app);
    if (letter == 's') {
        suppress_rendering(app, 8);
        app.next_key_wait_off = true;
    }
    if (letter == 'B') app.bup_not_clr = true;
    if (letter == 'N' && !get(app, saved::is_skipping_text)) {
        app.mov_next_chk = true;
        HoseiBupNameEnN(app);
        suppress_rendering(app, 2);
    }
    app.sys->m_IsBupKeep = false;
    reader.skip_escape();
    app.scr_msg_wait_mode = 0;
    if (app.top_msg_flg == kBannerBegins) return end_banner_page(app);
    app.scr_msg_wait = kWaitForKey;
    if (!app.msg_null_flg || !reader.result.has_commands) return;
    app.scr_msg_wait = reader.result.ends_with_jump ? kWaitForJump : kCommandsOnly;
    app.scr_msg_wait_mode = letter == 'k';
}

void finish_message(MessageReader& reader, char letter) {
    GameLib& app = reader.app;
    if (letter == 'F' || get(app, saved::is_skipping_text)) suppress_rendering(app, 3);
    app.scr_msg_idx_mem = app.scr_msg_idx + 1;
    app.scr_msg_idx = -1;
    app.wk_scr_gosub_cnt = -1;
    app.wk_scr_ofs_x = app.wk_scr_ofs_chr = 0;
    if (app.top_msg_flg == kBannerBegins) return end_banner_page(app);
    app.scr_msg_wait = reader.result.has_commands && app.msg_null_flg ? kCommandsOnly : kWaitForKey;
}

void pause_for_key(MessageReader& reader, char) {
    constexpr int kFrames = 30;
    reader.skip_escape();
    reader.app.scr_msg_wait_mode = 0;
    reader.app.scr_msg_wait_cnt = kFrames;
    reader.app.scr_msg_wait = kWaitForKey;
}

void begin_feature(MessageReader& reader, char) {
    GameLib& app = reader.app;
    reader.skip_escape();
    app.scr_msg_wait = kWaitForFeature;
    app.mov_next_chk = app.mov_next_flg = false;
    msg_game_set(app);
}

void add_answer_mark(MessageReader& reader, char) {
    GameLib& app = reader.app;
    reader.add_drawn_text("%@");
    ++app.sel_cnt;
    app.rnd_line_sta = std::min(app.rnd_line_sta, app.scr_msg_line);
    app.rnd_line_end = std::max(app.rnd_line_end, app.scr_msg_line);
    reader.skip_escape();
}

void begin_choice(MessageReader& reader, char) {
    GameLib& app = reader.app;
    const int depth = reader.escape_argument(1);  // of a choice within another choice; optional
    reader.skip_escape(depth < 0 ? 0 : 1);
    app.uin_sindo = static_cast<std::int16_t>(std::max(depth, 0) + 1);
    app.scr_msg_wait = kWaitForChoice;
    app.kaiwa_time = 0;
    app.not_flip_cnt = 1;
    set(app, saved::is_skipping_text, 0);
}

void set_choice_timer(MessageReader& reader, char) {
    constexpr int kDigits = 3;
    GameLib& app = reader.app;
    app.kaiwa_sel_flg = 1;
    app.kaiwa_time = app.answer_delay_frames = 0;
    // The speed is in tenths of the usual one. It is a signed byte, so 200 means -56.
    const auto speed = static_cast<std::int8_t>(reader.escape_argument(kDigits));
    app.kaiwa_time_add = static_cast<std::int16_t>(speed / 10);
    reader.skip_escape(kDigits);
}

void shuffle_choice(MessageReader& reader, char) {
    shuffle_answers(reader.app);
    reader.skip_escape();
}
void show_quest_notice(MessageReader& reader, char) {
    reader.app.mes_quest_data_draw = 1;
    reader.skip_escape();
}
void read_cancel_answer(MessageReader& reader, char) {
    reader.app.can_idx = reader.escape_argument(1);
    reader.skip_escape(1);
}
void read_initial_answer(MessageReader& reader, char) {
    reader.app.sel_idx = static_cast<std::int16_t>(std::max(reader.escape_argument(1), 0));
    reader.skip_escape(1);
}
void read_answer_layout(MessageReader& reader, char) {
    reader.app.uin_cnt_max = static_cast<std::int16_t>(std::max(reader.escape_argument(1), 0));
    reader.skip_escape(1);
}

struct Escape {
    std::string_view letters;
    void (*run)(MessageReader& reader, char letter);
};
constexpr Escape kEscapes[] = {
    {"BKNks", end_page},       {"EF", finish_message},     {"W", pause_for_key},
    {"G", begin_feature},      {"P", add_answer_mark},     {"U", begin_choice},
    {"T", set_choice_timer},   {"R", shuffle_choice},      {"Q", show_quest_notice},
    {"C", read_cancel_answer}, {"S", read_initial_answer}, {"M", read_answer_layout},
};

void process_escape(MessageReader& reader) {
    const char letter = static_cast<char>(reader.byte(1));
    for (const Escape& escape : kEscapes) {
        if (escape.letters.find(letter) != std::string_view::npos)
            return escape.run(reader, letter);
    }
    // A digit marks the line as the name of a section.
    reader.result.is_label_line = letter >= '0' && letter <= '9';
    ++reader.app.scr_msg_idx;
}

void end_block(MessageReader& reader) {
    GameLib& app = reader.app;
    app.scr_msg_wait = kWaitForKey;
    app.scr_msg_wait_mode = 0;
    app.scr_msg_idx_mem = app.scr_msg_idx;
    app.scr_msg_idx = -1;
}

void read_next_element(MessageReader& reader) {
    GameLib& app = reader.app;
    if (app.scr_msg_wait_cnt) --app.scr_msg_wait_cnt;
    reader.result.has_input = true;
    constexpr int kLabelMark = 0xff, kFirstLabelByte = 0xfc;
    const int byte = reader.byte();
    const bool block_ends = byte == kLabelMark && reader.byte(1) >= kFirstLabelByte;
    const bool is_section_name =
        byte == '$' && reader.line() < app.a_msg.size() && app.scr_msg[reader.line()].empty();
    if (app.scr_msg_idx >= app.all_scr_size || block_ends) return end_block(reader);
    if (byte == 0) return end_line(reader);
    if (byte == '\\') return process_escape(reader);
    if (byte == '%') return process_command(reader);
    if (is_section_name) reader.result.is_label_line = true;
    read_text_character(reader);
}

}  // namespace

bool read_message(GameLib& app) {
    MessageReader reader{app};
    do {
        if (app.scr_msg_idx == -1 || app.scr_msg_wait != kNotWaiting) break;
        read_next_element(reader);
    } while (!app.scr_msg_spd && !app.scr_msg_wait_cnt);
    return reader.result.has_input;
}

}  // namespace seirinki

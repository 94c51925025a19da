/*
 * Goes through one line of text from the front of `remaining`, taking a line break, a command that
 * starts with "%" or a single character at each step. Characters gather in a segment that is drawn
 * with one call, so `break_line` and `centre_pen` flush it before they move the pen. The segment
 * lives in `fStr` of the shared system state, and centring reads the width from `cur_msg_len`,
 * which `_code_drawString2` fills in before its pass starts.
 */
#include "script/text_pass.h"

#include <array>

#include "common/text.h"
#include "data/engine/scripts.h"
#include "data/tables/menus.h"
#include "render/colours.h"
#include "render/text.h"
#include "runtime/text/utf8.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/text_commands.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kYellow = 0xffff00, kWhiteText = 0xffffff;

/// How a text style is drawn.
struct Style {
    TextStyle type;
    bool is_yellow = false;
};
/// In the order of the numbers of `TextFormat::style`.
constexpr std::array kStyles{Style{kPlain},    Style{kBold},     Style{kOutlined, true},
                             Style{kOutlined}, Style{kOutlined}, Style{kOutlined, true},
                             Style{kOutlined}};

Style style_of(const TextFormat& format) {
    const bool has_shadow = format.colour >= 1 && format.colour <= 9;
    // Only the plain style gets a shadow: style 0 with colour 2 is shadowed, with colour 0 or 10
    // it stays plain.
    if (format.style == 0 && has_shadow) return {kShadowed};
    // A negative style becomes a huge index here, so it ends up bold like any number above 6.
    const auto style = static_cast<std::size_t>(format.style);
    return style < kStyles.size() ? kStyles[style] : Style{kBold};
}

void code_string_draw(GameLib& app, std::string_view text, Vec2 at, const TextFormat& format,
                      bool centred) {
    const Style style = style_of(format);
    const bool in_choice = app.scr_msg_wait == kWaitForChoice && format.colour == 0;
    int colour = in_choice ? kWhiteText : SYSDAT::col_tbl[format.colour];
    // Comes last because yellow styles override both the table colour and the white of a choice.
    if (style.is_yellow) colour = kYellow;
    setColor(app, colour);
    if (style.type == kOutlined) app.huti_col = 0;
    drawString_sub(app, text, at.x + static_cast<float>(app.cur_ofs_x), at.y,
                   style.type | (centred ? kCentred : 0));
}

/// Removes a leading line break from the text: the control character, or "\n" written out. Returns
/// whether there was one.
bool take_line_break(std::string_view& rest) {
    for (const std::string_view line_break : {"\n", "\\n"}) {
        if (!rest.starts_with(line_break)) continue;
        rest.remove_prefix(line_break.size());
        return true;
    }
    return false;
}

void read_letter(TextPass& pass) {
    if (pass.centres_next_letter) {
        pass.pen.x = kCentreX - static_cast<float>(pass.app.cur_msg_len) / 2;
        pass.centres_next_letter = false;
        // The pen is now at the left end of the line, so `flush` must not centre the segment
        // around it again.
        pass.format.align = Align::left;
    }
    std::string_view after = pass.remaining;
    rt::next_character(after);
    // The difference in size is the byte length of the character: if 10 bytes shrink to 7, the
    // first 3 are added.
    pass.add_text(pass.remaining.substr(0, pass.remaining.size() - after.size()));
    pass.remaining = after;
}

}  // namespace

void TextPass::flush() {
    if (segment.empty()) return;
    // When only commands run, the segment is dropped and the pen stays where it is.
    if (is_drawing()) {
        const bool centred = format.align != Align::left;
        if (line.draw) code_string_draw(app, segment, pen + Vec2{0, y_offset}, format, centred);
        // Moves even if `line.draw` is false, so that later positions are the same as in a drawn
        // line.
        pen.x += static_cast<float>(str_getWidth(app, segment));
    }
    segment.clear();
}

void TextPass::break_line() {
    flush();
    pen.x = line.x;
    pen.y += static_cast<float>(line.line_height ? line.line_height : app.fontHeight);
}

void TextPass::add_text(std::string_view text) {
    while (!text.empty() && !is_complete()) {
        // Reserves a full font size for the next character: with a wrap width of 300 and size 30,
        // a segment of 270 still takes one, a segment of 271 breaks first.
        if (line.wrap_width > 0 &&
            str_getWidth(app, segment) + app.sys->font_size > line.wrap_width)
            break_line();
        append(segment, rt::next_character(text));
        ++letters;
    }
}

void TextPass::centre_pen() {
    flush();
    if (format.align == Align::left) return;
    const float half = static_cast<float>(app.cur_msg_len) / 2;
    pen.x = format.align == Align::pen ? pen.x - half : kCentreX - half;
    constexpr int kMinAnswers = 2;  // the first row of the table
    const bool is_on_button = !app.scr_msg_disp_up_flg && app.scr_msg_wait == kWaitForChoice &&
                              app.uin_cnt_max >= kMinAnswers;
    if (is_on_button) {
        const ChoiceButtons row = GDAT::sel_btn_pos_tbl[app.uin_cnt_max - kMinAnswers];
        const int answer = app.uin_cnt / kMarksPerAnswer;
        // Middle of the answer's button minus half the text: x 100, step 200, width 160, answer 1
        // and half 50 give 330.
        pen.x = static_cast<float>(row.x + row.step * answer + row.width / 2) - half;
    }
    app.cur_msg_len = 0;
    // Makes further calls in this line only flush, until something sets the alignment again.
    format.align = Align::left;
    centres_next_letter = false;
}

void _code_drawString(GameLib& app, const TextLine& line) {
    // The buffer is shared, so starting a pass inside another would wipe the outer one's waiting
    // letters.
    app.sys->fStr.clear();
    TextPass pass{app, line, line.text, {line.x, line.y}, app.sys->fStr, line.format};
    constexpr int kFullBrightness = 100;
    setColorPer(app, line.brightness);
    while (!pass.remaining.empty() && !pass.is_complete()) {
        if (take_line_break(pass.remaining))
            pass.break_line();
        else if (pass.remaining.starts_with('%'))
            run_text_command(pass);
        else
            read_letter(pass);
    }
    // The last letters have no break or command after them that would draw them.
    pass.flush();
    setColorPer(app, kFullBrightness);
}

int _code_drawString2(GameLib& app, std::string_view text, int x, int y, int colour, bool centred,
                      int style) {
    // Drawing changes both values in the shared state, so they are put back at the end.
    const int outline = app.huti_col, before = app.now_col;
    const std::string words = del_com_str(text);
    const bool has_item_icon = text.find("C7") != text.npos;
    const int icon_width = has_item_icon ? getItemIconSize() : 0;
    const int width = str_getWidth(app, words) + icon_width;
    app.cur_msg_len = static_cast<std::int16_t>(width);
    const Align align = centred ? Align::pen : Align::left;
    _code_drawString(app, {.text = text,
                           .x = static_cast<float>(x),
                           .y = static_cast<float>(y),
                           .format = {colour, style, align}});
    setColor(app, before);
    app.huti_col = outline;
    return width;
}

TextParameter text_parameter(const GameLib& app, int slot) {
    constexpr int kCentredSlots = 2;
    const bool is_centred = slot < kCentredSlots;
    // Slot 3 gives word 1, uncentred. A negative slot wraps to a huge index and yields an empty
    // text.
    const auto word = static_cast<std::size_t>(is_centred ? slot : slot - kCentredSlots);
    const auto& words = app.code_put_work_str;
    return {word < words.size() ? std::string_view(words[word]) : "", is_centred};
}

std::string del_com_str(std::string_view text) {
    std::string words;
    bool inside = false;
    for (const char c : text) {
        if (c == '%')
            inside = !inside;
        else if (!inside)
            words += c;
    }
    return words;
}

std::string del_help_com_str(std::string_view text) {
    std::string words;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%')
            i += 2;  // the letter and the digit
        else
            words += text[i];
    }
    return words;
}

}  // namespace seirinki

#pragma once

#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Texts contain commands: "%C2" colours the text after it, "%F(60,1)" sets a flag. A text pass
// goes through one line of text. It either runs the line's commands or draws its text.

enum class PassMode {
    run_commands,        ///< runs all commands and draws nothing: once, when the page begins
    draw_all,            ///< draws the whole line, and only runs commands that change its look
    draw_first_letters,  ///< like `draw_all`, but only for the first `max_letters` letters
};

enum class Align { left, screen, pen };  ///< `screen` centres on x = 568, `pen` on the pen

/// The look of a piece of text.
struct TextFormat {
    int colour = 0;  ///< index in `col_tbl`
    /// 0 = plain, 1 = bold, 2 and 5 = yellow with an outline, 3, 4 and 6 = in the text's own colour
    /// with an outline
    int style = 0;
    Align align = Align::left;
};

struct TextLine {
    std::string_view text;
    float x = 0, y = 0;
    PassMode mode = PassMode::draw_all;
    int max_letters = 0;
    TextFormat format;
    int brightness = 100;  ///< percent
    int wrap_width = 0;    ///< 0 = lines don't break
    int line_height = 0;   ///< 0 = the font's line height
    bool draw = true;      ///< false = do everything except draw the letters
};
void _code_drawString(GameLib& app, const TextLine& line);

/// Draws a text of a dialog. If `centred` is set, `x` is the middle of the text. Returns the text's
/// width.
int _code_drawString2(GameLib& app, std::string_view text, int x, int y, int colour, bool centred,
                      int style);

/// Returns a text without its commands, each of which goes from a "%" to the next "%".
std::string del_com_str(std::string_view text);
/// Like `del_com_str`, but for texts in which every command is a "%", a letter and a digit.
std::string del_help_com_str(std::string_view text);

/// The words that `%w` inserts.
struct TextParameter {
    std::string_view text;
    bool is_centred;  ///< on the pen
};
/// Returns the words in a slot. Slots 0 and 1 are words 0 and 1, centred. From slot 2 on, slot n is
/// word n − 2, not centred.
TextParameter text_parameter(const GameLib& app, int slot);

/// Height and width of an icon within a line.
constexpr int getItemIconSize() { return 30; }

/// The state of one pass through a text, which the text's commands read and change.
struct TextPass {
    GameLib& app;
    const TextLine& line;
    std::string_view remaining;  ///< text that is still to be read
    Vec2 pen{};
    std::string& segment;  ///< letters that were read but not drawn yet
    TextFormat format;
    int letters = 0;  ///< number of letters drawn or waiting in the segment
    float y_offset = 0;
    bool centres_next_letter = false;  ///< moves the pen to where the centred line begins
    int speaker = -1;                  ///< speaker of this line
    bool has_portrait = false, defers_portraits = false;

    bool is_drawing() const { return line.mode != PassMode::run_commands; }
    bool is_complete() const {
        return line.mode == PassMode::draw_first_letters && letters >= line.max_letters;
    }

    /// Draws the letters in `segment` and moves the pen past them.
    void flush();
    void break_line();
    /// Adds words to `segment`, such as the words that replace a command.
    void add_text(std::string_view text);
    /// In a centred line, moves the pen to the start of the remaining text. Call before the look
    /// changes.
    void centre_pen();
};

}  // namespace seirinki

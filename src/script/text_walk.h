#pragma once

#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Texts carry commands: "%C2" colours what follows, "%F(60,1)" sets a flag. One walk over a line
// either runs its commands or draws what can be read.

enum class Walk {
    run,     ///< runs all commands and draws nothing: once, when the page begins
    whole,   ///< draws everything; only commands for the look count
    letter,  ///< the same for the first `letters`
};

enum class Align { left, screen, pen };  ///< `screen` and `pen` centre: on 568, or on the pen

/// How a piece of text looks. Styles: 0 plain, 1 bold, 2 yellow and 5 yellow with an outline, 3, 4
/// and 6 outlined in their colour.
struct TextLook {
    int colour = 0;  ///< code in `col_tbl`
    int style = 0;
    Align align = Align::left;
};

struct TextLine {
    std::string_view text;
    float x = 0, y = 0;
    Walk walk = Walk::whole;
    int letters = 0;
    TextLook look;
    int brightness = 100;  ///< percent
    int wrap = 0;          ///< width at which lines break, 0 for never
    int line_height = 0;   ///< 0 for that of the font
    bool draw = true;      ///< false: everything but the letters themselves
};
void _code_drawString(GameLib& app, const TextLine& line);

/// A text of a dialog, centred at x when asked; its width.
int _code_drawString2(GameLib& app, std::string_view text, int x, int y, int colour, bool centred,
                      int style);

/// What can be read of a text: "%" to "%" is left out.
std::string del_com_str(std::string_view text);
/// The same where every command is a letter and a digit.
std::string del_help_com_str(std::string_view text);

/// The words of `%w`: 2 and up are the same as 0 and up, without being centred.
std::string_view work_words(const GameLib& app, int slot);

/// Height and width of an icon within a line.
constexpr int getItemIconSize() { return 30; }

/// The walk as its commands see it.
struct TextWalk {
    GameLib& app;
    const TextLine& line;
    std::string_view rest;  ///< what comes next
    Vec2 pen{};
    std::string& segment;  ///< read and not yet drawn
    TextLook look;
    int letters = 0;  ///< drawn or waiting in the segment
    float lowered = 0;
    bool centre_next = false;  ///< the next letter places the pen
    int speaker = -1;          ///< of this line
    bool portrait_given = false, for_later = false;

    bool draws() const { return line.walk != Walk::run; }
    bool all_shown() const { return line.walk == Walk::letter && letters >= line.letters; }

    /// Draws the segment; the pen moves on.
    void flush();
    void break_line();
    /// Adds words that stand for a command.
    void insert(std::string_view words);
    /// Centres the rest of the line before its look changes.
    void place_centred();
};

}  // namespace seirinki

#pragma once

#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Texts contain commands: "%C2" colours what follows, "%F(60,1)" sets a flag. A walk goes through
// one line, and either runs its commands or draws its text.

enum class Walk {
    run,     ///< runs all commands and draws nothing: once, when the page begins
    whole,   ///< draws the whole line; of the commands only those for the look count
    letter,  ///< the same for the first `letters` letters
};

enum class Align { left, screen, pen };  ///< `screen` centres on x = 568, `pen` on the pen

/// How a piece of text looks. Styles: 0 plain, 1 bold, 2 and 5 yellow with an outline, 3, 4 and 6
/// in their own colour with an outline.
struct TextLook {
    int colour = 0;  ///< index in `col_tbl`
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
    bool draw = true;      ///< false: does everything but draw the letters
};
void _code_drawString(GameLib& app, const TextLine& line);

/// Draws a text of a dialog, with `centred` around x. Returns its width.
int _code_drawString2(GameLib& app, std::string_view text, int x, int y, int colour, bool centred,
                      int style);

/// Returns a text without its commands, each of which goes from a "%" to the next "%".
std::string del_com_str(std::string_view text);
/// The same for texts in which every command is a "%", a letter and a digit.
std::string del_help_com_str(std::string_view text);

/// Returns the words that `%w` inserts. Slots from 2 on repeat those from 0 on, but uncentred.
std::string_view work_words(const GameLib& app, int slot);

/// Height and width of an icon within a line.
constexpr int getItemIconSize() { return 30; }

/// The state of a walk, which its commands read and change.
struct TextWalk {
    GameLib& app;
    const TextLine& line;
    std::string_view rest;  ///< what is still to be read
    Vec2 pen{};
    std::string& segment;  ///< letters that were read and not drawn yet
    TextLook look;
    int letters = 0;  ///< number of letters drawn or waiting in the segment
    float lowered = 0;
    bool centre_next = false;  ///< the next letter moves the pen to where the centred line begins
    int speaker = -1;          ///< of this line
    bool portrait_given = false, for_later = false;

    bool draws() const { return line.walk != Walk::run; }
    bool all_shown() const { return line.walk == Walk::letter && letters >= line.letters; }

    /// Draws the segment; the pen moves on.
    void flush();
    void break_line();
    /// Adds words to the segment, such as those that a command stands for.
    void insert(std::string_view words);
    /// In a centred line, moves the pen to where the rest begins. Call it before the look changes.
    void place_centred();
};

}  // namespace seirinki

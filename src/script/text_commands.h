#pragma once

#include <string_view>

#include "script/text_arguments.h"

namespace seirinki {
struct GameLib;
struct TextWalk;

/// The parameters after a command's letter: digits ("%E130500000") or a list ("%E(13,5)").
struct Written {
    std::string_view digits;  ///< empty when there is a list
    std::string_view list;    ///< between the parentheses
    bool has_list = false;

    /// Returns the number in `length` digits, starting at digit `from` (0 is the first).
    int digit(std::size_t from = 0, std::size_t length = 1) const {
        return Argument{digits.substr(std::min(from, digits.size()), length)}.number();
    }
    Arguments arguments() const { return Arguments(list); }
};

/// Runs the command at the beginning of `rest`, or skips the command if it has no effect in this
/// kind of pass through the text (`Walk`).
void run_text_command(TextWalk& walk);

// Commands that are defined in text_keywords.cpp, text_jumps.cpp and text_speakers.cpp.
void keyword_list(TextWalk& walk, const Written& written);

void jump_to_section(TextWalk& walk, const Written& written);
void jump_in_event(TextWalk& walk, const Written& written);
void call_section(TextWalk& walk, const Written& written);
void jump_by_condition(TextWalk& walk, const Written& written);
void warp_party(TextWalk& walk, const Written& written);

void name_speaker(TextWalk& walk, const Written& written);
void change_portrait(TextWalk& walk, const Written& written);
void place_portrait(TextWalk& walk, const Written& written);
void portraits_later(TextWalk& walk, const Written& written);

/// Runs a command such as "%m5(X10,W30)+(Y8)", which moves a character along a path. With "(w30)"
/// instead of the steps, the message waits. Removes the whole command from the text.
void move_characters(TextWalk& walk);  // text_moves.cpp

}  // namespace seirinki

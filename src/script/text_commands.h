#pragma once

#include <string_view>

#include "script/text_arguments.h"

namespace seirinki {
struct GameLib;
struct TextWalk;

/// What stands behind the letter of a command: "%E130500000" or "%E(13,5)".
struct Written {
    std::string_view digits;  ///< empty when there is a list
    std::string_view list;    ///< between the parentheses
    bool has_list = false;

    /// A number of `length` digits from the `from`th on.
    int digit(std::size_t from = 0, std::size_t length = 1) const {
        return Argument{digits.substr(std::min(from, digits.size()), length)}.number();
    }
    Arguments arguments() const { return Arguments(list); }
};

/// Runs the command that `rest` begins with, or passes over it when it has no part in this walk.
void run_text_command(TextWalk& walk);

// Commands with files of their own.
void keyword_list(TextWalk& walk, const Written& written);       // text_keywords.cpp
void jump_to_section(TextWalk& walk, const Written& written);    // text_jumps.cpp
void jump_in_event(TextWalk& walk, const Written& written);      //
void call_section(TextWalk& walk, const Written& written);       //
void jump_by_condition(TextWalk& walk, const Written& written);  //
void warp_party(TextWalk& walk, const Written& written);         //
void name_speaker(TextWalk& walk, const Written& written);       // text_speakers.cpp
void change_portrait(TextWalk& walk, const Written& written);    //
void place_portrait(TextWalk& walk, const Written& written);     //
void portraits_later(TextWalk& walk, const Written& written);    //

/// "%m5(X10,W30)+(Y8)": sends somebody on a way, or with "(w30)" has the message wait. Takes all of
/// it off the text.
void move_characters(TextWalk& walk);  // text_moves.cpp

}  // namespace seirinki

#pragma once

#include <string_view>

#include "script/text_arguments.h"

namespace seirinki {
struct GameLib;
struct TextPass;

/// The parameters after a command's letter: digits ("%E130500000") or a list ("%E(13,5)").
struct CommandParameters {
    std::string_view digits;     ///< empty when there is a list
    std::string_view list;       ///< between the parentheses
    bool has_arguments = false;  ///< there is a list, which may be empty

    /// Returns the number in `length` digits, starting at digit `from` (0 is the first).
    int digit(std::size_t from = 0, std::size_t length = 1) const {
        return Argument{digits.substr(std::min(from, digits.size()), length)}.number();
    }
    Arguments arguments() const { return Arguments(list); }
};

/// Runs the command at the beginning of `pass.remaining`, or skips the command if it has no effect
/// in this kind of pass through the text (`PassMode`).
void run_text_command(TextPass& pass);

// Commands that are defined in text_keywords.cpp, text_jumps.cpp and text_speakers.cpp.
void run_keywords(TextPass& pass, const CommandParameters& parameters);

void jump_to_section(TextPass& pass, const CommandParameters& parameters);
void jump_in_event(TextPass& pass, const CommandParameters& parameters);
void call_section(TextPass& pass, const CommandParameters& parameters);
void jump_by_condition(TextPass& pass, const CommandParameters& parameters);
void warp_party(TextPass& pass, const CommandParameters& parameters);

void set_speaker(TextPass& pass, const CommandParameters& parameters);
void change_portrait(TextPass& pass, const CommandParameters& parameters);
void place_portrait(TextPass& pass, const CommandParameters& parameters);
void defer_portraits(TextPass& pass, const CommandParameters& parameters);

/// Runs a command such as "%m5(X10,W30)+(Y8)", which moves a character along a path. With "(w30)"
/// instead of the steps, the message waits. Removes the whole command from the text.
void move_characters(TextPass& pass);  // text_moves.cpp

}  // namespace seirinki

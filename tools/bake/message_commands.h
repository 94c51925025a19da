#pragma once

#include <sstream>
#include <string>
#include <string_view>

namespace bake {

/// A command in a message of the game, such as "%R(1005)%".
struct MessageCommand {
    std::string_view start;  ///< the text before the parameters

    /// Returns the command with these parameters: `command::jump(1005)` is "%R(1005)%".
    template <class... Parameters>
    std::string operator()(const Parameters&... parameters) const {
        std::ostringstream text;
        std::string_view separator;
        text << start;
        ((text << separator << parameters, separator = ","), ...);
        text << ")%";
        return text.str();
    }
};

/// The commands, named after what they do. The game runs them in script/text_commands.cpp, and
/// those that contain a word, such as "MARK", in script/text_keywords.cpp.
namespace command {

// Sections are the numbered parts of a message.
inline constexpr MessageCommand jump{"%R("};
inline constexpr MessageCommand jump_if{"%j("};
inline constexpr MessageCommand set_next_section{"%c(NEXT="};
inline constexpr MessageCommand warp{"%t("};

inline constexpr MessageCommand add_to_value{"%A("};
inline constexpr MessageCommand start_plant_timer{"%c(GROW="};
// Flags of the current map, see script/scene_flags.h.
inline constexpr MessageCommand set_map_flag{"%c(MARK="};
inline constexpr MessageCommand clear_map_flag{"%c(UNMARK="};
inline constexpr MessageCommand set_map_flag_if_talking_to{"%c(MARK_OF="};

inline constexpr MessageCommand pause_text{"%o("};
inline constexpr MessageCommand keep_question_visible{"%c(SEL_MSG="};
inline constexpr MessageCommand keep_scene_bright{"%c(BRIGHT="};
inline constexpr MessageCommand limit_answer_time{"%c(HURRY="};

inline constexpr MessageCommand show_picture{"%c(PICTURE="};
inline constexpr MessageCommand set_face{"%c(FACE="};
inline constexpr MessageCommand set_portrait_side{"%c(SIDE="};

inline constexpr MessageCommand split_view{"%X0("};
inline constexpr MessageCommand end_split_view{"%X1("};
inline constexpr MessageCommand start_transition{"%E("};
inline constexpr MessageCommand change_tint{"%c(HALF="};

}  // namespace command

/// Returns the command that moves a character or the view along a path, such as "(R2,S6)+(W40)".
/// The codes of a path are described in script/text_moves.cpp.
inline std::string move_command(int character, std::string_view path) {
    return "%m" + std::to_string(character) + std::string(path) + "%";
}

/// Returns the letter of "right", "up", "left" or "down" in commands, or an empty text for other
/// words.
inline std::string facing_letter(std::string_view facing) {
    if (facing == "right") return "R";
    if (facing == "up") return "U";
    if (facing == "left") return "L";
    return facing == "down" ? "D" : "";
}

/// Returns a number with leading zeros.
inline std::string zero_padded(int number, std::size_t digits) {
    const std::string text = std::to_string(number);
    return text.size() < digits ? std::string(digits - text.size(), '0') + text : text;
}

}  // namespace bake

#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// A block of messages has sections: "\12" or "$name" on a line of its own, then the text. Answers
// of a choice, events and jumps are sections.

/// Number of the section that stands for any other.
inline constexpr int kAnySection = 9999;

/// Where the text of a section begins, or -1. A search from anywhere ends with the block.
int chk_scr_msg(const GameLib& app, int start, int number);
int chk_scr_msg(const GameLib& app, int start, std::string_view name);

/// The "%" before `command` within the next `area` bytes, or -1.
int next_command_search(const GameLib& app, int idx, char command, int area);

/// Where a page may ask to go on (`msg_jmp_flg`).
enum Jump { kNoJump, kToSection, kToEventSection, kToPosition, kReturn, kCall };
/// Goes on where the last page asked to: in another section, back to the caller, or on another map.
void msg_jmp_chk(GameLib& app);

/// The message hands over to a feature such as a shop or a battle: reads its list from the message
/// pointer on.
void msg_game_set(GameLib& app);

}  // namespace seirinki

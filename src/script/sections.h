#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// A block of messages consists of sections. Each begins with "\12" or "$name" on a line of its own;
// its text follows. Every answer of a choice, every event and every target of a jump is a section.

/// A section with this number is found whatever number is searched for.
inline constexpr int kAnySection = 9999;

/// Returns where the text of a section begins, or -1 if there is none between `start` and the end
/// of the block.
int chk_scr_msg(const GameLib& app, int start, int number);
int chk_scr_msg(const GameLib& app, int start, std::string_view name);

/// Returns the position of the "%" before `command` within the next `area` bytes, or -1.
int next_command_search(const GameLib& app, int idx, char command, int area);

/// The jumps that a page can request (`msg_jmp_flg`).
enum Jump { kNoJump, kToSection, kToEventSection, kToPosition, kReturn, kCall };
/// Carries out the jump that the last page requested: to another section, back to the caller, or to
/// another map.
void msg_jmp_chk(GameLib& app);

/// Hands over from the message to a feature such as a shop or a battle. The message says at its
/// current position which one, and with which settings.
void msg_game_set(GameLib& app);

}  // namespace seirinki

#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// A block of messages consists of sections. Each begins with "\12" or "$name" on a line of its own;
// its text follows. Every answer of a choice, every event and every target of a jump is a section.

/// A section with this number matches any number that is searched for.
inline constexpr int kAnySection = 9999;
/// The number of a jump's target (`msg_jmp_lavel`) if the section is given by its name.
inline constexpr int kSectionByName = -1;

/// Returns the position of a section's text, or -1 if the section isn't between `start` and the end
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

/// Starts a feature, such as a shop or a battle, from a message. The kind of feature and its
/// settings are read from the current position in the message.
void msg_game_set(GameLib& app);

}  // namespace seirinki

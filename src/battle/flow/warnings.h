#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// The lines that are said in a battle, and how long they stand above the menu: until the player has
// given the next command, or, for a warning, as long as the action that it warns of is still to
// come. No line stands longer than its speaker.
//
// Warnings ("before …" in monsters.txt) are said when the action that they warn of is really next.
// No other line is said until that action has come. What a speaker says holds for the actions that
// were planned then; a line that only describes what is seen ("The wolf crouches.") is shown again
// whenever it is true.

bool is_speech(int event);
/// The speaker of a line from the script of `owner`: the battler whose name the line begins with,
/// else `owner`. -1 for a line without a speaker.
int speaker_of(const GameLib& app, int owner, int line);
/// Whether the speaker of a line is still alive; true for lines without a speaker (-1).
bool can_be_heard(const GameLib& app, int speaker);

bool is_warning(const BehaviourEntry& entry);
/// Whether an enemy is about to do what this line of `owner` warns of, and no earlier warning is
/// still open.
bool has_warning(const GameLib& app, int owner, const BehaviourEntry& entry);
/// Marks the enemies whose next action this line warns of, when it is said.
void begin_warning(GameLib& app, int owner, const BehaviourEntry& entry);
/// The warning that was said and whose action is still to come, or -1.
int standing_warning(const GameLib& app);

/// The line that stands on the screen while the player chooses a command: a warning, or else what
/// was said last; or -1.
int standing_line(const GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// The lines of dialogue in a battle, and how long they are displayed above the menu: until the
// player has given the next command or, for a warning, until the action that it warns of has
// happened. A line disappears when its speaker falls.
//
// Warnings ("before …" in monsters.txt) are shown when the action that they warn of is really next.
// No other line is shown until that action has happened. A warning with a speaker only applies to
// actions that the enemies had already planned when it was shown. A warning without a speaker ("The
// wolf crouches.") describes what can be seen, so it is shown again whenever it is true.

bool is_speech(int event);
// `script_owner` is the enemy whose behaviour script contains a line.

/// Returns the speaker of a line: the battler whose name is at the start of the line, otherwise
/// `script_owner`. Returns -1 for a line without a speaker.
int speaker_of(const GameLib& app, int script_owner, int line);
/// Whether the speaker of a line is still alive. Also true for lines without a speaker (-1).
bool is_speaker_alive(const GameLib& app, int speaker);

bool is_warning(const BehaviourEntry& entry);
/// Whether an enemy is about to do what this line warns of, and no earlier warning is still
/// pending.
bool should_warn(const GameLib& app, int script_owner, const BehaviourEntry& entry);
/// Marks the enemies whose next action this line warns of. Call when the line is shown.
void mark_enemies_warned_of(GameLib& app, int script_owner, const BehaviourEntry& entry);
/// Returns the warning that was shown and whose action hasn't happened yet, or -1.
int active_warning(const GameLib& app);

/// Returns the line that is displayed while the player chooses a command: a warning, or else the
/// last line that was shown, or -1 for none.
int displayed_line(const GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// Lines of a fight, and how long they stand above the menu: until the party has been asked once
// since they were said, or as long as what they warn of is still ahead; and never longer than
// whoever said them.
//
// Warnings ("before …" in monsters.txt) are said when what they tell of is really next. Nothing
// else is said until that has come. What somebody says holds for the actions that were planned
// then; a line that only describes what is seen ("The wolf crouches.") stands again whenever it is
// true.

bool is_speech(int event);
/// Who says a line of the script of `owner`: whose name begins it, else `owner`. -1 for a line that
/// nobody says.
int speaker_of(const GameLib& app, int owner, int line);
/// Whether `speaker` still stands, if there is one.
bool can_be_heard(const GameLib& app, int speaker);

bool is_warning(const BehaviourEntry& entry);
/// Whether somebody is about to do what `owner` would warn of, and nobody has told yet.
bool has_warning(const GameLib& app, int owner, const BehaviourEntry& entry);
/// It is being said.
void begin_warning(GameLib& app, int owner, const BehaviourEntry& entry);
/// The warning that was said and is still ahead, or -1.
int standing_warning(const GameLib& app);

/// What can be read while the party thinks: a warning, or else what was said last; or -1.
int standing_line(const GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
struct MoveSlot;

// Each character that a script moves has one of 32 slots, which holds the steps of its path.
// Numbers from 230 aren't characters: their slots move the view.

inline constexpr int kFirstViewId = 230, kCellViewId = 231, kEventViewId = 232;

/// Returns the slot of a character, or null. With `in_range`, also finds a slot that moves a range
/// of characters. If it finds one, sets `move_chr_chk_wait` for a frame.
MoveSlot* move_chr_chk(GameLib& app, int num, bool in_range = false);
/// Like `move_chr_chk`, but takes a free slot if the character has none yet. Returns null if all
/// slots are taken. The slot also moves all characters up to `last`, unless that is -1.
MoveSlot* move_chr_make_idx_get(GameLib& app, int num, int last = -1);
/// Ends a character's path and frees its slot.
void move_chr_kill(GameLib& app, int num);
/// Ends the path of a character that is removed from the map if a scene waits for the path, or if
/// the character was only there `for_one_scene`. If such a path didn't end, the next character with
/// the same number would continue it. Other paths, such as patrols, are kept: the character
/// continues them when it returns.
void end_path_on_removal(GameLib& app, int num, bool for_one_scene);
/// Ends what the party is still doing when a scene is over, such as a path that started with the
/// scene's last words. Otherwise the next scene would continue that path and move the party back to
/// it.
void end_party_actions(GameLib& app);
/// Ends all paths. Call for every map.
void move_chr_init(GameLib& app);

/// Values of `lop_flg`. A path can repeat forever, or until the party has caught the character on
/// it. In the second case, the scene waits while the player moves the party freely.
enum PathLoop : int { kNoLoop, kLoopForever, kLoopUntilCaught };
/// Ends a path that repeats until its character is caught. Returns false if the character isn't on
/// such a path.
bool catch_character(GameLib& app, int num);

/// Whether the player can move the party freely during a scene, in order to catch a character. Keys
/// then work as on the map, not as in a message.
bool is_chase_running(const GameLib& app);
/// Whether a character is on a path for which the scene waits. Paths that repeat forever or run
/// `meanwhile` don't count.
bool has_awaited_paths(const GameLib& app);
/// Whether a path is cut short because the player skips the scene. Paths that run `meanwhile` keep
/// their speed, so that a race stays fair.
bool is_path_skipped(const GameLib& app, const MoveSlot& slot);
/// Whether the view or any character is still moving along a path. `include_pending` also counts
/// turns on the spot and steps that haven't started yet.
bool chr_move_chk(const GameLib& app, bool include_pending);
/// Whether a scene controls a character now, so that the player can't move it, and whether a scene
/// may move it while a message is shown.
bool move_play_chk(GameLib& app, int num);
bool move_char_chk(GameLib& app, int num);
/// Fast-forwards all paths and the current transition by this number of frames, but at least by
/// one. With `frames` = 0, a closing transition keeps showing its last frame.
void chr_move_finish(GameLib& app, int frames);

/// Values of a `MoveFade` are stored as multiples of this number.
inline constexpr int kFadeUnit = 4096;
/// Runs one frame of the fades of a character's opacity and glow.
void move_char_exec(GameLib& app, MoveSlot& slot, int num);
/// Whether a fade is running: any fade, or one for which the path waits (`blocking`).
enum class FadeFilter { all, blocking };
bool move_char_exec_chk(const GameLib& app, const MoveSlot* slot, int num, FadeFilter filter);

/// Starts the next step of a path, or continues to wait.
void update_path(GameLib& app, MoveSlot& slot, int num);
/// Resets all fades, hops, sizes and colours that a script has set for a character.
void clearEffectMoveChar(GameLib& app, int num);

}  // namespace seirinki

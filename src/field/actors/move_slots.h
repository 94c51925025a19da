#pragma once

namespace seirinki {
struct GameLib;
struct MoveSlot;

// Each character that a script moves has one of 32 slots, which holds the steps of its way. Numbers
// from 230 on are not characters: their slots move the view.

inline constexpr int kFirstView = 230, kCellView = 231, kEventView = 232;

/// The slot of a character, or null. With `in_range` also a slot that moves a whole range of
/// characters.
MoveSlot* move_chr_chk(GameLib& app, int num, bool in_range = false);
/// The same, but takes a free slot if the character has none yet; null when all are taken. The slot
/// also moves all characters up to `last`, unless that is -1.
MoveSlot* move_chr_make_idx_get(GameLib& app, int num, int last);
/// Ends a character's way and frees its slot.
void move_chr_kill(GameLib& app, int num);
/// Ends the way of a character that is removed from the map, if a scene waits for that way, or if
/// the character was only there `for_one_scene`: the next one with its number must not continue it.
/// Other ways, such as rounds, stay: the character continues them when it is back.
void leave_way(GameLib& app, int num, bool for_one_scene);
/// Ends what the party still does when a scene is over, such as a way that began with its last
/// words. Otherwise the next scene would continue that way and take the party back to it.
void free_party(GameLib& app);
/// Ends all ways. Call it for every map.
void move_chr_init(GameLib& app);

/// `lop_flg` of a way that repeats: without end, or until the party has caught the character that
/// walks it. In the second case the scene waits, and the party can walk freely.
enum Loop : int { kNoLoop, kForEver, kUntilCaught };
/// Ends a way that repeats until its character is caught. False if this character is on no such
/// way.
bool catch_walker(GameLib& app, int num);

/// Whether the party can walk freely in the middle of a scene, to catch a character. Keys then work
/// as on the map, not as in a message.
bool party_chases(const GameLib& app);
/// Whether a character is on a way that the scene waits for. Ways that repeat without end, or that
/// run `meanwhile`, don't count.
bool ways_to_wait_for(const GameLib& app);
/// Whether a way is cut short because the player skips the scene. Ways that run `meanwhile` keep
/// their pace: a race stays fair.
bool hurries(const GameLib& app, const MoveSlot& slot);
/// Whether any character is still on a way; `all` also counts turns on the spot and steps to come.
bool chr_move_chk(const GameLib& app, bool all);
/// Whether a scene controls a character now, so that the player can't move it; and whether a scene
/// may move it while a message is shown.
bool move_play_chk(GameLib& app, int num);
bool move_char_chk(GameLib& app, int num);
/// Runs all ways ahead, as if so many frames had passed.
void chr_move_finish(GameLib& app, int frames);

/// Runs one frame of the fades of a character's opacity and glow.
void move_char_exec(GameLib& app, MoveSlot& slot, int num);
/// Whether a fade runs; with `holds` only one that the way waits for.
bool move_char_exec_chk(const GameLib& app, const MoveSlot* slot, int num, bool holds);

/// Starts the next step of a way, or continues its wait.
void take_step(GameLib& app, MoveSlot& slot, int num);
/// Removes all fades, hops, sizes and colours that a script has given a character.
void clearEffectMoveChar(GameLib& app, int num);

}  // namespace seirinki

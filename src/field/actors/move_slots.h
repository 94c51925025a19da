#pragma once

namespace seirinki {
struct GameLib;
struct MoveSlot;

// Who moves as a script says holds one of 32 slots with the steps of the way. Numbers from 230 on
// are no people: they move the view.

inline constexpr int kFirstView = 230, kCellView = 231, kEventView = 232;

/// The slot of somebody, or null. With `in_range` also one that moves a whole range of people.
MoveSlot* move_chr_chk(GameLib& app, int num, bool in_range = false);
/// The same, and takes a free slot if there is none yet; null when all are taken. The slot also
/// moves everybody up to `last`, unless that is -1.
MoveSlot* move_chr_make_idx_get(GameLib& app, int num, int last);
/// Ends the way of somebody.
void move_chr_kill(GameLib& app, int num);
/// Somebody is gone from the map. Who lives there goes on with rounds when they are back, but no
/// scene waits for them; whoever is there `for_one_scene` leaves nothing to who has their number
/// next.
void leave_way(GameLib& app, int num, bool for_one_scene);
/// Ends what a scene had the party do along with its last words: the next scene would go on with
/// it, and bring the party back to where that was.
void free_party(GameLib& app);
/// Ends all ways; for every map.
void move_chr_init(GameLib& app);

/// `lop_flg` of a way that begins anew: while one plays, or until the party has caught whoever
/// goes it. Then the scene waits, and the party is free.
enum Loop : int { kNoLoop, kForEver, kUntilCaught };
/// Ends such a way. False for everybody else.
bool catch_walker(GameLib& app, int num);

/// Whether the party is free in the middle of a scene, to catch somebody: keys mean what they mean
/// on the map, and not what they do while one reads.
bool party_chases(const GameLib& app);
/// Whether somebody is on a way that a scene waits for: not in circles, nor meanwhile.
bool ways_to_wait_for(const GameLib& app);
/// Whether a way is cut short, as the player skips its scene. Who runs a race meanwhile is fair.
bool hurries(const GameLib& app, const MoveSlot& slot);
/// Whether anybody is still on a way; `all` also counts turns on the spot and steps to come.
bool chr_move_chk(const GameLib& app, bool all);
/// Whether a scene moves somebody now, and the party can't by itself; whether it may move them.
bool move_play_chk(GameLib& app, int num);
bool move_char_chk(GameLib& app, int num);
/// Runs all ways ahead, as if so many frames had passed.
void chr_move_finish(GameLib& app, int frames);

/// Fades the opacity and the glow of a slot's people on.
void move_char_exec(GameLib& app, MoveSlot& slot, int num);
/// Whether a fade runs; `holds` asks for one that the way waits for.
bool move_char_exec_chk(const GameLib& app, const MoveSlot* slot, int num, bool holds);

/// The next step of a way begins, or its wait goes on.
void take_step(GameLib& app, MoveSlot& slot, int num);
/// Somebody is as they were made again: no fade, hop, size or colour of a script remains.
void clearEffectMoveChar(GameLib& app, int num);

}  // namespace seirinki

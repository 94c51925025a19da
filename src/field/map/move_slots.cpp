/*
 * Hands out the slots for scripted ways and takes them back. A slot is one index into parallel
 * arrays: MoveChr holds the first number it moves and MoveChrRangeMax the last, and both are -1
 * while it is free. Taking a slot first looks for one already held under that number. Ending a way
 * restores the person's speed and direction, frees the slot and counts the slots in use again.
 */
#include "field/map/move_slots.h"

#include <algorithm>

#include "field/actors/hits.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFree = -1;

void free_slot(GameLib& app, std::size_t slot) {
    app.MoveChr[slot] = app.MoveChrRangeMax[slot] = kFree;
    app.move_pos_idx[slot] = app.move_pos_cnt[slot] = app.move_alpha_spd[slot] = 0;
}

/// Somebody stands again as they did before the script moved them; an event may have waited.
void let_go(GameLib& app, int num, std::size_t slot) {
    app.worpWalk = 0;
    if (num == app.move_aft_eve) {
        app.npc_eve_req = num;
        app.move_aft_eve = -1;
    }
    app.gchr_spd[num] = app.move_chr_spd_mem[slot];
    app.gchr_move_muki[num] = app.gchr_muki[num];
}

}  // namespace

int move_chr_chk(GameLib& app, int num, bool in_range) {
    for (std::size_t slot = 0; slot < app.MoveChr.size(); ++slot) {
        const int first = app.MoveChr[slot];
        if (first == kFree) continue;
        // Without `in_range` only the first number counts: a slot for 10 to 15 is found for 12
        // only with `in_range`.
        if (first != num && !(in_range && first <= num && num <= app.MoveChrRangeMax[slot]))
            continue;
        app.sys->move_chr_chk_wait = 1;
        return static_cast<int>(slot);
    }
    return -1;
}

int move_chr_make_idx_get(GameLib& app, int num, int last) {
    // A slot already held is returned as it is; its range stays, whatever `last` says.
    if (const int slot = move_chr_chk(app, num); slot >= 0) return slot;
    if (num < 0 || (num < kFieldCharacters && !has(app, num, flag::in_use))) return -1;
    const auto free = std::ranges::find(app.MoveChr, kFree);
    if (free == app.MoveChr.end()) return -1;
    const auto slot = free - app.MoveChr.begin();
    *free = num;
    app.MoveChrRangeMax[static_cast<std::size_t>(slot)] = last == -1 ? num : last;
    ++app.move_chr_cnt;
    return static_cast<int>(slot);
}

void move_chr_kill(GameLib& app, int num) {
    for (std::size_t slot = 0; slot < app.MoveChr.size(); ++slot) {
        if (app.MoveChr[slot] != num) continue;
        if (num < kFieldCharacters) let_go(app, num, slot);
        free_slot(app, slot);
    }
    // Counting afresh keeps the number right even if `num` held no slot.
    app.move_chr_cnt = static_cast<int>(
        app.MoveChr.size() - static_cast<std::size_t>(std::ranges::count(app.MoveChr, kFree)));
    if (app.move_chr_cnt > 0) return;
    app.move_act_flg = 0;
    app.move_lop_chr = -1;
}

void move_chr_init(GameLib& app) {
    for (std::size_t slot = 0; slot < app.MoveChr.size(); ++slot) {
        free_slot(app, slot);
        // free_slot leaves these two alone, so they need their own reset.
        app.move_lop_flg[slot] = app.move_wait_time[slot] = 0;
    }
    app.move_chr_cnt = app.move_act_flg = 0;
    app.move_lop_chr = app.move_aft_eve = app.npc_eve_req = -1;
}

}  // namespace seirinki

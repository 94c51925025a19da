/*
 * Prepares what the battle's command menu needs. One function packs the acting character and the
 * entries to block into a single number, the other turns a command into a button index. Both only
 * read the state.
 */
#include "ui/data/battle_commands.h"

#include <algorithm>

#include "battle/actions/living.h"
#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_commands.h"
#include "party/roster.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Somebody has to stay in front.
bool holds_the_front(const GameLib& app, int idx) {
    // The areas of a side are numbered row by row, so the first `kPartyColumns` of them are the
    // front.
    const bool in_front = app.btl_chr_area[idx] % kPartyAreas < kPartyColumns;
    return in_front && GetForwardChrValue(app) == 1;
}

/// Only the leader arranges the party, and only while everybody can follow.
bool may_change_formation(const GameLib& app, int character) {
    if (character != 0) return !app.IsBtlUseJinkei;
    return BtlPlyStatusRockCountGet(app) == 0;
}

}  // namespace

int GetBtlTopMakeData(const GameLib& app, int idx, bool turn_init) {
    const int character = GetCharaID(app, idx);
    const bool sealed = app.btl_chr_stat[idx] & ailment::seal;
    // The mask keeps the bits from 0x10 up free for the flags: character 2, sliding in and sealed,
    // gives at least 0x152.
    int phase = character & 0xf;
    if (turn_init) phase |= command_menu::slides_in;
    if (holds_the_front(app, idx)) phase |= command_menu::no_line_up;
    if (sealed) phase |= command_menu::no_energy_skills | command_menu::no_items;
    if (!app.normalBtlMode) phase |= command_menu::no_escape;
    if (!may_change_formation(app, character)) phase |= command_menu::no_formations;
    return phase;
}

int GetBtlIdxChg(const GameLib& app, int command) {
    const auto& commands =
        app.IsBtlUseJinkei ? GDAT::BtlCommandConvertTable2 : GDAT::BtlCommandConvertTable;
    const auto* found = std::ranges::find(commands, command);
    // A command's position in the table is its button.
    return found == commands.end() ? -1 : static_cast<int>(found - commands.begin());
}

}  // namespace seirinki

/*
 * Keeps the party's places on a grid, decides which formation is active, and turns that formation
 * into stat bonuses. btl_jinkei_type holds the active formation, with 0 for none, and
 * JinkeiParaChangeSet recomputes the bonuses from it, so the type has to be written first. While
 * the player chooses, save_party_positions must run before BtlJinkeiChange moves anyone;
 * BtlJinkeiEnd then makes the choice active, or BtlJinkeiCtrl puts the saved places back. Choosing
 * icons for the turn order is a separate task at the end.
 */
#include "battle/formations.h"

#include <algorithm>
#include <utility>

#include "battle/actions/living_battlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/positions.h"
#include "common/clear.h"
#include "common/counted_actions.h"
#include "data/tables/battle_cast.h"
#include "data/tables/formations.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Cells are numbered row by row, in three rows of six: cell 8 lies in row 1 (8 / 6) and column 2
// (8 % 6).
constexpr int kColumns = 6, kPartyCells = 18;

/// A stat of a battler, and the formation's bonus to it.
struct FormationStat {
    // The base is a copy, but the bonus refers to the battler's entry in the game state, so even a
    // temporary FormationStat changes the battler. Percentages are taken of the base alone and
    // therefore add up instead of compounding.
    int base;
    std::int16_t& bonus;

    void raise(int percent) {
        bonus = static_cast<std::int16_t>(bonus + nonzero_percent_of(base, percent));
    }
    void lower(int percent) {
        bonus = static_cast<std::int16_t>(bonus - nonzero_percent_of(base, percent));
    }
};

FormationStat agility_of(GameLib& app, BattlerIndex battler) {
    return {app.btl_chr_agl[battler], app.btl_chr_agl2[battler]};
}

/// Raises all stats that formations can change.
void raise_formation_stats(GameLib& app, BattlerIndex battler, int percent) {
    agility_of(app, battler).raise(percent);
    FormationStat{app.btl_chr_atk[battler], app.btl_chr_atk2[battler]}.raise(percent);
    FormationStat{app.btl_chr_def[battler], app.btl_chr_def2[battler]}.raise(percent);
    FormationStat{app.btl_chr_mnd[battler], app.btl_chr_mnd2[battler]}.raise(percent);
    FormationStat{app.btl_chr_mdef[battler], app.btl_chr_mdef2[battler]}.raise(percent);
}

void clear_formation_bonuses(GameLib& app, BattlerIndex battler) {
    clear(app.btl_chr_agl2[battler], app.btl_chr_atk2[battler], app.btl_chr_def2[battler],
          app.btl_chr_mnd2[battler], app.btl_chr_mdef2[battler]);
}

/// Adds the active formation's bonuses to a battler's stats.
void add_formation_bonuses(GameLib& app, BattlerIndex battler) {
    // The battler's own adjustment applies to every percentage below, including the agility
    // penalty of top_star.
    const auto effective_percent = [&](int percent) {
        return jinkei_kouka_up_chk(app, battler, percent);
    };
    // The remainder brings higher cell numbers back into the grid: cell 20 becomes 2 and counts as
    // front row, while cell 9 doesn't.
    const bool is_in_front_row = app.btl_chr_area[battler] % kPartyCells < kColumns;
    switch (Formation{app.btl_jinkei_type}) {
        case Formation::speed_fight:
            agility_of(app, battler).raise(effective_percent(15));
            break;
        case Formation::energy_line:
            raise_formation_stats(app, battler, effective_percent(10));
            break;
        case Formation::top_star:
            if (is_in_front_row) {
                raise_formation_stats(app, battler, effective_percent(50));
            } else {
                agility_of(app, battler).lower(effective_percent(25));
            }
            break;
        default:
            break;
    }
}

/// Whether every member stands in the row that a formation requires for the member's column.
bool is_in_formation(const GameLib& app, int formation) {
    const auto rows = GDAT::jinkei_narabi_tbl[formation];
    for (int slot = 0; slot < kCharacters; ++slot) {
        // Only rows are compared, so it doesn't matter which member fills a column. A member in
        // cell 8 needs rows[2] to be 1.
        if (app.btl_chr_pos[slot] != rows[app.btl_chr_area[slot] % kColumns]) return false;
    }
    return true;
}

/// Whether all six members are alive. Otherwise, no formation can be active.
bool are_all_alive(const GameLib& app) {
    return BtlLivingCountGet(app, BattlerGroup::members) == kCharacters;
}

int matching_formation(const GameLib& app) {
    if (!are_all_alive(app)) return 0;
    // Starts at 1 because 0 stands for no formation. If several learned formations match, the
    // lowest number wins.
    for (int formation = 1; formation < GDAT::jinkei_narabi_tbl.size(); ++formation) {
        if (IsJinkeiMaster(app, formation) && is_in_formation(app, formation)) return formation;
    }
    return 0;
}

/// Applies the effects of a formation change: the new bonuses and, for the first change in an
/// action, equipment effects.
void apply_formation_change(GameLib& app, BattlerIndex battler) {
    // Comes before the early return, so that every change refreshes the bonuses, while the
    // equipment effect and the count happen once until the flag is cleared.
    JinkeiParaChangeSet(app, kAllPartyBattlers);
    if (std::exchange(app.BtlJinkeiUseTurnFlg, true)) return;
    if (const int amount =
            soubi_kouka_chk(app, battler, GearEffect::random_buff_on_formation_change)) {
        const int stat = BtlRandomChgStatsGet(app, battler, StatDirection::up);
        // A negative stat means that there is nothing to raise; the change is still counted below.
        if (stat >= 0) BtlStatusChangeCtrl(app, battler, {.stat = stat, .amount = amount});
    }
    count_action(app, CountedAction::changed_formation);
}

}  // namespace

void move_to_cell(GameLib& app, PartySlot slot, int cell, int frames) {
    app.btl_chr_area[slot] = static_cast<std::int16_t>(cell);
    // The row has to change together with the cell, because is_in_formation reads both.
    app.btl_chr_pos[slot] = static_cast<std::int16_t>(cell / kColumns);
    const Vec3 position = GetBtlchrPosData(app, cell);
    set_home_position(app, slot, position);
    app.sys->stage.move_battler(app, slot, position, frames);
}

void JinkeiSet(GameLib& app) {
    // With this flag set, the formation that is already active stays, and the saved one isn't
    // loaded.
    if (app.btl_mayose_next_btl_flg) return;
    app.btl_jinkei_type = static_cast<std::int16_t>(get(app, saved::formation));
}

void NowBtlJinkeiTypeSet(GameLib& app) {
    if (!app.IsBtlUseJinkei) return;
    app.btl_jinkei_type = static_cast<std::int16_t>(matching_formation(app));
    JinkeiParaChangeSet(app, kAllPartyBattlers);
}

void BtlTaireruChange(GameLib& app, PartySlot slot) {
    const int cell = app.btl_chr_area[slot];
    // Adding a whole row keeps the column, so btl_chr_tairetu stays valid: cell 3 goes to 9, then
    // 15, then back to 3.
    move_to_cell(app, slot, (cell + kColumns) % kPartyCells);
}

int BtlTairetuchrIdxGet(const GameLib& app, CharacterId character) {
    for (int column = 0; column < kColumns; ++column) {
        if (app.btl_chr_tairetu[column] == character) return column;
    }
    return -1;
}

void BtlJinkeiChange(GameLib& app, int formation) {
    for (int slot = 0; slot < kCharacters; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character < 0) continue;
        // Clamping keeps the column index and the row within the grid; a position of -1 would
        // become cell 0.
        const int cell =
            std::clamp<int>(GetJinkeiChrPos(app, formation, character), 0, kPartyCells - 1);
        app.btl_chr_tairetu[cell % kColumns] = static_cast<std::int16_t>(character);
        move_to_cell(app, slot, cell);
    }
}

void save_party_positions(GameLib& app) {
    // Cells and column order are saved as a pair, since a preview overwrites both.
    app.btl_chr_keep_area = app.btl_chr_area;
    app.btl_chr_tairetu_keep = app.btl_chr_tairetu;
}

void BtlJinkeiEnd(GameLib& app, int formation) {
    const int actor = acting_battler(app);
    const bool is_possible = are_all_alive(app);
    if (formation && !is_possible) {
        // A faster battle counts down messages faster, but the player needs the same time to read.
        constexpr int kReadingFrames = 90;
        // At speed 3 this asks for 270 frames; a speed of 0 still gives 90.
        BtlMessageReq(app, message::formation_waits_for_all, {},
                      kReadingFrames * std::max(1, battle_speed(app)));
    }
    const int current = is_possible ? formation : 0;
    // The new type must be stored before apply_formation_change, which computes the bonuses from
    // it. The old value shows whether anything changed: confirming the active formation again
    // triggers no effects.
    const int previous = std::exchange(app.btl_jinkei_type, static_cast<std::int16_t>(current));
    go_back(app);
    // The preview may have put the actor in another column, so the column is looked up again in
    // the rearranged order.
    app.TurnActChrIdx = BtlTairetuchrIdxGet(app, app.btl_chr_init_tairetu[actor]);
    if (current != previous) apply_formation_change(app, actor);
}

void BtlJinkeiCtrl(GameLib& app) {
    if (!is_back_pressed(app)) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    // The preview left the active formation and its bonuses alone, so restoring columns and cells
    // is enough. move_to_cell derives the rows again.
    app.btl_chr_tairetu = app.btl_chr_tairetu_keep;
    for (int slot = 0; slot < BtlPlayerMaxGet(app); ++slot) {
        move_to_cell(app, slot, app.btl_chr_keep_area[slot]);
    }
    go_back(app);
}

void JinkeiParaChangeSet(GameLib& app, BattlerIndex battler) {
    // With fewer than six members the loop still clears old bonuses but adds none.
    const bool is_party_complete = app.player_max >= kCharacters;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (battler != kAllPartyBattlers && battler != idx) continue;
        // Raising and lowering add to the present bonus, so without this step a second call would
        // turn 15 percent into 30.
        clear_formation_bonuses(app, idx);
        if (is_party_complete) add_formation_bonuses(app, idx);
    }
}

int BtlActQueEmyIconGet(const GameLib& app, BattlerIndex battler) {
    constexpr int kMimicIcon = 408, kFirstCompanionIcon = 433;
    // The order of the checks sets their priority: companions first, then enemies with a special
    // icon, then mimics, and last the icon of the battler's image. Companion index 2 gives 435.
    if (is_summoned(app, battler)) return kFirstCompanionIcon + app.btl_hitogata_idx[battler];
    const int enemy = enemy_kind(app, battler);
    const auto special_icon =
        std::ranges::find(GDAT::mon_irregular_icon_tbl, enemy, &EnemyIcon::enemy);
    if (special_icon != GDAT::mon_irregular_icon_tbl.end()) return special_icon->icon;
    // Agility serves as the sign of being revealed. With agility 0, such an enemy gets the icon of
    // its current image instead.
    const bool is_revealed_mimic = IsNonHeniEmy(enemy) && app.btl_chr_agl[battler] != 0;
    if (is_revealed_mimic) return kMimicIcon;
    return GDAT::mon_icon_tbl[app.btl_chr_img_no[battler]];
}

}  // namespace seirinki

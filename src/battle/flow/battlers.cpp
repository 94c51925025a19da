/*
 * Answers questions about battlers from the per-slot tables in `GameLib`: which side a slot
 * belongs to, where its battler stands, what it is called and whether it can act. The side checks
 * build on two limits: `BtlPlayerMaxGet` ends the real members, and `btl_ply_max` ends the party's
 * side. Slots between them hold companions or nothing. Apart from `BtlRevivalTargetMarkDelete`,
 * the functions only read the state.
 */
#include "battle/flow/battlers.h"

#include "battle/actions/living_battlers.h"
#include "battle/flow/enemies.h"
#include "data/tables/encounters.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "party/equipped_gear.h"
#include "party/names.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

bool is_practice_battle(const GameLib& app) {
    return get(app, saved::monster_group) == kPracticeGroup;
}

bool is_instant_win(const GameLib& app) {
    constexpr int kInstantWinLead = 20;
    return app.btl_short_cut_num >= kInstantWinLead;
}

int BtlPlayerMaxGet(const GameLib& app) {
    // With `btl_ply_max` 6 and `btl_ply_kara_num` 2, slots 0 to 3 are members, and 4 and 5 are
    // left for companions.
    return app.battle_flg ? app.btl_ply_max - app.btl_ply_kara_num : app.player_max;
}

// These three checks compare with one limit only, so the index must already be a valid slot: -1
// would pass as a party member.
bool IsBtlPlayer(const GameLib& app, BattlerIndex idx) { return idx < BtlPlayerMaxGet(app); }
bool IsBtlEnemy(const GameLib& app, BattlerIndex idx) { return idx >= app.btl_ply_max; }
bool IsBtlChr(const GameLib& app, BattlerIndex idx) { return idx < app.btl_ply_max; }

bool is_summoned(const GameLib& app, BattlerIndex idx) {
    return is_battler(idx) && (app.btl_chr_flg2[idx] & battler_flag2::summoned);
}

BattlerIndex acting_battler(const GameLib& app) { return app.btl_act_que_tbl[0]; }
bool IsBtlActiveChr(const GameLib& app, BattlerIndex idx) { return idx == acting_battler(app); }
bool IsBtlChrActionTurn(const GameLib& app) { return IsBtlChr(app, acting_battler(app)); }
bool IsBtlEmyActionTurn(const GameLib& app) { return IsBtlEnemy(app, acting_battler(app)); }

BattlerIndex BtlAreaChrGet(const GameLib& app, BattleArea area) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_area[idx] == area) return idx;
    }
    return -1;
}

BattleArea BtlChrAreaGet(const GameLib& app, CharacterId character) {
    const int slot = hen_tairetu_idx_get(app, character);
    return slot < 0 ? -1 : app.btl_chr_area[slot];
}

std::string BtlChrNameGet(const GameLib& app, BattlerIndex idx, bool include_isolated) {
    constexpr const char* kEmptySlotName = "空き";
    if (!is_battler(idx)) return {};
    // Companions come first because their slots lie beyond the members, and the check for empty
    // slots below would catch them.
    if (is_summoned(app, idx)) {
        return std::string(MSTR::hitogataNameTbl[app.btl_hitogata_idx[idx]]);
    }
    if (IsBtlEnemy(app, idx)) {
        return app.btl_chr_hp[idx] < 1 ? kEmptySlotName : BtlEmyNameGet(app, idx);
    }
    if (!IsBtlPlayer(app, idx)) return kEmptySlotName;
    if (!include_isolated && is_isolated(app, idx)) return {};
    return get_chr_name(app, GetCharaID(app, idx));
}

int battler_row(const GameLib& app, BattlerIndex idx) {
    const int area = app.btl_chr_area[idx];
    // Area 13 is in row 13 / 6 = 2 and column 13 % 6 = 1. Area 22 is the enemies' fifth, so 4 / 3
    // = 1 gives its row and 4 % 3 = 1 its column.
    return area < kPartyAreas ? area / kPartyColumns : (area - kPartyAreas) / kEnemyColumns;
}

int battler_column(const GameLib& app, BattlerIndex idx) {
    const int area = app.btl_chr_area[idx];
    return area < kPartyAreas ? area % kPartyColumns : (area - kPartyAreas) % kEnemyColumns;
}

// Multiplies in 64 bits, since 30,000,000 HP times 100 wouldn't fit into an `int`. The division
// drops the fraction: 10 percent of 55 is 5.
int BtlHpCalc(int hp, int percent) { return static_cast<int>(std::int64_t{hp} * percent / 100); }

int nonzero_percent_of(int value, int percent) {
    const int result = BtlHpCalc(value, percent);
    // 10 percent of 5 is rounded down to 0 and becomes 1. A value of 0 also gives 1.
    return result ? result : 1;
}

bool BtlCanActChk(const GameLib& app, BattlerIndex idx) {
    // Uses `btl_chr_hp_write`, whereas the checks for names and companions use `btl_chr_hp`;
    // `schedule_revivals` brings the two into line.
    if (app.btl_chr_hp_write[idx] < 1 || app.btl_chr_vector[idx]) return false;
    const int stat = app.btl_chr_stat[idx];
    // `IsBtlNotMahiKouka` lifts only the effect of paralysis; sleep and petrification still
    // prevent an action.
    if ((stat & ailment::paralysis) && !app.IsBtlNotMahiKouka) return false;
    if (stat & (ailment::sleep | ailment::petrified)) return false;
    if (IsBtlBerserkerMode(app, idx)) return false;
    return !(app.btl_chr_flg2[idx] & battler_flag2::doomed) &&
           !(app.btl_chr_flg3[idx] & battler_flag3::flinched);
}

int CanActGet(const GameLib& app, BattleSide side) {
    const bool is_party = side == BattleSide::party;
    const int first = is_party ? 0 : app.btl_ply_max;
    const int end = is_party ? BtlPlayerMaxGet(app) : app.btl_chr_max;
    int count = 0;
    // Each battler that can act adds 1. On the party's side the loop ends before the companions,
    // so they aren't counted.
    for (int idx = first; idx < end; ++idx) count += BtlCanActChk(app, idx);
    return count;
}

bool BtlChrChk(const GameLib& app, BattlerIndex idx, CharacterId character) {
    return IsBtlPlayer(app, idx) && GetCharaID(app, idx) == character;
}

bool IsShoukanChk(const GameLib& app) {
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_chr_max; ++idx) {
        if (is_summoned(app, idx) && app.btl_chr_hp[idx] > 0) return true;
    }
    return false;
}

bool IsBtlShoukanAction(const GameLib& app) {
    // For an item the check stops here, before `selectSkillIdx` is used to look up a skill.
    return app.btl_com_dat != command::item &&
           skill_row(app.selectSkillIdx).effect1 == SkillCode::companion_summon;
}

bool BtlChrLivingCountMaxChk(const GameLib& app) {
    return BtlLivingCountGet(app, BattlerGroup::members) == kPartyBattlers;
}

PartySlot SoubiChrIdxGet(const GameLib& app, GearEffect effect) {
    for (int slot = 0; slot < kPartyBattlers; ++slot) {
        // A negative character number marks an empty slot, which is skipped before its gear is
        // looked up.
        if (GetCharaID(app, slot) >= 0 &&
            soubi_kouka_chk(app, slot, effect, gear_sum::include_absent))
            return slot;
    }
    return -1;
}

float BtlEmyScaleOfsGet(const GameLib& app, BattlerIndex idx, float scale, int axis) {
    // A scale of 1.5 for a battler whose own scale is 1.2 gives 1.3; equal scales give 1.
    return scale - app.btl_chr_scale_kp[idx][axis] + 1;
}

bool IsThisTougijyouRank(const GameLib& app, int rank) {
    // Rank 1 of cup 2 has the number 1 + 3 * 2 = 7.
    return get(app, saved::arena_battle) &&
           rank == get(app, saved::arena_rank) + 3 * get(app, saved::arena_cup);
}

bool IsBtlEmyDeathCounterAdd(int monster) { return GDAT::mon_no_tbl.contains(monster); }

void BtlRevivalTargetMarkDelete(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx)
        app.btl_chr_flg3[idx] &= ~battler_flag3::revival_target;
}

}  // namespace seirinki

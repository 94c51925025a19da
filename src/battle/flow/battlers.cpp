#include "battle/flow/battlers.h"

#include "battle/actions/living.h"
#include "battle/flow/enemies.h"
#include "data/tables/encounters.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

bool is_practice(const GameLib& app) { return get(app, place::monster_group) == kPractice; }

bool is_won_at_once(const GameLib& app) {
    constexpr int kMargin = 20;
    return app.btl_short_cut_num >= kMargin;
}

int BtlPlayerMaxGet(const GameLib& app) {
    return app.battle_flg ? app.btl_ply_max - app.btl_ply_kara_num : app.player_max;
}

bool IsBtlPlayer(const GameLib& app, BattlerNo idx) { return idx < BtlPlayerMaxGet(app); }
bool IsBtlEnemy(const GameLib& app, BattlerNo idx) { return idx >= app.btl_ply_max; }
bool IsBtlChr(const GameLib& app, BattlerNo idx) { return idx < app.btl_ply_max; }

bool is_summoned(const GameLib& app, BattlerNo idx) {
    return is_battler(idx) && (app.btl_chr_flg2[idx] & mark2::summoned);
}

BattlerNo acting_battler(const GameLib& app) { return app.btl_act_que_tbl[0]; }
bool IsBtlActiveChr(const GameLib& app, BattlerNo idx) { return idx == acting_battler(app); }
bool IsBtlChrActionTurn(const GameLib& app) { return IsBtlChr(app, acting_battler(app)); }
bool IsBtlEmyActionTurn(const GameLib& app) { return IsBtlEnemy(app, acting_battler(app)); }

BattlerNo BtlAreaChrGet(const GameLib& app, AreaNo area) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_area[idx] == area) return idx;
    }
    return -1;
}

AreaNo BtlChrAreaGet(const GameLib& app, CharacterNo character) {
    const int slot = hen_tairetu_idx_get(app, character);
    return slot < 0 ? -1 : app.btl_chr_area[slot];
}

std::string BtlChrNameGet(const GameLib& app, BattlerNo idx, bool even_isolated) {
    constexpr const char* kEmptyPlace = "空き";
    if (!is_battler(idx)) return {};
    if (is_summoned(app, idx)) {
        return std::string(MSTR::hitogataNameTbl[app.btl_hitogata_idx[idx]]);
    }
    if (IsBtlEnemy(app, idx)) {
        return app.btl_chr_hp[idx] < 1 ? kEmptyPlace : BtlEmyNameGet(app, idx);
    }
    if (!IsBtlPlayer(app, idx)) return kEmptyPlace;
    if (!even_isolated && (app.btl_chr_flg3[idx] & mark3::isolated)) return {};
    return get_chr_name(app, GetCharaID(app, idx));
}

int BtlHpCalc(int hp, int percent) { return static_cast<int>(std::int64_t{hp} * percent / 100); }

int some_of(int value, int percent) {
    const int part = BtlHpCalc(value, percent);
    return part ? part : 1;
}

bool BtlCanActChk(const GameLib& app, BattlerNo idx) {
    if (app.btl_chr_hp_write[idx] < 1 || app.btl_chr_vector[idx]) return false;
    const int stat = app.btl_chr_stat[idx];
    if ((stat & ailment::paralysis) && !app.IsBtlNotMahiKouka) return false;
    if (stat & (ailment::sleep | ailment::rock)) return false;
    if (IsBtlBerserkerMode(app, idx)) return false;
    return !(app.btl_chr_flg2[idx] & mark2::doomed) && !(app.btl_chr_flg3[idx] & mark3::flinched);
}

int CanActGet(const GameLib& app, int side) {
    if (side != 0 && side != 1) return 0;
    const int first = side ? app.btl_ply_max : 0;
    const int end = side ? app.btl_chr_max : BtlPlayerMaxGet(app);
    int count = 0;
    for (int idx = first; idx < end; ++idx) count += BtlCanActChk(app, idx);
    return count;
}

bool BtlChrChk(const GameLib& app, BattlerNo idx, CharacterNo character) {
    return IsBtlPlayer(app, idx) && GetCharaID(app, idx) == character;
}

bool IsShoukanChk(const GameLib& app) {
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_chr_max; ++idx) {
        if (is_summoned(app, idx) && app.btl_chr_hp[idx] > 0) return true;
    }
    return false;
}

bool IsBtlShoukanAction(const GameLib& app) {
    return app.btl_com_dat != command::item &&
           skill_row(app.selectSkillIdx).effect1 == SkillCode::calls_companion;
}

bool BtlChrLivingCountMaxChk(const GameLib& app) {
    return BtlLivingCountGet(app, Living::members) == kPartyBattlers;
}

SlotNo SoubiChrIdxGet(const GameLib& app, WornEffect effect) {
    for (int slot = 0; slot < kPartyBattlers; ++slot) {
        if (GetCharaID(app, slot) >= 0 && soubi_kouka_chk(app, slot, effect, 3)) return slot;
    }
    return -1;
}

float BtlEmyScaleOfsGet(const GameLib& app, BattlerNo idx, float scale, int axis) {
    return scale - app.btl_chr_scale_kp[idx][axis] + 1;
}

bool IsThisTougijyouRank(const GameLib& app, int rank) {
    return get(app, place::arena_battle) &&
           rank == get(app, place::arena_rank) + 3 * get(app, place::arena_cup);
}

bool IsBtlEmyDeathCounterAdd(int monster) { return GDAT::mon_no_tbl.contains(monster); }

void BtlRevivalTargetMarkDelete(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) app.btl_chr_flg3[idx] &= ~mark3::revival_target;
}

}  // namespace seirinki

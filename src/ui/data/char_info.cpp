/*
 * Collects the values for a character's panel. Statistics, level and name are read the same way
 * everywhere, while the points come from the battle's arrays during a battle and from the saved
 * data otherwise. Nothing is cached, so a screen has to ask again to see a change.
 */
#include "ui/data/char_info.h"

#include <algorithm>

#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki::XdGUI {
namespace {

void read_battle_points(const GameLib& app, CharInfo& info) {
    constexpr int kAbsent = -1;
    const int slot = hen_tairetu_idx_get(app, info.ChrNo, kAbsent);
    // A character who isn't in the battle keeps the default of 0 for all points and their
    // maximums.
    if (slot == kAbsent) return;
    const bool is_isolated = app.btl_chr_flg3[slot] & battler_flag3::isolated;
    // An isolated battler's HP is taken from `btl_chr_hp_keep`.
    info.HP = is_isolated ? app.btl_chr_hp_keep[slot] : app.btl_chr_hp_write[slot];
    // The names are shifted here: MP comes from the `sp` array and SP from the `bp` gauge.
    info.MP = app.btl_chr_sp_write[slot];
    info.SP = app.btl_chr_bp_gauge_write[slot];
    info.MaxHP = app.btl_chr_hp_max[slot];
    info.MaxMP = app.btl_chr_sp_max[slot];
    info.MaxSP = kBreakBarValue;
}

void read_points(const GameLib& app, CharInfo& info) {
    info.HP = get(app, saved::hp[info.ChrNo]);
    info.MP = get(app, saved::ep[info.ChrNo]);
    info.SP = get(app, saved::break_gauge[info.ChrNo]);
    info.MaxHP = chr_para_get(app, info.ChrNo, StatValue::max_hp);
    info.MaxMP = chr_para_get(app, info.ChrNo, StatValue::max_ep);
    info.MaxSP = kBreakBarValue;
}

}  // namespace

CharInfo GetCharInfo(const GameLib& app, int aChrNo) {
    const auto value = [&](StatValue stat) { return chr_para_get(app, aChrNo, stat); };
    // The saved level counts from 0, so 0 is shown as level 1. The points stay 0 until one of the
    // readers below fills them.
    CharInfo info{.ChrNo = aChrNo,
                  .Element = GetCharaTopZokuIdx(app, aChrNo),
                  .Name = GetCharName(app, aChrNo),
                  .Level = get(app, saved::level_index[aChrNo]) + 1,
                  .NextExp = get(app, saved::experience_needed[aChrNo]),
                  .Atk = get_equ_wep_atk(app, aChrNo, GearValue::with_character),
                  .Def = get_equ_amr_def(app, aChrNo, GearValue::with_character),
                  .Str = value(StatValue::strength),
                  .Vit = value(StatValue::vitality),
                  .Int = value(StatValue::mind),
                  .MVit = value(StatValue::mind),  // in battles, mind is also the magic defence
                  .Spd = value(StatValue::agility)};
    // Either flag is enough, so the battle's values remain in use while only `battle_end_flg` is
    // set.
    const bool in_battle = app.battle_flg || app.battle_end_flg;
    if (in_battle) {
        read_battle_points(app, info);
    } else {
        read_points(app, info);
    }
    return info;
}

CharInfo GetPartyMemberInfo(const GameLib& app, int index) {
    // A position without a character gives a negative number, which is replaced by character 0.
    return GetCharInfo(app, std::max<int>(0, GetCharaID(app, index)));
}

int GetCharaTopZokuIdx(const GameLib& app, CharacterId character) {
    return std::max(0, get(app, saved::own_elements(character, 0)));
}

std::string GetCharName(const GameLib& app, int charaID) {
    // A negative number becomes huge and fails the check below, so it gets the placeholder too: -1
    // ends in "_-1".
    const auto character = static_cast<std::size_t>(charaID);
    if (character < app.ply_name_tbl.size()) return app.ply_name_tbl[character];
    return "名称未設定_" + std::to_string(charaID);
}

}  // namespace seirinki::XdGUI

#include "battle/flow/enemy_targets.h"

#include <algorithm>
#include <vector>

#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "data/tables/enemy_behaviour.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the first living battler of the party, or `kNoBattler`.
int first_living_member(const GameLib& app) {
    const int idx = GetFastTargetIdx(app, 0, app.btl_ply_max);
    return app.btl_chr_hp[idx] > 0 ? idx : kNoBattler;
}

int next_member_to_act(const GameLib& app) {
    const auto queue = app.btl_act_que_tbl.begin();
    const auto end = queue + queue_length(app);
    const auto next = std::find_if(queue, end, [&](int idx) { return IsBtlChr(app, idx); });
    return next == end ? kNoBattler : *next;
}

/// Returns a random living battler in a row of the party, or `kNoBattler`. Each battler after the
/// first may replace the previous one, so later ones are more likely.
int random_member_in_row(GameLib& app, int row) {
    constexpr int kReplacementChance = 50;
    int found = kNoBattler;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1 || app.btl_chr_pos[idx] != row) continue;
        if (found == kNoBattler || srnd(app) % 100 < kReplacementChance) found = idx;
    }
    return found;
}

int find_character(const GameLib& app, CharacterId character) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (GetCharaID(app, idx) == character) return idx;
    }
    return kNoBattler;
}

int target_by_mode(GameLib& app, int mode) {
    switch (mode) {
        case targeting_mode::first_alive1:
        case targeting_mode::first_alive2:
        case targeting_mode::first_alive4:
            return first_living_member(app);
        case targeting_mode::next_to_act:
            return next_member_to_act(app);
        case targeting_mode::front_row:
            return random_member_in_row(app, row::front);
        case targeting_mode::back_row:
            return random_member_in_row(app, row::back);
        case targeting_mode::first_slot:
            return 0;
        default:
            break;
    }
    if (mode < targeting_mode::first_character) return kNoBattler;
    return find_character(app, mode - targeting_mode::first_character);
}

/// Returns a random battler in the front row if the party uses one of the two formations that draw
/// all attacks there, otherwise `kNoBattler`.
int forced_front_target(GameLib& app) {
    const Formation formation{app.btl_jinkei_type};
    if (app.player_max < kPartyBattlers) return kNoBattler;
    if (formation != Formation::phalanx && formation != Formation::point_attack) return kNoBattler;
    std::vector<int> front_battlers;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        const int area = app.btl_chr_area[idx];
        if (app.btl_chr_hp[idx] > 0 && area < kPartyColumns) front_battlers.push_back(idx);
    }
    return front_battlers.empty() ? kNoBattler : front_battlers[srnd(app) % front_battlers.size()];
}

/// Returns the first battler of the party that draws the attack to itself, or `kNoBattler`. The
/// probability for each battler depends on its equipment and on whether it is marked as a target.
int roll_decoy(GameLib& app) {
    constexpr int kMarkChance = 40, kSevereMarkChance = 60;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        int chance = soubi_kouka_chk(app, idx, GearEffect::decoy_chance);
        const int stat = app.btl_chr_stat[idx];
        if (stat & ailment::mark) {
            chance += kMarkChance;
        } else if (stat & ailment::severe_mark) {
            chance += kSevereMarkChance;
        }
        if (srnd(app) % 100 < chance) return idx;
    }
    return kNoBattler;
}

/// Returns the area at which an enemy's skill is aimed. Some ranges use a fixed area instead of
/// `area`. Although it is on the party's side, it is calculated with the columns of the enemies'
/// side.
int skill_area(GameLib& app, int idx, BattleArea area) {
    const int own_area = app.btl_chr_area[idx];
    switch (BtlAtkRangeTyepGet(app)) {
        case CursorKind::side:
            return 0;
        case CursorKind::own_column:
            return own_area % kEnemyColumns;
        case CursorKind::back_row:
            return row::back * kEnemyColumns;
        case CursorKind::middle_row:
            return row::middle * kEnemyColumns;
        case CursorKind::cross:
            return enemy_area::centre - kFirstEnemyArea;
        case CursorKind::own_row:
            return own_area / kEnemyColumns * kEnemyColumns;
        default:
            return area;
    }
}

}  // namespace

void choose_targeting_mode(GameLib& app, int enemy_index) {
    const int row = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].target_row;
    for (const ChanceCode choice : GDAT::btl_emy_tag_thk_tbl[row]) {
        if (srnd(app) % 100 >= choice.percent) continue;
        app.btl_emy_tag_thk[enemy_index] = static_cast<std::int8_t>(choice.code);
        return;
    }
}

void BtlEmyFastTargetSet(GameLib& app, int idx) {
    int target = BtlEmyKyouseiTargetChk(app, idx);
    if (target == kNoBattler) {
        target = target_by_mode(app, app.btl_emy_tag_thk[idx - app.btl_ply_max]);
    }
    if (target == kNoBattler) target = srnd(app) % app.btl_ply_max;
    app.Attack_Target = BtlChangeDeathTarget(app, target, TargetReplacement::random);
    BtlEmySkillTargetSet(app, idx, app.btl_chr_area[app.Attack_Target]);
}

int BtlEmyKyouseiTargetChk(GameLib& app, int idx) {
    const int enemy_index = idx - app.btl_ply_max;
    if (app.tag_lock_idx[enemy_index] != kNoBattler) return app.tag_lock_idx[enemy_index];
    const int provoker = app.btl_emy_atk_tag[enemy_index];
    const bool provoked = app.btl_chr_flg3[idx] & battler_flag3::provoked;
    if (provoked && is_battler(provoker) && app.btl_chr_hp_write[provoker] > 0) {
        return provoker;
    }
    const int front_target = forced_front_target(app);
    return front_target == kNoBattler ? roll_decoy(app) : front_target;
}

int GetBtlEmyFastRandomTarget(GameLib& app) {
    return BtlChangeDeathTarget(app, srnd(app) % app.btl_ply_max, TargetReplacement::random);
}

void BtlEmySkillTargetSet(GameLib& app, int idx, BattleArea area) {
    app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(skill_area(app, idx, area));
}

}  // namespace seirinki

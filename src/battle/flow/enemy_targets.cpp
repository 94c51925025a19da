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
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the first living battler of the party, or `kNoBattler`.
int lowest(const GameLib& app) {
    const int idx = GetFastTargetIdx(app, 0, app.btl_ply_max);
    return app.btl_chr_hp[idx] > 0 ? idx : kNoBattler;
}

int next_to_act(const GameLib& app) {
    const auto queue = app.btl_act_que_tbl.begin();
    const auto end = queue + queue_length(app);
    const auto next = std::find_if(queue, end, [&](int idx) { return IsBtlChr(app, idx); });
    return next == end ? kNoBattler : *next;
}

/// Returns a random living battler in a row of the party, or `kNoBattler`. Each battler after the
/// first replaces the previous one with a probability of 50 %.
int somebody_in_row(GameLib& app, int row) {
    int found = kNoBattler;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1 || app.btl_chr_pos[idx] != row) continue;
        if (found == kNoBattler || srnd(app) % 100 <= 49) found = idx;
    }
    return found;
}

int member_of_character(const GameLib& app, CharacterNo character) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (GetCharaID(app, idx) == character) return idx;
    }
    return kNoBattler;
}

int target_by_habit(GameLib& app, int habit) {
    switch (habit) {
        case targeting::lowest1:
        case targeting::lowest2:
        case targeting::lowest4:
            return lowest(app);
        case targeting::next_to_act:
            return next_to_act(app);
        case targeting::front_row:
            return somebody_in_row(app, 0);
        case targeting::back_row:
            return somebody_in_row(app, 2);
        case targeting::first_slot:
            return 0;
        default:
            break;
    }
    if (habit < targeting::first_character) return kNoBattler;
    return member_of_character(app, habit - targeting::first_character);
}

/// Returns a random battler in the front row if the party uses one of the two formations that draw
/// all attacks there, otherwise `kNoBattler`.
int drawn_to_front(GameLib& app) {
    constexpr int kPhalanx = 8, kPointAttack = 11;
    const int formation = app.btl_jinkei_type;
    if (app.player_max < kPartyBattlers) return kNoBattler;
    if (formation != kPhalanx && formation != kPointAttack) return kNoBattler;
    std::vector<int> front;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        const int area = app.btl_chr_area[idx];
        if (app.btl_chr_hp[idx] > 0 && area < kPartyColumns) front.push_back(idx);
    }
    return front.empty() ? kNoBattler : front[srnd(app) % front.size()];
}

/// Returns the first battler of the party that draws the attack to itself, or `kNoBattler`. The
/// probability for each battler depends on its equipment and on whether it is marked as a target.
int drawn_by_members(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        int chance = IsBtlPlayer(app, idx) ? soubi_kouka_chk(app, idx, WornEffect::draws_blows) : 0;
        const int stat = app.btl_chr_stat[idx];
        if (stat & ailment::target) {
            chance += 40;
        } else if (stat & ailment::severe_target) {
            chance += 60;
        }
        if (srnd(app) % 100 < chance) return idx;
    }
    return kNoBattler;
}

/// Returns the area at which an enemy's skill is aimed. Some ranges use a fixed area instead of
/// `area`.
int skill_area(GameLib& app, int idx, AreaNo area) {
    const int own = app.btl_chr_area[idx];
    switch (BtlAtkRangeTyepGet(app)) {
        case CursorKind::side:
            return 0;
        case CursorKind::own_column:
            return own % kEnemyColumns;
        case CursorKind::back_row:
            return 6;
        case CursorKind::middle_row:
            return 3;
        case CursorKind::cross:
            return 4;
        case CursorKind::own_row:
            return own / kEnemyColumns * kEnemyColumns;
        default:
            return area;
    }
}

}  // namespace

void choose_targeting(GameLib& app, int number) {
    const int row = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].target_row;
    for (const ChanceCode choice : GDAT::btl_emy_tag_thk_tbl[row]) {
        if (srnd(app) % 100 >= choice.percent) continue;
        app.btl_emy_tag_thk[number] = static_cast<std::int8_t>(choice.code);
        return;
    }
}

void BtlEmyFastTargetSet(GameLib& app, int idx) {
    int target = BtlEmyKyouseiTargetChk(app, idx);
    if (target == kNoBattler) {
        target = target_by_habit(app, app.btl_emy_tag_thk[idx - app.btl_ply_max]);
    }
    if (target == kNoBattler) target = srnd(app) % app.btl_ply_max;
    app.Attack_Target = BtlChangeDeathTarget(app, target, Instead::random);
    BtlEmySkillTargetSet(app, idx, app.btl_chr_area[app.Attack_Target]);
}

int BtlEmyKyouseiTargetChk(GameLib& app, int idx) {
    const int number = idx - app.btl_ply_max;
    if (app.tag_lock_idx[number] != kNoBattler) return app.tag_lock_idx[number];
    const int enemy_of_it = app.btl_emy_atk_tag[number];
    const bool provoked = app.btl_chr_flg3[idx] & mark3::provoked;
    if (provoked && is_battler(enemy_of_it) && app.btl_chr_hp_write[enemy_of_it] > 0) {
        return enemy_of_it;
    }
    const int front = drawn_to_front(app);
    return front == kNoBattler ? drawn_by_members(app) : front;
}

int GetBtlEmyFastRandomTarget(GameLib& app) {
    return BtlChangeDeathTarget(app, srnd(app) % app.btl_ply_max, Instead::random);
}

void BtlEmySkillTargetSet(GameLib& app, int idx, AreaNo area) {
    app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(skill_area(app, idx, area));
}

}  // namespace seirinki

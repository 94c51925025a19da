#include "battle/flow/target_cursor.h"

#include <algorithm>

#include "battle/actions/living.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/target_effects.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNobodyYet = -100;  ///< value of `selUse` while no target is selected

/// Returns the range of the command that is being prepared.
int range_of_command(GameLib& app) {
    const int actor = BtlAttackChrIdxGet(app);
    if (IsBtlSkillUse(app)) return GetSkillTargetType(app, app.selectSkillIdx, actor);
    // While enemies plan their actions, `btl_com_dat` may still be the command of a party member.
    if (app.btl_com_dat == command::item) {
        return IsBtlEnemy(app, actor) ? 0 : BtlGetItemTarget(app, actor, chosen_item(app));
    }
    return app.btl_com_dat == command::attack ? BtlNormalAttackRangeGet(app, actor) : 0;
}

CursorKind kind_of_range(int range) {
    using enum CursorKind;
    constexpr CursorKind kKinds[] = {
        free, free, free,    side, side, back_row, middle_row, column,     own_column, side,
        free, row,  row,     side, free, cross,    free,       free,       free,       free,
        free, free, own_row, side, free, free,     free,       middle_row, column};
    return range >= 0 && range < static_cast<int>(std::size(kKinds)) ? kKinds[range] : free;
}

int own_area(const GameLib& app) { return app.btl_chr_area[BtlAttackChrIdxGet(app)]; }
int own_column(const GameLib& app) { return own_area(app) % kPartyColumns; }
/// Returns the first area of the acting battler's row, on the party's side.
int own_row(const GameLib& app) { return own_area(app) / kPartyColumns * kPartyColumns; }

/// Returns the cursor position for ranges that have a fixed one, otherwise -1. Positions are
/// counted from the first area of the side.
int fixed_place(const GameLib& app, CursorKind kind) {
    switch (kind) {
        case CursorKind::side:
            return 0;
        case CursorKind::own_column:
            return own_column(app);
        case CursorKind::back_row:
            return 12;
        case CursorKind::middle_row:
            return 6;
        case CursorKind::cross:
            return 4;
        case CursorKind::own_row:
            return own_row(app);
        default:
            return -1;
    }
}

/// Moves the cursor to the first area of its row or column.
void snap(GameLib& app, CursorKind kind, int side, int width) {
    const int place = app.area_check - side;
    if (kind == CursorKind::row) {
        app.area_check = static_cast<std::int8_t>(side + place / width * width);
    } else if (kind == CursorKind::column) {
        app.area_check = static_cast<std::int8_t>(side + place % width);
    }
}

/// Aims at the area for a new companion: a free one or, if there are already two companions, the
/// area of one of them.
void aim_at_place_for_companion(GameLib& app) {
    const bool room = BtlLivingCountGet(app, Living::summoned) < 2;
    app.selUse = 0;
    for (int area = 0; area < kPartyAreas; ++area) {
        const int idx = BtlAreaChrGet(app, area);
        if (room ? idx != -1 : !is_summoned(app, idx)) continue;
        app.area_check = static_cast<std::int8_t>(area);
        return;
    }
}

/// Aims at the first battler of the party that the command helps or, if it heals, at the one that
/// needs healing most.
void aim_at_one_of_party(GameLib& app) {
    const int what = app.btl_com_dat == command::item ? chosen_item(app) : app.selectSkillIdx;
    const bool by_need = is_healing(app);
    float least = 2;
    for (int area = 0; area < kPartyAreas; ++area) {
        const int idx = BtlAreaChrGet(app, area);
        if (idx < 0 || !IsBtlOneTargetKoukaEffective(app, what, idx)) continue;
        const float left = by_need
                               ? static_cast<float>(app.btl_chr_hp[idx]) /
                                     static_cast<float>(std::max(1, int{app.btl_chr_hp_max[idx]}))
                               : 1;
        if (left >= least) continue;
        least = left;
        app.selUse = idx;
        app.area_check = static_cast<std::int8_t>(area);
    }
    if (least <= 1) return;
    const int kept = is_battler(app.selUse) ? app.btl_chr_area[app.selUse] : 0;
    app.area_check = static_cast<std::int8_t>(kept < 0 ? 0 : kept);
}

/// Whether the command affects only the battler under the cursor, regardless of its range.
bool hits_only_one(const GameLib& app) {
    if (app.btl_com_dat != command::item) {
        return IsBtlSkillUse(app) && skill_row(app.selectSkillIdx).effect1 == SkillCode::revives;
    }
    const int effect = GDAT::item_dat_tbl[chosen_item(app)].effect;
    return effect == item_effect::revives || effect == item_effect::refreshes;
}

void aim_at_party(GameLib& app, int range, CursorKind kind) {
    const int fixed = fixed_place(app, kind);
    if (fixed >= 0) {
        app.area_check = static_cast<std::int8_t>(fixed);
        app.selUse = BtlAreaChrGet(app, fixed);
    } else if (range == 1 || range == 2 || range == 17 || range == range_code::neighbours) {
        app.selUse = BtlAttackChrIdxGet(app);
        app.area_check = static_cast<std::int8_t>(own_area(app));
    } else if (IsBtlShoukanAction(app)) {
        return aim_at_place_for_companion(app);
    } else {
        aim_at_one_of_party(app);
    }
    snap(app, kind, 0, kPartyColumns);
    if (hits_only_one(app)) {
        BtlTargetSet(app, app.selUse);
    } else {
        BtlTargetSetRange(app, app.area_check, range);
    }
}

void aim_at_first_enemy(GameLib& app) {
    const bool wide_cursor = !IsTargetAreaTate(
        app, GetSkillTargetType(app, app.selectSkillIdx, BtlAttackChrIdxGet(app)));
    if (app.monster_dat_tbl[0][enemy_row::size] == enemy_size::whole && wide_cursor) {
        app.area_check = kPartyAreas + 1;
        app.selUse = BtlEmyAreaIdxGet(app, app.area_check) - app.btl_ply_max;
        return;
    }
    const int idx = first_target(app);
    app.selUse = idx - app.btl_ply_max;
    if (!is_battler(idx)) return;
    const int size = app.btl_chr_size[idx];
    const bool in_the_middle = wide_cursor && size >= enemy_size::block && size <= enemy_size::row;
    app.area_check = static_cast<std::int8_t>(app.btl_chr_area[idx] + in_the_middle);
}

void aim_at_enemies(GameLib& app, int range, CursorKind kind) {
    const int fixed = fixed_place(app, kind);
    if (fixed >= 0) {
        app.area_check = static_cast<std::int8_t>(kPartyAreas + fixed);
        app.selUse = BtlEmyAreaIdxGet(app, app.area_check) - app.btl_ply_max;
    } else {
        aim_at_first_enemy(app);
        snap(app, kind, kPartyAreas, kEnemyColumns);
    }
    BtlTargetSetRange(app, app.area_check, range);
}

}  // namespace

bool is_healing(const GameLib& app) {
    constexpr int kHp = 1;
    if (app.btl_com_dat == command::item) {
        return GDAT::btlItemDataTbl[chosen_item(app)].effects & kHp;
    }
    const int type = skill_row(app.selectSkillIdx).type;
    return type == skill_type::heal || type == skill_type::heal_strike;
}

bool aims_at_nobody(const GameLib& app) { return app.selUse == kNobodyYet; }

void aim_at_nobody(GameLib& app, bool nobody) {
    if (nobody != aims_at_nobody(app)) app.selUse = nobody ? kNobodyYet : 0;
}

CursorKind BtlAtkRangeTyepGet(GameLib& app) {
    const int range = range_of_command(app);
    if (app.btl_com_dat != command::attack) return kind_of_range(range);
    switch (range) {
        case range_code::column:
            return CursorKind::column;
        case range_code::row:
            return CursorKind::row;
        case range_code::block:
            return CursorKind::block;
        default:
            return CursorKind::free;
    }
}

bool IsTargetAreaTate(GameLib& app, int range) {
    const int code = app.btl_com_dat == command::item ? range_of_command(app) : range;
    return code >= 11 && code <= 13;
}

bool IsBtlAtkRangeTypeZen(GameLib& app) {
    const int range = range_of_command(app);
    if (IsBtlSkillUse(app)) return range >= range_code::side && range <= range_code::front;
    return range == range_code::side;
}

void BtlFastTargetSet(GameLib& app, bool enemies, int range) {
    BtlTargetReset(app);
    app.area_check = 0;
    const CursorKind kind = BtlAtkRangeTyepGet(app);
    enemies ? aim_at_enemies(app, range, kind) : aim_at_party(app, range, kind);
    aim_at_nobody(app, !get(app, place::keys_in_use) && !(enemies && app.target_tapped));
}

void BtlFastTargetSet_2(GameLib& app, bool enemies) {
    const int skill = app.selectSkillIdx;
    const int range =
        IsBtlSkillUse(app) ? GetSkillTargetType(app, skill, BtlAttackChrIdxGet(app)) : 0;
    BtlFastTargetSet(app, enemies, range);
}

int BtlSkillTargetChk(const GameLib& app, AreaNo area) {
    const int side = area < kPartyAreas ? 0 : kPartyAreas, place = area - side;
    switch (GetSkillTargetType(app, app.selectSkillIdx, BtlAttackChrIdxGet(app))) {
        case 3:
        case 4:
        case 9:
        case 13:
        case 23:
        case 26:
            return side;
        case 5:
            return side + 12;
        case 6:
            return side + 6;
        case 7:
        case 28:
            return side + place % kPartyColumns;
        case 8:
            return side + own_column(app);
        case 11:
        case 12:
            return side + place - place % kPartyColumns;
        case 15:
        case 27:
            return side + 7;
        case 22:
            return side + own_row(app);
        default:
            return area;
    }
}

bool IsBtlAtkAreaKoteiType(GameLib& app) {
    if (!IsBtlSkillUse(app)) return false;
    const int area = app.area_check, side = area < kPartyAreas ? 0 : kPartyAreas;
    const int place = area - side, own = own_area(app);
    const auto stands = [&](bool right, int otherwise) {
        if (!right) app.area_check = static_cast<std::int8_t>(otherwise);
        return right;
    };
    switch (GetSkillTargetType(app, app.selectSkillIdx, BtlAttackChrIdxGet(app))) {
        case 3:
            return stands(place < GetAreaYMax(area), side);
        case 4:
            return stands(place < 2 * GetAreaYMax(area), side);
        case 5:
            return stands(place >= 12, side + 12);
        case 6:
            return stands(place >= 6 && place < 12, side + 12);
        case 8:
            return stands(area % kPartyColumns == own_column(app), side + own_column(app));
        case 9:
            return stands(place % 3 == 0, side);
        case 13:
            return stands(place < 6 || place >= 12, side);
        case 15:
            return stands((place >= 6 && place < 12) || place % kPartyColumns == 1, side + 4);
        case range_code::neighbours:
            return stands(area == own || IsBtlAreaRinsetu(own, area), own);
        case 22:
            return stands(area / kPartyColumns == own / kPartyColumns, side + own_row(app));
        case 26:
            return stands(place != 4, side);
        case 27:
            return stands(area % 2 == 0, side + 4);
        default:
            return false;
    }
}

BattlerNo first_target(const GameLib& app) {
    if (app.com_set_selUse == -1) return BtlEmyFastAreaTargetGet(app);
    return app.com_set_selUse + app.btl_ply_max;
}

void remember_aim(GameLib& app, BattlerNo enemy, AreaNo area) {
    app.com_set_selUse = enemy - app.btl_ply_max;
    app.com_set_area_check = static_cast<std::int8_t>(area);
}

void forget_aim(GameLib& app) { app.com_set_selUse = app.com_set_area_check = -1; }

}  // namespace seirinki

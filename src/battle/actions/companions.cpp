#include "battle/actions/companions.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <vector>

#include "battle/actions/changes.h"
#include "battle/actions/enemy_calls.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/standing_effects.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "party/roster.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kCallsFour = 999;  ///< the skill that summons four companions at once
constexpr int kMostValue = 32'000;

/// Columns of `hitogataStatusTbl`.
enum CompanionColumn { element, life, atk, def, mnd, mdef, agl, own_skill, height, uses_skill };

/// A free slot and area for a new companion.
struct Vacancy {
    int slot = kNoBattler, area = kNoBattler;
};

/// Whether the summoned companion joins the party's side. For skills 360 and 367 it always does,
/// even if an enemy uses them.
bool joins_party(const GameLib& app, int master) {
    return IsBtlChr(app, master) || app.selectSkillIdx == 360 || app.selectSkillIdx == 367;
}

/// Whether a skill chooses an area for its companion automatically, instead of using the area at
/// which it is aimed.
bool IsBtlRandomHaichiSkill(const GameLib& app) {
    if (app.btl_com_dat == command::item) return false;
    const SkillRow skill = skill_row(app.selectSkillIdx);
    return !IsSupportTypeSkill(app.selectSkillIdx) || skill.param3 > 97 ||
           skill.effect1 == SkillCode::copies_companion;
}

/// Returns a random free area on the party's side. Prefers columns without other battlers, so that
/// the companion isn't hidden behind one.
int draw_party_area(GameLib& app) {
    const auto taken = [&](int area) {
        const int there = BtlAreaChrGet(app, area);
        return there >= 0 && (IsBtlPlayer(app, there) || app.btl_chr_hp[there] > 0);
    };
    std::vector<int> free, alone;
    for (int area = 0; area < kPartyAreas; ++area) {
        const int column = area % kPartyColumns;
        if (column > app.player_max || taken(area)) continue;
        free.push_back(area);
        bool beside = true;
        for (int other = column; other < kPartyAreas; other += kPartyColumns)
            beside = beside && !taken(other);
        if (beside) alone.push_back(area);
    }
    const std::vector<int>& best = alone.empty() ? free : alone;
    return best.empty() ? kNoBattler : best[static_cast<std::size_t>(srnd(app)) % best.size()];
}

Vacancy place_in_party(GameLib& app, int master) {
    const int first = BtlPlayerMaxGet(app);
    if (IsBtlChr(app, master) && !IsBtlRandomHaichiSkill(app)) {
        const int there = BtlAreaChrGet(app, app.area_check);
        if (is_summoned(app, there) && app.btl_chr_hp[there] > 0) {  // replace the old companion
            BtlDeathSet(app, there, Defeat::fallen);
            return {there, app.area_check};
        }
    }
    for (int idx = first; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0) continue;
        const bool drawn = !IsBtlChr(app, master) || IsBtlRandomHaichiSkill(app);
        return {idx, drawn ? draw_party_area(app) : int{app.area_check}};
    }
    return {};
}

Vacancy place_among_enemies(GameLib& app) {
    const int idx = free_enemy_slot(app);
    if (idx == kNoBattler || !IsBtlEmyCanPlaced(app, 0, 1, true)) return {};
    return {idx, BtlEmySetAreaGet(app, 0, 1, std::max<int>(2, app.btl_emy_max))};
}

/// Returns the bonus that the equipment of フォルク gives to companions, in percent.
int gear_bonus(GameLib& app, bool for_hp) {
    constexpr int kFolk = 2;
    const int slot = hen_tairetu_idx_get(app, kFolk);
    if (slot < 0) return 0;
    return soubi_kouka_chk(app, slot, WornEffect::stronger_companions) +
           (for_hp ? soubi_kouka_chk(app, slot, WornEffect::healthier_companions) : 0);
}

int hp_of(GameLib& app, int master, int kind) {
    constexpr int kFixed = 1000;
    const int listed = GDAT::hitogataStatusTbl[kind][life];
    if (listed == 1) return 1;
    if (listed >= kFixed) {
        return BtlHpCalc(listed, GDAT::game_lv_late[get(app, place::difficulty)]);
    }
    const int most =
        std::max(1, BtlHpCalc(app.btl_chr_hp_max[master], GDAT::hitogataStatusTbl[kind][life]));
    return most + BtlHpCalc(most, gear_bonus(app, true));
}

void set_values(GameLib& app, int idx, int master, int kind) {
    const int bonus = IsBtlChr(app, master) ? gear_bonus(app, false) : 0;
    const auto value = [&](int base, CompanionColumn column) {
        const int own = base * GDAT::hitogataStatusTbl[kind][column] / 100;
        const int more = column == agl && !own ? 0 : base * bonus / 100;
        return static_cast<std::int16_t>(std::clamp(own + more, 0, kMostValue));
    };
    app.btl_chr_atk_keep[idx] = value(app.btl_chr_atk[master], atk);
    app.btl_chr_def_keep[idx] = std::max<std::int16_t>(1, value(app.btl_chr_def[master], def));
    app.btl_chr_mnd_keep[idx] = value(app.btl_chr_mnd[master], mnd);
    app.btl_chr_mdef_keep[idx] = value(app.btl_chr_mdef[master], mdef);
    app.btl_chr_agl_keep[idx] = value(app.btl_chr_agl[master], agl);
    BtlChangeParameterClear(app, idx, false);
    const int health = hp_of(app, master, kind), energy = app.btl_chr_sp_write[master];
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx] = health;
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = app.btl_chr_sp_max[idx] = energy;
}

void count_in_party(GameLib& app) {
    --app.btl_chr_death;
    --app.btl_ply_death;
}

void count_as_enemy(GameLib& app, int idx, int kind) {
    const int number = idx - app.btl_ply_max;
    if (idx < app.btl_chr_max) {
        --app.btl_chr_death;
    } else {
        ++app.btl_emy_all_max;
        app.btl_chr_max = static_cast<std::int16_t>(idx + 1);
    }
    ++app.btl_emy_max;
    app.monster_dat_tbl[number] = {0, 0, 100};
    app.btl_emy_no[number] = 0;
    app.btl_emy_name[number] = MSTR::hitogataNameTbl[kind];
    app.btl_emy_zoku[number] = static_cast<std::int8_t>(GDAT::hitogataStatusTbl[kind][element]);
    app.btl_emy_thk[number] = 0;
    forget_predecessor(app, idx);
}

/// Places a companion on the party's side.
void stand(GameLib& app, int idx, int area) {
    const Vec3 place = GetBtlchrPosData(app, area);
    auto& row = app.btl_chr_pos_dat[idx];
    std::copy_n(&place.x, 3, row.begin());
    std::copy_n(app.btl_chr_pos_dat[0].begin() + 3, 3, row.begin() + 3);
    app.btl_chr_pos[idx] = static_cast<std::int16_t>(area / kPartyColumns);
}

/// Adds one companion to the battle. Returns false if there is no room.
bool HitogataSet(GameLib& app, int master, int kind) {
    const bool party = joins_party(app, master);
    const auto [idx, area] = party ? place_in_party(app, master) : place_among_enemies(app);
    if (idx == kNoBattler || area == kNoBattler) return false;
    party ? count_in_party(app) : count_as_enemy(app, idx, kind);

    app.btl_hitogata_idx[idx] = app.btl_chr_img_no[idx] = static_cast<std::int16_t>(kind);
    app.btl_master_idx[idx] = static_cast<std::int16_t>(master);
    app.btl_chr_col_no[idx] = app.btl_chr_size[idx] = app.btl_chr_turn[idx] = 0;
    app.btl_chr_vector[idx] = 0;
    app.btl_chr_lv[idx] = app.btl_chr_lv[master];
    app.btl_chr_area[idx] = static_cast<std::int16_t>(area);
    set_values(app, idx, master, kind);
    app.btl_chr_flg2[idx] = mark2::summoned;
    if (party) {
        stand(app, idx, area);
        app.btl_ply_zoku[idx] = static_cast<std::int8_t>(BtlChrInitZokuGet(app, idx));
        if (IsBtlPlayer(app, master) &&
            soubi_kouka_chk(app, master, WornEffect::companions_act_twice)) {
            app.btl_chr_flg2[idx] |= mark2::two_actions;
        }
    } else {
        BtlEmyAreaDataSet(app, area, idx, 0);
        app.btl_chr_pos[idx] = static_cast<std::int16_t>((area - kPartyAreas) / kEnemyColumns);
    }
    app.isHitogataShoukan[kind] = true;
    app.btl_act_que_time_cnt[idx] = turn_length(app);
    app.btl_act_que_tbl[queue_length(app) - 1] = static_cast<std::int16_t>(idx);
    show_on_battler(app, kEffectCalled, idx);
    app.sys->stage.companion_comes(app, idx, kind, GDAT::hitogataStatusTbl[kind][height]);
    return true;
}

/// Returns the kind of companion that a skill summons. Skills that copy a companion use the kind
/// that is stored for battler 0.
int kind_called(const GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    return row.effect1 == SkillCode::copies_companion ? app.btl_hitogata_idx[0] : row.param1;
}

}  // namespace

void companions_go_along(GameLib& app) {
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (!is_summoned(app, idx) || app.btl_chr_hp[idx] < 1) continue;
        const int kind = app.btl_hitogata_idx[idx];
        app.sys->stage.companion_comes(app, idx, kind, GDAT::hitogataStatusTbl[kind][height]);
    }
}

void companion_comes_on_loan(GameLib& app) {
    const int kind = get(app, lent_companion) - 1;
    if (kind < 0 || is_won_at_once(app)) return;
    set(app, lent_companion, 0);  // restored if the player retries the battle
    for (int master = 0; master < BtlPlayerMaxGet(app); ++master) {
        if (app.btl_chr_hp[master] < 1) continue;
        HitogataSet(app, master, kind);
        return;
    }
}

void BtlHitogataShoukan(GameLib& app) {
    constexpr int kFour[] = {361, 362, 363, 365}, kFourOfAKind = 99;
    const int skill = app.selectSkillIdx, master = acting_battler(app);
    const SkillRow row = skill_row(skill);
    if (row.effect1 != SkillCode::calls_companion && row.effect1 != SkillCode::copies_companion)
        return;
    const int wanted = skill == kCallsFour || row.param3 == kFourOfAKind ? 4 : 1;
    int came = 0;
    while (came < wanted &&
           HitogataSet(app, master, kind_called(app, skill == kCallsFour ? kFour[came] : skill))) {
        ++came;
    }
    BtlActOrderTblSet(app);
    BtlMessageReq2(app,
                   !came                                        ? say::no_room_for_companion
                   : row.effect1 == SkillCode::copies_companion ? say::companion_copied
                                                                : say::companion_called,
                   60);
}

int companion_skill(const GameLib& app, int idx) {
    if (!is_summoned(app, idx)) return -1;
    const auto kind = GDAT::hitogataStatusTbl[app.btl_hitogata_idx[idx]];
    return kind[uses_skill] ? kind[own_skill] : -1;
}

void BtlHitogataSkillSet(GameLib& app) {
    const int actor = acting_battler(app), skill = companion_skill(app, actor);
    if (skill < 0 || (app.btl_chr_flg[actor] & mark::prepared)) return;
    const int range = skill_row(skill).range;
    app.btl_chr_flg[actor] |= mark::prepared;
    app.btl_chr_skill[actor] = static_cast<std::int16_t>(skill);
    app.selectSkillIdx = skill;

    // The companion targets its own side with a helpful skill, and the opposing side with any other
    // skill.
    const bool for_party = IsSupportTypeSkill(skill) == IsBtlChr(app, actor);
    const int first = for_party ? 0 : app.btl_ply_max;
    const int count = for_party ? BtlPlayerMaxGet(app) : app.btl_chr_max - app.btl_ply_max;
    constexpr int kOnItself[] = {1, 2, 17, 18};
    int target = actor;
    if (!std::ranges::count(kOnItself, range)) {
        const int drawn = first + srnd(app) % std::max(1, count);
        target = BtlChangeDeathTarget(app, drawn, Instead::random);
    }
    // For large enemies, aim at the next area instead, because the skill reaches more of their
    // neighbours from there.
    const int size = IsBtlEnemy(app, target) ? int{app.btl_chr_size[target]} : 0;
    const bool large = size >= 1 && size <= 3 && !IsTargetAreaTate(app, range);
    app.btl_chr_skill_tag[actor] =
        static_cast<std::int8_t>(BtlSkillTargetChk(app, app.btl_chr_area[target] + large));
}

}  // namespace seirinki

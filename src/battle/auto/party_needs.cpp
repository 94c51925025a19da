/*
 * Finds which of the party's battlers need a revival, HP or EP, and picks the skill or item that
 * fits. Finding and counting share the same small tests, so they agree on who is low. A battler
 * found here becomes the target of the functions that pick a remedy. These use it as an array
 * index without a check, so callers must stop at -1 first. Remedies are tried in table order until
 * one restores everything that is missing.
 */
#include "battle/auto/party_needs.h"

#include <algorithm>

#include "battle/actions/living_battlers.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "data/tables/auto_battle.h"
#include "data/tables/battle_items.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "party/items.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Whether healing would help a battler. Fallen battlers need a revival instead, and some equipment
/// prevents healing.
bool IsAllowedToHpHeal(const GameLib& app, int idx) {
    return app.btl_chr_hp_write[idx] > 0 && !is_isolated(app, idx) &&
           !soubi_kouka_chk(app, idx, GearEffect::frailty);
}

bool is_low_on_hp(const GameLib& app, int idx, int percent) {
    // The limit is inclusive. A fallen battler with 0 HP would pass this comparison too, so the
    // second test has to exclude it.
    return app.btl_chr_hp_write[idx] <= BtlHpCalc(app.btl_chr_hp_max[idx], percent) &&
           IsAllowedToHpHeal(app, idx);
}

bool is_defeated_member(const GameLib& app, int idx) {
    return app.btl_chr_hp_write[idx] < 1 && !is_isolated(app, idx);
}

bool is_low_on_ep(const GameLib& app, int idx, int percent) {
    // Unlike the HP test, this one ignores isolation and equipment. A living battler with no EP
    // left counts as low.
    return app.btl_chr_hp_write[idx] > 0 &&
           app.btl_chr_sp_write[idx] <= BtlHpCalc(app.btl_chr_sp_max[idx], percent);
}

int percentage(int current, int max) {
    // Rounds down, so 1 of 300 HP gives 0 percent. The 64-bit product can't overflow, and a
    // maximum of 0 gives 0 instead of a division by zero.
    return max > 0 ? static_cast<int>(std::int64_t{current} * 100 / max) : 0;
}

/// Returns the estimated HP that a skill restores, in hundredths of a point.
std::int64_t estimated_healing(const GameLib& app, int skill, int caster, int target) {
    const SkillRow row = skill_row(skill);
    // The power of these skills is a percentage of the target's maximum HP, so the product is
    // already in hundredths: 400 HP at power 30 gives 12000, which is 120 HP. Other skills are
    // estimated in whole points and need the factor 100 to match.
    if (row.effect1 == SkillCode::percent_heal)
        return std::int64_t{app.btl_chr_hp_max[target]} * row.power;
    return std::int64_t{heal_hp_damage_get(app, skill, caster, target)} * 100;
}

bool is_reachable(const GameLib& app, int skill, int caster, int target) {
    const int range = GetSkillTargetType(app, skill, caster);
    if (range == range_code::self) return caster == target;
    return range != range_code::neighbours || are_neighbours(app, caster, target);
}

}  // namespace

int find_defeated_member(const GameLib& app) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (is_defeated_member(app, idx)) return idx;
    }
    return -1;
}

int count_defeated_members(const GameLib& app) {
    int count = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) count += is_defeated_member(app, idx);
    return count;
}

int find_lowest_hp(const GameLib& app, int percent) {
    // Because the search starts at 100, a battler at full HP is never returned, whatever the
    // limit. The comparison below is strict, so the earlier battler wins a tie: with 45, 20 and 20
    // percent and a limit of 50, the second one is returned.
    int found = -1, min_percent = 100;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        const int current_percent = percentage(app.btl_chr_hp_write[idx], app.btl_chr_hp_max[idx]);
        if (current_percent >= min_percent || !is_low_on_hp(app, idx, percent)) continue;
        min_percent = current_percent;
        found = idx;
    }
    return found;
}

int count_low_hp(const GameLib& app, int percent) {
    int count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) count += is_low_on_hp(app, idx, percent);
    return count;
}

int find_lowest_ep(const GameLib& app, int percent) {
    int found = -1, min_percent = 100;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        const int current_percent = percentage(app.btl_chr_sp_write[idx], app.btl_chr_sp_max[idx]);
        if (current_percent >= min_percent || !is_low_on_ep(app, idx, percent)) continue;
        min_percent = current_percent;
        found = idx;
    }
    return found;
}

int count_low_ep(const GameLib& app, int percent) {
    int count = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) count += is_low_on_ep(app, idx, percent);
    return count;
}

int best_heel_skill_get(GameLib& app, const std::vector<int>& skills, int caster, int target,
                        HealingTarget healing_target) {
    const int missing = app.btl_chr_hp_max[target] - app.btl_chr_hp[target];
    int best = -1;
    const auto& candidates = healing_target == HealingTarget::party ? GDAT::zen_hp_heal_skl_tbl
                                                                    : GDAT::hp_heal_skl_tbl_num;
    for (const int skill : candidates) {
        // The table holds candidates for all casters, so keep only those in the caller's list that
        // can be selected now.
        if (!std::ranges::count(skills, skill) || !IsBtlSelectSkillUse(app, skill)) continue;
        if (!is_reachable(app, skill, caster, target)) continue;
        best = skill;
        // Stops at the first skill that is enough, which is the weakest only while the table runs
        // from weak to strong. If 250 HP are missing and the skills restore 100, 300 and 900, the
        // second is chosen. If 1000 are missing, the loop ends with the third.
        if (missing <= estimated_healing(app, skill, caster, target) / 100) break;
    }
    return best;
}

int best_heel_item_get(const GameLib& app, int target, int percent, RestoredPoints points) {
    const bool restores_ep = points == RestoredPoints::ep;
    const auto& single = restores_ep ? GDAT::sp_heal_item_tbl : GDAT::hp_heal_item_tbl;
    const auto& for_party = restores_ep ? GDAT::all_sp_heal_item_tbl : GDAT::all_hp_heal_item_tbl;
    // The percentage matters only for this count, which decides whether an item for the whole
    // party is worth using. The choice among items for one member depends on the missing points
    // alone.
    const int low = restores_ep ? count_low_ep(app, percent) : count_low_hp(app, percent);
    const int missing = restores_ep ? app.btl_chr_sp_max[target] - app.btl_chr_sp_write[target]
                                    : app.btl_chr_hp_max[target] - app.btl_chr_hp[target];
    const auto is_owned = [&](int item) { return item_get(app, item) > 0; };
    int best = -1;
    for (const int item : single) {
        if (!is_owned(item)) continue;
        best = item;
        if (GDAT::btlItemDataTbl[item].amount >= missing) break;
    }
    // Items that heal the whole party are rare. Use them only when no item for a single member is
    // left, and never for one member alone.
    if (best != -1 || low < 2) return best;
    // Takes the first owned item in table order, without comparing its amount with what is
    // missing.
    const auto* party_item = std::ranges::find_if(for_party, is_owned);
    return party_item == for_party.end() ? -1 : *party_item;
}

}  // namespace seirinki

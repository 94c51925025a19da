/*
 * Decides whether a skill or item would change anything for a battler, so that pointless targets
 * can be refused. The one-target check picks the skill or the item rules by the prepared command,
 * and the list check repeats it over the current target list, which therefore has to be filled
 * first. Both sets of rules first turn down battlers by their condition, such as defeated, acting
 * or summoned. They then reduce the action to a `StatusBenefit` and compare it with the battler's
 * current ailments and stat changes. The game state is only read here.
 */
#include "battle/flow/target_effectiveness.h"

#include <algorithm>

#include "battle/actions/attack_elements.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Whether a cure matches the battler's ailment. Its `param1` selects the ailment.
bool matches_ailment(const GameLib& app, const SkillRow& skill, int idx) {
    enum CuredAilment { poison = 1, paralysis = 2 };
    switch (skill.param1) {
        case poison:
            return app.btl_chr_stat[idx] & ailment::any_poison;
        case paralysis:
            return app.btl_chr_stat[idx] & ailment::paralysis;
        default:
            // Any other value names no particular ailment, so the skill isn't held back here.
            return true;
    }
}

/// Returns the states that a skill ends and the stats that it raises, like `item_benefit` does for
/// items. Empty for skills that also heal, because those always have an effect.
StatusBenefit skill_benefit(const SkillRow& skill) {
    using enum SkillCode;
    using namespace ailment;
    struct Row {
        SkillCode effect;
        StatusBenefit benefit;
    };
    // `none` needs its own row: a skill with one listed effect and `none` in the other slot would
    // otherwise count as unlisted and lose its benefit.
    constexpr Row kRows[] = {{none, {}},
                             {ailment_cure, {curable, 0}},
                             {ailment_cure_and_resistance, {curable, 0}},
                             {debuff_removal, {lowered_stats, 0}},
                             {agl_buff, {0, agl_up}},
                             {atk_buff, {0, atk_up}},
                             {def_buff, {0, def_up}},
                             {mnd_buff, {0, mnd_up}},
                             {mdef_buff, {0, mdef_up}},
                             {def_and_mnd_buff, {0, def_up | mnd_up}},
                             {atk_and_mnd_buff, {0, atk_up | mnd_up}},
                             {def_and_mdef_buff, {0, def_up | mdef_up}},
                             {atk_and_agl_buff, {0, atk_up | agl_up}}};
    // An empty result doesn't mean useless: `has_any_effect` takes it as "nothing to check" and
    // answers true.
    if (skill.type != skill_type::strengthen) return {};
    StatusBenefit sum;
    for (const SkillCode effect : {skill.effect1, skill.effect2}) {
        const auto* row = std::ranges::find(kRows, effect, &Row::effect);
        // One unlisted effect discards the whole sum, including what the first effect added. A
        // skill with `atk_buff` and an unlisted effect thus stays usable on a battler whose attack
        // is already at its maximum.
        if (row == std::end(kRows)) return {};
        // The flags of both effects are merged, so `atk_buff` with `ailment_cure` gives {curable,
        // atk_up}, and either part alone is enough later.
        sum.cured_ailments |= row->benefit.cured_ailments;
        sum.raised_stats |= row->benefit.raised_stats;
    }
    return sum;
}

/// Whether a benefit would change anything: a cure only if the battler has the ailment, a raise
/// only if the stat isn't at its maximum yet.
bool has_any_effect(const GameLib& app, int idx, const StatusBenefit& benefit) {
    if (!benefit.cured_ailments && !benefit.raised_stats) return true;
    bool can_raise = false;
    for (int stat = 0; stat < stat_id::count; ++stat) {
        // One stat with room left is enough: for `def_up | mnd_up`, a maxed defence doesn't matter
        // while the other stat can still rise.
        can_raise |= (benefit.raised_stats & stat_change_flags(stat)) &&
                     stat_change(app, idx, stat) < kMaxStatChange;
    }
    return can_raise || (app.btl_chr_stat[idx] & benefit.cured_ailments);
}

bool skill_has_effect(const GameLib& app, int id, int idx) {
    const SkillRow skill = skill_row(id);
    // Has to come before the lookups by index, because -1, an empty place, is a valid target here.
    // An occupied place is accepted only if a summoned companion stands there.
    if (skill.effect1 == SkillCode::companion_summon) return idx == -1 || is_summoned(app, idx);
    if (!is_battler(idx)) return false;
    // These effects lift only the ban on defeated targets; the checks further down still apply.
    const bool can_target_defeated = skill.effect1 == SkillCode::revival ||
                                     skill.effect1 == SkillCode::revival_or_cure ||
                                     skill.effect2 == SkillCode::revival_or_heal;
    if (!IsBtlAliveChr(app, idx) && !can_target_defeated) return false;
    // Only pure revival is refused for the living. The two combined effects pass, since they can
    // also cure or heal.
    if (app.btl_chr_hp[idx] > 0 && skill.effect1 == SkillCode::revival) return false;
    if (IsBtlActiveChr(app, idx) && IsNonMeSkill(id)) return false;
    if (is_summoned(app, idx) && !IsBtlHitogataSkillEffective(id)) return false;
    if (!has_any_effect(app, idx, skill_benefit(skill))) return false;
    return !IsSkillFlgSame(id, SkillCode::poison_or_paralysis_cure) ||
           matches_ailment(app, skill, idx);
}

bool single_item_has_effect(const GameLib& app, int id, const BattleItem& item, int idx) {
    const int effect = GDAT::item_dat_tbl[id].effect;
    // A defeated battler accepts only these two kinds of item.
    if (!IsBtlAliveChr(app, idx) && effect != item_effect::revives &&
        effect != item_effect::refreshes)
        return false;
    if (app.btl_chr_hp[idx] > 0 && effect == item_effect::revives) return false;
    if (is_isolated(app, idx) && effect == item_effect::refreshes) return false;
    return !(item.effects & battle_item_effect::gives_element) || !BtlChrZokuGet(app, idx);
}

bool item_has_effect(const GameLib& app, int id, int idx) {
    using namespace battle_item_effect;
    // One of these flags is enough for a companion, even if the item also does other things.
    constexpr int kForCompanions = restores_hp | cures_ailments | refreshes_half | refreshes;
    if (!is_battler(idx)) return false;
    const BattleItem item = GDAT::btlItemDataTbl[id];
    // Items with a wider range skip these checks, so a defeated or isolated battler doesn't rule
    // them out here.
    if (item.range == range_code::single && !single_item_has_effect(app, id, item, idx))
        return false;
    // Copying the user's own values onto the user would change nothing.
    if (IsBtlActiveChr(app, idx) && (item.effects & copies_user_hp_and_ep)) return false;
    if (is_summoned(app, idx) && !(item.effects & kForCompanions)) return false;
    return has_any_effect(app, idx, item_benefit(item));
}

}  // namespace

bool IsBtlOneTargetKoukaEffective(const GameLib& app, int skill_or_item, int idx) {
    if (IsBtlSkillUse(app)) return skill_has_effect(app, skill_or_item, idx);
    // The same number is a skill or an item id depending on the command. Commands that are
    // neither, such as a normal attack, pass for every battler.
    return app.btl_com_dat != command::item || item_has_effect(app, skill_or_item, idx);
}

bool IsBtlAllTargetKoukaEffective(const GameLib& app, int skill_or_item) {
    const auto targets = app.btl_tag_set_tbl.begin();
    // Only the first `tag_set_idx_max` entries are valid, and an empty list gives false. Entries
    // of -1 must be skipped, because a summoning skill or a normal attack would accept them.
    return std::any_of(targets, targets + app.tag_set_idx_max, [&](int idx) {
        return idx != -1 && IsBtlOneTargetKoukaEffective(app, skill_or_item, idx);
    });
}

bool IsBtlHitogataSkillEffective(int skill) {
    using enum SkillCode;
    constexpr SkillCode kNotForCompanions[] = {agl_buff,
                                               atk_buff,
                                               def_buff,
                                               mnd_buff,
                                               mdef_buff,
                                               multi_stat_buff,
                                               def_or_mdef_buff,
                                               auto_revival,
                                               ep_recovery,
                                               heal_and_cure,
                                               gauge_requirement,
                                               SkillCode::effect_22,
                                               SkillCode::effect_177,
                                               SkillCode::effect_322};
    // A single listed effect rules the skill out, even if its other effect would work on a
    // companion.
    return std::ranges::none_of(kNotForCompanions,
                                [&](SkillCode effect) { return IsSkillFlgSame(skill, effect); });
}

bool IsBtlNonMeUseSkill(const GameLib& app, int id) {
    const int actor = acting_battler(app);
    if (!IsBtlSkillUse(app) || app.area_check != app.btl_chr_area[actor]) return false;
    const SkillRow skill = skill_row(id);
    const bool is_alone = BtlLivingCountGet(app, BattlerGroup::party) == 1;
    // An `immediate_turn` skill counts as misdirected if it has a single target or if the user is
    // the last living party member. With a wider range and others alive, the next check decides.
    if (skill.effect1 == SkillCode::immediate_turn &&
        (skill.range == range_code::single || is_alone))
        return true;
    return IsNonMeSkill(id) && (is_alone || BtlAreaChrGet(app, app.area_check) == actor);
}

bool IsTargetCheckFromBehind(const GameLib& app) {
    // A single target has no order to reverse, so only wider ranges qualify.
    return skill_row(app.selectSkillIdx).range != range_code::single &&
           IsSkillFlgSame(app.selectSkillIdx, SkillCode::push);
}

}  // namespace seirinki

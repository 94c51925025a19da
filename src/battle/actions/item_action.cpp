#include "battle/actions/item_action.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/evasion.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/multi_hit.h"
#include "battle/actions/overkill.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/steal.h"
#include "battle/actions/turn_speed.h"
#include "battle/commands/menu.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/motions.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "effects/battle_effects.h"
#include "effects/skill_visuals.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

using namespace battle_item_effect;

constexpr int kNoWait = 0;  ///< the effect is shown immediately

/// An item that is being used on one target.
struct BattleItemUse {
    GameLib& app;
    int user, target;
    BattleItem item;

    bool has_effect(int effects) const { return item.effects & effects; }
    int gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, user, effect); }
    void show_message(const char* text, int frames) const { BtlMessageReq2(app, text, frames); }
    std::int64_t restore(int kind, std::int64_t amount, int wait = 0) const {
        return BtlDamageReqCtrl(app, target, {.amount = amount, .kind = kind, .wait = wait});
    }
    void restore_hp_and_ep(int percent) const {
        constexpr int kEpDelayFrames = 28;
        const int hp = BtlHpCalc(app.btl_chr_hp_max[target], percent);
        SetOverHealDamUpValue(app, target, restore(damage_kind::hp, hp));
        restore(damage_kind::ep, BtlHpCalc(app.btl_chr_sp_max[target], percent), kEpDelayFrames);
    }
};

/// Whether an item heals by a percentage. The amounts listed here are percentages, and all others
/// are points.
bool is_percentage(int amount) {
    constexpr int kPercentages[] = {25, 30, 40, 50, 70, 100};
    return std::ranges::count(kPercentages, amount) > 0;
}

/// Makes an item count as a skill during the lifetime of this object, then restores the command.
/// The item uses the highest MND in the party, so that its strength doesn't depend on the user.
class ScopedItemSkill {
    GameLib& app_;
    const FieldRestorer<std::int16_t> mnd_;

  public:
    ScopedItemSkill(GameLib& app, int skill)
        : app_(app), mnd_(app.btl_chr_mnd[acting_battler(app)]) {
        const auto mnds = app.btl_chr_mnd.begin();
        app.btl_chr_mnd[acting_battler(app)] = *std::max_element(mnds, mnds + BtlPlayerMaxGet(app));
        app.btl_com_dat = command::energy_skill;
        app.selectSkillIdx = skill;
    }
    ~ScopedItemSkill() {
        app_.btl_com_dat = command::item;
        app_.selectSkillIdx = 0;
    }
    ScopedItemSkill(const ScopedItemSkill&) = delete;
    ScopedItemSkill& operator=(const ScopedItemSkill&) = delete;
};

/// A stat, and the effects of items that raise and lower it.
struct ItemStat {
    int stat, raising_effect, lowering_effect;
};
constexpr ItemStat kItemStats[] = {{stat_id::atk, raises_atk, lowers_atk},
                                   {stat_id::def, raises_def, lowers_def},
                                   {stat_id::agl, raises_agl, lowers_agl},
                                   {stat_id::mnd, raises_mnd, lowers_mnd},
                                   {stat_id::mdef, raises_mdef, lowers_mdef}};

/// Raises and lowers the stats listed in the item's effects, one after another. Both amounts are
/// positive.
void change_stats(const BattleItemUse& use, int raise, int lowering) {
    constexpr int kIntervalFrames = 20;
    int wait = 0;
    const auto change = [&](int stat, int amount) {
        if (amount == 0) return;
        BtlStatusChangeCtrl(use.app, use.target, {.stat = stat, .amount = amount, .wait = wait});
        wait += kIntervalFrames;
    };
    for (const ItemStat& row : kItemStats) {
        if (use.has_effect(row.raising_effect)) change(row.stat, raise);
    }
    for (const ItemStat& row : kItemStats) {
        if (use.has_effect(row.lowering_effect)) change(row.stat, -lowering);
    }
}

/// Revives a target with `amount` percent of its HP. Items that also change stats raise them by
/// `amount2` and lower them by `amount`.
void revive_by_item(const BattleItemUse& use) {
    const int power = use.item.amount, stat_raise = use.item.amount2;
    const bool revives_fully = use.gear_bonus(GearEffect::full_hp_revival);
    const int increased_power = power + power * use.gear_bonus(GearEffect::healing_bonus) / 100;
    const int percent = revives_fully ? 100 : std::min(100, increased_power);
    BtlRevivalSet(use.app, use.target, percent);
    if (revives_fully) BtlAllParameterUpSet(use.app, use.target, kStatStep, kNoWait);
    change_stats(use, stat_raise, power);
}

/// Revives a target and restores its HP and EP. Some items only restore half of both. If the user's
/// equipment strengthens healing or revivals, these items restore all HP, but no EP. Equipment that
/// strengthens revivals also raises the target's stats.
void revive_and_restore(const BattleItemUse& use) {
    constexpr int kEpDelayFrames = 28;
    const bool strengthens_revivals = use.gear_bonus(GearEffect::full_hp_revival);
    int hp_percent = 100, ep_percent = 100;
    if (use.has_effect(refreshes_half)) {
        const bool is_strengthened =
            strengthens_revivals || use.gear_bonus(GearEffect::healing_bonus);
        hp_percent = is_strengthened ? 100 : 50;
        ep_percent = is_strengthened ? 0 : 50;
    }
    BtlRevivalSet(use.app, use.target, hp_percent);
    if (ep_percent) {
        use.restore(damage_kind::ep, BtlHpCalc(use.app.btl_chr_sp_max[use.target], ep_percent),
                    kEpDelayFrames);
    }
    if (strengthens_revivals) BtlAllParameterUpSet(use.app, use.target, kStatStep, kNoWait);
}

void apply_to_defeated(const BattleItemUse& use) {
    if (use.has_effect(revives)) return revive_by_item(use);
    if (use.has_effect(refreshes | refreshes_half)) revive_and_restore(use);
}

void inflict_item_ailment(const BattleItemUse& use) {
    GameLib& app = use.app;
    const int ailment = use.item.amount, chance = use.item.amount2;
    BtlBadStatusSet(app, use.target, ailment, {.chance = chance, .poisoner = use.user});
    const int worsened_count = std::exchange(app.BtlTurnIjouRankUpCount, 0);
    const int delay_percent =
        worsened_count * soubi_kouka_chk(app, kAllMembers, GearEffect::delay_on_severe_ailment);
    if (delay_percent) BtlSoubiKouchokuSet(app, use.target, delay_percent);
}

/// Prepares the target to revive automatically when it dies. If the target already has such a
/// state, the better one is kept.
void prepare_revival(const BattleItemUse& use) {
    GameLib& app = use.app;
    const int idx = use.target, hp_percent = use.item.amount2;
    if (app.btl_chr_rerays_value[idx] >= hp_percent) return;
    app.btl_chr_flg3[idx] &= ~battler_flag3::will_revive_with_full_hp;
    if (is_summoned(app, idx)) {  // companions don't get a prepared revival
        app.btl_chr_flg[idx] &= ~battler_flag::will_revive_partly;
        return;
    }
    app.btl_chr_flg[idx] |= battler_flag::will_revive_partly;
    app.btl_chr_rerays_value[idx] = hp_percent;
}

/// Takes HP or EP from the target, at least 1.
void reduce_hp_or_ep(const BattleItemUse& use, int kind, int amount, int wait, const char* text) {
    BtlDamageReqCtrl(use.app, use.target,
                     {.amount = -std::max(1, amount), .kind = kind, .wait = wait});
    use.show_message(text, 90);
}

/// Sets the target's HP and EP to those of the user, limited to the target's maximum.
void copy_user_hp_and_ep(const BattleItemUse& use) {
    GameLib& app = use.app;
    const int idx = use.target;
    int hp = std::min(app.btl_chr_hp[use.user], app.btl_chr_hp_max[idx]);
    if (soubi_kouka_chk(app, idx, GearEffect::frailty)) hp = std::min(hp, kFrailMaxHp);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = hp;
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] =
        std::min(app.btl_chr_sp[use.user], app.btl_chr_sp_max[idx]);
}

void give_random_element(const BattleItemUse& use) {
    constexpr int kRandomElements = 4;
    if (!IsBtlEnemy(use.app, use.target)) return;
    auto& element = use.app.btl_emy_zoku[use.target - use.app.btl_ply_max];
    if (element) return;  // only works on enemies without an element
    element = static_cast<std::int8_t>(1 + srnd(use.app) % kRandomElements);
    use.show_message(message::element_changed, 90);
}

/// Gives the target a state. In the item data, the state is identified by the effect code of the
/// skill that gives the same state.
void give_state(const BattleItemUse& use) {
    using enum SkillCode;
    constexpr int kTurns = 5;
    GameLib& app = use.app;
    const SkillCode state{use.item.amount};
    const int idx = use.target;
    if (state == auto_revival) return prepare_revival(use);
    if (state == flinch) {
        HirumuSet(app, idx, kNoWait);
        return BtlMessageReq(app, message::flinched_by_noise, {}, 60);
    }
    if (state == energy_skill_block) {
        BtlReflectAndMukouFlgReset(app, idx);
        app.btl_chr_flg[idx] |= battler_flag::blocks_energy;
        BtlStatusCounterSet(app, idx, counter::blocks_energy, kTurns, kTurns);
        return use.show_message(message::ignores_skills_for_a_while, 90);
    }
    int flags = 0;
    if (state == one_time_guard || state == one_time_energy_guard)
        flags |= battler_flag3::energy_immune_once;
    if (state == one_time_guard || state == one_time_physical_guard)
        flags |= battler_flag3::physical_guard_once;
    if (!flags) return;
    BtlReflectAndMukouFlgReset(app, idx);
    app.btl_chr_flg3[idx] |= flags;
    BtlStatusCounterSet(app, idx, counter::guard, kPermanent, kPermanent);
}

constexpr int kAllAilments = 0xa0c00;  ///< value of `amount` for items that cure all ailments

void cure_item_ailments(const BattleItemUse& use) {
    if (use.item.amount == kAllAilments) return BtlIjouReset(use.app, use.target);
    BtlStatusFlgOff(use.app, use.target, use.item.amount);
}

void apply_drop_bonuses(const BattleItemUse& use) {
    GameLib& app = use.app;
    if (app.oneChkKoukaFlg) return;  // applies once per use, regardless of the number of targets
    if (use.has_effect(improves_drops)) {
        app.oneChkKoukaFlg = true;
        app.btlRareDropUpNum += use.item.amount;
        use.show_message(message::rare_drops_likelier, 56);
    }
    if (use.has_effect(guarantees_drops)) {
        app.oneChkKoukaFlg = true;
        app.btl_drop_kakutei_flg = true;
        drop_item_use_time_save(app);  // for later battles: the effect lasts for an hour
        use.show_message(message::drops_are_certain, 56);
    }
}

std::int64_t with_formation_bonus(const BattleItemUse& use, std::int64_t amount) {
    if (!JinkeiKoukaChk(use.app, use.user, Formation::life_save)) return amount;
    return amount + amount * jinkei_kouka_up_chk(use.app, use.user, 50) / 100;
}

/// Returns the HP or EP that a healing item restores: either a percentage of the maximum, or an
/// absolute amount that the user's equipment can increase.
std::int64_t item_heal_amount(const BattleItemUse& use, int max) {
    const int amount = use.item.amount;
    if (is_percentage(amount)) return with_formation_bonus(use, BtlHpCalc(max, amount));
    return with_formation_bonus(
        use, amount + std::int64_t{amount} * use.gear_bonus(GearEffect::healing_bonus) / 100);
}

void restore_hp_by_item(const BattleItemUse& use) {
    const auto amount = item_heal_amount(use, use.app.btl_chr_hp_max[use.target]);
    SetOverHealDamUpValue(use.app, use.target, use.restore(damage_kind::hp, amount));
}

/// Restores EP by `amount`. Some of these items also restore HP by `amount2`. Items that restore a
/// percentage of the EP can also raise AGL by `amount2`.
void restore_ep_by_item(const BattleItemUse& use) {
    constexpr int kEpDelayFrames = 16, kAglDelayFrames = 20;
    GameLib& app = use.app;
    if (use.has_effect(restores_hp))
        use.restore(damage_kind::hp, with_formation_bonus(use, use.item.amount2));
    if (is_summoned(app, use.target)) return;
    use.restore(damage_kind::ep, item_heal_amount(use, app.btl_chr_sp_max[use.target]),
                use.has_effect(restores_hp) ? kEpDelayFrames : 0);
    if (is_percentage(use.item.amount) && use.has_effect(raises_agl)) {
        BtlStatusChangeCtrl(
            app, use.target,
            {.stat = stat_id::agl, .amount = use.item.amount2, .wait = kAglDelayFrames});
    }
}

/// Deals the damage of the skill whose number is the item's `amount`.
void deal_item_damage(const BattleItemUse& use) {
    GameLib& app = use.app;
    const ScopedItemSkill skill(app, use.item.amount);  // until the end of this function
    app.attack_hit_flg = true;
    const std::int64_t damage =
        IsBtlKoukaMukou(app, use.target) ? 0 : BtlSkillDamageGet(app, use.target);
    app.btl_damage_point = BtlDamageReqCtrl_O(app, use.target, {.amount = -damage});
    if (app.btl_damage_point) BtlComboNumAdd(app, use.user);
}

/// Applies all effects of an item to a living target. Each effect interprets `amount` and `amount2`
/// in its own way, for example as the healing, the change of a stat, or the chance of a theft.
void apply_to_living(const BattleItemUse& use) {
    constexpr int kHpLossDelayFrames = 15, kEpLossDelayFrames = 35;
    GameLib& app = use.app;
    const bool is_amount_healing = use.has_effect(restores_hp | restores_ep);
    if (!is_amount_healing) change_stats(use, use.item.amount, use.item.amount);
    if (use.has_effect(inflicts_ailment)) inflict_item_ailment(use);
    if (use.has_effect(gives_state)) give_state(use);
    apply_drop_bonuses(use);
    const int theft_chance = use.item.amount;
    if (use.has_effect(steals) && srnd(app) % 100 < theft_chance) steal_one_item(app, use.target);
    if (use.has_effect(cures_ailments)) cure_item_ailments(use);
    if (use.has_effect(costs_hp)) {
        reduce_hp_or_ep(use, damage_kind::hp,
                        BtlHpCalc(app.btl_chr_hp_max[use.target], use.item.amount2),
                        kHpLossDelayFrames, message::hp_shrank);
    }
    if (use.has_effect(resets_lowered_stats)) BtlBadStatusClear(app, use.target);
    if (use.has_effect(fills_gauge)) use.restore(damage_kind::gauge, use.item.amount);
    if (use.has_effect(refreshes | refreshes_half)) {
        BtlIjouReset(app, use.target);
        const bool restores_half =
            use.has_effect(refreshes_half) && !use.gear_bonus(GearEffect::healing_bonus);
        use.restore_hp_and_ep(restores_half ? 50 : 100);
    }
    if (use.has_effect(copies_user_hp_and_ep)) copy_user_hp_and_ep(use);
    if (use.has_effect(gives_element)) give_random_element(use);
    if (use.has_effect(restores_ep)) {
        restore_ep_by_item(use);
    } else if (use.has_effect(restores_hp)) {
        restore_hp_by_item(use);
    }
    if (use.has_effect(halves_ep)) {
        reduce_hp_or_ep(use, damage_kind::ep, app.btl_chr_sp_write[use.target] / 2,
                        kEpLossDelayFrames, message::mp_halved);
    }
    if (use.has_effect(attacks)) deal_item_damage(use);
    const int percent = use.gear_bonus(GearEffect::haste_for_supported_ally);
    if (percent && IsBtlChr(app, use.target) && use.target != use.user) {
        BtlKasokuSet(app, use.target, percent);
    }
}

constexpr int kThrowFrames = 68;  ///< frames until a thrown item takes effect

void show_item_effect(GameLib& app, int user, int item) {
    constexpr int kSound = 35, kLightFrames = 20;
    if (!IsBtlEffectDrawOk(app)) {
        app.btlCountTime = 0;
        return;
    }
    snd_req_sub(app, kSound, kChannelEffect);
    app.sys->stage.animate_party(app, user, party_motion::magic);
    BtlEffectRequestInit(app, user);
    app.battle_efe_idx = static_cast<std::int16_t>(
        start_skill_effects(app, kFirstItemIndex + item, unique_targets(app), kThrowFrames));
    darken_stage(app, kFirstItemIndex + item);
    app.skl_effect_on = true;
    app.ambient_light_chg_tim = kLightFrames;
}

}  // namespace

StatusBenefit item_benefit(const BattleItem& item) {
    if (item.effects == cures_ailments) {
        int cured_flags = item.amount == kAllAilments ? ailment::curable : item.amount;
        if (cured_flags & ailment::poison) cured_flags |= ailment::severe_poison;
        return {cured_flags, 0};
    }
    for (const ItemStat& row : kItemStats) {
        if (item.effects == row.raising_effect)
            return {0, stat_change_flags(row.stat) & ailment::raised_stats};
    }
    return {0, 0};
}

bool IsBtlItemUseOK(GameLib& app, int item) {
    const BattleItem row = GDAT::btlItemDataTbl[item];
    const auto refuse = [&](int reason) {
        app.skl_use_err_code = reason;
        return false;
    };
    app.skl_use_err_code = 0;
    constexpr int kNotInBattle = -1;
    if (row.usable == kNotInBattle) return refuse(refusal::not_available_now);
    const bool all_alive = BtlLivingCountGet(app, BattlerGroup::members) == BtlPlayerMaxGet(app);
    if (GDAT::item_dat_tbl[item].effect == item_effect::revives && all_alive)
        return refuse(refusal::no_target);
    if ((row.effects & (steals | guarantees_drops)) && drop_item_use_time_chk(app))
        return refuse(refusal::not_available_now);
    return true;
}

void BtlItemUseDataSet(GameLib& app, int list_index, BattleArea area) {
    constexpr int kAttackMessageFrames = 40, kMessageFrames = 10, kUntilCleared = -1;
    const int user = acting_battler(app), item = app.have_item_list[list_index];
    const BattleItem row = GDAT::btlItemDataTbl[item];
    app.itemIdx = list_index;
    app.main_koudou_data[kept_command::current_row][kept_command::command] = menu_command::item;
    app.btl_com_dat = command::item;
    app.btlAction = action::item;
    app.btl_pha = battle_phase::action;
    const int message_frames = IsBtlAtkItem(item) ? kAttackMessageFrames : kMessageFrames;
    BtlMessageReq(app, GetItemName(item), {},
                  IsBtlEffectDrawOk(app) ? message_frames : kUntilCleared);
    item_add(app, item, -1);
    AddItemUseCount(app, item, 1);

    BtlTargetReset(app);
    BtlTargetSetRange(app, area, BtlGetItemTarget(app, user, item));
    BtlEffectWaitSet(app);
    show_item_effect(app, user, item);
    if (!(row.effects & attacks_repeatedly)) return;
    const ScopedItemSkill skill(app, row.amount);  // until the end of this function
    BtlMultiAttackSkillCtrl(app, kThrowFrames);
}

void BtlActionItem(GameLib& app) {
    if (app.btlCountTime || !IsBtlEffectDrawEnd(app)) return;
    const BattleItem item = GDAT::btlItemDataTbl[selected_item(app)];
    app.attack_hit_flg = true;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx == -1) continue;
        app.Attack_Target = idx;
        const BattleItemUse use{app, acting_battler(app), idx, item};
        if (app.btl_chr_hp[idx] < 1) {
            apply_to_defeated(use);
        } else {
            apply_to_living(use);
        }
    }
    app.btl_pha = battle_phase::after_effects;
}

}  // namespace seirinki

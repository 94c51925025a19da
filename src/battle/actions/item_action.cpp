#include "battle/actions/item_action.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/counters.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/evasion.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living.h"
#include "battle/actions/multi_hit.h"
#include "battle/actions/overkill.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/steal.h"
#include "battle/actions/turn_speed.h"
#include "battle/commands/menu.h"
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
#include "effects/skill_looks.h"
#include "party/counters.h"
#include "party/formations.h"
#include "party/items.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// The effects of an item, as bits of `BattleItem::effects`.
enum ItemEffect : int {
    kHp = 0x1,
    kEp = 0x2,
    kState = 0x4,
    kGauge = 0x8,
    kCures = 0x10,
    kManyHits = 0x20,
    kHalvesEp = 0x40,
    kEndsChanges = 0x80,
    kCostsHp = 0x100,
    kRevives = 0x200,
    kAttacks = 0x400,
    kCopiesUser = 0x20000,
    kRareDrops = 0x80000,
    kHalfRefresh = 0x100000,
    kSteals = 0x200000,
    kInflicts = 0x400000,
    kGivesElement = 0x800000,
    kRefreshes = 0x40000000,
    kSureDrops = -0x7fffffff - 1,
};

/// An item that is being used on one target.
struct ItemAction {
    GameLib& app;
    int user, target;
    BattleItem item;

    bool does(int effects) const { return item.effects & effects; }
    int worn(WornEffect effect) const { return soubi_kouka_chk(app, user, effect); }
    void tell(const char* text, int time) const { BtlMessageReq2(app, text, time); }
    std::int64_t heal(int kind, std::int64_t amount, int wait = 0) const {
        return BtlDamageReqCtrl(app, target, {.amount = amount, .kind = kind, .wait = wait});
    }
    void refresh(int percent) const {
        constexpr int kEpLater = 28;
        const int hp = BtlHpCalc(app.btl_chr_hp_max[target], percent);
        SetOverHealDamUpValue(app, target, heal(damage_kind::hp, hp));
        heal(damage_kind::ep, BtlHpCalc(app.btl_chr_sp_max[target], percent), kEpLater);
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
class AsSkill {
    GameLib& app_;
    const UnchangedFields<std::int16_t> mind_;

  public:
    AsSkill(GameLib& app, int skill) : app_(app), mind_(app.btl_chr_mnd[acting_battler(app)]) {
        const auto minds = app.btl_chr_mnd.begin();
        app.btl_chr_mnd[acting_battler(app)] =
            *std::max_element(minds, minds + BtlPlayerMaxGet(app));
        app.btl_com_dat = command::energy_skill;
        app.selectSkillIdx = skill;
    }
    ~AsSkill() {
        app_.btl_com_dat = command::item;
        app_.selectSkillIdx = 0;
    }
    AsSkill(const AsSkill&) = delete;
    AsSkill& operator=(const AsSkill&) = delete;
};

constexpr int kFirstRaise = 0x1000, kFirstLowering = 0x1000000;
/// The stats that items can raise and lower, in the order of their bits.
constexpr int kValues[] = {changing::atk, changing::def, changing::agl, changing::mnd,
                           changing::mdef};

/// Raises and lowers the stats listed in the item's effects, one after another.
void change_values(const ItemAction& use, int raise, int lowering) {
    constexpr int kNext = 20;
    int wait = 0;
    for (const int amount : {raise, -lowering}) {
        int effect = amount > 0 ? kFirstRaise : kFirstLowering;
        for (const int value : kValues) {
            if (amount != 0 && use.does(effect)) {
                BtlStatusChangeCtrl(use.app, use.target,
                                    {.value = value, .amount = amount, .wait = wait});
                wait += kNext;
            }
            effect *= 2;
        }
    }
}

void revive_by_item(const ItemAction& use) {
    const int power = use.item.amount;
    const bool surely = use.worn(WornEffect::revives_wholly);
    const int percent =
        surely ? 100 : std::min(100, power + power * use.worn(WornEffect::heals_more) / 100);
    BtlRevivalSet(use.app, use.target, percent, 0);
    if (surely) BtlAllParameterUpSet(use.app, use.target, kRank, 0);
    change_values(use, use.item.amount2, use.item.amount);
}

/// Revives a target and restores its HP and EP. Some items only restore half of both. If the user's
/// equipment strengthens healing or revivals, these items restore all HP, but no EP.
void refresh_fallen(const ItemAction& use) {
    constexpr int kEpLater = 28;
    const bool half = use.does(kHalfRefresh), surely = use.worn(WornEffect::revives_wholly);
    const bool whole = !half || surely || use.worn(WornEffect::heals_more);
    const int percent = whole ? 100 : 50;
    BtlRevivalSet(use.app, use.target, percent, 0);
    if (!half || !whole) {
        use.heal(damage_kind::ep, BtlHpCalc(use.app.btl_chr_sp_max[use.target], percent), kEpLater);
    }
    if (surely) BtlAllParameterUpSet(use.app, use.target, kRank, 0);
}

void help_fallen(const ItemAction& use) {
    if (use.does(kRevives)) return revive_by_item(use);
    if (use.does(kRefreshes | kHalfRefresh)) refresh_fallen(use);
}

void inflict_by_item(const ItemAction& use) {
    GameLib& app = use.app;
    BtlBadStatusSet(app, use.target, use.item.amount, {.chance = use.item.amount2});
    if (use.item.amount == ailment_no::poison && app.attack_hit_flg) {
        app.btl_poison_set_chr[use.target] = static_cast<std::int16_t>(use.user);
    }
    const int ranks = std::exchange(app.BtlTurnIjouRankUpCount, 0);
    const int delay =
        ranks > 0 ? ranks * soubi_kouka_chk(app, -1, WornEffect::severe_ailments_delay) : 0;
    if (delay) BtlSoubiKouchokuSet(app, use.target, delay);
}

/// Prepares the target to revive automatically when it dies. If the target already has such a
/// state, the better one is kept.
void prepare_revival(const ItemAction& use) {
    GameLib& app = use.app;
    const int idx = use.target, hp = use.item.amount2;
    if (app.btl_chr_rerays_value[idx] >= hp) return;
    app.btl_chr_flg[idx] &= ~mark::revival_ready;
    app.btl_chr_flg3[idx] &= ~mark3::revival_armed;
    if (is_summoned(app, idx)) return;
    app.btl_chr_flg[idx] |= mark::revival_ready;
    app.btl_chr_rerays_value[idx] = hp;
}

/// Takes HP or EP from the target, at least 1.
void take_points(const ItemAction& use, int kind, int points, int wait, const char* text) {
    BtlDamageReqCtrl(use.app, use.target,
                     {.amount = -std::max(1, points), .kind = kind, .wait = wait});
    use.tell(text, 90);
}

/// Sets the target's HP and EP to those of the user, limited to the target's maximum.
void copy_user(const ItemAction& use) {
    GameLib& app = use.app;
    const int idx = use.target;
    int hp = std::min(app.btl_chr_hp[use.user], app.btl_chr_hp_max[idx]);
    if (soubi_kouka_chk(app, idx, WornEffect::frail)) hp = std::min(hp, kFrailHp);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = hp;
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] =
        std::min(app.btl_chr_sp[use.user], app.btl_chr_sp_max[idx]);
}

void give_element(const ItemAction& use) {
    constexpr int kDrawn = 4;
    if (!IsBtlEnemy(use.app, use.target)) return;
    auto& element = use.app.btl_emy_zoku[use.target - use.app.btl_ply_max];
    if (element) return;
    element = static_cast<std::int8_t>(1 + srnd(use.app) % kDrawn);
    use.tell(say::element_changed, 90);
}

/// Gives the target a state. In the item data, the state is identified by the effect code of the
/// skill that gives the same state.
void give_state(const ItemAction& use) {
    using enum SkillCode;
    constexpr int kTurns = 5;
    GameLib& app = use.app;
    const SkillCode state{use.item.amount};
    const int idx = use.target;
    if (state == readies_revival) return prepare_revival(use);
    if (state == flinches) {
        HirumuSet(app, idx, 0);
        return BtlMessageReq(app, say::flinched_by_noise, {}, 60);
    }
    if (state == ignores_energy_skills) {
        BtlReflectAndMukouFlgReset(app, idx);
        app.btl_chr_flg[idx] |= mark::blocks_energy;
        BtlStatusCounterSet(app, idx, counter::blocks_energy, kTurns, kTurns);
        return use.tell(say::ignores_skills_for_a_while, 90);
    }
    int marks = state == guards_once || state == ignores_energy_once ? mark3::no_energy_once : 0;
    if (state == guards_once || state == guards_blow_once) marks |= mark3::blow_guard_once;
    if (!marks) return;
    BtlReflectAndMukouFlgReset(app, idx);
    app.btl_chr_flg3[idx] |= marks;
    BtlStatusCounterSet(app, idx, counter::guard, kForGood, kForGood);
}

constexpr int kEverything = 0xa0c00;  ///< value of `amount` for items that cure all ailments

void cure_by_item(const ItemAction& use) {
    if (use.item.amount == kEverything) return BtlIjouReset(use.app, use.target, false);
    BtlStatusFlgOff(use.app, use.target, use.item.amount);
}

void better_drops(const ItemAction& use) {
    GameLib& app = use.app;
    if (app.oneChkKoukaFlg) return;  // applies once per use, regardless of the number of targets
    if (use.does(kRareDrops)) {
        app.oneChkKoukaFlg = true;
        app.btlRareDropUpNum += use.item.amount;
        use.tell(say::rare_drops_likelier, 56);
    }
    if (!use.does(kSureDrops)) return;
    drop_item_use_time_save(app);
    app.btl_drop_kakutei_flg = app.oneChkKoukaFlg = true;
    use.tell(say::drops_are_certain, 56);
}

std::int64_t with_formation(const ItemAction& use, std::int64_t amount) {
    if (!JinkeiKoukaChk(use.app, use.user, Formation::life_save)) return amount;
    return amount + amount * jinkei_kouka_up_chk(use.app, use.user, 50) / 100;
}

/// Returns the HP or EP that a healing item restores: either a percentage of the maximum, or an
/// absolute amount that the user's equipment can increase.
std::int64_t item_heal(const ItemAction& use, int most) {
    const int amount = use.item.amount;
    if (is_percentage(amount)) return with_formation(use, BtlHpCalc(most, amount));
    return with_formation(use,
                          amount + std::int64_t{amount} * use.worn(WornEffect::heals_more) / 100);
}

void heal(const ItemAction& use) {
    constexpr int kEpLater = 16, kHastens = 0x4000;
    GameLib& app = use.app;
    if (!use.does(kEp)) {
        if (!use.does(kHp)) return;
        const auto amount = item_heal(use, app.btl_chr_hp_max[use.target]);
        SetOverHealDamUpValue(app, use.target, use.heal(damage_kind::hp, amount));
        return;
    }
    if (use.does(kHp)) use.heal(damage_kind::hp, with_formation(use, use.item.amount2));
    if (is_summoned(app, use.target)) return;
    use.heal(damage_kind::ep, item_heal(use, app.btl_chr_sp_max[use.target]),
             use.does(kHp) ? kEpLater : 0);
    if (is_percentage(use.item.amount) && use.does(kHastens)) {
        BtlStatusChangeCtrl(app, use.target,
                            {.value = changing::agl, .amount = use.item.amount2, .wait = 20});
    }
}

void strike_by_item(const ItemAction& use) {
    GameLib& app = use.app;
    const AsSkill skill(app, use.item.amount);
    app.attack_hit_flg = true;
    const std::int64_t damage =
        IsBtlKoukaMukou(app, use.target) ? 0 : BtlSkillDamageGet(app, use.target);
    app.btl_damage_point = BtlDamageReqCtrl_O(app, use.target, {.amount = -damage});
    if (app.btl_damage_point) BtlComboNumAdd(app, use.user);
}

void help_standing(const ItemAction& use) {
    GameLib& app = use.app;
    if (!use.does(kHp | kEp)) change_values(use, use.item.amount, use.item.amount);
    if (use.does(kInflicts)) inflict_by_item(use);
    if (use.does(kState)) give_state(use);
    better_drops(use);
    if (use.does(kSteals) && srnd(app) % 100 < use.item.amount) steal_by_blow(app, use.target);
    if (use.does(kCures)) cure_by_item(use);
    if (use.does(kCostsHp)) {
        take_points(use, damage_kind::hp,
                    BtlHpCalc(app.btl_chr_hp_max[use.target], use.item.amount2), 15,
                    say::hp_shrank);
    }
    if (use.does(kEndsChanges)) BtlBadStatusClear(app, use.target);
    if (use.does(kGauge)) use.heal(damage_kind::gauge, use.item.amount);
    if (use.does(kRefreshes | kHalfRefresh)) {
        BtlIjouReset(app, use.target, false);
        use.refresh(use.does(kHalfRefresh) && !use.worn(WornEffect::heals_more) ? 50 : 100);
    }
    if (use.does(kCopiesUser)) copy_user(use);
    if (use.does(kGivesElement)) give_element(use);
    heal(use);
    if (use.does(kHalvesEp)) {
        take_points(use, damage_kind::ep, app.btl_chr_sp_write[use.target] / 2, 35, say::mp_halved);
    }
    if (use.does(kAttacks)) strike_by_item(use);
    const int percent = use.worn(WornEffect::hastens_helped);
    if (percent && IsBtlChr(app, use.target) && use.target != use.user) {
        BtlKasokuSet(app, use.target, percent);
    }
}

constexpr int kAfterThrow = 68;  ///< frames until a thrown item takes effect

void show_item(GameLib& app, int user, int item) {
    constexpr int kSound = 35, kLightFrames = 20;
    if (!IsBtlEffectDrawOk(app)) {
        app.btlCountTime = 0;
        return;
    }
    snd_req_sub(app, kSound, kChannelEffect);
    app.sys->stage.animate_party(app, user, party_motion::magic);
    BtlEffectRequestInit(app, user);
    app.battle_efe_idx = static_cast<std::int16_t>(
        show_skill(app, kSkillWorks + item, targets_of(app), kAfterThrow));
    darken_for(app, kSkillWorks + item);
    app.skl_effect_on = true;
    app.ambient_light_chg_tim = kLightFrames;
}

}  // namespace

StateHelp help_by_item(const BattleItem& item) {
    if (item.effects == kCures) {
        const int cures = item.amount == kEverything ? ailment::curable : item.amount;
        return {cures & ailment::poison ? cures | ailment::severe_poison : cures, 0};
    }
    int raises = 0, effect = kFirstRaise;
    for (const int value : kValues) {
        if (item.effects == effect) raises = change_bits(value) & ailment::raised;
        effect *= 2;
    }
    return {0, raises};
}

bool IsBtlItemUseOK(GameLib& app, int item) {
    constexpr int kNobodyDown = 3, kNotNow = 4;
    const BattleItem row = GDAT::btlItemDataTbl[item];
    const auto refuse = [&](int reason) {
        app.skl_use_err_code = reason;
        return false;
    };
    app.skl_use_err_code = 0;
    if (row.usable == -1) return refuse(kNotNow);
    const bool nobody_down = BtlLivingCountGet(app, Living::members) == BtlPlayerMaxGet(app);
    if (GDAT::item_dat_tbl[item].effect == item_effect::revives && nobody_down)
        return refuse(kNobodyDown);
    if ((row.effects & (kSteals | kSureDrops)) && drop_item_use_time_chk(app))
        return refuse(kNotNow);
    return true;
}

void BtlItemUseDataSet(GameLib& app, int list_index, AreaNo area) {
    constexpr int kAttackTime = 40, kTime = 10;
    const int user = acting_battler(app), item = app.have_item_list[list_index];
    const BattleItem row = GDAT::btlItemDataTbl[item];
    app.itemIdx = list_index;
    app.main_koudou_data[0][1] = choice::item;
    app.btl_com_dat = command::item;
    app.btlAction = action::item;
    app.btl_pha = battle_phase::action;
    const int time = IsBtlAtkItem(item) ? kAttackTime : kTime;
    BtlMessageReq(app, GetItemName(item), {}, IsBtlEffectDrawOk(app) ? time : -1);
    item_add(app, item, -1);
    AddItemUseCount(app, item, 1);

    BtlTargetReset(app);
    BtlTargetSetRange(app, area, BtlGetItemTarget(app, user, item));
    BtlEffectWaitSet(app);
    show_item(app, user, item);
    if (!(row.effects & kManyHits)) return;
    const AsSkill skill(app, row.amount);
    BtlMultiAttackSkillCtrl(app, kAfterThrow);
}

void BtlActionItem(GameLib& app) {
    if (app.btlCountTime || !IsBtlEffectDrawEnd(app)) return;
    const BattleItem item = GDAT::btlItemDataTbl[chosen_item(app)];
    app.attack_hit_flg = true;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx == -1) continue;
        app.Attack_Target = idx;
        const ItemAction use{app, acting_battler(app), idx, item};
        if (app.btl_chr_hp[idx] < 1) {
            help_fallen(use);
        } else {
            help_standing(use);
        }
    }
    app.btl_pha = battle_phase::action_over;
}

}  // namespace seirinki

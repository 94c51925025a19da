#include "battle/actions/steal.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/flow/battle_series.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/result/drops.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kTiers = 3, kMaxMessages = 36;
enum Tier : int { normal = 0, rare = 1, best = 2 };

/// Which tiers of prizes a skill can steal.
enum StealKind : int {
    normal_unless_lucky = 0,
    rare_or_best = 1,
    only_rare = 2,
    normal_and_rare = 3,
    all = 4,
    rare_then_best = 5
};

/// Which kinds of luck a skill can have.
enum LuckMode : int { no_luck = 0, only_rare_luck = 1, rare_and_best_luck = 2 };

/// The attempts of one action to steal from a target. Each attempt can set `rare_luck` or
/// `best_luck`, which lead to better prizes. They stay set for all further attempts.
struct Theft {
    GameLib& app;
    int target, kind, luck_mode;
    bool rare_luck = false, best_luck = false;

    int enemy_index() const { return target - app.btl_ply_max; }
    int item(int tier) const { return app.monster_dat_tbl[enemy_index()][enemy_row::drop + tier]; }
    bool is_taken(int tier) const { return app.steal_end_chk[enemy_index()][tier]; }
    void mark_as_taken(int tier) const { app.steal_end_chk[enemy_index()][tier] = true; }
    bool has_nothing() const { return item(normal) == -1 && item(rare) == -1 && item(best) == -1; }
    bool is_everything_taken() const {
        return is_taken(normal) && is_taken(rare) && is_taken(best);
    }
};

int roll_percent(GameLib& app) { return srnd(app) % 100; }

/// Rolls whether the thief becomes lucky, which depends on the skill.
void roll_luck(Theft& theft) {
    constexpr int kBestLuckChance = 15, kRareLuckChance = 25;
    if (theft.luck_mode == rare_and_best_luck && roll_percent(theft.app) < kBestLuckChance) {
        theft.best_luck = true;
    } else if (theft.luck_mode != no_luck && roll_percent(theft.app) < kRareLuckChance) {
        theft.rare_luck = true;
    }
}

/// Rolls which tier of prize an attempt tries to steal.
Tier roll_tier(Theft& theft, int attempt) {
    GameLib& app = theft.app;
    const int roll = roll_percent(app);
    roll_luck(theft);
    const bool is_lucky = theft.best_luck || theft.rare_luck;
    switch (theft.kind) {
        case only_rare:
            return rare;
        case normal_and_rare:
            return attempt == 0 ? normal : rare;
        case all:
            return static_cast<Tier>(std::min<int>(attempt, best));
        case rare_then_best:
            return attempt == 0 ? rare : best;
        default:  // the other kinds depend on luck
            break;
    }
    if (is_lucky) return theft.best_luck ? best : rare;
    if (theft.kind <= normal_unless_lucky) return normal;
    constexpr int kRareChance = 80;
    if (theft.kind == rare_or_best) return roll_percent(app) < kRareChance ? rare : best;
    constexpr int kNormalChance = 80, kNormalOrRareChance = 95;  // for all higher kinds
    if (roll < kNormalChance) return normal;
    return roll < kNormalOrRareChance ? rare : best;
}

void add_message(GameLib& app, std::string text) {
    app.steal_msg[app.steal_msg_idx++] = std::move(text);
}

/// Adds a message for a failed attempt. `has_nothing` is whether there is nothing left to steal.
void fail_theft(const Theft& theft, bool has_nothing) {
    theft.app.StealHitFlg = false;
    const auto& sentence = has_nothing ? message::nothing_to_steal : message::stealing_failed;
    add_message(theft.app, sentence(BtlChrNameGet(theft.app, theft.target)));
}

/// Puts a stolen item into the bag. Returns its name, or an empty string if there was no room.
std::string add_to_bag(const Theft& theft, int item, int tier) {
    GameLib& app = theft.app;
    if (!IsWeapon(item) && !IsArmor(item)) {
        if (bag_room(app, item) == 0) return {};
        item_add(app, item, 1);
        return std::string(GetItemName(item));
    }
    const int slot = add_found_gear(app, {.item = item,
                                          .enemy_level = app.btl_chr_lv[theft.target],
                                          .tier = tier,
                                          .finder_slot = acting_battler(app)});
    if (slot < 0) return {};
    return gear_name(app, gear_kind(item), slot, NameMarkup::plain);
}

void steal_item(const Theft& theft, int tier) {
    GameLib& app = theft.app;
    const int item = theft.item(tier);
    theft.mark_as_taken(tier);
    show_battler_effect(app, BtlDropItemEffectNoGet(item, tier), theft.target,
                        {.blocks_battle = false});
    app.StealHitFlg = true;
    const std::string name = add_to_bag(theft, item, tier);
    add_message(
        app, name.empty() ? message::no_room_for_stolen(GetItemName(item)) : message::stolen(name));
}

void attempt_theft(Theft& theft, int attempt, int chance) {
    GameLib& app = theft.app;
    // Nothing can be stolen from monsters that were lured with star stones. The star stones are
    // only deducted after a victory, so the player could steal from the monsters and flee without
    // paying.
    const bool can_be_robbed = !is_summoned(app, theft.target) && !active_lure_price(app);
    if (!can_be_robbed || theft.is_everything_taken()) return fail_theft(theft, true);
    if (roll_percent(app) >= chance) {
        if (theft.has_nothing()) {
            for (int tier = 0; tier < kTiers; ++tier) theft.mark_as_taken(tier);
        }
        return fail_theft(theft, theft.has_nothing());
    }
    const Tier tier = roll_tier(theft, attempt);
    if (!theft.is_taken(tier) && theft.item(tier) != -1) return steal_item(theft, tier);
    // These kinds try each tier once, so a failure means that the tier has nothing left.
    const bool has_fixed_tier = theft.kind == normal_and_rare || theft.kind == all;
    fail_theft(theft, has_fixed_tier || theft.has_nothing());
}

int attempt_count(const SkillRow& skill, int kind) {
    if (skill.type == skill_type::multi_strike) return skill.param1;
    if (kind == all) return 3;
    return kind == normal_and_rare ? 2 : 1;
}

}  // namespace

void BtlSkillStealSet(GameLib& app, int target, int chance) {
    constexpr int kAlwaysSucceeds = 99;
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const bool is_multi_strike = skill.type == skill_type::multi_strike;
    const bool gets_better_loot =
        roll_percent(app) <
        soubi_kouka_chk(app, acting_battler(app), GearEffect::rare_or_best_steal_chance);
    // The first parameter is the number of attempts for a skill with several hits, and the luck
    // mode for all others. The second one is the kind of theft.
    const int luck_mode = is_multi_strike ? no_luck : skill.param1;
    const int kind = gets_better_loot ? rare_or_best : skill.param2;
    if (skill.param3 == kAlwaysSucceeds || kind == normal_and_rare || kind == all) chance = 100;
    Theft theft{app, target, kind, luck_mode};
    if (!IsBtlEnemy(app, target)) return;
    for (int i = 0; i < attempt_count(skill, kind); ++i) {
        if (app.steal_msg_idx >= kMaxMessages) return;
        attempt_theft(theft, i, chance);
    }
}

void steal_one_item(GameLib& app, int target) {
    constexpr int kChance = 100;
    const int previous_skill = std::exchange(app.selectSkillIdx, special_skill::theft);
    BtlSkillStealSet(app, target, kChance);
    app.selectSkillIdx = previous_skill;
}

}  // namespace seirinki

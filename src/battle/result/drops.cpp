#include "battle/result/drops.h"

#include <algorithm>

#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "common/notify.h"
#include "common/random.h"
#include "data/tables/difficulty.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "messages/party.h"
#include "party/boosts.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/new_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum Tier : int { none = -1, normal = 0, rare = 1, best = 2 };

constexpr int kMaxDrops = 54;
constexpr int kNoEnemyLevel = 0;  ///< for won items that weren't dropped by an enemy

/// A fallen enemy, and the battler that defeated it.
struct DefeatedEnemy {
    GameLib& app;
    int idx, actor;

    int drop(int tier) const {
        return app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::drop + tier];
    }
    bool has_drop(int tier) const { return drop(tier) != -1; }
    /// Returns `tier` if the enemy has such a drop, otherwise `none`.
    Tier tier_if_available(Tier tier) const { return has_drop(tier) ? tier : none; }
    bool is_gear(int tier) const { return IsWeapon(drop(tier)) || IsArmor(drop(tier)); }
    int roll() const { return srnd(app) % 100; }
    int party_gear_bonus(GearEffect effect) const {
        return soubi_kouka_chk(app, kAllMembers, effect);
    }
    bool has_flag(int flag) const { return app.btl_chr_flg2[idx] & flag; }
};

/// Gives the drops of a story battle to the party: always the rare one, and from the difficulty
/// `kHard` on also the usual one. Returns false if there are none.
bool add_story_drops(const DefeatedEnemy& enemy) {
    const bool drops_rare = enemy.has_drop(rare);
    const bool drops_normal = get(enemy.app, saved::difficulty) >= kHard && enemy.has_drop(normal);
    if (drops_rare) BtlEmyItemDropSet(enemy.app, enemy.idx, rare);
    const bool is_second = drops_rare;
    if (drops_normal) BtlEmyItemDropSet(enemy.app, enemy.idx, normal, is_second);
    return drops_rare || drops_normal;
}

/// Picks a drop at random, based on the party's equipment and items that make certain drops more
/// likely.
Tier roll_by_party_gear(const DefeatedEnemy& enemy) {
    constexpr int kRareShare = 80;  // of the drops that are rare or best, in percent
    if (enemy.roll() < enemy.party_gear_bonus(GearEffect::rare_or_best_drop_chance)) {
        const Tier tier = enemy.tier_if_available(enemy.roll() < kRareShare ? rare : best);
        if (tier != none) return tier;
    }
    if (enemy.roll() < enemy.party_gear_bonus(GearEffect::best_drop_chance) && enemy.has_drop(best))
        return best;
    if (enemy.roll() < enemy.party_gear_bonus(GearEffect::rare_drop_chance) && enemy.has_drop(rare))
        return rare;
    return enemy.roll() < enemy.app.btlRareDropUpNum ? enemy.tier_if_available(rare) : none;
}

/// Returns the probability, in percent, that the battler who defeated the enemy wins a drop through
/// its own equipment, skill or formation.
int actor_drop_chance(const DefeatedEnemy& enemy) {
    constexpr int kFormationBonus = 50;
    GameLib& app = enemy.app;
    if (app.btl_drop_kakutei_flg) return 100;
    const SkillRow skill = skill_row(app.selectSkillIdx);
    int chance = soubi_kouka_chk(app, enemy.actor, GearEffect::drop_chance);
    if (skill.effect1 == SkillCode::drop_chance) chance += skill.param3;
    if (JinkeiKoukaChk(app, enemy.actor, Formation::power_steal))
        chance += jinkei_kouka_up_chk(app, enemy.actor, kFormationBonus);
    return chance;
}

Tier roll_by_actor(const DefeatedEnemy& enemy) {
    if (enemy.roll() >= actor_drop_chance(enemy)) return none;
    constexpr int kNormalLimit = 70, kRareLimit = 95;
    const int roll = enemy.roll();
    if (roll < kNormalLimit && enemy.has_drop(normal)) return normal;
    if (roll < kRareLimit && enemy.has_drop(rare)) return rare;
    return enemy.has_drop(best) ? best : enemy.tier_if_available(rare);
}

/// Picks a drop at random with the probabilities that apply to every enemy. An enemy that was hit
/// again after it had fallen drops something more often.
Tier roll_by_base_chance(const DefeatedEnemy& enemy) {
    constexpr int kBaseChance = 20, kRareRollChance = 50;
    GameLib& app = enemy.app;
    const int overkill_hits =
        std::max(0, app.over_kill_num[enemy.idx] - 1);  // without the deadly hit
    const int chance =
        CheatValueGet(app, Cheat::drops) * kBaseChance / 100 + kBaseChance + overkill_hits;
    if (enemy.roll() >= chance) return none;
    const DropChance row = GDAT::btl_drop_rnd_tbl[get(app, saved::difficulty)];
    const bool is_rare_roll = enemy.roll() < kRareRollChance;
    const int roll = enemy.roll(), bonus = CheatValueGet(app, Cheat::rare_drops);
    if (is_rare_roll) return roll < bonus + row.rare ? enemy.tier_if_available(rare) : none;
    return enemy.tier_if_available(roll < bonus + row.super_rare ? best : normal);
}

/// Probabilities with which an enemy drops its weapons and armour, in percent.
struct GearDropChances {
    int normal = 10, rare, best;
};
GearDropChances gear_drop_chances(const DefeatedEnemy& enemy) {
    const bool is_rapid = enemy.has_flag(battler_flag2::rapid_variant),
               is_large = enemy.has_flag(battler_flag2::large_variant);
    if (is_rapid && is_large) return {.rare = 19, .best = 9};
    if (is_large) return {.rare = 9, .best = 4};
    if (is_rapid) return {.rare = 7, .best = 3};
    return {.rare = 3, .best = 1};
}

/// Picks a weapon or armour from the enemy's drops at random.
Tier roll_gear_drop(const DefeatedEnemy& enemy) {
    const GearDropChances chances = gear_drop_chances(enemy);
    if (enemy.is_gear(best) && enemy.roll() < chances.best) return best;
    if (enemy.is_gear(rare) && enemy.roll() < chances.rare) return rare;
    return enemy.is_gear(normal) && enemy.roll() < chances.normal ? normal : none;
}

Tier roll_normal_battle_drop(const DefeatedEnemy& enemy) {
    constexpr int kRareChance = 85;
    if (enemy.app.isRareDrop) {
        const bool is_rare = enemy.has_drop(rare) && enemy.roll() < kRareChance;
        return is_rare ? rare : enemy.tier_if_available(best);
    }
    for (const auto roll_drop : {roll_by_party_gear, roll_by_actor, roll_by_base_chance}) {
        if (const Tier tier = roll_drop(enemy); tier != none) return tier;
    }
    return none;
}

/// Adds an item to the list of items won in this battle (`getItem`). Returns false if the list is
/// full.
bool append_won_item(GameLib& app, int item, int enemy_level, int tier) {
    const auto entry = static_cast<std::size_t>(app.get_item_cnt);
    if (entry >= app.getItem.size()) return false;
    app.getItem[entry] = static_cast<std::int16_t>(item);
    app.getItemCount[entry] = 1;
    app.getItemEmyLv[entry] = static_cast<std::int16_t>(enemy_level);
    app.getItemRareLv[entry] = static_cast<std::int16_t>(tier);
    app.getItemKillChrIdx[entry] = static_cast<std::int16_t>(acting_battler(app));
    app.getWepSetIdx[entry] = app.getAmrSetIdx[entry] = -1;
    app.isGetItemEfeLoad[entry] = false;
    ++app.get_item_cnt;
    return true;
}

/// Puts an item from the list of won items into the bag. If there is no room, sets the item's count
/// in the list to 0.
void put_item_in_bag(GameLib& app, int entry) {
    const int item = app.getItem[entry];
    if (item >= 0 && bag_room(app, item) > 0) {
        item_add(app, item, 1);
    } else {
        app.getItemCount[entry] = 0;
    }
}

}  // namespace

void BtlEmyDropItemSet(GameLib& app, int idx) {
    constexpr int kNoDrops[] = {kFinalBattleGroup, kPracticeGroup};
    const int group = get(app, saved::monster_group);
    if (app.get_item_cnt >= kMaxDrops || get(app, saved::arena_battle)) return;
    if (std::ranges::count(kNoDrops, group)) return;
    const DefeatedEnemy enemy{app, idx, acting_battler(app)};
    if (!app.normalBtlMode && add_story_drops(enemy)) return;
    Tier tier = app.normalBtlMode ? roll_normal_battle_drop(enemy) : none;
    if (tier == none) tier = roll_gear_drop(enemy);
    if (tier != none) BtlEmyItemDropSet(app, idx, tier);
}

void BtlEmyItemDropSet(GameLib& app, int idx, int tier, bool is_second) {
    // Between two drops: the distance in hundredths of a unit, and the frames.
    constexpr int kSecondOffset = 38, kSecondDelay = 15;
    const int item = app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::drop + tier];
    const int rate = GDAT::lv_rate_tbl[get(app, saved::difficulty)];
    if (!append_won_item(app, item, app.btl_chr_lv[idx] * rate / 100, tier)) return;
    const auto entry = app.get_item_cnt - 1;
    app.isGetItemEfeLoad[entry] = true;  // it is shown on the ground, see view/dropped_items.h
    app.getItemEfeArea[entry] = {app.btl_chr_area[idx], 0};
    show_battler_effect(app, BtlDropItemEffectNoGet(item, tier), idx,
                        {.wait = is_second ? kSecondDelay : 0,
                         .left_offset = is_second ? -kSecondOffset : 0,
                         .blocks_battle = false});
}

void add_won_item(GameLib& app, int item) {
    if (append_won_item(app, item, kNoEnemyLevel, normal))
        put_item_in_bag(app, app.get_item_cnt - 1);
}

void list_won_star_stone(GameLib& app) {
    append_won_item(app, item_id::one_star_stone, kNoEnemyLevel, normal);
}

void DropItemPack(GameLib& app) {
    app.getItem_pack_cnt = 0;
    for (int entry = 0; entry < app.get_item_cnt; ++entry) {
        const int item = app.getItem[entry];
        const auto begin = app.getItem_pack.begin(), end = begin + app.getItem_pack_cnt;
        const bool is_gear = IsWeapon(item) || IsArmor(item);  // always a stack of its own
        const auto stack = is_gear ? end : std::find(begin, end, item);
        const auto index = stack - begin;
        if (stack != end) {
            app.getItem_pack_num[index] += app.getItemCount[entry];
            continue;
        }
        app.getItem_pack[index] = item;
        app.getItem_pack_num[index] = app.getItemCount[entry];
        app.getItem_pack_idx[index] = static_cast<std::int16_t>(entry);
        ++app.getItem_pack_cnt;
    }
}

void collect_drops(GameLib& app) {
    for (int entry = 0; entry < app.get_item_cnt; ++entry) {
        const int item = app.getItem[entry];
        if (!IsWeapon(item) && !IsArmor(item)) {
            put_item_in_bag(app, entry);
            continue;
        }
        const int position = add_found_gear(app, {.item = item,
                                                  .enemy_level = app.getItemEmyLv[entry],
                                                  .tier = app.getItemRareLv[entry],
                                                  .finder_slot = app.getItemKillChrIdx[entry]});
        auto& positions = IsWeapon(item) ? app.getWepSetIdx : app.getAmrSetIdx;
        positions[entry] = static_cast<std::int16_t>(position);
    }
}

int add_found_gear(GameLib& app, const FoundGear& gear) {
    const bool is_member = gear.finder_slot >= 0 && IsBtlPlayer(app, gear.finder_slot);
    const int level = random_gear_level(app, {.item = gear.item,
                                              .enemy_level = gear.enemy_level,
                                              .rarity = gear.tier,
                                              .finder_slot = is_member ? gear.finder_slot : -1});
    // A story battle that was won can't be repeated, so if the bag is full, its drops are kept
    // until there is room.
    const WhenFull full = app.normalBtlMode ? WhenFull::reject : WhenFull::defer;
    const int position = add_new_gear(app, gear_kind(gear.item), gear.item, {&level, 1}, full);
    if (position < 0 && full == WhenFull::reject)
        notify_req(app, message::no_room_for_drop,
                   gear_name(gear.item, level, 0, NameMarkup::plain), NoticeTime::brief);
    return position;
}

}  // namespace seirinki

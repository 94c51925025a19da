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
#include "party/boosts.h"
#include "party/formations.h"
#include "party/found_gear.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/worn.h"
#include "say/party.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum Tier : int { none = -1, normal = 0, rare = 1, best = 2 };

constexpr int kMostDrops = 53;

/// A fallen enemy, and the battler that defeated it.
struct Fallen {
    GameLib& app;
    int idx, actor;

    int item(int tier) const {
        return app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::drop + tier];
    }
    bool has(int tier) const { return item(tier) != -1; }
    /// Returns `tier` if the enemy has such a drop, otherwise `none`.
    Tier if_any(Tier tier) const { return has(tier) ? tier : none; }
    bool is_gear(int tier) const { return IsWeapon(item(tier)) || IsArmor(item(tier)); }
    int roll() const { return srnd(app) % 100; }
    int party_worn(WornEffect effect) const { return soubi_kouka_chk(app, -1, effect); }
    bool is_marked(int variant) const { return app.btl_chr_flg2[idx] & variant; }
};

/// Gives the drops of a story battle to the party: always the rare one, and from the difficulty
/// `kHard` on also the usual one. Returns false if there are none.
bool drop_for_story(const Fallen& it) {
    const bool both = get(it.app, place::difficulty) >= kHard && it.has(normal);
    if (it.has(rare)) BtlEmyItemDropSet(it.app, it.idx, rare);
    if (both) BtlEmyItemDropSet(it.app, it.idx, normal, it.has(rare));
    return both || it.has(rare);
}

/// Picks a drop at random, based on the party's equipment and items that make certain drops more
/// likely.
Tier draw_by_equipment(const Fallen& it) {
    if (it.roll() < it.party_worn(WornEffect::more_rare_or_best_drops)) {
        const Tier tier = it.if_any(it.roll() < 80 ? rare : best);
        if (tier != none) return tier;
    }
    if (it.roll() < it.party_worn(WornEffect::more_best_drops) && it.has(best)) return best;
    if (it.roll() < it.party_worn(WornEffect::more_rare_drops) && it.has(rare)) return rare;
    return it.roll() < it.app.btlRareDropUpNum ? it.if_any(rare) : none;
}

/// Returns the probability, in percent, that the battler who defeated the enemy wins a drop through
/// its own equipment, skill or formation.
int actor_chance(const Fallen& it) {
    GameLib& app = it.app;
    if (app.btl_drop_kakutei_flg) return 100;
    const SkillRow skill = skill_row(app.selectSkillIdx);
    int chance = soubi_kouka_chk(app, it.actor, WornEffect::more_drops);
    if (skill.effect1 == SkillCode::more_drops) chance += skill.param3;
    if (JinkeiKoukaChk(app, it.actor, Formation::power_steal))
        chance += jinkei_kouka_up_chk(app, it.actor, 50);
    return chance;
}

Tier draw_by_actor(const Fallen& it) {
    if (it.roll() >= actor_chance(it)) return none;
    const int luck = it.roll();
    if (luck <= 69 && it.has(normal)) return normal;
    if (luck <= 94 && it.has(rare)) return rare;
    return it.has(best) ? best : it.if_any(rare);
}

/// Picks a drop at random with the probabilities that apply to every enemy. An enemy that was hit
/// again after it had fallen drops something more often.
Tier draw_by_chance(const Fallen& it) {
    constexpr int kBase = 20;
    GameLib& app = it.app;
    const int beyond = std::max(0, app.over_kill_num[it.idx] - 1);
    const int chance = CheatValueGet(app, Cheat::drops) * kBase / 100 + kBase + beyond;
    if (it.roll() >= chance) return none;
    const DropChance row = GDAT::btl_drop_rnd_tbl[get(app, place::difficulty)];
    const bool tries_rare = it.roll() < 50;
    const int luck = it.roll(), more = CheatValueGet(app, Cheat::rare_drops);
    if (tries_rare) return luck < more + row.rare ? it.if_any(rare) : none;
    return it.if_any(luck < more + row.super_rare ? best : normal);
}

/// Picks a weapon or armour from the enemy's drops at random. Enemies drop these occasionally,
/// stronger variants more often.
Tier draw_gear(const Fallen& it) {
    const bool swift = it.is_marked(mark2::rapid), large = it.is_marked(mark2::large);
    const int best_chance = swift && large ? 9 : large ? 4 : swift ? 3 : 1;
    const int rare_chance = 3 + (swift && large ? 16 : large ? 6 : swift ? 4 : 0);
    if (it.is_gear(best) && it.roll() < best_chance) return best;
    if (it.is_gear(rare) && it.roll() < rare_chance) return rare;
    return it.is_gear(normal) && it.roll() < 10 ? normal : none;
}

Tier draw_usual(const Fallen& it) {
    if (it.app.isRareDrop) return it.has(rare) && it.roll() < 85 ? rare : it.if_any(best);
    for (const auto draw : {draw_by_equipment, draw_by_actor, draw_by_chance}) {
        if (const Tier tier = draw(it); tier != none) return tier;
    }
    return none;
}

/// Adds an item to the list of items won in this battle (`getItem`). Returns false if the list is
/// full.
bool append(GameLib& app, int item, int level, int tier) {
    const auto entry = static_cast<std::size_t>(app.get_item_cnt);
    if (entry >= app.getItem.size()) return false;
    app.getItem[entry] = static_cast<std::int16_t>(item);
    app.getItemCount[entry] = 1;
    app.getItemEmyLv[entry] = static_cast<std::int16_t>(level);
    app.getItemRareLv[entry] = static_cast<std::int16_t>(tier);
    app.getItemKillChrIdx[entry] = static_cast<std::int16_t>(acting_battler(app));
    app.getWepSetIdx[entry] = app.getAmrSetIdx[entry] = -1;
    app.isGetItemEfeLoad[entry] = false;
    ++app.get_item_cnt;
    return true;
}

/// Puts an item from the list of won items into the bag. If there is no room, sets the item's count
/// in the list to 0.
void take_item(GameLib& app, int entry) {
    const int item = app.getItem[entry];
    if (item >= 0 && room_in_bag(app, item) > 0) {
        item_add(app, item, 1);
    } else {
        app.getItemCount[entry] = 0;
    }
}

}  // namespace

void BtlEmyDropItemSet(GameLib& app, int idx) {
    constexpr int kNoDrops[] = {kLastBattle, kPractice};
    const int group = get(app, place::monster_group);
    if (app.get_item_cnt > kMostDrops || get(app, place::arena_battle)) return;
    if (std::ranges::count(kNoDrops, group)) return;
    const Fallen it{app, idx, acting_battler(app)};
    if (!app.normalBtlMode && drop_for_story(it)) return;
    Tier tier = app.normalBtlMode ? draw_usual(it) : none;
    if (tier == none) tier = draw_gear(it);
    if (tier != none) BtlEmyItemDropSet(app, idx, tier);
}

void BtlEmyItemDropSet(GameLib& app, int idx, int tier, bool second) {
    // Between two drops: the distance in hundredths of a unit, and the frames.
    constexpr int kAside = 38, kAfterFirst = 15;
    const int item = app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::drop + tier];
    const int rate = GDAT::lv_rate_tbl[get(app, place::difficulty)];
    if (!append(app, item, app.btl_chr_lv[idx] * rate / 100, tier)) return;
    const auto entry = app.get_item_cnt - 1;
    app.isGetItemEfeLoad[entry] = true;  // it is shown on the ground, see view/dropped.h
    app.getItemEfeArea[entry] = {app.btl_chr_area[idx], 0};
    show_on_battler(
        app, BtlDropItemEffectNoGet(item, tier), idx,
        {.wait = second ? kAfterFirst : 0, .aside = second ? -kAside : 0, .waits = false});
}

void add_won_item(GameLib& app, int item) {
    if (append(app, item, 0, normal)) take_item(app, app.get_item_cnt - 1);
}

void show_won_stone(GameLib& app) { append(app, thing::one_star_stone, 0, normal); }

void DropItemPack(GameLib& app) {
    app.getItem_pack_cnt = 0;
    for (int entry = 0; entry < app.get_item_cnt; ++entry) {
        const int item = app.getItem[entry];
        const auto begin = app.getItem_pack.begin(), end = begin + app.getItem_pack_cnt;
        const auto stack = IsWeapon(item) || IsArmor(item) ? end : std::find(begin, end, item);
        const auto place = stack - begin;
        if (stack != end) {
            app.getItem_pack_num[place] += app.getItemCount[entry];
            continue;
        }
        app.getItem_pack[place] = item;
        app.getItem_pack_num[place] = app.getItemCount[entry];
        app.getItem_pack_idx[place] = static_cast<std::int16_t>(entry);
        ++app.getItem_pack_cnt;
    }
}

void take_drops(GameLib& app) {
    for (int entry = 0; entry < app.get_item_cnt; ++entry) {
        const int item = app.getItem[entry];
        if (!IsWeapon(item) && !IsArmor(item)) {
            take_item(app, entry);
            continue;
        }
        const int position =
            add_found_piece(app, {item, app.getItemEmyLv[entry], app.getItemRareLv[entry],
                                  app.getItemKillChrIdx[entry]});
        auto& positions = IsWeapon(item) ? app.getWepSetIdx : app.getAmrSetIdx;
        positions[entry] = static_cast<std::int16_t>(position);
    }
}

int add_found_piece(GameLib& app, const FoundPiece& piece) {
    const bool member = piece.finder >= 0 && IsBtlPlayer(app, piece.finder);
    const int level = found_level(app, {.item = piece.item,
                                        .enemy_level = piece.level,
                                        .rarity = piece.tier,
                                        .finder = member ? piece.finder : -1});
    // A story battle that was won can't be repeated, so if the bag is full, its drops are kept
    // until there is room.
    const WhenFull full = app.normalBtlMode ? WhenFull::refuses : WhenFull::lets_wait;
    const int position = add_new_gear(app, gear_of(piece.item), piece.item, {&level, 1}, full);
    if (position < 0 && full == WhenFull::refuses)
        notify_req(app, say::no_room_for_drop, gear_name(piece.item, level, 0, NameForm::plain),
                   false);
    return position;
}

}  // namespace seirinki

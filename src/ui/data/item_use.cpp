#include "ui/data/item_use.h"

#include <algorithm>
#include <array>
#include <vector>

#include "common/random.h"
#include "common/text.h"
#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "data/texts/interface.h"
#include "field/actors/treasure_boxes.h"
#include "field/map/encounters.h"
#include "messages/party.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Numbers that the item table uses for the effects of items.
enum Effect : int {
    kHealHp = 1,
    kHealEp = 11,
    kHealBoth = 21,
    kHealBothEnd = 24,
    kRaiseMaxHp = 38,  ///< the first of seven effects, one for each `Stat`
    kRaiseMaxEp = 39,
    kRaiseFourStats = 45,
    kRaiseHpAndEp = 46,
    kRaiseTwoStats = 47,
    kRaiseHpOrEp = 48,
    kRepel = 49,
    kRefillEp = 50,
    kRadar = 51,
    kShowPassages = 72,
    kShowBoxes = 92,
};

constexpr Stat kRaisableStats[] = {Stat::strength, Stat::vitality, Stat::mind, Stat::agility};

struct UsableItem {
    int id, effect, grade;
    bool for_whole_party;
};

/// Returns the properties of a consumable. For consumables, two columns of the item table have
/// another meaning than for gear: `wearers` is the grade, and `kind` is 1 if the item affects the
/// whole party.
UsableItem item_properties(int item) {
    const ItemRow row = GDAT::item_dat_tbl[item];
    return {
        .id = item, .effect = row.effect, .grade = row.wearers, .for_whole_party = row.kind == 1};
}

/// Returns the amount for an item's grade. The last amount also applies to all higher grades.
int amount_for_grade(const UsableItem& item, std::initializer_list<int> amounts) {
    const int last = static_cast<int>(amounts.size()) - 1;
    return amounts.begin()[std::min(item.grade, last)];
}

// Healing

struct HealAmounts {
    int hp = 0, ep = 0;
};

/// Returns how much HP and EP an item restores. The effects from `kHealHp` on restore HP, those
/// from `kHealEp` on EP, each by the next amount of a table. The effects from `kHealBoth` on
/// restore both, by the same amounts as in a battle.
HealAmounts heal_amounts(const UsableItem& item) {
    const auto& hp_amounts =
        item.for_whole_party ? GDAT::item_heal_hp_add_all_tbl : GDAT::item_heal_hp_add_tbl;
    const auto& ep_amounts =
        item.for_whole_party ? GDAT::item_heal_mp_add_all_tbl : GDAT::item_heal_mp_add_tbl;
    if (item.effect < kHealEp) return {.hp = hp_amounts[item.effect - kHealHp]};
    if (item.effect < kHealBoth) return {.ep = ep_amounts[item.effect - kHealEp]};
    const BattleItem battle_item = GDAT::btlItemDataTbl[item.id];
    return {.hp = battle_item.amount2, .ep = battle_item.amount};
}

/// Adds points up to the limit `max`. Returns whether any points were added.
bool add_points(GameLib& app, SavedValue points, int amount, int max) {
    const int current = get(app, points);
    if (amount <= 0 || current >= max) return false;
    set(app, points, std::min(current + amount, max));
    return true;
}

/// Raises points to a value. Returns whether they were lower before.
bool raise_points_to(GameLib& app, SavedValue points, int value) {
    if (get(app, points) >= value) return false;
    set(app, points, value);
    return true;
}

bool heal_slot(GameLib& app, const UsableItem& item, int slot) {
    const int character = GetCharaID(app, slot);
    if (character < 0) return false;
    const int max_ep = chr_para_get(app, character, StatValue::max_ep);
    if (item.effect == kRefillEp) {
        // This effect doesn't set `menuChrHealFlg`.
        const bool refills_completely = item.grade > 0;
        return raise_points_to(app, saved::ep[character], refills_completely ? max_ep : max_ep / 2);
    }
    const HealAmounts amounts = heal_amounts(item);
    const int max_hp = chr_para_get(app, character, StatValue::max_hp);
    const bool has_hp_risen = add_points(app, saved::hp[character], amounts.hp, max_hp);
    const bool has_ep_risen = add_points(app, saved::ep[character], amounts.ep, max_ep);
    const bool has_healed = has_hp_risen || has_ep_risen;
    if (has_healed) app.menuChrHealFlg[slot] = true;
    return has_healed;
}

bool heal_targets(GameLib& app, const UsableItem& item, int slot) {
    if (!item.for_whole_party) return heal_slot(app, item, slot);
    bool has_healed = false;
    for (int i = 0; i < saved::party_slots.count; ++i) has_healed |= heal_slot(app, item, i);
    return has_healed;
}

// Stats

using StatGains = std::array<int, kStats>;

/// Returns a character's own value of a stat, without gear and passive skills.
int base_stat_with_bonus(const GameLib& app, int character, Stat stat) {
    using namespace saved;
    constexpr SavedList kBaseValues[] = {base_max_hp,   base_max_ep, base_strength,
                                         base_vitality, base_mind,   base_magic_defence,
                                         base_agility};
    constexpr SavedList kBonusValues[] = {bonus_max_hp,   bonus_max_ep, bonus_strength,
                                          bonus_vitality, bonus_mind,   bonus_magic_defence,
                                          bonus_agility};
    const auto i = static_cast<std::size_t>(stat);
    return get(app, kBaseValues[i][character]) + get(app, kBonusValues[i][character]);
}

bool raise_stat(GameLib& app, int character, Stat stat, int amount, StatGains& gains) {
    const int old_value = base_stat_with_bonus(app, character, stat);
    AllCharaStatusAddSub(app, character, stat, amount);
    const int gain = base_stat_with_bonus(app, character, stat) - old_value;
    gains[static_cast<std::size_t>(stat)] += gain;
    return gain > 0;
}

bool raise_one_stat(GameLib& app, const UsableItem& item, int character, StatGains& gains) {
    // These effects have the order of `Stat`.
    const Stat stat = static_cast<Stat>(item.effect - kRaiseMaxHp);
    const bool is_hp_or_ep = stat == Stat::max_hp || stat == Stat::max_ep;
    constexpr int kNoSuchItem = 0;  // no item of the highest grade raises a single stat
    const int amount = is_hp_or_ep ? amount_for_grade(item, {10, 30, kNoSuchItem})
                                   : amount_for_grade(item, {1, 3, kNoSuchItem});
    return raise_stat(app, character, stat, amount, gains);
}

bool raise_four_stats(GameLib& app, const UsableItem& item, int character, StatGains& gains) {
    const int amount = amount_for_grade(item, {3, 10});
    bool has_risen = false;
    for (const Stat stat : kRaisableStats)
        has_risen |= raise_stat(app, character, stat, amount, gains);
    return has_risen;
}

bool raise_max_hp_and_ep(GameLib& app, const UsableItem& item, int character, StatGains& gains) {
    const int amount = amount_for_grade(item, {30, 100, 300});
    const bool has_hp_risen = raise_stat(app, character, Stat::max_hp, amount, gains);
    const bool has_ep_risen = raise_stat(app, character, Stat::max_ep, amount, gains);
    return has_hp_risen || has_ep_risen;
}

/// Raises two of the four stats, chosen at random among those that can still rise.
bool raise_two_random_stats(GameLib& app, const UsableItem& item, int character, StatGains& gains) {
    const int amount = amount_for_grade(item, {30, 20});
    std::vector<Stat> candidates(std::begin(kRaisableStats), std::end(kRaisableStats));
    int raised_count = 0;
    while (raised_count < 2 && !candidates.empty()) {
        const auto pick = candidates.begin() + srnd(app) % static_cast<int>(candidates.size());
        const bool has_risen = raise_stat(app, character, *pick, amount, gains);
        if (has_risen) ++raised_count;
        candidates.erase(pick);
    }
    return raised_count > 0;
}

/// Raises maximum HP or EP, chosen at random. If that one can't rise any more, raises the other
/// one.
bool raise_max_hp_or_ep(GameLib& app, const UsableItem& item, int character, StatGains& gains) {
    const auto raise_hp = [&] {
        return raise_stat(app, character, Stat::max_hp, amount_for_grade(item, {360, 200}), gains);
    };
    const auto raise_ep = [&] {
        return raise_stat(app, character, Stat::max_ep, amount_for_grade(item, {60, 40}), gains);
    };
    const bool is_hp_first = srnd(app) % 2;
    return is_hp_first ? raise_hp() || raise_ep() : raise_ep() || raise_hp();
}

bool apply_stat_item(GameLib& app, const UsableItem& item, int character, StatGains& gains) {
    switch (item.effect) {
        case kRaiseFourStats:
            return raise_four_stats(app, item, character, gains);
        case kRaiseHpAndEp:
            return raise_max_hp_and_ep(app, item, character, gains);
        case kRaiseTwoStats:
            return raise_two_random_stats(app, item, character, gains);
        case kRaiseHpOrEp:
            return raise_max_hp_or_ep(app, item, character, gains);
        default:
            return raise_one_stat(app, item, character, gains);
    }
}

/// Returns a text such as "ＳＴＲが３・ＶＩＴが３アップしました。", with three stats per line.
std::string gains_text(const StatGains& gains) {
    constexpr int kStatsPerLine = 3;
    std::string text;
    int listed_count = 0;
    for (int stat = 0; stat < kStats; ++stat) {
        const int gain = gains[static_cast<std::size_t>(stat)];
        if (gain <= 0) continue;
        if (listed_count > 0) text += listed_count % kStatsPerLine ? "・" : "・\n";
        text.append(GDAT::add_stat_str[stat]).append("が").append(full_width(gain));
        ++listed_count;
    }
    return message::values_rose(text);
}

// Effects on the field

/// The result of using a field item.
struct FieldUse {
    bool is_used_up;   ///< whether one piece of the item was used up
    std::string text;  ///< the effect, or the reason why the item can't be used now
};

/// Starts an effect that lasts for `cells` cells of walking. It can't be started again until it has
/// worn off.
FieldUse start_field_effect(GameLib& app, SavedValue steps, int cells, std::string_view text) {
    if (get(app, steps) != 0) return {false, message::cannot_be_used_yet};
    set(app, steps, cells * app.sys->cel_move_cnt);
    return {true, std::string(text)};
}

FieldUse start_sight_effect(GameLib& app, SavedValue steps, std::string_view text) {
    constexpr int kSightCells = 200, kItemNews = 0;
    set(app, saved::pop_up_kind, kItemNews);
    return start_field_effect(app, steps, kSightCells, text);
}

/// Whether there is a closed treasure box to show on the minimap. Some maps contain several places.
/// On these maps, only boxes that belong to the current place count.
bool has_closed_box(GameLib& app) {
    const int map = get(app, saved::map);
    for (int box = 0; box < get_map_item_cnt(map); ++box) {
        const bool in_current_location = GetTboxPosMapId(app, GetTboxPos(app, box)) != -1;
        if (in_current_location && !tbox_open_chk(app, map, box)) return true;
    }
    return false;
}

/// Whether the monsters here are too strong for the repellent, which only keeps weaker monsters
/// away. If the party is outside all encounter areas, the map's first area is checked instead.
bool are_monsters_too_strong(const GameLib& app) {
    const EncounterAreaId area = statue_encounter_area(app);
    return area >= 0 && monster_lv_chk(app, area);
}

/// Counts the closed treasure boxes of the current location. If there are no boxes at all, the
/// radar isn't used up.
FieldUse use_box_radar(GameLib& app) {
    enum RadarResult : int { kNoBoxes = 10, kAllOpen = 20, kSomeLeft = 30 };
    const int box_count = map_item_max_get(app, get(app, saved::location));
    if (box_count <= 0) {
        set(app, saved::radar_result, kNoBoxes);
        return {false, message::no_boxes_here};
    }
    const int closed_count = box_count - tbx_open_num_get(app, get(app, saved::map));
    if (closed_count < 1) {
        set(app, saved::radar_result, kAllOpen);
        return {true, message::all_boxes_open};
    }
    set(app, saved::radar_result, kSomeLeft);
    app.code_put_work[0] = closed_count;  // a number that texts can show
    return {true, message::boxes_left(std::to_string(closed_count))};
}

FieldUse start_field_item(GameLib& app, int effect) {
    constexpr int kRepelCells = 100;
    switch (effect) {
        case kRadar:
            return use_box_radar(app);
        case kRepel:
            if (are_monsters_too_strong(app)) return {false, message::nobody_here_minds_it};
            return start_field_effect(app, saved::repel_steps, kRepelCells,
                                      message::monsters_stay_away);
        case kShowPassages:
            return start_sight_effect(app, saved::passage_steps, message::passages_are_seen);
        case kShowBoxes:
            if (!has_closed_box(app)) return {false, message::no_boxes_to_see};
            return start_sight_effect(app, saved::treasure_sight_steps, message::boxes_are_seen);
        default:
            return {false, ""};
    }
}

void use_up(GameLib& app, int item, int count) {
    AddItemUseCount(app, item, count);
    AddItem(app, item, -count);
}

ItemUse use_on_field(GameLib& app, const UsableItem& item) {
    constexpr int kUseSound = 35;
    FieldUse use = start_field_item(app, item.effect);
    if (use.is_used_up) {
        snd_req_sub(app, kUseSound, kChannelEffect);
        use_up(app, item.id, 1);
    }
    return {EItemUseCommand::SendCommand, std::move(use.text)};
}

bool is_healing_item(const UsableItem& item) {
    return (item.effect >= kHealHp && item.effect < kHealBothEnd) || item.effect == kRefillEp;
}

bool is_stat_item(const UsableItem& item) {
    return item.effect >= kRaiseMaxHp && item.effect <= kRaiseHpOrEp;
}

EItemUseCommand result_command(const UsableItem& item) {
    if (is_healing_item(item)) return EItemUseCommand::HealItem;
    const bool is_hp_or_ep =
        item.effect == kRaiseMaxHp || item.effect == kRaiseMaxEp || item.effect == kRaiseHpAndEp;
    return is_hp_or_ep ? EItemUseCommand::HpMpUp : EItemUseCommand::StatUp;
}

struct RepeatedUse {
    int used_count = 0;
    StatGains gains{};
};

/// Uses up to `max_count` pieces of an item on a party member, as long as they have an effect.
/// Doesn't remove them from the bag.
RepeatedUse use_repeatedly(GameLib& app, const UsableItem& item, int party_slot, int max_count) {
    const int character = GetCharaID(app, party_slot);
    RepeatedUse use;
    while (use.used_count < max_count) {
        const bool had_effect =
            is_healing_item(item)
                ? heal_targets(app, item, party_slot)
                : character >= 0 && apply_stat_item(app, item, character, use.gains);
        if (!had_effect) break;
        ++use.used_count;
    }
    return use;
}

}  // namespace

ItemTarget GetItemTarget(int item_id) {
    const UsableItem item = item_properties(item_id);
    if (!is_healing_item(item) && !is_stat_item(item)) return ItemTarget::field;
    return item.for_whole_party ? ItemTarget::party : ItemTarget::member;
}

bool raises_stats(int item) { return is_stat_item(item_properties(item)); }

bool raises_other_stats(int item) {
    return raises_stats(item) && result_command(item_properties(item)) == EItemUseCommand::StatUp;
}

int ItemUseTabMax(int item) { return item_properties(item).effect == kRefillEp ? 1 : 2; }

ItemUse itemUse(GameLib& app, int party_slot, int item_id, int count) {
    constexpr int kHealSound = 21, kRaiseSound = 35;
    app.menuChrHealFlg.fill(false);
    const UsableItem item = item_properties(item_id);
    const int owned_count = item_get(app, item_id);
    if (!(GDAT::item_dat_tbl[item_id].traits & item_trait::field_use) || owned_count < 1) return {};
    if (!is_healing_item(item) && !is_stat_item(item)) return use_on_field(app, item);

    const int max_uses = count == kUseAll ? owned_count : std::min(count, owned_count);
    const auto [used_count, gains] = use_repeatedly(app, item, party_slot, max_uses);
    if (used_count == 0) return {EItemUseCommand::ErrFull};

    use_up(app, item_id, used_count);
    snd_req_sub(app, is_healing_item(item) ? kHealSound : kRaiseSound, kChannelEffect);
    ItemUse use{.command = result_command(item),
                .message = is_stat_item(item) ? gains_text(gains) : "",
                .used_up = used_count == owned_count};
    if (use.used_up) {
        if (!use.message.empty()) use.message += "\n";
        use.message += message::used_up(GetItemName(item_id));
    }
    return use;
}

}  // namespace seirinki

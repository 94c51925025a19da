#include "ui/data/item_use.h"

#include <algorithm>
#include <array>
#include <vector>

#include "common/random.h"
#include "common/text.h"
#include "data/tables/battle_items.h"
#include "data/tables/items.h"
#include "data/texts/interface.h"
#include "field/actors/boxes.h"
#include "field/map/encounters.h"
#include "party/counters.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "say/party.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Numbers that the item table uses for the effects of items.
enum Effect : int {
    kHeal = 1,
    kHealEp = 11,
    kHealBoth = 21,
    kHealBothEnd = 24,
    kRaise = 38,  ///< the first of seven effects, one for each stat
    kRaiseFour = 45,
    kRaisePoints = 46,
    kRaiseTwo = 47,
    kRaiseOnePoint = 48,
    kRepel = 49,
    kRefillEp = 50,
    kRadar = 51,
    kSeePassages = 72,
    kSeeBoxes = 92,
};

constexpr Stat kFour[] = {Stat::strength, Stat::vitality, Stat::mind, Stat::agility};

struct Item {
    int id, effect, grade;
    bool for_all;
};

Item look_up(int item) {
    const ItemRow row = GDAT::item_dat_tbl[item];
    return {item, row.effect, row.wearers, row.kind == 1};
}

// Healing

struct Heal {
    int hp = 0, ep = 0;
};

Heal heal_of(const Item& item) {
    const auto& hp = item.for_all ? GDAT::item_heal_hp_add_all_tbl : GDAT::item_heal_hp_add_tbl;
    const auto& ep = item.for_all ? GDAT::item_heal_mp_add_all_tbl : GDAT::item_heal_mp_add_tbl;
    if (item.effect >= kHealBoth) {
        const BattleItem row = GDAT::btlItemDataTbl[item.id];
        return {.hp = row.amount2, .ep = row.amount};
    }
    if (item.effect >= kHealEp) return {0, ep[item.effect - kHealEp]};
    return {hp[item.effect - kHeal], 0};
}

/// Adds points up to the limit `most`. Returns whether any points were added.
bool add_points(GameLib& app, Place points, int amount, int most) {
    const int now = get(app, points);
    if (amount <= 0 || now >= most) return false;
    set(app, points, std::min(now + amount, most));
    return true;
}

bool heal_one(GameLib& app, const Item& item, int slot) {
    const int who = GetCharaID(app, slot);
    if (who < 0) return false;
    const int max_ep = chr_para_get(app, who, StatValue::max_ep);
    if (item.effect == kRefillEp) {
        const int goal = item.grade ? max_ep : max_ep / 2;
        return add_points(app, place::ep[who], goal, goal);
    }
    const Heal heal = heal_of(item);
    const bool hp =
        add_points(app, place::hp[who], heal.hp, chr_para_get(app, who, StatValue::max_hp));
    const bool ep = add_points(app, place::ep[who], heal.ep, max_ep);
    if (hp || ep) app.menuChrHealFlg[slot] = true;
    return hp || ep;
}

bool heal(GameLib& app, const Item& item, int slot) {
    if (!item.for_all) return heal_one(app, item, slot);
    bool any = false;
    for (int i = 0; i < place::party_slots.count; ++i) any |= heal_one(app, item, i);
    return any;
}

// Stats

using Gains = std::array<int, kStats>;

/// Returns a character's own value of a stat, without gear.
int own_value(const GameLib& app, int who, Stat stat) {
    using namespace place;
    constexpr PlaceList kLevel[] = {base_max_hp, base_max_ep,        base_strength, base_vitality,
                                    base_mind,   base_magic_defence, base_agility};
    constexpr PlaceList kBonus[] = {bonus_max_hp,   bonus_max_ep, bonus_strength,
                                    bonus_vitality, bonus_mind,   bonus_magic_defence,
                                    bonus_agility};
    const auto i = static_cast<std::size_t>(stat);
    return get(app, kLevel[i][who]) + get(app, kBonus[i][who]);
}

bool raise(GameLib& app, int who, Stat stat, int amount, Gains& gains) {
    const int before = own_value(app, who, stat);
    AllCharaStatusAddSub(app, who, stat, amount);
    const int gained = own_value(app, who, stat) - before;
    gains[static_cast<std::size_t>(stat)] += gained;
    return gained > 0;
}

bool raise_single(GameLib& app, const Item& item, int who, Gains& gains) {
    constexpr int kPoints[] = {10, 30, 0}, kOther[] = {1, 3, 0};
    const Stat stat = static_cast<Stat>(item.effect - kRaise);
    const bool points = stat == Stat::max_hp || stat == Stat::max_ep;
    const int grade = std::min(item.grade, 2);
    return raise(app, who, stat, points ? kPoints[grade] : kOther[grade], gains);
}

bool raise_four(GameLib& app, const Item& item, int who, Gains& gains) {
    bool any = false;
    for (const Stat stat : kFour) any |= raise(app, who, stat, item.grade ? 10 : 3, gains);
    return any;
}

bool raise_points(GameLib& app, const Item& item, int who, Gains& gains) {
    constexpr int kAmounts[] = {30, 100, 300};
    const int amount = kAmounts[std::min(item.grade, 2)];
    const bool hp = raise(app, who, Stat::max_hp, amount, gains);
    return raise(app, who, Stat::max_ep, amount, gains) || hp;
}

/// Raises two of the four stats, chosen at random among those that can still rise.
bool raise_two(GameLib& app, const Item& item, int who, Gains& gains) {
    std::vector<Stat> left(std::begin(kFour), std::end(kFour));
    int raised = 0;
    while (raised < 2 && !left.empty()) {
        const auto pick = left.begin() + srnd(app) % static_cast<int>(left.size());
        raised += raise(app, who, *pick, item.grade ? 20 : 30, gains);
        left.erase(pick);
    }
    return raised > 0;
}

bool raise_one_point(GameLib& app, const Item& item, int who, Gains& gains) {
    const auto hp = [&] { return raise(app, who, Stat::max_hp, item.grade ? 200 : 360, gains); };
    const auto ep = [&] { return raise(app, who, Stat::max_ep, item.grade ? 40 : 60, gains); };
    return srnd(app) % 2 ? hp() || ep() : ep() || hp();
}

bool raise_by(GameLib& app, const Item& item, int who, Gains& gains) {
    switch (item.effect) {
        case kRaiseFour:
            return raise_four(app, item, who, gains);
        case kRaisePoints:
            return raise_points(app, item, who, gains);
        case kRaiseTwo:
            return raise_two(app, item, who, gains);
        case kRaiseOnePoint:
            return raise_one_point(app, item, who, gains);
        default:
            return raise_single(app, item, who, gains);
    }
}

/// Returns a text such as "ＳＴＲが３・ＶＩＴが３アップしました。", with three stats per line.
std::string text_of(const Gains& gains) {
    constexpr int kPerLine = 3;
    std::string text;
    int told = 0;
    for (int stat = 0; stat < kStats; ++stat) {
        const int gained = gains[static_cast<std::size_t>(stat)];
        if (gained <= 0) continue;
        if (told > 0) text += told % kPerLine ? "・" : "・\n";
        text.append(GDAT::add_stat_str[stat]).append("が").append(full_width(gained));
        ++told;
    }
    return say::values_rose(text);
}

// Effects on the field

struct FieldUse {
    bool used;
    std::string_view text;
};

/// Starts an effect that lasts for `cells` cells of walking. It can't be started again until it has
/// worn off.
FieldUse works_for(GameLib& app, Place steps, int cells, std::string_view text) {
    if (get(app, steps) != 0) return {false, say::cannot_be_used_yet};
    set(app, steps, cells * app.sys->cel_move_cnt);
    return {true, text};
}

FieldUse see_for(GameLib& app, Place steps, std::string_view text) {
    constexpr int kCells = 200;
    set(app, place::pop_up_kind, 0);
    return works_for(app, steps, kCells, text);
}

/// Whether there is a closed treasure box to show on the minimap. Some maps contain several places.
/// On these maps, only boxes that belong to the current place count.
bool box_is_left(GameLib& app) {
    const int map = get(app, place::map);
    for (int box = 0; box < get_map_item_cnt(map); ++box) {
        const bool here = GetTboxPosMapId(app, GetTboxPos(app, box)) != -1;
        if (here && !tbox_open_chk(app, map, box)) return true;
    }
    return false;
}

/// Whether the monsters here are too strong for the repellent, which only keeps weaker monsters
/// away. If the party is outside all encounter areas, the map's first area is checked instead.
bool stronger_ones_live_here(const GameLib& app) {
    const EncounterAreaNo area = area_of_statue(app);
    return area >= 0 && monster_lv_chk(app, area);
}

constexpr int kNoBoxes = 10;

ItemUse search_boxes(GameLib& app) {
    constexpr int kAllOpen = 20, kSomeLeft = 30;
    const int all = map_item_max_get(app, get(app, place::place_name));
    const int left = all > 0 ? all - tbx_open_num_get(app, get(app, place::map)) : 0;
    const int result = all <= 0 ? kNoBoxes : left < 1 ? kAllOpen : kSomeLeft;
    set(app, place::radar_result, result);
    if (result == kNoBoxes) return {EItemUseCommand::SendCommand, say::no_boxes_here};
    if (result == kAllOpen) {
        return {EItemUseCommand::SendCommand, say::all_boxes_open};
    }
    app.code_put_work[0] = left;
    return {EItemUseCommand::SendCommand, say::boxes_left(std::to_string(left))};
}

void use_up(GameLib& app, int item, int count) {
    AddItemUseCount(app, item, count);
    AddItem(app, item, -count);
}

ItemUse use_on_field(GameLib& app, const Item& item) {
    constexpr int kSound = 35;
    if (item.effect == kRadar) {
        const ItemUse found = search_boxes(app);
        // There are no treasure boxes here, so the radar isn't used up.
        if (get(app, place::radar_result) == kNoBoxes) return found;
        snd_req_sub(app, kSound, kChannelEffect);
        use_up(app, item.id, 1);
        return found;
    }
    FieldUse use{false, ""};
    if (item.effect == kRepel) {
        constexpr int kCells = 100;
        if (stronger_ones_live_here(app))
            return {EItemUseCommand::SendCommand, say::nobody_here_minds_it};
        use = works_for(app, place::repel_steps, kCells, say::monsters_stay_away);
    }
    if (item.effect == kSeePassages) {
        use = see_for(app, place::passage_steps, say::passages_are_seen);
    }
    if (item.effect == kSeeBoxes) {
        if (!box_is_left(app)) return {EItemUseCommand::SendCommand, say::no_boxes_to_see};
        use = see_for(app, place::treasure_sight_steps, say::boxes_are_seen);
    }
    if (use.used) {
        snd_req_sub(app, kSound, kChannelEffect);
        use_up(app, item.id, 1);
    }
    return {EItemUseCommand::SendCommand, std::string(use.text)};
}

bool heals(const Item& item) {
    return (item.effect >= kHeal && item.effect < kHealBothEnd) || item.effect == kRefillEp;
}

bool raises(const Item& item) { return item.effect >= kRaise && item.effect <= kRaiseOnePoint; }

EItemUseCommand result_of(const Item& item) {
    if (heals(item)) return EItemUseCommand::HealItem;
    const bool points =
        item.effect == kRaise || item.effect == kRaise + 1 || item.effect == kRaisePoints;
    return points ? EItemUseCommand::HpMpUp : EItemUseCommand::StatUp;
}

}  // namespace

ItemTarget GetItemTarget(int item_id) {
    const Item item = look_up(item_id);
    if (!heals(item) && !raises(item)) return ItemTarget::field;
    return item.for_all ? ItemTarget::party : ItemTarget::member;
}

bool raises_stats(int item) { return raises(look_up(item)); }

bool raises_other_stats(int item) {
    return raises_stats(item) && result_of(look_up(item)) == EItemUseCommand::StatUp;
}

int ItemUseTabMax(int item) { return look_up(item).effect == kRefillEp ? 1 : 2; }

ItemUse itemUse(GameLib& app, int party_slot, int item_id, int count) {
    constexpr int kHealSound = 21, kRaiseSound = 35;
    app.menuChrHealFlg.fill(false);
    const Item item = look_up(item_id);
    const int held = item_get(app, item_id);
    if (!(GDAT::item_dat_tbl[item_id].traits & item_trait::field_use) || held < 1) return {};
    if (!heals(item) && !raises(item)) return use_on_field(app, item);

    const int who = GetCharaID(app, party_slot);
    const int most = count == kUseAll ? held : std::min(count, held);
    Gains gains{};
    int used = 0;
    const auto once = [&] {
        if (heals(item)) return heal(app, item, party_slot);
        return who >= 0 && raise_by(app, item, who, gains);
    };
    while (used < most && once()) ++used;
    if (used == 0) return {EItemUseCommand::ErrFull};

    use_up(app, item_id, used);
    snd_req_sub(app, heals(item) ? kHealSound : kRaiseSound, kChannelEffect);
    ItemUse use{result_of(item), raises(item) ? text_of(gains) : "", used == held};
    if (use.use_all) {
        if (!use.message.empty()) use.message += "\n";
        use.message += say::used_up(GetItemName(item_id));
    }
    return use;
}

}  // namespace seirinki

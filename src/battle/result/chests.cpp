#include "battle/result/chests.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/keys.h"
#include "battle/motions.h"
#include "battle/result/drops.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/story_points.h"
#include "platform/purse.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// `kSavedItems`: how many items of each chest are saved for a battle that is fought again.
constexpr int kNoItem = -1, kSavedItems = 2;

/// Picks a kind of chest or rock from 0 to `best_kind` at random. The best is the most likely, and
/// each one below it is less likely.
int roll_kind(GameLib& app, int best_kind) {
    constexpr int kChance = 75;  // of each kind, if no better one was picked
    int kind = best_kind;
    while (kind > 0 && srnd(app) % 100 >= kChance) --kind;
    return kind;
}

/// Picks armour for a chest at random. Large chests contain better pieces, which are later in the
/// table.
int roll_armour(GameLib& app, int kind, bool is_large) {
    const int count = std::max(1, GDAT::takara_amr_max[kind]);
    const int roll = srnd(app) % count;
    const int choice = is_large ? std::min(2 * roll, count - 1) : roll;
    return kFirstArmour + GDAT::takara_amr_idx_tbl[choice];
}

/// Picks another item for a chest at random. Large chests contain rarer items, which are later in
/// the table.
int roll_item(GameLib& app, int kind, bool is_large) {
    constexpr int kWeightSum = 500;
    int roll = srnd(app) % kWeightSum;
    if (is_large) roll = std::min(2 * roll, kWeightSum - 1);
    if (kind >= GDAT::iwa_tbl.size()) return kNoItem;
    for (const ItemWeight prize : GDAT::iwa_tbl[kind]) {
        roll -= prize.weight;
        if (roll < 0) return prize.item;
    }
    return kNoItem;
}

int give_energy_elements(GameLib& app, int kind) {
    const int amount = srnd(app) % std::max(1, kind - kFirstSpecialEnemy + 1) + 1;
    add_energy_elements(app, amount);
    return amount;
}

bool is_gear(int item) { return IsWeapon(item) || IsArmor(item); }

/// Gives a weapon or armour from a chest to the party. Returns its position in the bag, or -1 if
/// there is no room.
int give_gear(GameLib& app, int item) {
    constexpr int kRare = 1;
    const int leader_level = get(app, saved::level_index[0]);
    return add_found_gear(app, {.item = item,
                                .enemy_level = leader_level,
                                .tier = kRare,
                                .finder_slot = acting_battler(app)});
}

/// Gives any other item from a chest of this kind to the party. Returns how many the party has
/// received, which is 0 if there is no room.
int give_item(GameLib& app, int item, int kind) {
    // In chests, an arena coin means energy elements, and star stones mean a single one.
    if (item == item_id::arena_coin) return give_energy_elements(app, kind);
    if (item == item_id::star_stones) {
        const int room = kMaxStones - kakin_dat_get(app);
        app.btl_shouhi_agp_num = std::min(app.btl_shouhi_agp_num + 1, std::max(0, room));
        return 1;
    }
    if (bag_room(app, item) == 0) return 0;
    item_add(app, item, 1);
    return 1;
}

/// Returns the message about an item from a chest. `result` is what `give_gear` or `give_item` has
/// returned.
std::string found_item_message(const GameLib& app, int item, int result) {
    const bool was_received = is_gear(item) ? result >= 0 : result > 0;
    if (!was_received) return message::no_room_for_found(GetItemName(item));
    return message::found(is_gear(item) ? gear_name(app, gear_kind(item), result, NameMarkup::plain)
                                        : counted_item_name(item, result));
}

/// Fills a chest with random items.
void roll_contents(GameLib& app, int enemy_index) {
    constexpr std::size_t kUsualItems = 3;
    constexpr int kArmourPercent = 40;
    const int kind = app.btl_emy_no[enemy_index] - kFirstSpecialEnemy;
    const bool is_large =
        app.btl_chr_flg2[app.btl_ply_max + enemy_index] & battler_flag2::large_variant;
    const bool is_full_size =
        app.monster_dat_tbl[enemy_index][enemy_row::size] == enemy_size::all_areas;
    auto& contents = app.takara_item_idx[enemy_index];
    contents.fill(kNoItem);
    app.takara_non_kara_flg[enemy_index] = true;
    if (kind < 0 || kind >= GDAT::takara_amr_max.size()) return;
    const std::size_t count = is_full_size ? contents.size() : kUsualItems;
    for (std::size_t i = 0; i < count; ++i) {
        const bool has_room =
            get_have_gear_num(app, GearKind::armour) < get_now_gear_max(app, GearKind::armour);
        const bool is_armour = srnd(app) % 100 < kArmourPercent && has_room;
        contents[i] = static_cast<std::int16_t>(is_armour ? roll_armour(app, kind, is_large)
                                                          : roll_item(app, kind, is_large));
    }
    // The contents are read up to the first empty entry, so move all filled entries to the front.
    std::ranges::stable_partition(contents, [](int item) { return item != kNoItem; });
}

/// Shows the next item that was found in a chest, until the message is cleared. Returns false if
/// all have been shown. The list consists of pairs: an item, and the result of giving it.
bool show_next_found_item(GameLib& app) {
    constexpr std::uint8_t kMinFrames = 10;
    const auto next =
        std::ranges::find_if(app.takara_get_item_idx, [](int item) { return item != kNoItem; });
    if (next == app.takara_get_item_idx.end()) return false;
    constexpr int kUntilCleared = -1;
    auto &item = next[0], &result = next[1];
    BtlMessageReq(app, found_item_message(app, item, result), {}, kUntilCleared);
    item = result = kNoItem;
    app.takara_win_anime_time = kMinFrames;
    app.takara_msg_skip_time = 0;
    return true;
}

void remove_opened_chests(GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const bool is_opened = app.btl_chr_flg[idx] & battler_flag::chest_opened;
        if (is_opened && app.btl_chr_hp[idx] > 0) BtlDeathSet(app, idx, DefeatReason::defeated);
    }
    app.kibako_open_chr_flg = {};
}

}  // namespace

int BtlEmyHakoNoGet(GameLib& app, int best_kind) {
    constexpr int kMimics = 5, kRealChestPercent = 25;
    const int kind = roll_kind(app, best_kind);
    const bool is_real_chest =
        srnd(app) % 100 < kRealChestPercent && has_reached(app, StoryPoint::enemy_variants);
    return kFirstSpecialEnemy + kind + (is_real_chest ? kMimics : 0);
}

int BtlEmyIwaNoGet(GameLib& app, int best_kind) {
    return kFirstSpecialEnemy + roll_kind(app, best_kind);
}

void BtlEmyTakaraItemSet(GameLib& app, int enemy_index) {
    constexpr int kLastSavedBattle = 2;
    roll_contents(app, enemy_index);  // also for a retry, because only the first items are saved
    auto& contents = app.takara_item_idx[enemy_index];
    const int battle = std::min(chain_battle_index(app), kLastSavedBattle);
    const auto saved_items = app.takara_item_idx_kp[enemy_index].begin() + battle * kSavedItems;
    bool& is_saved = app.takara_non_kara_flg_kp[enemy_index][battle];
    if (is_retry(app)) {
        std::copy_n(saved_items, kSavedItems, contents.begin());
        app.takara_non_kara_flg[enemy_index] = is_saved;
    } else {
        std::copy_n(contents.begin(), kSavedItems, saved_items);
        is_saved = true;
    }
}

void BtlEmyHakoOpen(GameLib& app, int idx) {
    const int enemy_index = idx - app.btl_ply_max;
    app.btl_chr_flg[idx] |= battler_flag::chest_opened;
    const bool counts_as_empty = !app.takara_non_kara_flg[enemy_index] && !app.turuhasi_flg;
    if (counts_as_empty || app.takara_item_idx[enemy_index][0] == kNoItem) {
        app.isTakaraKarappo = true;
        return;
    }
    for (const int item : app.takara_item_idx[enemy_index]) {
        // Each item is followed by the result of giving it.
        const auto index = static_cast<std::size_t>(2 * app.takara_get_set_idx);
        if (item == kNoItem || index + 1 >= app.takara_get_item_idx.size()) return;
        app.takara_get_item_idx[index] = static_cast<std::int16_t>(item);
        const int result = is_gear(item) ? give_gear(app, item)
                                         : give_item(app, item, app.btl_emy_no[enemy_index]);
        app.takara_get_item_idx[index + 1] = static_cast<std::int16_t>(result);
        ++app.takara_get_set_idx;
    }
}

void BtlEmyMimikkuOpen(GameLib& app, int idx) {
    const int enemy_index = idx - app.btl_ply_max;
    const bool is_hidden = app.btl_chr_agl[idx] == 0;  // it gets its AGL when it shows itself
    if (app.kibako_open_chr_flg[enemy_index] || !is_hidden) return;
    app.kibako_open_chr_flg[enemy_index] = true;
    app.btl_chr_agl[idx] = app.takara_spd[enemy_index];
    --app.takara_num;
    app.sys->stage.animate_enemy(app, enemy_index, enemy_motion::appear);
}

bool start_chest_display(GameLib& app) {
    if (show_next_found_item(app)) {
        app.isTakaraKarappo = false;
        return true;
    }
    if (!std::exchange(app.isTakaraKarappo, false)) return false;
    remove_opened_chests(app);
    BtlMessageReq(app, message::nothing_found, {}, 90);
    return false;
}

bool update_chest_display(GameLib& app) {
    constexpr int kMaxFrames = 1000, kMaxFastFrames = 90;
    const bool is_slow = IsBtlEffectDrawOk(app) || is_precious_lure(get(app, saved::monster_group));
    if (app.takara_win_anime_time) {
        --app.takara_win_anime_time;
        return false;
    }
    if (!is_continue_pressed(app)) {
        ++app.takara_msg_skip_time;
        if (app.takara_msg_skip_time < (is_slow ? kMaxFrames : kMaxFastFrames)) return false;
    }
    snd_req_sub(app, sound::confirm, kChannelEffect);
    if (show_next_found_item(app)) return false;
    BtlMessageClear(app);
    clear(app.turuhasi_flg, app.takara_get_set_idx, app.takara_msg_skip_time);
    remove_opened_chests(app);
    return true;
}

}  // namespace seirinki

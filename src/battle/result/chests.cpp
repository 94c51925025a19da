#include "battle/result/chests.h"

#include <algorithm>
#include <utility>

#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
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
#include "party/counters.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/story.h"
#include "platform/purse.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// `kKept`: how many items of each chest are saved for a battle that is fought again.
constexpr int kNothing = -1, kKept = 2;

/// Picks a kind of chest or rock from 0 to `best` at random. The best is the most likely, and each
/// one below it is less likely.
int draw_kind(GameLib& app, int best) {
    while (best > 0 && srnd(app) % 100 >= 75) --best;
    return best;
}

int draw_armour(GameLib& app, int kind, bool large) {
    const int count = std::max(1, GDAT::takara_amr_max[kind]);
    const int drawn = srnd(app) % count;
    const int choice = large ? std::min(2 * drawn, count - 1) : drawn;
    return kFirstArmour + GDAT::takara_amr_idx_tbl[choice];
}

int draw_item(GameLib& app, int kind, bool large) {
    constexpr int kAllWeights = 500;
    int drawn = srnd(app) % kAllWeights;
    if (large) drawn = std::min(2 * drawn, kAllWeights - 1);
    if (kind >= GDAT::iwa_tbl.size()) return kNothing;
    for (const ItemWeight prize : GDAT::iwa_tbl[kind]) {
        drawn -= prize.weight;
        if (drawn < 0) return prize.item;
    }
    return kNothing;
}

int guild_points_of(GameLib& app, int enemy) {
    const int amount = srnd(app) % std::max(1, enemy - kFirstSpecialEnemy + 1) + 1;
    add_elements(app, amount);
    return amount;
}

/// Gives one item from a chest to the party. Returns the number of items or, for a weapon or
/// armour, its position in the bag.
int pay(GameLib& app, int item, int enemy) {
    constexpr int kRare = 1;
    if (item == thing::arena_coin) return guild_points_of(app, enemy);
    if (item == thing::star_stones) {
        const int room = kMostStones - kakin_dat_get(app);
        app.btl_shouhi_agp_num = std::min(app.btl_shouhi_agp_num + 1, std::max(0, room));
        return 1;
    }
    if (IsWeapon(item) || IsArmor(item)) {
        return add_found_piece(app,
                               {item, get(app, place::level_index[0]), kRare, acting_battler(app)});
    }
    if (room_in_bag(app, item) > 0) item_add(app, item, 1);
    return 1;
}

void remove_opened(GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const bool opened = app.btl_chr_flg[idx] & mark::opened;
        if (opened && app.btl_chr_hp[idx] > 0) BtlDeathSet(app, idx, Defeat::fallen);
    }
    app.kibako_open_chr_flg = {};
}

}  // namespace

int BtlEmyHakoNoGet(GameLib& app, int best) {
    constexpr int kChests = 5;
    const int kind = draw_kind(app, best);
    const bool chest = srnd(app) % 100 <= 24 && has_passed(app, Gate::great_enemies);
    return kFirstSpecialEnemy + kind + (chest ? kChests : 0);
}

int BtlEmyIwaNoGet(GameLib& app, int best) { return kFirstSpecialEnemy + draw_kind(app, best); }

void BtlEmyTakaraItemSet(GameLib& app, int number) {
    const int kind = app.btl_emy_no[number] - kFirstSpecialEnemy;
    const bool large = app.btl_chr_flg2[app.btl_ply_max + number] & mark2::large;
    const bool whole = app.monster_dat_tbl[number][enemy_row::size] == enemy_size::whole;
    auto& contents = app.takara_item_idx[number];
    contents.fill(kNothing);
    const std::size_t count = whole ? contents.size() : 3;
    for (std::size_t i = 0; i < count && kind >= 0 && kind < GDAT::takara_amr_max.size(); ++i) {
        const bool room =
            get_have_gear_num(app, Gear::armour) < get_now_gear_max(app, Gear::armour);
        const bool armour = srnd(app) % 100 < 40 && room;
        contents[i] = static_cast<std::int16_t>(armour ? draw_armour(app, kind, large)
                                                       : draw_item(app, kind, large));
    }
    // The contents are read up to the first empty entry, so move all filled entries to the front.
    std::ranges::stable_partition(contents, [](int item) { return item != kNothing; });
    app.takara_non_kara_flg[number] = true;

    constexpr int kLastKept = 2;
    const int battle = std::min(chain_column(app), kLastKept);
    const auto kept = app.takara_item_idx_kp[number].begin() + battle * kKept;
    bool& kept_mark = app.takara_non_kara_flg_kp[number][battle];
    if (is_fought_again(app)) {
        std::copy_n(kept, kKept, contents.begin());
        app.takara_non_kara_flg[number] = kept_mark;
    } else {
        std::copy_n(contents.begin(), kKept, kept);
        kept_mark = true;
    }
}

void BtlEmyHakoOpen(GameLib& app, int idx) {
    const int number = idx - app.btl_ply_max;
    app.btl_chr_flg[idx] |= mark::opened;
    if (!app.takara_non_kara_flg[number] && !app.turuhasi_flg) {
        app.isTakaraKarappo = true;
        return;
    }
    for (const int item : app.takara_item_idx[number]) {
        const auto pair = static_cast<std::size_t>(2 * app.takara_get_set_idx);
        if (item == kNothing || pair + 1 >= app.takara_get_item_idx.size()) return;
        app.takara_get_item_idx[pair] = static_cast<std::int16_t>(item);
        app.takara_get_item_idx[pair + 1] =
            static_cast<std::int16_t>(pay(app, item, app.btl_emy_no[number]));
        ++app.takara_get_set_idx;
    }
}

void BtlEmyMimikkuOpen(GameLib& app, int idx) {
    const int number = idx - app.btl_ply_max;
    if (app.kibako_open_chr_flg[number] || app.btl_chr_agl[idx] != 0) return;
    app.kibako_open_chr_flg[number] = true;
    app.btl_chr_agl[idx] = app.takara_spd[number];
    --app.takara_num;
    app.sys->stage.animate_enemy(app, number, enemy_motion::chest);
}

bool shows_contents(GameLib& app) {
    constexpr std::uint8_t kAnimation = 10;
    if (app.takara_get_set_idx) {
        app.isTakaraKarappo = false;
        app.takara_win_anime_time = kAnimation;
        return true;
    }
    if (!std::exchange(app.isTakaraKarappo, false)) return false;
    remove_opened(app);
    BtlMessageReq(app, say::nothing_found, {}, 90);
    return false;
}

bool contents_are_read(GameLib& app) {
    constexpr int kLong = 1000, kShort = 90;
    const bool slow = IsBtlEffectDrawOk(app) || is_precious_lure(get(app, place::monster_group));
    if (app.takara_win_anime_time) {
        --app.takara_win_anime_time;
        return false;
    }
    if (!asks_on(app) && ++app.takara_msg_skip_time < (slow ? kLong : kShort)) return false;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    clear(app.turuhasi_flg, app.takara_get_set_idx, app.takara_msg_skip_time);
    app.takara_get_item_idx.fill(kNothing);
    remove_opened(app);
    return true;
}

}  // namespace seirinki

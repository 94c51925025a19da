/*
 * Plays a turn of the roulette and turns the result into texts and positions on the wheel. The
 * number from `draw_roulette` is an index into the prize table. `ring_place` translates it into a
 * place, `stop_angle` a place into an angle, and `GetRouletteCursor` an angle back into a place.
 */
#include "features/roulette.h"

#include <algorithm>

#include "common/deeds.h"
#include "common/random.h"
#include "data/tables/arena.h"
#include "data/tables/pastimes.h"
#include "features/offers.h"
#include "features/purchase.h"
#include "features/rewards.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/party.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "say/pastimes.h"
#include "say/shops.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

int GetRouletCount(const GameLib& app) { return get(app, place::roulette_plays); }
bool roulette_waits(const GameLib& app) {
    return is_shown(app, Offer::roulette) && GetRouletCount(app) > 0;
}

void RouletteCntAdd(GameLib& app, int amount) {
    set(app, place::roulette_plays, std::clamp(GetRouletCount(app) + amount, 0, kMostOfAnItem));
    show_tickets(app);
}

std::string GetRouletteItemName(int prize) {
    return std::string(GetItemName(GDAT::rouletteItemTbl[prize].item));
}

std::string GetRouletteIItemNum(int prize) {
    return std::to_string(GDAT::rouletteItemTbl[prize].count) + "個";
}

int roulette_icon(int prize) { return get_item_icon(GDAT::rouletteItemTbl[prize].item); }

int draw_roulette(GameLib& app) {
    int prize = 0;
    // Subtracts the chances one by one until the roll falls below zero. With chances of 10 and 20,
    // a roll of 25 leaves 15, then -5: prize 1. The chances must add up to at least 100, or the
    // loop runs past the table.
    for (int left = srnd(app) % 100 - GDAT::rlt_item_tbl[0]; left >= 0;) {
        left -= GDAT::rlt_item_tbl[++prize];
    }
    return prize;
}

Spin SetRouletteItem(GameLib& app) {
    // Must come before the card is taken, so that a failed `keep` brings it back and undoes the
    // prize.
    Purchase purchase(app);
    RouletteCntAdd(app, -1);
    Spin spin{.prize = draw_roulette(app)};
    const ItemCount prize = GDAT::rouletteItemTbl[spin.prize];
    // Asked after the card is spent: with 99 cards held, one more card as the prize still fits.
    // Without room, the card is used up all the same.
    spin.given = has_room(app, prize);
    if (spin.given) give(app, prize);
    did(app, Deed::played_roulette);
    return purchase.keep() ? spin : Spin{};
}

std::string GetRouletDialogText(const Spin& spin) {
    if (spin.prize < 0) return say::not_stored;
    const std::string name = "『" + GetRouletteItemName(spin.prize) + "』";
    if (!spin.given) return say::no_room_for_prize(name);
    const ItemCount prize = GDAT::rouletteItemTbl[spin.prize];
    const std::string count =
        prize.count < 2
            ? ""
            : std::to_string(prize.count) + (prize.item == thing::draw_ticket ? "枚" : "個");
    return say::prize_won(name, count);
}

int ring_place(int prize) { return (GDAT::rlt_panelTbl[prize] + 2) % 8; }

int stop_angle(int place) { return GDAT::rlt_stop_arrow_tbl[place].stop; }

int GetRouletteCursor(int angle) {
    for (int place = 0; place < GDAT::rlt_stop_arrow_tbl.size(); ++place) {
        const WheelPanel panel = GDAT::rlt_stop_arrow_tbl[place];
        // A panel that lies across 0 degrees has a negative start: for -20 to 20, an angle of 350
        // is compared as -10.
        const int from = panel.first < 0 ? angle - 360 : angle;
        if ((angle >= panel.first && angle <= panel.last) ||
            (from >= panel.first && from <= panel.last))
            return place;
    }
    return 0;
}

}  // namespace seirinki

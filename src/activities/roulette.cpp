/*
 * Settles turns of the roulette and converts between prizes, wheel positions and angles.
 * `SetRouletteItem` completes a turn before anything is shown. Its prize number then leads through
 * `wheel_position` to `stop_angle`, while `GetRouletteCursor` goes from an angle back to a
 * position.
 */
#include "activities/roulette.h"

#include <algorithm>

#include "activities/feature_unlocks.h"
#include "activities/purchase.h"
#include "activities/rewards.h"
#include "common/counted_actions.h"
#include "common/random.h"
#include "data/tables/activities.h"
#include "data/tables/arena.h"
#include "messages/activities.h"
#include "messages/shops.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/party.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

int GetRouletCount(const GameLib& app) { return get(app, saved::roulette_plays); }
bool can_play_roulette(const GameLib& app) {
    return is_feature_unlocked(app, MenuFeature::roulette) && GetRouletCount(app) > 0;
}

void RouletteCntAdd(GameLib& app, int amount) {
    set(app, saved::roulette_plays, std::clamp(GetRouletCount(app) + amount, 0, kMaxItemCount));
    update_ticket_items(app);
}

std::string GetRouletteItemName(int prize) {
    return std::string(GetItemName(GDAT::rouletteItemTbl[prize].item));
}

std::string GetRouletteIItemNum(int prize) {
    return std::to_string(GDAT::rouletteItemTbl[prize].count) + "個";
}

int roulette_icon(int prize) { return get_item_icon(GDAT::rouletteItemTbl[prize].item); }

int random_roulette_prize(GameLib& app) {
    // Each table entry is a prize's share of 100. With shares of 10, 30 and 60, a roll of 25
    // becomes 15 and then -15, so prize 1 is picked. The loop has no other end, so the shares must
    // add up to at least 100.
    int roll = srnd(app) % 100;
    for (int prize = 0;; ++prize) {
        roll -= GDAT::rlt_item_tbl[prize];
        if (roll < 0) return prize;
    }
}

RouletteResult SetRouletteItem(GameLib& app) {
    Transaction transaction(app);
    RouletteCntAdd(app, -1);
    RouletteResult result{.prize = random_roulette_prize(app)};
    const ItemCount prize = GDAT::rouletteItemTbl[result.prize];
    // Without room for the prize, the turn still counts and the card is spent.
    result.was_given = has_room_for(app, prize);
    if (result.was_given) give_reward(app, prize);
    count_action(app, CountedAction::played_roulette);
    return transaction.commit() ? result : RouletteResult{};  // prize -1: the turn wasn't stored
}

std::string GetRouletDialogText(const RouletteResult& result) {
    // This comes first because -1 is no index into the prize table.
    if (result.prize < 0) return message::not_stored;
    const std::string name = "『" + GetRouletteItemName(result.prize) + "』";
    if (!result.was_given) return message::no_room_for_prize(name);
    const ItemCount prize = GDAT::rouletteItemTbl[result.prize];
    if (prize.count < 2) return message::prize_won(name, "");
    const char* unit = prize.item == item_id::draw_ticket ? "枚" : "個";
    return message::prize_won(name, std::to_string(prize.count) + unit);
}

int wheel_position(int prize) {
    // The table counts the positions from the top.
    constexpr int kPositions = 8, kTopPosition = 2;
    // Table position 0, the top, becomes 2 when counted from the left, and 7 becomes 9 % 8 = 1.
    return (GDAT::rlt_panelTbl[prize] + kTopPosition) % kPositions;
}

int stop_angle(int position) { return GDAT::rlt_stop_arrow_tbl[position].stop; }

int GetRouletteCursor(int angle) {
    for (int position = 0; position < GDAT::rlt_stop_arrow_tbl.size(); ++position) {
        const WheelPanel panel = GDAT::rlt_stop_arrow_tbl[position];
        const auto contains = [&](int value) {
            return value >= panel.first && value <= panel.last;
        };
        // A panel from -20 to 20 contains the angle 350 only as 350 - 360 = -10, so such a panel
        // is tested with both values.
        const bool extends_across_0 = panel.first < 0;
        if (contains(angle) || (extends_across_0 && contains(angle - 360))) return position;
    }
    return 0;
}

}  // namespace seirinki

/*
 * Draws prizes from a box whose remaining contents are worked out from a fixed prize table and
 * saved counts of drawn copies. A screen would first get a price from gacha_price, pass it to
 * gacha_refusal and gacha_question, and then hand the same price to SetGatyaReslut, which pays and
 * draws. The chance texts, the room checks and the draw itself share GetGatyaBoxItemNum, so they
 * agree on what is left. SetGatyaReslut also leaves the best rank of the draw in `gatya_rare`,
 * which the sharing functions read afterwards. A separate step, merge_duplicate_gear, turns
 * duplicate equipment in a save into higher levels.
 */
#include "activities/crafting_draw.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <set>

#include "activities/purchase.h"
#include "common/random.h"
#include "common/text.h"
#include "data/engine/menus.h"
#include "data/tables/crafting.h"
#include "data/texts/premium.h"
#include "messages/activities.h"
#include "party/gear.h"
#include "party/inventory_lists.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/roster.h"
#include "platform/device_services.h"
#include "platform/purse.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// The functions without a `box` parameter work on this box.
constexpr int kBox = 0;

/// Returns the chance that the next draw gives one of these `copies` copies, in percent. The number
/// is cut off after three decimals, as explained to the player below the list.
std::string percentage_text(const GameLib& app, int copies) {
    // Integer division cuts off the rest: 2 of 111 copies give 200000 / 111 = 1801, shown as
    // "1.801". The lower limit of 1 prevents a division by zero when the box is empty, and the
    // text is then "0.000".
    const int thousandths = 100'000 * copies / std::max(1, GetGatyaBoxAmount(app, kBox));
    char percent[16];
    std::snprintf(percent, sizeof percent, "%d.%03d", thousandths / 1000, thousandths % 1000);
    return percent;
}

}  // namespace

// The saved counts are indexed by the row's `slot`, not by its position in the table. If more
// copies were counted than the table has, the result is 0, so that the row can't reduce the total
// of the box.
int GetGatyaBoxItemNum(const GameLib& app, int box, int prize) {
    const BoxPrize row = GDAT::gatya_box_table[box][prize];
    return std::max(0, row.copies - get(app, saved::drawn_prize_counts[row.slot]));
}

int GetGatyaBoxAmount(const GameLib& app, int box) {
    int amount = 0;
    for (int prize = 0; prize < GDAT::gatya_box_table[box].size(); ++prize) {
        amount += GetGatyaBoxItemNum(app, box, prize);
    }
    return amount;
}

double GetGatyaPercent(const GameLib& app, int box, int prize) {
    const int all = GetGatyaBoxAmount(app, box);
    return all < 1 ? 0 : 100.0 * GetGatyaBoxItemNum(app, box, prize) / all;
}

std::string GetGatyaKakurituText(const GameLib& app, const HaveItem& row) {
    return Format("『出現確率　{0}％({1}/{2})』",
                  {percentage_text(app, row.Amount), std::to_string(row.Amount),
                   std::to_string(GetGatyaBoxAmount(app, kBox))});
}

std::string rank_chance_text(const GameLib& app, int rank) {
    int copies = 0;
    for (int prize = 0; prize < GDAT::gatya_box_table[kBox].size(); ++prize)
        if (GDAT::gatya_box_table[kBox][prize].rank == rank)
            copies += GetGatyaBoxItemNum(app, kBox, prize);
    return percentage_text(app, copies) + "％";
}

int get_gatya_item(GameLib& app, int box) {
    // SetGatyaReslut calls this once per prize, so the refill can also happen in the middle of a
    // tenfold draw.
    if (GetGatyaBoxAmount(app, box) <= 0) ResetGatyaBox(app, box);
    int remaining = srnd_i(app, RandomStream::prize_draws, GetGatyaBoxAmount(app, box));
    for (int prize = 0;; ++prize) {
        remaining -= GetGatyaBoxItemNum(app, box, prize);
        // Each row covers as many numbers as it has copies left. With 2 and 3 copies in the first
        // two rows, 0 and 1 pick row 0, and 2 to 4 pick row 1. A row without copies is never
        // picked. The loop has no other end, so the number must be below the total of the box.
        if (remaining < 0) return prize;
    }
}

void ResetGatyaBox(GameLib& app, int box) {
    for (const BoxPrize& row : GDAT::gatya_box_table[box]) {
        set(app, saved::drawn_prize_counts[row.slot], 0);
    }
}

GachaPrice gacha_price(const GameLib& app, bool is_tenfold_draw) {
    const int tickets = get(app, saved::prize_draw_tickets);
    const int ticket_price = is_tenfold_draw ? 10 : 1;
    // Tickets are used only if they cover the whole price. With 9 tickets, ten draws cost 1000
    // star stones, and the tickets stay.
    if (tickets >= ticket_price)
        return {.prize_count = ticket_price, .amount = ticket_price, .uses_tickets = true};
    // Star stones for ten draws give an additional prize.
    if (is_tenfold_draw) return {.prize_count = 11, .amount = 1000, .uses_tickets = false};
    return {.prize_count = 1, .amount = 100, .uses_tickets = false};
}

namespace {

std::string price_text(const GachaPrice& price) {
    return std::string(
               GetItemName(price.uses_tickets ? item_id::draw_ticket : item_id::star_stones)) +
           std::to_string(price.amount) + (price.uses_tickets ? "枚" : "個");
}

/// Returns the highest number of weapons or armour that this many draws can give.
int max_drawn_gear(const GameLib& app, GearKind gear, int count) {
    // A box with exactly `count` copies isn't refilled during these draws, because get_gatya_item
    // refills it only when a further prize is needed.
    const bool box_refills = GetGatyaBoxAmount(app, kBox) < count;
    if (box_refills) return count;  // the refilled box contains all gear again
    int copies = 0;
    const auto prizes = GDAT::gatya_box_table[kBox];
    for (int prize = 0; prize < prizes.size(); ++prize)
        if (is_gear_of_kind(gear, prizes[prize].item))
            copies += GetGatyaBoxItemNum(app, kBox, prize);
    return std::min(count, copies);
}

/// Returns an item that might not fit into the bag after this many draws, or -1 if there is enough
/// room. If there might be too many weapons, returns the first of all weapons, and the same for
/// armour.
int TryGetGatyaOverItem(const GameLib& app, int count) {
    const auto prizes = GDAT::gatya_box_table[kBox];
    for (int prize = 0; prize < prizes.size(); ++prize) {
        const int item = prizes[prize].item;
        // Weapons and armour are counted per kind below, because different pieces share the same
        // room.
        if (IsWeapon(item) || IsArmor(item)) continue;
        const int max_copies = std::min(count, GetGatyaBoxItemNum(app, kBox, prize));
        if (max_copies > bag_room(app, item)) return item;
    }
    for (const GearKind gear : {GearKind::armour, GearKind::weapon}) {
        // If the party already has more than the limit, the room counts as 0, and a single
        // possible piece is enough to refuse the draw.
        const int room = std::max(0, get_now_gear_max(app, gear) - get_have_gear_num(app, gear));
        if (max_drawn_gear(app, gear, count) > room) return first_item_of(gear);
    }
    return -1;
}

void give_prize(GameLib& app, const BoxPrize& prize) {
    if (!IsWeapon(prize.item) && !IsArmor(prize.item)) {
        AddItem(app, prize.item, 1);
        return;
    }
    add_new_gear(app, gear_kind(prize.item), prize.item, std::array{prize.strength});
}

}  // namespace

std::optional<GachaMessage> gacha_refusal(const GameLib& app, const GachaPrice& price) {
    // Tickets need no check here, because gacha_price chooses them only if there are enough.
    if (!price.uses_tickets && kakin_dat_get(app) < price.amount)
        return GachaMessage{message::too_few_stones_to_forge, ""};
    const int item = TryGetGatyaOverItem(app, price.prize_count);
    if (item < 0) return std::nullopt;
    if (!IsWeapon(item) && !IsArmor(item)) {
        return GachaMessage{message::may_be_too_many(GetItemName(item)), ""};
    }
    // For equipment, the item only shows which kind lacks room, so the message names the kind
    // instead of the item.
    return GachaMessage{message::no_room_to_forge(IsArmor(item) ? "防具" : "武器"),
                        message::how_to_make_room};
}

GachaMessage gacha_question(const GameLib& app, const GachaPrice& price) {
    const int remaining = GetGatyaBoxAmount(app, kBox);
    // The plain question is enough if the box lasts for the whole draw. With 11 copies left,
    // eleven prizes empty the box but don't refill it.
    if (remaining >= price.prize_count)
        return {message::forge_gear, "(" + price_text(price) + "消費)"};
    const std::string count = std::to_string(remaining);
    return {message::forge_gear_for(price_text(price)),
            remaining > 0 ? message::box_resets_halfway(count) : message::box_resets_first(count)};
}

std::vector<int> SetGatyaReslut(GameLib& app, const GachaPrice& price) {
    // Payment, drawn counts and prizes belong to one transaction, so that they are stored
    // together. For this reason, the star stones are changed with `kStoreLater`.
    Transaction transaction(app);
    if (price.uses_tickets)
        AddTicket(app, -price.amount);
    else
        kakin_dat_add(app, -price.amount, kStoreLater);
    std::vector<int> prizes;
    int max_rank = 0;
    for (int i = 0; i < price.prize_count; ++i) {
        const int row = get_gatya_item(app, kBox);
        const BoxPrize prize = GDAT::gatya_box_table[kBox][row];
        // This has to happen before the next turn of the loop, so that get_gatya_item no longer
        // finds this copy.
        add(app, saved::drawn_prize_counts[prize.slot], 1);
        give_prize(app, prize);
        max_rank = std::max(max_rank, prize.rank);
        prizes.push_back(row);
    }
    if (!transaction.commit()) return {};
    // Set only after a successful commit, so a failed draw doesn't change what can be shared.
    app.gatya_rare = static_cast<std::int16_t>(max_rank);
    return prizes;
}

bool refill_gacha_box(GameLib& app) {
    Transaction transaction(app);
    ResetGatyaBox(app, kBox);
    return transaction.commit();
}

bool IsSharePostReq(const GameLib& app) {
    constexpr int kLowestSharedRank = 3;
    return get(app, saved::option_sharing) && app.gatya_rare >= kLowestSharedRank;
}

std::string GetShareText(const GameLib& app) {
    return message::rare_gear_forged(GDAT::gatya_rare_str_tbl[app.gatya_rare]);
}

std::string GetSharePostGatyaMsg(const GameLib& app) {
    if (get(app, saved::share_bonus_paid)) return "";
    return message::sharing_brings_ten(GetItemName(item_id::star_stones));
}

void RequestSharePost(GameLib& app) {
    // The bonus and the mark that it was paid are in the same transaction. Later calls skip this
    // block and only share the text.
    if (!get(app, saved::share_bonus_paid)) {
        constexpr int kShareBonus = 10;
        Transaction transaction(app);
        kakin_dat_add(app, kShareBonus, kStoreLater);
        set(app, saved::share_bonus_paid, 1);
        transaction.commit();
    }
    share_text(app, message::shared_forging(GDAT::gatya_rare_str_tbl[app.gatya_rare]));
}

namespace {

/// Returns the positions of all weapons or armour that the party has, starting with those that
/// characters wear.
std::vector<int> owned_gear_positions(const GameLib& app, GearKind gear) {
    // The order matters to merge_duplicate_gear, which keeps the first piece of each item: a worn
    // piece has to come before its copies in the bag.
    std::vector<int> positions;
    for (int character = 0; character < kCharacters; ++character) {
        const int position = equipped_position(app, gear, character);
        if (position >= 0) positions.push_back(position);
    }
    for (int position = 0; position < kBagSlots; ++position)
        if (gear_piece_at(app, gear, position).item >= 0) positions.push_back(position);
    return positions;
}

/// Raises the level of a prize for each further copy that was drawn. If the player has raised the
/// level even more, it stays.
void apply_drawn_copies(GameLib& app, GearKind gear, int position, const BoxPrize& prize) {
    // The first copy is the piece itself and adds nothing. With strength 5, a step of 2 for the
    // rank and 3 drawn copies, the level is 5 + 2 * 2 = 9. A piece that is already at level 12
    // stays there.
    const int extra_copies = std::max(0, get(app, saved::drawn_prize_counts[prize.slot]) - 1);
    const int prize_level = prize.strength + extra_copies * SYSDAT::gatya_wep_add_tbl[prize.rank];
    const int level = std::max(prize_level, gear_level(app, gear, position));
    set_gear_param(app, gear, gear_piece_at(app, gear, position).data_id, gear_field::level,
                   std::min(GetSoubiLvMax(), level));
}

}  // namespace

void merge_duplicate_gear(GameLib& app) {
    if (get(app, saved::duplicate_gear_merged)) return;
    set(app, saved::duplicate_gear_merged, 1);
    const auto box = GDAT::gatya_box_table[kBox];
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        std::set<int> seen_items;
        std::vector<int> duplicates;
        for (const int position : owned_gear_positions(app, gear)) {
            const int item = gear_piece_at(app, gear, position).item;
            const auto prize = std::ranges::find(box, item, &BoxPrize::item);
            // Equipment that isn't a prize of the box is neither raised nor discarded.
            if (prize == box.end()) continue;
            const bool is_new = seen_items.insert(item).second;
            const bool is_equipped = position >= kFirstEquippedPosition;
            // If two characters wear the same item and the bag has two more, both worn pieces are
            // raised and both in the bag are discarded. If nobody wears it, the first one in the
            // bag stays.
            if (is_new || is_equipped)
                apply_drawn_copies(app, gear, position, *prize);
            else
                duplicates.push_back(position);
        }
        // Discards the pieces only after the loop, because the loop still reads pieces by their
        // positions.
        discard_gear(app, gear, duplicates);
    }
}

}  // namespace seirinki

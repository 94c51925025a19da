/*
 * Keeps the crafting box as a table of prizes plus a saved count of copies drawn for each slot, so
 * the contents are computed as table minus counts and a refill just sets the counts to zero. A
 * draw runs from `draw_price` through `draw_refusal` and `draw_question` to `SetGatyaReslut`,
 * which pays, picks each prize with `get_gatya_item`, counts it and hands it over. The rarest rank
 * of the last stored draw stays in `app.gatya_rare`, from which the sharing functions take their
 * decision and their text.
 */
#include "features/draw.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "common/random.h"
#include "common/text.h"
#include "data/engine/menus.h"
#include "data/tables/crafting.h"
#include "data/texts/premium.h"
#include "features/purchase.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/lists.h"
#include "party/roster.h"
#include "platform/device_services.h"
#include "platform/purse.h"
#include "say/pastimes.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kBox = 0;

/// Returns the chance that the next draw gives one of these `copies` copies, in percent. The number
/// is cut off after three decimals, as explained to the player below the list.
std::string percent_of(const GameLib& app, int copies) {
    // Integer division cuts the number off instead of rounding it: 2 copies of 111 give 200'000 /
    // 111 = 1801, written as "1.801". An empty box counts as 1 here, which avoids a division by
    // zero and gives "0.000".
    const int thousandths = 100'000 * copies / std::max(1, GetGatyaBoxAmount(app, kBox));
    char percent[16];
    std::snprintf(percent, sizeof percent, "%d.%03d", thousandths / 1000, thousandths % 1000);
    return percent;
}

}  // namespace

int GetGatyaBoxItemNum(const GameLib& app, int box, int prize) {
    const BoxPrize row = GDAT::gatya_box_table[box][prize];
    // Stays at zero when a saved count exceeds the copies in the table, so that such a row can't
    // lower the total of the box.
    return std::max(0, row.copies - get(app, place::draw_counts[row.slot]));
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
                  {percent_of(app, row.Amount), std::to_string(row.Amount),
                   std::to_string(GetGatyaBoxAmount(app, kBox))});
}

std::string chance_of_rank(const GameLib& app, int rank) {
    int copies = 0;
    for (int prize = 0; prize < GDAT::gatya_box_table[kBox].size(); ++prize)
        if (GDAT::gatya_box_table[kBox][prize].rank == rank)
            copies += GetGatyaBoxItemNum(app, kBox, prize);
    // The copies are added up before the division, so the number is cut off once. Adding the
    // percentages of the single rows could give a slightly lower result.
    return percent_of(app, copies) + "％";
}

int get_gatya_item(GameLib& app, int box) {
    if (GetGatyaBoxAmount(app, box) <= 0) ResetGatyaBox(app, box);
    // Each copy left stands for one number. With 2 and 3 copies in the first rows, the number 2
    // becomes 0 after row 0, which is not yet negative, then -3 after row 1, so row 1 is drawn.
    // Rows without copies subtract nothing and are passed over. The loop has no other end, so the
    // number must be below the total of the same counts.
    int left = srnd_i(app, Stream::draws, GetGatyaBoxAmount(app, box));
    for (int prize = 0;; ++prize) {
        left -= GetGatyaBoxItemNum(app, box, prize);
        if (left < 0) return prize;
    }
}

void ResetGatyaBox(GameLib& app, int box) {
    for (const BoxPrize& row : GDAT::gatya_box_table[box]) {
        set(app, place::draw_counts[row.slot], 0);
    }
}

DrawPrice draw_price(const GameLib& app, bool ten) {
    const int tickets = get(app, place::draw_tickets);
    // With 9 tickets, ten draws cost 1000 stones and bring 11 prizes; the 9 tickets are not used
    // in part.
    if (ten) return tickets < 10 ? DrawPrice{11, 1000, false} : DrawPrice{10, 10, true};
    return tickets < 1 ? DrawPrice{1, 100, false} : DrawPrice{1, 1, true};
}

namespace {

std::string written_price(const DrawPrice& price) {
    return std::string(GetItemName(price.tickets ? thing::draw_ticket : thing::star_stones)) +
           std::to_string(price.amount) + (price.tickets ? "枚" : "個");
}

/// Returns an item that might not fit into the bag after this many draws, or -1 if there is enough
/// room. If there might be too many weapons, returns the first of all weapons, and the same for
/// armour.
int TryGetGatyaOverItem(const GameLib& app, int count) {
    int pieces[2]{};
    int prize = 0;
    for (const BoxPrize& row : GDAT::gatya_box_table[kBox]) {
        // A prize can't come more often than it is drawn or than copies are left: ten draws with 3
        // copies left bring at most 3. The row number must advance for gear and other items alike,
        // to stay in step with the table.
        const int may_come = std::min(count, GetGatyaBoxItemNum(app, kBox, prize++));
        if (IsWeapon(row.item) || IsArmor(row.item)) {
            pieces[static_cast<int>(gear_of(row.item))] += may_come;
        } else if (may_come > room_in_bag(app, row.item)) {
            return row.item;
        }
    }
    // If the box is refilled between these draws, the prizes can include any equipment.
    const bool refills = GetGatyaBoxAmount(app, kBox) < count;
    for (const Gear gear : {Gear::armour, Gear::weapon}) {
        const int room = std::max(0, get_now_gear_max(app, gear) - get_have_gear_num(app, gear));
        // The sum over all rows can exceed the number of draws, because each row was limited on
        // its own, so it is limited again here.
        const int may_come = refills ? count : std::min(count, pieces[static_cast<int>(gear)]);
        if (may_come > room) return first_item_of(gear);
    }
    return -1;
}

void give(GameLib& app, const BoxPrize& prize) {
    if (!IsWeapon(prize.item) && !IsArmor(prize.item)) {
        AddItem(app, prize.item, 1);
        return;
    }
    add_new_gear(app, gear_of(prize.item), prize.item, std::array{prize.strength});
}

}  // namespace

std::optional<DrawText> draw_refusal(const GameLib& app, const DrawPrice& price) {
    // Tickets aren't checked here, because `draw_price` chooses them only when there are enough.
    // The price must therefore be a current one.
    if (!price.tickets && kakin_dat_get(app) < price.amount)
        return DrawText{say::too_few_stones_to_forge, ""};
    // Room is needed for the number of prizes, not for the amount paid: 1000 stones bring 11
    // pieces.
    const int item = TryGetGatyaOverItem(app, price.count);
    if (item < 0) return std::nullopt;
    if (!IsWeapon(item) && !IsArmor(item)) {
        return DrawText{say::may_be_too_many(GetItemName(item)), ""};
    }
    return DrawText{say::no_room_to_forge(IsArmor(item) ? "防具" : "武器"), say::how_to_make_room};
}

DrawText draw_question(const GameLib& app, const DrawPrice& price) {
    const int left = GetGatyaBoxAmount(app, kBox);
    if (left >= price.count) return {say::forge_gear, "(" + written_price(price) + "消費)"};
    const std::string count = std::to_string(left);
    // With 4 copies left and ten draws, the box is refilled before the fifth draw; with none left,
    // before the first.
    return {say::forge_gear_for(written_price(price)),
            left > 0 ? say::box_resets_halfway(count) : say::box_resets_first(count)};
}

std::vector<int> SetGatyaReslut(GameLib& app, const DrawPrice& price) {
    // Opened before the payment, so that the price, the counts and the prizes are stored together
    // by the one `keep` below.
    Purchase purchase(app);
    price.tickets ? AddTicket(app, -price.amount)
                  : static_cast<void>(kakin_dat_add(app, -price.amount, false));
    std::vector<int> drawn;
    int rarest = 0;
    for (int i = 0; i < price.count; ++i) {
        const int row = get_gatya_item(app, kBox);
        const BoxPrize prize = GDAT::gatya_box_table[kBox][row];
        // Must happen before the next pick, or the same copy could be drawn twice. It also comes
        // after a possible refill in `get_gatya_item`, so the prize is counted against the new
        // box.
        add(app, place::draw_counts[prize.slot], 1);
        give(app, prize);
        rarest = std::max(rarest, prize.rank);
        drawn.push_back(row);
    }
    if (!purchase.keep()) return {};
    // Set only once the draw is stored, so a failed one can't offer its prizes for sharing.
    app.gatya_rare = static_cast<std::int16_t>(rarest);
    return drawn;
}

bool reset_draw(GameLib& app) {
    Purchase purchase(app);
    ResetGatyaBox(app, kBox);
    return purchase.keep();
}

bool IsSharePostReq(const GameLib& app) {
    return get(app, place::option_sharing) && app.gatya_rare >= 3;
}

std::string GetShareText(const GameLib& app) {
    return say::rare_gear_forged(GDAT::gatya_rare_str_tbl[app.gatya_rare]);
}

std::string GetSharePostGatyaMsg(const GameLib& app) {
    if (get(app, place::share_bonus_paid)) return "";
    return say::sharing_brings_ten(GetItemName(thing::star_stones));
}

void RequestSharePost(GameLib& app) {
    if (!get(app, place::share_bonus_paid)) {
        // The stones and the mark that they were paid belong to one purchase. The text below is
        // shared whether or not there was a bonus.
        Purchase gift(app);
        kakin_dat_add(app, 10, false);
        set(app, place::share_bonus_paid, 1);
        gift.keep();
    }
    share_text(app, say::shared_forging(GDAT::gatya_rare_str_tbl[app.gatya_rare]));
}

void merge_drawn_gear(GameLib& app) {
    if (get(app, place::draw_gear_checked)) return;
    set(app, place::draw_gear_checked, 1);
    const auto box = GDAT::gatya_box_table[kBox];
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        // Remembers, for each row of the box, whether a piece that stays has been found.
        std::vector<bool> seen(static_cast<std::size_t>(box.size()));
        std::vector<int> spare;
        const auto look = [&](int position, bool in_bag) {
            const Piece piece = piece_at(app, gear, position);
            int row = 0;
            while (row < box.size() && box[row].item != piece.item) ++row;
            // Empty places and gear that isn't in the box are left as they are.
            if (piece.item < 0 || row == box.size()) return;
            // Only pieces in the bag can become spare. If two characters wear the same kind, both
            // keep theirs, and both get the new level.
            if (in_bag && seen[row]) return spare.push_back(position);
            seen[row] = true;
            const BoxPrize prize = box[row];
            const int more = std::max(0, get(app, place::draw_counts[prize.slot]) - 1);
            // The first copy gives the basic strength and each further one adds the step of its
            // rank. For a strength of 5, a step of 2 and 3 copies drawn, the level is 5 + 2 * 2 =
            // 9. Levels that the player has forged aren't added to this; the higher of the two
            // counts.
            const int drawn = prize.strength + more * SYSDAT::gatya_wep_add_tbl[prize.rank];
            const int forged = gear_level(app, gear, position);  // levels that the player has added
            set_gear_param(app, gear, piece.record, gear_part::level,
                           std::min(GetSoubiLvMax(), std::max(drawn, forged)));
        };
        // Worn pieces come first, so that they are the ones that stay and their doubles in the bag
        // become spare.
        for (int who = 0; who < kCharacters; ++who) {
            const int position = worn_position(app, gear, who);
            if (position >= 0) look(position, false);
        }
        for (int position = 0; position < kBagPlaces; ++position) look(position, true);
        // Discarded after the whole bag has been looked at, so no position is read after the bag
        // has changed.
        discard_gear(app, gear, spare);
    }
}

}  // namespace seirinki

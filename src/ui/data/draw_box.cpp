/*
 * Computes what is left in a draw box and the chance of each prize. The remaining copies are the
 * base: their sum is the box's amount, and a prize's share of it is its chance.
 */
#include "ui/data/draw_box.h"

#include <algorithm>
#include <cstdio>

#include "common/text.h"
#include "data/tables/crafting.h"
#include "party/lists.h"
#include "state/save_map.h"

namespace seirinki {

int GetGatyaBoxItemNum(const GameLib& app, int box, int prize) {
    const BoxPrize row = GDAT::gatya_box_table[box][prize];
    // Stops at 0 if more draws are saved than the table has copies.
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
    // An empty box gives 0 instead of a division by zero; 3 copies out of 40 give 7.5, shown as
    // 7.500.
    return all < 1 ? 0 : 100.0 * GetGatyaBoxItemNum(app, box, prize) / all;
}

std::string GetGatyaKakurituText(const GameLib& app, const HaveItem& row) {
    constexpr int kBox = 0;
    char percent[16];
    std::snprintf(percent, sizeof percent, "%.3f", GetGatyaPercent(app, kBox, row.ListIndex));
    return Format("『出現確率　{0}％({1}/{2})』", {percent, std::to_string(row.Amount),
                                                   std::to_string(GetGatyaBoxAmount(app, kBox))});
}

}  // namespace seirinki

#pragma once

#include <string>

namespace seirinki {
struct GameLib;
struct HaveItem;

// The box from which gear is drawn: prizes that are there a few times each.

/// How often a prize is still in a box, and how many prizes there are in all.
int GetGatyaBoxItemNum(const GameLib& app, int box, int prize);
int GetGatyaBoxAmount(const GameLib& app, int box);
/// The chance of a prize, in percent.
double GetGatyaPercent(const GameLib& app, int box, int prize);
/// "『出現確率　1.802％(2/111)』" of a row of the box's list.
std::string GetGatyaKakurituText(const GameLib& app, const HaveItem& row);

}  // namespace seirinki

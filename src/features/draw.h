#pragma once

#include <optional>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;
struct HaveItem;

// The crafting draw: gear comes out of a box in which every prize lies a few times. What is drawn
// is gone until the box is empty or the player fills it again. Each saved game has a box of its
// own.

// How many copies of a prize are left in the box, and of all prizes together. A prize is a row of
// the box's table.
int GetGatyaBoxItemNum(const GameLib& app, int box, int prize);
int GetGatyaBoxAmount(const GameLib& app, int box);
/// The chance of a prize for its row in the box's list: "『出現確率　1.801％(2/111)』".
std::string GetGatyaKakurituText(const GameLib& app, const HaveItem& row);
/// How likely the next prize is of a rank: "13.513％".
std::string chance_of_rank(const GameLib& app, int rank);

/// Draws a prize at random, likelier the more copies of it are left. An empty box is filled first.
/// The prize stays in the box until the caller counts it in `draw_counts`.
int get_gatya_item(GameLib& app, int box);
/// Fills the box.
void ResetGatyaBox(GameLib& app, int box);

/// The price of one draw or of ten at once: tickets when there are enough, else star stones. Ten
/// tickets bring ten prizes, the stones for ten bring eleven.
struct DrawPrice {
    int count;
    int amount;
    bool tickets;
};
DrawPrice draw_price(const GameLib& app, bool ten);

struct DrawText {
    std::string text, sub;
};
/// Why the party can't draw at this price: it has too few stones, or the prizes might not fit into
/// the bag. None when it can.
std::optional<DrawText> draw_refusal(const GameLib& app, const DrawPrice& price);
/// The question that the player answers before the draw.
DrawText draw_question(const GameLib& app, const DrawPrice& price);

/// Pays, draws and stores the game. Returns the prizes in the order in which they were drawn; none
/// when the game could not be stored, and then nothing has changed.
std::vector<int> SetGatyaReslut(GameLib& app, const DrawPrice& price);
/// Refills the box because the player wants it; false when that could not be stored.
bool reset_draw(GameLib& app);

// After a draw with a prize of the two highest ranks, the player can share the news with others.
// The first time brings star stones.
bool IsSharePostReq(const GameLib& app);
std::string GetShareText(const GameLib& app);
std::string GetSharePostGatyaMsg(const GameLib& app);
void RequestSharePost(GameLib& app);

/// For saved games from a version that kept every drawn piece: leaves one piece of each kind, with
/// a higher level the more of them were drawn. Happens once for each saved game.
void merge_drawn_gear(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// The chance of a prize, in percent.
double GetGatyaPercent(const GameLib& app, int box, int prize);

}  // namespace seirinki

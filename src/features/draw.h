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

// A prize is a row of the box's table.
int GetGatyaBoxItemNum(const GameLib& app, int box, int prize);
int GetGatyaBoxAmount(const GameLib& app, int box);
/// "『出現確率　1.801％(2/111)』" of a row of the box's list.
std::string GetGatyaKakurituText(const GameLib& app, const HaveItem& row);
/// "13.513％": how likely the next prize is of a rank.
std::string chance_of_rank(const GameLib& app, int rank);

/// Draws a prize, likelier the more there are of it. An empty box is filled first. The prize stays
/// in the box until it is counted.
int get_gatya_item(GameLib& app, int box);
/// Fills the box.
void ResetGatyaBox(GameLib& app, int box);

/// What a draw of one or of ten costs now: tickets when there are enough, which bring ten, else
/// stones, which bring eleven.
struct DrawPrice {
    int count;
    int amount;
    bool tickets;
};
DrawPrice draw_price(const GameLib& app, bool ten);

struct DrawText {
    std::string text, sub;
};
/// Why such a draw can't be paid or its prizes might not fit; none when all is well.
std::optional<DrawText> draw_refusal(const GameLib& app, const DrawPrice& price);
/// The question before it.
DrawText draw_question(const GameLib& app, const DrawPrice& price);

/// Pays, draws and stores the game. The prizes in the order in which they came; none when nothing
/// could be stored, and nothing has changed then.
std::vector<int> SetGatyaReslut(GameLib& app, const DrawPrice& price);
/// The player fills the box anew; false when that could not be stored.
bool reset_draw(GameLib& app);

// A player may tell others of a draw of the two highest ranks; the first time brings stones.
bool IsSharePostReq(const GameLib& app);
std::string GetShareText(const GameLib& app);
std::string GetSharePostGatyaMsg(const GameLib& app);
void RequestSharePost(GameLib& app);

/// Earlier games kept every piece that was drawn. Once for each saved game they become one of each,
/// stronger by the number drawn.
void merge_drawn_gear(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// The chance of a prize, in percent.
double GetGatyaPercent(const GameLib& app, int box, int prize);

}  // namespace seirinki

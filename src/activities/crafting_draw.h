#pragma once

#include <optional>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;
struct HaveItem;

// The crafting draw, which gives the party random equipment from a box. The box has several copies
// of each prize. A drawn copy is gone until the box is refilled, either because it is empty or
// because the player asks for it. Each save has its own box.

// Return how many copies are left in the box: of one prize, and of all prizes together. `prize` is
// a row in the table of prizes.
int GetGatyaBoxItemNum(const GameLib& app, int box, int prize);
int GetGatyaBoxAmount(const GameLib& app, int box);
/// Returns the chance of a prize as text for the list of prizes: "『出現確率　1.801％(2/111)』".
std::string GetGatyaKakurituText(const GameLib& app, const HaveItem& row);
/// Returns the chance that the next prize has this rank: "13.513％".
std::string rank_chance_text(const GameLib& app, int rank);

/// Picks a random prize. Each remaining copy has the same chance. Refills the box first if it is
/// empty. The caller has to count the prize in `drawn_prize_counts` to remove it from the box.
int get_gatya_item(GameLib& app, int box);
/// Refills the box.
void ResetGatyaBox(GameLib& app, int box);

/// The price of one draw or of ten draws at once. The player pays with tickets, or with star stones
/// if there aren't enough tickets. Ten tickets give ten prizes, but the star stones for ten draws
/// give eleven.
struct GachaPrice {
    int prize_count;
    int amount;
    bool uses_tickets;
};
GachaPrice gacha_price(const GameLib& app, bool is_tenfold_draw);

struct GachaMessage {
    std::string text, detail;
};
/// Returns why the party can't draw at this price: it doesn't have enough star stones, or the
/// prizes might not fit into the bag. Returns no value if it can draw.
std::optional<GachaMessage> gacha_refusal(const GameLib& app, const GachaPrice& price);
/// Returns the question that the player has to confirm before the draw.
GachaMessage gacha_question(const GameLib& app, const GachaPrice& price);

/// Pays, draws the prizes and saves. Returns the prizes in the order in which they were drawn. If
/// saving fails, returns no prizes, and nothing has changed.
std::vector<int> SetGatyaReslut(GameLib& app, const GachaPrice& price);
/// Refills the box at the player's request. Returns false if the change couldn't be stored.
bool refill_gacha_box(GameLib& app);

// Whether the player can share the result of this draw, which is possible for prizes of the two
// highest ranks. Sharing for the first time gives star stones.
bool IsSharePostReq(const GameLib& app);
std::string GetShareText(const GameLib& app);
std::string GetSharePostGatyaMsg(const GameLib& app);
void RequestSharePost(GameLib& app);

/// Updates saves from older versions, which kept every drawn piece of equipment. Deletes duplicates
/// from the bag, but keeps all pieces that characters wear. Raises the level of the remaining
/// pieces for each further copy that was drawn. Runs once per save.
void merge_duplicate_gear(GameLib& app);

// Not called yet: the function below.

/// Returns the chance of a prize, in percent.
double GetGatyaPercent(const GameLib& app, int box, int prize);

}  // namespace seirinki

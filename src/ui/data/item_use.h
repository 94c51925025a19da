#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// The result of using an item from the menu.
enum class EItemUseCommand : int {
    SendCommand,  ///< a field item: `message` says what it did, or why it can't be used now
    HealItem,
    StatUp,
    HpMpUp,
    ErrFull = 10,  ///< the item would change nothing
    ErrNonUse = 11,
};

struct ItemUse {
    EItemUseCommand command = EItemUseCommand::ErrNonUse;
    std::string message;   ///< up to three lines
    bool use_all = false;  ///< none of the item is left
};

inline constexpr int kUseAll = 0;

/// What an item of the menu is used on: the field, one party member or the whole party.
enum class ItemTarget { field, member, party };
ItemTarget GetItemTarget(int item);
/// Whether an item raises a stat permanently.
bool raises_stats(int item);
/// The same for stats other than maximum HP and EP.
bool raises_other_stats(int item);
/// Returns the number of ways to use an item: 2 (one piece or all) when several can be used at
/// once, else 1.
int ItemUseTabMax(int item);

/// Uses up to `count` pieces of an item on the character in a party slot, or on the whole party if
/// the item is for all. Pieces that would have no effect aren't used up. `menuChrHealFlg` tells
/// which slots were healed.
ItemUse itemUse(GameLib& app, int party_slot, int item, int count = 1);

}  // namespace seirinki

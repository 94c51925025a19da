#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// What came of using something from the menu.
enum class EItemUseCommand : int {
    SendCommand,  ///< something happened on the field, or nothing can be done now
    HealItem,
    StatUp,
    HpMpUp,
    ErrFull = 10,  ///< it would change nothing
    ErrNonUse = 11,
};

struct ItemUse {
    EItemUseCommand command = EItemUseCommand::ErrNonUse;
    std::string message;   ///< up to three lines
    bool use_all = false;  ///< it was the last one
};

inline constexpr int kUseAll = 0;

/// Whom an item of the menu is for.
enum class ItemTarget { field, member, party };
ItemTarget GetItemTarget(int item);
/// Whether it raises a stat for good.
bool raises_stats(int item);
/// The same for stats other than HP and EP.
bool raises_other_stats(int item);
/// 2 when several can be used at once, else 1.
int ItemUseTabMax(int item);

/// Uses up to `count` of an item on whoever stands in a party slot, or on all if it is for all.
/// Only what does something is used up. `menuChrHealFlg` tells which slots were healed.
ItemUse itemUse(GameLib& app, int party_slot, int item, int count = 1);

}  // namespace seirinki

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/tabs.h"

namespace seirinki {
struct GameLib;
}

// Item, shop and skill screens tell each other what to show through numbers that are packed into
// the phase of a layer.

namespace seirinki::XdGUI {

/// What a list of items is for.
enum class EItemView {
    None = -1,
    Menu,
    Gatya,
    GatyaResult,
    Battle,
    Makaizou,
    Reward,
    DropDetail,
    DropHatake,
    DropTrophy,
    CustomMain,
    MenuEquip,
    MenuEquipAce,
    MenuEquipMagyoku,
    KyoukaMajyoyaku,
};

/// From where a list was opened, by the number that phases contain.
enum class ECall : int {
    None = 0,
    ComTabEnd = 99,
    QuestReward = 100,
    ShopBuyItem = 200,
    ShopSellItem = 300,
    ShopGuildSellItem = 301,
    ShopZakkaya = 400,
    ShopBuyKakin = 500,
    ZukanReward = 600,
    GatyaResultList = 700,
    ShopGuild = 800,
    ShopGuildSeed = 801,
};

namespace ItemListMode {
enum : int {
    Normal,
    Housyuu,
    ShopBuy,
    ShopSell,
    Yobi,
    ShopKakin,
    Zukan,
    GatyaList,
    ShopGuild,
    GatyaResult,
};
}

// Phases of the screens for saves, options and help.
namespace SystemTabPha {
enum : int {
    LoadMenu = 0,
    SaveMenu = 1,
    LoadOnly = 2,
    SaveOnly = 4,
    SaveKakin = 5,  ///< before stones are bought
    SaveKani = 6,
    HelpOnly = 10,
    OptionOnly = 11,
    MenuSystem = 12,
    SaveKoukoku = 200,
};
}
namespace SaveLoadMode {
enum : int {
    Load = 0,
    Save = 1,
    OtherModeStart = 3,
    SaveOnly = 99,
    SaveKakin = 100,
    SaveKoukoku = 200,
};
}
enum class SaveLoadAction { Save, Load, SaveKakin };
/// Why stones are looked after: bought, or brought up to date.
enum SaveKakinPointIn : int { POINT_IN_BUY, POINT_IN_UPDATE };

/// Which marks the rows of a list of gear show.
struct SViewSet {
    bool IsRemoveDisp = false, IsLockDisp = false, IsCheckIcon = false, IsEquipIcon = false;
};

/// Phase of an item screen.
struct ItemPhase {
    int mode = ItemListMode::Normal;
    EItemView type = EItemView::Menu;
    int itemId = -1;      ///< up to 4094; -1 for none
    int itemUseType = 0;  ///< of the item, 0 to 15

    friend bool operator==(const ItemPhase&, const ItemPhase&) = default;
};
int ComposePhase(const ItemPhase& phase);
ItemPhase DecomposeItemPhase(int phase);

/// Phase of a skill screen.
struct SkillPhase {
    int charId = 0;
    int type = 0;  ///< tab, 0 to 7
    int skillId = -1;
    bool isBattle = false;

    friend bool operator==(const SkillPhase&, const SkillPhase&) = default;
};
int ComposePhase(const SkillPhase& phase);
SkillPhase DecomposeSkillPhase(int phase);

/// Asks the player for a quantity; the screens below take no input meanwhile. `action` runs unless
/// the player cancels.
void DialogSelectQuantity(GameLib& app, std::function<void()> action, std::string text,
                          std::vector<int> phaseArray);
/// The same for things that cost star stones. The dialog also shows the total price and how many
/// stones the player has; `buy` gets the quantity. If tickets are sold, `tickets` is the number
/// that the player has, which is shown as well.
void DialogBuyForStones(GameLib& app, std::string text, int price, int most,
                        std::function<void(int)> buy, int tickets = -1);
/// Shows a message; the screens below take no input until it is read. Nobody calls it yet.
void DialogStrEnd(GameLib& app, std::string text, std::function<void()> action = {});

}  // namespace seirinki::XdGUI

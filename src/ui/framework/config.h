#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/screen_names.h"  // made of the templates in content/screens

// The vocabulary between the engine and the screens.

namespace seirinki::XdGUI {

/// How a screen comes and goes.
enum class ETransition {
    None = 0,       ///< at once
    Fade = 1,       ///< the whole picture through black
    FadeLayer = 2,  ///< the layer alone
};

/// Messages to running screens. Those that don't know one ignore it.
enum class ECommand {
    None = -1,
    Back,
    BattleTurnStart,
    TabSelect,
    TabActive,
    TabType,
    TabInfoEnable,
    TabInfoDisable,
    TabUtilityUpdate,
    TabFocusSet,
    TabFocusDelete,
    TabAdd,
    TabSelectMode,
    CockpitSelect,
    CockpitActive,
    CockpitUpdate,
    CockpitEfeReq,
    CockpitGatya,
    CockpitChara,
    SelectItemID,
    SelectEquip,
    ResetEquip,
    ChangeEquip,
    ChangeWeapon,
    ChangeArmor,
    ItemLIstUpdate,
    ChangeGuide,
    TopSetBalloon,
    TopSetInfo,
    GatyaButtonUpdate,
    SetCustomDisNum,
    TboxKeySelect,
    ShopBuyNumSet,
    NameInputSelect,
    PremiumPassBuy,
    BtlHeaderActive,
    BtlJinkeiDescSet,
    BtlKoyuuGrayDown,
    BtlCockpitUpData,
    SetSelectAmount,
    SetSelectAmountEnd,
    TopCharaDataUpdate,
    TopQuestDataUpdate,
    TopMenuMoveInit,
    JinkeiInfoUpdate,
    OptPadSettingEnd,
    BtlResulrJinkeiUpdate,
    ComposterAllSelectInit,
    ComposterAllSelect,
};

/// Sounds of the interface.
enum class ESound { None = -1, OK = 0, NG = 0, Cancel, Select, ItemUse, QClear };

/// A screen to open, and how.
struct Opening {
    EPrefab screen = EPrefab::None;
    int layer = -1;  ///< below 0 for the lowest free one
    int phase = 0;
    std::vector<int> param{};
    ETransition trans = ETransition::None;
    std::string cname{};  ///< name of its classes when that is not the template's
};

// Layers: 0 to 7 hold screens, 8 the dialog; later ones cover earlier ones.
inline constexpr int LAYER_MAX = 8;
inline constexpr int DialogLayer = 8;
inline constexpr int AllLayerCount = 9;

}  // namespace seirinki::XdGUI

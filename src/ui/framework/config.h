#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/screen_names.h"  // generated from the templates in content/screens

// Types and constants that the engine and the screens share.

namespace seirinki::XdGUI {

/// How a screen appears and disappears.
enum class ETransition {
    None = 0,       ///< without a transition
    Fade = 1,       ///< the whole screen fades to black and back
    FadeLayer = 2,  ///< only the screen's layer fades
};

/// Commands for running screens. A screen ignores commands that it doesn't know.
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

/// A screen to open, and how to open it.
struct ScreenRequest {
    EPrefab screen = EPrefab::None;
    int layer = -1;            ///< negative = lowest free layer
    int phase = 0;             ///< selects what the screen shows; each screen has its own values
    std::vector<int> param{};  ///< further values for the screen
    ETransition trans = ETransition::None;
    /// The name under which the screen's classes are registered. Empty if it is the template's
    /// name.
    std::string cname{};
};

// Layers 0 to 7 hold screens, and layer 8 holds the dialog. Higher layers cover lower ones.
inline constexpr int LAYER_MAX = 8;
inline constexpr int DialogLayer = 8;
inline constexpr int AllLayerCount = 9;
/// Functions that take a layer use this value for all layers, if their comments say so.
inline constexpr int kAllLayers = -1;
/// Returns the layer of the tab bar that belongs to the screen on `layer`.
constexpr int tab_layer(int layer) { return layer + 1; }

}  // namespace seirinki::XdGUI

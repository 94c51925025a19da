#include "core/menu_frame.h"

#include <algorithm>
#include <utility>

#include "core/field_frame.h"
#include "core/phases.h"
#include "effects/map_look.h"
#include "field/actors/field_buttons.h"
#include "field/actors/field_menu.h"
#include "input/buttons.h"
#include "input/keys.h"
#include "menu/menu_ground.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki {
namespace {

using XdGUI::ECommand;
using XdGUI::EPrefab;
namespace Bridge = XdGUI::Bridge;

constexpr int kFadeFrames = 8, kBackLabel = 2, kMenuLabel = 1;

/// Screens that the back key leaves, those on top first. Others ask for it themselves.
constexpr EPrefab kLeftByBack[] = {
    EPrefab::Menu02_CustomBugu,     EPrefab::Menu03_Equip01,      EPrefab::Menu03_Equip,
    EPrefab::Menu02_skill,          EPrefab::Menu02_skillTree,    EPrefab::Menu01_ItemBugu,
    EPrefab::Menu01_ItemUse_Stat,   EPrefab::Menu01_ItemUse_All,  EPrefab::Menu01_item,
    EPrefab::Menu01_ItemBuguKyouka, EPrefab::Menu01_ItemBuguShop, EPrefab::Menu01_itemShop,
    EPrefab::Menu06_Trophy,         EPrefab::Menu07_Book,         EPrefab::Menu08_Quest,
    EPrefab::Menu09_strategy02,     EPrefab::Menu09_Strategy,     EPrefab::Menu09_Jinkei,
    EPrefab::MenuSystemTab,
};

void send_back(GameLib& app) {
    const auto open = std::ranges::find_if(
        kLeftByBack, [&](EPrefab screen) { return Bridge::IsContainPrefab(app, screen); });
    if (open == std::end(kLeftByBack) || Bridge::IsSleepPrefab(app, *open)) return;
    Bridge::SendCommand(app, ECommand::Back, *open, 0);
}

void close_menu(GameLib& app) {
    constexpr int kFadeSpeed = 8;
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIEnd(app, XdGUI::ETransition::FadeLayer);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.menuBackFadeTime = -kFadeFrames;
}

void go_back(GameLib& app) {
    if (app.sys->wk.menu_soft_key_skip) return;  // a screen has taken this press
    const bool top_rests = Bridge::IsSleepPrefab(app, EPrefab::Menu00_TOP);
    top_rests || Bridge::IsDialogRunning(app) ? send_back(app) : close_menu(app);
}

/// The menu is gone: the field hears keys again, but not the one that closed it.
void return_to_field(GameLib& app) {
    app.map_rewrite_flg = 1;
    app.mnuFlg = 0;
    app.back_fade_flg = 0;
    app.sys->shared_data.key_spr_not_draw = 0;
    set(app, place::field_menu_open, 0);
    app.sftKeyChg = kMenuLabel;
    app.joyTrg &= ~kSoft1;
    Bridge::BackBtn::End(app);
    TopMenuEnd(app);
}

void fade(GameLib& app) {
    std::int16_t& time = app.menuBackFadeTime;
    if (time > 0) {
        --time;
    } else if (++time == 0) {
        return_to_field(app);
    }
}

void run_screen_over_field(GameLib& app) {
    if (menu_fade_update(app) || Bridge::IsActive(app)) return;
    return_to_field(app);
}

}  // namespace

void menu_ctrl(GameLib& app) {
    if (app.mnuFlg == kScreenOverField) return run_screen_over_field(app);
    MapBloomOff(app);
    app.sftKeyChg = kBackLabel;
    if (app.menuBackFadeTime != 0) {
        fade(app);
    } else if (app.joyOldOffTrg & kSoft1) {
        go_back(app);
    }
    app.sys->wk.menu_soft_key_skip = false;
}

void draw_menu_ground(GameLib& app) {
    if (app.mnuFlg == 0) return;
    const bool over_field = app.mnuFlg == kScreenOverField;
    draw_menu_back(app, menu_ground_alpha(over_field ? app.menuFadeTime2 : app.menuBackFadeTime));
}

int field_menu_set_up(GameLib& app) {
    app.gamPha = kPhaseFieldMenu + 1;
    app.sftKeyChg = kBackLabel;
    app.sftKeyChg2 = 0;
    app.sys->shared_data.key_spr_not_draw = 1;
    paint_scr(app);
    return kWait;
}

int field_menu(GameLib& app) {
    paint_scr(app);
    draw_menu_ground(app);
    menu_ctrl(app);
    FieldBtnDraw(app);
    if (!Bridge::IsActive(app) && app.mnuFlg == 0) app.gamPha = app.bk_gamPha;
    return kWait;
}

}  // namespace seirinki

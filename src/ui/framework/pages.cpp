#include "ui/framework/pages.h"

#include <bit>
#include <utility>

#include "input/keys.h"
#include "state/game_lib.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/press_buffer.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI::Bridge {
namespace {

constexpr int kFrozenFrames = 3;

bool has_layer(unsigned layers, int layer) { return layers >> layer & 1; }

bool let_screens_handle_back(GameLib& app) {
    for (int layer = DialogLayer; layer >= 0; --layer) {
        const Driver::LayerInfo* info = Driver::layer(app, layer);
        ControllerBase* screen = info && ChkLayer(app, layer) ? info->Controller.get() : nullptr;
        if (screen && !IsSleepLayer(app, layer) && screen->Back()) return true;
    }
    return false;
}

/// Moves the focus from a list to its tabs. While the player uses keys, the first press of the back
/// key does this. Lists that another page covers are ignored.
bool move_focus_to_tabs(GameLib& app) {
    if (!IsKeyInput(app)) return false;
    for (int layer = LAYER_MAX - 1; layer >= 0; --layer) {
        const bool takes_input = IsLayerRunning(app, layer) && !IsSleepLayer(app, layer) &&
                                 Driver::IsInteractable(app, layer);
        if (!takes_input) continue;
        const bool has_moved = InputFocus::SetTryTabSelectMode(app, layer);
        if (has_moved) return true;
    }
    return false;
}

void cover_lower_screens(GameLib& app, OpenPage& page, LowerScreens lower_screens) {
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        if (!IsLayerRunning(app, layer)) continue;
        page.lower_layers |= 1u << layer;
        if (IsSleepLayer(app, layer)) continue;
        if (lower_screens == LowerScreens::hidden) {
            page.hidden_layers |= 1u << layer;
            XdGUISleep(app, layer);
        } else if (Driver::IsInteractable(app, layer)) {
            page.locked_layers |= 1u << layer;
            Driver::SetInteractable(app, layer, false);
        }
    }
}

void close_page_screens(GameLib& app, const OpenPage& page) {
    for (int layer = LAYER_MAX - 1; layer >= 0; --layer) {
        if (IsLayerRunning(app, layer) && !has_layer(page.lower_layers, layer))
            XdGUIEndLayer(app, layer);
    }
}

/// Shows the screens below a page again, and only then closes the page, because the focus returns
/// only to screens that are awake. Screens that another page still locks become visible, but aren't
/// notified.
void close_page(GameLib& app, const OpenPage& page) {
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        if (has_layer(page.locked_layers, layer)) Driver::SetInteractable(app, layer, true);
        if (!has_layer(page.hidden_layers | page.locked_layers, layer)) continue;
        if (Driver::IsInteractable(app, layer)) {
            XdGUIWakeup(app, layer);
        } else {
            Driver::SetLayerActive(app, layer, true);
        }
    }
    close_page_screens(app, page);
}

/// Sets whether a press on a party member's panel makes that member the leader of the party.
void SetTopCockpitSelect(GameLib& app, bool active) {
    SendCommand(app, ECommand::CockpitSelect, EPrefab::Menu_Base, active);
}

}  // namespace

void open_page(GameLib& app, ScreenRequest page, std::vector<ScreenRequest> side_screens,
               LowerScreens lower_screens) {
    auto open = [&app, page = std::move(page), side_screens = std::move(side_screens),
                 lower_screens]() mutable {
        OpenPage& new_page = screen_state(app).pages.emplace_back();
        cover_lower_screens(app, new_page, lower_screens);
        // The highest bit of `lower_layers` is the top layer, so its width is the layer above.
        const int free_layer = std::bit_width(new_page.lower_layers);
        if (page.layer < 0) page.layer = free_layer;
        for (const ScreenRequest& other : side_screens) XdGUIStack(app, other);
        XdGUIAdd(app, page);
        BackBtn::Init(app);
    };
    Driver::SetNotFlipWait(app, kFrozenFrames, std::move(open));
}

bool leave_page(GameLib& app) {
    if (screen_state(app).pages.empty()) return false;
    Driver::SetNotFlipWait(app, kFrozenFrames, [&app] {
        std::vector<OpenPage>& pages = screen_state(app).pages;
        if (pages.empty()) return;
        const OpenPage page = pages.back();
        pages.pop_back();
        close_page(app, page);
        SetTopCockpitSelect(app, IsContainPrefab(app, EPrefab::Menu00_TOP));
    });
    return true;
}

void change_page(GameLib& app, ScreenRequest page) {
    Driver::SetNotFlipWait(app, kFrozenFrames, [&app, page = std::move(page)] {
        close_page_screens(app, screen_state(app).pages.back());
        XdGUIAdd(app, page);
        BackBtn::Init(app);
    });
}

void change_all_pages(GameLib& app, ScreenRequest screen) {
    Driver::SetNotFlipWait(app, kFrozenFrames, [&app, screen = std::move(screen)] {
        screen_state(app).pages.clear();
        for (int layer = LAYER_MAX - 1; layer > screen.layer; --layer) {
            if (IsLayerRunning(app, layer)) XdGUIEndLayer(app, layer);
        }
        XdGUIChange(app, screen);
        BackBtn::Init(app);
    });
}

void go_back(GameLib& app) {
    if (!Driver::IsFrameInteractable(app) || reject_double_back(app)) return;
    const bool was_handled = let_screens_handle_back(app);
    if (was_handled) {
        app.joyTrg &= ~(kSoftKey1 | kSoftKey2);  // otherwise a battle would react to the same press
        return;
    }
    if (IsBattle(app)) return;
    const bool has_gone_back = move_focus_to_tabs(app) || leave_page(app);
    if (has_gone_back) return Sound::PlaySe(app, ESound::Cancel);
    Menu::close_menu_screens(app);
}

}  // namespace seirinki::XdGUI::Bridge

#include "ui/framework/pages.h"

#include <bit>
#include <utility>

#include "input/keys.h"
#include "state/game_lib.h"
#include "ui/data/menu_top.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/presses.h"
#include "ui/framework/screen_work.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI::Bridge {
namespace {

constexpr int kStillFrames = 3;

bool has(unsigned layers, int layer) { return layers >> layer & 1; }

bool asks_screens(GameLib& app) {
    for (int layer = DialogLayer; layer >= 0; --layer) {
        const Driver::LayerInfo* info = Driver::layer(app, layer);
        ControllerBase* screen = info && ChkLayer(app, layer) ? info->Controller.get() : nullptr;
        if (screen && !IsSleepLayer(app, layer) && screen->Back()) return true;
    }
    return false;
}

/// Moves the focus from a list to its tabs. While the player uses keys, the first press of the back
/// key does this. Lists that another page covers are ignored.
bool goes_to_tabs(GameLib& app) {
    if (!IsKeyInput(app)) return false;
    for (int layer = LAYER_MAX - 1; layer >= 0; --layer) {
        if (IsLayerRunning(app, layer) && !IsSleepLayer(app, layer) &&
            Driver::IsInteractable(app, layer) && InputFocus::SetTryTabSelectMode(app, layer)) {
            return true;
        }
    }
    return false;
}

void cover(GameLib& app, OpenPage& page, Below below) {
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        if (!IsLayerRunning(app, layer)) continue;
        page.ran |= 1u << layer;
        if (IsSleepLayer(app, layer)) continue;
        if (below == Below::sleeps) {
            page.slept |= 1u << layer;
            XdGUISleep(app, layer);
        } else if (Driver::IsInteractable(app, layer)) {
            page.locked |= 1u << layer;
            Driver::SetInteractable(app, layer, false);
        }
    }
}

void end_page(GameLib& app, const OpenPage& page) {
    for (int layer = LAYER_MAX - 1; layer >= 0; --layer) {
        if (IsLayerRunning(app, layer) && !has(page.ran, layer)) XdGUIEndLayer(app, layer);
    }
}

/// Shows the screens below a page again, and only then closes the page, because the focus returns
/// only to screens that are awake. Screens that another page still locks become visible, but aren't
/// notified.
void uncover(GameLib& app, const OpenPage& page) {
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        if (has(page.locked, layer)) Driver::SetInteractable(app, layer, true);
        if (!has(page.slept | page.locked, layer)) continue;
        if (Driver::IsInteractable(app, layer)) {
            XdGUIWakeup(app, layer);
        } else {
            Driver::SetLayerActive(app, layer, true);
        }
    }
    end_page(app, page);
}

/// Sets whether a press on a party member's panel makes that member the leader of the party.
void SetTopCockpitSelect(GameLib& app, bool active) {
    SendCommand(app, ECommand::CockpitSelect, EPrefab::Menu_Base, active);
}

}  // namespace

void open_page(GameLib& app, Opening page, std::vector<Opening> with, Below below) {
    Driver::SetNotFlipWait(app, kStillFrames,
                           [&app, page = std::move(page), with = std::move(with), below]() mutable {
                               OpenPage& covered = screen_work(app).pages.emplace_back();
                               cover(app, covered, below);
                               if (page.layer < 0) page.layer = std::bit_width(covered.ran);
                               for (const Opening& other : with) XdGUIStack(app, other);
                               XdGUIAdd(app, page);
                               BackBtn::Init(app, false);
                           });
}

bool leave_page(GameLib& app) {
    if (screen_work(app).pages.empty()) return false;
    Driver::SetNotFlipWait(app, kStillFrames, [&app] {
        std::vector<OpenPage>& pages = screen_work(app).pages;
        if (pages.empty()) return;
        const OpenPage page = pages.back();
        pages.pop_back();
        uncover(app, page);
        SetTopCockpitSelect(app, IsContainPrefab(app, EPrefab::Menu00_TOP));
    });
    return true;
}

void change_page(GameLib& app, Opening page) {
    Driver::SetNotFlipWait(app, kStillFrames, [&app, page = std::move(page)] {
        end_page(app, screen_work(app).pages.back());
        XdGUIAdd(app, page);
        BackBtn::Init(app, false);
    });
}

void change_all_pages(GameLib& app, Opening screen) {
    Driver::SetNotFlipWait(app, kStillFrames, [&app, screen = std::move(screen)] {
        screen_work(app).pages.clear();
        for (int layer = LAYER_MAX - 1; layer > screen.layer; --layer) {
            if (IsLayerRunning(app, layer)) XdGUIEndLayer(app, layer);
        }
        XdGUIChange(app, screen);
        BackBtn::Init(app, false);
    });
}

void go_back(GameLib& app) {
    if (!Driver::IsFrameInteractable(app) || repeats_way_back(app)) return;
    if (asks_screens(app)) {
        app.joyTrg &= ~(kSoft1 | kSoft2);  // otherwise a battle would react to the same press
        return;
    }
    if (IsBattle(app)) return;
    if (goes_to_tabs(app) || leave_page(app)) return Sound::PlaySe(app, ESound::Cancel);
    Menu::leave(app);
}

}  // namespace seirinki::XdGUI::Bridge

#include "menu/engine/engine_menus.h"

#include <cmath>
#include <utility>
#include <vector>

#include "input/keys.h"
#include "menu/backdrop.h"
#include "menu/menu_ground.h"
#include "menu/panel.h"
#include "menu/question.h"
#include "platform/sound.h"
#include "render/requests.h"
#include "state/game_system.h"

namespace seirinki {

struct MenuWork {
    std::vector<std::unique_ptr<EngineMenu>> open;
    bool closes = false;  ///< the top menu closes at the end of this frame
    std::string told;
    Question question;
    std::function<void()> yes;
};

namespace {

constexpr int kFadeSteps = 8, kReadKey = KEY_DIR_0 + 30;

/// Returns the vertical offset of the panel while it slides in or out. The offset is negative,
/// because the panel comes from above. The panel moves faster the further away it is.
float get_fade_ofsY(const GameLib& app) {
    constexpr float kHeight = 603;
    const int panel = app.menuFadeTime, ground = app.menuFadeTime2;
    const int away = panel + ground >= 0 ? panel : panel + kFadeSteps;
    if (away == 0) return 0;
    return -std::floor(std::pow(kHeight + static_cast<float>(app.sys->screen_ofy),
                                static_cast<float>(away) / kFadeSteps));
}

/// Draws a menu shifted down by `down` pixels. It gets its own layer, because all texts that are
/// flushed together move together.
void draw_moved(GameLib& app, EngineMenu& menu, float down) {
    const gameSystem& sys = *app.sys;
    const float x = sys.draw_ofx, y = sys.draw_ofy;
    const auto begin_layer = [&](float at) {
        req_flush(app, true, 0);
        g2d_req_init(app, sys.layer_zoom[sys.cam_layer], -1);
        set_draw_ofs(app, x, at);
    };
    begin_layer(y + down);
    menu.draw(app);
    begin_layer(y);
}

/// Handles the answer to a question or a message. Returns true while one is open; the menu itself
/// then gets no input in this frame.
bool hear_answer(GameLib& app, MenuWork& work) {
    if (!work.told.empty()) {
        if (!IsFinishDialog(app, kReadKey)) return true;
        snd_req_sub(app, sound::confirm, kChannelEffect);
        work.told.clear();
        return true;
    }
    if (!work.yes) return false;
    const bool back = app.joyTrg & (kSoft1 | kCancel);
    const int answer = back ? 1 : chosen_answer(app, 2);
    if (back) snd_req_sub(app, sound::confirm, kChannelEffect);
    if (answer < 0) return true;
    const auto yes = std::exchange(work.yes, nullptr);
    if (answer == 0) yes();
    return true;
}

}  // namespace

void add_menu(GameLib& app, std::unique_ptr<EngineMenu> menu) {
    if (!app.sys->menus) app.sys->menus = std::make_shared<MenuWork>();
    app.sys->menus->open.push_back(std::move(menu));
}

void kill_menu(GameLib& app) { app.sys->menus->closes = true; }

bool menu_ret(GameLib& app) {
    if (!(app.joyTrg & (kSoft1 | kCancel))) return false;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    kill_menu(app);
    return true;
}

void menu_ask(GameLib& app, std::string text, std::function<void()> yes) {
    snd_req_sub(app, sound::window, kChannelEffect);
    app.sys->menus->question.text = std::move(text);
    app.sys->menus->yes = std::move(yes);
    panel_cursor_set(app, 1);
}

void menu_tell(GameLib& app, std::string text) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.dialogAniTime = 0;
    app.sys->menus->told = std::move(text);
}

bool menu_exec(GameLib& app) {
    const std::shared_ptr<MenuWork> work = app.sys->menus;
    if (!work) return false;
    if (menu_fade_update(app)) return true;
    if (work->closes) {
        app.sys->menus = nullptr;
        return false;
    }
    if (!hear_answer(app, *work)) work->open.back()->control(app);
    if (!work->closes) return true;
    if (work->open.size() == 1) {
        app.menuFadeTime = app.menuFadeTime2 = -kFadeSteps;
        return true;
    }
    work->open.pop_back();
    work->closes = false;
    work->open.back()->shown_again(app);
    return true;
}

void menu_draw(GameLib& app) {
    const std::shared_ptr<MenuWork> work = app.sys->menus;
    if (!work) return;
    EngineMenu& menu = *work->open.back();
    const float down = get_fade_ofsY(app);
    down == 0 ? menu.draw(app) : draw_moved(app, menu, down);
    if (!work->told.empty()) dialog_style_msg_draw(app, work->told, kReadKey);
    if (!work->yes) return;
    constexpr int kDim = 150;
    back_mesh_draw(app, kDim);
    work->question.draw(app, app.sys->shared_data._selNum);
}

std::string_view open_engine_menu(const GameLib& app) {
    return app.sys->menus ? app.sys->menus->open.back()->name() : "";
}

}  // namespace seirinki

#include "ui/screens/system/system_tab.h"

#include <string_view>

#include "state/game_lib.h"
#include "ui/data/menu_top.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {
namespace {

/// A tab with the screen that it opens, and the phase of that.
struct Page {
    std::string_view label;
    EPrefab screen;
    int phase = 0;
};

std::vector<Page> all_pages(int phase) {
    using enum EPrefab;
    constexpr Page kSave{"セーブ", Menu_save_load, SaveLoadMode::Save};
    constexpr Page kLoad{"ロード", Menu_save_load, SaveLoadMode::Load};
    constexpr Page kHelp{"ヘルプ", HelpBase}, kOptions{"オプション", Option00};
    switch (phase) {
        case SystemTabPha::LoadMenu:
        case SystemTabPha::SaveMenu:
        case SystemTabPha::SaveKani:
            return {kSave, kLoad};
        case SystemTabPha::SaveOnly:
            return {kSave};
        case SystemTabPha::LoadOnly:
            return {kLoad};
        case SystemTabPha::HelpOnly:
            return {kHelp};
        case SystemTabPha::OptionOnly:
            return {kOptions};
        case SystemTabPha::MenuSystem:
            return {kHelp, kOptions, {"敵図鑑", Menu07_Book}, {"情報", Menu08_Info}};
        default:
            return {};
    }
}

/// Those whose screens the game has.
std::vector<Page> pages_of(GameLib& app, int phase) {
    std::vector<Page> pages = all_pages(phase);
    std::erase_if(pages, [&](const Page& page) { return !Bridge::has_screen(app, page.screen); });
    return pages;
}

}  // namespace

bool has_system_page(GameLib& app, int phase) { return !pages_of(app, phase).empty(); }

void MenuSystemTab_View::Initialize(const Mapper& screen) {
    for (const Page& page : pages_of(app, Bridge::GetPhase(app, Layer))) {
        TabName.emplace_back(page.label);
    }
    Menu_ComTab_View::Initialize(screen);
}

void MenuSystemTab_Controller::Initialize() {
    Menu_ComTab_Controller::Initialize();
    selected = Bridge::GetPhase(app, Layer) == SystemTabPha::LoadMenu ? 1 : 0;
    IsSendCommand = false;
    ActionSelect = [this](int index) { Bridge::XdGUIChange(app, page(index)); };
}

Opening MenuSystemTab_Controller::page(int index) const {
    const auto pages = pages_of(app, Bridge::GetPhase(app, Layer));
    const Page& open = pages[static_cast<std::size_t>(index)];
    return {.screen = open.screen, .layer = Layer - 1, .phase = open.phase};
}

/// Over the main menu the first page is there at once; over field and title it fades in.
void MenuSystemTab_Controller::Setup() {
    Menu_ComTab_Controller::Setup();
    Opening first = page(selected);
    if (!Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP)) {
        first.trans = ETransition::FadeLayer;
        Bridge::SetFadeSpeed(app, Driver::FadeSpd);
    }
    Bridge::XdGUIAdd(app, first);
}

void MenuSystemTab_Controller::Run() {
    Menu_ComTab_Controller::Run();
    if (Bridge::ChkOverlapLayer(app, EPrefab::MenuSystemTab, EPrefab::Menu_Base)) return;
    if (Bridge::BackBtn::Run(app, !left_)) back();
}

/// With keys it first leads from the page to the tabs.
void MenuSystemTab_Controller::back() {
    if (Bridge::IsKeyInput(app) && InputFocus::SetTryTabSelectMode(app, Layer - 1)) {
        return Bridge::Sound::PlaySe(app, ESound::Cancel);
    }
    left_ = true;
    Tab::InitPrefabTab(app);
    Bridge::BackBtn::ClearTitle(app);
    Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP) ? return_to_menu() : fade_out();
}

void MenuSystemTab_Controller::return_to_menu() {
    Driver::SetNotFlipWait(
        app, 3, [&app = app, layer = Layer - 1] { Common::BackButton(app, layer, true, true); });
}

void MenuSystemTab_Controller::fade_out() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::SetFadeSpeed(app, Driver::FadeSpdEnd);
    if (Bridge::GetPhase(app, Layer) == SystemTabPha::SaveKani) {
        Bridge::Menu::SetBackFadeOut(app);
        app.sftKeyChg = 0;
    } else {
        Bridge::Menu::SetBackFadeOutTitle(app);
    }
    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
}

}  // namespace seirinki::XdGUI

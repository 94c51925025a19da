/*
 * Chooses the tabs of the system menu by phase and opens the page of the selected tab on the layer
 * below. The view takes the labels and the controller takes the pages from the same filtered list,
 * so a tab index means the same in both. `Initialize` picks the first tab, `Setup` opens its page,
 * and later choices replace that page through `ActionSelect`.
 */
#include "ui/screens/system/system_tab.h"

#include <string>
#include <string_view>
#include <utility>

#include "messages/system.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// A tab, the screen that it opens, and the phase of that screen.
struct SystemPage {
    std::string_view label;
    EPrefab screen;
    int phase = 0;
};

// A phase without a case has no tabs, and `has_system_page` then returns false for it.
std::vector<SystemPage> all_pages(int phase) {
    using enum EPrefab;
    constexpr SystemPage kSave{"セーブ", Menu_save_load, SaveLoadMode::Save};
    constexpr SystemPage kLoad{"ロード", Menu_save_load, SaveLoadMode::Load};
    constexpr SystemPage kHelp{"ヘルプ", HelpBase}, kOptions{"オプション", Option00};
    switch (phase) {
        // These phases share the same two tabs. `LoadMenu` differs in the tab that is open at
        // first, which the controller decides.
        case SystemTabPha::LoadMenu:
        case SystemTabPha::SaveMenu:
        case SystemTabPha::SaveKani:
            return {kSave, kLoad};
        case SystemTabPha::SaveKakin:
            return {{"自動セーブ", Menu_save_load, SaveLoadMode::SaveKakin}};
        case SystemTabPha::SaveOnly:
            return {kSave};
        case SystemTabPha::LoadOnly:
            return {kLoad};
        case SystemTabPha::HelpOnly:
            return {kHelp};
        case SystemTabPha::OptionOnly:
            return {kOptions};
        case SystemTabPha::MenuSystem:
            return {
                kHelp, kOptions, {"敵図鑑", Menu07_Book}, {"情報", Menu08_Info}, {"写真", Photos}};
        default:
            return {};
    }
}

/// Returns the tabs of this phase, except those whose screens aren't implemented.
std::vector<SystemPage> available_pages(GameLib& app, int phase) {
    std::vector<SystemPage> pages = all_pages(phase);
    // Removing a page moves the later ones forward: without the options, "敵図鑑" is tab 1 instead of
    // 2. Tab indices therefore belong to this list and not to `all_pages`.
    std::erase_if(pages,
                  [&](const SystemPage& page) { return !Bridge::has_screen(app, page.screen); });
    return pages;
}

}  // namespace

bool has_system_page(GameLib& app, int phase) { return !available_pages(app, phase).empty(); }

void MenuSystemTab_View::Initialize(const Mapper& screen) {
    // The labels must be in `TabName` before the base class sets up the tab bar.
    for (const SystemPage& page : available_pages(app, Bridge::GetPhase(app, Layer))) {
        TabName.emplace_back(page.label);
    }
    Menu_ComTab_View::Initialize(screen);
}

void MenuSystemTab_Controller::Initialize() {
    Menu_ComTab_Controller::Initialize();
    constexpr int kFirstTab = 0, kLoadTab = 1;
    // Both tabs of `LoadMenu` use the same screen, so they are kept or removed together and "ロード"
    // is tab 1 whenever it exists.
    selected = Bridge::GetPhase(app, Layer) == SystemTabPha::LoadMenu ? kLoadTab : kFirstTab;
    IsSendCommand = false;
    ActionSelect = [this](int index) {
        app.help_idx = 0;  // the help topic is only remembered until the player opens another tab
        Bridge::XdGUIChange(app, page_of_tab(index));
    };
}

// The index must belong to a tab of the current phase, as it isn't checked. With no available
// page, even index 0 would be out of range, which `has_system_page` can rule out beforehand.
ScreenRequest MenuSystemTab_Controller::page_of_tab(int index) const {
    const auto pages = available_pages(app, Bridge::GetPhase(app, Layer));
    const SystemPage& page = pages[index];
    const int page_layer = Layer - 1;
    return {.screen = page.screen, .layer = page_layer, .phase = page.phase};
}

/// Opens the first page. Over the main menu it appears immediately; over the field and the title it
/// fades in.
void MenuSystemTab_Controller::Setup() {
    Menu_ComTab_Controller::Setup();
    ScreenRequest first = page_of_tab(selected);
    if (!Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP)) {
        first.trans = ETransition::FadeLayer;
        Bridge::SetFadeSpeed(app, Driver::FadeSpd);
    }
    Bridge::XdGUIAdd(app, first);
    Bridge::BackBtn::Init(app);
}

bool MenuSystemTab_Controller::Back() {
    const bool is_after_ending = Bridge::GetPhase(app, Layer) == SystemTabPha::SaveOnly;
    // In the other phases, false leaves the key to the caller.
    if (!is_after_ending) return false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    std::string question = message::go_back_to_title;
    constexpr int kCompletedStoryNotSaved = 1;
    // The note goes on a second line of the question, and only if the flag has this value.
    if (app.clr_save_flg == kCompletedStoryNotSaved)
        question.append("\n").append(message::cleared_game_is_kept);
    Bridge::ask_question(app, this, {.text = std::move(question)}, [this] {
        Bridge::SetFadeSpeed(app, Driver::FadeSpdEnd);
        Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    });
    // The key counts as handled as soon as the question is open. The screen ends later, in the
    // callback, if at all.
    return true;
}

namespace {

const Screen<MenuSystemTab_View, MenuSystemTab_Controller> kMenuSystemTab{"MenuSystemTab"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/party/tab_bar.h"

#include "party/roster.h"
#include "ui/data/char_info.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Returns the tabs of a list that was opened by a shop or a similar screen; `None` if the list has
/// no tabs of its own.
EComTab tabs_of_call(ECall call) {
    switch (call) {
        case ECall::GatyaResultList:
            return EComTab::ItemGatya;
        case ECall::DropDetail:
            return EComTab::DropDetail;
        case ECall::BattleItem:
            return EComTab::ItemBattle;
        case ECall::HatakeDetail:
            return EComTab::HatakeDetail;
        default:
            return EComTab::None;
    }
}

int tab_count(GameLib& app, EComTab mode) {
    return mode == EComTab::StatusChar ? player_num_get(app) : Tab::GetMax(app, mode);
}

/// Shows the face of a party member on the member's tab.
void show_face(GameLib& app, UiTab& tab, bool is_small) {
    constexpr float kSmallTabHeight = 66, kSmallFaceSize = 56;
    if (is_small) {
        rt::ui::box_of(*tab.Root()).size_offset.y = kSmallTabHeight;
        rt::ui::box_of(*tab.GetObj("soubi_tab_kao")).size_offset = rt::Vec2(kSmallFaceSize);
    }
    const int character = GetCharaID(app, tab.Id);
    tab.SetKao(Bridge::Sprite::GetStatusTabChrSprite(app, character));
}

}  // namespace

std::string Menu_ComTab_View::label(int index) const {
    const auto tab_index = static_cast<std::size_t>(index);
    if (tab_index < TabName.size()) return TabName[tab_index];
    return std::string(Tab::GetText(Tab::GetType(app, TabMode, index)).first);
}

void Menu_ComTab_View::Initialize(const Mapper& screen) {
    const Tab::TabBarPhase phase = Tab::Int2ComTab(Bridge::GetPhase(app, Layer));
    Call = phase.call;
    TabMode = Call ? tabs_of_call(static_cast<ECall>(Call)) : phase.tab;
    const bool shows_faces = TabMode == EComTab::StatusChar;
    screen.object("menu_tab_BTN")->set_active(!shows_faces);
    screen.object("soubi_tab_kao_BTN")->set_active(shows_faces);
    const int count = TabName.empty() ? tab_count(app, TabMode) : static_cast<int>(TabName.size());
    TabList =
        Layout::Make<UiTab>(app, screen, shows_faces ? "soubi_tab_kao_button" : "menu_tab_button",
                            count, [&](UiTab& tab, int i) {
                                tab.SetId(i);
                                tab.m_TabMax = count;
                                if (shows_faces)
                                    return show_face(app, tab, count > kMaxLargePanels);
                                tab.SetText(label(i));
                                if (FontSize > 0) tab.GetUibutton().SetFontSize(FontSize);
                            });
    Bridge::SetLayerTabMax(app, Layer, count);
    constexpr int kSubQuestTab = 1;
    if (TabMode == EComTab::Quest && count > kSubQuestTab) {
        TabList[kSubQuestTab]->ShowIconInfo(
            Bridge::Menu::IsNewNotice(app, Bridge::Menu::Entry::quests));
    }
}

void Menu_ComTab_Controller::Initialize() { Tab::InitStoredInfoAll(app); }

void Menu_ComTab_Controller::Setup() {
    Tab::SetTabNo(app, selected);
    SetTabCursor(selected, kForce);
    // In a shop, the tab bar has to open the list of its first tab. Elsewhere, the list is opened
    // together with the tab bar.
    const bool is_shop = view().Call != 0 && view().TabMode == EComTab::None;
    if (!is_shop) return;
    Tab::SetTabNo(app, 0);
    const int list_layer = Layer - 1;
    Tab::SelectTab(app, list_layer, Tab::Int2TabType(app, 0), view().Call);
}

void Menu_ComTab_Controller::Run() {
    for (const auto& tab : view().TabList) tab->Run();
    // The tabs handle taps from now on, because the screen is complete.
    if (has_click_actions_) return;
    has_click_actions_ = true;
    for (const auto& tab : view().TabList) {
        tab->SetOnClickAction([this](int index) { DecidedTab(index); });
    }
}

bool Menu_ComTab_Controller::SetTabCursor(int index, bool isForce) {
    if (Driver::state(app).isTabLock || (index == selected && !isForce)) return false;
    const bool moved = index != selected;
    selected = index;
    for (const auto& tab : view().TabList) tab->SetCursor(tab->Id == selected);
    return moved;
}

void Menu_ComTab_Controller::DecidedTab(int index, bool isCursorMove) {
    const bool has_moved = SetTabCursor(index);
    if (!has_moved) return;
    Bridge::Sound::PlaySe(app, isCursorMove ? ESound::Select : ESound::OK);
    if (ActionSelect) ActionSelect(index);
    const int list_layer = Layer - 1;
    if (IsSendCommand) Bridge::SendCommand(app, ECommand::TabSelect, list_layer, index);
}

void Menu_ComTab_Controller::AddTab(int add) {
    const int next = InputFocus::next_list_index(app, selected, add, view().TabMax());
    if (next != selected) return DecidedTab(next, kByKey);
    screen_state(app).focus.is_building_tab = false;  // no tab is being opened any more
}

/// Handles a command. `param` is a tab, except for these commands:
/// - `TabFocusSet`, `TabFocusDelete`: the layer whose focus is set or deleted
/// - `TabAdd`: the number of tabs by which the cursor moves
/// - `TabActive`: 1 to show the cursor, 0 to hide it
/// - `TabSelectMode`: 1 if the keys move between the tabs, otherwise 0
void Menu_ComTab_Controller::RecieveCommand(ECommand command, int param) {
    if (!has_view()) return;
    const auto index = static_cast<std::size_t>(param);
    const auto& tabs = view().TabList;
    switch (command) {
        case ECommand::TabSelect:
            SetTabCursor(param);
            return;
        case ECommand::TabActive:
            for (const auto& tab : tabs) tab->SetCursor(param != 0);
            return;
        case ECommand::TabInfoEnable:
        case ECommand::TabInfoDisable:
            if (index < tabs.size()) tabs[index]->ShowIconInfo(command == ECommand::TabInfoEnable);
            return;
        case ECommand::TabUtilityUpdate:
            return Tab::SetTabNo(app, selected);
        case ECommand::TabFocusSet:
            InputFocus::SetFocusAdd(app, param, InputFocus::widgets_of(tabs));
            InputFocus::FocusSet(app, tabs[selected].get());
            return;
        case ECommand::TabFocusDelete:
            return InputFocus::ISelectableListDelete(app, param);
        case ECommand::TabAdd:
            return AddTab(param);
        case ECommand::TabSelectMode:
            if (Driver::state(app).isTabLock) return;
            for (const auto& tab : tabs) tab->SetSelectTabMode(param != 0);
            return;
        default:
            return;
    }
}

namespace {

const Screen<Menu_ComTab_View, Menu_ComTab_Controller> kMenuComTab{"Menu_ComTab"};

}  // namespace

}  // namespace seirinki::XdGUI

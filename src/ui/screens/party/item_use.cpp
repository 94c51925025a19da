#include "ui/screens/party/item_use.h"

#include "party/items.h"
#include "party/roster.h"
#include "party/texts.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/effect.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

bool by_keys(GameLib& app) { return Driver::state(app).KeyInputFlag; }

}  // namespace

// The view

void Menu01_ItemUse_Stat_View::Initialize(const Mapper& screen) {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    item = param.empty() ? -1 : param[0];
    asks_whom = Bridge::GetPhase(app, Layer) == 0;
    for_all = GetItemTarget(item) == ItemTarget::party;
    Driver::SetRectTransformWindow(app, *screen.object("Shadow"));
    screen.object("select1")->set_active(asks_whom);
    screen.object("select2")->set_active(!asks_whom);
    tell_item(screen);
    if (asks_whom) {
        make_members(screen);
        return make_modes(screen);
    }
    for (const char* name : {"w240_dialog_N_BTN", "w240_dialog_Y_BTN"}) {
        const int id = static_cast<int>(answers.size());
        answers.push_back(std::make_unique<UiButton>(app, *screen.object(name), id));
    }
    answers[0]->SetText("やめる");
    answers[1]->SetText("使用する");
}

void Menu01_ItemUse_Stat_View::make_members(const Mapper& screen) {
    constexpr int kFitLarge = 4;
    const int count = player_num_get(app);
    const bool small = count > kFitLarge;
    screen.object("select_BTN")->set_active(!small);
    screen.object("select_6_BTN")->set_active(small);
    cockpits = Layout::Make<UiCockpit>(
        app, screen, small ? "cha_waku_mini_button" : "cha_waku_button", count,
        [&](UiCockpit& cockpit, int i) {
            const int who = GetCharaID(app, i);
            cockpit.SetId(i, who);
            cockpit.SetFace(who);
            cockpit.SetZoku(GetCharaTopZokuIdx(app, who));
            cockpit.StatusDrawModeChage(raises_other_stats(item) ? UiCockpit::Shows::stats
                                                                 : UiCockpit::Shows::points);
        });
    UpdateMembers();
    SelectMember(0);
}

void Menu01_ItemUse_Stat_View::make_modes(const Mapper& screen) {
    constexpr const char* kNames[] = {"１個使用", "全部使用"};
    modes = Layout::Make<ElementUseModeChangeTab>(
        app, screen, "select_dare_BTN", ItemUseTabMax(item),
        [&](ElementUseModeChangeTab& tab, int i) {
            UiButtonLock& button = *tab.GetUibutton();
            button.Id = i;
            button.SetText(kNames[i]);
            button.SetIconImg(Bridge::Sprite::GetMenuItemUseTabIcon(app, i, true));
            button.SetOnClickListener([this](int id) {
                if (id == mode) return;
                Bridge::Sound::PlaySe(app, ESound::OK);
                SelectMode(id);
            });
        });
    SelectMode(0);
}

void Menu01_ItemUse_Stat_View::tell_item(const Mapper& screen) {
    const Mapper panel = screen.child("item_dareni_waku");
    panel.get<rt::ui::Image>("icon")->sprite = Bridge::Sprite::GetSys00(app, get_item_icon(item));
    panel.get<rt::ui::Text>("category1/TEXT1")->text = GetItemName(item);
    const Description lines = GetItemDescription(app, item);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        panel.get<rt::ui::Text>("category2/TEXT" + std::to_string(i + 1))->text = lines[i];
    }
    count_ =
        UiNumberUtility::Make(panel, "kosuu_number/number", 2, UiNumberResource::GetSprite(app));
    UpdateCount();
}

void Menu01_ItemUse_Stat_View::UpdateCount() {
    count_.SetNumber(item_get(app, item), 0, 2, UiNumber::ZERO_FILL_MODE);
}

void Menu01_ItemUse_Stat_View::UpdateMembers() {
    for (const auto& cockpit : cockpits) {
        const CharInfo info = GetCharInfo(app, cockpit->CharId);
        cockpit->SetPoints(info);
        cockpit->SetStats(info);
    }
}

/// An item for all marks everybody.
void Menu01_ItemUse_Stat_View::SelectMember(int index) {
    member = index;
    for (const auto& cockpit : cockpits) cockpit->SetSelected(for_all || cockpit->Id == index);
}

void Menu01_ItemUse_Stat_View::SelectMode(int index) {
    mode = index;
    for (const auto& tab : modes) tab->SetActiveLock(tab->GetUibutton()->Id == index);
}

void Menu01_ItemUse_Stat_View::EfeDraw() {
    constexpr int kSparkle = 445, kLift = 20;
    for (const auto& cockpit : cockpits) {
        if (!app.menuChrHealFlg[cockpit->Id]) continue;
        const rt::Vec2 at =
            Bridge::Effect::GetXdObjectPosVector2(app, rt::ui::box_of(*cockpit->Root()), false);
        Bridge::Effect::Request(app, static_cast<int>(at.x), static_cast<int>(at.y) - kLift,
                                kSparkle);
    }
}

void Menu01_ItemUse_Stat_View::Run() {
    for (const auto& cockpit : cockpits) cockpit->Run();
    for (const auto& answer : answers) answer->Run();
}

// The controller

void Menu01_ItemUse_Stat_Controller::Setup() {
    for (const auto& cockpit : view().cockpits) {
        cockpit->SetOnClickAction([this](int index, int) { press(index); });
    }
    if (!view().asks_whom) {
        view().answers[0]->SetOnClickListener([this](int) { Bridge::go_back(app); });
        view().answers[1]->SetOnClickListener([this](int) {
            Bridge::Sound::PlaySe(app, ESound::OK);
            use(0);
        });
    }
    // The party is here already.
    if (view().asks_whom) Bridge::XdGUISleepPrefab(app, EPrefab::Menu_Base);
    focus();
}

void Menu01_ItemUse_Stat_Controller::focus() {
    const auto widgets = view().asks_whom ? InputFocus::widgets_of(view().cockpits)
                                          : InputFocus::widgets_of(view().answers);
    InputFocus::SetFocusAdd(app, Layer, widgets, [this](int index) {
        if (view().asks_whom) view().SelectMember(index);
    });
    InputFocus::ButtonKeyConnectLR(widgets);
    InputFocus::FocusSet(app, widgets.front(), by_keys(app));
    if (!view().asks_whom) return;
    const auto on_key = [this](int key, const auto& button, std::function<void()> action) {
        InputFocus::SetSpecialKeyActionSet(app, std::move(action), key, Layer, button->Root());
    };
    if (!view().for_all && view().cockpits.size() > 1) {
        on_key(InputFocus::SPECIAL_KEY_L, view().cockpits.front(), [this] { turn(-1); });
        on_key(InputFocus::SPECIAL_KEY_R, view().cockpits.back(), [this] { turn(1); });
    }
    if (view().modes.size() < 2) return;
    on_key(InputFocus::SPECIAL_KEY_X, view().modes.back(), [this] {
        Bridge::Sound::PlaySe(app, ESound::Select);
        view().SelectMode(1 - view().mode);
    });
}

void Menu01_ItemUse_Stat_Controller::turn(int step) {
    const int count = static_cast<int>(view().cockpits.size());
    const int next = (view().member + step + count) % count;
    Bridge::Sound::PlaySe(app, ESound::Select);
    InputFocus::FocusSet(app, view().cockpits[next].get(), by_keys(app));
    view().SelectMember(next);
}

void Menu01_ItemUse_Stat_Controller::press(int member) {
    view().SelectMember(member);
    Bridge::Sound::PlaySe(app, ESound::OK);
    use(member);
}

void Menu01_ItemUse_Stat_Controller::use(int member) {
    const ItemUse used = itemUse(app, member, view().item, view().mode == 0 ? 1 : kUseAll);
    switch (used.command) {
        case EItemUseCommand::ErrFull:
            return tell("すでに最大値なので使用できません！", false);
        case EItemUseCommand::ErrNonUse:
            return tell("現在使用できません！", false);
        case EItemUseCommand::HealItem:
            view().EfeDraw();
            break;
        default:
            break;
    }
    view().UpdateMembers();
    view().UpdateCount();
    if (!used.message.empty()) tell(used.message, used.use_all || !view().asks_whom);
}

void Menu01_ItemUse_Stat_Controller::tell(std::string message, bool then_close) {
    say(std::move(message), while_alive(this, [this, then_close] {
            if (then_close) Bridge::leave_page(app);
        }));
}

namespace {

const Screen<Menu01_ItemUse_Stat_View, Menu01_ItemUse_Stat_Controller> kMenu01ItemUseStat{
    "Menu01_ItemUse_Stat"};

}  // namespace

}  // namespace seirinki::XdGUI

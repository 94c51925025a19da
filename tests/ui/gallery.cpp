/*
 * Builds three demonstration screens from the framework's widgets: common controls with a long
 * list, panels of text and numbers, and rarer widgets such as mode tabs, trophies and a paged
 * strip. Each view finds its objects by path, creates the widgets and fills in sample values. The
 * controllers then attach the click actions, register the widgets for focus and link them for the
 * arrow keys, so a view has to be initialized before its controller's Setup. Clicks change the
 * view's state through methods such as select, choose_mode and show_page, which redraw all the
 * widgets concerned. Run passes each frame on to the widgets that need it.
 */
#include "ui/gallery.h"

#include <algorithm>

#include "ui/data/main_menu.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pattern.h"
#include "ui/framework/press_animation.h"

namespace gallery {

constexpr int kRows = 1000;

// The state is stored even if the row has no cursor object to show it.
void Row::SetSelected(bool selected) {
    IsSelected = selected;
    if (rt::Object* cursor = GetObj("CursorSA")) cursor->set_active(selected);
}

void View::Initialize(const Mapper& screen) {
    for (const char* name : {"plain", "small_sc_button", "grey"}) {
        // The number is taken before the button is added, so it equals the button's index: 0 to 2.
        // The arrow button below continues with 3.
        const int id = static_cast<int>(buttons.size());
        buttons.push_back(std::make_unique<UiButton>(app, *screen.object(name), id));
    }
    buttons[2]->SetGrayDown(true);
    value = std::make_unique<UiButtonArrow>(app, *screen.object("select_button"), 3);
    arrow = std::make_unique<UiArrow>(app, UiArrow::EType::Right, *screen.object("next_arrow"));
    page = std::make_unique<UiPage>(*screen.object("page"), 5);
    gold = UiNumberUtility::Make(screen, "gold/gold_digit", 8, UiNumberResource::GetSprite(app),
                                 1234567);
    slider.Initialize(screen.child("volume"));
    // Moving the slider passes its share back to its own gauge. The action is set before the first
    // position, so that it is already there when the position changes.
    slider.SetSliderActionSlider([this](float share) { slider.SetScrollGage(share); });
    slider.setPosition(0.5f);
    soft.Initialize(screen.child("soft_L_sc_button"));
    soft.SetIconImg(0);
    list =
        std::make_unique<UiScrollListV<Row>>(app, screen, *screen.object("select/row"), 10, true);
    // The list calls this to fill a row for an index. The cursor is set here too, because select
    // reaches just the rows that exist at that moment. Labels count from one in four digits, so
    // index 0 reads ０００１.
    list->Make(kRows, [this](Row& row, int index) {
        row.text->text = "項目　" + Common::GetLargeNumber(index + 1, 4);
        row.SetSelected(index == selected);
        row.SetOnClickAction([this](int id) { select(id); });
    });
    // The list asks for the selection and reports changes through these two functions, so that the
    // view's own number is the one record of it.
    list->m_FuncGetSelected = [this] { return selected; };
    list->m_ActionSelected = [this](int row) { select(row); };
}

// The number is stored first, so that rows filled later agree with the rows updated here.
void View::select(int row) {
    selected = row;
    list->for_each_row([row](Row& one) { one.SetSelected(one.Id == row); });
}

void Controller::Setup() {
    std::vector<ISelectable*> row;
    for (const auto& button : view().buttons) {
        button->SetOnClickListener([this](int id) { press(id); });
        row.push_back(button.get());
    }
    row.push_back(view().value.get());
    view().value->SetOnClickListener([this](int id) { press(id); });
    // The soft button has no number of its own here, so it reports 100, which none of the others
    // uses.
    view().soft.OnClickAction = [this] { press(100); };
    view().soft.SetSpecialKeyX(Layer);
    InputFocus::SetFocusAdd(app, Layer, row);
    InputFocus::SetFocusAdd(app, Layer, *view().list, {}, true);
    InputFocus::ButtonKeyConnectUD(row);
    // Every widget of the column leads right into the list. This leaves the links up and down from
    // the line above in place.
    for (ISelectable* widget : row) widget->Move.link(ESelectableDir::Right, view().list.get());
    // Returning true lets the list handle the direction itself. Left is taken over: it moves the
    // focus to the first button and returns false, so that the list does nothing more.
    view().list->Move.FuncDirScroll = [this](ESelectableDir dir) {
        if (dir != ESelectableDir::Left) return true;
        InputFocus::FocusSet(app, view().buttons[0].get());
        return false;
    };
    InputFocus::FocusSet(app, row[0], Driver::state(app).KeyInputFlag);
}

void Controller::Run() {
    for (const auto& button : view().buttons) button->Run();
    view().value->Run();
    view().arrow->UpdateAnime();
}

// Each press is recorded, but just button 0 opens the dialog with its two choices. The numbers 1,
// 2, 3 and 100 stop at the record.
void Controller::press(int id) {
    pressed = id;
    if (id != 0) return;
    Bridge::DialogBeginTypeSelect(app, EDialog::Dialog_Select2,
                                  {.text = "はじめますか？", .Layer = Layer}, {"はい", "いいえ"},
                                  [] {});
}

void PanelView::Initialize(const Mapper& screen) {
    // The helpers in this method are local. They write into the screen's own objects, which keep
    // the values after the helpers are gone.
    UiGoldTime money(app, screen);
    money.SetGold(12345678);
    money.SetGuild(120);
    money.SetKakin(3000);
    money.SetTicket(2);
    money.SetTime(125, 3, 9);
    ElementDescription description(screen.child("item_waku_base"));
    description.SetDescription({"飲むと身体が温まり、", "味方一人のHPを", "200回復する。"});
    description.SetFlavoer({"「苦いが、よく効く」と", "旅の薬師は言う。"});
    description.SetHosokuFlavoer("価格：50", "使用回数：12回");
    ElementDescription small(screen.child("item_makaizou_waku"), ElementDescription::Size::mini);
    small.SetDescription({"傷薬を選んでいます。"});
    const std::vector<SpritePtr> walkers = Bridge::Sprite::GetCharaWalkSprite(app, false);
    // The screen needs an object w0, w1 and so on for each sprite returned.
    for (std::size_t i = 0; i < walkers.size(); ++i) {
        screen.get<rt::ui::Image>("walkers/w" + std::to_string(i))->sprite = walkers[i];
    }
    screen.get<rt::ui::Image>("hint/face")->sprite = Bridge::Sprite::GetCharWordSprite(app);
    screen.get<rt::ui::Text>("hint/TEXT1")->text = Bridge::Menu::GetCharWordText(app);
}

void SpecialView::Initialize(const Mapper& screen) {
    constexpr const char* kModes[] = {"１つ使う", "まとめて", "全部使う"};
    constexpr int kIcons[] = {0, 94, 49}, kFirstBadge = 986;
    for (int i = 0; i < 3; ++i) {
        const std::string number = std::to_string(i);
        modes.push_back(std::make_unique<ElementUseModeChangeTab>(app));
        modes[i]->Initialize(screen.child("modes/mode" + number));
        UiButtonLock& button = *modes[i]->GetUibutton();
        // The number must match the index, because choose_mode finds the chosen tab by comparing
        // it.
        button.Id = i;
        button.SetText(kModes[i]);
        button.SetIconImg(kIcons[i]);
        cups.push_back(std::make_unique<UiTrophyCup>(app));
        cups[i]->Initialize(screen.child("cups/cup" + number));
        cups[i]->button()->Id = i;
        // The three trophies take the sprites 986, 987 and 988.
        cups[i]->button()->SetIconImg(UiPattern::sprite_by_number(app, kFirstBadge + i));
        page_marks.push_back(std::make_unique<UiPage>(*screen.object("marks/page" + number), i));
    }
    cups[0]->SetClearStates();
    previous = std::make_unique<UiButtonArrowOnly>(app, *screen.object("pages/back"), 0);
    previous->SetArrowLeftMode();
    next = std::make_unique<UiButtonArrowOnly>(app, *screen.object("pages/on"), 1);
    screen.object("star")->add<ImageBlink>();
    UiNumberUtility::Make(screen, "power/power_digit", 7, UiNumberResource::GetSprite(app))
        .SetSkillPowerNumber(120, 3);
    strip = screen.object("strip")->add<SnapScroll>();
    // Eight pictures of 160 units pass through a width of 640, so four are in view at a time.
    strip->Setup(8, 160.0f, 640.0f, 0);
    UiKakinTicket tickets(app, screen, "tickets");
    tickets.SetKakin(12345);
    tickets.SetTicketFree(3);
    tickets.SetTicketSpecial(1);
    // These come last because they go through the tabs, the page marks and the strip, which must
    // all exist by then.
    choose_mode(0);
    show_page(0);
}

void SpecialView::choose_mode(int chosen) {
    mode = chosen;
    // The active state is set on all tabs, so that choosing one also releases the one before.
    for (const auto& tab : modes) tab->SetActiveLock(tab->GetUibutton()->Id == chosen);
}

/// Turns to one of the strip's three pages. Each shows four pictures and begins with the last two
/// of the page before.
void SpecialView::show_page(int chosen) {
    // The arrows ask for a page without checking the ends. Back from page 0 asks for -1 and stays
    // at 0, and on from page 2 asks for 3 and stays at 2.
    page = std::clamp(chosen, 0, 2);
    for (const auto& mark : page_marks) mark->SetSelected(mark->Id == page);
    // Page 2 begins at picture 4 and shows 4 to 7, the last of the eight.
    strip->SetIndex(page * 2);
}

void SpecialController::Setup() {
    std::vector<ISelectable*> modes, cups;
    for (const auto& tab : view().modes) {
        tab->GetUibutton()->SetOnClickListener([this](int id) { view().choose_mode(id); });
        modes.push_back(tab->GetUibutton());
    }
    for (const auto& cup : view().cups) {
        cup->button()->SetOnClickListener([this](int id) { view().cup = id; });
        cups.push_back(cup->button());
    }
    view().previous->SetOnClickListener([this](int) { view().show_page(view().page - 1); });
    view().next->SetOnClickListener([this](int) { view().show_page(view().page + 1); });
    for (const auto& mark : view().page_marks) {
        mark->SetOnClickListener([this](int id) { view().show_page(id); });
    }
    const std::vector<ISelectable*> arrows{view().previous.get(), view().next.get()};
    // Each of the three rows is registered and linked sideways on its own. The columns are linked
    // afterwards, once all rows are complete.
    for (const auto& row : {modes, cups, arrows}) {
        InputFocus::SetFocusAdd(app, Layer, row);
        InputFocus::ButtonKeyConnectLR(row);
    }
    for (std::size_t i = 0; i < modes.size(); ++i) {
        // There are three columns but two arrows. Dividing by two puts the first arrow under
        // columns 0 and 1 and the second under column 2.
        InputFocus::ButtonKeyConnectUD({modes[i], cups[i], arrows[i / 2]});
    }
    InputFocus::FocusSet(app, modes[0], Driver::state(app).KeyInputFlag);
}

void SpecialController::Run() {
    for (const auto& tab : view().modes) tab->GetUibutton()->Run();
    for (const auto& cup : view().cups) cup->button()->Run();
    view().previous->Run();
    view().next->Run();
}

}  // namespace gallery

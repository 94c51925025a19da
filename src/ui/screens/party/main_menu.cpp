/*
 * Runs the main menu of the party: a column of entries, the system button, the party's cards and
 * two balloons, all of which slide in and out. The view builds these parts and records each one in
 * `sliding_elements`, whose order also decides the order of leaving. The controller goes from
 * Init, while the parts slide in, to Run, when clicks open pages, and to Exit, when they slide
 * out. Clicks and keys end in DecidedMain or DecidedChar, which do nothing outside of Run.
 */
#include "ui/screens/party/main_menu.h"

#include <algorithm>
#include <chrono>
#include <ranges>
#include <utility>

#include "activities/feature_unlocks.h"
#include "messages/party.h"
#include "party/gold_and_statistics.h"
#include "party/roster.h"
#include "party/story_points.h"
#include "platform/clock.h"
#include "runtime/ui/group.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// These are indices into kMenuEntries. The system entry comes right after the six of the column,
// so `entry < kEntryCount` tells them apart.
constexpr int kEntryCount = 6, kSystemEntry = 6, kPotEntry = 1, kShopEntry = 3;

struct MenuEntry {
    std::string_view path, label;
    Page page;
};
// An entry's position here is also the id of its button, so moving a row means changing the
// indices above and checking the cast in has_news.
constexpr std::array<MenuEntry, kEntryCount + 1> kMenuEntries{
    {{"item_button", "アイテム", Page::items},
     {"makaizou_button", "エナジ壺", Page::pot},
     {"mission_button", "ミッション", Page::missions},
     {"shop_button", "ショップ", Page::shop},
     {"save_load_button", "セーブロード", Page::saves},
     {"scenario_button", "シナリオ", Page::quests},
     {"option_sc_button", "システム", Page::system}}};

bool is_implemented(GameLib& app, int entry) { return has_page(app, kMenuEntries[entry].page); }

// Only the pot waits for the story; for the other entries the result is empty.
std::string_view story_lock_message(const GameLib& app, int entry) {
    if (entry != kPotEntry || has_reached(app, StoryPoint::pot)) return "";
    return message::pot_opens_later;
}

bool has_news(GameLib& app, int entry) {
    // The cast requires that Bridge::Menu::Entry numbers the entries in the same order as
    // kMenuEntries.
    return is_implemented(app, entry) && story_lock_message(app, entry).empty() &&
           Bridge::Menu::IsNewNotice(app, static_cast<Bridge::Menu::Entry>(entry));
}

/// Returns why an entry can't be used yet; empty if it can be used.
std::string lock_reason(const GameLib& app, int entry) {
    if (entry == kShopEntry && !is_feature_unlocked(app, MenuFeature::shop))
        return feature_unlock_hint(MenuFeature::shop);
    return std::string(story_lock_message(app, entry));
}

}  // namespace

void UiCharButton::OtherInit() {
    button_ = GetUiButton("top_cha_waku_button", 0);
    MoveButtonDataInit(*button_);
    points_ = PointBars(m_Mapper);
}

// The card and its inner button share one id, the member's place in the party. It needs `button_`,
// so OtherInit has to come first.
void UiCharButton::SetId(int id) { Id = button_->Id = id; }

void UiCharButton::SetInfo(const CharInfo& info, bool is_small) {
    constexpr int kFirstSmallCard = 24;
    const auto write = [&](std::string_view path, int value) {
        GetText(path)->text = std::to_string(value);
    };
    button_->SetText(info.Name);
    // The small cards are on the same sheet, 24 patterns later: number 3 uses pattern 3 when large
    // and 27 when small.
    GetImage("top_cha_waku")->sprite = UiPattern::sheet_pattern(
        app, UiPattern::ST_BUP_IMG, info.ChrNo + (is_small ? kFirstSmallCard : 0));
    write("Lv/TEXT1", info.Level);
    write("nextexp/TEXT1", info.NextExp);
    points_.Set(info);
}

void UiCharButton::SetSelected(bool selected) {
    IsSelected = selected;
    button_->SetSelected(selected);
}

void UiCharButton::SetOnClickAction(std::function<void(int)> action) {
    button_->SetOnClickListener(std::move(action));
}

// The sliding parts

constexpr int kSlideFrames = 10;
/// Where the parts are before they slide in, relative to their places.
constexpr rt::Vec2 kAboveScreen{0, 100}, kBelowBalloons{0, -100}, kLeftOfScreen{-340, 0},
    kAboveParty{0, 500};

// Takes the box's position from the template as the visible one before update_position moves the
// box away. It starts at the last frame, which is the hidden end of the way.
SlidingElement::SlidingElement(rt::ui::Box& box, rt::Vec2 hidden_offset, int delay)
    : box_(&box),
      visible_position_(box.position),
      hidden_offset_(hidden_offset),
      frame_(kSlideFrames),
      delay_(delay) {
    update_position();
}

// Advances by at most one frame and returns whether the part has arrived. A delay of 2 uses up two
// calls, and the third is the first to move the part.
bool SlidingElement::update() {
    if (delay_ > 0) {
        --delay_;
    } else if (frame_ != end_frame_) {
        frame_ += frame_ < end_frame_ ? 1 : -1;
        update_position();
    }
    return frame_ == end_frame_;
}

// Just changes the destination. A part that is still sliding in turns round at its current frame
// instead of jumping, and the new delay replaces what was left of the old one.
void SlidingElement::slide_out(int delay) {
    end_frame_ = kSlideFrames;
    delay_ = delay;
}

void SlidingElement::update_position() {
    if (!box_) return;
    // Each offset runs along one axis, so this sum is its length, such as 340 for kLeftOfScreen.
    // It must not be 0, because it is a divisor below.
    const float distance = std::abs(hidden_offset_.x) + std::abs(hidden_offset_.y);
    const auto offset = Common::ExponentValueGet(distance, static_cast<float>(frame_),
                                                 static_cast<float>(kSlideFrames));
    // Dividing by the distance turns the eased value into a share of the offset, which works for
    // both directions and signs.
    box_->position = visible_position_ + hidden_offset_ * (offset / distance);
}

void Menu00_TOP_View::Initialize(const Mapper& screen) {
    UtilityUI::SetTitleText(screen, "メニュー");
    header_ = std::make_unique<UiGoldTime>(app, screen);
    constexpr int kTimeDigits = 9;
    drop_boost_time_ = UiNumberUtility::Make(screen, "drop_time/number_hour/number36_18_h",
                                             kTimeDigits, UiNumberResource::GetSprite(app));
    // Entries, system button, party and balloons are added in this order, and EndStart goes
    // through them backwards.
    make_entries(screen);
    make_members(screen);
    for (const char* balloon : {"frame_q", "frame_c"}) {
        sliding_elements.emplace_back(rt::ui::box_of(*screen.object(balloon)), kBelowBalloons);
    }
    UpdateHeader();
    UpdateNews();
    UpdateQuest();
}

void Menu00_TOP_View::make_entries(const Mapper& screen) {
    for (int i = 0; i < kEntryCount; ++i) {
        const MenuEntry& entry = kMenuEntries[i];
        auto& tab = *entries.emplace_back(std::make_unique<UiTab>(app));
        tab.Initialize(screen.child(entry.path));
        // The id leads back to kMenuEntries when the tab is clicked or its news mark is updated.
        tab.SetId(i);
        tab.m_TabMax = kEntryCount;
        tab.SetText(entry.label);
        // Two different cases look the same here: an entry without a page ignores clicks, while a
        // locked one answers with its reason.
        tab.SetGrayDown(!is_implemented(app, i) || !lock_reason(app, i).empty());
        sliding_elements.emplace_back(rt::ui::box_of(*tab.Root()), kLeftOfScreen);
    }
    // The system button isn't part of `entries`, so the controller has to run it, connect it and
    // focus it separately.
    option = std::make_unique<UiButton>(app, *screen.object("option_sc_button"), kSystemEntry);
    option->SetText(kMenuEntries[kSystemEntry].label);
    option->SetGrayDown(!is_implemented(app, kSystemEntry));
    sliding_elements.emplace_back(rt::ui::box_of(*option->Root()), kAboveScreen);
}

void Menu00_TOP_View::make_members(const Mapper& screen) {
    const int count = player_num_get(app);
    // The template contains a row for each size, and the size of the party decides which one is
    // shown. UpdateMembers repeats this comparison to choose the matching pictures.
    const bool has_small_panels = count > kMaxLargePanels;
    screen.object("top_cockpit")->set_active(!has_small_panels);
    screen.object("top_6_cockpit")->set_active(has_small_panels);
    members = Layout::Make<UiCharButton>(
        app, screen, has_small_panels ? "top_cha_waku_mini_BTN" : "top_cha_waku_BTN", count,
        [](UiCharButton& member, int i) { member.SetId(i); });
    constexpr int kDelayPerMember = 2;
    int delay = 0;
    for (const auto& member : members) {
        // The cards arrive one after another: the first waits 2 frames, the second 4, the fourth
        // 8.
        delay += kDelayPerMember;
        // The layout of the row sets the position of its cells, so the card inside of the cell
        // slides instead.
        rt::Object& card = *member->GetObj("card");
        sliding_elements.emplace_back(rt::ui::box_of(card), kAboveParty, delay);
    }
    UpdateMembers();
}

/// Updates the whole menu, because the page that was just closed may have changed anything in it.
void Menu00_TOP_View::WakeupEnd() {
    UpdateMembers();
    UpdateHeader();
    UpdateNews();
    UpdateQuest();
}

void Menu00_TOP_View::UpdateMembers() {
    const bool has_small_panels = members.size() > kMaxLargePanels;
    for (const auto& member : members)
        member->SetInfo(GetPartyMemberInfo(app, member->Id), has_small_panels);
}

void Menu00_TOP_View::UpdateHeader() {
    header_->SetGold(Bridge::Money(app));
    header_->SetGuild(Bridge::Money(app, Bridge::Currency::guild));
    header_->SetKakin(Bridge::Money(app, Bridge::Currency::premium));
    header_->SetTicket(get(app, saved::prize_draw_tickets));
    // The cast drops the rest of a second, so 61,999 ms count as 61 s. The boost below is worked
    // out from the same whole seconds.
    const auto play_time = std::chrono::duration_cast<std::chrono::seconds>(
        std::chrono::milliseconds(now_get_game_time(app)));
    header_->SetTime(play_time);
    const std::chrono::seconds remaining_boost = GetDropTime(app, play_time.count());
    // The whole display disappears once no time is left.
    m_UiCache.object("drop_time")->set_active(remaining_boost.count() > 0);
    drop_boost_time_.SetTime(remaining_boost);
}

void Menu00_TOP_View::UpdateNews() {
    for (const auto& entry : entries)
        entry->ShowIconInfo(has_news(app, entry->Id) && lock_reason(app, entry->Id).empty());
}

void Menu00_TOP_View::UpdateQuest() {
    const auto [place, goal] = Bridge::Menu::GetNowQuestText(app);
    m_UiCache.get<rt::ui::Text>("comment1/TEXT1")->text = place;
    m_UiCache.get<rt::ui::Text>("comment2/TEXT1")->text = goal;
    m_UiCache.get<rt::ui::Image>("frame_c/st_bup_p")->sprite =
        Bridge::Sprite::GetCharWordSprite(app);
    m_UiCache.get<rt::ui::Text>("frame_c/TEXT1")->text = Bridge::Menu::GetCharWordText(app);
}

// Moves all parts by one frame and returns whether all have arrived.
bool Menu00_TOP_View::Slide() {
    bool all_in_place = true;
    // With `&&` and the call on its right, the parts after the first unfinished one would not move
    // in that frame.
    for (SlidingElement& element : sliding_elements) all_in_place &= element.update();
    return all_in_place;
}

void Menu00_TOP_Controller::Setup() {
    phase_ = Phase::Init;
    screen_state(app).focus.is_menu_sliding_in = true;
    // Ignore clicks for now, because they could hit a button that is just sliding past.
    object().add<rt::ui::Group>().accepts_input = false;
    for (const auto& entry : view().entries) {
        entry->SetOnClickAction([this](int id) { DecidedMain(id); });
    }
    for (const auto& member : view().members) {
        member->SetOnClickAction([this](int id) { DecidedChar(id); });
    }
    view().option->SetOnClickListener([this](int id) { DecidedMain(id); });
    InputFocus::SetSpecialKeyActionSet(
        app,
        [this] {
            // A press during the opening is only remembered, since DecidedMain ignores it in this
            // phase; finish_opening then makes up for it. In the other phases this sets the flag
            // to false.
            system_key_pressed_ = phase_ == Phase::Init;
            DecidedMain(kSystemEntry);
        },
        InputFocus::SPECIAL_KEY_R, Layer, view().option->Root());
}

void Menu00_TOP_Controller::Run() {
    // Done each frame, so that the play time and the remaining boost keep counting.
    view().UpdateHeader();
    for (const auto& entry : view().entries) entry->Run();
    for (const auto& member : view().members) member->Run();
    view().option->Run();
    // The parts stand still in Run. In Init and Exit they still have to be moved.
    if (phase_ == Phase::Run) return;
    const bool all_in_place = view().Slide();
    // In Exit the parts also arrive, at their hidden ends, and the menu must not be opened again
    // then.
    if (phase_ == Phase::Init && all_in_place) finish_opening();
}

void Menu00_TOP_Controller::finish_opening() {
    // This has to come before the DecidedMain call below, which does nothing in any phase but Run.
    phase_ = Phase::Run;
    screen_state(app).focus.is_menu_sliding_in = false;
    object().get<rt::ui::Group>()->accepts_input = true;
    set_up_focus();
    // Don't open the system page over the help chart about the menu, which appears the first time.
    const bool is_chart_open = Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MENU_TOP);
    if (system_key_pressed_ && !is_chart_open) DecidedMain(kSystemEntry);
}

/// Registers the entries, the party and the system button for the arrow keys, and restores the
/// cursor.
void Menu00_TOP_Controller::set_up_focus() {
    const auto members = InputFocus::widgets_of(view().members);
    const auto entries = InputFocus::widgets_of(view().entries);
    // The callbacks remember the last place in each group separately, so that the cursor can
    // return to it after a change of group or when the focus is set up again.
    InputFocus::SetFocusAdd(app, Layer, members, [this](int i) {
        focused_member_ = i;
        is_on_entries_ = false;
    });
    InputFocus::SetFocusAdd(app, Layer, entries, [this](int i) {
        focused_entry_ = i;
        is_on_entries_ = true;
    });
    InputFocus::SetFocusAdd(app, Layer, {view().option.get()});
    link_widgets(entries, members);
    ISelectable* first = is_on_entries_ ? entries[focused_entry_] : members[focused_member_];
    InputFocus::FocusSet(app, first, Driver::state(app).KeyInputFlag);
}

/// Sets where the arrow keys move the cursor. The entries form a column and the party a row; left
/// and right switch between them. The system button is above the party.
void Menu00_TOP_Controller::link_widgets(const InputFocus::Widgets& entries,
                                         const InputFocus::Widgets& members) {
    ISelectable& option = *view().option;
    InputFocus::ButtonKeyConnectUD(entries);
    // The row doesn't wrap round, which leaves left on the first member and right on the last one
    // free for the actions below.
    constexpr bool kIsReverse = false, kStopsAtEnds = true;
    InputFocus::ButtonKeyConnectLR(members, kIsReverse, kStopsAtEnds);
    for (ISelectable* entry : entries) {
        // Right enters the party at its first member and left at its last, as if entries and party
        // formed a ring.
        entry->Move.link(ESelectableDir::Right, members.front());
        entry->Move.link(ESelectableDir::Left, members.back());
    }
    for (ISelectable* member : members) member->Move.link(ESelectableDir::Up, &option);
    option.Move.link(ESelectableDir::Down, members.back());
    option.Move.link(ESelectableDir::Left, entries.front());
    // From both ends of the party, left and right lead to the entry that was selected last. Since
    // this entry changes, they are actions instead of links.
    const auto to_entries = [this] {
        // Reads `focused_entry_` when the key is pressed, not when the action is set up.
        InputFocus::FocusSet(app, view().entries[focused_entry_].get());
    };
    // A held key stops at the last member.
    const auto wrap_to_entries = [this, to_entries] {
        if (!screen_state(app).focus.is_key_repeating) to_entries();
    };
    // A single member is both ends of the row, so one call sets both directions. Here a held key
    // stops in either direction.
    if (members.size() == 1) {
        InputFocus::ButtonKeyActionLR(members, wrap_to_entries);
    } else {
        InputFocus::ButtonKeyActionL(*members.front(), to_entries);
        InputFocus::ButtonKeyActionR(*members.back(), wrap_to_entries);
    }
}

void Menu00_TOP_Controller::DecidedMain(int entry) {
    if (phase_ != Phase::Run || !is_implemented(app, entry)) return;
    // The system button has no place in the column. Storing its 6 would index past the end of the
    // entries when the focus is restored.
    if (entry < kEntryCount) {
        focused_entry_ = entry;
        is_on_entries_ = true;
    }
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The cursor has already been moved, so it stays on the locked entry after the message.
    if (const std::string reason = lock_reason(app, entry); !reason.empty()) {
        return show_message(reason);
    }
    // The tab number is shared state, so it is reset to let the next page start at its first tab.
    Tab::SetTabNo(app, 0);
    // Before the shop opens, the player chooses the slot in which purchases are saved.
    const Page page = kMenuEntries[entry].page;
    open_page(app, page == Page::shop ? Page::shop_save : page);
}

void Menu00_TOP_Controller::DecidedChar(int member) {
    if (phase_ != Phase::Run || !has_page(app, Page::status)) return;
    // Remembers the card, so that a click moves the stored cursor just as the keys do.
    focused_member_ = member;
    is_on_entries_ = false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    open_page(app, Page::status, member);
}

/// Slides the parts out again, starting with the last one.
void Menu00_TOP_Controller::EndStart() {
    // A second call would set the delays again and hold up parts that are already leaving.
    if (phase_ == Phase::Exit || !has_view()) return;
    phase_ = Phase::Exit;
    // The menu can be closed while it is still opening; finish_opening won't run then and can't
    // clear this.
    screen_state(app).focus.is_menu_sliding_in = false;
    constexpr int kElementsPerFrame = 4;
    int count = 0;
    for (SlidingElement& element : std::views::reverse(view().sliding_elements)) {
        // Four parts start in each frame. With four members there are 13 parts: the balloons and
        // the last two cards start at once, and the first entry waits 3 frames.
        element.slide_out(count / kElementsPerFrame);
        ++count;
    }
}

// Lets other pages keep the menu up to date. Each command but the first refreshes one part of the
// view, which is cheaper than the full update in WakeupEnd.
void Menu00_TOP_Controller::RecieveCommand(ECommand command, int param) {
    if (!has_view()) return;
    switch (command) {
        case ECommand::CockpitSelect:
            // Limits the number to the party: with four members, 9 becomes 3.
            focused_member_ = std::clamp(param, 0, static_cast<int>(view().members.size()) - 1);
            if (Driver::state(app).KeyInputFlag) {
                // When the page above the menu closes, the focus returns to this member.
                InputFocus::ISelectableListSet(app, Layer, view().members[focused_member_].get());
            }
            return;
        case ECommand::TopSetBalloon:
            return view().UpdateNews();
        case ECommand::TopSetInfo:
            return view().UpdateHeader();
        case ECommand::TopCharaDataUpdate:
            return view().UpdateMembers();
        case ECommand::TopQuestDataUpdate:
            return view().UpdateQuest();
        default:
            return;
    }
}

namespace {

const Screen<Menu00_TOP_View, Menu00_TOP_Controller> kMenu00TOP{"Menu00_TOP"};

}  // namespace

}  // namespace seirinki::XdGUI

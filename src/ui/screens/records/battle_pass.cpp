/*
 * Lists the levels of the pass, each with a free and a premium reward, and hands these rewards
 * out. `list_` keeps the selected level and `track_` the selected reward; together they decide
 * which reward is highlighted and which one a confirmation claims. A tap on a reward arrives
 * through `PassRow::on_reward`, which sets both before it claims. Levels count from 0 in the table
 * and the rows, but from 1 on the screen.
 */
#include "ui/screens/records/battle_pass.h"

#include <algorithm>
#include <numeric>

#include "activities/mission_rewards.h"
#include "data/tables/missions.h"
#include "messages/quests.h"
#include "party/items.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pages.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/records/menu_key.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// The first part of a pair names the reward's button and also starts the paths below it, such as
// "free/TEXT1" or "premium/taken".
constexpr std::array kTracks{std::pair{"free", PassTier::free},
                             std::pair{"premium", PassTier::premium}};

}  // namespace

void PassRow::OtherInit() {
    for (const auto& [element, track] : kTracks) {
        // `Id` and `on_reward` are read at the press and not here, so `fill_row` can set the
        // callback later. A press before that does nothing.
        m_Mapper.get<rt::ui::Button>(element)->on_click.add([this, track] {
            if (on_reward) on_reward(Id, track);
        });
    }
}

void PassRow::Show(int level) {
    const PassLevel pass = GDAT::btlPassData[level];
    // `level` counts from 0, while `GetNowBtlPassLv` gives the number of levels reached. At 3, the
    // rows 0 to 2 are reached, which read LV1 to LV3.
    const bool is_reached = level < GetNowBtlPassLv(app);
    GetText("level")->text = "LV" + std::to_string(level + 1);
    GetText("level")->colour = Layout::GetFontColor(!is_reached);
    GetObj("reached")->set_active(is_reached);
    for (const auto& [name, track] : kTracks) {
        const std::string path = name;
        const bool is_free = track == PassTier::free;
        const int item = is_free ? pass.item : pass.premium_item;
        const int count = is_free ? pass.count : pass.premium_count;
        rt::ui::Text& text = *GetText(path + "/TEXT1");
        text.text = std::string(GetItemName(item)) + " ×" + std::to_string(count);
        text.colour = Layout::GetFontColor(!is_reached);
        GetImage(path + "/icon")->sprite = Bridge::Sprite::GetSys00(app, get_item_icon(item));
        GetObj(path + "/taken")->set_active(IsEndBtlPass(app, level, track));
        GetObj(path + "/news")->set_active(IsClearBtlPass(app, level, track));
    }
    GetObj("premium/lock")->set_active(!IsPremiumPassOn(app));
}

void PassRow::HighlightReward(bool is_row_selected, PassTier selected) {
    // Both marks are written each time, so the one that was on before goes off.
    for (const auto& [element, track] : kTracks)
        GetObj(std::string(element) + "/track")->set_active(is_row_selected && track == selected);
}

void Menu12_BtlPass00_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "赤い編み物");
    claim_all_button_ = &add_button("soft_button_L", "一括受取", InputFocus::SPECIAL_KEY_X,
                                    [this] { claim_all(); });
    premium_button_ = &add_button("premium_button", "プレミアム解放", InputFocus::SPECIAL_KEY_Y,
                                  [this] { open_premium_unlock(); });
    add_button("p_m_ms_sc_button", "ミッション画面へ", InputFocus::SPECIAL_KEY_R, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::leave_page(app);
    });
    add_button("soft_button_R2", "メニューへ", InputFocus::SPECIAL_KEY_START, [this] {
        change_to_menu(app);
    }).Hide(!is_over_field(app));
    list_.on_key = [this](ESelectableDir key) { return on_direction_key(key); };
    list_.confirms_on_first_tap = true;
    // The level is passed twice, as the selected entry and as the first one in view. The buttons
    // must have been added by now, because `update_pass_status` uses the two stored pointers.
    const int level = initial_level();
    show_list(level, level);
    update_pass_status();
}

/// Returns the first level with a reward to collect or, if there is none, the level that was
/// reached last.
int Menu12_BtlPass00_Controller::initial_level() const {
    for (int level = 0; level < kPassLevels; ++level) {
        for (const auto& [element, track] : kTracks)
            if (IsClearBtlPass(app, level, track)) return level;
    }
    // With 5 levels reached this gives 4, the row that reads LV5. Before the first level the
    // difference is -1, which `max` turns into 0.
    return std::max(0, GetNowBtlPassLv(app) - 1);
}

void Menu12_BtlPass00_Controller::WakeupEnd() {
    ListScreen::WakeupEnd();
    // The page opened by `open_premium_unlock` may have changed the pass, so the lock and the
    // buttons are brought up to date.
    update_pass_status();
}

std::vector<int> Menu12_BtlPass00_Controller::entries() const {
    std::vector<int> levels(kPassLevels);
    // Each entry equals its position. The callbacks rely on this: they use a row's `Id` both as
    // the level to claim and as the position to select.
    std::iota(levels.begin(), levels.end(), 0);
    return levels;
}

/// Switches between the two rewards of a level with left and right. Returns true for other keys,
/// which the list handles.
bool Menu12_BtlPass00_Controller::on_direction_key(ESelectableDir key) {
    constexpr bool kListHandlesKey = true;
    if (key != ESelectableDir::Left && key != ESelectableDir::Right) return kListHandlesKey;
    const bool is_held = screen_state(app).focus.is_key_repeating;
    if (is_held) return !kListHandlesKey;  // it would switch back and forth
    Bridge::Sound::PlaySe(app, ESound::Select);
    track_ = track_ == PassTier::free ? PassTier::premium : PassTier::free;
    highlight_reward();
    return !kListHandlesKey;
}

void Menu12_BtlPass00_Controller::fill_row(PassRow& row, const int& level) {
    row.Show(level);
    row.HighlightReward(level == list_.selected(), track_);
    // A tap selects and claims in one go. The highlight is redrawn explicitly, because a tap on
    // the other reward of the selected level changes `track_` but not the selection.
    row.on_reward = [this](int pressed_row, PassTier track) {
        track_ = track;
        list_.select(pressed_row);
        highlight_reward();
        claim_reward(pressed_row, track);
    };
}

void Menu12_BtlPass00_Controller::highlight_reward() {
    list_.for_each_row(
        [this](PassRow& row) { row.HighlightReward(row.Id == list_.selected(), track_); });
}

void Menu12_BtlPass00_Controller::update_pass_status() {
    const int points = GetNowBtlPassExp(app);
    screen().get<rt::ui::Text>("bp_lv_exp/level")->text =
        "LV " + std::to_string(GetNowBtlPassLv(app));
    screen().get<rt::ui::Text>("bp_lv_exp/points")->text =
        std::to_string(points) + " / " + std::to_string(kPassPointsPerLevel);
    UiStatusGauge(screen().get<rt::ui::Image>("bp_lv_exp/bp_gauge2"))
        .SetGauge(points, kPassPointsPerLevel);
    claim_all_button_->SetGrayDown(!IsBtlPassMissionCleared(app));
    premium_button_->SetGrayDown(IsPremiumPassOn(app));
    screen().object("premium_lock")->set_active(!IsPremiumPassOn(app));
    screen().object("mission_news")->set_active(!missions_with_reward(app).empty());
}

void Menu12_BtlPass00_Controller::claim_reward(int level, PassTier track) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The closed pass comes first, so a premium reward of an unreached level reports the missing
    // pass and not the missing progress.
    if (track == PassTier::premium && !IsPremiumPassOn(app)) {
        return show_message(message::premium_pass_is_closed);
    }
    // Tested before `IsClearBtlPass`, so a collected reward gets its own message whatever that
    // function returns for it.
    if (IsEndBtlPass(app, level, track)) return show_message(message::reward_already_taken);
    if (!IsClearBtlPass(app, level, track)) return show_message(message::not_knitted_so_far);
    show_rewards(BtlPassHousyuuSet(app, level, track), message::no_room_for_pass_reward);
}

void Menu12_BtlPass00_Controller::claim_all() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsBtlPassMissionCleared(app)) return show_message(message::no_rewards_wait);
    // Without a level and a track, the call covers the waiting rewards of the whole pass, not just
    // those of the selected level.
    show_rewards(BtlPassHousyuuSet(app), message::no_room_for_all_rewards);
}

void Menu12_BtlPass00_Controller::open_premium_unlock() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (IsPremiumPassOn(app)) return show_message(message::premium_pass_is_open);
    open_page(app, Page::battle_pass_unlock);
}

namespace {

const Screen<Menu12_BtlPass00_Controller> kMenu12BtlPass00{"Menu12_BtlPass00"};

}  // namespace

}  // namespace seirinki::XdGUI

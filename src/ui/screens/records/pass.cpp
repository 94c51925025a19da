/*
 * Lists the levels of a pass with a free and a premium reward each, and lets the player collect
 * rewards or unlock the premium track. A tap on a row goes through `chosen` and the collect-all
 * button goes straight to `take`. After a successful take, an effect plays and then the rewards
 * page opens. Levels are zero-based indices in the code, and the row labels add 1. While the
 * effect plays, `chosen`, `take` and `unlock` return at once.
 */
#include "ui/screens/records/pass.h"

#include <algorithm>
#include <numeric>

#include "common/text.h"
#include "data/tables/missions.h"
#include "features/purchase.h"
#include "party/items.h"
#include "platform/purse.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/gauge.h"

namespace seirinki::XdGUI {

void Menu12_BtlPass00_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "rivora");
    // The action is moved into the button here, but its key is bound later, in `Setup`.
    const auto button = [&](std::string_view name, std::string_view text,
                            std::function<void()> action) {
        auto soft = std::make_unique<UiSoftButton>(app);
        soft->Initialize(screen().child(name));
        soft->SetText(text);
        soft->OnClickAction = std::move(action);
        return soft;
    };
    // -1 stands for all levels. `take` passes it on and uses the sign to choose the message for a
    // full bag.
    all_ = button("soft_button_L", "一括受取", [this] { take(-1); });
    premium_ = button("premium_button", "プレミアム解放", [this] { unlock(); });
    // The first level with a reward, else the next one to reach.
    int level = 0;
    const auto waits = [&](int i) {
        return pass_reward_waits(app, i, Track::free) || pass_reward_waits(app, i, Track::premium);
    };
    while (level < kPassLevels && !waits(level)) ++level;
    // If nothing waits, a current level of 5 gives index 4, the row labelled LV5. At level 0, the
    // clamp keeps the index at 0 instead of -1.
    if (level == kPassLevels) level = std::max(0, GetNowBtlPassLv(app) - 1);
    show(level, level);
    write_level();
}

void Menu12_BtlPass00_Controller::Setup() {
    ListScreen::Setup();
    all_->SetSpecialKeyX(Layer);
    premium_->SetSpecialKeyY(Layer);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_BTL_PASS);
}

// The level, the gauge and the state of both buttons lie outside the rows, so they are written
// again when the screen wakes up.
void Menu12_BtlPass00_Controller::WakeupEnd() {
    ListScreen::WakeupEnd();
    write_level();
}

// The entries are just the indices from 0 to `kPassLevels` - 1. `write` looks up everything else
// by index.
std::vector<int> Menu12_BtlPass00_Controller::things() const {
    std::vector<int> levels(kPassLevels);
    std::iota(levels.begin(), levels.end(), 0);
    return levels;
}

void Menu12_BtlPass00_Controller::write(UiElementsBaseList& row, const int& level) {
    const PassLevel pass = GDAT::btlPassData[level];
    row.GetText("level")->text = "LV" + std::to_string(level + 1);
    // At a current level of 3, indices 0 to 2 count as reached, and the flag is true from index 3
    // (LV4) on.
    row.GetText("level")->colour = Layout::GetFontColor(level >= GetNowBtlPassLv(app));
    // `place` is the prefix of the child names, such as "free/icon". A reward that neither waits
    // nor has been taken shows neither mark.
    const auto reward = [&](const std::string& place, Track track, int item, int count) {
        const bool waits = pass_reward_waits(app, level, track);
        const bool taken = IsEndBtlPass(app, level, track);
        rt::ui::Text& text = *row.GetText(place + "/TEXT1");
        text.text = std::string(GetItemName(item)) + " ×" + std::to_string(count);
        text.colour = Layout::GetFontColor(!waits);
        row.GetImage(place + "/icon")->sprite = Bridge::Sprite::GetSys00(app, get_item_icon(item));
        row.GetObj(place + "/taken")->set_active(taken);
        row.GetObj(place + "/news")->set_active(waits);
    };
    reward("free", Track::free, pass.item, pass.count);
    reward("premium", Track::premium, pass.premium_item, pass.premium_count);
    // The lock depends on the whole pass and not on the level, so `unlock` has to reload the list.
    row.GetObj("premium/lock")->set_active(!IsPremiumPassOn(app));
}

void Menu12_BtlPass00_Controller::write_level() {
    const int points = GetNowBtlPassExp(app);
    screen().get<rt::ui::Text>("bp_lv_exp/level")->text =
        "LV " + std::to_string(GetNowBtlPassLv(app));
    screen().get<rt::ui::Text>("bp_lv_exp/points")->text =
        std::to_string(points) + " / " + std::to_string(kPassPointsPerLevel);
    UiStatusGauge(screen().get<rt::ui::Image>("bp_lv_exp/bp_gauge2"))
        .SetGauge(points, kPassPointsPerLevel);
    // This is the same test that makes `take` refuse, so the grey button and the message agree.
    all_->SetGrayDown(!IsBtlPassMissionCleared(app));
    premium_->Hide(IsPremiumPassOn(app));
}

// If no reward waits here, the checks run from the general reason to the special one. A free
// reward not yet taken means too few points. If it is taken, the premium pass decides between
// "already received" and "still locked".
void Menu12_BtlPass00_Controller::chosen(const int& level) {
    if (effect_.Playing()) return;
    if (pass_reward_waits(app, level, Track::free) ||
        pass_reward_waits(app, level, Track::premium)) {
        return take(level);
    }
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsEndBtlPass(app, level, Track::free)) return say("まだrivoraポイントが足りていません。");
    if (IsPremiumPassOn(app)) return say("この報酬は受け取り済みです。");
    say("プレミアムパスが解放されていません。\n"
        "下部のボタンからプレミアムパスを解放してください。");
}

void Menu12_BtlPass00_Controller::take(int level) {
    constexpr int kReward = 495;
    // Needed here as well as in `chosen`, because the collect-all button calls this function
    // directly.
    if (effect_.Playing()) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsBtlPassMissionCleared(app)) return say("報酬を受け取れる項目がありません。");
    // The rewards are settled by this call, before the effect starts. The callback of the effect
    // only opens the page.
    switch (BtlPassHousyuuSet(app, level)) {
        case Received::taken:
            return effect_.Play(kReward, [this] { open_page(app, Page::rewards); });
        case Received::no_room:
            return say(level < 0 ? "全ての報酬が所持数限界を超えるため受け取れませんでした。"
                                 : "報酬のアイテムが所持上限を超えるため受け取れません。");
        case Received::not_stored:
            return say(std::string(kNotStored));
    }
}

void Menu12_BtlPass00_Controller::unlock() {
    if (effect_.Playing()) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    // A balance equal to the price is enough.
    if (kakin_dat_get(app) < kPremiumPassPrice) {
        return say(
            "所持している星晶石が不足しています。\n"
            "『メニュー』⇒『ショップ』から購入したり、\n"
            "ミッションクリアなどで入手しましょう。");
    }
    Bridge::DialogBeginTypeSelect(
        app, EDialog::Dialog_Select2,
        {.text = full_width(kPremiumPassPrice) + "星晶石で\nプレミアムパスを解放しますか？",
         .Layer = Layer},
        {"解放する", "キャンセル"}, while_alive(this, [this] {
            if (!PremiumPassUnLock(app)) return say(std::string(kNotStored));
            // The reload redraws the lock in the rows, and `write_level` hides the unlock button.
            reload();
            write_level();
            say("プレミアムパスを解放しました！");
        }));
}

}  // namespace seirinki::XdGUI

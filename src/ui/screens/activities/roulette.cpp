#include "ui/screens/activities/roulette.h"

#include <cmath>

#include "data/tables/activities.h"
#include "messages/activities.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/effect.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kStepSound = 75;  ///< number of the sound when the light moves to the next prize
constexpr int kPrizes = 8;
constexpr int kSpecialPrize = 1, kFirstPrize = 2;  ///< numbers of the two best prizes
constexpr int kSpinFrames = 240, kBlinkFrames = 66, kBlinkInterval = 11, kEffectFrames = 60;

int win_effect(int prize) {
    constexpr int kSpecialEffect = 497, kFirstPrizeEffect = 496, kUsualEffect = 495;
    if (prize == kSpecialPrize) return kSpecialEffect;
    return prize == kFirstPrize ? kFirstPrizeEffect : kUsualEffect;
}

/// Writes the name, items and chance of a prize on its panel.
void write_prize(GameLib& app, const Mapper& panel, int prize) {
    constexpr int kTextsPerPrize = 2;  // the first one is the name
    panel.object("first")->set_active(prize == kSpecialPrize);
    panel.get<rt::ui::Text>("TEXT1")->text = GDAT::roulette_odai_tbl[kTextsPerPrize * prize];
    panel.get<rt::ui::Text>("TEXT3")->text = GetRouletteItemName(prize);
    panel.get<rt::ui::Text>("TEXT4")->text =
        GetRouletteIItemNum(prize) + "　" + std::to_string(GDAT::rlt_item_tbl[prize]) + "％";
    panel.get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, roulette_icon(prize));
}

}  // namespace

void Menu11_ShopRoulette_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "ルーレット");
    panels_.resize(kPrizes);
    const auto copies = Layout::make_copies(screen(), "select_data", kPrizes);
    for (int prize = 0; prize < kPrizes; ++prize) {
        const int position = wheel_position(prize);
        rt::Object& panel = *copies[prize];
        panels_[position] = &panel;
        // The panels surround the arrow, clockwise from the left.
        constexpr rt::Vec2 kCells[kPrizes] = {{-1, 0}, {-1, 1}, {0, 1},  {1, 1},
                                              {1, 0},  {1, -1}, {0, -1}, {-1, -1}};
        constexpr rt::Vec2 kCellSize{258, 128}, kArrowPosition{0, 20};
        rt::ui::box_of(panel).position = kCells[position] * kCellSize + kArrowPosition;
        write_prize(app, Mapper(panel), prize);
    }
    button_.add(app, screen().child("kettei_sc_button"), "スタート",
                [this] { on_button_pressed(); });
    enter_idle_phase();
}

void Menu11_ShopRoulette_Controller::Setup() {
    needs_reading_time = true;
    button_.take_focus(app);
    button_.bind_y_key(app);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_ROULETTE);
}

void Menu11_ShopRoulette_Controller::show_card_count() {
    screen().get<rt::ui::Text>("setumei_text")->text =
        "ルーレットカード所持枚数：" + Common::GetLargeNumber(GetRouletCount(app)) + "枚";
}

void Menu11_ShopRoulette_Controller::enter_idle_phase() {
    phase_ = Phase::idle;
    show_card_count();
    button_[0].SetText("スタート");
    button_[0].SetGrayDown(GetRouletCount(app) < 1);
}

void Menu11_ShopRoulette_Controller::highlight_panel(int index) {
    if (index == highlighted_panel_) return;
    if (highlighted_panel_ >= 0)
        Mapper(*panels_[highlighted_panel_]).object("lit")->set_active(false);
    if (index >= 0) {
        Mapper(*panels_[index]).object("lit")->set_active(true);
        Bridge::Sound::PlaySe(app, kStepSound);
    }
    highlighted_panel_ = index;
}

void Menu11_ShopRoulette_Controller::set_angle(float angle) {
    angle_ = std::fmod(angle, 360.0f);
    screen().object("r_yajirusi")->set_rotation(rt::quat_of_euler({0, 0, -angle_}));
    highlight_panel(GetRouletteCursor(static_cast<int>(angle_)));
}

void Menu11_ShopRoulette_Controller::on_button_pressed() {
    // The second half of a double press doesn't skip the spin.
    constexpr int kDoubleClickFrames = 20;
    if (phase_ == Phase::spinning && frame_ < kDoubleClickFrames) return;
    if (phase_ == Phase::spinning || phase_ == Phase::blinking) return stop_spin();
    if (phase_ != Phase::idle) return;
    if (GetRouletCount(app) < 1) {
        return show_message(message::no_roulette_cards);
    }
    result_ = SetRouletteItem(app);
    show_card_count();
    if (result_.prize < 0) return show_result();  // the turn couldn't be saved
    constexpr int kFullTurns = 6;
    start_angle_ = angle_;
    spin_angle_ = std::fmod(prize_angle() - start_angle_ + 360, 360.0f) + 360 * kFullTurns;
    frame_ = 0;
    phase_ = Phase::spinning;
    button_[0].SetText("スキップ");
}

/// Returns the angle at which the arrow points to the prize.
float Menu11_ShopRoulette_Controller::prize_angle() const {
    return static_cast<float>(stop_angle(wheel_position(result_.prize)));
}

void Menu11_ShopRoulette_Controller::stop_spin() {
    set_angle(prize_angle());
    Bridge::Effect::MenuEffectAllDestory(app);
    show_result();
}

void Menu11_ShopRoulette_Controller::Run() {
    button_.animate_cursor();
    if (phase_ == Phase::spinning)
        update_spin();
    else if (phase_ == Phase::blinking)
        update_blinking();
}

/// Turns the arrow. It starts fast and slows down.
void Menu11_ShopRoulette_Controller::update_spin() {
    ++frame_;
    const float remaining = 1 - static_cast<float>(frame_) / kSpinFrames;
    set_angle(start_angle_ + spin_angle_ * (1 - remaining * remaining * remaining));
    if (frame_ < kSpinFrames) return;
    set_angle(prize_angle());
    phase_ = Phase::blinking;
    frame_ = 0;
}

/// Lets the light of the prize blink, then shows the effect for the prize.
void Menu11_ShopRoulette_Controller::update_blinking() {
    ++frame_;
    const bool is_lit = frame_ >= kBlinkFrames || frame_ / kBlinkInterval % 2 == 0;
    Mapper(*panels_[highlighted_panel_]).object("lit")->set_active(is_lit);
    if (frame_ == kBlinkFrames) show_win_effect();
    if (frame_ >= kBlinkFrames + kEffectFrames) stop_spin();
}

void Menu11_ShopRoulette_Controller::show_win_effect() {
    Bridge::Effect::request_over(app, *panels_[highlighted_panel_], win_effect(result_.prize));
}

/// Shows the clerk, who looks glad when the player wins.
void Menu11_ShopRoulette_Controller::show_clerk(bool is_glad) {
    constexpr int kCalmFace = 9, kGladFace = 10;
    screen().get<rt::ui::Image>("keeper")->sprite =
        UiPattern::sheet_pattern(app, "keepers", is_glad ? kGladFace : kCalmFace);
}

void Menu11_ShopRoulette_Controller::show_result() {
    phase_ = Phase::finished;
    show_clerk(result_.prize >= 0);
    show_message(GetRouletDialogText(result_), while_alive(this, [this] {
                     constexpr int kNoPanel = -1;
                     highlight_panel(kNoPanel);
                     show_clerk(false);
                     enter_idle_phase();
                 }));
}

/// Handles the back key. While the arrow spins, it only skips the animation.
bool Menu11_ShopRoulette_Controller::Back() {
    constexpr bool kClosesPage = false, kKeepsPageOpen = true;
    if (phase_ == Phase::idle) return kClosesPage;
    if (phase_ != Phase::finished) stop_spin();
    return kKeepsPageOpen;
}

namespace {

const Screen<Menu11_ShopRoulette_Controller> kMenu11ShopRoulette{"Menu11_ShopRoulette"};

}  // namespace

}  // namespace seirinki::XdGUI

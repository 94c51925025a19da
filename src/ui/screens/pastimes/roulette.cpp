/*
 * Plays a roulette whose result is known before the arrow moves. press() gets the result, Run()
 * takes the phases from turning to blinking, and tell() shows the message, after which the screen
 * waits for the next start. The end of the animation and a skip both go through stop(), so they
 * lead to the same panel and message. Prize numbers and places on the ring differ: panels_ and
 * lit_ use places, spin_.prize and the tables use prize numbers, and ring_place() converts a prize
 * to its place.
 */
#include "ui/screens/pastimes/roulette.h"

#include <cmath>

#include "data/tables/pastimes.h"
#include "say/pastimes.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common.h"
#include "ui/framework/effect.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kStep = 75;  ///< number of the sound when the light moves to the next prize
constexpr int kSpecial = 1, kFirst = 2;  ///< numbers of the two best prizes
// In frames. The panel is lit in frames 1 to 10 of the blinking, dark from 11 to 21 and so on.
// From frame 66 it stays lit for the 60 frames of the shine.
constexpr int kTurnFrames = 240, kBlinkFrames = 66, kBlink = 11, kShineFrames = 60;

}  // namespace

void Menu11_ShopRoulette_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "ルーレット");
    panels_.resize(8);
    const auto copies = Layout::make_copies(screen(), "select_data", 8, true);
    for (int prize = 0; prize < 8; ++prize) {
        const int place = ring_place(prize);
        rt::Object& panel = *copies[prize];
        // Stored by place, because the arrow finds a panel by its place, while the texts below are
        // looked up by prize.
        panels_[place] = &panel;
        // The cells around an empty middle, in ring order. Place 0 is at (-258, 20) and place 2 at
        // (0, 148).
        constexpr rt::Vec2 kPlaces[] = {{-1, 0}, {-1, 1}, {0, 1},  {1, 1},
                                        {1, 0},  {1, -1}, {0, -1}, {-1, -1}};
        rt::ui::box_of(panel).position = kPlaces[place] * rt::Vec2(258, 128) + rt::Vec2(0, 20);
        const Mapper parts(panel);
        parts.object("first")->set_active(prize == kSpecial);
        parts.get<rt::ui::Text>("TEXT1")->text = GDAT::roulette_odai_tbl[2 * prize];
        parts.get<rt::ui::Text>("TEXT3")->text = GetRouletteItemName(prize);
        parts.get<rt::ui::Text>("TEXT4")->text =
            GetRouletteIItemNum(prize) + "　" + std::to_string(GDAT::rlt_item_tbl[prize]) + "％";
        parts.get<rt::ui::Image>("item_icon")->sprite =
            Bridge::Sprite::GetSys00(app, roulette_icon(prize));
    }
    button_.add(app, screen().child("kettei_sc_button"), "スタート", [this] { press(); });
    // Needs the button added above, because it sets its text and grays it.
    wait_for_start();
}

void Menu11_ShopRoulette_Controller::Setup() {
    wants_reading = true;
    button_.take_focus(app, 1);
    button_.take_key(app);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_ROULETTE);
}

void Menu11_ShopRoulette_Controller::show_cards() {
    screen().get<rt::ui::Text>("setumei_text")->text =
        "ルーレットカード所持枚数：" + Common::GetLargeNumber(GetRouletCount(app)) + "枚";
}

void Menu11_ShopRoulette_Controller::wait_for_start() {
    phase_ = Phase::waits;
    show_cards();
    button_[0].SetText("スタート");
    button_[0].SetGrayDown(GetRouletCount(app) < 1);
}

// Moves the light to a place, or turns it off with -1. turn_to() calls this in each frame of the
// spin, so the early return keeps the sound to one per change of panel.
void Menu11_ShopRoulette_Controller::light(int place) {
    if (place == lit_) return;
    if (lit_ >= 0) Mapper(*panels_[lit_]).object("lit")->set_active(false);
    if (place >= 0) {
        Mapper(*panels_[place]).object("lit")->set_active(true);
        Bridge::Sound::PlaySe(app, kStep);
    }
    lit_ = place;
}

// Keeps the angle within one turn, so 2190 becomes 30. The next spin starts from this angle. The
// picture is rotated by the negative angle, while the panel is found with the positive one.
void Menu11_ShopRoulette_Controller::turn_to(float angle) {
    angle_ = std::fmod(angle, 360.0f);
    screen().object("r_yajirusi")->set_rotation(rt::quat_of_euler({0, 0, -angle_}));
    light(GetRouletteCursor(static_cast<int>(angle_)));
}

// The one button starts a spin or skips the running one, depending on the phase. While the message
// is open, a press does nothing.
void Menu11_ShopRoulette_Controller::press() {
    // In frames. The second half of a double press doesn't skip the spin.
    constexpr int kDoubleClick = 20;
    if (phase_ == Phase::turns && frame_ < kDoubleClick) return;
    if (phase_ == Phase::turns || phase_ == Phase::blinks) return stop();
    if (phase_ != Phase::waits) return;
    if (GetRouletCount(app) < 1) {
        return say(say::no_roulette_cards);
    }
    // The result is fixed here, and the animation only leads to it. The line with the number of
    // cards is written again afterwards to show the current count.
    spin_ = SetRouletteItem(app);
    show_cards();
    // A negative number means no prize, so there is no panel to stop at and the message comes at
    // once.
    if (spin_.prize < 0) return tell();
    constexpr int kRounds = 6;
    from_ = angle_;
    const auto goal = static_cast<float>(stop_angle(ring_place(spin_.prize)));
    // Adding 360 before the remainder keeps the way positive when the goal is behind the arrow.
    // From 300 to 45 it is 105, plus 2160 for six rounds. 300 + 2265 = 2565, which is seven turns
    // and 45.
    way_ = std::fmod(goal - from_ + 360, 360.0f) + 360 * kRounds;
    frame_ = 0;
    phase_ = Phase::turns;
    button_[0].SetText("スキップ");
}

// Jumps to the result from any point of the spin or the blinking. The effects are removed first,
// so that the shine doesn't go on under the message.
void Menu11_ShopRoulette_Controller::stop() {
    turn_to(static_cast<float>(stop_angle(ring_place(spin_.prize))));
    Bridge::Effect::MenuEffectAllDestory(app);
    tell();
}

void Menu11_ShopRoulette_Controller::Run() {
    button_.run();
    if (phase_ == Phase::turns) {
        // The arrow starts fast and slows down.
        const float left = 1 - static_cast<float>(++frame_) / kTurnFrames;
        // The share of the way still to go is the cube of the time left. After 120 of 240 frames
        // it is 0.125, so 87.5% is done.
        turn_to(from_ + way_ * (1 - left * left * left));
        if (frame_ < kTurnFrames) return;
        // Sets the exact goal, because the sum above can be slightly off after rounding.
        turn_to(static_cast<float>(stop_angle(ring_place(spin_.prize))));
        phase_ = Phase::blinks;
        frame_ = 0;
    } else if (phase_ == Phase::blinks) {
        const bool on = ++frame_ >= kBlinkFrames || frame_ / kBlink % 2 == 0;
        Mapper(*panels_[lit_]).object("lit")->set_active(on);
        // Compares for equality so that the effect is requested once, not in each of the following
        // frames.
        if (frame_ == kBlinkFrames) shine();
        if (frame_ >= kBlinkFrames + kShineFrames) stop();
    }
}

void Menu11_ShopRoulette_Controller::shine() {
    const rt::Vec2 at =
        Bridge::Effect::GetXdObjectPosVector2(app, rt::ui::box_of(*panels_[lit_]), false);
    const int effect = spin_.prize == kSpecial ? 497 : spin_.prize == kFirst ? 496 : 495;
    Bridge::Effect::Request(app, static_cast<int>(at.x), static_cast<int>(at.y), effect);
}

/// Shows the clerk, who looks glad when the player wins.
void Menu11_ShopRoulette_Controller::show_clerk(bool glad) {
    constexpr int kCalm = 9, kGlad = 10;
    screen().get<rt::ui::Image>("keeper")->sprite =
        UiPattern::sheet_pattern(app, "keepers", glad ? kGlad : kCalm);
}

// The phase changes before the message opens, so that Run() and press() do nothing behind it. The
// callback runs only while this screen still exists, and it clears the light before the next start
// is allowed.
void Menu11_ShopRoulette_Controller::tell() {
    phase_ = Phase::told;
    show_clerk(spin_.prize >= 0);
    say(GetRouletDialogText(spin_), while_alive(this, [this] {
            light(-1);
            show_clerk(false);
            wait_for_start();
        }));
}

// Leaves the key to the caller only while the roulette waits. During the animation it skips to the
// result, and while the message is open it is used up without effect.
bool Menu11_ShopRoulette_Controller::Back() {
    if (phase_ == Phase::waits) return false;
    if (phase_ != Phase::told) stop();
    return true;
}

namespace {

const Screen<Menu11_ShopRoulette_Controller> kMenu11ShopRoulette{"Menu11_ShopRoulette"};

}  // namespace

}  // namespace seirinki::XdGUI

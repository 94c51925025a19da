#include "ui/screens/battle/hud.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/view/inspected_enemy.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/data/battle_info.h"
#include "ui/framework/layout.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// The share of white in the colour of messages, because pure colours are hard to read on dark blue.
constexpr float kWhiteRatio = 0.5f;

/// Returns the width of a message box. Only long lines, such as dialogue, get the full width.
float message_box_width(const rt::ui::Text& line) {
    constexpr float kNormalWidth = 624, kFullWidth = 740, kMargins = 40;
    return line.text_size().x > kNormalWidth - kMargins ? kFullWidth : kNormalWidth;
}

constexpr std::string_view kOneLineBox = "message1", kTwoLineBox = "message2",
                           kTargetBox = "message_aim";

/// Returns the box for the current messages; empty if there are none. While the player is choosing
/// a target, the second line is small: it explains the icons beside the target's name.
std::string_view message_box(const GameLib& app) {
    const auto line_count = std::ranges::count(app.BtlMessageDisp, true);
    if (line_count == 0) return "";
    if (line_count == 1) return kOneLineBox;
    const bool is_targeting = app.btl_pha == battle_phase::choose_enemy_target ||
                              app.btl_pha == battle_phase::choose_party_target ||
                              described_enemy(app) >= 0;
    return is_targeting ? kTargetBox : kTwoLineBox;
}

/// Whether there is room for the name and effect of the formation, and the formation has an effect.
/// It has none while a party member is defeated.
bool can_show_formation(const GameLib& app) {
    constexpr int kFormationWithoutEffect = 0;
    if (!app.IsBtlUseJinkei || app.btl_jinkei_type == kFormationWithoutEffect) return false;
    // Two messages would cover the panel of the formation. The description of an enemy also has two
    // lines, but a smaller box.
    const bool has_second_line = app.BtlMessageDisp[1];
    const bool has_room = !has_second_line || described_enemy(app) >= 0;
    return has_room && BtlChrLivingCountMaxChk(app);
}

}  // namespace

PoppingNumber::PoppingNumber(rt::Object& holder, UiNumber digits)
    : holder_(holder),
      number_object_(*Mapper(holder).object("number")),
      digits_(std::move(digits)) {
    holder_->set_active(false);
}

void PoppingNumber::Set(std::int64_t number, int timer) {
    // The displayed number only rises, until a reset to 0 hides it.
    const bool has_increased = number > digits_.Number;
    const bool was_reset = number == 0 && digits_.Number > 0;
    if (has_increased || was_reset) {
        digits_.SetNumber(number);
        holder_->set_active(number > 0);
    }
    constexpr float kGrowth = 0.6f, kFrames = 3;
    const float progress = std::clamp(static_cast<float>(timer) / kFrames, 0.0f, 1.0f);
    number_object_->set_scale(rt::Vec3(1 + kGrowth * progress));
}

void Btl00_BASE_View::Panel::OtherInit() {
    cockpit.Initialize(GetMapper("panel"));
    conditions.Initialize(GetMapper("condition_list"));
}

void Btl00_BASE_View::Initialize(const Mapper& screen) {
    constexpr int kHitDigits = 4, kDamageDigits = 10;
    const int count = player_num_get(app);
    const bool has_small_panels = count > kMaxLargePanels;
    screen.object("cockpit")->set_active(!has_small_panels);
    screen.object("cockpit_6")->set_active(has_small_panels);
    panels_ =
        Layout::Make<Panel>(app, screen, has_small_panels ? "cha_waku_mini" : "cha_waku", count);
    for (std::size_t i = 0; i < panels_.size(); ++i) panels_[i]->Id = static_cast<int>(i);
    CharInfoUpdate();
    SetPanels();
    order_.Initialize(screen.child("activebar"));
    faces_.Initialize(screen.child("btl_queue"));
    hits_ = {*screen.object("hit_count"),
             UiNumberUtility::Make(screen, "hit_count/number/digit", kHitDigits,
                                   UiNumberResource::GetBtlSprite(app))};
    damage_ = {*screen.object("damage_count"),
               UiNumberUtility::Make(screen, "damage_count/number/digit", kDamageDigits,
                                     UiNumberResource::GetBtlTDamageSprite(app))};
    // If the commands are on the left, swap the sides of these elements to make room for them.
    if (get(app, saved::option_commands_left)) {
        for (const char* element : {"hit_count", "damage_count", "formation_info"})
            Layout::mirror(*screen.get<rt::ui::Box>(element));
    }
    SetMessages();
    SetJinkeiInfoActive(false);
}

void Btl00_BASE_View::CharInfoUpdate() {
    line_up_ = app.btl_chr_tairetu;
    for (const auto& panel : panels_) {
        const int character = line_up_[panel->Id];
        panel->cockpit.SetId(panel->Id, character);
        panel->cockpit.SetFace(character);
        panel->cockpit.SetZoku(GetCharaTopZokuIdx(app, character));
        panel->cockpit.SetCursorMode(SelectableCursor::Mode::None);
    }
}

void Btl00_BASE_View::SetPanels() {
    if (line_up_ != app.btl_chr_tairetu) CharInfoUpdate();
    for (const auto& panel : panels_) {
        const int character = line_up_[panel->Id];
        const int battler = hen_tairetu_idx_get(app, character, panel->Id);
        panel->cockpit.SetPoints(GetCharInfo(app, character));
        panel->conditions.ConditionUpdate(app.sysTim, GetConditionData(app, battler));
    }
}

void Btl00_BASE_View::SetOrder() {
    order_.SetQueData(GetQueData(app));
    order_.SetTargetData(GetTargetData(app));
    order_.Run(app.sysTim);
}

/// Shows the battle's messages in one of three boxes, and hides the other boxes.
void Btl00_BASE_View::SetMessages() {
    constexpr std::string_view kBoxes[] = {kOneLineBox, kTwoLineBox, kTargetBox};
    const std::string_view visible_box = message_box(app);
    for (const std::string_view box : kBoxes) m_UiCache.object(box)->set_active(box == visible_box);
    if (visible_box.empty()) return;
    const Mapper box = m_UiCache.child(visible_box);
    int line = 0;
    for (std::size_t i = 0; i < app.BtlMessageDisp.size(); ++i) {
        if (!app.BtlMessageDisp[i]) continue;
        ++line;
        auto* text = box.get<rt::ui::Text>("TEXT" + std::to_string(line));
        text->text = app.BtlMessage[i];
        text->colour = rt::mix(Layout::Int2Color(app.BtlMessageColor[i]), {}, kWhiteRatio);
        // The box for two lines always has its full width. The others adapt to the first line.
        if (line == 1 && visible_box != kTwoLineBox)
            rt::ui::box_of(*box.root()).size_offset.x = message_box_width(*text);
    }
}

void Btl00_BASE_View::SetCounters() {
    constexpr int kNumber = 0, kTimer = 1;
    hits_.Set(app.ComboNumData[kNumber], app.ComboNumData[kTimer]);
    damage_.Set(app.TDamageNumData[kNumber], static_cast<int>(app.TDamageNumData[kTimer]));
}

void Btl00_BASE_View::CursorStatusSet(int index, bool shown) {
    if (index < 0 || index >= static_cast<int>(panels_.size())) return;
    panels_[index]->cockpit.SetSelected(shown);
}

void Btl00_BASE_View::Run(int active_panel) {
    for (const auto& panel : panels_) {
        if (panel->Id == active_panel) panel->cockpit.Run();
    }
}

void Btl00_BASE_View::SetHeaderActive(bool shown) {
    m_UiCache.object("btl_header_layout")->set_active(shown);
    if (shown) {
        faces_.hide();
    } else {
        faces_.Sort();
    }
}

void Btl00_BASE_View::SetJinkeiInfoActive(bool active) {
    constexpr int kNone = 0;
    const int formation = active && can_show_formation(app) ? app.btl_jinkei_type : kNone;
    const Mapper box = m_UiCache.child("formation_info");
    box.root()->set_active(formation != kNone);
    const int previous_formation = std::exchange(displayed_formation_, formation);
    if (formation == previous_formation || formation == kNone) return;
    box.get<rt::ui::Text>("TEXT1")->text = GetJinkeiName(formation);
    std::string lines;
    for (const std::string& line : GetJinkeiDesc(app, formation)) {
        if (!lines.empty()) lines += '\n';
        lines += line;
    }
    box.get<rt::ui::Text>("TEXT2")->text = lines;
}

void Btl00_BASE_Controller::Run() {
    view().SetPanels();
    if (app.TurnActChrIdx != active_panel_) {
        view().CursorStatusSet(active_panel_, false);
        active_panel_ = app.TurnActChrIdx;
        view().CursorStatusSet(active_panel_, true);
    }
    view().SetOrder();
    view().SetMessages();
    constexpr int kLists[] = {battle_phase::item_list, battle_phase::formation};
    view().SetHeaderActive(std::ranges::count(kLists, app.btl_pha) == 0);
    view().SetJinkeiInfoActive(app.btl_pha == battle_phase::command && IsBtlCommandDraw(app));
    view().SetCounters();
    view().Run(active_panel_);
}

namespace {

const Screen<Btl00_BASE_View, Btl00_BASE_Controller> kBtl00BASE{"Btl00_BASE"};

}  // namespace

}  // namespace seirinki::XdGUI

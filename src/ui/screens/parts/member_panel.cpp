/*
 * Keeps the elements of a member panel as handles, which `OtherInit` fills and the setters write
 * into later, so it has to run first. Points and stats are two separate blocks:
 * `StatusDrawModeChage` shows one of them, while `SetPoints` and `SetStats` write into theirs even
 * if it is hidden. `SetStats` and `SoubiChange` share the same texts through `write_stat`, so the
 * later call decides what they say. `SoubiChange` also depends on the character number from
 * `SetId`.
 */
#include "ui/screens/parts/member_panel.h"

#include <algorithm>
#include <string>

#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/stats.h"
#include "runtime/ui/group.h"
#include "ui/framework/colours.h"
#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/screens/page_table.h"

namespace seirinki::XdGUI {
namespace {

// Names of the elements in the template, in the order of `values` in `SetStats`. `SoubiChange`
// counts two more stats in front, so "STR" is 2 here and 4 there.
constexpr std::array<const char*, 7> kStatNames{"ATK", "DEF", "STR", "VIT", "INT", "MND", "SPD"};

}  // namespace

void UiCockpit::OtherInit() {
    button_ = std::make_unique<UiButton>(app, *Root(), 0, UiButtonMode{.isBtnText = false});
    MoveButtonDataInit(*button_);
    face_ = GetImage("cha_face");
    background_ = GetImage("bg");
    element_ = GetImage("zoku");
    points_ = GetObj("HPMP_status_set");
    stats_ = GetObj("status");
    grey_overlay_ = GetObj("gray_down_fill");
    grey_overlay_->set_active(false);
    hp_bar_ = UiStatusGauge(GetImage("HPbar/HPbar"), kMinBarWidth);
    ep_bar_ = UiStatusGauge(GetImage("MPbar/MPbar"), kMinBarWidth);
    sp_bars_ = SpGauge(m_Mapper);
    constexpr int kPointDigits = 5, kSpDigits = 1;
    const GlyphSet glyphs = UiNumberResource::GetSprite(app);
    hp_ = UiNumberUtility::Make(m_Mapper, "HP/number_28_14", kPointDigits, glyphs);
    ep_ = UiNumberUtility::Make(m_Mapper, "MP/number_28_14", kPointDigits, glyphs);
    sp_ = UiNumberUtility::Make(m_Mapper, "SP/number_28_14", kSpDigits, glyphs);
    // Without this, both blocks would keep the visibility that the template gives them.
    StatusDrawModeChage(DrawMode::points);
}

void UiCockpit::SetId(int index, int charId) {
    Id = button_->Id = index;
    CharId = charId;
}

void UiCockpit::SetFace(int character) {
    constexpr int kFirstFace = 18;
    constexpr std::array kBackgrounds{123, 124, 125, 126, 126, 123};
    // A negative number becomes a huge unsigned one, so the single comparison rejects it too, and
    // the old pictures stay. Character 2 passes and gets face 20 and background 125.
    const auto index = static_cast<std::size_t>(character);
    if (index >= kBackgrounds.size()) return;
    face_->sprite = UiPattern::sheet_pattern(app, UiPattern::ST_BUP_IMG, character + kFirstFace);
    background_->sprite = UiPattern::sheet_pattern(app, UiPattern::SYS04_IMG, kBackgrounds[index]);
}

void UiCockpit::SetZoku(int element) {
    const auto icons = Bridge::Sprite::GetListResultZoku(app);
    const auto index = static_cast<std::size_t>(element);
    if (index < icons.size()) element_->sprite = icons[index];
}

void UiCockpit::StatusDrawModeChage(DrawMode mode) {
    points_->set_active(mode == DrawMode::points);
    stats_->set_active(mode == DrawMode::stats);
}

void UiCockpit::SetPoints(const CharInfo& info) {
    const bool is_defeated = info.HP < 1;
    // `MaxSP` is the size of one bar: 250 SP with a `MaxSP` of 100 are two full bars. The check
    // prevents a division by zero.
    const int full_sp_bars = info.MaxSP > 0 ? info.SP / info.MaxSP : 0;
    const rt::Colour hp_colour = Layout::Int2Color(Common::GetCharaHpRgb(info.HP, info.MaxHP));
    hp_.SetColor(hp_colour);
    ep_.SetColor(is_defeated ? hp_colour : Bridge::COLOR_WHITE);
    hp_.SetNumber(info.HP);
    ep_.SetNumber(info.MP);
    sp_.SetNumber(full_sp_bars);
    hp_bar_.SetGauge(info.HP, info.MaxHP);
    ep_bar_.SetGauge(info.MP, info.MaxMP);
    sp_bars_.SetGauge(info.SP, info.MaxSP);
    // Runs on every update, so a member who is revived loses the grey again.
    set_greyed_out(is_defeated);
}

void UiCockpit::set_greyed_out(bool isGray) {
    constexpr float kDisabledOpacity = 0.55f;
    face_->colour = background_->colour = Layout::GetFontColor(isGray);
    points_->get<rt::ui::Group>()->opacity = isGray ? kDisabledOpacity : 1;
}

void UiCockpit::write_stat(std::size_t stat, std::string_view sign, int value,
                           const rt::Colour& colour) {
    const std::string name = kStatNames[stat];
    rt::ui::Text* number = GetText(name + "/TEXT3");
    rt::ui::Text* sign_text = GetText(name + "/TEXT2");
    sign_text->text = sign;
    // The sign has its own text, so a change of -12 is written as "-" and "12".
    number->text = std::to_string(std::abs(value));
    sign_text->colour = number->colour = colour;
}

void UiCockpit::SetStats(const CharInfo& info) {
    const std::array values{info.Atk, info.Def, info.Str, info.Vit, info.Int, info.MVit, info.Spd};
    for (std::size_t i = 0; i < values.size(); ++i)
        write_stat(i, "", values[i], Bridge::COLOR_WHITE);
}

// Compares the character's status with a preview in which the item fills its slot, and writes the
// differences. A negative item hides the overlay and, like an item that the character can't wear,
// shows +0 for each stat.
void UiCockpit::SoubiChange(int item, int level) {
    // The panel doesn't show HP and EP, the first two stats. The order of the others is the same.
    constexpr int kHiddenStats = 2, kAttack = 2, kDefence = 3;
    const bool is_wearable = item >= 0 && CanSoubiChara(CharId, item);
    grey_overlay_->set_active(item >= 0 && !is_wearable);
    std::array<int, 9> change{};
    if (is_wearable) {
        const int slot = equipment_slot_of(item);
        const auto before = GetCharaStatus(app, CharId);
        const auto after = preview_status(app, slot, packed_gear(item), CharId);
        for (std::size_t i = 0; i < change.size(); ++i) change[i] = after[i] - before[i];
        // The preview is made without the level, so the level is added here: a weapon of level 5
        // whose preview gains 10 attack shows +15.
        if (slot == gear_slot::weapon) change[kAttack] += level;
        if (slot == gear_slot::armour) change[kDefence] += level;
    }
    for (std::size_t i = 0; i < kStatNames.size(); ++i) {
        const int value = change[i + kHiddenStats];
        write_stat(i, value < 0 ? "-" : "+", value, Bridge::change_colour(value));
    }
}

void UiCockpit::SetSelected(bool selected) {
    IsSelected = selected;
    Cursor.SetMode(selected ? SelectableCursor::Mode::Select : SelectableCursor::Mode::None);
}

void UiCockpit::SetOnClickAction(std::function<void(int, int)> action) {
    button_->ClearOnClickListener();
    if (!action) return;
    // `CharId` is read at the time of the click, so a later `SetId` still takes effect.
    button_->SetOnClickListener([this, action = std::move(action)](int id) { action(id, CharId); });
}

void UiCockpit::Run() { Cursor.Run(Driver::FrameCount(app)); }

}  // namespace seirinki::XdGUI

#include "ui/screens/parts/cockpit.h"

#include <algorithm>
#include <string>

#include "party/equip.h"
#include "party/gear.h"
#include "party/stats.h"
#include "party/worn.h"
#include "runtime/ui/group.h"
#include "ui/framework/colours.h"
#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {
namespace {

constexpr std::array<const char*, 7> kStatNames{"ATK", "DEF", "STR", "VIT", "INT", "MND", "SPD"};

}  // namespace

void UiCockpit::OtherInit() {
    button_ = std::make_unique<UiButton>(app, *Root(), 0, UiButtonMode{.isBtnText = false});
    MoveButtonDataInit(*button_);
    face_ = GetImage("cha_face");
    ground_ = GetImage("bg");
    element_ = GetImage("zoku");
    points_ = GetObj("HPMP_status_set");
    stats_ = GetObj("status");
    refused_ = GetObj("gray_down_fill");
    refused_->set_active(false);
    hp_bar_ = UiStatusGauge(GetImage("HPbar/HPbar"), kLastPoints);
    ep_bar_ = UiStatusGauge(GetImage("MPbar/MPbar"), kLastPoints);
    sp_bars_ = SpGauge(m_Mapper);
    const GlyphSet glyphs = UiNumberResource::GetSprite(app);
    hp_ = UiNumberUtility::Make(m_Mapper, "HP/number_28_14", 5, glyphs);
    ep_ = UiNumberUtility::Make(m_Mapper, "MP/number_28_14", 5, glyphs);
    sp_ = UiNumberUtility::Make(m_Mapper, "SP/number_28_14", 1, glyphs);
    StatusDrawModeChage(Shows::points);
}

void UiCockpit::SetId(int index, int charId) {
    Id = button_->Id = index;
    CharId = charId;
}

void UiCockpit::SetFace(int character) {
    constexpr int kFirstFace = 18;
    constexpr std::array kGrounds{123, 124, 125, 126, 126, 123};
    const auto place = static_cast<std::size_t>(character);
    if (place >= kGrounds.size()) return;
    face_->sprite = UiPattern::sheet_pattern(app, UiPattern::ST_BUP_IMG, character + kFirstFace);
    ground_->sprite = UiPattern::sheet_pattern(app, UiPattern::SYS04_IMG, kGrounds[place]);
}

void UiCockpit::SetZoku(int element) {
    const auto icons = Bridge::Sprite::GetListResultZoku(app);
    const auto place = static_cast<std::size_t>(element);
    if (place < icons.size()) element_->sprite = icons[place];
}

void UiCockpit::StatusDrawModeChage(Shows what) {
    points_->set_active(what == Shows::points);
    stats_->set_active(what == Shows::stats);
}

void UiCockpit::SetPoints(const CharInfo& info) {
    const rt::Colour colour = Layout::Int2Color(Common::GetCharaHpRgb(info.HP, info.MaxHP));
    hp_.SetColor(colour);
    ep_.SetColor(info.HP < 1 ? colour : Bridge::COLOR_WHITE);
    hp_.SetNumber(info.HP);
    ep_.SetNumber(info.MP);
    sp_.SetNumber(info.MaxSP > 0 ? info.SP / info.MaxSP : 0);
    hp_bar_.SetGauge(info.HP, info.MaxHP);
    ep_bar_.SetGauge(info.MP, info.MaxMP);
    sp_bars_.SetGauge(info.SP, info.MaxSP);
    grey(info.HP < 1);
}

void UiCockpit::grey(bool isGray) {
    constexpr float kFaint = 0.55f;
    face_->colour = ground_->colour = Layout::GetFontColor(isGray);
    points_->get<rt::ui::Group>()->opacity = isGray ? kFaint : 1;
}

void UiCockpit::write_stat(std::size_t stat, int value, bool isChange) {
    const std::string name = kStatNames[stat];
    rt::ui::Text* number = GetText(name + "/TEXT3");
    rt::ui::Text* sign = GetText(name + "/TEXT2");
    const rt::Colour colour = !isChange || value == 0 ? Bridge::COLOR_WHITE
                              : value > 0             ? Bridge::COLOR_BETTER
                                                      : Bridge::COLOR_WORSE;
    sign->text = !isChange ? "" : value < 0 ? "-" : "+";
    number->text = std::to_string(std::abs(value));
    sign->colour = number->colour = colour;
}

void UiCockpit::SetStats(const CharInfo& info) {
    const std::array values{info.Atk, info.Def, info.Str, info.Vit, info.Int, info.MVit, info.Spd};
    for (std::size_t i = 0; i < values.size(); ++i) write_stat(i, values[i], false);
}

void UiCockpit::SoubiChange(int item, int level) {
    constexpr int kArmourSlot = 1;
    const bool wearable = item >= 0 && CanSoubiChara(CharId, item);
    refused_->set_active(item >= 0 && !wearable);
    std::array<int, 9> change{};
    if (wearable) {
        const int slot = wear_slot_of(item);
        const auto now = GetCharaStatus(app, CharId);
        const auto then = status_with(app, slot, packed_gear(item), CharId);
        for (std::size_t i = 0; i < change.size(); ++i) change[i] = then[i] - now[i];
        if (slot <= kArmourSlot) change[2 + slot] += level;
    }
    for (std::size_t i = 0; i < kStatNames.size(); ++i) {
        // Skip HP and EP, which come first; the order of the other stats is the same.
        write_stat(i, change[i + 2], true);
    }
}

void UiCockpit::SetSelected(bool selected) {
    IsSelected = selected;
    Cursor.SetMode(selected ? SelectableCursor::Mode::Select : SelectableCursor::Mode::None);
}

void UiCockpit::SetOnClickAction(std::function<void(int, int)> action) {
    button_->ClearOnClickListener();
    if (!action) return;
    button_->SetOnClickListener([this, action = std::move(action)](int id) { action(id, CharId); });
}

void UiCockpit::Run() { Cursor.Run(Driver::FrameCount(app)); }

}  // namespace seirinki::XdGUI

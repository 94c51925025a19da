/*
 * Draws the turn order as a row of icons that slide between fixed slots, with lines to the
 * targets. OtherInit() creates a fixed pool of icons and finds the arrows, and later calls only
 * show, hide, move or redraw them. SetQueData() assigns entries to icons by index and stores which
 * are targets; Run() reads that mark to blink the cursors, so it should follow SetQueData().
 */
#include "ui/screens/battle/order_strip.h"

#include <algorithm>

#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "runtime/ui/image.h"
#include "state/game_lib.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kIconCount = 15;
constexpr float kIconSpacing = 46, kActingOffset = 14;

/// The images of the frames around the faces: one for each of the six characters, then one for all
/// other battlers.
constexpr std::array kFrameImages{0, 1, 2, 3, 4, 104, 33};
constexpr int kEnemyFrame = 6;

}  // namespace

// A negative `character` means a battler outside the party; other values index the frame table
// directly and must stay below kEnemyFrame. Nothing is redrawn if frame and icon are unchanged.
// Both are compared because all enemies share one frame: two different enemies differ only in
// `enemy_icon`.
void UiQueIcon::SetChara(int character, int enemy_icon) {
    const bool is_party_member = character >= 0;
    const int frame = kFrameImages[is_party_member ? character : kEnemyFrame];
    if (frame_image_ == frame && enemy_icon_ == enemy_icon) return;
    frame_image_ = frame;
    enemy_icon_ = enemy_icon;
    GetImage("frame_el")->sprite = UiPattern::sheet_pattern(app, UiPattern::SYS01_IMG, frame);
    rt::ui::Image* monster = GetImage("mons_icon");
    monster->object().set_active(!is_party_member);
    if (!is_party_member) {
        monster->sprite = UiPattern::sheet_pattern(app, UiPattern::FOES_IMG, enemy_icon);
    }
}

void UiQueIcon::show_planned_action(int battler) {
    const auto intent = IsBtlEnemy(app, battler) ? enemy_intent(app, battler) : std::nullopt;
    GetObj("plan")->set_active(intent.has_value());
    // The last plan is remembered even while it is hidden, so showing the same plan again needs no
    // new sprites.
    if (!intent || plan_ == *intent) return;
    plan_ = *intent;
    GetImage("plan/action")->sprite = UiPattern::sprite_by_number(app, intent->action_icon);
    GetImage("plan/reach")->sprite = UiPattern::sprite_by_number(app, intent->target_icon);
}

void UiAlphaActQueTbl::OtherInit() {
    icons_ = Layout::Make<Icon>(app, m_Mapper, "active", kIconCount, [](Icon& icon, int i) {
        // Each slot is fixed once, 46 units after the one before: icon 3 rests 138 units right of
        // icon 0.
        icon.base_position = rt::ui::box_of(*icon.Root()).position +
                             rt::Vec2{kIconSpacing * static_cast<float>(i), 0};
        icon.Root()->set_active(false);
    });
    for (std::size_t i = 0; i < arrows_.size(); ++i) {
        arrows_[i] = GetImage("target_arrow" + std::to_string(i + 1));
        arrows_[i]->object().set_active(false);
    }
}

void UiAlphaActQueTbl::SetQueData(const std::vector<CharQueData>& entries) {
    for (std::size_t i = 0; i < icons_.size(); ++i) {
        Icon& icon = *icons_[i];
        const bool is_visible = i < entries.size();
        icon.Root()->set_active(is_visible);
        if (!is_visible) continue;
        const CharQueData& entry = entries[i];
        icon.SetChara(entry.chrIconID, entry.monIconID);
        // The offset is a fraction of one slot. With ofsX at 0.25, an icon is drawn 11.5 units
        // right of its slot, or 34.5 units if isTurnChg is set.
        const float remaining_distance = entry.isTurnChg ? 1 - entry.ofsX : entry.ofsX;
        const bool is_acting = i == 0;
        icon.SetPosition(remaining_distance, is_acting);
        icon.is_target = entry.isTarget;
        // A battler can have several icons. The first one is its next turn.
        const auto first_icon = std::ranges::find(entries, entry.battler, &CharQueData::battler);
        // Addresses are compared, not values, to tell apart entries of the same battler. For
        // battlers 2, 5, 2, the third entry finds the first one and so gets -1, which hides its
        // plan.
        const bool is_next_turn = &*first_icon == &entry;
        icon.show_planned_action(
            is_next_turn && app.btl_pha == battle_phase::skill_list ? entry.battler : -1);
    }
}

// The position is computed from the fixed slot, not from the current position, so calling this
// every frame does not add up offsets.
void UiAlphaActQueTbl::Icon::SetPosition(float offset, bool is_acting) {
    rt::ui::box_of(*Root()).position =
        base_position + rt::Vec2{kIconSpacing * offset, is_acting ? -kActingOffset : 0};
}

/// Draws the lines to the targets. The longest line is drawn first, so that the shorter ones stay
/// visible on top of it.
void UiAlphaActQueTbl::SetTargetData(const std::vector<int>& positions) {
    const std::size_t line_count = std::min(positions.size(), arrows_.size());
    for (std::size_t i = 0; i < arrows_.size(); ++i) {
        arrows_[i]->object().set_active(i < line_count);
        if (i >= line_count) continue;
        // Reading backwards puts the longest line first only if `positions` is ascending: 1, 3, 6
        // gives lengths of 276, 138 and 46. With more positions than arrows, those at the end are
        // left out.
        const int position = positions[line_count - 1 - i];
        arrows_[i]->box().size_offset.x = kIconSpacing * static_cast<float>(position);
    }
}

void UiAlphaActQueTbl::Run(int timer) {
    constexpr int kBlinkFrames = 48;
    // Cursors are lit for frames 0 to 23 of each 48 and dark for 24 to 47, all in step because
    // they share one timer.
    const bool is_lit = timer % kBlinkFrames < kBlinkFrames / 2;
    for (const auto& icon : icons_) icon->GetObj("CursorSA")->set_active(is_lit && icon->is_target);
}

}  // namespace seirinki::XdGUI

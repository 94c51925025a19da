/*
 * Creates a panel for each party member and passes updates, marks and click actions on to them.
 * Selection, clicks and the L and R keys use the position in the party, while `CharId` serves to
 * fetch a character's data. `Next` only calculates a position, so the callback given to
 * `BindSwitchKeys` has to lead to `Select` for the next key press to move on from there.
 */
#include "ui/screens/parts/member_row.h"

#include "party/roster.h"
#include "state/game_lib.h"
#include "ui/framework/effect.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

MemberRow::MemberRow(GameLib& app, const Mapper& screen, UiCockpit::DrawMode mode)
    : app(app), draw_mode_(mode) {
    const int count = player_num_get(app);
    const bool has_small_panels = count > kMaxLargePanels;
    screen.object("select_BTN")->set_active(!has_small_panels);
    screen.object("select_6_BTN")->set_active(has_small_panels);
    members = Layout::Make<UiCockpit>(app, screen,
                                      has_small_panels ? "cha_waku_mini_button" : "cha_waku_button",
                                      count, [&](UiCockpit& member, int i) {
                                          const int character = GetCharaID(app, i);
                                          member.SetId(i, character);
                                          member.SetFace(character);
                                          member.SetZoku(GetCharaTopZokuIdx(app, character));
                                          member.StatusDrawModeChage(mode);
                                      });
    // Reads the `CharId` of each panel, so the panels have to exist and have their numbers by now.
    Update();
    Select(0);
}

void MemberRow::SetOnPress(const std::function<void(int)>& action) {
    for (const auto& member : members) {
        member->SetOnClickAction([action](int index, int) { action(index); });
    }
}

void MemberRow::Select(int member, bool targets_all) {
    // Stored even if all panels are marked, so `Next` still has a starting point.
    selected_ = member;
    for (const auto& panel : members) panel->SetSelected(targets_all || panel->Id == member);
}

InputFocus::Widgets MemberRow::Choices(bool targets_all) const {
    if (targets_all) return {members.front().get()};  // one panel stands for the whole party
    return InputFocus::widgets_of(members);
}

int MemberRow::Next(int step) const {
    const int count = static_cast<int>(members.size());
    // Adding `count` keeps a step back from going negative: with four members, -1 from 0 gives 3.
    // The row must not be empty.
    return (selected_ + step + count) % count;
}

void MemberRow::BindSwitchKeys(int layer, const std::function<void(int)>& show) {
    if (members.size() < 2) return;
    // The lambdas call `Next` at the key press, not now, so they follow the selection. They hold
    // `this`, so the row has to outlive them and stay in place.
    InputFocus::SetSpecialKeyActionSet(
        app, [this, show] { show(Next(-1)); }, InputFocus::SPECIAL_KEY_L, layer,
        members.front()->Root());
    InputFocus::SetSpecialKeyActionSet(
        app, [this, show] { show(Next(1)); }, InputFocus::SPECIAL_KEY_R, layer,
        members.back()->Root());
}

void MemberRow::Update() {
    for (const auto& member : members) {
        const CharInfo info = GetCharInfo(app, member->CharId);
        member->SetPoints(info);
        if (draw_mode_ == UiCockpit::DrawMode::stats) member->SetStats(info);
    }
}

void MemberRow::PlayHealingEffect() {
    constexpr int kSparkleEffect = 445, kEffectOffsetY = -20;
    for (const auto& member : members) {
        // The flags are indexed by position in the party, not by character.
        if (!app.menuChrHealFlg[member->Id]) continue;
        Bridge::Effect::request_over(app, *member->Root(), kSparkleEffect, kEffectOffsetY);
    }
}

void MemberRow::Run() {
    for (const auto& member : members) member->Run();
}

}  // namespace seirinki::XdGUI

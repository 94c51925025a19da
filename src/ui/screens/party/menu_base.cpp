/*
 * Builds the panels for the current party or the party of a selected save, and turns presses on
 * them into a change of leader. The view reads the phase of its layer when it is initialized and
 * derives from it what the panels show. After that, the controller sets the mode for presses and
 * passes commands from other screens on to the view. The `Id` of a panel is the member's position
 * in the party, which links the panels to the list from `party()` and to the flags for healed
 * members. Panels must therefore be made anew to show another party.
 */
#include "ui/screens/party/menu_base.h"

#include <algorithm>

#include "common/notify.h"
#include "field/actors/followers.h"
#include "field/actors/pair.h"
#include "messages/party.h"
#include "party/names.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/save_list.h"
#include "ui/framework/bridge.h"
#include "ui/framework/effect.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Menu_Base_View::Initialize(const Mapper&) {
    const int phase = Bridge::GetPhase(app, Layer);
    is_shop_ = phase == party_panels::shop_stats;
    shows_saved_party = phase == party_panels::saved_party;
    MakeCockpits();
}

std::vector<CharInfo> Menu_Base_View::party() const {
    if (shows_saved_party) return Bridge::SaveLoad::GetParty(app, app.sys->select_save_no);
    std::vector<CharInfo> party;
    for (int i = 0; i < player_num_get(app); ++i) party.push_back(GetPartyMemberInfo(app, i));
    return party;
}

// A party that fits the large panels gets them even in a shop, where the draw mode set in
// `MakeCockpits` makes them show stats. `kSmallStats` is for a larger party in a shop.
Menu_Base_View::PanelLayout Menu_Base_View::layout_for(int member_count) const {
    if (member_count <= kMaxLargePanels) return kLarge;
    return is_shop_ ? kSmallStats : kSmall;
}

void Menu_Base_View::MakeCockpits() {
    const int count = static_cast<int>(party().size());
    const PanelLayout layout = layout_for(count);
    // Another save can have a party of another size and so need another container. The containers
    // not in use are hidden, or the previous panels would stay visible.
    for (const PanelLayout& other : {kLarge, kSmall, kSmallStats})
        m_UiCache.object(other.container)->set_active(other.container == layout.container);
    panels_root_ = m_UiCache.object(layout.container);
    cockpits = Layout::Make<UiCockpit>(
        app, m_UiCache, layout.panel, count, [&](UiCockpit& cockpit, int i) {
            cockpit.StatusDrawModeChage(is_shop_ ? UiCockpit::DrawMode::stats
                                                 : UiCockpit::DrawMode::points);
            cockpit.Id = i;
        });
    InfoUpdate();
}

// Refreshes the existing panels without changing their number. The party must have at least as
// many members as when the panels were made, because `Id` serves as an index into it.
void Menu_Base_View::InfoUpdate() {
    const std::vector<CharInfo> members = party();
    for (const auto& cockpit : cockpits) {
        const CharInfo& info = members[cockpit->Id];
        cockpit->SetId(cockpit->Id, info.ChrNo);
        cockpit->SetFace(info.ChrNo);
        cockpit->SetZoku(info.Element);
        if (!is_shop_) cockpit->SetPoints(info);
    }
}

// Skips the work if the same item and level arrive again. Since `preview_` starts without an item,
// a request for no item changes nothing until an item has been previewed.
void Menu_Base_View::Preview(const GearPreview& preview) {
    if (!is_shop_ || preview == preview_) return;
    preview_ = preview;
    for (const auto& cockpit : cockpits) cockpit->SoubiChange(preview.item, preview.level);
}

void Menu_Base_View::CockpitEfeDraw() {
    constexpr int kSparkleEffect = 445;
    for (const auto& cockpit : cockpits) {
        if (app.menuChrHealFlg[cockpit->Id])
            Bridge::Effect::request_over(app, *cockpit->Root(), kSparkleEffect);
    }
}

void Menu_Base_View::SetActive(bool active) {
    // The handle is empty until `MakeCockpits` has chosen a container.
    if (panels_root_) panels_root_->set_active(active);
}

// Sends the first mode through `RecieveCommand`, so that the cursor and the click actions are set
// along with it.
void Menu_Base_Controller::Setup() {
    const bool in_menu = Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP);
    const Select mode = in_menu ? Select::MenuTop : Select::None;
    RecieveCommand(ECommand::CockpitSelect, static_cast<int>(mode));
}

void Menu_Base_Controller::Run() {
    if (view().shows_saved_party && Bridge::GetPhase(app, Layer) == party_panels::saved_party) {
        // The list of saves has set this phase again, because another save was selected. Show the
        // party of that save.
        Bridge::SetPhase(app, Layer, party_panels::party);
        // With the phase set back, the panels are made once per request and not in every frame.
        // `shows_saved_party` stays true, so `party()` keeps reading the selected save.
        view().MakeCockpits();
    }
}

void Menu_Base_Controller::SetCockpitSelectable(bool isSelectable) {
    for (const auto& cockpit : view().cockpits) {
        // Removing the old action first means that a call with false leaves no panel that reacts.
        cockpit->SetOnClickAction({});
        if (!isSelectable) continue;
        cockpit->SetOnClickAction(
            [this](int index, int character) { on_panel_pressed(index, character); });
    }
}

/// Shows the cursor on the selected panel, but only while the player is choosing the target of a
/// skill. Otherwise the selected panel is that of the leader, who can be recognised without a
/// cursor.
void Menu_Base_Controller::show_cursor(int selected) {
    using Mode = SelectableCursor::Mode;
    for (const auto& cockpit : view().cockpits) {
        const bool has_cursor = mode_ == Select::MenuSkill && cockpit->Id == selected;
        cockpit->SetCursorMode(has_cursor ? Mode::Select : Mode::None);
    }
}

void Menu_Base_Controller::on_panel_pressed(int index, int character) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    show_cursor(index);
    // While the target of a skill is being chosen, a press just moves the cursor.
    if (mode_ != Select::MenuTop) return;
    set_leader(app, character);
    const auto text =
        must_look_like_hero(app) ? message::leader_changes_later : message::leader_changes;
    notify_req(app, text, get_chr_name(app, character), NoticeTime::brief);
    Bridge::SendCommand(app, ECommand::CockpitSelect, EPrefab::Menu00_TOP, index);
}

void Menu_Base_Controller::RecieveCommand(ECommand command, int param) {
    if (!has_view()) return;
    switch (command) {
        case ECommand::CockpitSelect:
            // A parameter out of range becomes the nearest mode: -1 gives `None`, and 5 gives
            // `MenuSkill`.
            mode_ = static_cast<Select>(std::clamp(param, 0, static_cast<int>(Select::MenuSkill)));
            show_cursor(hen_tairetu_idx_get(app, get(app, saved::leader)));
            // The click actions stay as the previous mode left them.
            if (mode_ == Select::MenuSkill) return;
            // The panels of a save don't choose a leader, because the leader belongs to the
            // current party.
            return SetCockpitSelectable(mode_ == Select::MenuTop && !view().shows_saved_party &&
                                        !is_pair_separated(app));
        case ECommand::SelectEquip:
            // For example, 131077 is 2 * 0x10000 + 5 and gives item 5 at level 2.
            return view().Preview(GearPreview::from(param));
        case ECommand::CockpitActive:
            return view().SetActive(param != 0);
        case ECommand::CockpitUpdate:
            return view().InfoUpdate();
        case ECommand::CockpitEfeReq:
            return view().CockpitEfeDraw();
        default:
            return;
    }
}

namespace {

const Screen<Menu_Base_View, Menu_Base_Controller> kMenuBase{"Menu_Base"};

}  // namespace

}  // namespace seirinki::XdGUI

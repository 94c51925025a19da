#include "ui/screens/party/gear_choice.h"

#include <cstdlib>
#include <utility>

#include "battle/actions/stat_changes.h"
#include "messages/party.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "state/game_lib.h"
#include "ui/data/battle_conditions.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Returns icons for the stats that a piece of gear would raise or lower. A change gets two arrows
/// if it is at least `kStatStep` percent, which is one step of a temporary change in a battle.
std::vector<ConditionIcon> stat_change_icons(GameLib& app, int slot, int gear) {
    // Indices in the array of `GetCharaStatus`.
    enum : std::size_t { kAttack = 2, kDefence = 3, kMind = 6, kMagicDefence = 7, kAgility = 8 };
    constexpr std::pair<std::size_t, int> kDisplayedStats[] = {{kAttack, stat_id::atk},
                                                               {kDefence, stat_id::def},
                                                               {kMind, stat_id::mnd},
                                                               {kMagicDefence, stat_id::mdef},
                                                               {kAgility, stat_id::agl}};
    const auto before = GetCharaStatus(app, app.show_chr);
    const auto after = preview_status(app, slot, gear, app.show_chr);
    std::vector<ConditionIcon> icons;
    for (const auto& [stat, battle_stat] : kDisplayedStats) {
        const int change = after[stat] - before[stat];
        const bool is_large = std::abs(change) * 100 >= before[stat] * kStatStep;
        if (change != 0) icons.push_back(change_icon(battle_stat, change < 0, is_large));
    }
    return icons;
}

}  // namespace

void GearChoice::Initialize() {
    slot_ = requested_index();
    constexpr const char* kEmptyTexts[] = {"武器を入手すると", "防具を入手すると",
                                           "リングを入手すると", "装飾品を入手すると"};
    list_.empty_text = kEmptyTexts[slot_];
    list_.empty_hint = message::things_come_from;
    // Hide the two buttons that only the bag uses. It has the same template.
    for (const char* button : {"okiniiri", "kyouka"}) {
        if (rt::Object* part = screen().find(button)) part->set_active(false);
    }
    if (gear_slot::has_level(slot_)) show_bag_count(app, screen(), gear_slot::kind_of(slot_));
    // The piece that is currently worn comes first, so that it can be taken off. At first, the
    // piece after it is selected.
    const HaveItems items = entries();
    const bool skips_first = items.size() > 1 && items[0].ItemIndex == kEquippedItemIndex;
    set_up_list("装　備", skips_first ? 1 : 0);
}

void GearChoice::Setup() {
    ItemListScreen::Setup();
    // Describe the selected piece only now, because the panel that shows the changes wasn't ready
    // before.
    if (selected_entry() && !list_.is_highlight_hidden()) on_selected(*selected_entry());
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_25);  // who can wear which gear
}

HaveItems GearChoice::entries() const {
    const int character = app.show_chr;
    if (slot_ == gear_slot::weapon) return GetEquipWeaList(app, character);
    if (slot_ == gear_slot::armour) return GetEquipArmList(app, character);
    return GetEquipAceList(app, character, slot_ - gear_slot::ring);
}

void GearChoice::fill_row(ItemListRow& row, const HaveItem& entry) {
    if (gear_slot::has_level(slot_)) {
        fill_gear_row(app, row, gear_slot::kind_of(slot_), entry);  // marks pieces that others wear
    } else {
        fill_item_row(app, row, entry);
        row.SetEquipIcon(false);
    }
    row.SetLock(false);
    const bool is_equipped = entry.ItemIndex == kEquippedItemIndex;
    if (is_equipped) return fill_take_off_row(row);
    row.SetChanges(stat_change_icons(app, slot_, packed_row(app, slot_, entry)));
}

/// Changes the row of the piece that is currently worn, because choosing it takes the piece off.
void GearChoice::fill_take_off_row(ItemListRow& row) {
    row.SetName("装備を外す");
    row.SetEquipIcon(true);
    row.SetChanges({});
    row.SetHaveValueActive(false);
    if (gear_slot::has_level(slot_)) row.HideParam();
}

void GearChoice::on_selected(const HaveItem& entry) {
    Bridge::SendCommand(app, ECommand::SelectEquip, EPrefab::Menu03_Equip01,
                        packed_row(app, slot_, entry));
}

void GearChoice::on_chosen(const HaveItem& entry) {
    const auto equip_entry = [this, entry] { equip_or_take_off(entry); };
    if (entry.ItemIndex != kEquippedItemIndex) return equip_entry();
    // The cursor passes this row whenever it wraps around the list, so a press may be a mistake.
    // Ask before taking the gear off.
    Bridge::Sound::PlaySe(app, ESound::OK);
    const bool is_only_entry = entries().size() == 1;
    Bridge::ask_question(app, this,
                         {.text = is_only_entry ? std::string(message::take_off_for_nothing)
                                                : message::take_off(GetItemName(entry.ItemId))},
                         equip_entry);
}

void GearChoice::equip_or_take_off(const HaveItem& entry) {
    const bool has_changed =
        item_soubi_sub(app, slot_, packed_row(app, slot_, entry), app.show_chr);
    if (!has_changed) return show_message(message::no_room_for_taken_off);
    Bridge::Sound::PlaySe(app, sound::equipped);
    Bridge::leave_page(app);
}

// The panel that shows the changes

void Menu03_Equip01_View::Initialize(const Mapper& screen) {
    slot_ = requested_index();
    const bool is_ring = slot_ == gear_slot::ring;
    screen.object("cockpit_status")->set_active(!is_ring);
    screen.object("cockpit_rank2")->set_active(is_ring);
    if (is_ring) {
        ranks_ = make_ranks(app, screen, "rank/parameter", app.show_chr);
        return;
    }
    current_stats_ = GetCharaStatus(app, app.show_chr);
    stats_ = std::make_unique<UiCockpitStatus>(screen.child("cockpit_status"));
    stats_->SetParam(current_stats_);
    stats_->SetParamSub({});
}

void Menu03_Equip01_View::Preview(int gear) {
    if (!stats_) return;
    UiCockpitStatus::Stats change = preview_status(app, slot_, gear, app.show_chr);
    for (std::size_t i = 0; i < change.size(); ++i) change[i] -= current_stats_[i];
    stats_->SetParamSub(change);
}

void Menu03_Equip01_Controller::RecieveCommand(ECommand command, int param) {
    if (command == ECommand::SelectEquip && has_view()) view().Preview(param);
}

namespace {

const Screen<GearChoice> kGearChoice{"GearChoice"};
const Screen<Menu03_Equip01_View, Menu03_Equip01_Controller> kMenu03Equip01{"Menu03_Equip01"};

}  // namespace

}  // namespace seirinki::XdGUI

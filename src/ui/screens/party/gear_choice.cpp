#include "ui/screens/party/gear_choice.h"

#include <cstdlib>

#include "battle/actions/stat_changes.h"
#include "party/equip.h"
#include "party/stats.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "say/party.h"
#include "state/game_lib.h"
#include "ui/data/battle_conditions.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kRingSlot = 2;

/// Returns icons for the stats that a piece of gear would raise or lower. A change gets two arrows
/// if it is at least `kRank` percent, which is one step of a temporary change in a battle.
std::vector<ConditionIcon> changes_by(GameLib& app, int slot, int gear) {
    struct Shown {
        std::size_t stat;  ///< index in the array of `GetCharaStatus`
        int value;
    };
    constexpr Shown kShown[] = {{2, changing::atk},
                                {3, changing::def},
                                {6, changing::mnd},
                                {7, changing::mdef},
                                {8, changing::agl}};
    const auto now = GetCharaStatus(app, app.show_chr);
    const auto then = status_with(app, slot, gear, app.show_chr);
    std::vector<ConditionIcon> icons;
    for (const auto [stat, value] : kShown) {
        const int change = then[stat] - now[stat];
        const bool far = std::abs(change) * 100 >= now[stat] * kRank;
        if (change != 0) icons.push_back(change_icon(value, change < 0, far));
    }
    return icons;
}

}  // namespace

void GearChoice::Initialize() {
    slot_ = Bridge::GetPhase(app, Layer);
    constexpr const char* kLacks[] = {"武器を入手すると", "防具を入手すると", "リングを入手すると",
                                      "装飾品を入手すると"};
    list_.empty_text = kLacks[slot_];
    list_.how_to_fill = say::things_come_from;
    for (const char* of_the_bag : {"okiniiri", "kyouka"}) {
        if (rt::Object* part = screen().maybe(of_the_bag)) part->set_active(false);
    }
    if (slot_ < kRingSlot) write_count(app, screen(), static_cast<Gear>(slot_));
    // The piece that is currently worn comes first, so that it can be taken off. At first, the
    // piece after it is selected.
    const HaveItems all = things();
    begin("装　備", all.size() > 1 && all[0].ItemIndex == kWornNow ? 1 : 0);
}

void GearChoice::Setup() {
    GoodsScreen::Setup();
    // Describe the selected piece only now, because the panel that shows the changes wasn't ready
    // before.
    if (thing() && !list_.untouched()) selected(*thing());
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_25);
}

HaveItems GearChoice::things() const {
    const int who = app.show_chr;
    if (slot_ == 0) return GetEquipWeaList(app, who);
    return slot_ == 1 ? GetEquipArmList(app, who) : GetEquipAceList(app, who, slot_ - kRingSlot);
}

void GearChoice::write(GoodsRow& row, const HaveItem& thing) {
    slot_ < kRingSlot ? write_piece(app, row, static_cast<Gear>(slot_), thing)
                      : write_item(app, row, thing);
    row.SetLock(false);
    const bool worn = thing.ItemIndex == kWornNow;
    if (slot_ >= kRingSlot || worn) row.SetEquipIcon(worn);
    row.SetChanges(worn ? std::vector<ConditionIcon>{}
                        : changes_by(app, slot_, packed_gear(app, slot_, thing)));
    if (!worn) return;
    row.SetName("装備を外す");
    row.SetHaveValueActive(false);
    if (slot_ < kRingSlot) row.SetParam("", -1);
}

void GearChoice::selected(const HaveItem& thing) {
    Bridge::SendCommand(app, ECommand::SelectEquip, EPrefab::Menu03_Equip01,
                        packed_gear(app, slot_, thing));
}

void GearChoice::chosen(const HaveItem& thing) {
    const auto wear = [this, thing] { put_on(thing); };
    if (thing.ItemIndex != kWornNow) return wear();
    // The cursor passes this row whenever it wraps around the list, so a press may be a mistake.
    // Ask before taking the gear off.
    Bridge::Sound::PlaySe(app, ESound::OK);
    const bool only_off = things().size() == 1;
    Bridge::ask(app, this,
                {.text = only_off ? std::string(say::take_off_for_nothing)
                                  : say::take_off(GetItemName(thing.ItemId))},
                wear);
}

void GearChoice::put_on(const HaveItem& thing) {
    if (!item_soubi_sub(app, slot_, packed_gear(app, slot_, thing), app.show_chr))
        return say(say::no_room_for_taken_off);
    Bridge::Sound::PlaySe(app, sound::equipped);
    Bridge::leave_page(app);
}

// The panel that shows the changes

void Menu03_Equip01_View::Initialize(const Mapper& screen) {
    slot_ = Bridge::GetPhase(app, Layer);
    const bool ring = slot_ == kRingSlot;
    screen.object("cockpit_status")->set_active(!ring);
    screen.object("cockpit_rank2")->set_active(ring);
    if (ring) {
        ranks_ = make_ranks(app, screen, "rank/parameter", app.show_chr);
        return;
    }
    now_ = GetCharaStatus(app, app.show_chr);
    stats_ = std::make_unique<UiCockpitStatus>(screen.child("cockpit_status"));
    stats_->SetParam(now_);
    stats_->SetParamSub({});
}

void Menu03_Equip01_View::Preview(int gear) {
    if (!stats_) return;
    UiCockpitStatus::Stats change = status_with(app, slot_, gear, app.show_chr);
    for (std::size_t i = 0; i < change.size(); ++i) change[i] -= now_[i];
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

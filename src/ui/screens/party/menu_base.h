#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "ui/screens/parts/member_panel.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The item in a shop's list whose effect on the stats is previewed on the party's panels.
struct GearPreview {
    int item = -1, level = 0;
    friend bool operator==(const GearPreview&, const GearPreview&) = default;

    // The item and level as the parameter of `ECommand::SelectEquip`; negative for no item.
    static constexpr int kLevelFactor = 0x10000;
    constexpr int packed() const { return item < 0 ? -1 : item + level * kLevelFactor; }
    static constexpr GearPreview from(int packed) {
        return packed < 0 ? GearPreview{}
                          : GearPreview{packed % kLevelFactor, packed / kLevelFactor};
    }
};

/// What the party's panels show, as the phase of their layer (`LayerInfo::Phase`): the party, the
/// party of the selected save, or the stats of the party beside the goods of a shop.
namespace party_panels {
enum : int { party = 0, saved_party = 1, shop_stats = 2 };
}

/// The party's panels below the lists of the menu. Pressing a panel makes that character the leader
/// on the field, unless the open screen uses the press for something else.
class Menu_Base_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::vector<std::unique_ptr<UiCockpit>> cockpits;

    void Initialize(const Mapper& screen) override;
    /// Creates a panel for each party member.
    void MakeCockpits();
    void InfoUpdate();
    void WakeupEnd() override { InfoUpdate(); }
    void Preview(const GearPreview& preview);
    /// Draws a sparkle over every member who was healed.
    void CockpitEfeDraw();
    void SetActive(bool active);

    bool shows_saved_party = false;  ///< whether to show the party of the selected save

  private:
    struct PanelLayout {
        std::string_view container, panel;
    };
    static constexpr PanelLayout kLarge{"cockpit", "cha_waku"},
        kSmall{"cockpit_6", "cha_waku_mini"}, kSmallStats{"cockpit_6_stats", "cha_waku_stats"};

    std::vector<CharInfo> party() const;
    PanelLayout layout_for(int member_count) const;

    Handle<rt::Object> panels_root_;
    GearPreview preview_;
    bool is_shop_ = false;
};

class Menu_Base_Controller : public ControllerOf<Menu_Base_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    /// The effect of pressing a panel: nothing, choosing the leader on the field, or choosing the
    /// target of a skill. No screen uses the last one yet.
    enum class Select { None, MenuTop, MenuSkill };

    void SetCockpitSelectable(bool isSelectable);
    void show_cursor(int selected);
    void on_panel_pressed(int index, int character);

    Select mode_ = Select::None;
};

}  // namespace seirinki::XdGUI

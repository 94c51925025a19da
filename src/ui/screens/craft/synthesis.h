#pragma once

#include <string>

#include "activities/synthesis.h"
#include "ui/screens/parts/item_list_screen.h"

namespace seirinki::XdGUI {

/// Returns the tab of the forge that contains a weapon or piece of armour.
int forge_tab_of(int item);
/// If a piece of gear is marked as a favourite, returns a line saying that it can't be sold or used
/// as material. Otherwise returns an empty string. Show the line above other remarks.
std::string favourite_remark(const GameLib& app, GearKind kind, int position);

/// The first page of the forge, on which the player chooses the piece to upgrade. There is a tab
/// for the weapons of each character and one for all armour. `ScreenRequest::phase` is the tab;
/// `ScreenRequest::param` can contain the position of the piece to select first.
class Menu01_ItemBuguKyouka_Controller : public ItemListScreen {
  public:
    explicit Menu01_ItemBuguKyouka_Controller(GameLib& app);

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    std::string remark(const HaveItem& entry) const override;
    void on_chosen(const HaveItem& entry) override;
    void TabSelected(int index) override;

  private:
    GearKind gear_kind() const;
    ETabType tab_type() const;
    int initial_row() const;  ///< the row of the piece to select first
    void toggle_favourite();

    int tab_ = 0;
};

/// The second page of the forge, on which the player chooses the pieces to use up for the upgrade.
/// `ScreenRequest::phase` is the tab; `ScreenRequest::param` contains the position of the piece to
/// upgrade.
class Menu02_CustomBugu_Controller : public ItemListScreen {
  public:
    explicit Menu02_CustomBugu_Controller(GameLib& app);

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    std::string remark(const HaveItem& entry) const override;
    void on_chosen(const HaveItem& entry) override;

  private:
    bool is_chosen(int position) const;
    bool has_selectable_material() const;
    void choose_all_or_none();
    void show_growth();
    void update_buttons();
    bool has_chosen_all() const;
    std::vector<int> listed_positions() const;
    void confirm_upgrade();
    void upgrade();
    void offer_to_equip_and_leave(const SynthesisResult& result);

    int tab_ = 0;
    Synthesis synthesis_;
    UiSoftButton *choose_all_button_ = nullptr, *upgrade_button_ = nullptr;
};

}  // namespace seirinki::XdGUI

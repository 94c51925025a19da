#pragma once

#include <memory>
#include <string>

#include "party/gear.h"
#include "party/inventory_lists.h"
#include "ui/screens/parts/item_info.h"
#include "ui/screens/parts/item_list_row.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// A list of items with a panel that describes the selected item. The template has to contain the
/// block `goods_screen`. The shop, the pot and the bag derive from this class and define which
/// items are listed, how a row is written, and what happens when an item is chosen.
class ItemListScreen : public ListScreen<HaveItem, ItemListRow> {
  public:
    explicit ItemListScreen(GameLib& app, ListOptions options = {})
        : ListScreen(app, std::move(options)) {}

    /// Reloads the list. The same item stays selected, even if its position has changed.
    void WakeupEnd() override;

  protected:
    void fill_row(ItemListRow& row, const HaveItem& entry) override;

    /// Returns a remark on an item, which the panel shows beside the description.
    virtual std::string remark(const HaveItem&) const { return ""; }

    /// Call this from `Initialize`.
    void set_up_list(std::string_view title, int selected = 0, int first_row = -1);

    /// Whether the panel shows the price. False if the rows already show one.
    bool shows_price_ = true;

  private:
    void show_details(const HaveItem* entry) override;

    /// Identifies an item after the list has changed. The position of a weapon or piece of armour
    /// in the bag can change. Its `data_id` stays the same.
    struct ItemKey {
        int item = -1, data_id = 0;
        friend bool operator==(ItemKey, ItemKey) = default;
    };
    ItemKey item_key(const HaveItem& entry) const;

    std::unique_ptr<ItemInfo> panel_;
    ItemKey described_item_;
};

/// Writes the name and count of an item into a row. For gold, arena coins, star stones and energy
/// elements, the name contains the amount.
void fill_item_row(GameLib& app, ItemListRow& row, const HaveItem& item);
/// Returns the character who wears a weapon or armour, such as "装備者：アルベ"; empty if the piece
/// isn't worn.
std::string wearer_text(const GameLib& app, GearKind kind, int position);
/// Returns the party members who can wear an item, such as "装備可：アルベ・タミー".
std::string allowed_wearers_text(const GameLib& app, int item);
/// Returns the number of weapons or pieces of armour that the party has and the number that fits
/// into the bag, such as "12/100".
std::string bag_count_text(const GameLib& app, GearKind kind);
void show_bag_count(const GameLib& app, const Mapper& screen, GearKind kind);
/// Writes a weapon or a piece of armour of the party into a row.
void fill_gear_row(GameLib& app, ItemListRow& row, GearKind kind, const HaveItem& entry);

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <string>

#include "party/gear.h"
#include "party/lists.h"
#include "ui/screens/parts/goods_panel.h"
#include "ui/screens/parts/goods_row.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// A list of items with a panel that describes the selected one, for templates made of the block
/// `goods_screen`. The shop, the pot and the bag derive from it and define which items are listed,
/// how a row is written, and what choosing an item does.
class GoodsScreen : public ListScreen<HaveItem, GoodsRow> {
  public:
    explicit GoodsScreen(GameLib& app, ListParts parts = {}) : ListScreen(app, std::move(parts)) {}

    /// Reloads the list. The same item stays selected, wherever it stands now.
    void WakeupEnd() override;

  protected:
    void write(GoodsRow& row, const HaveItem& thing) override;

    /// Returns a remark on an item for the panel, beside its description.
    virtual std::string remark(const HaveItem&) const { return ""; }

    /// Call it from `Initialize`.
    void begin(std::string_view title, int selected = 0, int first = -1);

    bool tells_price_ = true;  ///< the panel shows the price; off where the rows show one

  private:
    void tell(const HaveItem* thing) override;

    /// Identifies an item after the list has changed. The place of a piece of gear in the bag
    /// changes, its record doesn't.
    struct Known {
        int item = -1, record = 0;
        friend bool operator==(Known, Known) = default;
    };
    Known known(const HaveItem& thing) const;

    std::unique_ptr<ItemInfo> panel_;
    Known told_;
};

/// Writes an item with its name and count. For gold and stones the name contains the amount.
void write_item(GameLib& app, GoodsRow& row, const HaveItem& item);
/// Returns the wearer of a weapon or armour, as in "装備者：アルベ"; empty when nobody wears it.
std::string wearer_of(const GameLib& app, Gear kind, int position);
/// Returns the party members who can wear an item, as in "装備可：アルベ・タミー".
std::string wearers_of(const GameLib& app, int item);
/// Returns how many weapons or pieces of armour the party has, and how many fit into the bag, as in
/// "12/100".
std::string bag_count(const GameLib& app, Gear kind);
void write_count(const GameLib& app, const Mapper& screen, Gear kind);
/// Writes a weapon or a piece of armour that the party has.
void write_piece(GameLib& app, GoodsRow& row, Gear kind, const HaveItem& piece);

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <string>

#include "party/gear.h"
#include "party/lists.h"
#include "ui/screens/parts/goods_panel.h"
#include "ui/screens/parts/goods_row.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// A list of things with the panel that tells about the selected one, on the templates made of the
/// block `goods_screen`. A shop, a pot or a bag derives from it and says which things it shows,
/// how, and what choosing one does.
class GoodsScreen : public ListScreen<HaveItem, GoodsRow> {
  public:
    explicit GoodsScreen(GameLib& app, ListParts parts = {}) : ListScreen(app, std::move(parts)) {}

    /// The same thing is selected as before, wherever it stands now.
    void WakeupEnd() override;

  protected:
    void write(GoodsRow& row, const HaveItem& thing) override;

    /// What the panel says of one beside its description.
    virtual std::string remark(const HaveItem&) const { return ""; }

    /// From `Initialize`.
    void begin(std::string_view title, int selected = 0, int first = -1);

    bool tells_price_ = true;  ///< what a shop asks for it, unless the row says more

  private:
    void tell(const HaveItem* thing) override;

    /// Places in the bag change, records don't.
    struct Known {
        int item = -1, record = 0;
        friend bool operator==(Known, Known) = default;
    };
    Known known(const HaveItem& thing) const;

    std::unique_ptr<ItemInfo> panel_;
    Known told_;
};

/// An item with its name and count; gold and stones say how much in their name.
void write_item(GameLib& app, GoodsRow& row, const HaveItem& item);
/// "装備者：アルベ" of a weapon or armour; empty when nobody wears it.
std::string wearer_of(const GameLib& app, Gear kind, int position);
/// "装備可：アルベ・タミー": who of the party can wear a thing.
std::string wearers_of(const GameLib& app, int item);
/// How many weapons or pieces of armour there are, of those that fit into the bag.
std::string bag_count(const GameLib& app, Gear kind);
void write_count(const GameLib& app, const Mapper& screen, Gear kind);
/// A weapon or armour that somebody has.
void write_piece(GameLib& app, GoodsRow& row, Gear kind, const HaveItem& piece);

}  // namespace seirinki::XdGUI

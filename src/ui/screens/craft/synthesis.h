#pragma once

#include <string>

#include "features/synthesis.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// Returns the tab of the forge in which a weapon or armour stands.
int forge_tab_of(int item);
/// Returns a line that explains the padlock of a favourite, to stand above other remarks; empty for
/// other pieces.
std::string favourite_remark(const GameLib& app, Gear gear, int position);

/// The first page of the forge: the player chooses the piece that shall grow. There is a tab for
/// the weapons of each character and one for all armour. The phase of the layer is the tab; its
/// parameter array may have the position of the piece to begin with.
class Menu01_ItemBuguKyouka_Controller : public GoodsScreen {
  public:
    explicit Menu01_ItemBuguKyouka_Controller(GameLib& app);

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    std::string remark(const HaveItem& thing) const override;
    void chosen(const HaveItem& thing) override;
    void TabSelected(int index) override;

  private:
    Gear gear() const;
    ETabType kind() const;
    int piece_asked_for() const;  ///< the row of the piece to begin with
    void flip_favourite();

    int tab_ = 0;
};

/// The second page: the player chooses the pieces that are used up for it. The phase of the layer
/// is the tab; its parameter array has the position of the piece that shall grow.
class Menu02_CustomBugu_Controller : public GoodsScreen {
  public:
    explicit Menu02_CustomBugu_Controller(GameLib& app);

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    std::string remark(const HaveItem& thing) const override;
    void chosen(const HaveItem& thing) override;

  private:
    bool is_chosen(int position) const;
    bool can_choose_all() const;
    void choose_all_or_none();
    void show_growth();
    void ask();
    void act();
    void offer(const Synthesised& result);

    int tab_ = 0;
    Synthesis synthesis_;
    UiSoftButton *all_ = nullptr, *act_ = nullptr;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <string>

#include "features/synthesis.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// The tab in which a weapon or armour can be chosen to grow.
int forge_tab_of(int item);
/// What the padlock of a favourite means, as a line above other remarks; empty without one.
std::string favourite_remark(const GameLib& app, Gear gear, int position);

/// Weapons of one character, or all armour, of which one shall grow. The tab is the phase of the
/// layer; its array may have the position of the piece to begin with.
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
    int piece_asked_for() const;  ///< its row
    void flip_favourite();

    int tab_ = 0;
};

/// What is used up for it: the phase of the layer is the tab, its array has the piece's
/// position.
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

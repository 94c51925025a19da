#include "menu/engine/item_menu.h"

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "common/text.h"
#include "data/tables/items.h"
#include "input/keys.h"
#include "input/masks.h"
#include "menu/engine/engine_menus.h"
#include "menu/engine/panels.h"
#include "menu/engine/pick_list.h"
#include "menu/engine/soubi_menu.h"
#include "party/gear_names.h"
#include "party/names.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/waiting_gear.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "say/party.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kWeapons = 0, kArmours = 1, kTabs = 4;
const std::array<std::string, kTabs> kTabNames{"武器", "防具", "装飾品", "貴重品"};

/// A piece of gear that the player wants to throw away. It is identified by its record, which stays
/// the same when its position in the bag changes.
struct MarkedPiece {
    Gear kind;
    int record;
    friend bool operator==(MarkedPiece, MarkedPiece) = default;
};

MarkedPiece piece_of(const GameLib& app, const HaveItem& thing) {
    const Gear kind = gear_of(thing.ItemId);
    return {kind, piece_at(app, kind, thing.SoubiIndex).record};
}

int price_of(const GameLib& app, MarkedPiece piece) {
    const int at = find_in_bag(app, piece.kind, piece.record);
    return gear_price(piece_at(app, piece.kind, at).item, gear_level(app, piece.kind, at));
}

/// Returns the reason why the player can't throw a piece away, or an empty string if that is
/// possible.
std::string_view CanDeleteItem(const GameLib& app, const HaveItem& thing) {
    const auto [kind, record] = piece_of(app, thing);
    if (piece_at(app, kind, thing.SoubiIndex).character >= 0) return say::piece_is_worn;
    if (get_gear_param(app, kind, record, gear_part::lock) > 0) return say::piece_is_favourite;
    return thing.Price < 0 ? say::piece_is_not_sold : "";
}

class ItemMenu final : public EngineMenu {
  public:
    ItemMenu(GameLib& app, int tab) : tab_(tab) { set_item_list(app, 0); }

    std::string_view name() const override { return "items"; }
    void control(GameLib& app) override;
    void draw(GameLib& app) override;
    void shown_again(GameLib& app) override;

  private:
    void set_item_list(GameLib& app, int cursor);
    void open_tab(GameLib& app, int tab);
    void OnItemMenuButton(GameLib& app);
    void ask_to_discard(GameLib& app);
    void discard(GameLib& app);
    void open_equipment(GameLib& app);

    const HaveItem* thing() const {
        return things_.empty() ? nullptr : &things_[static_cast<std::size_t>(list_.cursor())];
    }
    bool shows_gear() const { return tab_ <= kArmours; }

    int tab_;
    bool in_tabs_ = false;  ///< the cursor is on the tabs
    HaveItems things_;
    std::vector<MarkedPiece> marked_;
    PickList list_;
};

void ItemMenu::set_item_list(GameLib& app, int cursor) {
    constexpr std::array kLists{GetItemWepList, GetItemAmrList, GetItemAceList, GetItemEveList};
    things_ = kLists[static_cast<std::size_t>(tab_)](app);
    list_.scroll_init(app, 206, 84, 520, static_cast<int>(things_.size()), cursor);
}

void ItemMenu::shown_again(GameLib& app) {
    // Unmark pieces that a character now wears.
    std::erase_if(marked_, [&](const MarkedPiece& piece) {
        return find_in_bag(app, piece.kind, piece.record) < 0;
    });
    set_item_list(app, list_.cursor());
}

void ItemMenu::open_tab(GameLib& app, int tab) {
    if (tab == tab_) return;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    tab_ = tab;
    set_item_list(app, 0);
}

void ItemMenu::control(GameLib& app) {
    if (menu_ret(app)) return;
    if (chose(app, KeyedButton::west)) return ask_to_discard(app);
    if (chose(app, KeyedButton::north)) return open_equipment(app);
    if (const int tab = tapped_tab(app, kTabs); tab >= 0) return open_tab(app, tab);
    const bool leaves_tabs = app.joyCnt & kRight || app.joyTrg & kSelect;
    if (in_tabs_ ? leaves_tabs : (app.joyCnt & kLeft) != 0) {
        in_tabs_ = !in_tabs_;
        return snd_req_sub(app, sound::cursor, kChannelEffect);
    }
    const int way = app.joyCnt & kUp ? -1 : app.joyCnt & kDown ? 1 : 0;
    if (in_tabs_ && way != 0) return open_tab(app, next_place(tab_, way, kTabs, only_held(app)));
    using enum PickList::Answer;
    const auto answer = list_.scroll_list_ctrl(app);
    if (answer == tapped) in_tabs_ = false;
    if (answer == tapped || answer == chosen) OnItemMenuButton(app);
}

/// Marks a piece to be thrown away, or removes the mark again.
void ItemMenu::OnItemMenuButton(GameLib& app) {
    if (!shows_gear()) return snd_req_sub(app, sound::cursor, kChannelEffect);
    if (const auto reason = CanDeleteItem(app, *thing()); !reason.empty())
        return menu_tell(app, say::piece_stays(reason));
    snd_req_sub(app, sound::confirm, kChannelEffect);
    const MarkedPiece piece = piece_of(app, *thing());
    if (std::erase(marked_, piece) == 0) marked_.push_back(piece);
}

/// Asks whether to throw away the marked pieces. Names the most expensive one, which the player
/// would miss most.
void ItemMenu::ask_to_discard(GameLib& app) {
    if (marked_.empty()) return;
    const auto price = [&](const MarkedPiece& piece) { return price_of(app, piece); };
    const MarkedPiece dearest = *std::ranges::max_element(marked_, {}, price);
    const int count = static_cast<int>(marked_.size());
    const std::string name =
        gear_name(app, dearest.kind, find_in_bag(app, dearest.kind, dearest.record),
                  NameForm::plain) +
        "（" + full_width(price(dearest)) + "ＧＯＬＤ）";
    menu_ask(app,
             count == 1 ? say::throw_away(name) : say::throw_several_away(name, full_width(count)),
             [this, &app] { discard(app); });
}

void ItemMenu::discard(GameLib& app) {
    for (const Gear kind : {Gear::weapon, Gear::armour}) {
        std::vector<int> positions;
        for (const MarkedPiece& piece : marked_)
            if (piece.kind == kind) positions.push_back(find_in_bag(app, kind, piece.record));
        discard_gear(app, kind, positions);
    }
    marked_.clear();
    set_item_list(app, list_.cursor());
}

/// Opens the equipment menu of the party member who wears the item, or else of the first member who
/// can wear it.
void ItemMenu::open_equipment(GameLib& app) {
    if (!thing() || tab_ == kTabs - 1) return;
    const int item = thing()->ItemId;
    const bool ring = GDAT::item_dat_tbl[item].traits & item_trait::accessory1;
    const int slot = shows_gear() ? tab_ : ring ? 2 : 3;
    const int wearer =
        shows_gear() ? piece_at(app, gear_of(item), thing()->SoubiIndex).character : -1;
    for (int i = 0; i < player_num_get(app); ++i) {
        const int who = GetCharaID(app, i);
        if (wearer >= 0 ? who == wearer : CanSoubiChara(who, item))
            return menu_soubi_init(app, i, slot);
    }
    menu_tell(app, say::nobody_can_wear_it);
}

void ItemMenu::draw(GameLib& app) {
    constexpr Box kExplanation{752, 84, 360, 392};
    constexpr int kRed = 0xc03048;
    const std::string& tab = kTabNames[static_cast<std::size_t>(tab_)];
    draw_menu_head(app, tab, shows_gear() ? say::look_at_gear(tab) : say::look_at_things(tab));
    draw_menu_tabs(app, kTabNames, tab_, in_tabs_);
    list_.draw(app, [&](int i, const Box& place) {
        const HaveItem& one = things_[static_cast<std::size_t>(i)];
        ThingRow row = row_of(app, one);
        if (shows_gear() && std::ranges::count(marked_, piece_of(app, one)))
            row.mark = "捨てる", row.mark_colour = kRed;
        draw_thing(app, place, row, i == list_.cursor() && !in_tabs_);
    });
    if (const HaveItem* now = thing()) {
        const int wearer =
            shows_gear() ? piece_at(app, gear_of(now->ItemId), now->SoubiIndex).character : -1;
        draw_explanation(app, kExplanation, now->ItemId,
                         wearer < 0 ? "" : "装備者：" + get_chr_name(app, wearer));
    } else {
        draw_menu_window(app, kExplanation);
        write_text(app, say::none_of_them(tab), 230, 100, 20, menu_colour::white);
    }
    if (shows_gear()) {
        const Gear kind = static_cast<Gear>(tab_);
        write_text(app,
                   "所持数　" + std::to_string(get_have_gear_num(app, kind)) + "/" +
                       std::to_string(get_now_gear_max(app, kind)),
                   960, 26, 18, menu_colour::white);
    }
    const int count = static_cast<int>(marked_.size());
    draw_menu_button(app, KeyedButton::west, 206,
                     count ? full_width(count) + "個を捨てる" : "捨てる", count > 0);
    draw_menu_button(app, KeyedButton::north, 476, "装備変更", thing() && tab_ < kTabs - 1);
    if (const int waits = waiting_item(app))
        write_text(app, say::waits_for_room(GetItemName(waits)), 206, 560, 18, menu_colour::gold);
}

bool no_room(const GameLib& app, Gear kind) {
    return is_gear(kind, waiting_item(app)) ||
           get_have_gear_num(app, kind) >= get_now_gear_max(app, kind);
}

}  // namespace

bool bag_is_full(const GameLib& app) {
    return no_room(app, Gear::weapon) || no_room(app, Gear::armour);
}

void menu_item_init(GameLib& app) {
    app.sys->menus = nullptr;
    const int tab = no_room(app, Gear::weapon) ? kWeapons : kArmours;
    add_menu(app, std::make_unique<ItemMenu>(app, tab));
}

}  // namespace seirinki

/*
 * Shows the party's items in four tabs, lets the player mark weapons and armour to throw away, and
 * leads to the equipment menu. The visible rows are rebuilt from the bag whenever the tab or the
 * bag changes, whereas the marks are kept separately as `GearKey` values. A key is turned into a
 * bag position just when one is needed, through `find_gear_in_bag`. Throwing away takes three
 * steps: mark, ask, then discard all marked pieces together. The checks for a full bag at the end
 * also decide which tab is open at the start.
 */
#include "menu/engine/item_menu.h"

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "common/text.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/engine/engine_menus.h"
#include "menu/engine/equipment_menu.h"
#include "menu/engine/key_layout.h"
#include "menu/engine/panels.h"
#include "menu/engine/pick_list.h"
#include "messages/party.h"
#include "party/equipped_gear.h"
#include "party/gear_names.h"
#include "party/names.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/waiting_gear.h"
#include "platform/sound.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Tab numbers index `kTabNames` and the list functions in `set_item_list`. The two gear tabs must
// stay in front, because `shows_gear` tests for `kArmourTab` or below.
constexpr int kWeaponTab = 0, kArmourTab = 1, kKeyItemTab = 3, kTabCount = 4;
const std::array<std::string, kTabCount> kTabNames{"武器", "防具", "装飾品", "貴重品"};

/// Identifies a piece of gear. Unlike its position in the bag, this key stays
/// the same when other pieces are removed.
struct GearKey {
    GearKind kind;
    // `find_gear_in_bag` takes this number and returns the current position, which is negative if
    // the piece isn't in the bag.
    int data_id;
    friend bool operator==(GearKey, GearKey) = default;
};

// Valid for weapons and armour, where `SoubiIndex` is the position among the pieces of that kind.
GearKey gear_key_of(const GameLib& app, const HaveItem& item) {
    const GearKind kind = gear_kind(item.ItemId);
    return {kind, gear_piece_at(app, kind, item.SoubiIndex).data_id};
}

// The price depends on the piece's level as well as its item, so the piece has to be in the bag.
// `on_reopened` drops marks for which that is no longer true.
int piece_price(const GameLib& app, GearKey piece) {
    const int position = find_gear_in_bag(app, piece.kind, piece.data_id);
    return gear_price(gear_piece_at(app, piece.kind, position).item,
                      gear_level(app, piece.kind, position));
}

/// Returns the character who wears a weapon or armour, or -1 if none does. Also returns -1 for
/// other items.
int wearer_of(const GameLib& app, const HaveItem& item) {
    // Other items have no gear record to look up, so they must leave before the next line.
    if (!IsWeapon(item.ItemId) && !IsArmor(item.ItemId)) return -1;
    return gear_piece_at(app, gear_kind(item.ItemId), item.SoubiIndex).character;
}

/// Returns the reason why the player can't throw a piece away, or an empty string if that is
/// possible.
std::string_view CanDeleteItem(const GameLib& app, const HaveItem& item) {
    // The item must be a weapon or armour. The first reason that applies is the one reported, so a
    // worn favourite counts as worn.
    const auto [kind, data_id] = gear_key_of(app, item);
    if (wearer_of(app, item) >= 0) return message::piece_is_worn;
    if (get_gear_param(app, kind, data_id, gear_field::favourite_mark) > 0)
        return message::piece_is_favourite;
    // A negative price stands for a piece that isn't sold; a price of 0 doesn't block it.
    return item.Price < 0 ? message::piece_is_not_sold : "";
}

/// Draws how many weapons or armour pieces the party has, and how many fit into the bag.
void draw_gear_count(GameLib& app, GearKind kind) {
    const std::string count = std::to_string(get_have_gear_num(app, kind)),
                      max_count = std::to_string(get_now_gear_max(app, kind));
    draw_text(app, "所持数　" + count + "/" + max_count, 960, 26, 18, menu_colour::white);
}

class ItemMenu final : public EngineMenu {
  public:
    ItemMenu(GameLib& app, int tab) : tab_(tab) { set_item_list(app, 0); }

    std::string_view name() const override { return "items"; }
    void handle_input(GameLib& app) override;
    void draw(GameLib& app) override;
    void on_reopened(GameLib& app) override;

  private:
    void set_item_list(GameLib& app, int cursor);
    void open_tab(GameLib& app, int tab);
    void OnItemMenuButton(GameLib& app);
    void ask_to_discard(GameLib& app);
    void discard(GameLib& app);
    void open_equipment(GameLib& app);
    void draw_selected_item(GameLib& app) const;
    void draw_buttons(GameLib& app) const;

    // Returns null for an empty list. The pointer refers into `items_`, so it's valid until
    // `set_item_list` fills that again.
    const HaveItem* selected_item() const {
        return items_.empty() ? nullptr : &items_[static_cast<std::size_t>(list_.cursor())];
    }
    bool shows_gear() const { return tab_ <= kArmourTab; }

    int tab_;
    bool is_cursor_on_tabs_ = false;  ///< the cursor is on the tabs
    HaveItems items_;
    // Holds a piece at most once and can mix weapons and armour, since changing the tab doesn't
    // clear it.
    std::vector<GearKey> marked_gear_;
    PickList list_;
};

void ItemMenu::set_item_list(GameLib& app, int cursor) {
    // The order has to match `kTabNames`, because `tab_` picks from both.
    constexpr std::array kLists{GetItemWepList, GetItemAmrList, GetItemAceList, GetItemEveList};
    items_ = kLists[static_cast<std::size_t>(tab_)](app);
    constexpr int kListX = 206, kListY = 84, kListWidth = 520;
    list_.scroll_init(app, kListX, kListY, kListWidth, static_cast<int>(items_.size()), cursor);
}

void ItemMenu::on_reopened(GameLib& app) {
    // Unmark pieces that a character now wears.
    std::erase_if(marked_gear_, [&](const GearKey& piece) {
        return find_gear_in_bag(app, piece.kind, piece.data_id) < 0;
    });
    // This also runs after a question or message closes. The rows are read again because the
    // equipment menu may have changed the bag, and the cursor keeps its row.
    set_item_list(app, list_.cursor());
}

void ItemMenu::open_tab(GameLib& app, int tab) {
    // Choosing the open tab again makes no sound and keeps the cursor where it is. A held key at
    // the last tab ends up here too.
    if (tab == tab_) return;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    tab_ = tab;
    set_item_list(app, 0);
}

void ItemMenu::handle_input(GameLib& app) {
    if (close_menu_on_back(app)) return;
    if (is_button_pressed(app, KeyedButton::west)) return ask_to_discard(app);
    if (is_button_pressed(app, KeyedButton::north)) return open_equipment(app);
    if (const int tab = tapped_tab(app, kTabCount); tab >= 0) return open_tab(app, tab);
    // Right or select moves from the tabs to the list, and left moves back. The return below keeps
    // the same press from also choosing a row.
    const bool should_leave_tabs =
        is_cursor_on_tabs_ && (app.joyCnt & kRight || app.joyTrg & kSelect);
    const bool should_enter_tabs = !is_cursor_on_tabs_ && app.joyCnt & kLeft;
    if (should_leave_tabs || should_enter_tabs) {
        is_cursor_on_tabs_ = !is_cursor_on_tabs_;
        return snd_req_sub(app, sound::cursor, kChannelEffect);
    }
    const int step = pressed_step(app, kUp, kDown);
    // While the cursor is on the tabs, up and down change the tab and must not reach the list.
    if (is_cursor_on_tabs_ && step != 0)
        return open_tab(app, next_index(tab_, step, kTabCount, is_only_repeat(app)));
    using enum PickList::Event;
    const auto event = list_.scroll_list_ctrl(app);
    // The list is still run while the cursor is on the tabs, so a tap on a row can bring the
    // cursor back.
    if (event == tapped) is_cursor_on_tabs_ = false;
    if (event == tapped || event == chosen) OnItemMenuButton(app);
}

/// Marks a piece to be thrown away, or removes the mark again.
void ItemMenu::OnItemMenuButton(GameLib& app) {
    // Items on the other tabs can't be marked, so choosing one just makes a sound.
    if (!shows_gear()) return snd_req_sub(app, sound::cursor, kChannelEffect);
    if (const auto reason = CanDeleteItem(app, *selected_item()); !reason.empty())
        return show_menu_message(app, message::piece_stays(reason));
    snd_req_sub(app, sound::confirm, kChannelEffect);
    const GearKey piece = gear_key_of(app, *selected_item());
    // `std::erase` returns how many entries it removed. A piece that was marked gives 1 and stays
    // unmarked; otherwise the result is 0 and the piece is added.
    const bool was_marked = std::erase(marked_gear_, piece) > 0;
    if (!was_marked) marked_gear_.push_back(piece);
}

/// Asks whether to throw away the marked pieces. Names the most expensive one, which the player
/// would miss most.
void ItemMenu::ask_to_discard(GameLib& app) {
    // Besides sparing the player an empty question, this ensures that `max_element` below has an
    // entry to return.
    if (marked_gear_.empty()) return;
    const auto price = [&](const GearKey& piece) { return piece_price(app, piece); };
    // Compares the prices through the projection. Of 300, 1200 and 800 it picks the piece for
    // 1200; if two are equal, the one marked first wins.
    const GearKey most_expensive = *std::ranges::max_element(marked_gear_, {}, price);
    const int count = static_cast<int>(marked_gear_.size());
    const std::string name =
        gear_name(app, most_expensive.kind,
                  find_gear_in_bag(app, most_expensive.kind, most_expensive.data_id),
                  NameMarkup::plain) +
        "（" + full_width(price(most_expensive)) + "ＧＯＬＤ）";
    ask_menu_question(app,
                      count == 1 ? message::throw_away(name)
                                 : message::throw_several_away(name, full_width(count)),
                      [this, &app] { discard(app); });
}

// Throws away all marked pieces, one kind at a time, because positions count separately for
// weapons and armour.
void ItemMenu::discard(GameLib& app) {
    for (const GearKind kind : {GearKind::weapon, GearKind::armour}) {
        // Find all positions before anything is removed. Removing a piece can shift the others, so
        // positions looked up earlier and used one by one would point to the wrong pieces.
        std::vector<int> positions;
        for (const GearKey& piece : marked_gear_)
            if (piece.kind == kind) positions.push_back(find_gear_in_bag(app, kind, piece.data_id));
        discard_gear(app, kind, positions);
    }
    // The marked pieces are gone, so their keys must go before the next lookup.
    marked_gear_.clear();
    set_item_list(app, list_.cursor());
}

/// Opens the equipment menu of the party member who wears the item, or else of the first member who
/// can wear it.
void ItemMenu::open_equipment(GameLib& app) {
    // An empty list has no item to equip, and key items aren't worn.
    if (!selected_item() || tab_ == kKeyItemTab) return;
    const int item = selected_item()->ItemId;
    const int wearer = wearer_of(app, *selected_item());
    for (int i = 0; i < player_num_get(app); ++i) {
        const int character = GetCharaID(app, i);
        // For a worn piece just its wearer will do, even if an earlier member could wear it.
        // Accessories have no wearer here, so they go to the first member who can use them.
        const bool is_suitable = wearer >= 0 ? character == wearer : CanSoubiChara(character, item);
        if (is_suitable) return menu_soubi_init(app, i, equipment_slot_of(item));
    }
    show_menu_message(app, message::nobody_can_wear_it);
}

void ItemMenu::draw(GameLib& app) {
    constexpr int kRed = 0xc03048;
    const std::string& tab = kTabNames[static_cast<std::size_t>(tab_)];
    draw_menu_head(app, tab,
                   shows_gear() ? message::look_at_gear(tab) : message::look_at_things(tab));
    draw_menu_tabs(app, kTabNames, tab_, is_cursor_on_tabs_);
    list_.draw(app, [&](int i, const Box& area) {
        const HaveItem& item = items_[static_cast<std::size_t>(i)];
        MenuRow row = item_menu_row(app, item);
        // `gear_key_of` works for weapons and armour alone, so `shows_gear` has to be tested
        // first.
        const bool is_marked =
            shows_gear() && std::ranges::count(marked_gear_, gear_key_of(app, item)) > 0;
        if (is_marked) {
            row.label = "捨てる";
            row.label_colour = kRed;
        }
        // The row loses its highlight while the cursor is on the tabs, so that a single place
        // looks selected.
        draw_menu_row(app, area, row, i == list_.cursor() && !is_cursor_on_tabs_);
    });
    draw_selected_item(app);
    if (shows_gear())
        draw_gear_count(app, tab_ == kWeaponTab ? GearKind::weapon : GearKind::armour);
    draw_buttons(app);
}

/// Draws the description of the item under the cursor, or says that the list is empty.
void ItemMenu::draw_selected_item(GameLib& app) const {
    constexpr Box kDescriptionBox{752, 84, 360, 392};
    if (const HaveItem* item = selected_item()) {
        const int wearer = wearer_of(app, *item);
        draw_item_description(app, kDescriptionBox, item->ItemId,
                              wearer < 0 ? "" : "装備者：" + get_chr_name(app, wearer));
    } else {
        draw_menu_window(app, kDescriptionBox);
        const std::string& tab = kTabNames[static_cast<std::size_t>(tab_)];
        draw_text(app, message::none_of_them(tab), 230, 100, 20, menu_colour::white);
    }
}

/// Draws the buttons below the list. Below them, names the item that waits for room in the bag.
void ItemMenu::draw_buttons(GameLib& app) const {
    constexpr int kFirstButtonX = 206, kSecondButtonX = 476;
    // Counts the marks of both gear tabs, so the button can show pieces that aren't in the visible
    // list.
    const int count = static_cast<int>(marked_gear_.size());
    draw_menu_button(app, KeyedButton::west, kFirstButtonX,
                     count ? full_width(count) + "個を捨てる" : "捨てる", count > 0);
    // The same condition as at the start of `open_equipment`, so the button looks usable exactly
    // when it reacts.
    draw_menu_button(app, KeyedButton::north, kSecondButtonX, "装備変更",
                     selected_item() && tab_ != kKeyItemTab);
    if (const int waiting_id = first_waiting_item(app))
        draw_text(app, message::waits_for_room(GetItemName(waiting_id)), kFirstButtonX, 560, 18,
                  menu_colour::gold);
}

// A kind has no room if the first waiting item belongs to it or its count has reached the limit:
// with a limit of 50, 50 pieces are full and 49 aren't.
bool has_no_room(const GameLib& app, GearKind kind) {
    return is_gear_of_kind(kind, first_waiting_item(app)) ||
           get_have_gear_num(app, kind) >= get_now_gear_max(app, kind);
}

}  // namespace

bool is_bag_full(const GameLib& app) {
    return has_no_room(app, GearKind::weapon) || has_no_room(app, GearKind::armour);
}

void menu_item_init(GameLib& app) {
    app.sys->menus = nullptr;
    // The menu opens when the bag is full. Start with the gear that the player has to throw away.
    const int tab = has_no_room(app, GearKind::weapon) ? kWeaponTab : kArmourTab;
    add_menu(app, std::make_unique<ItemMenu>(app, tab));
}

}  // namespace seirinki

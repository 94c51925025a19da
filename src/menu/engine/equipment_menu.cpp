/*
 * Lets the player look at the gear of a party member and change it, through two menus on the menu
 * stack. The lower one shows the worn pieces; activating a slot puts the second on top, which
 * lists the pieces for that slot and previews the stats. A successful choice there closes the
 * list, and `on_reopened` then makes the lower menu read the worn gear again. Both find the worn
 * piece in the same way: `soubi_list` puts it first, marked with `kEquippedItemIndex`. The lower
 * menu keeps its cursor in the shared `hard_key_now`, while the list has a `PickList` of its own.
 */
#include "menu/engine/equipment_menu.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/engine/engine_menus.h"
#include "menu/engine/key_layout.h"
#include "menu/engine/panels.h"
#include "menu/engine/pick_list.h"
#include "messages/party.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// Indexed by slot number, so the order has to follow the `equip_slot` values.
constexpr std::array<std::string_view, kUsedEquipmentSlots> kSlotNames{"武　器", "防　具", "リング",
                                                                       "装飾品"};
constexpr Box kStatsPanel{580, 84, 200, 392}, kGearDescriptionBox{796, 84, 316, 392};
// A row ends at 206 + 356 = 562, which leaves a gap of 18 before the stats panel at 580.
constexpr int kRowX = 206, kRowWidth = 356, kSlotSpacing = 82;

using Stats = std::array<int, 9>;

/// Returns the pieces that a character can wear in a slot. The current piece comes first.
HaveItems soubi_list(const GameLib& app, CharacterId character, int slot) {
    if (slot == equip_slot::weapon) return GetEquipWeaList(app, character);
    if (slot == equip_slot::armour) return GetEquipArmList(app, character);
    // The accessory list counts its slots from 0, so the first accessory slot becomes 0 and the
    // next one 1.
    return GetEquipAceList(app, character, slot - equip_slot::accessory1);
}

/// Returns the colour of a stat that changes from `before` to `after`.
int change_colour(int before, int after) {
    constexpr int kBetterColour = 0x00ffff, kWorseColour = 0xff8c80;
    // `SoubiMenu` passes the same stats twice and relies on this case to get plain white numbers.
    if (after == before) return menu_colour::white;
    return after > before ? kBetterColour : kWorseColour;
}

// Shows the previewed value of a stat and, if it differs from the current one, the difference
// beside it. With 120 now and 135 in the preview, the row reads 135 and +15, both in the colour
// for a better stat.
void draw_stats(GameLib& app, const Stats& current, const Stats& previewed) {
    // The names are matched to the stats by index alone. They need the same number and order as
    // the entries of `Stats`, which come from `GetCharaStatus`.
    constexpr std::array kNames{"HP", "EP", "ATK", "DEF", "STR", "VIT", "MND", "MDEF", "AGL"};
    // The ninth row starts at 84 + 16 + 8 x 41 = 428 and so still fits into the panel, which ends
    // at 476.
    constexpr int kFirstRowY = kStatsPanel.y + 16, kRowSpacing = 41;
    constexpr int kNameX = kStatsPanel.x + 14, kValueRight = kStatsPanel.x + 126,
                  kChangeRight = kStatsPanel.x + 188;
    draw_menu_window(app, kStatsPanel);
    for (std::size_t i = 0; i < current.size(); ++i) {
        const int y = kFirstRowY + kRowSpacing * static_cast<int>(i);
        draw_text(app, kNames[i], kNameX, y, 16, menu_colour::gold);
        const int colour = change_colour(current[i], previewed[i]);
        draw_text_right(app, std::to_string(previewed[i]), kValueRight, y, 20, colour);
        const int change = previewed[i] - current[i];
        if (change == 0) continue;
        // `std::to_string` writes the minus sign itself, so a sign is added to gains alone.
        const std::string sign = change > 0 ? "+" : "";
        draw_text_right(app, sign + std::to_string(change), kChangeRight, y, 18, colour);
    }
}

/// The menu that lists all pieces for one equipment slot.
class SoubiList final : public EngineMenu {
  public:
    SoubiList(GameLib& app, CharacterId character, int slot)
        : character_(character), slot_(slot), items_(soubi_list(app, character, slot)) {
        // The first row takes off the current piece, so the cursor starts on the row below it.
        const bool has_equipped_item =
            items_.size() > 1 && items_[0].ItemIndex == kEquippedItemIndex;
        // If the worn piece is the sole entry, there is no row below it and the cursor stays on
        // row 0. With a worn piece and two others, it starts on row 1.
        const int first_cursor = has_equipped_item ? 1 : 0;
        list_.scroll_init(app, kRowX, kStatsPanel.y, kRowWidth, static_cast<int>(items_.size()),
                          first_cursor);
        current_stats_ = GetCharaStatus(app, character_);
        // This has to come last: the preview reads the cursor that `scroll_init` sets, and copies
        // `current_stats_` if the list is empty.
        update_preview(app);
    }

    std::string_view name() const override { return "gear"; }

    void handle_input(GameLib& app) override {
        if (close_menu_on_back(app)) return;
        const auto event = list_.scroll_list_ctrl(app);
        if (event == PickList::Event::nothing) return;
        // Return at once, because equipping may close this menu or open another one above it, and
        // the preview is then no longer needed.
        if (event == PickList::Event::chosen) return equip_selected(app);
        if (event == PickList::Event::tapped) snd_req_sub(app, sound::cursor, kChannelEffect);
        update_preview(app);
    }

    void draw(GameLib& app) override;

  private:
    // Needs a list with at least one entry. `update_preview` and `draw` check that before they
    // call it.
    const HaveItem& selected_item() const {
        return items_[static_cast<std::size_t>(list_.cursor())];
    }

    // Works out the stats for the row under the cursor. It packs the row exactly as
    // `SetCharaSoubi` does, so the preview and the real change start from the same choice. For an
    // empty list it repeats the current stats, and `draw_stats` then shows no differences.
    void update_preview(GameLib& app) {
        preview_stats_ =
            items_.empty()
                ? current_stats_
                : preview_status(app, slot_, packed_row(app, slot_, selected_item()), character_);
    }

    void equip_selected(GameLib& app) {
        // A piece from the bag is put on without a question, since the player can swap it back.
        if (selected_item().ItemIndex != kEquippedItemIndex) return SetCharaSoubi(app);
        // Choosing this row takes the piece off. Ask first, because the cursor also passes this row
        // when it wraps around the list.
        const bool has_no_alternative = items_.size() == 1;
        // The question opens above this menu, which therefore still exists when the answer calls
        // back through `this`.
        ask_menu_question(app,
                          has_no_alternative
                              ? message::take_off_for_nothing
                              : message::take_off(GetItemName(selected_item().ItemId)),
                          [this, &app] { SetCharaSoubi(app); });
    }

    // Carries out the choice for both paths of `equip_selected`. If `item_soubi_sub` reports no
    // change, the list stays open under the message, so that the player can choose another row or
    // go back.
    void SetCharaSoubi(GameLib& app) {
        const bool has_changed =
            item_soubi_sub(app, slot_, packed_row(app, slot_, selected_item()), character_);
        if (!has_changed) return show_menu_message(app, message::no_room_for_taken_off);
        snd_req_sub(app, sound::equipped, kChannelEffect);
        // HP and EP are among the stats that gear affects, so this has to run after the change of
        // gear.
        CharaResetHPMP(app, character_);
        kill_menu(app);
    }

    int character_, slot_;
    // Read once when the menu opens. The rows and the cursor of `list_` are indices into it, so
    // the two must keep the same length.
    HaveItems items_;
    PickList list_;
    Stats current_stats_{}, preview_stats_{};
};

void SoubiList::draw(GameLib& app) {
    draw_menu_head(app, kSlotNames[static_cast<std::size_t>(slot_)],
                   message::choose_what_to_wear(get_chr_name(app, character_)));
    list_.draw(app, [&](int i, const Box& area) {
        const HaveItem& item = items_[static_cast<std::size_t>(i)];
        MenuRow row = item_menu_row(app, item);
        row.is_locked = false;
        // The row of the worn piece stands for taking it off. It gets that text instead of the
        // item's name, and no value.
        if (item.ItemIndex == kEquippedItemIndex) {
            row.name = "装備を外す";
            row.value = MenuRow::kNoValue;
        }
        draw_menu_row(app, area, row, i == list_.cursor());
    });
    draw_stats(app, current_stats_, preview_stats_);
    if (!items_.empty())
        return draw_item_description(app, kGearDescriptionBox, selected_item().ItemId, "");
    // Reached with an empty list alone: the description box stays blank, and the message goes
    // where the first row would be.
    draw_menu_window(app, kGearDescriptionBox);
    draw_text(app, message::nothing_to_wear, kRowX + 20, kStatsPanel.y + 16, 20,
              menu_colour::white);
}

/// The equipment menu of a party member.
class SoubiMenu final : public EngineMenu {
  public:
    /// The buttons, numbered as in the layout of the key cursor: four slots, then the button that
    /// equips the best gear in the bag.
    static constexpr int kLayout = 12, kFirstSlotButton = 4,
                         kBestGearButton = kFirstSlotButton + kUsedEquipmentSlots;

    // `member` is a place in the party, not a character id. `hard_key_init` has to run before
    // `hard_key_move`, which searches the layout that it selects. Slot 2, for example, becomes
    // button 4 + 2 = 6.
    SoubiMenu(GameLib& app, int member, int slot) {
        for (int i = 0; i < player_num_get(app); ++i)
            names_.push_back(get_chr_name(app, GetCharaID(app, i)));
        hard_key_init(app, kLayout, 0, 0);
        hard_key_move(app, kFirstSlotButton + slot);
        load_member(app, member);
    }

    std::string_view name() const override { return "equipment"; }
    void handle_input(GameLib& app) override;
    void draw(GameLib& app) override;
    void on_reopened(GameLib& app) override { load_member(app, member_); }

  private:
    void load_member(GameLib& app, int member);
    int requested_member(const GameLib& app) const;
    void press_button(GameLib& app, int button);
    void activate_button(GameLib& app);
    void equip_best(GameLib& app);
    void draw_slot(GameLib& app, int slot) const;
    void draw_selected_item(GameLib& app) const;

    int member_ = 0, character_ = 0;
    std::vector<std::string> names_;
    // A copy of what the current member wears, with no value for an empty slot. It goes stale when
    // gear changes, so `load_member` has to run after such a change.
    std::array<std::optional<HaveItem>, kUsedEquipmentSlots> equipped_items_;
};

// Switches to a member and reads the worn gear. The button cursor isn't touched, so the player
// stays on the same slot and can compare members.
void SoubiMenu::load_member(GameLib& app, int member) {
    member_ = member;
    character_ = GetCharaID(app, member);
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) {
        const HaveItems items = soubi_list(app, character_, slot);
        // Without this check, a bare slot would show the first piece from the bag as if it were
        // worn.
        const bool has_equipped_item = !items.empty() && items[0].ItemIndex == kEquippedItemIndex;
        equipped_items_[static_cast<std::size_t>(slot)] =
            has_equipped_item ? std::optional(items[0]) : std::nullopt;
    }
}

/// Returns the member to whom the player switches by key or by a tap on a tab; otherwise the
/// current member.
int SoubiMenu::requested_member(const GameLib& app) const {
    const int member_count = static_cast<int>(names_.size());
    const int step = pressed_step(app, kLeft, kRight);
    // A new press at the last tab goes on to the first, while a held key stops there. With three
    // members, pressing right on member 2 gives member 0.
    if (step != 0) return next_index(member_, step, member_count, is_only_repeat(app));
    const int tapped_member = tapped_tab(app, member_count);
    return tapped_member >= 0 ? tapped_member : member_;
}

void SoubiMenu::handle_input(GameLib& app) {
    // The new gear may have changed which elements the characters can use.
    if (close_menu_on_back(app)) return SetChrUseZokuTbl(app);
    const int member = requested_member(app);
    if (member != member_) {
        // Returning here keeps an arrow key that switches the member from moving the button cursor
        // as well.
        snd_req_sub(app, sound::cursor, kChannelEffect);
        return load_member(app, member);
    }
    // These are the key numbers that `draw_slot` and `draw` attach to the screen areas, so both
    // sides must count the buttons alike.
    for (int button = kFirstSlotButton; button <= kBestGearButton; ++button)
        if (app.joyTrg & key_bits(KEY_DIR_0 + button)) return press_button(app, button);
    if (app.joyTrg & kSelect) return activate_button(app);
    hard_key_ctrl(app);
}

/// Handles a tap on a button. The first tap on a slot shows the description of its piece, the next
/// one opens the list.
void SoubiMenu::press_button(GameLib& app, int button) {
    // Compare before the cursor moves; afterwards `hard_key_now` would equal the tapped button and
    // the first tap would already open the list.
    const bool should_activate = button == kBestGearButton || button == app.hard_key_now;
    hard_key_move(app, button);
    if (should_activate) return activate_button(app);
    snd_req_sub(app, sound::cursor, kChannelEffect);
}

void SoubiMenu::activate_button(GameLib& app) {
    // This button changes several slots at once, so it asks first. The other buttons just open a
    // list, in which nothing has changed yet.
    if (app.hard_key_now == kBestGearButton) {
        return ask_menu_question(app,
                                 message::wear_the_best(names_[static_cast<std::size_t>(member_)]),
                                 [this, &app] { equip_best(app); });
    }
    snd_req_sub(app, sound::confirm, kChannelEffect);
    add_menu(app,
             std::make_unique<SoubiList>(app, character_, app.hard_key_now - kFirstSlotButton));
}

// Equips this one member, passed as an array of one. The slots are read again afterwards because
// `equipped_items_` is a copy.
void SoubiMenu::equip_best(GameLib& app) {
    const bool changed = saikyou_soubi_set(app, std::array{character_});
    load_member(app, member_);
    if (!changed) show_menu_message(app, message::wears_the_best_already);
}

/// Draws the piece in a slot, and makes it a button.
void SoubiMenu::draw_slot(GameLib& app, int slot) const {
    const auto& item = equipped_items_[static_cast<std::size_t>(slot)];
    const int y = kStatsPanel.y + kSlotSpacing * slot, button = kFirstSlotButton + slot;
    // The slot's name takes the upper 24 pixels, and the row for the piece lies below it.
    const Box area{kRowX, y + 24, kRowWidth, PickList::kRowHeight};
    draw_text(app, kSlotNames[static_cast<std::size_t>(slot)], kRowX + 6, y, 17, menu_colour::gold);
    MenuRow row = item ? item_menu_row(app, *item) : MenuRow{.name = "未装備", .is_dimmed = true};
    row.label = {};  // it would say that the piece is worn
    row.is_locked = false;
    if (slot >= equip_slot::accessory1) row.value = MenuRow::kNoValue;
    draw_menu_row(app, area, row, app.hard_key_now == button);
    // Makes the drawn row tappable; `handle_input` looks for the same key number.
    sys_key_req(app, KEY_DIR_0 + button, area.x, area.y, area.width, area.height);
}

void SoubiMenu::draw(GameLib& app) {
    // Left and right switch members from wherever the cursor is, so the tabs never need it.
    constexpr bool kIsCursorOnTabs = false;
    draw_menu_head(app, "装　備", message::look_at_worn);
    draw_menu_tabs(app, names_, member_, kIsCursorOnTabs);
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) draw_slot(app, slot);
    draw_ptn_key_sub(app, "最強装備",
                     {.x = kRowX,
                      .y = kStatsPanel.y + kSlotSpacing * kUsedEquipmentSlots + 12,
                      .w = 200,
                      .h = 40,
                      .key = KEY_DIR_0 + kBestGearButton,
                      .idx = kBestGearButton,
                      .csr = app.hard_key_now,
                      .always_highlighted = true,
                      .is_selectable = false});
    const Stats stats = GetCharaStatus(app, character_), unchanged_stats = stats;
    draw_stats(app, stats, unchanged_stats);
    draw_selected_item(app);
}

/// Draws the description of the piece in the slot under the cursor.
void SoubiMenu::draw_selected_item(GameLib& app) const {
    // On the button for the best gear this gives the number after the last slot. The box then
    // stays blank, whereas an empty slot shows a text.
    const int slot = app.hard_key_now - kFirstSlotButton;
    const bool is_on_slot = slot < kUsedEquipmentSlots;
    const std::optional<HaveItem> item =
        is_on_slot ? equipped_items_[static_cast<std::size_t>(slot)] : std::nullopt;
    if (item) return draw_item_description(app, kGearDescriptionBox, item->ItemId, "");
    draw_menu_window(app, kGearDescriptionBox);
    const std::string_view text = is_on_slot ? message::wears_nothing : "";
    draw_text(app, text, kGearDescriptionBox.x + 18, kGearDescriptionBox.y + 52, 18,
              menu_colour::white);
}

}  // namespace

// `member` counts from 0 in party order, and `slot` must be below `kUsedEquipmentSlots`.
void menu_soubi_init(GameLib& app, int member, int slot) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    add_menu(app, std::make_unique<SoubiMenu>(app, member, slot));
}

}  // namespace seirinki

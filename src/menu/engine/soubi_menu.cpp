/*
 * Lets the player change what the party members wear, in two menus. `SoubiMenu` shows the slots of
 * one member and opens a `SoubiList` for the chosen slot, which lists the pieces that fit and
 * previews their effect on the stats. Both get their pieces from `soubi_list` and rely on the worn
 * piece being first in it, marked with `kWornNow`. The list equips a piece and closes itself;
 * `SoubiMenu` keeps copies of the worn pieces, so it reads them again in `shown_again`.
 */
#include "menu/engine/soubi_menu.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "input/keys.h"
#include "input/masks.h"
#include "menu/engine/engine_menus.h"
#include "menu/engine/key_layout.h"
#include "menu/engine/panels.h"
#include "menu/engine/pick_list.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/gear.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "say/party.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// The slots from here on use the accessory list: slot 2 asks `GetEquipAceList` for number 0 and
// slot 3 for number 1.
constexpr int kRingSlot = 2;
constexpr std::array<std::string_view, kWornSlots> kSlotNames{"武　器", "防　具", "リング",
                                                              "装飾品"};
constexpr Box kStatsPanel{580, 84, 200, 392}, kWornExplanation{796, 84, 316, 392};
constexpr int kThingX = 206, kThingWidth = 356;

using Stats = std::array<int, 9>;

/// Returns the pieces that a character can wear in a slot. The current piece comes first.
HaveItems soubi_list(const GameLib& app, CharacterNo who, int slot) {
    if (slot == 0) return GetEquipWeaList(app, who);
    return slot == 1 ? GetEquipArmList(app, who) : GetEquipAceList(app, who, slot - kRingSlot);
}

void draw_stats(GameLib& app, const Stats& now, const Stats& then) {
    // The names have to be in the order of the values from `GetCharaStatus`, since both are looked
    // up with the same index.
    constexpr std::array kNames{"HP", "EP", "ATK", "DEF", "STR", "VIT", "MND", "MDEF", "AGL"};
    constexpr int kBetter = 0x00ffff, kWorse = 0xff8c80;
    draw_menu_window(app, kStatsPanel);
    for (std::size_t i = 0; i < now.size(); ++i) {
        const int y = kStatsPanel.y + 16 + 41 * static_cast<int>(i);
        write_text(app, kNames[i], kStatsPanel.x + 14, y, 16, menu_colour::gold);
        // Going from 100 to 120 shows 120 and "+20" in the colour for better. Going from 100 to 95
        // shows 95 and "-5" in the colour for worse.
        const int colour = then[i] > now[i]   ? kBetter
                           : then[i] < now[i] ? kWorse
                                              : menu_colour::white;
        write_right(app, std::to_string(then[i]), kStatsPanel.x + 126, y, 20, colour);
        if (then[i] == now[i]) continue;
        // `std::to_string` writes the minus of a negative difference itself, so only the plus has
        // to be added.
        const std::string sign = then[i] > now[i] ? "+" : "";
        write_right(app, sign + std::to_string(then[i] - now[i]), kStatsPanel.x + 188, y, 18,
                    colour);
    }
}

/// The menu that lists all pieces for one equipment slot.
class SoubiList final : public EngineMenu {
  public:
    SoubiList(GameLib& app, CharacterNo who, int slot)
        : who_(who), slot_(slot), things_(soubi_list(app, who, slot)) {
        // The first row takes off the current piece, so the cursor starts on the row below it.
        const bool worn = things_.size() > 1 && things_[0].ItemIndex == kWornNow;
        list_.scroll_init(app, kThingX, kStatsPanel.y, kThingWidth,
                          static_cast<int>(things_.size()), worn);
        // Has to be set before `preview`, which falls back on it when there are no pieces.
        now_ = GetCharaStatus(app, who_);
        preview(app);
    }

    std::string_view name() const override { return "gear"; }

    void control(GameLib& app) override {
        if (menu_ret(app)) return;
        const auto answer = list_.scroll_list_ctrl(app);
        if (answer == PickList::Answer::nothing) return;
        if (answer == PickList::Answer::chosen) return choose(app);
        if (answer == PickList::Answer::tapped) snd_req_sub(app, sound::cursor, kChannelEffect);
        // The new stats are worked out only when the cursor may have changed rows, and `draw` uses
        // the stored result in the frames between.
        preview(app);
    }

    void draw(GameLib& app) override;

  private:
    // Must not be called while `things_` is empty. `choose` is safe from that because an empty
    // list reports `nothing`; `preview` and `draw` check it themselves.
    const HaveItem& thing() const { return things_[static_cast<std::size_t>(list_.cursor())]; }

    void preview(GameLib& app) {
        then_ = things_.empty() ? now_
                                : status_with(app, slot_, packed_gear(app, slot_, thing()), who_);
    }

    void choose(GameLib& app) {
        if (thing().ItemIndex != kWornNow) return SetCharaSoubi(app);
        // Choosing this row takes the piece off. Ask first, because the cursor also passes this row
        // when it wraps around the list.
        const bool only_off = things_.size() == 1;
        menu_ask(app,
                 only_off ? say::take_off_for_nothing : say::take_off(GetItemName(thing().ItemId)),
                 [this, &app] { SetCharaSoubi(app); });
    }

    // Serves both to put a piece on and to take one off: the row under the cursor is passed on in
    // either case.
    void SetCharaSoubi(GameLib& app) {
        if (!item_soubi_sub(app, slot_, packed_gear(app, slot_, thing()), who_))
            return menu_tell(app, say::no_room_for_taken_off);
        snd_req_sub(app, sound::equipped, kChannelEffect);
        CharaResetHPMP(app, who_);
        kill_menu(app);
    }

    int who_, slot_;
    // Read once when the menu opens. The rows of `list_` are indices into it, so the two must keep
    // the same length.
    HaveItems things_;
    PickList list_;
    Stats now_{}, then_{};
};

void SoubiList::draw(GameLib& app) {
    draw_menu_head(app, kSlotNames[static_cast<std::size_t>(slot_)],
                   say::choose_what_to_wear(get_chr_name(app, who_)));
    list_.draw(app, [&](int i, const Box& place) {
        const HaveItem& one = things_[static_cast<std::size_t>(i)];
        ThingRow row = row_of(app, one);
        row.locked = false;
        // This row holds the worn piece but stands for taking it off, so it gets other words and
        // no value. The explanation beside the list still describes the piece.
        if (one.ItemIndex == kWornNow) row.name = "装備を外す", row.value = -1;
        draw_thing(app, place, row, i == list_.cursor());
    });
    draw_stats(app, now_, then_);
    // Returns here if there is a piece to describe. The rest is for an empty list: an empty
    // window, and a message where the rows would be.
    if (!things_.empty()) return draw_explanation(app, kWornExplanation, thing().ItemId, "");
    draw_menu_window(app, kWornExplanation);
    write_text(app, say::nothing_to_wear, kThingX + 20, kStatsPanel.y + 16, 20, menu_colour::white);
}

/// The equipment menu of a party member.
class SoubiMenu final : public EngineMenu {
  public:
    /// The buttons, numbered as in the layout of the key cursor: four slots, then the button that
    /// equips the best gear in the bag.
    static constexpr int kLayout = 12, kFirstButton = 4, kBest = kFirstButton + kWornSlots;

    SoubiMenu(GameLib& app, int member, int slot) {
        // The names are in party order, so the number of a tab is also the number of the member.
        for (int i = 0; i < player_num_get(app); ++i)
            names_.push_back(get_chr_name(app, GetCharaID(app, i)));
        hard_key_init(app, kLayout, 0, 0);
        // Replaces the starting position that `hard_key_init` has just set. `slot` has to be one
        // of the worn slots, because the next number is already `kBest`.
        hard_key_move(app, kFirstButton + slot);
        show(app, member);
    }

    std::string_view name() const override { return "equipment"; }
    void control(GameLib& app) override;
    void draw(GameLib& app) override;
    void shown_again(GameLib& app) override { show(app, member_); }

  private:
    void show(GameLib& app, int member);
    void press(GameLib& app);
    void wear_best(GameLib& app);

    int member_ = 0, who_ = 0;
    std::vector<std::string> names_;
    std::array<std::optional<HaveItem>, kWornSlots> worn_;
};

// Switches to a member, or refreshes the current one. The cursor isn't touched, so it stays on the
// same slot when the player goes through the party.
void SoubiMenu::show(GameLib& app, int member) {
    member_ = member;
    who_ = GetCharaID(app, member);
    for (int slot = 0; slot < kWornSlots; ++slot) {
        const HaveItems things = soubi_list(app, who_, slot);
        // A slot whose list doesn't start with a worn piece counts as empty, even if there are
        // pieces that would fit.
        const bool worn = !things.empty() && things[0].ItemIndex == kWornNow;
        worn_[static_cast<std::size_t>(slot)] = worn ? std::optional(things[0]) : std::nullopt;
    }
}

void SoubiMenu::control(GameLib& app) {
    const int members = static_cast<int>(names_.size());
    // `SetChrUseZokuTbl` is called here and not after each change of gear.
    if (menu_ret(app)) return SetChrUseZokuTbl(app);
    int member = tapped_tab(app, members);
    // The keys take precedence over a tapped tab, and left over right if both are pressed.
    if (app.joyCnt & (kLeft | kRight))
        member = next_place(member_, app.joyCnt & kLeft ? -1 : 1, members, only_held(app));
    // Also filters out -1, which means that no tab was tapped, and a step that leads back to the
    // same member.
    if (member >= 0 && member != member_) {
        snd_req_sub(app, sound::cursor, kChannelEffect);
        return show(app, member);
    }
    for (int button = kFirstButton; button <= kBest; ++button) {
        if (!(app.joyTrg & key_bits(KEY_DIR_0 + button))) continue;
        // The first tap on a slot shows the description of its piece, the next one opens the list.
        const bool opens = button == kBest || button == app.hard_key_now;
        hard_key_move(app, button);
        // `press` acts on the button under the cursor, so the cursor must already have been moved.
        return opens ? press(app) : snd_req_sub(app, sound::cursor, kChannelEffect);
    }
    if (app.joyTrg & kSelect) return press(app);
    hard_key_ctrl(app);
}

void SoubiMenu::press(GameLib& app) {
    if (app.hard_key_now == kBest) {
        return menu_ask(app, say::wear_the_best(names_[static_cast<std::size_t>(member_)]),
                        [this, &app] { wear_best(app); });
    }
    snd_req_sub(app, sound::confirm, kChannelEffect);
    // Turns the button into a slot: button 6 opens slot 2. `kBest` has been dealt with above and
    // doesn't get here.
    add_menu(app, std::make_unique<SoubiList>(app, who_, app.hard_key_now - kFirstButton));
}

void SoubiMenu::wear_best(GameLib& app) {
    // Takes a group of characters; here it consists of the shown member alone.
    const bool changed = saikyou_soubi_set(app, std::array{who_});
    // Reads the slots again, as `worn_` still holds the pieces from before.
    show(app, member_);
    if (!changed) menu_tell(app, say::wears_the_best_already);
}

void SoubiMenu::draw(GameLib& app) {
    constexpr int kStep = 82;
    draw_menu_head(app, "装　備", say::look_at_worn);
    // The tabs are drawn without the cursor's frame, because in this menu the cursor stays on the
    // slots and the button below them.
    draw_menu_tabs(app, names_, member_, false);
    for (int slot = 0; slot < kWornSlots; ++slot) {
        const auto& worn = worn_[static_cast<std::size_t>(slot)];
        // Each slot takes 82: its name at the top, the row 24 below it with a height of 52, and a
        // gap of 6 before the next slot.
        const int y = kStatsPanel.y + kStep * slot, button = kFirstButton + slot;
        const Box place{kThingX, y + 24, kThingWidth, PickList::kRowHeight};
        write_text(app, kSlotNames[static_cast<std::size_t>(slot)], kThingX + 6, y, 17,
                   menu_colour::gold);
        ThingRow row = worn ? row_of(app, *worn) : ThingRow{.name = "未装備", .pale = true};
        row.mark = {};
        row.locked = false;
        // Only the weapon and the armour show a value in their row.
        if (slot >= kRingSlot) row.value = -1;
        draw_thing(app, place, row, app.hard_key_now == button);
        // Ties the row's area to the key that `control` looks for, so both must use the same
        // number.
        sys_key_req(app, KEY_DIR_0 + button, place.x, place.y, place.width, place.height);
    }
    draw_ptn_key_sub(app, "最強装備",
                     {.x = kThingX,
                      .y = kStatsPanel.y + kStep * kWornSlots + 12,
                      .w = 200,
                      .h = 40,
                      .key = KEY_DIR_0 + kBest,
                      .idx = kBest,
                      .csr = app.hard_key_now,
                      .always_lit = true,
                      .in_menu = false});
    // Read again in each frame, so a change of gear shows up at once. Passing the same stats twice
    // draws them in white and without differences.
    const Stats now = GetCharaStatus(app, who_);
    draw_stats(app, now, now);
    const int slot = app.hard_key_now - kFirstButton;
    // The comparison has to come first: on `kBest`, `slot` is 4 and would be past the end of
    // `worn_`.
    const bool thing = slot < kWornSlots && worn_[static_cast<std::size_t>(slot)];
    if (!thing) {
        draw_menu_window(app, kWornExplanation);
        // An empty slot says so, while for `kBest` the window stays blank.
        return write_text(app, slot < kWornSlots ? say::wears_nothing : "", kWornExplanation.x + 18,
                          kWornExplanation.y + 52, 18, menu_colour::white);
    }
    draw_explanation(app, kWornExplanation, worn_[static_cast<std::size_t>(slot)]->ItemId, "");
}

}  // namespace

// `member` is the position in the party, not the character's number; `show` looks that up. `slot`
// is where the cursor starts.
void menu_soubi_init(GameLib& app, int member, int slot) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    add_menu(app, std::make_unique<SoubiMenu>(app, member, slot));
}

}  // namespace seirinki

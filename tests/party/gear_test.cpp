/*
 * Checks how the party's weapons and armour are created, stored, sorted, repaired and chosen
 * automatically. A position names a place in the bag, in the shop stock or on a character;
 * gear_piece_at turns it into a GearPiece, whose data_id leads to the record with level and slots.
 * The helpers collect pieces and accessories so that tests can compare totals before and after a
 * change. RandomOutfitter keeps its own list of expected pieces beside the game, and a long random
 * test compares the two. Where a trial has to be undone, the state is copied as a SavedGame and
 * assigned back.
 */
#include "party/gear.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <random>
#include <set>

#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gear_lookups.h"
#include "party/gear_slots.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/outfits.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

constexpr GearKind kKinds[] = {GearKind::weapon, GearKind::armour};
constexpr int kSword = 70;

/// Returns all weapons or all armour of the party, worn or not.
std::vector<GearPiece> all_gear(const GameLib& app, GearKind gear) {
    std::vector<GearPiece> pieces;
    // Positions run through the bag, then the shop stock, then one worn piece for each character.
    // Stock does not belong to the party, so it is skipped along with empty places, whose item is
    // negative.
    for (int i = 0; i < kFirstEquippedPosition + kCharacters; ++i) {
        const bool on_sale = i >= kBagSlots && i < kFirstEquippedPosition;
        const GearPiece piece = gear_piece_at(app, gear, i);
        if (piece.item >= 0 && !on_sale) pieces.push_back(piece);
    }
    return pieces;
}

/// All that players see of their pieces: the item and its level.
using OwnedGear = std::multiset<std::pair<int, int>>;

// A multiset, because the party may own several pieces with the same item and level. Record
// numbers are left out, so two states are equal even if a piece has moved to another record.
OwnedGear owned_gear(const GameLib& app, GearKind gear) {
    OwnedGear owned;
    for (const GearPiece& piece : all_gear(app, gear))
        owned.emplace(piece.item, get_gear_param(app, gear, piece.data_id, gear_field::level));
    return owned;
}

// Adds what characters wear in both accessory slots to what the bag holds, so that putting one on
// or taking it off leaves the totals the same. Accessories with count 0 get an entry too, which
// lets two maps be compared directly.
std::map<int, int> all_accessories(const GameLib& app) {
    std::map<int, int> count;
    for (int item = kFirstAccessory; item < kFirstKeyItem; ++item)
        count[item] = item_get(app, item);
    for (int c = 0; c < kCharacters; ++c)
        for (const int worn : {GetCharaAce(app, c), GetCharaAce2(app, c)})
            if (worn >= 0) ++count[worn];
    return count;
}

// Each piece needs a record of its own, from 1 to kPartyGearDataCount; two pieces with one record
// would share their level and slots. A failed ASSERT returns only from this function, so callers
// that must stop have to check HasFatalFailure.
void expect_valid_records(const GameLib& app, GearKind gear) {
    std::set<int> records;
    for (const GearPiece& piece : all_gear(app, gear)) {
        ASSERT_TRUE(piece.data_id >= 1 && piece.data_id <= kPartyGearDataCount) << piece.item;
        ASSERT_TRUE(records.insert(piece.data_id).second)
            << "two pieces of equipment use record " << piece.data_id;
    }
    ASSERT_LE(get_have_gear_num(app, gear), get_now_gear_max(app, gear));
}

void unequip_everybody(GameLib& app) {
    for (int c = 0; c < kCharacters; ++c)
        for (int slot = 0; slot < kEquipmentSlots; ++slot)
            ASSERT_TRUE(item_soubi_sub(app, slot, kUnequip, c));
}

}  // namespace

// The array gives level 12, then kind 4 and value 50 for the first slot. The second slot is open
// without being mentioned, and the sixth is locked.
TEST(Gear, ANewPieceHasTwoOpenSlots) {
    using namespace gear_field;
    constexpr int kLevel = 12, kEffect = 4, kEffectValue = 50;
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    const int position =
        add_new_gear(app, GearKind::weapon, kSword, std::array{kLevel, kEffect, kEffectValue});
    const GearPiece piece = gear_piece_at(app, GearKind::weapon, position);
    const auto value = [&](int field) {
        return get_gear_param(app, GearKind::weapon, piece.data_id, field);
    };
    EXPECT_EQ(piece.item, kSword);
    EXPECT_EQ(value(level), kLevel);
    EXPECT_EQ(value(slot_kind), kEffect);
    EXPECT_EQ(value(slot_value), kEffectValue);
    EXPECT_EQ(value(slot_kind + 1), slot_open);
    EXPECT_EQ(value(slot_kind + 5), slot_locked);
    // The mark is written to the record that also holds the level, which must stay 12.
    set_gear_param(app, GearKind::weapon, piece.data_id, favourite_mark, marked_by_player);
    EXPECT_EQ(value(level), kLevel);
    // The number lies just past the last party and stock records, where a read gives -1.
    EXPECT_EQ(
        get_gear_param(app, GearKind::weapon, kPartyGearDataCount + kStockGearDataCount + 1, level),
        -1);
    EXPECT_EQ(gear_value(app, GearKind::weapon, kSword, piece.data_id),
              base_gear_value(GearKind::weapon, kSword) + kLevel);
}

TEST(Gear, SlotColoursDependOnTheirValues) {
    TestGame game;
    GameLib& app = game.start_game().app;
    const struct {
        std::array<int, 5> values;  ///< level, then kind and value of two slots
        int name_colour, value_colour, strength;
    } cases[] = {
        {{0, 0, 0, 17, 0}, 0, 0, 0},    {{0, 4, 35, 0, 0}, 9, 0, 210},
        {{0, 4, 36, 0, 0}, 9, 9, 216},  {{0, 4, 99, 13, 9999}, 3, 3, 594 + 900},
        {{0, 4, 100, 0, 0}, 9, 8, 600},
    };
    // Strength is summed over the slots. Kind 4 counts 6 for each point, so 35 gives 210 and 36
    // gives 216, just across the step where the value's colour turns from 0 to 9. Kind 13 at 9999
    // adds 900 to the 594 from 99 points. A slot with value 0, like kind 17 in the first case,
    // counts nothing.
    for (const auto& [values, name_colour, value_colour, strength] : cases) {
        for (const GearKind gear : kKinds) {
            const int record =
                gear_piece_at(app, gear, add_new_gear(app, gear, first_item_of(gear), values))
                    .data_id;
            EXPECT_EQ(gear_name_colour(app, gear, record), name_colour);
            EXPECT_EQ(slot_value_colour(app, gear, record, 0), value_colour);
            EXPECT_EQ(total_slot_strength(app, gear, record), strength);
        }
    }
}

TEST(Gear, SlotEffectsCanBeLookedUp) {
    TestGame game;
    GameLib& app = game.start_game().app;
    // After level 3 come three slots as kind and value: 4 with 100, an open one with 0 and 0, and
    // 9 with 7.
    const int position =
        add_new_gear(app, GearKind::armour, 200, std::array{3, 4, 100, 0, 0, 9, 7});
    const int record = GetArmorParamIdx(app, position);
    EXPECT_EQ(open_slot_count(app, GearKind::armour, record), 1);
    // Kind 9 is present and gives its 7. Kind 8 is not, so the last argument comes back as the
    // default. Slots are counted from 0, so the third one is 2.
    EXPECT_EQ(effect_value(app, GearKind::armour, record, 9, -5), 7);
    EXPECT_EQ(effect_value(app, GearKind::armour, record, 8, -5), -5);
    EXPECT_EQ(find_effect_slot(app, GearKind::armour, record, 9), 2);
}

// The points needed grow with the value and stop at 999: 399 needs 993, while 400 and 1000 both
// need 999.
TEST(Gear, TheNextLevelDependsOnTheValue) {
    for (const auto& [value, needed] :
         {std::pair{0, 0}, {1, 0}, {10, 5}, {100, 100}, {399, 993}, {400, 999}, {1000, 999}})
        EXPECT_EQ(gear_next_exp(value), needed) << value;
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    constexpr int kCharacter = 3;
    const int worn = GetCharaWeaponID(app, kCharacter);
    const int attack = get_have_wep_atk(app, worn);
    EXPECT_EQ(worn, kFirstEquippedPosition + kCharacter);
    // The last argument is added to the weapon's attack before the points are looked up.
    EXPECT_EQ(get_have_wep_next_exp(app, worn, 30), gear_next_exp(attack + 30));
    set_gear_param(app, GearKind::weapon, GetWeaponParamIdx(app, worn), gear_field::level, 99);
    EXPECT_EQ(GetWeaponNext(app, worn), 0);
    EXPECT_EQ(GetWeaponName(app, worn),
              std::string(GetItemName(GetWeaponItemID(app, worn))) + "＋９９");
    // Asking with 1 finds no weapon, hence -1. The style 2 weapon is saved as a bare item number,
    // yet asking with 2 gives a position that leads back to that item.
    EXPECT_EQ(GetCharaWeaponID(app, kCharacter, 1), -1);
    set(app, saved::style2_weapon[kCharacter], kSword);
    EXPECT_EQ(GetWeaponItemID(app, GetCharaWeaponID(app, kCharacter, 2)), kSword);
}

TEST(Gear, ShopStockRecordsOverwriteNothing) {
    TestGame game;
    GameLib& app = game.start_game().app;
    // A known value in each counter shows whether writing the stock records spills into them.
    for (int i = 0; i < saved::drawn_prize_counts.count; ++i)
        set(app, saved::drawn_prize_counts[i], 7);
    // Each stock slot gets its own number as level, so slots that share a record would be found
    // when the levels are read back.
    for (int stock = 0; stock < kStockSlots; ++stock)
        set_stock_gear(app, GearKind::armour, stock, kFirstArmour, stock);
    for (int stock = 0; stock < kStockSlots; ++stock)
        EXPECT_EQ(get_gear_param(app, GearKind::armour,
                                 gear_piece_at(app, GearKind::armour, kBagSlots + stock).data_id,
                                 gear_field::level),
                  stock);
    for (int i = 0; i < saved::drawn_prize_counts.count; ++i)
        EXPECT_EQ(get(app, saved::drawn_prize_counts[i]), 7);
}

// Two kinds of damage are set up at once: character 1 points past the last party record, and
// character 2 claims the record of the sword in the bag.
TEST(Gear, InvalidRecordsAreRepaired) {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    add_new_gear(app, GearKind::weapon, kSword, std::array{9});
    constexpr int kInvalidId = kPartyGearDataCount + 1;
    set(app, saved::equipped_weapon_data_id[1], kInvalidId);
    set(app, saved::equipped_weapon_data_id[2],
        gear_piece_at(app, GearKind::weapon, 0).data_id);  // a data id that another character uses
    wep_work_err_chk(app);
    expect_valid_records(app, GearKind::weapon);
    // Six worn weapons and the sword: the repair gives out other records but drops no piece. The
    // sword keeps its level 9, although character 2 had claimed its record.
    EXPECT_EQ(all_gear(app, GearKind::weapon).size(), 7u);
    EXPECT_EQ(get_gear_param(app, GearKind::weapon, gear_piece_at(app, GearKind::weapon, 0).data_id,
                             gear_field::level),
              9);
}

/// Each gift comes only once. If the save has no gear data left for it, it arrives later.
TEST(Gear, GiftsWaitUntilThereIsRoom) {
    TestGame game;
    GameLib& app = game.start_game(1).app;
    constexpr int gift = kFirstWeapon + 5;
    // Adds weapons until a negative result shows that no more fit. Records are numbered from 1, so
    // the 0 from find_free_data_id means that none is left. The filler is a different item from
    // the gift, so that gifts can be counted later.
    while (add_new_gear(app, GearKind::weapon, kFirstWeapon, {}, WhenFull::exceed_limit) >= 0)
        continue;
    ASSERT_EQ(find_free_data_id(app, GearKind::weapon), 0);
    // The -1 means that the gift was not placed now; with WhenFull::defer it waits, and a notice
    // is queued for each one.
    for (const int level : {7, 8})
        EXPECT_EQ(add_new_gear(app, GearKind::weapon, gift, std::array{level}, WhenFull::defer),
                  -1);
    const auto& told = game.sys.notices.waiting;
    ASSERT_EQ(told.size(), 2u);
    EXPECT_NE(told[0].message.find(std::string(GetItemName(gift)) + "＋７"), std::string::npos);

    // The waiting gifts are saved with the game.
    const auto saved = std::make_unique<SavedGame>(app);
    static_cast<SavedGame&>(app) = *saved;
    // Each discard frees one record, which the gift that has waited longest takes at once: first
    // level 7, then level 8. That is why no record is free after either round.
    for (const int level : {7, 8}) {
        discard_gear(app, GearKind::weapon, std::array{0});
        EXPECT_EQ(owned_gear(app, GearKind::weapon).count({gift, level}), 1u);
        EXPECT_EQ(find_free_data_id(app, GearKind::weapon), 0);
    }
    discard_gear(app, GearKind::weapon, std::array{0});
    EXPECT_GT(find_free_data_id(app, GearKind::weapon), 0)
        << "no gift is waiting any more, so the place of the discarded weapon should stay free";
}

TEST(Gear, SortedByItemAndThenByValue) {
    constexpr int kListedFirst = 78, kListedSecond = 74;
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    add_new_gear(app, GearKind::weapon, kListedSecond, std::array{0, 4, 5});
    add_new_gear(app, GearKind::weapon, kListedFirst);
    add_new_gear(app, GearKind::weapon, kListedSecond, std::array{9});
    add_new_gear(app, GearKind::weapon, kListedSecond, std::array{5});
    add_new_gear(app, GearKind::weapon, kListedSecond, std::array{5});
    // Item 78 comes before 74, so the order is not that of the item numbers. Among the 74s, those
    // without a filled slot come first, with levels 5, 5 and 9; the one with a filled slot comes
    // last despite its level 0. Of the two equal pieces, the later position is listed first.
    std::array positions{0, 1, 2, 3, 4};
    sort_gear(app, GearKind::weapon, positions);
    EXPECT_EQ(positions, (std::array{1, 4, 3, 2, 0}));
}

namespace {

/// A party that does everything that players can do with their equipment, in random order. `owned`
/// contains the pieces that it should have.
class RandomOutfitter {
  public:
    void perform_random_action() {
        // Actions that are listed twice are chosen more often.
        static constexpr void (RandomOutfitter::*kActions[])() = {
            &RandomOutfitter::buy,
            &RandomOutfitter::buy,
            &RandomOutfitter::sell,
            &RandomOutfitter::enhance,
            &RandomOutfitter::use_as_material,
            &RandomOutfitter::equip,
            &RandomOutfitter::unequip,
            &RandomOutfitter::equip_accessory,
            &RandomOutfitter::change_outfit,
            &RandomOutfitter::equip_best_gear,
            &RandomOutfitter::change_party,
        };
        // The choices are drawn before the action, which reads them from the members. Nine times
        // in ten the position is in the bag; otherwise it is the place of what the chosen
        // character wears. Either may be empty, so actions that need a piece check has_piece
        // first.
        gear = kKinds[random_below(2)];
        character = random_below(kCharacters);
        level = random_below(100);
        position = random_below(10) ? random_below(kBagSlots) : kFirstEquippedPosition + character;
        piece = gear_piece_at(app, gear, position);
        (this->*kActions[random_below(std::size(kActions))])();
    }

    // The order of these members matters: app comes from game, and owned is filled from app, so
    // the party has to be started first.
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    std::map<GearKind, OwnedGear> owned{
        {GearKind::weapon, owned_gear(app, GearKind::weapon)},
        {GearKind::armour, owned_gear(app, GearKind::armour)},
    };

  private:
    int random_below(std::size_t count) { return static_cast<int>(random() % count); }
    bool has_piece() const { return piece.item >= 0; }
    int equipment_slot() const { return static_cast<int>(gear); }
    // Must run before the piece is discarded or its level changes, as the old level is read from
    // its record. Erasing through an iterator takes out a single entry; erasing by value would
    // remove all equal pieces. The entry has to exist, because the end iterator must not be
    // erased.
    void remove_from_owned() {
        const int piece_level = get_gear_param(app, gear, piece.data_id, gear_field::level);
        owned[gear].erase(owned[gear].find({piece.item, piece_level}));
    }

    void buy() {
        const int item = first_item_of(gear) + random_below(kFirstAccessory - kFirstArmour);
        // A negative result means that the piece was not added, so nothing is owned or paid.
        if (add_new_gear(app, gear, item, std::array{level}) < 0) return;
        owned[gear].emplace(item, level);
        hen_gold_add(app, -std::max(0, gear_price(item, level)));
    }
    void sell() {
        if (!has_piece() || position >= kBagSlots) return;
        remove_from_owned();
        discard_gear(app, gear, std::array{position});
        hen_gold_add(app, gear_price(piece.item, level));
    }
    void enhance() {
        // Worn pieces can be enhanced too. The old entry is removed while the record still has the
        // old level. The new level is random and may be lower.
        if (!has_piece()) return;
        remove_from_owned();
        owned[gear].emplace(piece.item, level);
        set_gear_param(app, gear, piece.data_id, gear_field::level, level);
        hen_gold_add(app, -level * 10'000);
    }
    void use_as_material() {
        // Only worn pieces are destroyed, and only in one of four tries.
        if (!has_piece() || position < kFirstEquippedPosition || random_below(4)) return;
        remove_from_owned();
        destroy_equipped_gear(app, gear, character);
    }
    void equip() {
        if (!has_piece()) return;
        // The record is packed with the item, since the bag may hold several pieces of one item.
        // The result is ignored: whether or not the character can wear the piece, the party must
        // own the same pieces afterwards.
        item_soubi_sub(app, equipment_slot(), packed_gear(piece.item, piece.data_id), character);
    }
    void unequip() { item_soubi_sub(app, equipment_slot(), kUnequip, character); }
    void equip_accessory() {
        const int accessory = kFirstAccessory + random_below(kFirstKeyItem - kFirstAccessory);
        // The amount lies between -10 and 29, so the count can be pushed against both ends of its
        // range.
        AddItem(app, accessory, random_below(40) - 10);
        item_soubi_sub(app, equip_slot::accessory1 + random_below(2),
                       random_below(3) ? accessory : kUnequip, character);
        ASSERT_LE(get_have_item_num(app, accessory), kMaxItemCount);
    }
    void change_outfit() {
        // Changing outfits may move accessories between bag and character, but the totals must
        // stay. In one of four cases the copy is put back, and the owned gear must match after
        // that as well.
        const auto saved = std::make_unique<SavedGame>(app);
        const std::map<int, int> accessories = all_accessories(app);
        equip_next_outfit(app, character);
        ASSERT_EQ(all_accessories(app), accessories);
        const bool is_cancelled = random_below(4) == 0;
        if (is_cancelled) static_cast<SavedGame&>(app) = *saved;
    }
    void equip_best_gear() {
        if (random_below(50) == 0) saikyou_soubi_set(app, std::array{character});
    }
    /// Two characters change places, and the last one leaves or comes back.
    void change_party() {
        // The swap comes first, because the last party slot then either becomes empty with -1 or
        // takes whoever now stands at place 5 of the formation.
        ChangeJinkeiNarabiPos(app, 0, random_below(18), random_below(18));
        set(app, saved::party_slots[5], random_below(2) ? -1 : int{GetJinkeiPosChr(app, 0, 5)});
        hen_player_reset(app);
    }

    // The fixed seed repeats the same actions in each run, so the step number in a failure message
    // can be reached again.
    std::mt19937 random{7};
    // The choices for the current action.
    GearKind gear;
    // Unset until perform_random_action draws them, so no action may be called without it.
    int character, level, position;
    GearPiece piece;
};

}  // namespace

/// Nothing may get lost, doubled or shared.
TEST(Gear, RandomActionsLoseNoGear) {
    RandomOutfitter party;
    GameLib& app = party.app;
    // Stats without any equipment, kept as the reference for later. Unequipping only moves pieces
    // to the bag, so party.owned still matches.
    std::array<std::array<int, 9>, kCharacters> bare;
    unequip_everybody(app);
    for (int c = 0; c < kCharacters; ++c) bare[c] = GetCharaStatus(app, c);

    for (int step = 0; step < 100'000; ++step) {
        party.perform_random_action();
        // A failed ASSERT inside an action returns only from that action, so the loop has to be
        // stopped here.
        if (HasFatalFailure()) FAIL() << "step " << step;
        if (step % 100 != 0) continue;
        for (const GearKind kind : kKinds) {
            expect_valid_records(app, kind);
            ASSERT_EQ(owned_gear(app, kind), party.owned[kind]) << "step " << step;
        }
        if (HasFatalFailure()) FAIL() << "step " << step;
        // The actions spend gold without looking at the balance, so the game itself must keep it
        // from falling below 0.
        ASSERT_TRUE(get(app, saved::gold) >= 0 && get(app, saved::gold) <= kMaxGold);

        if (step % 10'000 != 0) continue;
        // With everything taken off again, the stats must be back at the reference. A bonus that
        // was added twice or never removed would show here.
        unequip_everybody(app);
        for (int c = 0; c < kCharacters; ++c)
            ASSERT_EQ(GetCharaStatus(app, c), bare[c]) << "character " << c << ", step " << step;
    }
}

namespace {

/// Puts on each piece in the bag that the character can wear, one after the other, and returns the
/// one that gives the most. The game is left as it was.
GearPiece find_best_by_trying(GameLib& app, GearKind gear, int character) {
    // Copies only the SavedGame part of app, which is assigned back after each try.
    const SavedGame before = app;
    const StatValue value = gear == GearKind::weapon ? StatValue::attack : StatValue::defence;
    GearPiece best;
    int max_value = 0;
    for (int i = 0; i < kBagSlots; ++i) {
        const GearPiece piece = gear_piece_at(app, gear, i);
        if (piece.item < 0 || !CanSoubiChara(character, piece.item) ||
            changes_encounters(piece.item))
            continue;
        EXPECT_TRUE(item_soubi_sub(app, static_cast<int>(gear),
                                   packed_gear(piece.item, piece.data_id), character));
        // Has to be read before the state is restored, as that takes the piece off again.
        const int worth = chr_para_get(app, character, value);
        static_cast<SavedGame&>(app) = before;
        // Only a strictly better piece replaces the best one, so among equals the first position
        // wins. If none gives more than 0, a default GearPiece is returned.
        if (worth <= max_value) continue;
        max_value = worth;
        best = piece;
    }
    return best;
}

}  // namespace

TEST(Gear, AutomaticChoiceIsTheBest) {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    std::mt19937 random(3);
    const auto below = [&](unsigned end) { return static_cast<int>(random() % end); };
    for (int i = 0; i < 90; ++i) {
        add_new_gear(app, GearKind::weapon, kFirstWeapon + below(kFirstArmour - kFirstWeapon),
                     std::array{below(50)});
        add_new_gear(app, GearKind::armour, kFirstArmour + below(kFirstAccessory - kFirstArmour),
                     std::array{below(50)});
    }
    for (int c = 0; c < kCharacters; ++c) {
        const SavedGame before = app;
        std::map<GearKind, int> expected;
        // What the character wears goes into the bag first, because find_best_by_trying looks only
        // there and the worn pieces must compete too.
        for (const GearKind gear : kKinds) item_soubi_sub(app, static_cast<int>(gear), kUnequip, c);
        // The best weapon is put on before armour is tried, so armour is judged with that weapon
        // in hand.
        for (const GearKind gear : kKinds) {
            const GearPiece best = find_best_by_trying(app, gear, c);
            item_soubi_sub(app, static_cast<int>(gear), packed_gear(best.item, best.data_id), c);
            expected[gear] = best.data_id;
        }
        // The automatic choice starts from the same state as the trials, so record numbers can be
        // compared. Its result is kept, and later characters choose from what is left.
        static_cast<SavedGame&>(app) = before;

        saikyou_soubi_set(app, std::array{c});
        for (const GearKind gear : kKinds)
            EXPECT_EQ(gear_piece_at(app, gear, kFirstEquippedPosition + c).data_id, expected[gear])
                << c;
        EXPECT_EQ(chr_para_get(app, c, StatValue::hp), chr_para_get(app, c, StatValue::max_hp));
    }
}

TEST(Gear, BestGearGoesToWhoGainsMost) {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    int coat = kFirstArmour;  // an armour that all characters can wear
    const auto fits = [&](int item) {
        for (int c = 0; c < kCharacters; ++c)
            if (!CanSoubiChara(c, item)) return false;
        return true;
    };
    while (!fits(coat)) ++coat;
    add_new_gear(app, GearKind::armour, coat, std::array{60});
    const auto defence = [&](int c) { return get_equ_amr_def(app, c, GearValue::piece); };
    // The character whose armour defends least gains most from the same coat. On a tie the first
    // one is kept.
    int weakest = 0;
    for (int c = 1; c < kCharacters; ++c)
        if (defence(c) < defence(weakest)) weakest = c;
    set(app, saved::hp[weakest], 1);
    // One coat at level 60 is offered to all six. It must go to the weakest alone, whose HP also
    // rises from 1 to the maximum.
    saikyou_soubi_set(app, std::array{0, 1, 2, 3, 4, 5});
    EXPECT_EQ(chr_para_get(app, weakest, StatValue::hp),
              chr_para_get(app, weakest, StatValue::max_hp));
    for (int c = 0; c < kCharacters; ++c)
        EXPECT_EQ(gear_level(app, GearKind::armour, kFirstEquippedPosition + c) == 60, c == weakest)
            << c;
}

TEST(Gear, EverybodyGetsBetterGearIfThereIsEnough) {
    constexpr int kLevel = 60;
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    // Copies of what the characters already wear are certain to fit, so there is a better weapon
    // and a better armour for each of them.
    for (int c = 0; c < kCharacters; ++c) {
        for (const GearKind gear : kKinds)
            add_new_gear(app, gear, gear_piece_at(app, gear, kFirstEquippedPosition + c).item,
                         std::array{kLevel});
    }
    EXPECT_TRUE(saikyou_soubi_set(app, std::array{0, 1, 2, 3, 4, 5}));
    for (int c = 0; c < kCharacters; ++c) {
        for (const GearKind gear : kKinds)
            EXPECT_EQ(gear_level(app, gear, kFirstEquippedPosition + c), kLevel) << c;
    }
}

TEST(Gear, AutomaticChoiceChangesOnlyEquipment) {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    constexpr int kCharacter = 2;
    const int armour =
        gear_piece_at(app, GearKind::armour, kFirstEquippedPosition + kCharacter).data_id;
    set_gear_param(app, GearKind::armour, armour, gear_field::level,
                   99);  // no other armour is better
    // The weapons 112 to 116 at level 99 give the automatic choice something to change, while the
    // armours have no level that could tempt it.
    for (int item = kFirstArmour; item < kFirstArmour + 5; ++item) {
        add_new_gear(app, GearKind::armour, item);
        add_new_gear(app, GearKind::weapon, 112 + item - kFirstArmour, std::array{99});
    }
    const int weapon =
        gear_piece_at(app, GearKind::weapon, kFirstEquippedPosition + kCharacter).data_id;
    // Taken after all gear has been added, so that the comparison covers the automatic choice
    // alone.
    const SavedGame before = app;
    saikyou_soubi_set(app, std::array{kCharacter});
    // If the weapon had stayed the same, the comparison below would prove nothing.
    EXPECT_NE(gear_piece_at(app, GearKind::weapon, kFirstEquippedPosition + kCharacter).data_id,
              weapon);

    // After weapon, weapon bag, HP and the stats from equipment are set back, the game is the same
    // as before.
    const auto restore = [&](SavedValue place) { set(app, place, get(before, place)); };
    restore(saved::equipped_weapon[kCharacter]);
    restore(saved::equipped_weapon_data_id[kCharacter]);
    restore(saved::hp[kCharacter]);
    // The armour bag is not restored, so an armour that had been moved would still show as a
    // difference.
    for (int i = 0; i < kBagSlots; ++i) restore(saved::weapon_bag[i]);
    for (const SavedList& gear :
         {saved::gear_max_hp, saved::gear_max_ep, saved::gear_strength, saved::gear_vitality,
          saved::gear_mind, saved::gear_magic_defence, saved::gear_agility})
        restore(gear[kCharacter]);
    EXPECT_EQ(app.scr_hensu, before.scr_hensu);
    EXPECT_EQ(app.scr_flg, before.scr_flg);
}

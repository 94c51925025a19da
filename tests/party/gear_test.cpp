#include "party/gear.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <random>
#include <set>

#include "party/counters.h"
#include "party/equip.h"
#include "party/formations.h"
#include "party/gear_lookups.h"
#include "party/gear_slots.h"
#include "party/items.h"
#include "party/outfits.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "state/save_map.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

constexpr Gear kKinds[] = {Gear::weapon, Gear::armour};

/// Returns all weapons or all armour of the party, worn or not.
std::vector<Piece> all_pieces(const GameLib& app, Gear gear) {
    std::vector<Piece> pieces;
    for (int i = 0; i < kWornFrom + 6; ++i) {
        const bool on_sale = i >= kBagPlaces && i < kWornFrom;
        const Piece piece = piece_at(app, gear, i);
        if (piece.item >= 0 && !on_sale) pieces.push_back(piece);
    }
    return pieces;
}

/// All that players see of their pieces: the item and its level.
using Owned = std::multiset<std::pair<int, int>>;

Owned all_owned(const GameLib& app, Gear gear) {
    Owned owned;
    for (const Piece& piece : all_pieces(app, gear))
        owned.emplace(piece.item, get_gear_param(app, gear, piece.record, gear_part::level));
    return owned;
}

std::map<int, int> all_accessories(const GameLib& app) {
    std::map<int, int> count;
    for (int item = kFirstAccessory; item < kFirstKeyItem; ++item)
        count[item] = item_get(app, item);
    for (int c = 0; c < 6; ++c)
        for (const int worn : {GetCharaAce(app, c), GetCharaAce2(app, c)})
            if (worn >= 0) ++count[worn];
    return count;
}

void expect_in_order(const GameLib& app, Gear gear) {
    std::set<int> records;
    for (const Piece& piece : all_pieces(app, gear)) {
        ASSERT_TRUE(piece.record >= 1 && piece.record <= kOwnRecords) << piece.item;
        ASSERT_TRUE(records.insert(piece.record).second)
            << "two pieces of equipment use record " << piece.record;
    }
    ASSERT_LE(get_have_gear_num(app, gear), get_now_gear_max(app, gear));
}

void undress_everybody(GameLib& app) {
    for (int c = 0; c < 6; ++c)
        for (int slot = 0; slot < kWearSlots; ++slot)
            ASSERT_TRUE(item_soubi_sub(app, slot, kTakeOff, c));
}

}  // namespace

TEST(Gear, ANewPieceHasTwoOpenSlots) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    const int position = add_new_gear(app, Gear::weapon, 70, std::array{12, 4, 50});
    const Piece piece = piece_at(app, Gear::weapon, position);
    EXPECT_EQ(piece.item, 70);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, piece.record, gear_part::level), 12);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, piece.record, gear_part::slot_kind), 4);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, piece.record, gear_part::slot_value), 50);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, piece.record, gear_part::slot_kind + 1), 0);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, piece.record, gear_part::slot_kind + 5), 17);
    set_gear_param(app, Gear::weapon, piece.record, gear_part::lock, 1);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, piece.record, gear_part::level), 12);
    EXPECT_EQ(get_gear_param(app, Gear::weapon, 187, gear_part::level), -1);
    EXPECT_EQ(gear_value(app, Gear::weapon, 70, piece.record), base_value(Gear::weapon, 70) + 12);
}

TEST(Gear, SlotsHaveColours) {
    TestGame game;
    GameLib& app = game.begin().app;
    const struct {
        std::array<int, 5> values;  ///< level, then kind and value of two slots
        int name_colour, value_colour, strength;
    } cases[] = {
        {{0, 0, 0, 17, 0}, 0, 0, 0},    {{0, 4, 35, 0, 0}, 9, 0, 210},
        {{0, 4, 36, 0, 0}, 9, 9, 216},  {{0, 4, 99, 13, 9999}, 3, 3, 594 + 900},
        {{0, 4, 100, 0, 0}, 9, 8, 600},
    };
    for (const auto& [values, name_colour, value_colour, strength] : cases) {
        for (const Gear gear : kKinds) {
            const int record =
                piece_at(app, gear, add_new_gear(app, gear, first_item_of(gear), values)).record;
            EXPECT_EQ(slots_colour(app, gear, record), name_colour);
            EXPECT_EQ(slot_value_colour(app, gear, record, 0), value_colour);
            EXPECT_EQ(slots_strength(app, gear, record), strength);
        }
    }
}

TEST(Gear, SlotsAnswerQuestions) {
    TestGame game;
    GameLib& app = game.begin().app;
    const int position = add_new_gear(app, Gear::armour, 200, std::array{3, 4, 100, 0, 0, 9, 7});
    const int record = GetArmorParamIdx(app, position);
    EXPECT_EQ(open_slots(app, Gear::armour, record), 1);
    EXPECT_EQ(slot_value_of(app, Gear::armour, record, 9, -5), 7);
    EXPECT_EQ(slot_value_of(app, Gear::armour, record, 8, -5), -5);
    EXPECT_EQ(slot_with(app, Gear::armour, record, 9), 2);
}

TEST(Gear, TheNextLevelDependsOnTheValue) {
    for (const auto& [value, needed] :
         {std::pair{0, 0}, {1, 0}, {10, 5}, {100, 100}, {399, 993}, {400, 999}, {1000, 999}})
        EXPECT_EQ(gear_next_exp(value), needed) << value;
    TestGame game;
    GameLib& app = game.begin(6).app;
    const int worn = GetCharaWeaponID(app, 3);
    const int attack = get_have_wep_atk(app, worn);
    EXPECT_EQ(worn, 186 + 3);
    EXPECT_EQ(get_have_wep_next_exp(app, worn, 30), gear_next_exp(attack + 30));
    set_gear_param(app, Gear::weapon, GetWeaponParamIdx(app, worn), gear_part::level, 99);
    EXPECT_EQ(GetWeaponNext(app, worn), 0);
    EXPECT_EQ(GetWeaponName(app, worn),
              std::string(GetItemName(GetWeaponItemID(app, worn))) + "＋９９");
    EXPECT_EQ(GetCharaWeaponID(app, 3, 1), -1);
    set(app, place::worn_weapon_style2[3], 70);
    EXPECT_EQ(GetWeaponItemID(app, GetCharaWeaponID(app, 3, 2)), 70);
}

TEST(Gear, RecordsBeyondTheirAreaHaveAPlaceOfTheirOwn) {
    TestGame game;
    GameLib& app = game.begin().app;
    for (int i = 0; i < place::draw_counts.count; ++i) set(app, place::draw_counts[i], 7);
    for (int stock = 0; stock < kStockPlaces; ++stock)
        set_stock_gear(app, Gear::armour, stock, 197, stock);
    for (int stock = 0; stock < kStockPlaces; ++stock)
        EXPECT_EQ(get_gear_param(app, Gear::armour,
                                 piece_at(app, Gear::armour, kBagPlaces + stock).record,
                                 gear_part::level),
                  stock);
    for (int i = 0; i < place::draw_counts.count; ++i)
        EXPECT_EQ(get(app, place::draw_counts[i]), 7);
}

TEST(Gear, BrokenRecordsAreMended) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    add_new_gear(app, Gear::weapon, 70, std::array{9});
    set(app, place::worn_weapon_record[1], 151);  // a record that doesn't exist
    set(app, place::worn_weapon_record[2],
        piece_at(app, Gear::weapon, 0).record);  // a record that another character uses
    wep_work_err_chk(app);
    expect_in_order(app, Gear::weapon);
    EXPECT_EQ(all_pieces(app, Gear::weapon).size(), 7u);
    EXPECT_EQ(
        get_gear_param(app, Gear::weapon, piece_at(app, Gear::weapon, 0).record, gear_part::level),
        9);
}

/// Each gift comes only once. If the save has no record left for it, it arrives later.
TEST(Gear, GiftsWaitForAPlaceAndTellWhatTheyAre) {
    TestGame game;
    GameLib& app = game.begin(1).app;
    constexpr int gift = kFirstWeapon + 5;
    while (add_new_gear(app, Gear::weapon, kFirstWeapon, {}, WhenFull::takes) >= 0) continue;
    ASSERT_EQ(find_free_record(app, Gear::weapon), 0);
    for (const int level : {7, 8})
        EXPECT_EQ(add_new_gear(app, Gear::weapon, gift, std::array{level}, WhenFull::lets_wait),
                  -1);
    const auto& told = game.sys.notices.waiting;
    ASSERT_EQ(told.size(), 2u);
    EXPECT_NE(told[0].message.find(std::string(GetItemName(gift)) + "＋７"), std::string::npos);

    // The waiting gifts are saved with the game.
    const auto saved = std::make_unique<SavedGame>(app);
    static_cast<SavedGame&>(app) = *saved;
    for (const int level : {7, 8}) {
        discard_gear(app, Gear::weapon, std::array{0});
        EXPECT_EQ(all_owned(app, Gear::weapon).count({gift, level}), 1u);
        EXPECT_EQ(find_free_record(app, Gear::weapon), 0);
    }
    discard_gear(app, Gear::weapon, std::array{0});
    EXPECT_GT(find_free_record(app, Gear::weapon), 0)
        << "no gift is waiting any more, so the place of the discarded weapon should stay free";
}

TEST(Gear, ListsGoByItemThenByWorth) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    add_new_gear(app, Gear::weapon, 74, std::array{0, 4, 5});
    add_new_gear(app, Gear::weapon, 78);
    add_new_gear(app, Gear::weapon, 74, std::array{9});
    add_new_gear(app, Gear::weapon, 74, std::array{5});
    add_new_gear(app, Gear::weapon, 74, std::array{5});
    std::array positions{0, 1, 2, 3, 4};
    sort_gear(app, Gear::weapon, positions);
    EXPECT_EQ(positions, (std::array{1, 4, 3, 2, 0}));  // all lists show item 78 before item 74
}

// Does everything that players can do with their belongings, in any order: nothing may get lost,
// doubled or shared.
TEST(Gear, NothingIsLostInAHundredThousandSteps) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    std::mt19937 random(7);
    const auto pick = [&](int count) {
        return static_cast<int>(random() % static_cast<unsigned>(count));
    };
    std::map<Gear, Owned> owned;
    for (const Gear gear : kKinds) owned[gear] = all_owned(app, gear);
    std::array<std::array<int, 9>, 6> bare;
    undress_everybody(app);
    for (int c = 0; c < 6; ++c) bare[c] = GetCharaStatus(app, c);

    for (int step = 0; step < 100'000; ++step) {
        const Gear gear = kKinds[pick(2)];
        const int slot = static_cast<int>(gear), character = pick(6), level = pick(100);
        const int position = pick(10) ? pick(kBagPlaces) : kWornFrom + character;
        const Piece piece = piece_at(app, gear, position);
        const auto mine = owned[gear].find(
            {piece.item, get_gear_param(app, gear, piece.record, gear_part::level)});
        const auto is_there = [&] { return piece.item >= 0; };
        switch (pick(11)) {
            case 0:
            case 1: {  // find or buy
                const int item = first_item_of(gear) + pick(59);
                if (add_new_gear(app, gear, item, std::array{level}) < 0) break;
                owned[gear].emplace(item, level);
                hen_gold_add(app, -std::max(0, gear_price(item, level)));
                break;
            }
            case 2:  // sell
                if (!is_there() || position >= kBagPlaces) break;
                discard_gear(app, gear, std::array{position});
                owned[gear].erase(mine);
                hen_gold_add(app, gear_price(piece.item, level));
                break;
            case 3:  // enhance
                if (!is_there()) break;
                set_gear_param(app, gear, piece.record, gear_part::level, level);
                owned[gear].erase(mine);
                owned[gear].emplace(piece.item, level);
                hen_gold_add(app, -level * 10'000);
                break;
            case 4:
                if (is_there())
                    item_soubi_sub(app, slot, packed_gear(piece.item, piece.record), character);
                break;
            case 5:
                item_soubi_sub(app, slot, kTakeOff, character);
                break;
            case 6: {
                const int accessory = 256 + pick(65);
                AddItem(app, accessory, pick(40) - 10);
                item_soubi_sub(app, 2 + pick(2), pick(3) ? accessory : kTakeOff, character);
                ASSERT_LE(get_have_item_num(app, accessory), kMostOfAnItem);
                break;
            }
            case 8: {
                const auto saved = std::make_unique<SavedGame>(app);
                const std::map<int, int> accessories = all_accessories(app);
                wear_next_outfit(app, character);
                ASSERT_EQ(all_accessories(app), accessories) << "step " << step;
                // The player cancels the change.
                if (pick(4) == 0) static_cast<SavedGame&>(app) = *saved;
                break;
            }
            case 9:  // forge a worn piece into another one
                if (!is_there() || position < kWornFrom || pick(4)) break;
                lose_worn(app, gear, character);
                owned[gear].erase(mine);
                break;
            case 7:  // a character changes places, leaves or comes back
                ChangeJinkeiNarabiPos(app, 0, pick(18), pick(18));
                set(app, place::party_slots[5], pick(2) ? -1 : int{GetJinkeiPosChr(app, 0, 5)});
                hen_player_reset(app);
                break;
            default:
                if (pick(50) == 0) saikyou_soubi_set(app, std::array{character});
                break;
        }
        if (step % 100 != 0) continue;
        for (const Gear kind : kKinds) {
            expect_in_order(app, kind);
            ASSERT_EQ(all_owned(app, kind), owned[kind]) << "step " << step;
        }
        if (HasFatalFailure()) FAIL() << "step " << step;
        ASSERT_TRUE(get(app, place::gold) >= 0 && get(app, place::gold) <= 99'999'999);

        if (step % 10'000 != 0) continue;
        undress_everybody(app);
        for (int c = 0; c < 6; ++c)
            ASSERT_EQ(GetCharaStatus(app, c), bare[c]) << "character " << c << ", step " << step;
    }
}

namespace {

/// Puts on each piece in the bag that the character can wear, one after the other, and returns the
/// one that gives the most. The game is left as it was.
Piece best_by_trying(GameLib& app, Gear gear, int character) {
    const SavedGame before = app;
    const std::size_t value = gear == Gear::weapon ? 2 : 3;  // attack or defence
    Piece best;
    int most = 0;
    for (int i = 0; i < kBagPlaces; ++i) {
        const Piece piece = piece_at(app, gear, i);
        if (piece.item < 0 || !CanSoubiChara(character, piece.item) ||
            changes_encounters(piece.item))
            continue;
        EXPECT_TRUE(item_soubi_sub(app, static_cast<int>(gear),
                                   packed_gear(piece.item, piece.record), character));
        const int worth = GetCharaStatus(app, character)[value];
        static_cast<SavedGame&>(app) = before;
        if (worth <= most) continue;
        most = worth;
        best = piece;
    }
    return best;
}

}  // namespace

TEST(Gear, TheBestIsWhatTryingEverythingFinds) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    std::mt19937 random(3);
    const auto below = [&](unsigned end) { return static_cast<int>(random() % end); };
    for (int i = 0; i < 90; ++i) {
        add_new_gear(app, Gear::weapon, 66 + below(131), std::array{below(50)});
        add_new_gear(app, Gear::armour, 197 + below(59), std::array{below(50)});
    }
    for (int c = 0; c < 6; ++c) {
        const SavedGame before = app;
        std::map<Gear, int> expected;
        for (const Gear gear : kKinds) item_soubi_sub(app, static_cast<int>(gear), kTakeOff, c);
        for (const Gear gear : kKinds) {
            const Piece best = best_by_trying(app, gear, c);
            item_soubi_sub(app, static_cast<int>(gear), packed_gear(best.item, best.record), c);
            expected[gear] = best.record;
        }
        static_cast<SavedGame&>(app) = before;

        saikyou_soubi_set(app, std::array{c});
        for (const Gear gear : kKinds)
            EXPECT_EQ(piece_at(app, gear, kWornFrom + c).record, expected[gear]) << c;
        EXPECT_EQ(chr_para_get(app, c, StatValue::hp), chr_para_get(app, c, StatValue::max_hp));
    }
}

TEST(Gear, EachPieceGoesToWhomItHelpsMost) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    int coat = kFirstArmour;  // an armour that all characters can wear
    const auto fits = [&](int item) {
        for (int c = 0; c < 6; ++c)
            if (!CanSoubiChara(c, item)) return false;
        return true;
    };
    while (!fits(coat)) ++coat;
    add_new_gear(app, Gear::armour, coat, std::array{60});
    const auto defence = [&](int c) { return get_equ_amr_def(app, c, Worth::piece); };
    int weakest = 0;
    for (int c = 1; c < 6; ++c)
        if (defence(c) < defence(weakest)) weakest = c;
    set(app, place::hp[weakest], 1);
    saikyou_soubi_set(app, std::array{0, 1, 2, 3, 4, 5});
    EXPECT_EQ(chr_para_get(app, weakest, StatValue::hp),
              chr_para_get(app, weakest, StatValue::max_hp));
    for (int c = 0; c < 6; ++c)
        EXPECT_EQ(gear_level(app, Gear::armour, kWornFrom + c) == 60, c == weakest) << c;
}

TEST(Gear, WhereThereIsSomethingBetterForAllNobodyGoesWithout) {
    constexpr int kLevel = 60;
    TestGame game;
    GameLib& app = game.begin(6).app;
    for (int c = 0; c < 6; ++c) {
        for (const Gear gear : kKinds)
            add_new_gear(app, gear, piece_at(app, gear, kWornFrom + c).item, std::array{kLevel});
    }
    EXPECT_TRUE(saikyou_soubi_set(app, std::array{0, 1, 2, 3, 4, 5}));
    for (int c = 0; c < 6; ++c) {
        for (const Gear gear : kKinds) EXPECT_EQ(gear_level(app, gear, kWornFrom + c), kLevel) << c;
    }
}

TEST(Gear, ChoosingTheBestChangesNothingElse) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    constexpr int kWho = 2;
    const int armour = piece_at(app, Gear::armour, kWornFrom + kWho).record;
    set_gear_param(app, Gear::armour, armour, gear_part::level, 99);  // no other armour is better
    for (int item = kFirstArmour; item < kFirstArmour + 5; ++item) {
        add_new_gear(app, Gear::armour, item);
        add_new_gear(app, Gear::weapon, 112 + item - kFirstArmour, std::array{99});
    }
    const int weapon = piece_at(app, Gear::weapon, kWornFrom + kWho).record;
    const SavedGame before = app;
    saikyou_soubi_set(app, std::array{kWho});
    EXPECT_NE(piece_at(app, Gear::weapon, kWornFrom + kWho).record, weapon);

    // After weapon, weapon bag, HP and the stats from equipment are set back, the game is the same
    // as before.
    const auto restore = [&](Place place) { set(app, place, get(before, place)); };
    restore(place::worn_weapon[kWho]);
    restore(place::worn_weapon_record[kWho]);
    restore(place::hp[kWho]);
    for (int i = 0; i < kBagPlaces; ++i) restore(place::weapon_bag[i]);
    for (const PlaceList& gear :
         {place::gear_max_hp, place::gear_max_ep, place::gear_strength, place::gear_vitality,
          place::gear_mind, place::gear_magic_defence, place::gear_agility})
        restore(gear[kWho]);
    EXPECT_EQ(app.scr_hensu, before.scr_hensu);
    EXPECT_EQ(app.scr_flg, before.scr_flg);
}

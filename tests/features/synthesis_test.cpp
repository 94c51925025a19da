#include "features/synthesis.h"

#include <gtest/gtest.h>

#include "data/tables/equipment.h"
#include "party/equip.h"
#include "party/items.h"
#include "party/worn.h"
#include "state/save_map.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

struct Forge : testing::Test {
    TestGame game;
    GameLib& app = game.begin(3).app;

    int record(Gear gear, int position) const { return piece_at(app, gear, position).record; }
    void raise(Gear gear, int position, int levels) {
        set_gear_param(app, gear, record(gear, position), gear_part::level, levels);
    }
    int pieces(Gear gear) const { return get_have_gear_num(app, gear); }
};

TEST_F(Forge, HigherRanksTeachLess) {
    const int base = add_new_gear(app, Gear::weapon, kFirstWeapon + 2);
    // `gear_next_exp` depends only on the attack or defence of a piece. For 60, it returns
    // 60 × (60 / 2 + 50) / 100 = 48.
    const auto exp_of = [&](int item, int level) {
        const int material = add_new_gear(app, Gear::weapon, item);
        raise(Gear::weapon, material, level);
        const int needed = gear_next_exp(base_value(Gear::weapon, item) + level);
        return std::pair(CustomAddExpGet(app, Gear::weapon, base, material), needed);
    };
    const auto [same, needed] = exp_of(kFirstWeapon + 2, 4);
    EXPECT_EQ(same, 45 * needed * 5 / 100);
    const auto [higher, needed_higher] = exp_of(kFirstWeapon + 3, 4);
    EXPECT_EQ(higher, 40 * needed_higher * 5 / 100 * 98 / 100);
    const auto [lower, needed_lower] = exp_of(kFirstWeapon + 1, 4);
    EXPECT_EQ(lower, 40 * needed_lower * 5 / 100 * 102 / 100);
    EXPECT_GE(exp_of(kFirstWeapon, 0).first, 1);
}

TEST_F(Forge, ThePieceBecomesWhatWasPromised) {
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        const int item = first_item_of(gear) + 1;
        const int first = add_new_gear(app, gear, item), base = add_new_gear(app, gear, item);
        const int other = add_new_gear(app, gear, item);
        raise(gear, first, 30);
        raise(gear, other, 10);
        const int mine = record(gear, base), count = pieces(gear);
        const Synthesis synthesis{gear, base, {first, other}};
        const Growth growth = growth_of(app, synthesis);
        EXPECT_GT(growth.levels, 0);
        const Synthesised result = CustomAction(app, synthesis);
        EXPECT_EQ(record(gear, result.base), mine);
        EXPECT_EQ(result.wearer, -1);
        EXPECT_EQ(gear_level(app, gear, result.base), growth.levels);
        EXPECT_EQ(get_gear_param(app, gear, mine, gear_part::experience), growth.exp);
        EXPECT_EQ(pieces(gear), count - 2);
        EXPECT_EQ(growth_of(app, {gear, result.base}).levels, 0);
    }
}

TEST_F(Forge, ManySmallPiecesMakeALevel) {
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        int base = add_new_gear(app, gear, first_item_of(gear) + 1), eaten = 0;
        for (; gear_level(app, gear, base) == 0 && eaten < 10; ++eaten) {
            const int food = add_new_gear(app, gear, first_item_of(gear) + 1);
            base = CustomAction(app, {gear, base, {food}}).base;
        }
        EXPECT_GT(eaten, 1);
        EXPECT_EQ(gear_level(app, gear, base), 1);
    }
}

TEST_F(Forge, TheLastLevelTakesNoMore) {
    std::vector<int> many;
    const int base = add_new_gear(app, Gear::weapon, kFirstWeapon);
    raise(Gear::weapon, base, 98);
    for (int i = 0; i < 5; ++i) {
        many.push_back(add_new_gear(app, Gear::weapon, kFirstWeapon));
        raise(Gear::weapon, many.back(), i == 0 ? 0 : 99);
    }
    ChangeBuguLock(app, Gear::weapon, many[1]);
    Synthesis synthesis{Gear::weapon, base, {}};
    many.push_back(worn_position(app, Gear::weapon, 0));
    choose_all(app, synthesis, many);
    // The choice leaves out the favourite and the worn piece, and takes no more than is needed.
    EXPECT_EQ(synthesis.materials, (std::vector{many[0], many[2]}));
    const Growth growth = growth_of(app, synthesis);
    EXPECT_TRUE(growth.full);
    EXPECT_EQ(growth.levels, 1);
    const Synthesised result = CustomAction(app, synthesis);
    EXPECT_EQ(gear_level(app, Gear::weapon, result.base), GetSoubiLvMax());
    EXPECT_EQ(get(app, place::weapon_record), GetSoubiLvMax());
}

TEST_F(Forge, WornPiecesLeaveTheirWearers) {
    const int worn = worn_position(app, Gear::weapon, 0);
    ASSERT_GE(worn, 0);
    const int base = add_new_gear(app, Gear::weapon, piece_at(app, Gear::weapon, worn).item);
    const int count = pieces(Gear::weapon);
    const Synthesised result = CustomAction(app, {Gear::weapon, base, {worn}});
    EXPECT_EQ(result.wearer, 0);
    EXPECT_EQ(GetCharaWeaponItemID(app, 0), -1);
    EXPECT_EQ(pieces(Gear::weapon), count - 1);
    const Piece grown = piece_at(app, Gear::weapon, result.base);
    ASSERT_TRUE(item_soubi_sub(app, 0, packed_gear(grown.item, grown.record), 0));

    // A worn piece that is enhanced stays on, and no question is asked.
    const int food = add_new_gear(app, Gear::weapon, kFirstWeapon);
    const int attack = get_equ_wep_atk(app, 0, Worth::piece);
    raise(Gear::weapon, food, 60);
    const Synthesised again = CustomAction(app, {Gear::weapon, worn, {food}});
    EXPECT_EQ(again.base, worn);
    EXPECT_EQ(again.wearer, -1);
    EXPECT_GT(get_equ_wep_atk(app, 0, Worth::piece), attack);
}

}  // namespace
}  // namespace seirinki

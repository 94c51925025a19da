/*
 * Runs gear synthesis on a started game, where material pieces are used up to give a base piece
 * experience and levels. Tests add pieces with add_new_gear, set levels directly, and compare the
 * forecast of expected_growth with what CustomAction leaves behind. Calls address a piece by its
 * position in the list, while level and experience belong to its data_id. Removing materials can
 * move the base, so later steps use the position in the result or a data_id noted before.
 */
#include "activities/synthesis.h"

#include <gtest/gtest.h>

#include "data/tables/equipment.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/items.h"
#include "state/save_layout.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

struct GearSynthesis : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(3).app;

    // Translates a position into the data_id that set_gear_param and get_gear_param expect.
    int record(GearKind gear, int position) const {
        return gear_piece_at(app, gear, position).data_id;
    }
    void set_level(GearKind gear, int position, int levels) {
        set_gear_param(app, gear, record(gear, position), gear_field::level, levels);
    }
    int gear_count(GearKind gear) const { return get_have_gear_num(app, gear); }
};

TEST_F(GearSynthesis, HigherRankedMaterialGivesLessExperience) {
    const int base = add_new_gear(app, GearKind::weapon, kFirstWeapon + 2);
    // `gear_next_exp` depends only on the attack or defence of a piece. For 60, it returns
    // 60 × (60 / 2 + 50) / 100 = 48.
    const auto exp_of = [&](int item, int level) {
        const int material = add_new_gear(app, GearKind::weapon, item);
        set_level(GearKind::weapon, material, level);
        // The yield is based on the material's own value including its level, not on the value of
        // the base.
        const int needed = gear_next_exp(base_gear_value(GearKind::weapon, item) + level);
        return std::pair(CustomAddExpGet(app, GearKind::weapon, base, material), needed);
    };
    // With the 48 of the example above, the same item at level 4 gives 45 × 48 × 5 / 100 = 108.
    // One item higher gives 40 × 48 × 5 / 100 = 96, then 96 × 98 / 100 = 94; one item lower gives
    // 97. Each division drops its remainder, so the order of the factors matters.
    const auto [same, needed] = exp_of(kFirstWeapon + 2, 4);
    EXPECT_EQ(same, 45 * needed * 5 / 100);
    const auto [higher, needed_higher] = exp_of(kFirstWeapon + 3, 4);
    EXPECT_EQ(higher, 40 * needed_higher * 5 / 100 * 98 / 100);
    const auto [lower, needed_lower] = exp_of(kFirstWeapon + 1, 4);
    EXPECT_EQ(lower, 40 * needed_lower * 5 / 100 * 102 / 100);
    // Even a weak material without levels has to give something, although the divisions could
    // round a small yield down to 0.
    EXPECT_GE(exp_of(kFirstWeapon, 0).first, 1);
}

TEST_F(GearSynthesis, ResultMatchesThePreview) {
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        const int item = first_item_of(gear) + 1;
        // The base is added between the two materials, so its position may change when they are
        // removed.
        const int first = add_new_gear(app, gear, item), base = add_new_gear(app, gear, item);
        const int other = add_new_gear(app, gear, item);
        set_level(gear, first, 30);
        set_level(gear, other, 10);
        const int mine = record(gear, base), count = gear_count(gear);
        const Synthesis synthesis{gear, base, {first, other}};
        // The forecast has to be made before CustomAction, which uses up the materials.
        const Growth growth = expected_growth(app, synthesis);
        EXPECT_GT(growth.levels, 0);
        const SynthesisResult result = CustomAction(app, synthesis);
        EXPECT_EQ(record(gear, result.base), mine);
        EXPECT_EQ(result.wearer, -1);
        EXPECT_EQ(gear_level(app, gear, result.base), growth.levels);
        EXPECT_EQ(get_gear_param(app, gear, mine, gear_field::experience), growth.exp);
        EXPECT_EQ(gear_count(gear), count - 2);
        // Without materials there is nothing to gain, whatever experience the base already holds.
        EXPECT_EQ(expected_growth(app, {gear, result.base}).levels, 0);
    }
}

TEST_F(GearSynthesis, WeakMaterialsAddUpToALevel) {
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        int base = add_new_gear(app, gear, first_item_of(gear) + 1), material_count = 0;
        // Feeds one material at a time until the first level. The limit of 10 ends the loop if
        // experience were lost between two syntheses.
        for (; gear_level(app, gear, base) == 0 && material_count < 10; ++material_count) {
            const int material = add_new_gear(app, gear, first_item_of(gear) + 1);
            base = CustomAction(app, {gear, base, {material}}).base;
        }
        // More than one material shows that the experience of a synthesis that gains no level is
        // kept for the next one.
        EXPECT_GT(material_count, 1);
        EXPECT_EQ(gear_level(app, gear, base), 1);
    }
}

TEST_F(GearSynthesis, OnlyMaterialNeededForTheMaximumLevelIsSelected) {
    std::vector<int> many;
    const int base = add_new_gear(app, GearKind::weapon, kFirstWeapon);
    set_level(GearKind::weapon, base, 98);
    for (int i = 0; i < 5; ++i) {
        many.push_back(add_new_gear(app, GearKind::weapon, kFirstWeapon));
        // The first candidate has level 0 and can't finish the last level alone, so a second one
        // is needed; the others have level 99.
        set_level(GearKind::weapon, many.back(), i == 0 ? 0 : 99);
    }
    ChangeBuguLock(app, GearKind::weapon, many[1]);
    Synthesis synthesis{GearKind::weapon, base, {}};
    many.push_back(equipped_position(app, GearKind::weapon, 0));
    select_materials(app, synthesis, many);
    // The choice leaves out the favourite and the worn piece, and takes no more than is needed.
    EXPECT_EQ(synthesis.materials, (std::vector{many[0], many[2]}));
    const Growth growth = expected_growth(app, synthesis);
    EXPECT_TRUE(growth.is_max_level);
    EXPECT_EQ(growth.levels, 1);
    const SynthesisResult result = CustomAction(app, synthesis);
    EXPECT_EQ(gear_level(app, GearKind::weapon, result.base), GetSoubiLvMax());
    EXPECT_EQ(get(app, saved::max_weapon_level), GetSoubiLvMax());
}

TEST_F(GearSynthesis, EquippedMaterialIsUnequipped) {
    const int worn = equipped_position(app, GearKind::weapon, 0);
    ASSERT_GE(worn, 0);
    // A fresh copy of the worn item serves as the base, and the worn piece itself becomes the
    // material.
    const int base =
        add_new_gear(app, GearKind::weapon, gear_piece_at(app, GearKind::weapon, worn).item);
    const int count = gear_count(GearKind::weapon);
    const SynthesisResult result = CustomAction(app, {GearKind::weapon, base, {worn}});
    // The result names the member whose piece was used up; -1 means that nobody wore a material.
    EXPECT_EQ(result.wearer, 0);
    EXPECT_EQ(GetCharaWeaponItemID(app, 0), -1);
    EXPECT_EQ(gear_count(GearKind::weapon), count - 1);
    const GearPiece grown = gear_piece_at(app, GearKind::weapon, result.base);
    ASSERT_TRUE(item_soubi_sub(app, equip_slot::weapon, packed_gear(grown.item, grown.data_id), 0));

    // A worn piece that is enhanced stays on, and no question is asked.
    const int material = add_new_gear(app, GearKind::weapon, kFirstWeapon);
    const int attack = get_equ_wep_atk(app, 0, GearValue::piece);
    set_level(GearKind::weapon, material, 60);
    // The position `worn` is used again, so the piece that member 0 has just put on must stand
    // there. Otherwise the attack below wouldn't rise.
    const SynthesisResult again = CustomAction(app, {GearKind::weapon, worn, {material}});
    EXPECT_EQ(again.base, worn);
    EXPECT_EQ(again.wearer, -1);
    EXPECT_GT(get_equ_wep_atk(app, 0, GearValue::piece), attack);
}

}  // namespace
}  // namespace seirinki

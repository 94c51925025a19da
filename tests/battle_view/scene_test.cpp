// Tests the positions of battlers on the screen and the choice of the background.

#include <gtest/gtest.h>

#include "battle/flow/battlers.h"
#include "battle/flow/field_transition.h"
#include "battle/positions.h"
#include "battle/view/background.h"
#include "battle/view/battler_icons.h"
#include "battle/view/battlers.h"
#include "battle/view/models.h"
#include "battle/view/scene.h"
#include "battle_view/arena.h"
#include "data/tables/battle_backgrounds.h"
#include "data/tables/skill_lists.h"
#include "render/models.h"
#include "render/pattern_tables.h"
#include "render/textures.h"
#include "runtime/animator.h"
#include "runtime/renderer.h"
#include "state/battler_flags.h"
#include "state/cell_size.h"
#include "state/features.h"
#include "state/model_slots.h"
#include "state/save_layout.h"
#include "support/reference_picture.h"
#include "support/table_override.h"

using namespace seirinki;

namespace {

// Models on a higher layer cover those on a lower one. The model must exist and have a sort group,
// as neither is checked here.
int paint_layer(const GameLib& app, int slot) {
    return model_object(app, slot)->get<rt::SortGroup>()->sort_layer;
}

}  // namespace

TEST(BattleScene, ShowsPartyAndEnemiesOnTheirGround) {
    RenderedBattle arena;
    load_stage_images(arena.app);
    expect_reference_image("battle_view", "scene", arena.run_frames(3));
}

TEST(BattleScene, NearerBattlersCoverThoseBehind) {
    RenderedBattle arena;
    arena.run_frames();
    // エルネ in the middle row stands behind ミレア, and both stand in front of アルベ.
    EXPECT_LT(paint_layer(arena.app, 0), paint_layer(arena.app, 3));
    EXPECT_LT(paint_layer(arena.app, 3), paint_layer(arena.app, 4));
    // A shadow shares the layer of its battler, so it is sorted against the other battlers in the
    // same way.
    EXPECT_EQ(paint_layer(arena.app, model_slot::shadows + 4), paint_layer(arena.app, 4));
    EXPECT_LT(arena.app.btl_chr_down_y[3], arena.app.btl_chr_down_y[4]);
    // Depth bands are ranges of distance from the camera. Battlers in different bands never share a
    // layer.
    EXPECT_EQ(paint_layer(arena.app, 0), 1);
    EXPECT_EQ(paint_layer(arena.app, 1), 7 + 2);  // behind two enemies of the same band
}

TEST(BattleScene, CompanionsHaveFacesInTheTurnOrder) {
    RenderedBattle arena;
    const auto& faces = pattern_lists(arena.app).table("foes_ptn");
    // The flag marks the enemy as a summoned companion, so that its face is chosen by
    // btl_hitogata_idx, which the loop sets to each row of the table in turn.
    arena.app.btl_chr_flg2[RenderedBattle::kFirstEnemy] = battler_flag2::summoned;
    for (int kind = 0; kind < GDAT::hitogataStatusTbl.size(); ++kind) {
        arena.app.btl_hitogata_idx[RenderedBattle::kFirstEnemy] = static_cast<std::int16_t>(kind);
        const auto face = faces[enemy_face_pattern(arena.app, RenderedBattle::kFirstEnemy)];
        // The size is checked first, because reading the third value of a shorter pattern would go
        // out of bounds.
        EXPECT_TRUE(face.size() > 3 && face[2] > 1) << kind;
    }
}

TEST(BattleScene, DefeatedEnemiesAreHidden) {
    constexpr int kDefeated = model_slot::enemies, kLiving = model_slot::enemies + 1;
    RenderedBattle arena;
    arena.run_frames();
    arena.app.btl_chr_hp[RenderedBattle::kFirstEnemy] = 0;
    arena.run_frames();
    // Defeated enemies stay loaded but move to another layer than the living ones, and their
    // shadows do too. Code that looks for a model therefore still finds it.
    EXPECT_NE(model_object(arena.app, kDefeated)->layer(),
              model_object(arena.app, kLiving)->layer());
    EXPECT_NE(model_object(arena.app, model_slot::enemy_shadows)->layer(),
              model_object(arena.app, kLiving)->layer());
    BtlChrPositionReset(arena.app);
    EXPECT_EQ(model_object(arena.app, kDefeated)->position().y, 7);
}

TEST(BattleScene, DefeatedMembersLieOnTheGroundFromTheStart) {
    RenderedBattle arena;
    // The member is defeated before the scene opens, so there is no blow that could start the
    // animation.
    arena.app.btl_chr_hp[1] = 0;
    open_battle_scene(arena.app);
    arena.run_frames(2);
    EXPECT_EQ(arena.animation_name(1), "Death");
    // A progress of at least 1 means that the animation is at its end: the member already lies
    // there after two frames instead of falling down in view.
    EXPECT_GE(model_animator(arena.app, 1)->progress(), 1);
    EXPECT_NE(arena.animation_name(0), "Death");
}

TEST(BattleScene, RetriedBattleRestoresFacesAndMarkers) {
    RenderedBattle arena;
    // Leaving and opening again without a new battle stands for a retry. The second opening has to
    // provide the texture and the markers again.
    leave_battle_scene(arena.app);
    open_battle_scene(arena.app);
    EXPECT_TRUE(texture_of(arena.app, kEnemyFaceTexture));
    EXPECT_TRUE(model_object(arena.app, model_slot::ground_markers))
        << "the markers below the targets of a command should exist";
}

TEST(BattleScene, FloatingGroupsHaveNoShadows) {
    constexpr int kFloatingGroup = 175;
    RenderedBattle arena;
    set(arena.app, saved::monster_group, kFloatingGroup);
    // The group is saved before the battle is initialised and the enemy's model is loaded, so that
    // both steps work with the floating group.
    PhaBtlInit(arena.app);
    BtlEmyObjLoad(arena.app, RenderedBattle::kFirstEnemy, kFirstEnemyArea);
    // Without this check, the missing shadow below could simply mean that the enemy wasn't loaded
    // at all.
    EXPECT_TRUE(model_object(arena.app, model_slot::enemies));
    EXPECT_FALSE(model_object(arena.app, model_slot::enemy_shadows));
}

constexpr Table<AreaBackground> kOwnLighting{"btlLightUseScrollStopTbl", {{}, {{99, 5}}}};

TEST(BattleScene, PartsOfAMapCanHaveTheirOwnLighting) {
    TestGame game;
    game.start_game(1);
    game.app.keep_btl_field = 7;
    const TableOverride lighting(GDAT::btlLightUseScrollStopTbl, kOwnLighting);
    // Map 0 has an empty row and map 2 lies beyond the table's two rows, so both keep the battle's
    // background 7. Only map 1 has an entry, which replaces it with 5.
    for (const auto& [map, light] : {std::pair{0, 7}, {1, 5}, {2, 7}}) {
        set(game.app, saved::map, map);
        EXPECT_EQ(lighting_background(game.app), light);
    }
}

/// The party on a cell of a map.
struct Backgrounds : testing::Test {
    static constexpr int kWorld = 0, kCave = 14;
    static constexpr int kNothing = -1, kBuilding = 36;
    static constexpr int kOrdinaryGround = 65, kSpecialGround = 45;  // tiles

    TestGame game;
    // Must be declared after `game`, because members are initialised in the order of their
    // declaration and this one starts the game to get its reference.
    GameLib& app = game.start_game(1).app;

    Backgrounds() {
        // With -1, the story has chosen no background, so the location decides until a test sets
        // another value.
        app.scr_btl_field = -1;
        // Positions are finer than cells: this point lies 5 units inside the cell (10, 20), the
        // one that background_at fills.
        app.gchr_x[app.plyIdx] = 10 * kCellSize + 5;
        app.gchr_y[app.plyIdx] = 20 * kCellSize + 5;
    }
    /// Returns the background of a battle on a map, with this object and ground on the party's
    /// cell.
    int background_at(int map, int object, int ground) {
        // These bits share the map's value with the number of the ground and must not affect the
        // choice. Ground 45, for example, is stored as 0x3002D and has to be recognised as 45.
        constexpr int kOtherBits = 0x30000;
        set(app, saved::map, map);
        app.map_ex_data[10][20] = static_cast<std::int16_t>(object);
        app.map_data_put[10][20] = ground | kOtherBits;
        return BtlMapIdxGet(app);
    }
};

TEST_F(Backgrounds, DependOnTheLocation) {
    EXPECT_EQ(background_at(kCave, kNothing, 0), 5);
    EXPECT_EQ(background_at(kWorld, kBuilding, 35), 13);
    EXPECT_EQ(background_at(kWorld, kNothing, kSpecialGround), 2);
    EXPECT_EQ(background_at(kWorld, kNothing, kOrdinaryGround), 1);
    set(app, saved::vehicle_state, 1);
    // The object and ground are the same as for background 13 above, so the vehicle takes
    // precedence over what is on the cell.
    EXPECT_EQ(background_at(kWorld, kBuilding, 35), 3) << "the party is at sea";
}

TEST_F(Backgrounds, CanBeChosenByTheStory) {
    constexpr int kChosen = 7, kUsual = 2;
    // The cell is the same for each call, so different results come only from the saved state of
    // the story.
    const auto background = [&] { return background_at(kWorld, kNothing, kSpecialGround); };
    app.scr_btl_field = kChosen;
    set(app, saved::requested_feature, feature::battle);
    set(app, saved::feature_request_state, feature_state::finished);
    // The chosen background stays at 7 for the whole test. It counts for a requested battle that
    // has finished and for a losable battle that is running, but not for a losable battle in the
    // state `none`.
    EXPECT_EQ(background(), kChosen);
    set(app, saved::requested_feature, feature::losable_battle);
    set(app, saved::feature_request_state, feature_state::none);
    EXPECT_EQ(background(), kUsual) << "the story chose a background only for its own battle";
    set(app, saved::feature_request_state, feature_state::running);
    EXPECT_EQ(background(), kChosen);
    set(app, saved::monster_group, 300);
    // The losable battle is still running with its chosen background, but monster group 300 takes
    // precedence, so the cave gives its usual 5.
    EXPECT_EQ(background_at(kCave, kNothing, 0), 5)
        << "this battle always takes place at the party's location";
}

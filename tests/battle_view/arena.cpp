/*
 * Sets up a battle with fixed battlers on fixed areas and draws it frame by frame, so that tests
 * can compare pictures. The constructor starts the game before it connects the view and places the
 * battlers, since placing them needs a running game. Images of the stage are loaded separately, by
 * the tests that need them. From then on each frame moves the models, advances the animations and
 * draws, in that order.
 */
#include "battle_view/arena.h"

#include "battle/flow/start.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/background.h"
#include "battle/view/frame.h"
#include "battle/view/model_tweens.h"
#include "battle/view/models.h"
#include "battle/view/stage_callbacks.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "effects/screen_effects.h"
#include "party/roster.h"
#include "render/images.h"
#include "render/models.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {

void place_party(GameLib& app) {
    // The order matters: battler idx stands on kAreas[idx], so even numbers are in front and odd
    // ones behind.
    constexpr int kAreas[6] = {0, 7, 2, 9, 4, 11};  // front and middle row in turn
    for (int idx = 0; idx < 6; ++idx) {
        const Vec3 position = GetBtlchrPosData(app, kAreas[idx]);
        app.btl_chr_area[idx] = static_cast<std::int16_t>(kAreas[idx]);
        app.btl_chr_pos_dat[idx] = {position.x, position.y, position.z, -14, 5, 0};
        app.btl_chr_scale[idx] = {4, 4, 1};
        BtlPlyObjLoad(app, idx);
    }
}

void place_enemies(GameLib& app) {
    struct Enemy {
        std::int16_t model, texture, area;
    };
    constexpr Enemy kEnemies[] = {{3, 0, 18}, {1, 2, 20}, {12, 0, 24}};
    // Enemies come right after the six party members in all battler arrays.
    int idx = RenderedBattle::kFirstEnemy;
    for (const Enemy& enemy : kEnemies) {
        app.btl_chr_img_no[idx] = enemy.model;
        app.btl_chr_col_no[idx] = enemy.texture;
        app.btl_chr_area[idx] = enemy.area;
        app.btl_chr_scale[idx] = {4, 4, 1};
        // Model, texture, area and scale of this battler are filled in before its object is
        // loaded.
        BtlEmyObjLoad(app, idx++, enemy.area);
    }
    AllUpdateEnemyHPOffset(app);
}

}  // namespace

void place_battlers(GameLib& app) {
    // A fixed seed makes random choices repeat from run to run, which reference pictures depend
    // on.
    set_seed(app, RandomStream::game, 1);
    hen_player_reset(app);
    // Comes before the assignments below, so that it can't undo them.
    BtlInit(app);
    set(app, saved::option_battle_effects, 1);
    app.player_max = 6;
    app.btl_ply_max = RenderedBattle::kFirstEnemy;
    app.btl_chr_max = RenderedBattle::kFirstEnemy + 3;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        // Current, displayed and maximum HP all start at 1000. The damage tests calculate with
        // this number.
        app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx] = 1000;
        app.btl_chr_alpha[idx] = 100;
        app.btl_chr_alpha_now[idx] = 1;
    }
    place_party(app);
    place_enemies(app);
    BtlCameraSet(app, 0);
}

void load_stage_images(GameLib& app) {
    Btl3DMapLoad(app, 1, 0);
    // Tests find the picture of an icon at 262 plus its number, so both must use the same start.
    image_ptn_set_name_png(app, "set", 44, "sys01_ptn", 262, 6);
    char_font_set(app, kMainSheet | kSystemSheets);
}

RenderedBattle::RenderedBattle() {
    TestGame::start_game(6);
    screen_effects_init(app);
    connect_battle_view(sys);
    place_battlers(app);
}

// Draws every frame but returns only the last. With 0 frames the image stays empty.
rt::Image RenderedBattle::run_frames(int frames) {
    rt::Image frame;
    for (int i = 0; i < frames; ++i) {
        update_model_tweens(app);
        update_battle_animations(app);
        btl_main_draw(app);
        frame = render_frame();
    }
    return frame;
}

// Gives an empty name if the battler's model has no animator.
std::string RenderedBattle::animation_name(int battler) const {
    const rt::Animator* animator = model_animator(app, BtlChrObjIdxGet(app, battler));
    return animator ? animator->state().name : "";
}

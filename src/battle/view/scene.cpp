/*
 * Sets up and tears down what surrounds a battle's models: background, camera, light, bloom and
 * the party's entrance. `load_battle_scene` prepares the images, `open_battle_scene` shows the
 * models and starts the movements, and `leave_battle_scene` undoes this. The two slot lists link
 * the last two steps: slots that are hidden on leaving are activated again on opening, while the
 * others are emptied and have to be filled anew for each battle.
 */
#include "battle/view/scene.h"

#include <span>

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/background.h"
#include "battle/view/battler_icons.h"
#include "battle/view/battlers.h"
#include "battle/view/ground_markers.h"
#include "battle/view/model_tweens.h"
#include "battle/view/models.h"
#include "battle/view/party_positions.h"
#include "common/clear.h"
#include "data/tables/battle_effects.h"
#include "effects/battle_effects.h"
#include "effects/battle_view.h"
#include "effects/bloom.h"
#include "effects/requests.h"
#include "party/roster.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/models.h"
#include "render/textures.h"
#include "runtime/animator.h"
#include "runtime/camera.h"
#include "runtime/scene.h"
#include "runtime/texture.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// A range of model places. Models in `kReusedSlots` are kept between battles, those in
/// `kClearedSlots` are removed.
struct SlotRange {
    // `end` is exclusive: {0, kCharacters} covers the slots 0 to kCharacters - 1, and a single
    // slot needs `end` = `first` + 1.
    int first, end;
};
constexpr SlotRange kReusedSlots[] = {{0, kCharacters},
                                      {model_slot::shadows, model_slot::shadows + kCharacters},
                                      {model_slot::background, model_slot::background + 1}};
// The first and last ranges run across several groups of slots, so they depend on the order of the
// `model_slot` constants. If `shadows` came before `enemies`, the first range would be empty and
// the enemies' models would stay.
constexpr SlotRange kClearedSlots[] = {
    {model_slot::enemies, model_slot::shadows},
    {model_slot::enemy_shadows, model_slot::enemy_shadows + kEnemyBattlers},
    {model_slot::companions, model_slot::companion_shadows + kPartyBattlers}};

template <class Visit>
void for_each_slot(std::span<const SlotRange> ranges, Visit visit) {
    for (const auto& [first, end] : ranges) {
        for (int slot = first; slot < end; ++slot) visit(slot);
    }
}

/// Shows a member who fell in an earlier battle of a chain, lying on the ground from the start.
void show_defeated_member(GameLib& app, int idx) {
    constexpr float kSecondsSinceDefeat = 10;
    constexpr float kNoOffset = 0;
    const auto& [x_scale, y_scale, z_scale] = app.btl_chr_scale[idx];
    BtlObjTransformReset(app, idx, kNoOffset, {x_scale, y_scale, z_scale});
    BtlPlyAnimationSet(app, idx, party_motion::death);
    // Plays the motion again from a point ten seconds in, after the normal call has started it, so
    // that the fall itself isn't seen. Without an animator, this is skipped.
    if (rt::Animator* animator = model_animator(app, BtlChrObjIdxGet(app, idx)))
        animator->play(GDAT::anime_name_tbl[party_motion::death], kSecondsSinceDefeat);
}

/// Makes a party member run in from behind.
void run_in(GameLib& app, int idx) {
    constexpr int kFrames = 20;
    constexpr float kStartOffset = -5;
    constexpr int kNoWait = 0;
    const auto& [x_scale, y_scale, z_scale] = app.btl_chr_scale[idx];
    BtlObjTransformReset(app, idx, kStartOffset, {x_scale, y_scale, z_scale});
    // `home_position` is the place in the rules, so it is converted to the place on the screen. In
    // the middle row at depth 11.45, for example, x changes from about -4.08 to -3.23. The reset
    // above has to come first, because it sets where the run starts.
    BtlObjPositionChgReq(app, idx, displayed_position(home_position(app, idx)), kFrames, kNoWait,
                         Ease::out);
    BtlPlyAnimationSet(app, idx, party_motion::hop);
}

/// Sets whether the previous frame is cleared before a new one is drawn. Some displays show battles
/// correctly only if it isn't cleared.
void set_frame_clearing(GameLib& app, bool clears) {
    using Clear = rt::Camera::Clear;
    constexpr int kSceneLayer = 1;
    rt::Object* camera = layer_camera(app, kSceneLayer);
    // `Clear::depth` keeps the colours of the previous frame and resets only the depth.
    if (camera) camera->get<rt::Camera>()->clear = clears ? Clear::colour : Clear::depth;
}

}  // namespace

bool load_battle_scene(GameLib& app) {
    prepare_background(app);
    constexpr int kDigitsAndIcons = 44, kFirstPattern = 262, kImageSlot = 6;
    image_ptn_set_name_png(app, "set", kDigitsAndIcons, "sys01_ptn", kFirstPattern, kImageSlot);
    return true;  // everything is loaded in a single step
}

void open_battle_scene(GameLib& app) {
    constexpr int kUsualCamera = 0, kSmallPartyCamera = 1, kMinUsualMembers = 5;
    constexpr Vec3 kEnemiesCentre{3, 1, 8};
    const int members = BtlPlayerMaxGet(app);
    // The result -1 means that there is no texture whose filter could be set.
    if (makeTexture_png(app, kEnemyFaceTexture, "monsters") != -1)
        texture_of(app, kEnemyFaceTexture)->set_filter(rt::Filter::smooth);
    load_ground_markers(app);
    for_each_slot(kReusedSlots, [&](int slot) {
        if (rt::Object* model = model_object(app, slot)) model->set_active(true);
    });
    position_enemies(app);
    AllUpdateEnemyHPOffset(app);
    BtlChrAlphaReset(app);
    // Up to four members get the camera for small parties, five or more the usual one.
    BtlCameraSet(app, members < kMinUsualMembers ? kSmallPartyCamera : kUsualCamera);
    BtlBloomOn(app, app.keep_btl_field);
    BtlLightInit(app, lighting_background(app));
    // The option is inverted: when it is set, the previous frame is not cleared.
    set_frame_clearing(app, !get(app, saved::option_battle_camera));
    // Needs the current hit points: members at 0 or below are laid down instead of running in.
    for (int idx = 0; idx < members; ++idx)
        app.btl_chr_hp[idx] > 0 ? run_in(app, idx) : show_defeated_member(app, idx);
    start_opening_shot(app, kEnemiesCentre);
}

void leave_battle_scene(GameLib& app) {
    gameSystem& sys = *app.sys;
    // Slots can be empty, for example those of characters who aren't in the party, hence the null
    // check.
    for_each_slot(kReusedSlots, [&](int slot) {
        if (rt::Object* model = model_object(app, slot)) model->set_active(false);
    });
    for_each_slot(kClearedSlots, [&](int slot) { ObjKeepDataDestroy(app, slot); });
    app.isSTDrawObjLoad.fill(false);
    deleteTexture(app, kEnemyFaceTexture);
    remove_battle_effects(app);
    clear(sys.cam_shake_flg, sys.cam_shake_time, sys.cam_flush_flg);
    end_battle_bloom(app);
    end_stage_light(app);
    set_white_fog_factor(app, 1);
    // Clears again whatever the player's option says, because that option is applied only while a
    // battle is shown.
    set_frame_clearing(app, true);
}

}  // namespace seirinki

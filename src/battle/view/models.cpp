/*
 * Loads the flat models of party members, enemies and companions, and sets their places, sizes,
 * colours and shadows in a battle. A battler index below `btl_ply_max` belongs to the party's
 * side, and the rest up to `btl_chr_max` to the enemies' side. Each loader fills a model slot
 * first and then sets up what depends on the model, such as its material, animation and shadow.
 * Position, rotation and scale are recomputed from the battle state in `GameLib`, so the functions
 * that reset them can be called repeatedly. The screen sizes of enemies are derived from the
 * placed models and therefore have to be updated after placing.
 */
#include "battle/view/models.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/colours.h"
#include "battle/view/enemy_sizes.h"
#include "battle/view/motion_effects.h"
#include "battle/view/party_positions.h"
#include "battle/view/shadows.h"
#include "data/tables/battle_cast.h"
#include "data/tables/enemy_looks.h"
#include "data/tables/items.h"
#include "data/tables/skill_lists.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "render/models.h"
#include "runtime/animator.h"
#include "runtime/material.h"
#include "runtime/renderer.h"
#include "runtime/scene.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kEnemyTextures = 108;  ///< first texture slot of enemies
constexpr Vec2 kPartyShadow{1, 1};
constexpr float kDefaultScale = 4;  ///< scale of models in battles

/// Sets the parameter `time` of a model's animator to the progress of the current motion, from 0 to
/// 1. The conditions of the animator's transitions can use it.
class AnimatorUpdate : public rt::Component {
  protected:
    void animate() override {
        if (auto* animator = object().first<rt::Animator>()) {
            animator->set("time", animator->progress());
        }
    }
};

// Pads numbers below 10 only: 7 becomes "07", and 12 stays "12".
std::string two_digits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

bool is_low_quality(const GameLib& app) { return graphics_quality(app) == GraphicsQuality::low; }

Vec3 party_member_position(const GameLib& app, BattlerIndex battler) {
    return displayed_position(home_position(app, battler));
}

// The table row holds a position and three angles. Only the angles are used here, because the
// position comes from `party_member_position`.
void reset_rotation(GameLib& app, int slot, BattlerIndex battler) {
    const auto& [x, y, z, x_angle, y_angle, z_angle] = app.btl_chr_pos_dat[battler];
    M_postRotate(app, slot, x_angle, y_angle, z_angle);
}

Vec3 battler_scale(const GameLib& app, BattlerIndex battler) {
    const auto& [x, y, z] = app.btl_chr_scale[battler];
    return {x, y, z};
}

/// Moves the model of a companion to its battler's position, and turns it towards the camera.
void place_companion(GameLib& app, int slot, BattlerIndex battler) {
    // A companion on the party's side stands at the battler's home position and takes its angles
    // from the table. On the enemies' side, its place follows from its area instead.
    if (battler < app.btl_ply_max) {
        const Vec3 position = party_member_position(app, battler);
        M_postTranslate2(app, slot, position.x, position.y, position.z);
        reset_rotation(app, slot, battler);
        return;
    }
    constexpr float kTilt = -10;
    const Vec3 position = BtlEmyPositionDataGet(app, battler, app.btl_chr_area[battler]);
    M_postTranslate2(app, slot, position.x, position.y, position.z);
    M_postRotate2(app, slot, kTilt, 0, 0);
}

/// Turns an enemy's figure back towards the camera after its model was turned slightly to the side.
/// Figures are flat, so without this they would look narrower and lean over.
void face_camera(GameLib& app, int slot) {
    rt::Object* model = model_object(app, slot);
    const rt::Object* body = model ? model->find("body") : nullptr;
    if (!body) return;
    rt::Object& figure = *body->parent();
    // Read this before the rotation below, which can swing the body around the origin of the
    // figure.
    const Vec3 body_position = body->world_position();
    // Keeps the model's backward tilt but drops its turn. For the angles -14, -5, 0 that
    // `BtlEmyObjLoad` sets, the figure ends up at about -14, 0, 0.
    figure.set_world_rotation(
        rt::quat_of_euler({rt::euler_of_quat(model->world_rotation()).x, 0, 0}));
    // Shifts the figure by as much as the body has moved, so that the body is back where it was.
    // If the rotation took it from x = 2 to x = 1.8, the figure moves by 0.2.
    figure.set_world_position(figure.world_position() + body_position - body->world_position());
}

// Character 3 gives "chr/cha030".
std::string party_model(CharacterId character) {
    return "chr/cha0" + std::to_string(character) + "0";
}

/// Returns the material that shows a character with the weapon that the character holds. 0 is the
/// usual weapon.
std::string party_material(const GameLib& app, CharacterId character, int weapon) {
    // Character 3 with weapon 2 gives "chr/Materials/cha_030w2", and with weapon 0
    // "chr/Materials/cha_030". In low quality, only the folder differs.
    const std::string folder = is_low_quality(app) ? "chr_low" : "chr";
    return folder + "/Materials/cha_0" + std::to_string(character) + "0" +
           (weapon > 0 ? "w" + std::to_string(weapon) : "");
}

/// Whether an enemy has one of the large images, each of which is drawn for a single part of the
/// story.
bool is_large_image(int image) {
    constexpr int kTallHeight = 200;
    // An image without a row in the table counts as not large. A height of exactly 200 doesn't
    // count as large either.
    return image < enemy_sizes.size() && enemy_sizes[image].height > kTallHeight;
}

/// Returns the factor for an enemy's size. Enemies of the same kind differ a little. In the story,
/// an enemy that faces the party alone is drawn 1.3 times as large if its image is hardly taller
/// than a party member, so that it looks like a match for the whole party.
float size_factor(const GameLib& app, BattlerIndex battler) {
    // The factor has to come out the same on each call, because the model is scaled with it when
    // it is loaded and `UpdateEnemyHPOffset` uses it again later. It therefore depends on the
    // battler index and isn't random.
    constexpr std::array kSizeFactors{1.0f, 0.94f, 1.07f, 0.97f, 1.04f};
    constexpr int kFirstStoryGroup = 150, kTallHeight = 140, kMirrorImage = 32;
    constexpr float kSoloFactor = 1.3f;
    const int image = app.btl_chr_img_no[battler];
    if (is_large_image(image) || image == kMirrorImage) return 1;
    // Count the planned enemies, not the loaded ones. Enemies are loaded one after another, so the
    // first would always seem to be alone.
    const auto enemies =
        std::ranges::count_if(app.now_monster_group_tbl, [](int member) { return member >= 0; });
    // Both conditions are needed: a single planned enemy in a group numbered below 150 keeps its
    // usual factor.
    const bool is_alone = enemies == 1 && get(app, saved::monster_group) >= kFirstStoryGroup;
    if (is_alone && image < enemy_sizes.size() && enemy_sizes[image].height < kTallHeight)
        return kSoloFactor;
    // The factors repeat after five battlers. Battler 7 gets entry 7 % 5 = 2, which is 1.07.
    return kSizeFactors[static_cast<std::size_t>(battler) % kSizeFactors.size()];
}

// Only the width and height vary, since the figures are flat. A negative x stays negative, so a
// mirrored enemy stays mirrored. With a factor of 1.07, a scale of 4 becomes 4.28.
Vec3 enemy_scale(const GameLib& app, BattlerIndex battler) {
    const float size = size_factor(app, battler);
    const auto& [x, y, z] = app.btl_chr_scale[battler];
    return {x * size, y * size, z};
}

/// Returns the row of `emyColerTbl` for the variant of an enemy.
int variant_colour_row(const GameLib& app, BattlerIndex battler, int image) {
    constexpr int kNoVariantRow = 5;
    const int variant =
        app.btl_chr_flg2[battler] & (battler_flag2::large_variant | battler_flag2::rapid_variant);
    // Large images keep the neutral row even if a variant flag is set.
    if (is_large_image(image)) return kNoVariantRow;
    if (!app.battle_flg || !variant || image >= GDAT::btlEmyHeniIdxTbl.size()) return kNoVariantRow;
    enum VariantColumn { large, rapid, large_and_rapid };
    const auto rows = GDAT::btlEmyHeniIdxTbl[image];
    // At least one of the two flags is set here. If `variant` equals neither of them, both are
    // set, which selects the third column.
    if (variant == battler_flag2::large_variant) return rows[large];
    return variant == battler_flag2::rapid_variant ? rows[rapid] : rows[large_and_rapid];
}

// Writes every value of the row, so passing the row for no variant also undoes the look of an
// earlier variant.
void set_variant_colour(GameLib& app, int slot, int row) {
    rt::Object* object = model_object(app, slot);
    if (!object) return;
    const MutationColour colour = GDAT::emyColerTbl[row];
    for (auto* renderer : object->all<rt::MeshRenderer>()) {
        // The face is a separate piece on top of the figure, so its outline would run through the
        // middle of the figure.
        if (renderer->object().name == "face") renderer->overrides.set("_LineAlpha", 0.0f);
        // These values go into the materials, those of the face included. That is why the outline
        // of the face is switched off on its renderer instead.
        for (const auto& material : renderer->materials) {
            if (!material) continue;
            rt::Parameters& values = material->parameters;
            values.set("_DissolveLevel", 0.0f);
            // The table has components from 0 to 255, but the shader value gets fractions: 51
            // becomes 0.2.
            values.set("_OverColor",
                       rt::Vec4(colour.red, colour.green, colour.blue, colour.alpha) / 255.0f);
            values.set("_LineWeight", colour.line_weight);
            values.set("_LineSpeed", colour.line_speed);
            values.set("_LineAlpha", colour.line_alpha);
        }
    }
}

// The character number doubles as the model slot. The component is added after reading the data,
// because it needs the loaded object.
void load_party_model(GameLib& app, CharacterId character) {
    model_data_read(app, character, party_model(character));
    if (rt::Object* model = model_object(app, character)) model->add<AnimatorUpdate>();
    add_motion_effects(app, character);
}

/// Adds a character's shadow if it doesn't exist yet. Otherwise, shows or hides it.
void update_party_shadow(GameLib& app, CharacterId character, int shadow_slot) {
    // A shadow that already exists is kept, so preparing a character for another battle doesn't
    // add a second one. A new one needs the character's model, so load that first.
    if (rt::Object* shadow_model = model_object(app, shadow_slot)) {
        shadow_model->set_active(has_shadows(app));
    } else if (model_object(app, character)) {
        add_shadow(app, {.slot = character,
                         .shadow_slot = shadow_slot,
                         .bone = "body",
                         .size = kPartyShadow,
                         .model = party_model(character)});
    }
}

// Shadow measurements are stored for a scale of 4. The width uses the absolute scale so that it
// stays positive, while the offset keeps the sign so that it changes sides with a mirrored figure.
// At an x scale of -6, a width of 2 becomes 3 and an offset of 1 becomes -1.5.
void add_enemy_shadow(GameLib& app, BattlerIndex battler, float x_scale) {
    const int image = app.btl_chr_img_no[battler];
    const EnemySize size = enemy_sizes[image];
    const float width = size.shadow_width * std::abs(x_scale) / kDefaultScale;
    add_shadow(app, {.slot = BtlChrObjIdxGet(app, battler),
                     .shadow_slot = BtlChrObjIdxGetKage(app, battler),
                     .bone = GDAT::emyKageStalkerBoneName[image],
                     .offset = {size.shadow_offset * x_scale / kDefaultScale, 0},
                     .size = Vec2(width),
                     .model = "mon/mon" + two_digits(image)});
}

}  // namespace

// Three numbers are in use here: the party slot selects the gear, the character number selects the
// model and shadow slots, and the battler index selects the place and opacity. An empty party slot
// has a negative character and is skipped.
void BtlPlyObjLoad(GameLib& app, int party_slot) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0) return;
    const int battler = hen_narabi_idx_get(app, character, party_slot);
    const int shadow_slot = model_slot::shadows + character;

    // Only the loading is skipped for an existing model. All steps below run again, because
    // weapon, animation, place and colour may have changed since the last battle.
    if (!model_object(app, character)) load_party_model(app, character);
    set_model_material(app, character,
                       party_material(app, character, BtlChrWeaponImgIdxGet(app, party_slot)));
    restart_animation(app, character);
    BtlObjAnimationStopAll(app, character);
    update_party_shadow(app, character, shadow_slot);

    constexpr float kNoOffset = 0;
    BtlObjTransformReset(app, battler, kNoOffset, {kDefaultScale, kDefaultScale, 1});
    g3d_col_set(app, character, {1, 1, 1, 1});
    g3d_col_set(app, shadow_slot, {1, 1, 1, 1});
    app.btl_chr_alpha_now[battler] = 1;
    // The material above already shows the weapon. This also passes its number to the animator.
    BtlChrWeaponIdxSet(app, party_slot);
}

// `enemy_index` counts from 0 within the enemies, so the battler index is `btl_ply_max` higher. If
// no model results, the function stops before anything is attached.
void load_enemy_model(GameLib& app, int enemy_index, int image, int colour) {
    const int slot = model_slot::enemies + enemy_index;
    model_data_read(app, slot, "mon/mon" + two_digits(image));
    rt::Object* model = model_object(app, slot);
    if (!model) return;
    model->add<AnimatorUpdate>();
    add_motion_effects(app, slot);
    // Each enemy has its own texture slot, so two enemies with the same image can differ in
    // colour. Index 2 uses slot 110, and image 7 with colour 2 reads "mon/texture/mon07p2".
    makeTexture_png_sub(app, slot, kEnemyTextures + enemy_index,
                        "mon/texture/mon" + two_digits(image) + "p" + std::to_string(colour));
    restart_animation(app, slot);
    set_variant_colour(app, slot, variant_colour_row(app, app.btl_ply_max + enemy_index, image));
}

void BtlEmyObjLoad(GameLib& app, BattlerIndex battler, BattleArea area) {
    const int enemy_index = battler - app.btl_ply_max;
    const int slot = model_slot::enemies + enemy_index;
    // Remove the shadow of the previous enemy in this place.
    ObjKeepDataDestroy(app, BtlChrObjIdxGetKage(app, battler));
    load_enemy_model(app, enemy_index, app.btl_chr_img_no[battler], app.btl_chr_col_no[battler]);

    const Vec3 position = BtlEmyPositionDataGet(app, battler, area);
    M_postTranslate2(app, slot, position.x, position.y, position.z);
    constexpr float kTilt = -14, kTurn = -5;  // leans back a little and faces the party
    M_postRotate2(app, slot, kTilt, kTurn, 0);
    const Vec3 scale = enemy_scale(app, battler);
    M_postScale(app, slot, scale.x, scale.y, scale.z);
    // Has to follow the rotation above, because it reads the model's world rotation to find the
    // tilt that the figure keeps.
    face_camera(app, slot);

    if (model_object(app, slot)) add_enemy_shadow(app, battler, scale.x);
    // Applies the current opacity together with the colour, so set `btl_chr_alpha_now` before
    // loading, as `reload_enemy` does.
    const auto& [red, green, blue] = app.btl_chr_col[battler];
    g3d_col_set_chr_sub(app, battler, {red, green, blue, app.btl_chr_alpha_now[battler]});
}

// Battlers whose area lies below the enemy areas are left untouched.
void reload_enemy(GameLib& app, BattlerIndex battler) {
    const int area = app.btl_chr_area[battler];
    if (area < kFirstEnemyArea) return;
    // The same full opacity in two units: percent here, and a fraction from 0 to 1 in the next
    // line.
    app.btl_chr_alpha[battler] = 100;
    app.btl_chr_alpha_now[battler] = 1;
    BtlEmyObjLoad(app, battler, area);
    // Comes last, because it measures the depth of the new model at its new place.
    UpdateEnemyHPOffset(app, battler);
}

void BtlHitogataModelLoad(GameLib& app, BattlerIndex battler, int kind) {
    const int slot = BtlChrObjIdxGet(app, battler);
    model_data_read(app, slot,
                    (is_low_quality(app) ? "hitogata_low/hitogata" : "hitogata/hitogata") +
                        two_digits(GDAT::hitogataModelIdxTbl[kind]));
    rt::Object* model = model_object(app, slot);
    if (!model) return;
    model->add<AnimatorUpdate>();
    set_model_material(app, slot,
                       "hitogata/Materials/hitogata" + two_digits(GDAT::hitogataModelIdxTbl[kind]));
    restart_animation(app, slot);

    // The table gives the size in percent of the default scale: 80 becomes 80 * 4 / 100 = 3.2.
    // Mirrored kinds get the width -3.2, which flips the figure.
    const float size = static_cast<float>(GDAT::hitogataSizeTbl[kind]) * kDefaultScale / 100;
    const bool is_mirrored = GDAT::hanten_otomo_model_tbl.contains(kind);
    const float width = is_mirrored ? -size : size;
    // Keeps the final scale, including the sign for mirroring, in the battle state.
    app.btl_nakama_scale[battler] = {width, size, 1};
    M_postScale(app, slot, width, size, 1);
    place_companion(app, slot, battler);

    const auto offset = GDAT::hitogataKageOfs[kind];
    add_shadow(app, {.slot = slot,
                     .shadow_slot = BtlChrObjIdxGetKage(app, battler),
                     .bone = "body",
                     .offset = {offset[0], offset[1]},
                     .size = kPartyShadow});
    g3d_col_set(app, slot, {1, 1, 1, 1});
}

// Recolours the loaded model without reloading it. The row follows from the current flags, so
// change those first.
void apply_variant_colour(GameLib& app, BattlerIndex battler) {
    const int slot = BtlChrObjIdxGet(app, battler);
    set_variant_colour(app, slot, variant_colour_row(app, battler, app.btl_chr_img_no[battler]));
}

// Sets absolute values based on the home position, so repeated calls don't add up their offsets.
void BtlObjTransformReset(GameLib& app, BattlerIndex battler, float x_offset, const Vec3& scale) {
    const int slot = BtlChrObjIdxGet(app, battler);
    const Vec3 position = party_member_position(app, battler);
    M_postTranslate2(app, slot, position.x + x_offset, position.y, position.z);
    reset_rotation(app, slot, battler);
    // A battler with `btl_chr_vector` set is mirrored here. Pass a positive x scale, since a
    // negative one would cancel the mirroring.
    M_postScale(app, slot, app.btl_chr_vector[battler] ? -scale.x : scale.x, scale.y, scale.z);
}

void position_enemies(GameLib& app) {
    constexpr float kDefeatedHeight = 7;  // moves fallen enemies out of the screen
    if (is_instant_win(app)) return;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const int area = app.btl_chr_area[idx];
        if (area < kFirstEnemyArea) continue;
        Vec3 position = BtlEmyPositionDataGet(app, idx, area);
        // The height is added to a freshly computed place, so it doesn't accumulate, and an enemy
        // with HP again returns to its normal place on the next call.
        if (app.btl_chr_hp[idx] < 1) position.y += kDefeatedHeight;
        M_postTranslate2(app, BtlChrObjIdxGet(app, idx), position.x, position.y, position.z);
    }
}

void BtlChrPositionReset(GameLib& app) {
    const int members = app.btl_ply_max - app.btl_ply_kara_num;
    // While an effect runs outside of an enemy's turn, the loop end is 0, so the party's side
    // stays where it is. Enemies are still placed.
    const bool is_party_effect_running = app.battle_efe_idx != -1 && !IsBtlEmyActionTurn(app);
    const int end = is_party_effect_running ? 0 : int{app.btl_ply_max};
    for (int idx = 0; idx < end; ++idx) {
        constexpr float kNoOffset = 0;
        // The last `btl_ply_kara_num` places of the party's side count only while their battler
        // has HP. With 8 places and 2 of these, battlers 0 to 5 always count, and 6 and 7 only
        // with HP.
        const bool is_present = idx < members || app.btl_chr_hp[idx] > 0;
        // Battlers with an opacity of 0 aren't moved.
        if (is_present && app.btl_chr_alpha[idx])
            BtlObjTransformReset(app, idx, kNoOffset, battler_scale(app, idx));
    }
    position_enemies(app);
}

int BtlChrWeaponImgIdxGet(const GameLib& app, int party_slot) {
    constexpr int kFirstWeapon = 66;
    const int style = app.btl_now_style_idx[party_slot];
    const int weapon =
        GetNowUseSoubiID(app, GetCharaID(app, party_slot), equip_slot::weapon, style);
    // Weapon 70 uses row 4. Numbers of 66 and below, such as 0, all end up at row 0 and so never
    // give a negative index.
    return GDAT::btlWeponImgTbl[std::max(weapon - kFirstWeapon, 0)].image;
}

// Does nothing if the character has no animator, for example because its model isn't loaded.
void BtlChrWeaponIdxSet(GameLib& app, int party_slot) {
    if (rt::Animator* animator = model_animator(app, GetCharaID(app, party_slot))) {
        animator->set("weapon", BtlChrWeaponImgIdxGet(app, party_slot));
    }
}

// Call this after placing the enemy, because its depth affects the result. If the image has no row
// in the size table, the previous values remain.
void UpdateEnemyHPOffset(GameLib& app, BattlerIndex battler) {
    constexpr float kCameraDepth = 46.3f, kDefaultDistance = 36.6f;
    const int image = app.btl_chr_img_no[battler];
    if (image < 0 || image >= enemy_sizes.size()) return;
    const EnemySize size = enemy_sizes[image];
    // Use the depth of the feet, because large enemies have them closer to the camera.
    const rt::Object* feet = ObjBoneTransGet(app, BtlChrObjIdxGet(app, battler), "shadow");
    // Without the bone, the depth of the enemy's area serves as a substitute.
    const float depth = feet ? feet->world_position().z
                             : BtlEmyPositionDataGet(app, battler, app.btl_chr_area[battler]).z;
    const float scale = std::abs(enemy_scale(app, battler).y) / kDefaultScale;
    // Apparent size is inversely proportional to the distance from the camera. At the default
    // scale and a depth of 9.7, the distance is 36.6 and the zoom is 1. At a depth of 28, the
    // distance is 18.3, so the zoom is 2 and 100 pixels become 200.
    const float zoom = scale * kDefaultDistance / (kCameraDepth - depth);
    const auto to_screen_size = [&](int pixels) {
        return static_cast<std::int16_t>(static_cast<float>(pixels) * zoom);
    };
    app.btl_chr_width[battler] = to_screen_size(size.width);
    // The height also serves as `btl_chr_dam_posY`, so the two change together.
    app.btl_chr_height[battler] = app.btl_chr_dam_posY[battler] = to_screen_size(size.height);
    app.btl_chr_pos_ofs_x[battler] = to_screen_size(size.centre_offset);
}

// Call this after `position_enemies` if places have changed, since the sizes depend on the depth
// of each enemy.
void AllUpdateEnemyHPOffset(GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) UpdateEnemyHPOffset(app, idx);
}

}  // namespace seirinki

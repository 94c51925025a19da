/*
 * Keeps the loaded 3D models in the numbered slots of the render state and changes their place,
 * material and colour. Loading clones a model's root object into the scene on the hidden layer,
 * where it stays until something moves it to a visible one. The other calls look the slot up first
 * and do nothing, or return null, if it holds no object. Removal is either immediate or a mark
 * that the next sweep of the slots acts on.
 */
#include "render/models.h"

#include <algorithm>
#include <string>

#include "render/render_state.h"
#include "render/textures.h"
#include "runtime/animator.h"
#include "runtime/material.h"
#include "runtime/model.h"
#include "runtime/renderer.h"
#include "runtime/resources.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Also false while the render state doesn't exist, so calls made before drawing is set up are
// ignored instead of following a null pointer.
bool is_model_slot(const GameLib& app, int slot) {
    return app.sys->draw && slot >= 0 && slot < kModelSlots;
}

// A slot counts as loaded only if it has an object, so one whose model wasn't found is treated as
// empty.
ModelSlot* loaded_model(const GameLib& app, int slot) {
    if (!is_model_slot(app, slot)) return nullptr;
    ModelSlot& entry = app.sys->draw->models[slot];
    return entry.object ? &entry : nullptr;
}

/// Returns the slot that contains the picture with this name. If there is none, loads the picture
/// into the slot `fallback_slot`.
int find_or_load_picture(GameLib& app, const std::string& name, int fallback_slot) {
    auto& names = app.sys->keep_read_tex_name;
    for (int slot = 0; slot < kTextureSlots; ++slot) {
        if (names[slot] == name) return slot;
    }
    set_texture(app, fallback_slot, app.sys->draw->resources->texture("models/" + name));
    // The name is noted only after a successful load. Otherwise the search above would later
    // report a picture that isn't there.
    if (app.sys->isTexLoadSuccess[fallback_slot]) names[fallback_slot] = name;
    return fallback_slot;
}

}  // namespace

void model_data_read(GameLib& app, int slot, std::string_view name) {
    if (!is_model_slot(app, slot)) return;
    // Freeing the old model first also drops its removal mark, so a slot that is marked and then
    // reloaded keeps its new model. If the new model doesn't exist, the slot stays empty.
    ObjKeepDataDestroy(app, slot);
    RenderState& render_state = *app.sys->draw;
    ModelSlot& entry = render_state.models[slot];
    entry = {};
    entry.model = render_state.resources->model("models/" + std::string(name));
    if (!entry.model) return;
    entry.object = render_state.scene->clone(entry.model->root());
    entry.object->set_layer_recursively(kHiddenLayer);
    app.sys->gsys.isCobj3dLoad[slot] = true;
}

void deleteSceneObjectRec(GameLib& app, int slot) {
    // The object and its load flag stay as they are until `release_marked_objects` runs, so the
    // model can still be used until then.
    if (ModelSlot* entry = loaded_model(app, slot)) entry->pending_removal = true;
}

void ObjKeepDataDestroy(GameLib& app, int slot) {
    ModelSlot* entry = loaded_model(app, slot);
    if (!entry) return;
    // The object must be destroyed before the entry is reset, because the entry holds the
    // reference to it.
    entry->object->destroy();
    *entry = {};
    app.sys->gsys.isCobj3dLoad[slot] = false;
    app.sys->gsys.cobj_ply_motion_name[slot].clear();
}

void release_marked_objects(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (!sys.draw) return;
    for (int slot = 0; slot < kModelSlots; ++slot) {
        if (sys.draw->models[slot].pending_removal) ObjKeepDataDestroy(app, slot);
    }
    for (int slot = 0; slot < kTextureSlots; ++slot) {
        if (sys.cobj_tex_del_flg[slot]) deleteTexture(app, slot);
    }
}

rt::Object* model_object(const GameLib& app, int slot) {
    const ModelSlot* entry = loaded_model(app, slot);
    return entry ? entry->object.get() : nullptr;
}

rt::Animator* model_animator(const GameLib& app, int slot) {
    rt::Object* object = model_object(app, slot);
    return object ? object->first<rt::Animator>() : nullptr;
}

rt::Object* ObjBoneTransGet(const GameLib& app, int slot, std::string_view name) {
    rt::Object* object = model_object(app, slot);
    return object ? object->find(name) : nullptr;
}

void set_model_material(GameLib& app, int slot, std::string_view name) {
    rt::Object* object = model_object(app, slot);
    if (!object) return;
    const auto shared_material = app.sys->draw->resources->material("models/" + std::string(name));
    if (!shared_material) return;
    // The copy keeps later changes, such as a new texture, away from other models that use the
    // same material. All renderers of this model share the one copy, so a change made through one
    // of them shows on all.
    const auto model_material = std::make_shared<rt::Material>(*shared_material);
    for (auto* renderer : object->all<rt::MeshRenderer>()) {
        std::ranges::fill(renderer->materials, model_material);
    }
}

void makeTexture_png_sub(GameLib& app, int slot, int tex_idx, std::string_view tex_name) {
    rt::Object* object = model_object(app, slot);
    if (!object || tex_idx < 0 || tex_idx >= kTextureSlots) return;
    // Each enemy has a material for high quality (mon_00, mon_01 …) and another one (mon_30 …).
    const bool is_high_quality = graphics_quality(app) == GraphicsQuality::high;
    // The enemy's position among the enemy slots selects its material: the fifth slot gives 4, and
    // so mon_04 in high quality or mon_34 otherwise.
    const std::string enemy = std::to_string(slot - model_slot::enemies);
    // This has to come before the texture is set, because it replaces the materials and a texture
    // set earlier would be lost with them.
    set_model_material(app, slot,
                       (is_high_quality ? "mon/Materials/mon_0" : "mon/Materials/mon_3") + enemy);
    const auto* renderer = object->first<rt::MeshRenderer>();
    if (!renderer || renderer->materials.empty() || !renderer->materials[0]) return;
    renderer->materials[0]->set_texture(
        texture_of(app, find_or_load_picture(app, std::string(tex_name), tex_idx)));
}

void M_postTranslate2(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) object->set_position({x, y, z});
}

void M_postRotate(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) {
        object->set_world_rotation(rt::quat_of_euler({x, y, z}));
    }
}

// Turns add up: two calls with y = 10 rotate the model by 20 degrees, while repeating
// `M_postRotate` with the same angles changes nothing.
void M_postRotate2(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) object->turn({x, y, z});
}

void M_postScale(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) object->set_scale({x, y, z});
}

void g3d_col_set(GameLib& app, int slot, const Colour& col) {
    ModelSlot* entry = loaded_model(app, slot);
    // An unchanged colour is skipped, which saves visiting all renderers when the same colour is
    // set again and again.
    if (!entry || entry->colour == col) return;
    entry->colour = col;
    for (auto* renderer : entry->object->all<rt::MeshRenderer>()) {
        // The base colour is read from the first material and the product goes into the renderer's
        // overrides, so the material keeps its own value and tints don't pile up. A base of 0.5
        // tinted by one half gives 0.25, and a later full tint gives 0.5 again. Set the model's
        // material before its colour, since the base is read at this moment.
        const rt::Colour base = renderer->materials.empty() || !renderer->materials[0]
                                    ? rt::Colour{}
                                    : renderer->materials[0]->parameters.colour("_Color");
        renderer->overrides.set("_Color", base * to_rt_colour(col));
    }
}

}  // namespace seirinki

#include "render/models.h"

#include <algorithm>
#include <string>

#include "render/draw_work.h"
#include "render/textures.h"
#include "runtime/animator.h"
#include "runtime/material.h"
#include "runtime/model.h"
#include "runtime/renderer.h"
#include "runtime/resources.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

bool is_place(const GameLib& app, int slot) {
    return app.sys->draw && slot >= 0 && slot < kModelPlaces;
}

ModelPlace* place_of(const GameLib& app, int slot) {
    if (!is_place(app, slot)) return nullptr;
    ModelPlace& place = app.sys->draw->models[slot];
    return place.object ? &place : nullptr;
}

/// Returns the slot that contains the picture with this name. If there is none, loads the picture
/// into the slot `otherwise`.
int slot_of_picture(GameLib& app, const std::string& name, int otherwise) {
    auto& names = app.sys->keep_read_tex_name;
    for (int slot = 0; slot < kTextureSlots; ++slot) {
        if (names[slot] == name) return slot;
    }
    set_texture(app, otherwise, app.sys->draw->resources->texture("models/" + name));
    if (app.sys->isTexLoadSuccess[otherwise]) names[otherwise] = name;
    return otherwise;
}

}  // namespace

void model_data_read(GameLib& app, int slot, std::string_view name) {
    if (!is_place(app, slot)) return;
    ObjKeepDataDestroy(app, slot);
    DrawWork& work = *app.sys->draw;
    ModelPlace& place = work.models[slot];
    place = {};
    place.model = work.resources->model("models/" + std::string(name));
    if (!place.model) return;
    place.object = work.scene->clone(place.model->root());
    place.object->set_layer_of_all(kHiddenLayer);
    app.sys->gsys.isCobj3dLoad[slot] = true;
}

void deleteSceneObjectRec(GameLib& app, int slot) {
    if (ModelPlace* place = place_of(app, slot)) place->doomed = true;
}

void ObjKeepDataDestroy(GameLib& app, int slot) {
    ModelPlace* place = place_of(app, slot);
    if (!place) return;
    place->object->destroy();
    *place = {};
    app.sys->gsys.isCobj3dLoad[slot] = false;
    app.sys->gsys.cobj_ply_motion_name[slot].clear();
}

void release_marked_objects(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (!sys.draw) return;
    for (int slot = 0; slot < kModelPlaces; ++slot) {
        if (sys.draw->models[slot].doomed) ObjKeepDataDestroy(app, slot);
    }
    for (int slot = 0; slot < kTextureSlots; ++slot) {
        if (sys.cobj_tex_del_flg[slot]) deleteTexture(app, slot);
    }
}

rt::Object* model_object(const GameLib& app, int slot) {
    const ModelPlace* place = place_of(app, slot);
    return place ? place->object.get() : nullptr;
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
    const auto shared = app.sys->draw->resources->material("models/" + std::string(name));
    if (!shared) return;
    const auto own = std::make_shared<rt::Material>(*shared);
    for (auto* renderer : object->all<rt::MeshRenderer>()) {
        std::ranges::fill(renderer->materials, own);
    }
}

void makeTexture_png_sub(GameLib& app, int slot, int tex_idx, std::string_view tex_name) {
    rt::Object* object = model_object(app, slot);
    if (!object || tex_idx < 0 || tex_idx >= kTextureSlots) return;
    const bool high = picture_quality(app) == PictureQuality::high;
    set_model_material(app, slot,
                       (high ? "mon/Materials/mon_0" : "mon/Materials/mon_3") +
                           std::to_string(slot - model_place::enemies));
    const auto* renderer = object->first<rt::MeshRenderer>();
    if (!renderer || renderer->materials.empty() || !renderer->materials[0]) return;
    renderer->materials[0]->set_texture(
        texture_of(app, slot_of_picture(app, std::string(tex_name), tex_idx)));
}

void M_postTranslate2(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) object->set_position({x, y, z});
}

void M_postRotate(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) {
        object->set_world_rotation(rt::quat_of_euler({x, y, z}));
    }
}

void M_postRotate2(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) object->turn({x, y, z});
}

void M_postScale(GameLib& app, int slot, float x, float y, float z) {
    if (rt::Object* object = model_object(app, slot)) object->set_scale({x, y, z});
}

void g3d_col_set(GameLib& app, int slot, const Colour& col) {
    ModelPlace* place = place_of(app, slot);
    if (!place || place->colour == col) return;
    place->colour = col;
    for (auto* renderer : place->object->all<rt::MeshRenderer>()) {
        const rt::Colour base = renderer->materials.empty() || !renderer->materials[0]
                                    ? rt::Colour{}
                                    : renderer->materials[0]->parameters.colour("_Color");
        renderer->own.set("_Color", base * shade(col));
    }
}

}  // namespace seirinki

/*
 * Keeps a glowing particle object for a character slot and fades its opacity. The object's id in
 * `gchr_efe_obj` links the slot to its `Aura` component; an id that the scene no longer finds
 * counts as no aura. `change_aura` creates the object if needed, and `move_aura` then has to be
 * called in each frame to keep it visible. The fade advances in `show_at`, so it stands still
 * while the character isn't drawn.
 */
#include "effects/auras.h"

#include <algorithm>
#include <utility>

#include "data/tables/numbers.h"
#include "effects/effect_book.h"
#include "effects/effect_state.h"
#include "effects/requests.h"
#include "render/layers.h"
#include "runtime/particles.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

class Aura : public rt::Component {
  public:
    // Starts from the opacity reached so far, so interrupting a fade causes no jump.
    void change(const AuraChange& change) {
        from_ = opacity_;
        to_ = change.opacity;
        frames_ = std::max(change.frames, 0);
        elapsed_frames_ = 0;
        // `show_at` skips the fade when there are no frames, so the opacity has to be set here.
        if (frames_ == 0) opacity_ = to_;
        const bool keeps_colour = change.colour < 0 || change.colour >= GDAT::efe_color_tbl.size();
        if (keeps_colour) return;
        const auto row = GDAT::efe_color_tbl[change.colour];
        colour_ = {row.red, row.green, row.blue, row.alpha};
    }
    /// Shows the aura in this frame, and advances its change by one frame.
    void show_at(Vec2 at) {
        constexpr float kDepth = 800;
        object().set_position({at, kDepth});
        object().set_active(true);
        is_drawn_ = true;
        if (elapsed_frames_ < frames_) {
            // Counting before the division makes the last step land on the target: from 0 to 1 in
            // 4 frames gives 0.25, 0.5, 0.75 and 1.
            ++elapsed_frames_;
            const float progress =
                static_cast<float>(elapsed_frames_) / static_cast<float>(frames_);
            opacity_ = from_ + (to_ - from_) * progress;
        }
        rt::Colour colour = colour_;
        // Scales a copy, because `colour_` must keep its own alpha for the next frame.
        colour.a *= opacity_;
        for (auto* particles : object().all<rt::Particles>())
            particles->overrides.set("_Color", colour);
    }

  protected:
    void late_update() override {
        if (!is_drawn_) object().set_active(false);
        is_drawn_ = false;  // until `show_at` is called in the next frame
    }

  private:
    rt::Colour colour_;
    float opacity_ = 0, from_ = 0, to_ = 0;
    int frames_ = 0, elapsed_frames_ = 0;
    // Starts as true, so that the first `late_update` doesn't hide a new aura before `show_at` is
    // called.
    bool is_drawn_ = true;
};

Aura* aura_of(GameLib& app, int num) {
    // A negative number turns into a huge slot, which the size check below rejects.
    const auto slot = static_cast<std::size_t>(num);
    const rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera || slot >= app.gchr_efe_obj.size() || app.gchr_efe_obj[slot] == ObjectRef{})
        return nullptr;
    const rt::Object* object = camera->scene().find(app.gchr_efe_obj[slot]);
    return object ? object->get<Aura>() : nullptr;
}

Aura* create_aura(GameLib& app, int num) {
    const auto slot = static_cast<std::size_t>(num);
    EffectLibrary* library = effect_library(app);
    if (!library || slot >= app.gchr_efe_obj.size()) return nullptr;
    rt::Object* object =
        efe_particle_set_sub(app, library->id_of("aura"), Vec3(0), {.is_2d = true});
    if (!object) return nullptr;
    // The current layer may be a different one while the map is loading.
    object->set_layer_recursively(kMapLayer);
    app.gchr_efe_obj[slot] = object->id();
    return &object->add<Aura>();
}

}  // namespace

void change_aura(GameLib& app, int num, const AuraChange& change) {
    Aura* aura = aura_of(app, num);
    if (!aura) aura = create_aura(app, num);
    if (aura) aura->change(change);
}

void move_aura(GameLib& app, int num, Vec2 at) {
    if (Aura* aura = aura_of(app, num)) aura->show_at(at);
}

void remove_aura(GameLib& app, int num) {
    const auto slot = static_cast<std::size_t>(num);
    if (slot >= app.gchr_efe_obj.size()) return;
    if (const Aura* aura = aura_of(app, num)) aura->object().destroy();
    // Cleared even if the object is already gone, so that no stale id stays behind.
    app.gchr_efe_obj[slot] = {};
}

void remove_auras(GameLib& app) {
    for (int num = 0; num < std::ssize(app.gchr_efe_obj); ++num) remove_aura(app, num);
}

}  // namespace seirinki

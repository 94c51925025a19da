/*
 * Applies the Japanese or English variant of a text, glyph style, particle material or pair of
 * objects. `start` reads the language flag and hands it to the subclass; a later change of the
 * flag takes effect only through `SetJPN` or `SetENG`.
 */
#include "ui/framework/language_setters.h"

#include "runtime/particles.h"
#include "runtime/ui/text.h"
#include "state/game_system.h"

namespace seirinki::XdGUI {

void LanguageSetter::start() { apply_language(app_->sys->japan); }

void TextSetter::apply_language(bool japan) {
    if (auto* text = object().get<rt::ui::Text>()) text->text = japan ? JPN : ENG;
}

void TextEffectMaterialSetter::apply_language(bool japan) {
    if (auto* text = object().get<rt::ui::Text>()) text->glyph_style = japan ? JPN : ENG;
}

void ParticleMaterialSetter::apply_language(bool japan) {
    if (auto* particles = object().get<rt::Particles>()) particles->material = japan ? JPN : ENG;
}

void SceneObjectActiveSetter::apply_language(bool japan) {
    if (JPN) JPN->set_active(japan);
    if (ENG) ENG->set_active(!japan);
}

// Both handles are remapped for a clone; otherwise the copy would switch the objects of the
// original.
void SceneObjectActiveSetter::relink(const rt::CloneMap& clones) {
    clones.remap(JPN);
    clones.remap(ENG);
}

}  // namespace seirinki::XdGUI

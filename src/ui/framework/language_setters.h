#pragma once

#include <memory>
#include <string>

#include "runtime/scene.h"
#include "runtime/text/glyph_style.h"

namespace rt {
class Material;
}

namespace seirinki {
struct GameLib;
}

/// Components of templates that store one variant per language. When the object appears for the
/// first time, they apply the variant for the language of the game.
namespace seirinki::XdGUI {

class LanguageSetter : public rt::Component {
  public:
    explicit LanguageSetter(GameLib& app) : app_(&app) {}

    void SetJPN() { apply_language(true); }
    void SetENG() { apply_language(false); }

  protected:
    virtual void apply_language(bool japan) = 0;

  private:
    void start() final;

    GameLib* app_;
};

/// Selects the wording of a text.
class TextSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    std::string JPN, ENG;

  private:
    void apply_language(bool japan) override;
};

/// Selects how the letters of a text are drawn.
class TextEffectMaterialSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    rt::GlyphStyle JPN, ENG;

  private:
    void apply_language(bool japan) override;
};

/// Selects the material of particles.
class ParticleMaterialSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    std::shared_ptr<rt::Material> JPN, ENG;

  private:
    void apply_language(bool japan) override;
};

/// Shows one of two objects and hides the other.
class SceneObjectActiveSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    rt::Handle<rt::Object> JPN, ENG;

  private:
    void apply_language(bool japan) override;
    void relink(const rt::CloneMap& clones) override;
};

}  // namespace seirinki::XdGUI

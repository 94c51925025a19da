#pragma once

#include <memory>
#include <string>

#include "runtime/scene.h"
#include "runtime/text/ink.h"

namespace rt {
class Material;
}

namespace seirinki {
struct GameLib;
}

/// Components of templates that hold something for both languages. When their object appears they
/// give it what belongs to the game's language.
namespace seirinki::XdGUI {

class LanguageSetter : public rt::Component {
  public:
    explicit LanguageSetter(GameLib& app) : app_(&app) {}

    void SetJPN() { choose(true); }
    void SetENG() { choose(false); }

  protected:
    virtual void choose(bool japan) = 0;

  private:
    void start() final;

    GameLib* app_;
};

/// The words of a text.
class TextSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    std::string JPN, ENG;

  private:
    void choose(bool japan) override;
};

/// How the letters of a text are inked.
class TextEffectMaterialSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    rt::TextInk JPN, ENG;

  private:
    void choose(bool japan) override;
};

/// What particles are made of.
class ParticleMaterialSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    std::shared_ptr<rt::Material> JPN, ENG;

  private:
    void choose(bool japan) override;
};

/// One of two objects; the other is hidden.
class SceneObjectActiveSetter : public LanguageSetter {
  public:
    using LanguageSetter::LanguageSetter;
    rt::Handle<rt::Object> JPN, ENG;

  private:
    void choose(bool japan) override;
    void relink(const rt::Clones& clones) override;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "runtime/lines.h"
#include "runtime/scene.h"

namespace rt {

class Resources;

/// Particles, trails and whatever a game adds, as a template: `scene.clone(effect.root())` shows
/// one.
///
/// It is read from text. `part NAME [in PART]` starts an object, which `at X Y Z`, `turn X Y Z` and
/// `scale X Y Z` place; `sound NAME [SECONDS]` sounds when that time has passed; `particles` or
/// `trail` gives it one, which the following lines describe. The tables in effect.cpp name them
/// all.
class Effect {
  public:
    /// Throws std::runtime_error that names file and line when something is wrong.
    Effect(std::string_view text, const std::string& file, Resources& resources);

    const Object& root() const { return *root_; }

    /// Lets effects have lines of the game's own: `read` gives the part what the line says.
    static void add_line(std::string word, std::function<void(Object& part, Words words)> read);

  private:
    Scene shelf_{Scene::Kind::shelf};
    Object* root_;
};

}  // namespace rt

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
/// `scale X Y Z` place. `sound NAME [SECONDS]` plays a sound after that time. `particles` or
/// `trail` adds such a component, which the following lines describe. The tables in effect.cpp list
/// all of these lines.
class Effect {
  public:
    /// Throws std::runtime_error that names file and line when something is wrong.
    Effect(std::string_view text, const std::string& file, Resources& resources);

    const Object& root() const { return *root_; }

    /// Adds a kind of line that starts with `word`. `read` gets the part and the words of the line,
    /// and changes the part accordingly.
    static void add_line(std::string word, std::function<void(Object& part, Words words)> read);

  private:
    Scene shelf_{Scene::Kind::shelf};
    Object* root_;
};

}  // namespace rt

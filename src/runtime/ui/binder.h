#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "runtime/scene.h"

namespace rt::ui {

/// Finds objects below a screen's root by name. It keeps a list of all of them, because a screen
/// binds hundreds of elements while it opens. `missing` has the paths that were asked for in vain.
class PathIndex : public Component {
  public:
    PathIndex() = default;
    PathIndex(const PathIndex& other) : Component(other) {}

    /// Objects of this name, depth first, hidden ones included.
    const std::vector<Handle<Object>>& named(std::string_view name);
    /// Call this when objects were added that have to be found.
    void rebuild() { known_ = false; }

    std::vector<std::string> missing;

  private:
    std::unordered_map<std::size_t, std::vector<Handle<Object>>> objects_;  ///< by hash of the name
    bool known_ = false;
};

/// Finds the parts of an element of a screen by path.
///
/// "a/b" is an object b directly inside an object a, anywhere below the element; the first one,
/// depth first, counts, and hidden ones do too. "./a/b" starts at the element itself. An empty path
/// is the element.
class Mapper {
  public:
    Mapper() = default;
    explicit Mapper(Object& root) : root_(root) {}

    Object* root() const { return root_.get(); }
    explicit operator bool() const { return root_.get() != nullptr; }

    /// None when there is no such object, which is logged as a mistake in the screen's template.
    Object* object(std::string_view path) const;
    /// None when there is no such object, and that's all right.
    Object* maybe(std::string_view path) const;
    std::vector<Object*> all(std::string_view path) const;

    template <class T>
    T* get(std::string_view path) const {
        Object* object = this->object(path);
        return object ? object->get<T>() : nullptr;
    }
    template <class T>
    T* maybe(std::string_view path) const {
        Object* object = maybe(path);
        return object ? object->get<T>() : nullptr;
    }
    /// A mapper for an element inside this one.
    Mapper child(std::string_view path) const {
        Object* object = this->object(path);
        return object ? Mapper(*object) : Mapper();
    }

    /// Call this when objects that were added since the screen was opened have to be found.
    void rebuild() const;

  private:
    template <class Take>
    void search(std::string_view path, const Take& take) const;

    Handle<Object> root_;
};

/// Copies a template object beside itself, adds "(Clone)" to its name and shows it.
Object& clone_beside(Object& original);

}  // namespace rt::ui

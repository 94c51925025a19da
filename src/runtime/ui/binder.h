#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "runtime/scene.h"

namespace rt::ui {

/// Finds objects below a screen's root by name. The names are indexed, because a screen looks up
/// hundreds of elements while it opens. `missing` contains the paths that were not found.
class PathIndex : public Component {
  public:
    PathIndex() = default;
    PathIndex(const PathIndex& other) : Component(other) {}

    /// Returns all objects with this name, depth first, including hidden objects.
    const std::vector<Handle<Object>>& find_all(std::string_view name);
    /// Call after adding objects that need to be found.
    void rebuild() { is_built_ = false; }

    std::vector<std::string> missing;

  private:
    /// The objects by the hash of their names.
    std::unordered_map<std::size_t, std::vector<Handle<Object>>> objects_;
    bool is_built_ = false;
};

/// Finds the parts of a screen element by path.
///
/// "a/b" is an object b directly inside an object a, anywhere below the element. If several objects
/// match, the first one in depth-first order is used, including hidden objects. "./a/b" starts at
/// the element itself. An empty path refers to the element.
class Mapper {
  public:
    Mapper() = default;
    explicit Mapper(Object& root) : root_(root) {}

    Object* root() const { return root_.get(); }
    explicit operator bool() const { return root_.get() != nullptr; }

    /// Returns null if there is no such object, and logs this as an error in the screen's template.
    Object* object(std::string_view path) const;
    /// Like `object`, but for optional objects: returns null without logging an error.
    Object* find(std::string_view path) const;
    std::vector<Object*> all(std::string_view path) const;

    template <class T>
    T* get(std::string_view path) const {
        Object* object = this->object(path);
        return object ? object->get<T>() : nullptr;
    }
    template <class T>
    T* find(std::string_view path) const {
        Object* object = find(path);
        return object ? object->get<T>() : nullptr;
    }
    /// Returns a mapper for an element inside this one.
    Mapper child(std::string_view path) const {
        Object* object = this->object(path);
        return object ? Mapper(*object) : Mapper();
    }

    /// Call after adding objects to an open screen if they need to be found.
    void rebuild_index() const;

  private:
    template <class Visit>
    void visit_matches(std::string_view path, const Visit& visit) const;

    Handle<Object> root_;
};

/// Adds a visible copy of a template object next to the original. "(Clone)" is appended to the
/// copy's name.
Object& clone_beside(Object& original);

}  // namespace rt::ui

#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

#include "runtime/clock.h"
#include "runtime/math.h"
#include "runtime/routine.h"

namespace rt {

class Component;
class Machine;
class Object;
class Scene;

/// Identifies an object within its scene. Numbers are never reused. Plain data types can store an
/// id without including this header: `namespace rt { enum class ObjectId : std::uint64_t; }`.
enum class ObjectId : std::uint64_t { none = 0 };

/// A pointer to an object or component that becomes null when its target is destroyed.
template <class T>
class Handle {
  public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* target) : target_(target) {
        if (target) alive_ = target->alive();
    }
    Handle(T& target) : Handle(&target) {}
    template <std::derived_from<T> U>
    Handle(const Handle<U>& other) : Handle(other.get()) {}

    T* get() const { return alive_ && *alive_ ? target_ : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    friend bool operator==(const Handle& x, const Handle& y) { return x.get() == y.get(); }

  private:
    T* target_ = nullptr;
    std::shared_ptr<const bool> alive_;
};

/// Maps the objects and components of a template to their copies in a clone.
class CloneMap {
  public:
    /// If `link` refers to a part of the template, changes it to the same part of the clone. Other
    /// links stay unchanged.
    template <class T>
    void remap(Handle<T>& link) const {
        if (!link) return;
        if constexpr (std::is_same_v<T, Object>) {
            const auto found = objects_.find(link.get());
            if (found != objects_.end()) link = found->second;
        } else {
            const auto found = components_.find(dynamic_cast<const void*>(link.get()));
            if (found != components_.end()) link = dynamic_cast<T*>(found->second);
        }
    }

  private:
    friend class Object;
    friend class Scene;
    std::unordered_map<const Object*, Object*> objects_;
    std::unordered_map<const void*, Component*> components_;
};

/// A behaviour of an object. Derive from this class and override the functions you need. Cloning an
/// object copies its components with their copy constructors; components that can't be copied are
/// left out of the clone.
class Component {
  public:
    Component() = default;
    Component(const Component& other) : is_enabled_(other.is_enabled_) {}
    Component& operator=(const Component&) = delete;
    virtual ~Component() { *alive_ = false; }

    Object& object() const { return *object_; }
    Scene& scene() const;

    /// A component that is off doesn't draw, and its `start`, `update`, `animate` and `late_update`
    /// are not called.
    bool is_enabled() const { return is_enabled_; }
    void set_enabled(bool enabled);
    /// Whether the component is on, and its object and all objects above it are active.
    bool running() const;

    /// Starts a routine that is stopped when this component is destroyed. It keeps running while
    /// the object is hidden.
    RoutineHandle start_routine(Routine routine);
    /// Removes the component from its object at the end of the frame.
    void destroy();

    std::shared_ptr<const bool> alive() const { return alive_; }

  protected:
    /// Called only in live scenes, by `add`, or by `clone` once the whole clone is complete. The
    /// caller can only set the component's fields after this call.
    virtual void on_created() {}
    /// Called when `running()` changes: `on_shown` when it becomes true, `on_hidden` when it
    /// becomes false.
    virtual void on_shown() {}
    virtual void on_hidden() {}
    /// Called once, before the first `update`.
    virtual void start() {}
    // The base implementations mark the component as having nothing to do in this step, so that the
    // step is skipped from then on. Don't call them from an override, or the override will never be
    // called again.
    virtual void update() { skipped_steps_ |= kUpdate; }
    /// Called after all updates, for automatic movement: tweens, animators, particles.
    virtual void animate() { skipped_steps_ |= kAnimate; }
    /// Called after all `animate` calls.
    virtual void late_update() { skipped_steps_ |= kLateUpdate; }
    /// Called at the end of the frame in which the component was destroyed.
    virtual void on_destroyed() {}
    /// Changes links to parts of the template into links to the same parts of the clone, using
    /// `clones.remap`.
    virtual void relink(const CloneMap&) {}
    /// Components with lower numbers are updated first. Components with equal numbers are updated
    /// in order of creation.
    virtual int update_order() const { return 0; }

  private:
    friend class Object;
    friend class Scene;
    using Copier = std::unique_ptr<Component> (*)(const Component&);

    Object* object_ = nullptr;
    Copier copier_ = nullptr;
    std::vector<RoutineHandle> routines_;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
    bool is_enabled_ = true;
    bool was_running_ = false;
    bool started_ = false;
    bool is_destroy_pending_ = false;
    enum StepBit : std::uint8_t { kUpdate = 1, kAnimate = 2, kLateUpdate = 4 };
    /// The steps of a frame that are skipped because this component has nothing to do in them.
    std::uint8_t skipped_steps_ = 0;
};

/// An object in the scene, with a name, a position, children, and components that define its
/// behaviour.
class Object {
  public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    ~Object();

    ObjectId id() const { return id_; }
    Scene& scene() const { return scene_; }
    std::string name;

    /// `active` is the object's own setting. `active_in_scene` returns whether this object and all
    /// objects above it are active.
    bool active() const { return active_; }
    bool active_in_scene() const { return is_active_in_scene_; }
    void set_active(bool active);

    /// The layer determines which cameras draw the object: those whose mask has bit `layer` set.
    int layer() const { return layer_; }
    void set_layer(int layer) { layer_ = layer; }
    void set_layer_recursively(int layer);  ///< also applies to everything below it

    Object* parent() const { return parent_; }
    const std::vector<Object*>& children() const { return children_; }
    /// Makes this object the last child of another object, or moves it to the top level of the
    /// scene if the parent is null.
    void set_parent(Object* parent, bool keep_world_position = false);
    void set_sibling_index(int index);

    /// Returns this object and everything below it, depth first, including hidden objects.
    std::vector<Object*> tree();
    /// Returns the first object below this one with exactly this name, including hidden objects, or
    /// null.
    Object* find(std::string_view name);

    // Position, rotation and scale relative to the parent.
    const Vec3& position() const { return position_; }
    const Quat& rotation() const { return rotation_; }
    const Vec3& scale() const { return scale_; }
    void set_position(const Vec3& position) { position_ = position, invalidate_world(); }
    void set_rotation(const Quat& rotation) { rotation_ = rotation, invalidate_world(); }
    void set_scale(const Vec3& scale) { scale_ = scale, invalidate_world(); }
    /// Rotates the object further about its own axes.
    void turn(Vec3 degrees) { set_rotation(rotation_ * quat_of_euler(degrees)); }

    // Position, rotation and scale in the world.
    const Mat4& to_world() const;
    Vec3 world_position() const;
    Quat world_rotation() const;
    Vec3 world_scale() const;
    void set_world_position(const Vec3& position);
    void set_world_rotation(const Quat& rotation);

    template <class T, class... Args>
    T& add(Args&&... args) {
        return add(std::make_unique<T>(std::forward<Args>(args)...));
    }
    template <class T>
    T& add(std::unique_ptr<T> component) {
        T& added = *component;
        if constexpr (std::is_copy_constructible_v<T>) {
            added.copier_ = [](const Component& other) -> std::unique_ptr<Component> {
                return std::make_unique<T>(static_cast<const T&>(other));
            };
        }
        attach(std::move(component));
        return added;
    }

    const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
    /// Returns the first component of this type on this object, or null.
    template <class T>
    T* get() const {
        for (const auto& component : components_) {
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    /// Returns all components of this type on this object and below it, depth first.
    template <class T>
    std::vector<T*> all(bool include_hidden = true) {
        std::vector<T*> found;
        collect(found, include_hidden);
        return found;
    }
    /// Returns the first component of this type on this object or below it, depth first, or null.
    template <class T>
    T* first(bool include_hidden = true) {
        if (!include_hidden && !active_) return nullptr;
        if (T* found = get<T>()) return found;
        for (Object* child : children_) {
            if (T* found = child->first<T>(include_hidden)) return found;
        }
        return nullptr;
    }
    /// Returns the nearest component of this type on this object or above it, or null.
    template <class T>
    T* above() const {
        for (const Object* object = this; object; object = object->parent_) {
            if (T* found = object->get<T>()) return found;
        }
        return nullptr;
    }

    /// Copies the object and everything below it. Without a parameter, the copy becomes the last
    /// child of the same parent.
    Object& clone() { return clone(parent_); }
    Object& clone(Object* parent);
    /// Removes the object and everything below it at the end of the frame. Until then it stays
    /// unchanged.
    void destroy();
    /// Removes the object immediately. Must not be called by its own components or by those of
    /// objects below it.
    void destroy_now();
    bool is_destroy_pending() const { return is_destroy_pending_; }

    std::shared_ptr<const bool> alive() const { return alive_; }

  private:
    friend class Component;
    friend class Scene;
    Object(Scene& scene, ObjectId id, std::string_view name);

    void attach(std::unique_ptr<Component> component);
    void invalidate_world();
    void update_active();
    template <class T>
    void collect(std::vector<T*>& found, bool include_hidden) {
        if (!include_hidden && !active_) return;
        for (const auto& component : components_) {
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
        for (Object* child : children_) child->collect(found, include_hidden);
    }

    Scene& scene_;
    ObjectId id_;
    Object* parent_ = nullptr;
    std::vector<Object*> children_;
    std::vector<std::unique_ptr<Component>> components_;
    Vec3 position_{0};
    Quat rotation_{1, 0, 0, 0};
    Vec3 scale_{1};
    mutable Mat4 world_{1};
    mutable bool is_world_valid_ = false;
    int layer_ = 0;
    bool active_ = true;
    bool is_active_in_scene_ = false;
    bool is_destroy_pending_ = false;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

/// Contains all objects and runs the steps of a frame on them. Use it only on the main thread.
class Scene {
  public:
    /// In a scene of kind `templates`, objects don't run until `clone` copies them into a live
    /// scene.
    enum class Kind { live, templates };

    explicit Scene(Kind kind = Kind::live) : kind_(kind) {}
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;
    ~Scene();

    Clock clock;
    RoutineScheduler routines{clock};
    Machine* machine = nullptr;        ///< the machine that runs this scene, or null
    Vec2 framebuffer_size{1136, 640};  ///< size of the cameras' image in pixels
    Colour ambient;  ///< light that reaches all models, in addition to the `Light` components

    Object& create(std::string_view name, Object* parent = nullptr);
    /// Copies an object into this scene. The source can be in any scene, including one of
    /// templates.
    Object& clone(const Object& source, Object* parent = nullptr);
    /// Returns the object with this id, or null if it no longer exists.
    Object* find(ObjectId id) const;
    /// Returns the first active object with exactly this name, depth first, or null.
    Object* find(std::string_view name) const;
    const std::vector<Object*>& roots() const { return roots_; }
    /// Returns all components of one type that are on and whose objects are active, in the order in
    /// which they are updated.
    template <class T>
    std::vector<T*> running_components() const {
        std::vector<T*> found;
        for (const auto& [component, match] : components_of_type<T>()) {
            if (component->running()) found.push_back(static_cast<T*>(match));
        }
        return found;
    }

    /// Destroys everything immediately.
    void clear();

    // The steps of a frame, in this order. They are called by the machine; tests without a machine
    // call `step`.
    void update();       ///< calls `start` and `update`
    void animate();      ///< calls `animate`
    void late_update();  ///< calls `late_update`
    void sweep();        ///< removes destroyed objects and components
    /// Runs a whole frame without a machine: routines, updates, animation, late updates, sweep.
    void step(float seconds = 1.0f / 60);

  private:
    friend class Component;
    friend class Object;
    using Step = void (Component::*)();

    /// The components of one type, each with its address converted to a pointer to `T`.
    using ComponentList = std::vector<std::pair<Component*, void*>>;
    template <class T>
    const ComponentList& components_of_type() const {
        const auto [entry, is_new] = components_by_type_.try_emplace(typeid(T));
        if (!is_new) return entry->second;
        for (const auto& [order, components] : components_by_order_) {
            for (Component* component : components) {
                if (T* match = dynamic_cast<T*>(component))
                    entry->second.emplace_back(component, match);
            }
        }
        return entry->second;
    }
    void register_component(Component& component);
    void run_step(Step step, Component::StepBit bit);
    void start_components();
    Object& copy(const Object& source, Object* parent, CloneMap& clones);
    void remove(Object& object);
    void remove(Component& component);
    void remove_tree(Object& object);
    std::vector<Object*>& siblings(const Object& object) {
        return object.parent_ ? object.parent_->children_ : roots_;
    }

    Kind kind_;
    std::uint64_t last_id_ = 0;
    std::unordered_map<ObjectId, std::unique_ptr<Object>> objects_;
    std::vector<Object*> roots_;
    std::map<int, std::vector<Component*>>
        components_by_order_;            ///< the components for each update order
    std::vector<Component*> unstarted_;  ///< components that haven't started yet
    bool can_start_any_ = false;  ///< whether a component in `unstarted_` may have started running
    mutable std::unordered_map<std::type_index, ComponentList> components_by_type_;
    std::vector<ObjectId> objects_to_destroy_;
    std::vector<Handle<Component>> components_to_destroy_;
    // Removed objects and components. They are freed at the end of the frame, because one of their
    // functions may still be on the call stack.
    std::vector<std::unique_ptr<Object>> removed_objects_;
    std::vector<std::unique_ptr<Component>> removed_components_;
};

}  // namespace rt

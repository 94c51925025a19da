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

/// Names an object for as long as its scene lives; numbers are never used twice. Records of plain
/// data can keep one without this header: `namespace rt { enum class ObjectId : std::uint64_t; }`.
enum class ObjectId : std::uint64_t { none = 0 };

/// A pointer to an object or a component that becomes empty when its target is destroyed.
template <class T>
class Handle {
  public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* thing) : thing_(thing) {
        if (thing) alive_ = thing->alive();
    }
    Handle(T& thing) : Handle(&thing) {}
    template <std::derived_from<T> U>
    Handle(const Handle<U>& other) : Handle(other.get()) {}

    T* get() const { return alive_ && *alive_ ? thing_ : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    friend bool operator==(const Handle& x, const Handle& y) { return x.get() == y.get(); }

  private:
    T* thing_ = nullptr;
    std::shared_ptr<const bool> alive_;
};

/// Maps the objects and components of a template to their copies in a clone.
class Clones {
  public:
    /// Changes a link to a part of the template into a link to the same part of the clone. Links to
    /// anything else stay as they are.
    template <class T>
    void follow(Handle<T>& link) const {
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

/// Something an object can do. Derive from it and override what you need. A clone's component is
/// made by the copy constructor; a component that cannot be copied is missing in the clone.
class Component {
  public:
    Component() = default;
    Component(const Component& other) : on_(other.on_) {}
    Component& operator=(const Component&) = delete;
    virtual ~Component() { *alive_ = false; }

    Object& object() const { return *object_; }
    Scene& scene() const;

    /// A component that is off gets no `start`, `update`, `animate` and `late_update` and draws
    /// nothing.
    bool on() const { return on_; }
    void set_on(bool on);
    /// Whether it is on and its object is active together with all objects above it.
    bool running() const;

    /// Starts a routine that ends with this component. It goes on while the object is hidden.
    RoutineHandle start_routine(Routine routine);
    /// Takes the component off its object at the end of the frame.
    void destroy();

    std::shared_ptr<const bool> alive() const { return alive_; }

  protected:
    /// Called inside `add`, or inside `clone` once the whole clone is complete. The caller can only
    /// set the component's fields after this.
    virtual void created() {}
    /// Called when `running()` has become true, and when it has become false.
    virtual void shown() {}
    virtual void hidden() {}
    /// Called once, before the first `update`.
    virtual void start() {}
    // These versions note that the component has nothing to do in this step, and it is skipped from
    // then on. Don't call them from an override, which would never be called again.
    virtual void update() { idle_ |= kUpdate; }
    /// Called after all updates, for what moves by itself: tweens, animators, particles.
    virtual void animate() { idle_ |= kAnimate; }
    /// Called after all animation.
    virtual void late_update() { idle_ |= kLateUpdate; }
    /// Called at the end of the frame in which the component was destroyed.
    virtual void destroyed() {}
    /// Points links to parts of the template at the same parts of the clone, with `clones.follow`.
    virtual void relink(const Clones&) {}
    /// Components with lower numbers are updated first; equal ones in the order in which they were
    /// made.
    virtual int update_order() const { return 0; }

  private:
    friend class Object;
    friend class Scene;
    using Copier = std::unique_ptr<Component> (*)(const Component&);

    Object* object_ = nullptr;
    Copier copier_ = nullptr;
    std::vector<RoutineHandle> routines_;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
    bool on_ = true;
    bool shown_ = false;
    bool started_ = false;
    bool doomed_ = false;
    enum StepBit : std::uint8_t { kUpdate = 1, kAnimate = 2, kLateUpdate = 4 };
    std::uint8_t idle_ = 0;  ///< the steps of a frame in which it has nothing to do
};

/// A thing in the scene: a name, a place, children, and components that make it do something.
class Object {
  public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    ~Object();

    ObjectId id() const { return id_; }
    Scene& scene() const { return scene_; }
    std::string name;

    /// `active` is the object's own switch; `active_in_scene` tells whether it and all objects
    /// above it are active.
    bool active() const { return active_; }
    bool active_in_scene() const { return live_; }
    void set_active(bool active);

    /// The layer decides which cameras draw it: those whose mask has bit `layer`.
    int layer() const { return layer_; }
    void set_layer(int layer) { layer_ = layer; }
    void set_layer_of_all(int layer);  ///< with everything below it

    Object* parent() const { return parent_; }
    const std::vector<Object*>& children() const { return children_; }
    /// Moves it, as the last child, below another object or, with none, to the top of the scene.
    void set_parent(Object* parent, bool keep_world_place = false);
    void set_sibling_index(int index);

    /// This object and everything below it, depth first, hidden ones included.
    std::vector<Object*> tree();
    /// The first object below this one with exactly this name, hidden ones included; or none.
    Object* find(std::string_view name);

    // Place relative to the parent.
    const Vec3& position() const { return position_; }
    const Quat& rotation() const { return rotation_; }
    const Vec3& scale() const { return scale_; }
    void set_position(const Vec3& position) { position_ = position, moved(); }
    void set_rotation(const Quat& rotation) { rotation_ = rotation, moved(); }
    void set_scale(const Vec3& scale) { scale_ = scale, moved(); }
    /// Turns it further, about its own axes.
    void turn(Vec3 degrees) { set_rotation(rotation_ * quat_of_euler(degrees)); }

    // Place in the world.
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
        adopt(std::move(component));
        return added;
    }

    const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
    /// The first component of this kind on this object; or none.
    template <class T>
    T* get() const {
        for (const auto& component : components_) {
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    /// All components of this kind on this object and below it, depth first.
    template <class T>
    std::vector<T*> all(bool hidden_too = true) {
        std::vector<T*> found;
        collect(found, hidden_too);
        return found;
    }
    /// The first component of this kind on this object or below it, depth first; or none.
    template <class T>
    T* first(bool hidden_too = true) {
        if (!hidden_too && !active_) return nullptr;
        if (T* found = get<T>()) return found;
        for (Object* child : children_) {
            if (T* found = child->first<T>(hidden_too)) return found;
        }
        return nullptr;
    }
    /// The nearest component of this kind on this object or above it; or none.
    template <class T>
    T* above() const {
        for (const Object* object = this; object; object = object->parent_) {
            if (T* found = object->get<T>()) return found;
        }
        return nullptr;
    }

    /// Copies it with everything below it, as the last child of the same parent.
    Object& clone() { return clone(parent_); }
    Object& clone(Object* parent);
    /// Removes it with everything below it at the end of the frame; until then it stays as it is.
    void destroy();
    /// Removes it at once. Its own components, and those of objects below it, must not call this.
    void destroy_now();
    bool doomed() const { return doomed_; }

    std::shared_ptr<const bool> alive() const { return alive_; }

  private:
    friend class Component;
    friend class Scene;
    Object(Scene& scene, ObjectId id, std::string_view name);

    void adopt(std::unique_ptr<Component> component);
    void moved();
    void refresh();
    template <class T>
    void collect(std::vector<T*>& found, bool hidden_too) {
        if (!hidden_too && !active_) return;
        for (const auto& component : components_) {
            if (T* one = dynamic_cast<T*>(component.get())) found.push_back(one);
        }
        for (Object* child : children_) child->collect(found, hidden_too);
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
    mutable bool world_known_ = false;
    int layer_ = 0;
    bool active_ = true;
    bool live_ = false;
    bool doomed_ = false;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

/// All objects, and what happens to them in a frame. Main thread only.
class Scene {
  public:
    /// On a shelf nothing runs: it keeps templates until `clone` brings them into a live scene.
    enum class Kind { live, shelf };

    explicit Scene(Kind kind = Kind::live) : kind_(kind) {}
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;
    ~Scene();

    Clock clock;
    Routines routines{clock};
    Machine* machine = nullptr;  ///< the machine that runs this scene, if any
    Vec2 picture{1136, 640};     ///< size in pixels of what the cameras draw
    Colour ambient;              ///< the light that reaches all models, beside that of `Light`s

    Object& create(std::string_view name, Object* parent = nullptr);
    /// Copies an object of any scene, shelves included, into this one.
    Object& clone(const Object& source, Object* parent = nullptr);
    /// The object with this id; or none when it is gone.
    Object* find(ObjectId id) const;
    /// The first active object with exactly this name, depth first; or none.
    Object* find(std::string_view name) const;
    const std::vector<Object*>& roots() const { return roots_; }
    /// Every component of one kind whose object is active and which is on, in the order in which
    /// they were made.
    template <class T>
    std::vector<T*> running() const {
        std::vector<T*> found;
        for (const auto& [component, one] : of_kind<T>()) {
            if (component->running()) found.push_back(static_cast<T*>(one));
        }
        return found;
    }

    /// Destroys everything at once.
    void clear();

    // The steps of a frame, in this order. A machine calls them; tests without one call `step`.
    void update();       ///< `start` and `update`
    void animate();      ///< `animate`
    void late_update();  ///< `late_update`
    void sweep();        ///< removes what was destroyed
    /// A whole frame without a machine: routines, updates, animation, late updates, sweep.
    void step(float seconds = 1.0f / 60);

  private:
    friend class Component;
    friend class Object;
    using Step = void (Component::*)();

    /// The components of one kind, each with its address as `T`. They are only looked for again
    /// after components were added or removed.
    using Kin = std::vector<std::pair<Component*, void*>>;
    template <class T>
    const Kin& of_kind() const {
        const auto [kin, is_new] = kinds_.try_emplace(typeid(T));
        if (!is_new) return kin->second;
        for (const auto& [order, components] : updated_) {
            for (Component* component : components) {
                if (T* one = dynamic_cast<T*>(component)) kin->second.emplace_back(component, one);
            }
        }
        return kin->second;
    }
    void join(Component& component);
    void each(Step step, Component::StepBit bit);
    void start_new();
    Object& copy(const Object& source, Object* parent, Clones& clones);
    void remove(Object& object);
    void remove(Component& component);
    void bury(Object& object);
    std::vector<Object*>& siblings(const Object& object) {
        return object.parent_ ? object.parent_->children_ : roots_;
    }

    Kind kind_;
    std::uint64_t last_id_ = 0;
    std::unordered_map<ObjectId, std::unique_ptr<Object>> objects_;
    std::vector<Object*> roots_;
    std::map<int, std::vector<Component*>> updated_;  ///< by update order
    std::vector<Component*> fresh_;                   ///< not started yet
    bool woken_ = false;  ///< whether one of `fresh_` may be running now
    mutable std::unordered_map<std::type_index, Kin> kinds_;
    std::vector<ObjectId> doomed_;
    std::vector<Handle<Component>> doomed_components_;
    // Removed objects and components. They are freed at the end of the frame, because a function of
    // theirs may still be running further up the call stack.
    std::vector<std::unique_ptr<Object>> graves_;
    std::vector<std::unique_ptr<Component>> component_graves_;
};

}  // namespace rt

/*
 * Keeps the object tree and runs components through each frame. Changes to activity spread from
 * parent to child through `update_active`, which calls the show and hide functions and signals
 * that components may need starting. Each frame step first starts waiting components and then
 * visits the registered ones by update order. Removal has two phases: objects and components are
 * first marked dead, which makes handles null, and `sweep` later drops the remaining pointers to
 * them and frees the memory. Code running inside a removed component therefore still has valid
 * memory until then.
 */
#include "runtime/scene.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

namespace rt {
// Component

Scene& Component::scene() const { return object_->scene(); }

bool Component::running() const { return is_enabled_ && object_ && object_->is_active_in_scene_; }

void Component::set_enabled(bool enabled) {
    is_enabled_ = enabled;
    if (object_) object_->update_active();
}

RoutineHandle Component::start_routine(Routine routine) {
    // Drops handles of ended routines, so that the list doesn't grow with every start.
    std::erase_if(routines_, [](const RoutineHandle& handle) { return !handle.running(); });
    return routines_.emplace_back(scene().routines.start(std::move(routine)));
}

void Component::destroy() {
    if (is_destroy_pending_) return;
    is_destroy_pending_ = true;
    // Stored as a handle, which becomes null if the whole object is removed before the sweep
    // reaches this entry.
    scene().components_to_destroy_.emplace_back(this);
}

// Object

Object::Object(Scene& scene, ObjectId id, std::string_view name)
    : name(name), scene_(scene), id_(id) {}

Object::~Object() { *alive_ = false; }

void Object::set_active(bool active) {
    if (active_ == active) return;
    active_ = active;
    update_active();
}

/// Updates the components and everything below after the object's active state has changed.
void Object::update_active() {
    // Relies on the parent's flag being up to date, so changes must be applied from the top down.
    // Top-level objects in a `templates` scene are never active, which keeps everything below them
    // inactive too.
    is_active_in_scene_ =
        active_ && (parent_ ? parent_->is_active_in_scene_ : scene_.kind_ == Scene::Kind::live);
    // Loops by index, because `on_shown` and `on_hidden` may add components and reallocate the
    // list.
    for (std::size_t i = 0; i < components_.size(); ++i) {
        Component& component = *components_[i];
        const bool is_running = component.running();
        if (component.was_running_ == is_running) continue;
        // Recorded before the callback, so that a nested `update_active` doesn't report the same
        // change again.
        component.was_running_ = is_running;
        scene_.can_start_any_ = scene_.can_start_any_ || (is_running && !component.started_);
        if (is_running)
            component.on_shown();
        else
            component.on_hidden();
    }
    for (std::size_t i = 0; i < children_.size(); ++i) {
        // Descends only where the child's flag is out of date. If a parent is hidden, a child that
        // was already switched off is skipped with everything below it.
        if (children_[i]->is_active_in_scene_ != (is_active_in_scene_ && children_[i]->active_))
            children_[i]->update_active();
    }
}

void Object::set_layer_recursively(int layer) {
    layer_ = layer;
    for (Object* child : children_) child->set_layer_recursively(layer);
}

void Object::set_parent(Object* parent, bool keep_world_position) {
    for (const Object* above = parent; above; above = above->parent_) {
        if (above == this) return;  // an object can't be below itself
    }
    // Must be read before the parent changes, since both are computed through the old parent.
    // Scale isn't preserved: `scale_` stays the same relative to the new parent.
    const Vec3 position = world_position();
    const Quat rotation = world_rotation();
    std::erase(scene_.siblings(*this), this);
    parent_ = parent;
    scene_.siblings(*this).push_back(this);
    invalidate_world();
    if (keep_world_position) {
        set_world_position(position);
        set_world_rotation(rotation);
    }
    update_active();
}

void Object::set_sibling_index(int index) {
    auto& siblings = scene_.siblings(*this);
    // The index counts positions after the object has been taken out: moving A to 2 in A B C D
    // gives B C A D. Indices out of range are clamped to the first or last place.
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())),
                    this);
}

std::vector<Object*> Object::tree() {
    std::vector<Object*> all{this};
    for (Object* child : children_) std::ranges::copy(child->tree(), std::back_inserter(all));
    return all;
}

Object* Object::find(std::string_view wanted) {
    for (Object* child : children_) {
        if (child->name == wanted) return child;
        if (Object* found = child->find(wanted)) return found;
    }
    return nullptr;
}

/// Marks the cached world position as outdated, here and for everything below. If it is already
/// outdated here, it is also outdated for everything below.
void Object::invalidate_world() {
    if (!is_world_valid_) return;
    is_world_valid_ = false;
    for (Object* child : children_) child->invalidate_world();
}

const Mat4& Object::to_world() const {
    if (is_world_valid_) return world_;
    world_ = glm::translate(Mat4(1), position_) * glm::mat4_cast(rotation_);
    world_ = glm::scale(world_, scale_);
    // Also validates every object above. This keeps the rule that a valid object has only valid
    // ancestors, without which `invalidate_world` couldn't stop early at an outdated object.
    if (parent_) world_ = parent_->to_world() * world_;
    is_world_valid_ = true;
    return world_;
}

Vec3 Object::world_position() const { return Vec3(to_world()[3]); }

// Multiplies the rotations along the chain instead of extracting one from the matrix, which also
// contains scale.
Quat Object::world_rotation() const {
    return parent_ ? glm::normalize(parent_->world_rotation() * rotation_) : rotation_;
}

Vec3 Object::world_scale() const { return parent_ ? parent_->world_scale() * scale_ : scale_; }

void Object::set_world_position(const Vec3& position) {
    // Undoes the parent's transform: with a parent at x = 5 and scale 2, world x = 9 becomes local
    // x = (9 - 5) / 2 = 2. The parent's matrix must be invertible, so none of its scales may be
    // zero.
    set_position(parent_ ? Vec3(glm::inverse(parent_->to_world()) * Vec4(position, 1)) : position);
}

void Object::set_world_rotation(const Quat& rotation) {
    set_rotation(parent_ ? glm::inverse(parent_->world_rotation()) * rotation : rotation);
}

void Object::attach(std::unique_ptr<Component> component) {
    Component& added = *component;
    added.object_ = this;
    components_.push_back(std::move(component));
    if (scene_.kind_ == Scene::Kind::templates) return;
    scene_.register_component(added);
    // Comes after registration and before the `update_active` call that can trigger `on_shown`.
    // The component can already use its object and scene here.
    added.on_created();
    update_active();
}

Object& Object::clone(Object* parent) { return scene_.clone(*this, parent); }

void Object::destroy() {
    if (is_destroy_pending_) return;
    is_destroy_pending_ = true;
    // Stores the id instead of a pointer, because the object may be gone by the time of the sweep.
    // `find` then returns null.
    scene_.objects_to_destroy_.push_back(id_);
}

void Object::destroy_now() { scene_.remove(*this); }

// Scene

Scene::~Scene() { clear(); }

void Scene::clear() {
    while (!roots_.empty()) remove(*roots_.back());
    sweep();
}

Object& Scene::create(std::string_view name, Object* parent) {
    // The counter is raised first, so ids start at 1 and never equal `ObjectId::none`.
    const ObjectId id{++last_id_};
    std::unique_ptr<Object>& owner = objects_[id];
    // Uses `new`, because `std::make_unique` can't call the private constructor.
    owner.reset(new Object(*this, id, name));
    Object& object = *owner;
    object.parent_ = parent;
    siblings(object).push_back(&object);
    object.update_active();
    return object;
}

Object& Scene::clone(const Object& source, Object* parent) {
    CloneMap clones;
    Object& object_copy = copy(source, parent, clones);
    if (kind_ == Kind::templates) return object_copy;

    // Relinking and registration finish for all components before the first `on_created` runs, so
    // that function sees a complete clone. Handles are used because one `on_created` may destroy
    // components that are still waiting for theirs.
    std::vector<Handle<Component>> new_components;
    for (Component* component : object_copy.all<Component>()) {
        component->relink(clones);
        register_component(*component);
        new_components.emplace_back(component);
    }
    for (const auto& component : new_components) {
        if (component) component->on_created();
    }
    object_copy.update_active();
    return object_copy;
}

/// Copies an object and everything below it. Nothing in the copy runs until `clone` has completed
/// it.
Object& Scene::copy(const Object& source, Object* parent, CloneMap& clones) {
    const ObjectId id{++last_id_};
    std::unique_ptr<Object>& owner = objects_[id];
    owner.reset(new Object(*this, id, source.name));
    Object& object_copy = *owner;
    object_copy.parent_ = parent;
    siblings(object_copy).push_back(&object_copy);
    object_copy.position_ = source.position_;
    object_copy.rotation_ = source.rotation_;
    object_copy.scale_ = source.scale_;
    object_copy.layer_ = source.layer_;
    object_copy.active_ = source.active_;
    clones.objects_[&source] = &object_copy;
    for (const auto& component : source.components_) {
        if (!component->copier_) continue;
        auto copied = component->copier_(*component);
        // The copy constructor of `Component` copies only `is_enabled_`. Without this line, a
        // clone of the clone would lose the component.
        copied->copier_ = component->copier_;
        copied->object_ = &object_copy;
        // Casting to `void` yields the address of the complete object, so `CloneMap::remap` finds
        // the same key from a pointer to any polymorphic base class.
        clones.components_[dynamic_cast<const void*>(component.get())] = copied.get();
        object_copy.components_.push_back(std::move(copied));
    }
    // Loops by index up to the old count, because the list grows during the loop if the copy is
    // placed below its own source.
    const std::size_t count = source.children_.size();
    for (std::size_t i = 0; i < count; ++i) copy(*source.children_[i], &object_copy, clones);
    return object_copy;
}

Object* Scene::find(ObjectId id) const {
    const auto found = objects_.find(id);
    return found == objects_.end() ? nullptr : found->second.get();
}

Object* Scene::find(std::string_view name) const {
    const auto search = [&](const auto& self, const std::vector<Object*>& objects) -> Object* {
        for (Object* object : objects) {
            // Skips everything below an inactive object as well, unlike `Object::find`.
            if (!object->active_in_scene()) continue;
            if (object->name == name) return object;
            if (Object* found = self(self, object->children())) return found;
        }
        return nullptr;
    };
    return search(search, roots_);
}

void Scene::register_component(Component& component) {
    // The update order is read here once to choose the list; a different value returned later
    // doesn't move the component.
    components_by_order_[component.update_order()].push_back(&component);
    unstarted_.push_back(&component);
    // Cached lists by type would lack the new component, so they are rebuilt on demand.
    components_by_type_.clear();
}

void Scene::run_step(Step step, Component::StepBit bit) {
    for (const auto& [order, components] : components_by_order_) {
        // Components created during this step are not included until the next one.
        const std::size_t count = components.size();
        for (std::size_t i = 0; i < count; ++i) {
            Component& component = *components[i];
            // `was_running_` is already false for removed components, which stay in this list
            // until the sweep. The step bit is set by the empty base implementation, so a
            // component that doesn't override a step is called once for it and then skipped.
            if (component.started_ && component.was_running_ && !(component.skipped_steps_ & bit))
                (component.*step)();
        }
    }
}

void Scene::start_components() {
    // Most components that haven't started yet stay hidden for a long time, so they are only
    // checked after a component was shown.
    if (!can_start_any_) return;
    // Cleared before any `start` runs, so that a component shown by one of them sets it again and
    // is checked in the next step.
    can_start_any_ = false;
    std::vector<Component*> candidates;
    // Takes the list away first, because `start` may create components, which are appended to
    // `unstarted_`.
    candidates.swap(unstarted_);
    std::ranges::stable_sort(candidates, {}, &Component::update_order);
    for (Component* component : candidates) {
        // Checked just before each start, because an earlier `start` may have hidden or removed
        // this one. Hidden components go back on the list; dead ones are dropped.
        if (!component->running()) {
            if (*component->alive_) unstarted_.push_back(component);
            continue;
        }
        component->started_ = true;
        component->start();
    }
}

void Scene::update() {
    start_components();
    run_step(&Component::update, Component::kUpdate);
}

void Scene::animate() {
    // A component created and shown during `update` is started here, so it animates in the same
    // frame but gets its first `update` in the next.
    start_components();
    run_step(&Component::animate, Component::kAnimate);
}

void Scene::late_update() {
    start_components();
    run_step(&Component::late_update, Component::kLateUpdate);
}

/// Removes an object from the scene and notifies all its components. The memory is freed by the
/// next sweep.
void Scene::remove(Object& object) {
    if (!*object.alive_) return;
    // Deactivating first means that running components receive `on_hidden` before `on_destroyed`.
    object.active_ = false;
    object.update_active();
    std::erase(siblings(object), &object);
    remove_tree(object);
}

void Scene::remove_tree(Object& object) {
    for (const auto& component : object.components_) remove(*component);
    for (Object* child : object.children_) remove_tree(*child);
    *object.alive_ = false;
    const auto found = objects_.find(object.id_);
    // Moves ownership out before erasing the entry, so `find` no longer returns the object while
    // its memory remains valid.
    removed_objects_.push_back(std::move(found->second));
    objects_.erase(found);
}

void Scene::remove(Component& component) {
    if (!*component.alive_) return;
    // Routines are stopped before `on_destroyed`, and the component is marked dead only
    // afterwards, so handles to it still work inside that function.
    for (RoutineHandle& routine : component.routines_) routine.stop();
    if (kind_ == Kind::live) component.on_destroyed();
    *component.alive_ = false;
}

void Scene::sweep() {
    // Loops by index, because a `on_destroyed` function may destroy further objects. These are
    // added to the list during the loop, and are removed in the same sweep.
    for (std::size_t i = 0; i < objects_to_destroy_.size(); ++i) {
        // Null if the object was already removed, for example together with its parent.
        if (Object* object = find(objects_to_destroy_[i])) remove(*object);
    }
    objects_to_destroy_.clear();
    // Objects destroyed by callbacks from here on are left for the next sweep.
    for (std::size_t i = 0; i < components_to_destroy_.size(); ++i) {
        Component* component = components_to_destroy_[i].get();
        if (!component) continue;
        component->set_enabled(false);
        remove(*component);
        auto& components = component->object_->components_;
        // Searched only after `remove`, because `on_destroyed` may have changed the list.
        const auto found =
            std::ranges::find(components, component, &std::unique_ptr<Component>::get);
        removed_components_.push_back(std::move(*found));
        components.erase(found);
    }
    components_to_destroy_.clear();
    if (removed_objects_.empty() && removed_components_.empty()) return;

    const auto is_removed = [](const Component* component) { return !*component->alive_; };
    components_by_type_.clear();
    // All raw pointers to dead components must go before the memory is freed below; the test
    // itself still reads their `alive_` flags.
    for (auto& [order, components] : components_by_order_) std::erase_if(components, is_removed);
    std::erase_if(unstarted_, is_removed);
    // Freed before the objects, so that `object_` still points to valid memory in their
    // destructors.
    removed_components_.clear();
    removed_objects_.clear();
}

void Scene::step(float seconds) {
    // Advances first, because `run_frame` compares the clock with each routine's wait. Routines
    // waiting for `after_present` aren't resumed by this function.
    clock.advance(seconds);
    routines.run_frame();
    update();
    animate();
    late_update();
    sweep();
}

}  // namespace rt

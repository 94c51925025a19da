#include "runtime/scene.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

namespace rt {
// Component

Scene& Component::scene() const { return object_->scene(); }

bool Component::running() const { return on_ && object_ && object_->live_; }

void Component::set_on(bool on) {
    on_ = on;
    if (object_) object_->refresh();
}

RoutineHandle Component::start_routine(Routine routine) {
    std::erase_if(routines_, [](const RoutineHandle& handle) { return !handle.running(); });
    return routines_.emplace_back(scene().routines.start(std::move(routine)));
}

void Component::destroy() {
    if (doomed_) return;
    doomed_ = true;
    scene().doomed_components_.emplace_back(this);
}

// Object

Object::Object(Scene& scene, ObjectId id, std::string_view name)
    : name(name), scene_(scene), id_(id) {}

Object::~Object() { *alive_ = false; }

void Object::set_active(bool active) {
    if (active_ == active) return;
    active_ = active;
    refresh();
}

/// Updates the components and everything below after the object's active state has changed.
void Object::refresh() {
    live_ = active_ && (parent_ ? parent_->live_ : scene_.kind_ == Scene::Kind::live);
    for (std::size_t i = 0; i < components_.size(); ++i) {
        Component& component = *components_[i];
        const bool shown = component.running();
        if (component.shown_ == shown) continue;
        component.shown_ = shown;
        scene_.woken_ = scene_.woken_ || (shown && !component.started_);
        shown ? component.shown() : component.hidden();
    }
    for (std::size_t i = 0; i < children_.size(); ++i) {
        if (children_[i]->live_ != (live_ && children_[i]->active_)) children_[i]->refresh();
    }
}

void Object::set_layer_of_all(int layer) {
    layer_ = layer;
    for (Object* child : children_) child->set_layer_of_all(layer);
}

void Object::set_parent(Object* parent, bool keep_world_place) {
    for (const Object* above = parent; above; above = above->parent_) {
        if (above == this) return;
    }
    const Vec3 place = world_position();
    const Quat turn = world_rotation();
    std::erase(scene_.siblings(*this), this);
    parent_ = parent;
    scene_.siblings(*this).push_back(this);
    moved();
    if (keep_world_place) {
        set_world_position(place);
        set_world_rotation(turn);
    }
    refresh();
}

void Object::set_sibling_index(int index) {
    auto& siblings = scene_.siblings(*this);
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
void Object::moved() {
    if (!world_known_) return;
    world_known_ = false;
    for (Object* child : children_) child->moved();
}

const Mat4& Object::to_world() const {
    if (world_known_) return world_;
    world_ = glm::translate(Mat4(1), position_) * glm::mat4_cast(rotation_);
    world_ = glm::scale(world_, scale_);
    if (parent_) world_ = parent_->to_world() * world_;
    world_known_ = true;
    return world_;
}

Vec3 Object::world_position() const { return Vec3(to_world()[3]); }

Quat Object::world_rotation() const {
    return parent_ ? glm::normalize(parent_->world_rotation() * rotation_) : rotation_;
}

Vec3 Object::world_scale() const { return parent_ ? parent_->world_scale() * scale_ : scale_; }

void Object::set_world_position(const Vec3& position) {
    set_position(parent_ ? Vec3(glm::inverse(parent_->to_world()) * Vec4(position, 1)) : position);
}

void Object::set_world_rotation(const Quat& rotation) {
    set_rotation(parent_ ? glm::inverse(parent_->world_rotation()) * rotation : rotation);
}

void Object::adopt(std::unique_ptr<Component> component) {
    Component& added = *component;
    added.object_ = this;
    components_.push_back(std::move(component));
    if (scene_.kind_ == Scene::Kind::shelf) return;
    scene_.join(added);
    added.created();
    refresh();
}

Object& Object::clone(Object* parent) { return scene_.clone(*this, parent); }

void Object::destroy() {
    if (doomed_) return;
    doomed_ = true;
    scene_.doomed_.push_back(id_);
}

void Object::destroy_now() { scene_.remove(*this); }

// Scene

Scene::~Scene() { clear(); }

void Scene::clear() {
    while (!roots_.empty()) remove(*roots_.back());
    sweep();
}

Object& Scene::create(std::string_view name, Object* parent) {
    const ObjectId id{++last_id_};
    Object& object = *(objects_[id] = std::unique_ptr<Object>(new Object(*this, id, name)));
    object.parent_ = parent;
    siblings(object).push_back(&object);
    object.refresh();
    return object;
}

Object& Scene::clone(const Object& source, Object* parent) {
    Clones clones;
    Object& twin = copy(source, parent, clones);
    if (kind_ == Kind::shelf) return twin;

    std::vector<Handle<Component>> fresh;
    for (Component* component : twin.all<Component>()) {
        component->relink(clones);
        join(*component);
        fresh.emplace_back(component);
    }
    for (const auto& component : fresh) {
        if (component) component->created();
    }
    twin.refresh();
    return twin;
}

/// Copies an object and everything below it. Nothing in the copy runs until `clone` has completed
/// it.
Object& Scene::copy(const Object& source, Object* parent, Clones& clones) {
    const ObjectId id{++last_id_};
    Object& twin = *(objects_[id] = std::unique_ptr<Object>(new Object(*this, id, source.name)));
    twin.parent_ = parent;
    siblings(twin).push_back(&twin);
    twin.position_ = source.position_;
    twin.rotation_ = source.rotation_;
    twin.scale_ = source.scale_;
    twin.layer_ = source.layer_;
    twin.active_ = source.active_;
    clones.objects_[&source] = &twin;
    for (const auto& component : source.components_) {
        if (!component->copier_) continue;
        auto copied = component->copier_(*component);
        copied->copier_ = component->copier_;
        copied->object_ = &twin;
        clones.components_[dynamic_cast<const void*>(component.get())] = copied.get();
        twin.components_.push_back(std::move(copied));
    }
    // Loops by index up to the old count, because the list grows during the loop if the copy is
    // placed below its own source.
    const std::size_t count = source.children_.size();
    for (std::size_t i = 0; i < count; ++i) copy(*source.children_[i], &twin, clones);
    return twin;
}

Object* Scene::find(ObjectId id) const {
    const auto found = objects_.find(id);
    return found == objects_.end() ? nullptr : found->second.get();
}

Object* Scene::find(std::string_view name) const {
    const auto search = [&](const auto& self, const std::vector<Object*>& objects) -> Object* {
        for (Object* object : objects) {
            if (!object->active_in_scene()) continue;
            if (object->name == name) return object;
            if (Object* found = self(self, object->children())) return found;
        }
        return nullptr;
    };
    return search(search, roots_);
}

void Scene::join(Component& component) {
    updated_[component.update_order()].push_back(&component);
    fresh_.push_back(&component);
    kinds_.clear();
}

void Scene::each(Step step, Component::StepBit bit) {
    for (const auto& [order, components] : updated_) {
        // Components created during this step are not included until the next one.
        const std::size_t count = components.size();
        for (std::size_t i = 0; i < count; ++i) {
            Component& component = *components[i];
            if (component.started_ && component.shown_ && !(component.idle_ & bit))
                (component.*step)();
        }
    }
}

void Scene::start_new() {
    // Most components that haven't started yet stay hidden for a long time, so they are only
    // checked after a component was shown.
    if (!std::exchange(woken_, false)) return;
    std::vector<Component*> waiting;
    waiting.swap(fresh_);
    std::ranges::stable_sort(waiting, {}, &Component::update_order);
    for (Component* component : waiting) {
        if (!component->running()) {
            if (*component->alive_) fresh_.push_back(component);
            continue;
        }
        component->started_ = true;
        component->start();
    }
}

void Scene::update() {
    start_new();
    each(&Component::update, Component::kUpdate);
}

void Scene::animate() {
    start_new();
    each(&Component::animate, Component::kAnimate);
}

void Scene::late_update() {
    start_new();
    each(&Component::late_update, Component::kLateUpdate);
}

/// Removes an object from the scene and notifies all its components. The memory is freed by the
/// next sweep.
void Scene::remove(Object& object) {
    if (!*object.alive_) return;
    object.active_ = false;
    object.refresh();
    std::erase(siblings(object), &object);
    bury(object);
}

void Scene::bury(Object& object) {
    for (const auto& component : object.components_) remove(*component);
    for (Object* child : object.children_) bury(*child);
    *object.alive_ = false;
    const auto found = objects_.find(object.id_);
    graves_.push_back(std::move(found->second));
    objects_.erase(found);
}

void Scene::remove(Component& component) {
    if (!*component.alive_) return;
    for (RoutineHandle& routine : component.routines_) routine.stop();
    if (kind_ == Kind::live) component.destroyed();
    *component.alive_ = false;
}

void Scene::sweep() {
    // Loops by index, because a `destroyed` function may destroy further objects. These are added
    // to the list during the loop, and are removed in the same sweep.
    for (std::size_t i = 0; i < doomed_.size(); ++i) {
        if (Object* object = find(doomed_[i])) remove(*object);
    }
    doomed_.clear();
    for (std::size_t i = 0; i < doomed_components_.size(); ++i) {
        Component* component = doomed_components_[i].get();
        if (!component) continue;
        component->set_on(false);
        remove(*component);
        auto& siblings = component->object_->components_;
        const auto found = std::ranges::find(siblings, component, &std::unique_ptr<Component>::get);
        component_graves_.push_back(std::move(*found));
        siblings.erase(found);
    }
    doomed_components_.clear();
    if (graves_.empty() && component_graves_.empty()) return;

    const auto gone = [](const Component* component) { return !*component->alive_; };
    kinds_.clear();
    for (auto& [order, components] : updated_) std::erase_if(components, gone);
    std::erase_if(fresh_, gone);
    component_graves_.clear();
    graves_.clear();
}

void Scene::step(float seconds) {
    clock.advance(seconds);
    routines.run_frame();
    update();
    animate();
    late_update();
    sweep();
}

}  // namespace rt

#include "runtime/ui/binder.h"

#include "runtime/log.h"

namespace rt::ui {
namespace {

/// Whether `path` leads from `root` to this object. If `anchored`, the path has to start directly
/// below `root`.
bool leads_to(const Object& object, std::string_view path, const Object& root, bool anchored) {
    const Object* at = &object;
    while (at != &root) {
        const std::size_t slash = path.rfind('/');
        if (at->name != path.substr(slash == path.npos ? 0 : slash + 1)) return false;
        at = at->parent();
        if (slash != path.npos) {
            path.remove_suffix(path.size() - slash);
            if (!at) return false;
            continue;
        }
        if (anchored) return at == &root;
        while (at && at != &root) at = at->parent();
        return at == &root;
    }
    return false;
}

/// Visits all objects below, depth first, until `take` returns true.
template <class Take>
bool each_below(Object& object, const Take& take) {
    for (Object* child : object.children()) {
        if (take(*child) || each_below(*child, take)) return true;
    }
    return false;
}

}  // namespace

const std::vector<Handle<Object>>& PathIndex::named(std::string_view name) {
    constexpr std::hash<std::string_view> hash;
    if (!known_) {
        objects_.clear();
        each_below(object(), [&](Object& below) {
            objects_[hash(below.name)].emplace_back(below);
            return false;
        });
        known_ = true;
    }
    return objects_[hash(name)];
}

/// Calls `take` for each object that matches the path, until it returns true.
template <class Take>
void Mapper::search(std::string_view path, const Take& take) const {
    Object& root = *root_;
    const bool anchored = path.starts_with("./");
    if (anchored) path.remove_prefix(2);
    const auto check = [&](Object& object) {
        return leads_to(object, path, root, anchored) && take(object);
    };
    PathIndex* index = root.get<PathIndex>();
    if (!index) {
        each_below(root, check);
        return;
    }
    const std::string_view name = path.substr(path.rfind('/') + 1);
    for (const Handle<Object>& object : index->named(name)) {
        if (object && check(*object)) return;
    }
}

Object* Mapper::maybe(std::string_view path) const {
    if (!root_ || path.empty()) return root_.get();
    Object* found = nullptr;
    search(path, [&](Object& object) { return found = &object, true; });
    return found;
}

Object* Mapper::object(std::string_view path) const {
    Object* found = maybe(path);
    if (found || !root_) return found;
    PathIndex* index = root_->above<PathIndex>();
    const std::string& screen = index ? index->object().name : root_->name;
    const std::string from = index && &index->object() != root_.get() ? root_->name + " > " : "";
    log_once(screen + " has no " + from + std::string(path));
    if (index) index->missing.push_back(from + std::string(path));
    return nullptr;
}

std::vector<Object*> Mapper::all(std::string_view path) const {
    std::vector<Object*> found;
    if (root_) search(path, [&](Object& object) { return found.push_back(&object), false; });
    return found;
}

void Mapper::rebuild() const {
    if (PathIndex* index = root_ ? root_->above<PathIndex>() : nullptr) index->rebuild();
}

Object& clone_beside(Object& original) {
    Object& copy = original.clone();
    copy.name = original.name + "(Clone)";
    copy.set_active(true);
    return copy;
}

}  // namespace rt::ui

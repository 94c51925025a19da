/*
 * Finds objects below a root by paths of names separated by slashes. Candidates come from the
 * index on the root, looked up by the last name of the path, or from a walk through the whole tree
 * if the root has no index. Either way, `leads_to` confirms each one by following the path
 * backwards through its parents. `find` and `all` are silent about a failed search, while `object`
 * also reports it.
 */
#include "runtime/ui/binder.h"

#include "runtime/log.h"

namespace rt::ui {
namespace {

/// Whether `path` leads from `root` to this object. If `is_anchored`, the path has to start
/// directly below `root`.
bool leads_to(const Object& object, std::string_view path, const Object& root, bool is_anchored) {
    const std::size_t slash = path.rfind('/');  // `npos` + 1 is 0
    if (&object == &root || object.name != path.substr(slash + 1)) return false;
    const Object* above = object.parent();
    if (slash != path.npos)  // the other names have to lead to the parent
        return above && leads_to(*above, path.substr(0, slash), root, is_anchored);
    // Only the first name of a path may lie deeper; the others must be direct children. "panel/ok"
    // matches root/menu/panel/ok but not root/panel/row/ok, and "./panel/ok" matches neither.
    if (is_anchored) return above == &root;
    while (above && above != &root) above = above->parent();
    return above == &root;
}

/// Visits all objects below, depth first, until `visit` returns true.
template <class Visit>
bool visit_below(Object& object, const Visit& visit) {
    for (Object* child : object.children()) {
        if (visit(*child) || visit_below(*child, visit)) return true;
    }
    return false;
}

}  // namespace

// The key is only a hash, so the result can include objects with other names, and callers must
// compare the names themselves. An unknown name gets an empty list.
const std::vector<Handle<Object>>& PathIndex::find_all(std::string_view name) {
    constexpr std::hash<std::string_view> hash;
    if (!is_built_) {
        objects_.clear();
        visit_below(object(), [&](Object& below) {
            objects_[hash(below.name)].emplace_back(below);
            return false;
        });
        is_built_ = true;
    }
    return objects_[hash(name)];
}

/// Calls `visit` for each object that matches the path, until it returns true.
template <class Visit>
void Mapper::visit_matches(std::string_view path, const Visit& visit) const {
    Object& root = *root_;
    const bool is_anchored = path.starts_with("./");
    if (is_anchored) path.remove_prefix(2);
    const auto check = [&](Object& object) {
        return leads_to(object, path, root, is_anchored) && visit(object);
    };
    PathIndex* index = root.get<PathIndex>();
    if (!index) {
        visit_below(root, check);
        return;
    }
    const std::string_view name = path.substr(path.rfind('/') + 1);
    for (const Handle<Object>& object : index->find_all(name)) {
        // A handle can outlive its object, so it is tested before use.
        if (object && check(*object)) return;
    }
}

Object* Mapper::find(std::string_view path) const {
    // An empty path means the root itself.
    if (!root_ || path.empty()) return root_.get();
    Object* found = nullptr;
    visit_matches(path, [&](Object& object) {
        found = &object;
        return true;
    });
    return found;
}

Object* Mapper::object(std::string_view path) const {
    Object* found = find(path);
    if (found || !root_) return found;
    PathIndex* index = root_->above<PathIndex>();
    const std::string& screen = index ? index->object().name : root_->name;
    // Names the root only if the index belongs to an object above it: "shop has no row > price"
    // for root "row", but "shop has no price" for root "shop".
    const std::string from = index && &index->object() != root_.get() ? root_->name + " > " : "";
    log_once(screen + " has no " + from + std::string(path));
    if (index) index->missing.push_back(from + std::string(path));
    return nullptr;
}

std::vector<Object*> Mapper::all(std::string_view path) const {
    std::vector<Object*> found;
    if (!root_) return found;
    visit_matches(path, [&](Object& object) {
        found.push_back(&object);
        return false;  // continue the search
    });
    return found;
}

void Mapper::rebuild_index() const {
    if (PathIndex* index = root_ ? root_->above<PathIndex>() : nullptr) index->rebuild();
}

// The changed name keeps paths to the original from matching the copy, and activating the copy
// lets a hidden original serve as a template.
Object& clone_beside(Object& original) {
    Object& copy = original.clone();
    copy.name = original.name + "(Clone)";
    copy.set_active(true);
    return copy;
}

}  // namespace rt::ui

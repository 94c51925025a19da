/*
 * Checks the life of objects and components in a scene: the order of callbacks, destruction,
 * cloning, and the arithmetic of positions and angles. Small components record their calls or hold
 * handles to others, and the tests drive them with `step`. Ordinary destruction takes effect in
 * two stages, as an object stays findable until the scene is swept.
 */
#include "runtime/scene.h"

#include <gtest/gtest.h>

#include <string>

using rt::Component;
using rt::Handle;
using rt::Object;
using rt::Scene;

namespace {

/// Records the calls that a component gets.
struct CallRecorder : Component {
    // Only a reference is kept, so the string must outlive the component and its last callback.
    explicit CallRecorder(std::string& calls) : calls(calls) {}
    void on_created() override { calls += "created "; }
    void on_shown() override { calls += "shown "; }
    void on_hidden() override { calls += "hidden "; }
    void start() override { calls += "start "; }
    void update() override { calls += "update "; }
    void late_update() override { calls += "late "; }
    void on_destroyed() override { calls += "destroyed "; }
    std::string& calls;
};

struct Link : Component {
    Handle<Object> object_link;
    Handle<Link> component_link;
    // Called for the copy. Without it, the handles of a clone would still point into the pattern
    // it was made from.
    void relink(const rt::CloneMap& clones) override {
        clones.remap(object_link);
        clones.remap(component_link);
    }
};

}  // namespace

TEST(Scene, ComponentCallbacksRunInOrder) {
    Scene scene;
    std::string calls;
    Object& object = scene.create("a");
    object.add<CallRecorder>(calls);
    scene.step();
    // The second step adds no calls, as an inactive object isn't updated. Destroying it later
    // doesn't report "hidden" a second time.
    object.set_active(false);
    scene.step();
    object.destroy();
    // `destroy` only marks the object. The next step removes it and calls `on_destroyed`.
    EXPECT_TRUE(scene.find(object.id()));
    scene.step();
    EXPECT_EQ(calls, "created shown start update late hidden destroyed ");
}

TEST(Scene, HandlesAndIdsBecomeInvalidAfterDestruction) {
    Scene scene;
    Object& parent = scene.create("parent");
    const Handle<Object> child = scene.create("child", &parent);
    const rt::ObjectId id = child->id();
    const Handle<Link> link = child->add<Link>();
    // The parent takes its child and the child's components along, but the handles stay valid
    // until the sweep.
    parent.destroy();
    EXPECT_TRUE(child);
    scene.sweep();
    EXPECT_FALSE(child);
    EXPECT_FALSE(link);
    EXPECT_EQ(scene.find(id), nullptr);
}

TEST(Scene, CloneOfATemplateKeepsItsInnerLinks) {
    Scene shelf(Scene::Kind::templates);
    Object& pattern = shelf.create("window");
    Object& button = shelf.create("button", &pattern);
    // The links cover both kinds of handle, to an object and to a component, and lead from the
    // parent to its child, which is cloned too.
    Link& in_button = button.add<Link>();
    Link& in_window = pattern.add<Link>();
    in_window.object_link = button;
    in_window.component_link = in_button;

    Scene scene;
    Object& twin = scene.clone(pattern);
    const Link& link = *twin.get<Link>();
    EXPECT_EQ(link.object_link.get(), twin.find("button"));
    EXPECT_EQ(link.component_link.get(), twin.find("button")->get<Link>());
    // The name must lead to the copy within this scene and not to the pattern on the shelf.
    EXPECT_EQ(scene.find("button"), twin.find("button"));
}

TEST(Scene, ObjectsCanBeDestroyedDuringUpdates) {
    struct Bomb : Component {
        Handle<Object> target;
        void update() override {
            // `destroy_now` doesn't wait for the sweep. In the second step the handle is empty,
            // hence the check. The new object with its component also makes the scene grow in the
            // middle of the updates.
            if (target) target->destroy_now();
            scene().create("debris").add<Link>();
        }
    };
    Scene scene;
    std::string calls;
    Object& last = scene.create("last");
    scene.create("bomb").add<Bomb>().target = last;
    // The recorder is added after the bomb, although its object is older. It is started but gone
    // before its first update, so the expected text has "start" and no "update".
    last.add<CallRecorder>(calls);
    scene.step();
    scene.step();
    EXPECT_EQ(calls, "created shown start hidden destroyed ");
}

TEST(Scene, ChangingTheParentCanKeepTheWorldPosition) {
    Scene scene;
    Object& parent = scene.create("parent");
    parent.set_position({10, 0, 0});
    parent.set_rotation(rt::quat_of_euler({0, 90, 0}));
    Object& child = scene.create("child");
    child.set_position({1, 2, 3});
    // With `true`, the child's local values are recalculated so that it stays at (1, 2, 3) in the
    // world under the moved and turned parent. Moving the parent by 10 along x then moves the
    // child to x = 11.
    child.set_parent(&parent, true);
    EXPECT_LT(glm::distance(child.world_position(), rt::Vec3(1, 2, 3)), 1e-5f);
    parent.set_position({20, 0, 0});
    EXPECT_LT(glm::distance(child.world_position(), rt::Vec3(11, 2, 3)), 1e-5f);
}

TEST(Scene, EulerAnglesConvertBothWays) {
    // At 90° about x, turns about y and z have the same axis and can't be told apart. The last
    // case expects all of it in y and a z of 0.
    for (const rt::Vec3 angles :
         {rt::Vec3(10, 20, 30), rt::Vec3(-80, 170, -5), rt::Vec3(90, 40, 0)}) {
        const rt::Vec3 back = rt::euler_of_quat(rt::quat_of_euler(angles));
        EXPECT_LT(glm::distance(back, angles), 0.05f) << angles.x;
    }
}

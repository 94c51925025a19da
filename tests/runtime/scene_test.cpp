#include "runtime/scene.h"

#include <gtest/gtest.h>

#include <string>

using rt::Component;
using rt::Handle;
using rt::Object;
using rt::Scene;

namespace {

/// Records the calls that a component gets.
struct Witness : Component {
    explicit Witness(std::string& story) : story(story) {}
    void created() override { story += "created "; }
    void shown() override { story += "shown "; }
    void hidden() override { story += "hidden "; }
    void start() override { story += "start "; }
    void update() override { story += "update "; }
    void late_update() override { story += "late "; }
    void destroyed() override { story += "destroyed "; }
    std::string& story;
};

struct Link : Component {
    Handle<Object> object_link;
    Handle<Link> component_link;
    void relink(const rt::Clones& clones) override {
        clones.remap(object_link);
        clones.remap(component_link);
    }
};

}  // namespace

TEST(Scene, ComponentLivesThroughItsStepsInOrder) {
    Scene scene;
    std::string story;
    Object& object = scene.create("a");
    object.add<Witness>(story);
    scene.step();
    object.set_active(false);
    scene.step();
    object.destroy();
    EXPECT_TRUE(scene.find(object.id()));
    scene.step();
    EXPECT_EQ(story, "created shown start update late hidden destroyed ");
}

TEST(Scene, HandlesAndIdsKnowWhenTheirObjectIsGone) {
    Scene scene;
    Object& parent = scene.create("parent");
    const Handle<Object> child = scene.create("child", &parent);
    const rt::ObjectId id = child->id();
    const Handle<Link> link = child->add<Link>();
    parent.destroy();
    EXPECT_TRUE(child);
    scene.sweep();
    EXPECT_FALSE(child);
    EXPECT_FALSE(link);
    EXPECT_EQ(scene.find(id), nullptr);
}

TEST(Scene, CloneOfATemplateKeepsItsInnerLinks) {
    Scene shelf(Scene::Kind::shelf);
    Object& pattern = shelf.create("window");
    Object& button = shelf.create("button", &pattern);
    Link& in_button = button.add<Link>();
    Link& in_window = pattern.add<Link>();
    in_window.object_link = button;
    in_window.component_link = in_button;

    Scene scene;
    Object& twin = scene.clone(pattern);
    const Link& link = *twin.get<Link>();
    EXPECT_EQ(link.object_link.get(), twin.find("button"));
    EXPECT_EQ(link.component_link.get(), twin.find("button")->get<Link>());
    EXPECT_EQ(scene.find("button"), twin.find("button"));
}

TEST(Scene, ThingsDestroyedWhileTheyAreUpdatedDoNoHarm) {
    struct Bomb : Component {
        Handle<Object> target;
        void update() override {
            if (target) target->destroy_now();
            scene().create("debris").add<Link>();
        }
    };
    Scene scene;
    std::string story;
    Object& last = scene.create("last");
    scene.create("bomb").add<Bomb>().target = last;
    last.add<Witness>(story);
    scene.step();
    scene.step();
    EXPECT_EQ(story, "created shown start hidden destroyed ");
}

TEST(Scene, ChangingTheParentCanKeepTheWorldPlace) {
    Scene scene;
    Object& parent = scene.create("parent");
    parent.set_position({10, 0, 0});
    parent.set_rotation(rt::quat_of_euler({0, 90, 0}));
    Object& child = scene.create("child");
    child.set_position({1, 2, 3});
    child.set_parent(&parent, true);
    EXPECT_LT(glm::distance(child.world_position(), rt::Vec3(1, 2, 3)), 1e-5f);
    parent.set_position({20, 0, 0});
    EXPECT_LT(glm::distance(child.world_position(), rt::Vec3(11, 2, 3)), 1e-5f);
}

TEST(Scene, EulerAnglesGoThereAndBack) {
    for (const rt::Vec3 angles :
         {rt::Vec3(10, 20, 30), rt::Vec3(-80, 170, -5), rt::Vec3(90, 40, 0)}) {
        const rt::Vec3 back = rt::euler_of_quat(rt::quat_of_euler(angles));
        EXPECT_LT(glm::distance(back, angles), 0.05f) << angles.x;
    }
}

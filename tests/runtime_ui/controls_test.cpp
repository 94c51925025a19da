/*
 * Drives buttons, lists, scroll views, sliders and text fields with made-up input and checks how
 * they react. The tests open a template and send events through the stage, and most of them attach
 * handlers that count what happens. A touch takes one frame, so the number of touches and waiting
 * frames decides what counts as a double click and how far a list glides. Wheel, key and text
 * events are sent by replacing the stage's frame handler.
 */
#include <gtest/gtest.h>

#include "runtime/ui/field.h"
#include "runtime/ui/group.h"
#include "runtime/ui/list.h"
#include "runtime/ui/scroll.h"
#include "runtime_ui/stage.h"

namespace {

using namespace rt::ui;
using rt::TouchPhase;

TEST(Pointers, PressTheTopmostButton) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <button name="below" left="0" bottom="0" w="200" h="200"/>
        <box name="cover" left="0" bottom="0" w="100" h="200"><image target="yes"/></box>)");
    int clicks = 0;
    screen.get<Button>("below")->on_click.add([&] { ++clicks; });
    // A new group blocks pointers by default, so the cover stops taps until that is switched off
    // below.
    Group& cover = screen.object("cover")->add<Group>();
    stage.tap(150, 50);
    EXPECT_EQ(clicks, 1);
    stage.tap(50, 50);
    EXPECT_EQ(clicks, 1) << "a covered button shouldn't react";
    cover.blocks_pointers = false;
    stage.tap(50, 50);
    EXPECT_EQ(clicks, 2) << "a cover that isn't solid should let clicks through";
    stage.send_touch(TouchPhase::began, 150, 50);
    stage.send_touch(TouchPhase::ended, 350, 50);
    EXPECT_EQ(clicks, 2) << "a finger that is lifted elsewhere shouldn't click";
    screen.get<Button>("below")->object().add<Group>().accepts_input = false;
    stage.tap(150, 50);
    EXPECT_EQ(clicks, 2) << "a button that takes no input shouldn't react";
}

TEST(Pointers, ScreenMayRemoveItselfWhenPressed) {
    TemplateStage stage;
    const Mapper screen =
        stage.open_template(R"(<button name="end" left="0" bottom="0" w="99" h="99"/>)");
    // The handler destroys the tree that holds the button, and so the handler itself, while the
    // click is still being delivered. The second tap below must not reach the destroyed button.
    screen.get<Button>("end")->on_click.add([root = screen.root()] { root->destroy(); });
    stage.tap(50, 50);
    EXPECT_FALSE(screen);
    stage.tap(50, 50);
}

TEST(Pointers, DoubleClickDoesNotPressANewButton) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <button name="below" left="0" bottom="0" w="200" h="99"/>
        <button name="question" hidden="yes" left="0" bottom="0" w="200" h="99"/>)");
    rt::Object& question = *screen.object("question");
    int answers = 0;
    screen.get<Button>("below")->on_click.add([&] { question.set_active(true); });
    screen.get<Button>("question")->on_click.add([&] { ++answers; });
    const auto wait = [&](int frames) {
        while (frames-- > 0) stage.machine.run_frame();
    };
    stage.tap(50, 50);
    // A distance of 4 still counts as the same place, but the later tap, 100 away, doesn't. A tap
    // takes three frames, so both of these follow soon after the question appears.
    stage.tap(54, 50);
    stage.tap(50, 50);
    EXPECT_EQ(answers, 0);
    stage.tap(150, 50);
    EXPECT_EQ(answers, 1)
        << "a click at another place isn't part of a double click, so it should press the button";

    question.set_active(false);
    wait(60);
    // This tap opens the question again through the button below. After 20 more frames both taps
    // count, which makes 1 + 2 = 3 answers.
    stage.tap(50, 50);
    wait(20);
    stage.tap(50, 50);
    stage.tap(50, 50);
    EXPECT_EQ(answers, 3) << "both clicks should press a button that has been visible for a while";
}

/// The second half of a double click must not press a button that the first half has uncovered.
/// Otherwise, players who always double-click couldn't close a message that covers the button which
/// opens it: the first click would close the message, and the second one would open it again.
TEST(Pointers, DoubleClickDoesNotPressAnUncoveredButton) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <button name="below" left="0" bottom="0" w="200" h="99"/>
        <button name="message" left="0" bottom="0" w="200" h="99"/>)");
    rt::Object& message = *screen.object("message");
    int presses = 0;
    screen.get<Button>("below")->on_click.add([&] { ++presses; });
    screen.get<Button>("message")->on_click.add([&] { message.set_active(false); });
    const auto wait = [&](int frames) {
        while (frames-- > 0) stage.machine.run_frame();
    };
    wait(60);
    stage.tap(50, 50);
    // Together with the last frame of the tap, this puts seven frames between the release and the
    // next press, which is still a double click. The 20 frames further down are enough to end it.
    wait(6);
    stage.tap(50, 50);
    EXPECT_EQ(presses, 0);
    wait(20);
    stage.tap(50, 50);
    stage.tap(50, 50);
    EXPECT_EQ(presses, 2) << "two quick clicks on the same button should both count";
}

// A list whose rows are 18 high with a gap of 2, so one begins every 20 units after a padding of
// 3. The column is told not to place its children, since stacking the few rows that exist would
// ignore their index. `row` lies outside the column and is handed to `rebuild` as the pattern.
constexpr const char* kList = R"(
    <scroll name="view" left="0" bottom="0" w="200" h="100" content="list" bar="bar">
        <column name="list" h="0" spacing="2" padding="0 3 0 3" places="no"/>
        <button name="row" h="18"/></scroll>
    <bar name="bar" left="210" bottom="0" w="10" h="100" handle="thumb"><image name="thumb"/></bar>)";

TEST(VirtualList, KeepsOnlyTheRowsInView) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(kList);
    VirtualList& list = screen.object("view")->add<VirtualList>();
    std::vector<int> filled;
    // The callback gets a slot, not a row number. Slots are used again while scrolling, so the row
    // that one stands for has to be read from `rows()`.
    list.rebuild(*screen.object("row"), 1000,
                 [&](int slot) { filled.push_back(list.rows()[slot].index); });
    // Row 4 spans 83 to 101 from the top and still shows in a view of 100, while row 5 begins at
    // 103.
    EXPECT_EQ(filled, (std::vector{0, 1, 2, 3, 4}));
    ScrollView& view = *screen.get<ScrollView>("view");
    // The content is 3 + 1000 * 20 - 2 + 3 = 20004 high, so each step moves by about 199, or ten
    // rows, and leaves all rows in view behind. A scroll position of 1 is the top and 0 is the
    // bottom.
    for (int i = 0; i <= 100; ++i) {
        view.set_scroll_position({0, 1 - static_cast<float>(i) / 100});
        stage.machine.run_frame();
        ASSERT_LE(list.rows().size(), 5u + 2u);
    }
    EXPECT_EQ(filled.back(), 999);
    EXPECT_EQ(screen.get<ScrollBar>("bar")->value(), 0);
}

TEST(ScrollView, ScrollsWithTheWheelOverItsBar) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(kList);
    VirtualList& list = screen.object("view")->add<VirtualList>();
    list.rebuild(*screen.object("row"), 100, [](int) {});
    stage.machine.run_frame();
    using Kind = rt::DeviceEvent::Kind;
    // This replaces the stage's own frame handler, so `send_touch` would have no effect from here
    // on.
    stage.machine.host.on_frame = [&] {
        // The view ends at 200 and the bar begins at 210, so the pointer is outside the view. The
        // wheel event carries its amount in `position`.
        stage.machine.devices.handle_event({.kind = Kind::pointer, .position = {215, 95}});
        stage.machine.devices.handle_event({.kind = Kind::wheel, .position = {0, -1}});
    };
    stage.machine.run_frame();
    EXPECT_NEAR(screen.get<ScrollView>("view")->content->position.y, 60, 0.01F);
}

TEST(ScrollView, FollowsTheFingerAndSuppressesClicks) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(kList);
    VirtualList& list = screen.object("view")->add<VirtualList>();
    int clicks = 0;
    list.rebuild(*screen.object("row"), 100, [&](int slot) {
        Button& button = *list.rows()[slot].object->get<Button>();
        // A slot can be filled again for another row, so its old handler goes first. Otherwise,
        // one click would count several times.
        button.on_click.clear();
        button.on_click.add([&] { ++clicks; });
    });
    const ScrollView& view = *screen.get<ScrollView>("view");
    stage.send_touch(TouchPhase::began, 50, 20);
    for (float y = 25; y <= 60; y += 5) stage.send_touch(TouchPhase::moved, 50, y);
    // The finger travels 40, but the list may lag behind it, because a small movement still counts
    // as a click.
    EXPECT_NEAR(view.content->position.y, 60 - 30, 12);
    stage.send_touch(TouchPhase::ended, 50, 60);
    const float position_at_release = view.content->position.y;
    for (int i = 0; i < 30; ++i) stage.machine.run_frame();
    EXPECT_GT(view.content->position.y, position_at_release + 20)
        << "the list should continue to scroll by itself";
    EXPECT_EQ(clicks, 0);
    for (int i = 0; i < 300; ++i) stage.machine.run_frame();
    EXPECT_EQ(view.velocity(), rt::Vec2(0));
    stage.tap(50, 50);
    EXPECT_EQ(clicks, 1);
    const auto count_clicks_after_drag = [&](float x, float y) {
        stage.send_touch(TouchPhase::began, 50, 50);
        stage.send_touch(TouchPhase::moved, 50 + x, 50 + y);
        stage.send_touch(TouchPhase::ended, 50 + x, 50 + y);
        // Returning the count also clears it, so every drag is judged alone.
        return std::exchange(clicks, 0);
    };
    clicks = 0;
    EXPECT_EQ(count_clicks_after_drag(5, 15), 1)
        << "a finger that moves slightly should still click";
    EXPECT_EQ(count_clicks_after_drag(80, 0), 1)
        << "the list can't scroll sideways, so this should still click";
    EXPECT_EQ(count_clicks_after_drag(0, 40), 0);
    for (int i = 0; i < 300; ++i) stage.machine.run_frame();
    const float before = view.content->position.y;
    // No moved event is sent, so the whole distance of 40 has to be taken from the place where the
    // finger is lifted.
    stage.send_touch(TouchPhase::began, 50, 30);
    stage.send_touch(TouchPhase::ended, 50, 70);
    EXPECT_NEAR(view.content->position.y, before + 40, 1)
        << "a movement between two frames should scroll the list";
}

TEST(Slider, VerticalDragsScrollTheListInstead) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <scroll name="view" left="0" bottom="0" w="200" h="100" content="list">
            <box name="list" h="300"><slider name="volume" left="0" top="0" w="200" h="50"/></box>
        </scroll>)");
    Slider& slider = *screen.get<Slider>("volume");
    const ScrollView& view = *screen.get<ScrollView>("view");
    const auto drag = [&](float x, float y) {
        stage.send_touch(TouchPhase::began, 50, 75);
        stage.send_touch(TouchPhase::moved, 50 + x, 75 + y);
        stage.send_touch(TouchPhase::ended, 50 + x, 75 + y);
    };
    stage.machine.run_frame();
    // Mostly sideways, this drag belongs to the slider and ends at (50 + 50) / 200 = 0.5.
    drag(50, 5);
    EXPECT_FLOAT_EQ(slider.value(), 0.5F);
    EXPECT_EQ(view.scroll_position().y, 1);
    // The place of the press would mean 50 / 200 = 0.25, so the value must keep nothing of a drag
    // that turns out to be vertical.
    drag(5, 50);
    EXPECT_FLOAT_EQ(slider.value(), 0.5F);
    EXPECT_LT(view.scroll_position().y, 1);
}

/// When a player leaves the options by a key while dragging a gauge, the value reached counts.
TEST(Slider, IsReleasedWhenHidden) {
    TemplateStage stage;
    // The element has no name and is found by the name of its tag.
    const Mapper screen = stage.open_template("<slider left='0' bottom='0' w='200' h='40'/>");
    Slider& slider = *screen.get<Slider>("slider");
    int releases = 0;
    slider.on_release.add([&] { ++releases; });
    stage.send_touch(TouchPhase::began, 50, 20);
    stage.send_touch(TouchPhase::moved, 100, 20);
    // Hiding ends the drag at once, without waiting for a frame, and reports the release.
    slider.object().set_active(false);
    EXPECT_EQ(releases, 1);
    slider.object().set_active(true);
    // The finger is still down, but its new place, 150 / 200 = 0.75, must not reach the slider any
    // more.
    stage.send_touch(TouchPhase::moved, 150, 20);
    stage.send_touch(TouchPhase::ended, 150, 20);
    EXPECT_FLOAT_EQ(slider.value(), 0.5F);
    EXPECT_EQ(releases, 1);

    // A row that was hidden and comes back may show another option, so the drag must not continue
    // there.
    stage.send_touch(TouchPhase::began, 100, 20);
    slider.object().set_active(false);
    slider.object().set_active(true);
    slider.set_value(0.2F);
    stage.send_touch(TouchPhase::moved, 150, 20);
    stage.send_touch(TouchPhase::ended, 150, 20);
    EXPECT_FLOAT_EQ(slider.value(), 0.2F);
}

TEST(TextField, TakesTextsFromAnInputMethod) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <field name="name" left="0" bottom="0" w="200" h="40" label="TEXT1">
            <text name="TEXT1"/></field>)");
    TextField& field = *screen.get<TextField>("name");
    int ends = 0;
    field.on_edit_end.add([&] { ++ends; });
    stage.tap(50, 20);
    ASSERT_TRUE(field.is_editing());
    EXPECT_EQ(TextField::find_edited(stage.machine.scene), &field);

    using Kind = rt::DeviceEvent::Kind;
    const auto send_event = [&](const rt::DeviceEvent& event) {
        // The event has to arrive inside a frame, so the stage's handler is swapped out for one
        // frame and put back afterwards.
        auto frame = std::exchange(stage.machine.host.on_frame,
                                   [&] { stage.machine.devices.handle_event(event); });
        stage.machine.run_frame();
        stage.machine.host.on_frame = std::move(frame);
    };
    // Text that is being composed is only displayed by the label. `text()` stays empty until a
    // text event confirms it.
    send_event({.kind = Kind::composing, .text = "ほし"});
    EXPECT_EQ(screen.get<Text>("TEXT1")->text, "ほし");
    EXPECT_EQ(field.text(), "");
    send_event({.kind = Kind::composing, .text = ""});
    send_event({.kind = Kind::text, .text = "星子"});
    // Backspace removes a whole character, here three bytes of UTF-8.
    send_event({.kind = Kind::key, .code = static_cast<int>(rt::Key::backspace), .down = true});
    EXPECT_EQ(field.text(), "星");
    send_event({.kind = Kind::key, .code = static_cast<int>(rt::Key::enter), .down = true});
    EXPECT_FALSE(field.is_editing());
    EXPECT_EQ(ends, 1);
    field.start_editing();
    send_event({.kind = Kind::composing, .text = "座"});
    field.stop_editing();
    EXPECT_EQ(field.text(), "星座") << "text that is still being composed should be kept";
}

}  // namespace

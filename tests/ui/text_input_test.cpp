/*
 * Drives the name field and the date lists with keys, typed text and taps, and checks what the
 * game then reads back. For the field, typed text arrives as a device event and `CheckString2`
 * takes it over; for the lists, a frame or more passes before a new value is read. Each test
 * deletes its widget at the end.
 */
#include "ui/framework/text_input.h"

#include <gtest/gtest.h>

#include "runtime/ui/canvas.h"
#include "ui/framework/drop_down.h"
#include "ui/framework/screen_state.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;

TEST(TextInput, AcceptsFiveCharactersThatTheFontHas) {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;
    EXPECT_TRUE(TextInput::EndFlag(app))
        << "without an input field, the text input should count as finished";
    Bridge::TextInit(app, {418, 400, 300, 48}, "アルベ");
    TextInput::OnInputField2(app);
    EXPECT_FALSE(TextInput::EndFlag(app));
    const auto type = [&](const char* text) {
        stage.send_event({.kind = rt::DeviceEvent::Kind::text, .text = text});
        TextInput::CheckString2(app);
    };
    const auto press = [&](rt::Key key) { stage.press(key); };
    // Removes the three letters of the initial name, so the field is empty before typing.
    for (int i = 0; i < 3; ++i) press(rt::Key::backspace);
    // The font has no glyph for the emoji, so a full-width question mark takes its place and
    // counts as one character.
    type("星の\U0001F600");
    EXPECT_EQ(TextInput::InputText2(app), "星の？");
    // Three characters are there already, so only the first two of these four fit into the limit
    // of five.
    type("輪が回る");
    EXPECT_EQ(TextInput::InputText2(app), "星の？輪が");
    stage.write_screenshot("text_input");
    rt::Object& field = *seirinki::screen_state(app).text_input.object;
    const rt::Rect seen =
        field.find("Panel")->get<rt::ui::Box>()->screen_rect(*field.get<rt::Camera>());
    EXPECT_NEAR(seen.x, 418, 1);
    EXPECT_NEAR(seen.y, 400, 1);
    EXPECT_NEAR(seen.w, 300, 1);
    for (int i = 0; i < 5; ++i) press(rt::Key::backspace);
    press(rt::Key::enter);
    EXPECT_TRUE(TextInput::EndFlag(app));
    EXPECT_EQ(TextInput::InputText2(app), "アルベ")
        << "an empty name should be replaced by the previous name";
    TextInput::Delete(app);
    stage.run_frames();
}

TEST(DropDown, DaysFollowTheMonth) {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;
    EXPECT_EQ(DropDown::day_entries(2, true).size(), 30u);
    // Index 3 is March, so one entry stands before January. February likewise has 30 entries for
    // 29 days.
    EXPECT_EQ(DropDown::month_entries(false)[3], "Mar");
    DropDown::Init(app, DropDown::InitMode::both, true);
    DropDown::DaysReset(app, 1, 31);
    // Moves on three months from January, to April.
    EXPECT_TRUE(DropDown::ListValueAddRequest(app, DropDown::MonthMode, 3));
    stage.run_frames(2);
    EXPECT_EQ(DropDown::Month(app), 4);
    EXPECT_EQ(DropDown::Day(app), 0) << "April has no 31st, so the day should be reset";
    DropDown::OnDropDown(app, DropDown::MonthMode);
    stage.run_frames(3);
    stage.write_screenshot("drop_down");
    // The list opened at April, so its second visible entry is May.
    stage.tap(486, 233);  // the second entry of the open list
    stage.run_frames(2);
    EXPECT_FALSE(DropDown::GetOpen(app, DropDown::MonthMode));
    EXPECT_EQ(DropDown::Month(app), 5);
    stage.tap(638, 320);  // the day's label
    EXPECT_TRUE(DropDown::GetOpen(app, DropDown::DayMode));
    stage.tap(498, 320);  // the month's label, beside the open list
    EXPECT_FALSE(DropDown::GetOpen(app, DropDown::DayMode));
    DropDown::Delete(app);
    stage.run_frames();
    EXPECT_EQ(DropDown::Month(app), 0);
}

}  // namespace

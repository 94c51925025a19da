#include "ui/framework/text_input.h"

#include <gtest/gtest.h>

#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;

TEST(TextInput, TakesFiveCharactersThatTheFontHas) {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;
    EXPECT_TRUE(TextInput::EndFlag(app)) << "there is no field";
    TextInput::Init2(app, "アルベ");
    TextInput::SetPos(app, {418, 200, 300, 48});
    TextInput::SetMode2(app, TextInput::editable);
    TextInput::OnInputField2(app);
    EXPECT_FALSE(TextInput::EndFlag(app));
    const auto type = [&](const char* text) {
        stage.happen({.kind = rt::DeviceEvent::Kind::text, .text = text});
        TextInput::CheckString2(app);
    };
    const auto press = [&](rt::Key key) { stage.press(key); };
    for (int i = 0; i < 3; ++i) press(rt::Key::backspace);
    type("星の\U0001F600");
    EXPECT_EQ(TextInput::InputText2(app), "星の？");
    type("輪が回る");
    EXPECT_EQ(TextInput::InputText2(app), "星の？輪が");
    stage.shot("text_input");
    for (int i = 0; i < 5; ++i) press(rt::Key::backspace);
    press(rt::Key::enter);
    EXPECT_TRUE(TextInput::EndFlag(app));
    EXPECT_EQ(TextInput::InputText2(app), "アルベ") << "nobody is without a name";
    TextInput::Delete(app);
    stage.run();
}

}  // namespace

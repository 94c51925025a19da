#include "runtime/graphics/gamepads.h"

#include <gtest/gtest.h>

namespace {

/// Virtual pads of the library, and what they report.
struct Pads : testing::Test {
    rt::Gamepads pads;
    rt::Devices devices;

    Pads() { SDL_Init(SDL_INIT_GAMECONTROLLER); }
    ~Pads() override {
        pads.close();
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }
    SDL_Joystick* plug() {
        const int index =
            SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                      SDL_CONTROLLER_BUTTON_MAX, 0);
        const SDL_JoystickID which = SDL_JoystickGetDeviceInstanceID(index);
        happen();
        return SDL_JoystickFromInstanceID(which);
    }
    void happen() {
        std::vector<rt::DeviceEvent> told;
        for (SDL_Event event; SDL_PollEvent(&event);) pads.handle_event(event, told);
        devices.begin_frame();
        for (const rt::DeviceEvent& event : told) devices.handle_event(event);
    }
    void press(SDL_Joystick* pad, bool down) {
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, down);
        happen();
    }
    bool confirms() const { return devices.button(rt::PadButton::south).held; }
};

TEST_F(Pads, PlayWhicheverIsUsed) {
    SDL_Joystick* built_in = plug();
    SDL_Joystick* in_hand = plug();
    ASSERT_TRUE(built_in && in_hand);
    press(in_hand, true);
    EXPECT_TRUE(confirms());
    press(in_hand, false);

    SDL_JoystickSetVirtualAxis(in_hand, SDL_CONTROLLER_AXIS_LEFTX, 32767);
    happen();
    // The idle pad's stick trembles.
    SDL_JoystickSetVirtualAxis(built_in, SDL_CONTROLLER_AXIS_LEFTX, -900);
    happen();
    EXPECT_GT(devices.stick().x, 0.9f);

    press(built_in, true);
    SDL_JoystickDetachVirtual(0);
    happen();
    EXPECT_TRUE(devices.has(rt::DeviceEvent::pad));
    EXPECT_FALSE(confirms()) << "the unplugged pad should have released its button";
    press(in_hand, true);
    EXPECT_TRUE(confirms());
}

}  // namespace

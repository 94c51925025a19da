/*
 * Attaches virtual gamepads to SDL and checks which of them drives the game's devices. Changes of
 * a pad travel through SDL's event queue into `Gamepads`, which turns them into device events, and
 * from there into `Devices`, where the tests read the state.
 */
#include "runtime/graphics/gamepads.h"

#include <gtest/gtest.h>

namespace {

/// Virtual pads of the library, and what they report.
struct Pads : testing::Test {
    rt::Gamepads pads;
    rt::Devices devices;

    Pads() { SDL_Init(SDL_INIT_GAMECONTROLLER); }
    ~Pads() override {
        // The pads have to be closed while SDL's controller system still runs.
        pads.close();
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }
    SDL_Joystick* connect_pad() {
        const int index =
            SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                      SDL_CONTROLLER_BUTTON_MAX, 0);
        // A device index can shift when pads come and go, while the instance id stays with its
        // pad.
        const SDL_JoystickID which = SDL_JoystickGetDeviceInstanceID(index);
        // SDL finds a joystick by its instance id only once it is open, so the event of its
        // arrival has to be handled first.
        handle_events();
        return SDL_JoystickFromInstanceID(which);
    }
    void handle_events() {
        std::vector<rt::DeviceEvent> events;
        for (SDL_Event event; SDL_PollEvent(&event);) pads.handle_event(event, events);
        // Each call counts as one frame: the frame begins before its events are applied.
        devices.begin_frame();
        for (const rt::DeviceEvent& event : events) devices.handle_event(event);
    }
    void press(SDL_Joystick* pad, bool down) {
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, down);
        handle_events();
    }
    bool is_south_held() const { return devices.button(rt::PadButton::south).held; }
};

TEST_F(Pads, TheOneInUseCounts) {
    SDL_Joystick* built_in = connect_pad();
    SDL_Joystick* in_hand = connect_pad();
    ASSERT_TRUE(built_in && in_hand);
    press(in_hand, true);
    EXPECT_TRUE(is_south_held());
    press(in_hand, false);

    SDL_JoystickSetVirtualAxis(in_hand, SDL_CONTROLLER_AXIS_LEFTX, 32767);
    handle_events();
    // The idle pad's stick trembles.
    SDL_JoystickSetVirtualAxis(built_in, SDL_CONTROLLER_AXIS_LEFTX, -900);
    handle_events();
    // A deflection of -900 out of 32768 is below 3 percent and must not take over from the stick
    // that is held.
    EXPECT_GT(devices.stick().x, 0.9f);

    press(built_in, true);
    // Index 0 has to be `built_in`, the pad attached first. It goes away with its button down,
    // while the other pad keeps `has` true.
    SDL_JoystickDetachVirtual(0);
    handle_events();
    EXPECT_TRUE(devices.has(rt::DeviceEvent::pad));
    EXPECT_FALSE(is_south_held()) << "the unplugged pad should have released its button";
    press(in_hand, true);
    EXPECT_TRUE(is_south_held());
}

}  // namespace

/*
 * Checks how input events become the state that a game reads in each frame. Most tests feed events
 * straight into `Devices`, look at the result and call `begin_frame`, which forgets presses,
 * releases and ended touches but keeps what is still held. Others check the steps around it: the
 * queue that spreads events over frames, the mapping of keys, and the visibility of the mouse
 * pointer. The recording test runs a whole machine twice and compares what its frames saw.
 */
#include "runtime/devices.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "runtime/graphics/keys.h"
#include "runtime/machine.h"
#include "support/temporary_folder.h"

using rt::DeviceEvent;
using rt::Devices;
using rt::TouchPhase;
using Kind = rt::DeviceEvent::Kind;

TEST(Devices, ShortPressIsDetected) {
    Devices devices;
    devices.handle_event({Kind::key, static_cast<int>(rt::Key::z), true});
    devices.handle_event({Kind::key, static_cast<int>(rt::Key::z), false});
    // This reference stays bound to the key's state, so the checks after `begin_frame` see the new
    // values without asking again.
    const rt::Press& key = devices.key(rt::Key::z);
    EXPECT_TRUE(key.pressed && key.released && !key.held);
    devices.begin_frame();
    EXPECT_FALSE(key.pressed || key.released);
}

TEST(Devices, QueuedPressesArriveInOrder) {
    const auto press = [](rt::Key key, bool down) {
        return DeviceEvent{Kind::key, static_cast<int>(key), down};
    };
    std::deque<DeviceEvent> waiting{press(rt::Key::down, true), press(rt::Key::down, false),
                                    press(rt::Key::enter, true)};
    const DeviceEvent moved{.kind = Kind::pointer, .position = {9, 9}};
    waiting.push_back(moved);
    for (const rt::Key key : {rt::Key::down, rt::Key::down, rt::Key::enter}) {
        // Each call removes what it returns from the front of `waiting`. A press and a release of
        // the same key must come in different calls, or a game that looks once per frame would
        // miss the change. The pointer event stays behind for the fourth call.
        const std::vector<DeviceEvent> heard = take_frame_events(waiting);
        ASSERT_EQ(heard.size(), 1u);
        EXPECT_EQ(heard[0].code, static_cast<int>(key));
    }
    EXPECT_EQ(take_frame_events(waiting).size(), 1u);
    for (int i = 0; i < 20; ++i) waiting.push_back(press(rt::Key::enter, i % 2 == 0));
    EXPECT_EQ(take_frame_events(waiting).size(), 20u)
        << "all twenty presses and releases should arrive at once";
}

TEST(Devices, TouchesKeepTheirSlotAndEndOnce) {
    Devices devices;
    const auto touch = [&](int slot, TouchPhase phase, float x) {
        devices.handle_event(
            {.kind = Kind::touch, .code = slot, .phase = phase, .position = {x, 0}});
    };
    touch(0, TouchPhase::began, 1);
    touch(1, TouchPhase::began, 2);
    touch(1, TouchPhase::moved, 3);
    // A touch that begins and moves within one frame still counts as begun, so the game can't miss
    // its start, but its position is already the newer one.
    EXPECT_EQ(devices.touches()[1].phase, TouchPhase::began);
    EXPECT_EQ(devices.touches()[1].position.x, 3);
    devices.begin_frame();
    touch(0, TouchPhase::ended, 1);
    touch(0, TouchPhase::began, 9);
    // Slot 0 was used again in the frame in which its touch ended. Both touches are listed, the
    // ended one and the new one, next to slot 1; the ended one disappears with the next
    // `begin_frame`.
    ASSERT_EQ(devices.touches().size(), 3u);
    devices.begin_frame();
    ASSERT_EQ(devices.touches().size(), 2u);
    EXPECT_EQ(devices.touches()[0].phase, TouchPhase::stationary);
    // These 48 touches and the two remaining ones would make 50, so the list has to stop at its
    // limit.
    for (int slot = 2; slot < 50; ++slot) touch(slot, TouchPhase::began, 0);
    EXPECT_EQ(devices.touches().size(), Devices::kMaxTouches);
}

TEST(Devices, UnpluggingAPadReleasesItsButtons) {
    Devices devices;
    devices.handle_event({Kind::connection, DeviceEvent::pad, true});
    devices.handle_event({Kind::pad_button, static_cast<int>(rt::PadButton::south), true});
    devices.handle_event({Kind::connection, DeviceEvent::pad, false});
    EXPECT_FALSE(devices.has(DeviceEvent::pad));
    // No release event came from the pad itself. Without this one the button would stay held for
    // as long as the pad is gone.
    EXPECT_TRUE(devices.button(rt::PadButton::south).released);
}

TEST(Devices, EscapeFirstCancelsComposedText) {
    rt::ComposingDetector composing;
    const auto press = [&](SDL_Keycode key) { return composing.consumes({.sym = key}); };
    EXPECT_FALSE(press(SDLK_ESCAPE));
    // The results don't matter here; the calls only bring the detector into the state of two typed
    // letters that Space has converted.
    press(SDLK_k), press(SDLK_a), press(SDLK_SPACE);
    EXPECT_TRUE(press(SDLK_ESCAPE)) << "the first Escape should only undo the conversion to kanji";
    EXPECT_TRUE(press(SDLK_ESCAPE)) << "the second Escape should delete the letters";
    EXPECT_FALSE(press(SDLK_ESCAPE));
    press(SDLK_a);
    composing.end();
    EXPECT_FALSE(press(SDLK_ESCAPE)) << "the text input has ended, so Escape should reach the game";
}

TEST(Devices, KeysAreMappedByLetterOrElseByPosition) {
    EXPECT_EQ(rt::key_of({.scancode = SDL_SCANCODE_Q, .sym = SDLK_a}), rt::Key::a)
        << "this is a French keyboard";
    // The symbol isn't a Latin letter, so the position of the key decides. In the case above the
    // symbol is one, and it wins over the position.
    EXPECT_EQ(rt::key_of({.scancode = SDL_SCANCODE_M, .sym = 0x44c}), rt::Key::m)
        << "this is a Bulgarian keyboard";
    EXPECT_EQ(rt::key_of({.sym = SDLK_KP_8}), rt::Key::up);
    EXPECT_EQ(rt::key_of({.sym = SDLK_KP_8, .mod = KMOD_NUM}), rt::Key::n8);
    // SDL numbers the keypad's 0 after its 9, so a plain offset from the other digits would miss
    // it.
    EXPECT_EQ(rt::key_of({.sym = SDLK_KP_0, .mod = KMOD_NUM}), rt::Key::n0);
}

TEST(Devices, KeyIsReleasedAsItWasPressed) {
    rt::PressedKeyMap keys;
    SDL_KeyboardEvent event{.type = SDL_KEYDOWN};
    event.keysym = {.scancode = SDL_SCANCODE_KP_8, .sym = SDLK_KP_8};
    EXPECT_EQ(keys.key_for(event), rt::Key::up);
    event.keysym.mod = KMOD_NUM;  // Num Lock was switched on while the key was held
    event.type = SDL_KEYUP;
    // The release must name the key that was pressed. If it were mapped afresh to n8, `up` would
    // stay held. The next press is mapped anew.
    EXPECT_EQ(keys.key_for(event), rt::Key::up);
    event.type = SDL_KEYDOWN;
    EXPECT_EQ(keys.key_for(event), rt::Key::n8);
}

TEST(Devices, MousePointerIsVisibleOnlyWhileTheMouseIsUsed) {
    const auto is_visible_after = [](SDL_Event event) {
        rt::update_cursor_visibility(event);
        return SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE;
    };
    SDL_Event key{.key = {.type = SDL_KEYDOWN}};
    key.key.keysym.sym = SDLK_UP;
    EXPECT_TRUE(is_visible_after({.type = SDL_MOUSEMOTION}));
    EXPECT_FALSE(is_visible_after(key));
    EXPECT_TRUE(is_visible_after({.type = SDL_MOUSEMOTION}));
    // The pointer's state carries over from one check to the next: the mouse motion just before
    // has made it visible, and the repeated key must leave it so.
    key.key.repeat = 1;
    EXPECT_TRUE(is_visible_after(key))
        << "a repeated key shouldn't hide the mouse pointer, or it would flicker";
    EXPECT_FALSE(is_visible_after({.type = SDL_CONTROLLERBUTTONDOWN}));
}

TEST(Devices, RecordedEventsAreReplayedInTheSameFrames) {
    const TemporaryFolder folder;
    const auto run = [&](rt::MachineSettings settings, bool play) {
        settings.width = settings.height = 16;
        settings.headless = true;
        rt::Machine machine(settings);
        std::string log;
        machine.host.on_frame = [&] {
            const Devices& devices = machine.devices;
            log += devices.key(rt::Key::a).held ? "a" : ".";
            if (!devices.typed_text().empty()) log += "<" + devices.typed_text() + ">";
        };
        for (int frame = 0; frame < 8; ++frame) {
            if (play && frame == 2)
                machine.inject_event({Kind::key, static_cast<int>(rt::Key::a), true});
            if (play && frame == 5)
                machine.inject_event({Kind::key, static_cast<int>(rt::Key::a), false});
            // The space inside the text matters, because the words of a recorded event are
            // separated by spaces as well.
            if (play && frame == 6) machine.inject_event({.kind = Kind::text, .text = "星 輪"});
            machine.run_frame();
        }
        return log;
    };
    const std::string first = run({.recording_file = folder / "tape"}, true);
    // One sign per frame: `a` is held in frames 2 to 4, and the text arrives in frame 6 only. The
    // replay injects nothing, so an equal log must come from the file.
    EXPECT_EQ(first, "..aaa..<星 輪>.");
    EXPECT_EQ(run({.replay_file = folder / "tape"}, false), first);
}

TEST(Devices, DamagedRecordingsAreRefused) {
    EXPECT_THROW(rt::parse_event("key"), std::runtime_error);
    EXPECT_THROW(rt::parse_event("knock 1 1 0 0 0"), std::runtime_error);
    Devices devices;
    // These lines are well formed, but their key and slot are out of range. They must be parsed
    // and then do no harm; the test passes if nothing throws or crashes.
    devices.handle_event(rt::parse_event("key 9999 1 0 0 0"));
    devices.handle_event(rt::parse_event("touch -7 1 1 0 0"));
}

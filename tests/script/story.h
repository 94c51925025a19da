#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "bake/scripts.h"
#include "common/sjis.h"
#include "field/actors/frame.h"
#include "input/keys.h"
#include "render/images.h"
#include "render/shapes.h"
#include "script/interpreter.h"
#include "script/message.h"
#include "script/message_drawing.h"
#include "script/message_pages.h"
#include "script/script_image.h"
#include "script/set_up.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/screen.h"

/// A party on an empty map, for tests that show messages.
struct ScriptTest : testing::Test, RenderedGame {
    ScriptTest() {
        seirinki::scripts_init(app);
        TestGame::start_game(6);
        seirinki::char_font_set(app, seirinki::kMainSheet | seirinki::kSystemSheets);
        std::ifstream file(assets_folder() + "/data/sjis.bin");
        std::stringstream table;
        table << file.rdbuf();
        seirinki::sjis_tbl_set(app, table.str());
        app.gamPha = seirinki::kPhaseField;
        app.npc_eve_req = -1;
    }

    /// Loads a map script that consists of a label and the bytes of `block`.
    void load_script(const std::string& block) {
        std::string image =
            std::string("\xff\xfc\x01", 3) + block + std::string("\0\xff\xfc\x02\0", 5);
        std::ranges::copy(image, app.scr_data.begin());
        seirinki::scr_init(app, static_cast<int>(image.size()));
    }
    /// Starts a message. Lines end with a line feed, as in the script's source.
    void show_message(const std::string& text) {
        std::string bytes = bake::to_sjis({}, text);
        std::ranges::replace(bytes, '\n', '\0');
        load_script(bytes);
        app.scr_msg_idx = app.scr_idx;
        seirinki::scr_msg_clr(app);
    }

    /// Runs frames of the field with these keys held.
    void run_frames(int count = 1, std::int64_t keys = 0) {
        while (count-- > 0) {
            app.joyTrg = app.joyCnt = keys;
            seirinki::scr_go(app);
            seirinki::update_characters(app, false);
            seirinki::fillRectGradationRGB(app, 0, 0, 1136, 640, 0x7fa05a, 0x4d7a4a, 100, 100, 0);
            seirinki::cock_disp(app);
            app.not_flip_cnt = app.not_flip_cnt_w = 0;
            if (count > 0) begin_frame();
        }
    }
    /// Waits 20 frames, as if the player were reading, and then presses a key for one frame.
    void press(std::int64_t key) {
        run_frames(20);
        run_frames(1, key);
        run_frames();
    }

    /// Saves the frame as `build/screens/NAME.png`, for visual inspection.
    void write_screenshot(const std::string& name) {
        const std::filesystem::path folder = assets_folder() + "/../screens";
        std::filesystem::create_directories(folder);
        rt::write_png(folder / (name + ".png"), render_frame());
    }
    std::string message_line(std::size_t i) const { return app.a_msg[i]; }
};

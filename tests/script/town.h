#pragma once

#include "bake/baker.h"
#include "bake/scripts.h"
#include "party/items.h"
#include "script/triggers.h"
#include "story.h"
#include "support/paths.h"

/// Runs the game's common script and a map's script, but without the map itself. Tests choose by
/// number which person the party talks to.
struct MapScriptTest : ScriptTest {
    static constexpr int kTalk = 4, kFirstPerson = 2;

    static std::string read_script(const std::string& name) {
        return bake::read_file(source_folder() + "/content/scripts/" + name);
    }
    static const bake::Names& script_names() {
        static const bake::Names cached_names =
            bake::read_names(source_folder() + "/content/scripts");
        return cached_names;
    }
    /// Enters a map that has this text as its script.
    void enter_map(const std::string& script, int map = 1) {
        using namespace seirinki;
        set(app, saved::map, map);
        delete_eve_field_map_tbl(app);
        const std::string image =
            bake::compile_script(read_script("000_common.script"), script_names()) +
            bake::compile_script(script, script_names());
        std::ranges::copy(image, app.scr_data.begin());
        scr_init(app, static_cast<int>(image.size()));
        run_frames(5);
    }
    /// Returns the error that `bake` reports for a script, or an empty string if there is none.
    static std::string compile_error(const std::string& script) {
        try {
            bake::compile_script(script, script_names());
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "";
    }

    void begin_event(int request, int kind, int target) {
        using namespace seirinki;
        set(app, saved::event_target, target);
        set(app, saved::event_initiator, 0);
        set(app, saved::event_kind_scan_offset, get(app, saved::event_kind_table_offset));
        set(app, saved::event_kind, kind);
        set(app, saved::event_request, request);
        set(app, saved::event_running, 1);
        run_frames(5);
    }
    /// Advances the messages until the event is over and chooses the first answer to each question.
    /// Returns the first line of each page.
    std::string finish_event() {
        using namespace seirinki;
        std::string pages, last;
        for (int i = 0; i < 3000 && get(app, saved::event_request); ++i) {
            run_frames(1, i % 12 == 0 ? kSelect : 0);
            begin_frame();
            if (!message_line(0).empty() && message_line(0) != last)
                pages += (last = message_line(0)) + "\n";
        }
        EXPECT_FALSE(get(app, saved::event_running));
        return pages;
    }
    /// Talks to a person, given by their number in the script. Returns the first line of each page.
    std::string talk_to(int person = kFirstPerson) {
        begin_event(2, kTalk, person);
        return finish_event();
    }

    int saved_value(int element) { return get(app, seirinki::saved::save16(element)); }
    int saved_flag(int element) { return get(app, seirinki::saved::save_byte(element)); }
    void set_saved_value(int element, int number) {
        set(app, seirinki::saved::save16(element), number);
    }
};

#pragma once

#include "bake/baker.h"
#include "bake/scripts.h"
#include "party/items.h"
#include "script/triggers.h"
#include "story.h"
#include "support/paths.h"

/// Runs the game's common script and a map's script, but without the map itself. Tests choose by
/// number which person the party talks to.
struct Town : Story {
    static constexpr int kTalk = 4, kFirstPerson = 2;

    static std::string content(const std::string& name) {
        return bake::read_file(source_files() + "/content/scripts/" + name);
    }
    static const bake::Names& names() {
        static const bake::Names known = bake::read_names(source_files() + "/content/scripts");
        return known;
    }
    /// Enters a map that has this text as its script.
    void enter(const std::string& script, int map = 1) {
        using namespace seirinki;
        set(app, saved::map, map);
        delete_eve_field_map_tbl(app);
        const std::string image = bake::compile_script(content("000_common.script"), names()) +
                                  bake::compile_script(script, names());
        std::ranges::copy(image, app.scr_data.begin());
        scr_init(app, static_cast<int>(image.size()));
        frame(5);
    }
    /// Returns the error that `bake` reports for a script, or an empty string if there is none.
    static std::string refusal(const std::string& script) {
        try {
            bake::compile_script(script, names());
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
        frame(5);
    }
    /// Advances the messages until the event is over and chooses the first answer to each question.
    /// Returns the first line of each page.
    std::string read_all() {
        using namespace seirinki;
        std::string said, last;
        for (int i = 0; i < 3000 && get(app, saved::event_request); ++i) {
            frame(1, i % 12 == 0 ? kSelect : 0);
            begin();
            if (!line(0).empty() && line(0) != last) said += (last = line(0)) + "\n";
        }
        EXPECT_FALSE(get(app, saved::event_running));
        return said;
    }
    /// Talks to a person, given by their number in the script. Returns the first line of each page.
    std::string talk(int person = kFirstPerson) {
        begin_event(2, kTalk, person);
        return read_all();
    }

    int value(int element) { return get(app, seirinki::saved::save16(element)); }
    int flag(int element) { return get(app, seirinki::saved::save_byte(element)); }
    void set_value(int element, int number) { set(app, seirinki::saved::save16(element), number); }
};

/*
 * Opens the game's screens and dialogs that have classes, one after another on a test stage, and
 * checks each for template paths that were looked up in vain and for letters that are too small.
 * Frames run between opening and checking, so that a screen's code has had its turn to search for
 * elements. The two helpers return an empty string when nothing is wrong and otherwise a list, so
 * a failed comparison with "" prints the culprits by name.
 */
#include <gtest/gtest.h>

#include "runtime/ui/binder.h"
#include "runtime/ui/text.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/resource_cache.h"
#include "ui/framework/screen_state.h"
#include "ui/screen_stage.h"
#include "ui/screens/screens.h"

namespace {

using namespace seirinki::XdGUI;

std::string missing_paths(seirinki::GameLib& app, int layer) {
    std::string missing;
    // A layer without an object gives a message instead of an empty string, so a screen that
    // doesn't open can't pass as complete.
    const rt::Object* screen = Driver::layer(app, layer)->Obj.get();
    if (!screen) return "the screen should have opened";
    for (const std::string& path : screen->get<rt::ui::PathIndex>()->missing) {
        missing += "\n    " + path;
    }
    return missing;
}

/// Returns the names of a screen's text elements whose letters are too small to read from a sofa,
/// away from the screen.
std::string small_letters(seirinki::GameLib& app, int layer) {
    constexpr float kSmallest = 16;
    std::string small;
    rt::Object* screen = Driver::layer(app, layer)->Obj.get();
    for (const rt::ui::Text* text : screen->all<rt::ui::Text>(false)) {
        if (text->font_size < kSmallest) small += "\n    " + text->object().name;
    }
    return small;
}

/// Opens every screen and dialog that has classes, and names each element that they look for and
/// the template lacks.
TEST(Templates, ContainAllElementsThatScreensUse) {
    ScreenStage stage;
    seirinki::GameLib& app = stage.game.start_game().app;
    seirinki::add_game_screens(app);
    const auto& classes = seirinki::screen_state(app).factories;
    // A screen made of nothing but the base classes goes below; the tested ones then take turns on
    // layer 1.
    add_screen<ViewBase, ControllerBase>(app, "Plain");
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Plain"});
    for (int id = 0; id < static_cast<int>(EPrefab::Count); ++id) {
        const auto screen = static_cast<EPrefab>(id);
        if (!classes.contains(ResourceCache::name_of(screen))) continue;
        Bridge::XdGUIChange(app, {.screen = screen, .layer = 1});
        stage.run_frames(3);
        EXPECT_EQ(missing_paths(app, 1), "")
            << "missing in the template of " << ResourceCache::name_of(screen);
        EXPECT_EQ(small_letters(app, 1), "")
            << "too small letters in " << ResourceCache::name_of(screen);
    }
    const QuantityRequest quantity{.max_count = 9, .initial_count = 1};
    // Counts the dialogs that were really opened. If no name matched a class any more, the loop
    // would skip them all and pass without a check.
    int dialogs = 0;
    for (int id = 0; id < static_cast<int>(EDialog::Count); ++id) {
        const auto dialog = static_cast<EDialog>(id);
        if (!classes.contains(ResourceCache::name_of(dialog))) continue;
        Bridge::DialogBegin(app, dialog,
                            {.text = "いくつ購入しますか？",
                             .sub = "所持　３",
                             .select = {"はい", "いいえ", "あとで"},
                             .param = quantity.pack()});
        stage.run_frames(12);
        EXPECT_EQ(missing_paths(app, DialogLayer), "")
            << "missing in the template of " << ResourceCache::name_of(dialog);
        EXPECT_EQ(small_letters(app, DialogLayer), "")
            << "too small letters in " << ResourceCache::name_of(dialog);
        stage.write_screenshot(ResourceCache::name_of(dialog));
        // Every dialog uses `DialogLayer`, so this one ends, and a frame passes, before the next
        // begins.
        Bridge::DialogEnd(app, 0);
        stage.run_frames();
        ++dialogs;
    }
    EXPECT_GE(dialogs, 6);
}

}  // namespace

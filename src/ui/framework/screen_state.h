#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/ui/template.h"
#include "ui/framework/driver.h"
#include "ui/framework/effect.h"
#include "ui/framework/focus_state.h"
#include "ui/framework/manager.h"
#include "ui/framework/pages.h"
#include "ui/framework/resource_cache.h"
#include "ui/framework/sprite_state.h"
#include "ui/framework/tabs.h"

namespace seirinki {

/// The state of the text field for names.
struct TextInputState {
    rt::Handle<rt::Object> object;
    std::string defaultText;
    bool endFlag = false;
    int mode = 0;
};

/// The state of the screen framework. Without a scene, for example in tests of the game's rules, no
/// screen ever opens.
struct ScreenState {
    rt::Scene* scene = nullptr;
    rt::Resources* resources = nullptr;
    std::unique_ptr<rt::ui::Templates> templates;
    /// The classes of each screen, by the screen's name.
    std::map<std::string, XdGUI::Driver::ScreenFactory, std::less<>> factories;

    std::unique_ptr<XdGUI::ResourceCache::TemplateTable> template_table;
    XdGUI::Driver::State driver;
    XdGUI::Manager::State manager;
    XdGUI::FocusState focus;
    std::vector<XdGUI::OpenPage> pages;  ///< the top page comes last
    /// Time at which the back key last took effect, on the unscaled clock. Used to ignore the
    /// second half of a double press.
    double last_back_time = -1;
    XdGUI::SpriteState sprites;
    XdGUI::Tab::State tabs;

    static constexpr int kLayerAboveField = 3, kLayerAboveBattle = 4;
    /// The engine's layer that contains all layers of the screens.
    int engine_layer = kLayerAboveField;
    XdGUI::EffectState effects;
    bool m_IsDialogEffect = false;  ///< the open dialog waits for an effect
    /// The key presses of all engine passes in this displayed frame, including repeats.
    std::int64_t buffered_presses = 0;
    std::int64_t buffered_new_presses = 0;  ///< like `buffered_presses`, but without repeats
    TextInputState text_input;
    rt::Handle<rt::Object> drop_down;  ///< the date picker (drop_down.h), which no screen uses yet
    /// While the player drags the volume, a sample sound is played from time to time. The next one
    /// is played when `sysTim` has reached this value.
    int next_volume_sample = 0;
    struct {
        bool is_enabled = true;
        bool skips_next = false;  ///< skips the next sound
    } sound;

    const XdGUI::Driver::ScreenFactory* find_factory(std::string_view name) const {
        const auto found = factories.find(name);
        return found == factories.end() ? nullptr : &found->second;
    }
};

ScreenState& screen_state(GameLib& app);

}  // namespace seirinki

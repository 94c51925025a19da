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

/// The text field for names.
struct TextInputState {
    rt::Handle<rt::Object> object;
    std::string defaultText;
    bool endFlag = false;
    int mode = 0;
};

/// What the screen framework keeps for itself. Without a scene, as in tests of rules, no screen
/// ever opens.
struct ScreenWork {
    rt::Scene* scene = nullptr;
    rt::Resources* resources = nullptr;
    std::unique_ptr<rt::ui::Templates> templates;
    std::map<std::string, XdGUI::Driver::MakeClasses, std::less<>> classes;  ///< by screen name

    std::unique_ptr<XdGUI::ResourceCache::Table> table;
    XdGUI::Driver::State driver;
    XdGUI::Manager::State manager;
    XdGUI::FocusState focus;
    std::vector<XdGUI::OpenPage> pages;  ///< the one on top comes last
    double went_back_at = -1;            ///< on the clock that nothing scales
    XdGUI::SpriteState sprites;
    XdGUI::Tab::State tabs;

    static constexpr int kAboveField = 3, kAboveBattle = 4;
    int layer = kAboveField;  ///< of the engine's, that the screens lie on
    XdGUI::EffectState effects;
    bool m_IsDialogEffect = false;  ///< the open dialog waits for an effect
    std::int64_t kept_presses = 0;  ///< of all engine passes in this displayed frame, and ...
    std::int64_t kept_news = 0;     ///< ... what went down in them
    TextInputState text_input;
    rt::Handle<rt::Object> drop_down;  ///< the picker for a date
    int next_volume_sample = 0;        ///< `sysTim` from which a changed volume is heard again
    struct {
        bool on = true;
        bool skip = false;  ///< the next sound is swallowed
    } sound;

    const XdGUI::Driver::MakeClasses* classes_of(std::string_view name) const {
        const auto found = classes.find(name);
        return found == classes.end() ? nullptr : &found->second;
    }
};

ScreenWork& screen_work(GameLib& app);

}  // namespace seirinki

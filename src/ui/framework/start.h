#pragma once

#include <memory>
#include <string_view>

#include "ui/framework/screen_base.h"

namespace rt {
class Font;
class Resources;
class Scene;
}  // namespace rt

namespace seirinki {
struct GameLib;
struct ScreenState;

/// Creates the object that manages the screens. Call once, before any screen opens.
void start_screens(GameLib& app, rt::Scene& scene, rt::Resources& resources,
                   std::shared_ptr<rt::Font> font);

namespace XdGUI {

/// Adds the view and the controller of a screen to its object.
template <class View, class Controller>
std::pair<ViewBase*, ControllerBase*> make_view_and_controller(GameLib& app, rt::Object& object) {
    View& view = object.add<View>(app);
    return {&view, &object.add<Controller>(app)};
}

void add_screen(GameLib& app, std::string_view name,
                std::pair<ViewBase*, ControllerBase*> (*make)(GameLib&, rt::Object&));

/// Registers the classes of a screen, so that it can be opened:
/// `add_screen<Dialog_Select2_View, Dialog_Select2_Controller>(app, "Dialog_Select2")`.
template <class View, class Controller>
void add_screen(GameLib& app, std::string_view name) {
    add_screen(app, name, &make_view_and_controller<View, Controller>);
}
/// Like the overload above, but for a screen without a view class of its own: `add_screen<Bag>(app,
/// "Menu01_item")`.
template <class Controller>
void add_screen(GameLib& app, std::string_view name) {
    add_screen<ViewBase, Controller>(app, name);
}

}  // namespace XdGUI
}  // namespace seirinki

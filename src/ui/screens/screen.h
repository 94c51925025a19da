#pragma once

#include <string_view>
#include <vector>

#include "ui/framework/start.h"

namespace seirinki::XdGUI {

/// A controller that knows the type of its view.
template <class View>
class ControllerOf : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

  protected:
    /// Returns the view. Don't call this before `Setup`.
    View& view() const { return static_cast<View&>(*ControllerBase::view()); }
    bool has_view() const { return ControllerBase::view() != nullptr; }
};

/// The screens that the game has, by the names of their templates.
struct ScreenClasses {
    std::string_view name;
    std::pair<ViewBase*, ControllerBase*> (*make)(GameLib&, rt::Object&);

    static std::vector<ScreenClasses>& all();
};

/// Adds the class of a screen to `ScreenClasses::all()`. Each screen needs one such line beside its
/// class:
/// `const Screen<Bag> kBag{"Menu01_item"};`
/// Use `Screen<View, Controller>` if the view has its own class, too.
template <class... Classes>
struct Screen;

template <class View, class Controller>
struct Screen<View, Controller> {
    explicit Screen(std::string_view name) {
        ScreenClasses::all().push_back({name, &make_view_and_controller<View, Controller>});
    }
};

template <class Controller>
struct Screen<Controller> : Screen<ViewBase, Controller> {
    using Screen<ViewBase, Controller>::Screen;
};

}  // namespace seirinki::XdGUI

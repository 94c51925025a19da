#include "ui/framework/start.h"

#include <charconv>
#include <sstream>

#include "runtime/resources.h"
#include "runtime/ui/pointer.h"
#include "ui/framework/dialogs.h"
#include "ui/framework/pattern.h"
#include "ui/framework/press_animation.h"
#include "ui/framework/screen_state.h"

namespace seirinki {
namespace {

/// An image that templates refer to by name. Its line in sprites.txt is "NAME SHEET PATTERN EDGE…".
/// The edges are the widths of the borders that keep their size when the image is stretched. A
/// single number applies to all four borders. With two numbers, the first applies to left and
/// right, the second to top and bottom.
struct NamedSprite {
    std::string sheet;
    int pattern = 0;
    rt::ui::Sprite::Edges edges;
};
using NamedSprites = std::map<std::string, NamedSprite, std::less<>>;

NamedSprites read_named_sprites(const rt::Resources& resources) {
    NamedSprites sprites;
    std::istringstream lines(resources.text("XdGUI/sprites.txt"));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line.substr(0, line.find('#')));
        std::string name;
        NamedSprite sprite;
        if (!(fields >> name >> sprite.sheet >> sprite.pattern)) continue;
        float side = 0, top = 0;
        fields >> side;
        if (!(fields >> top)) top = side;
        sprite.edges = {side, side, top, top};
        sprites[name] = sprite;
    }
    return sprites;
}

/// Finds an image by "NAME", from the list, or by "SHEET:PATTERN".
rt::ui::SpritePtr find_sprite(GameLib& app, const NamedSprites& names, std::string_view name) {
    using namespace XdGUI;
    const std::size_t colon = name.find(':');
    if (colon != name.npos) {
        int number = 0;
        std::from_chars(name.data() + colon + 1, name.data() + name.size(), number);
        return UiPattern::sheet_pattern(app, name.substr(0, colon), number);
    }
    const auto found = names.find(name);
    if (found == names.end()) throw std::runtime_error("there is no sprite " + std::string(name));
    const auto cut = UiPattern::sheet_pattern(app, found->second.sheet, found->second.pattern);
    if (!cut) return nullptr;
    auto sprite = std::make_shared<rt::ui::Sprite>(*cut);
    sprite->edges = found->second.edges;
    return sprite;
}

}  // namespace

void start_screens(GameLib& app, rt::Scene& scene, rt::Resources& resources,
                   std::shared_ptr<rt::Font> font) {
    ScreenState& state = screen_state(app);
    state.scene = &scene;
    state.resources = &resources;
    state.templates = std::make_unique<rt::ui::Templates>(resources, std::move(font));
    state.templates->find_sprite = [&app,
                                    names = read_named_sprites(resources)](std::string_view name) {
        return find_sprite(app, names, name);
    };
    state.templates->on_element_created = [](rt::Object& object, std::string_view tag) {
        if (tag == "button") object.add<XdGUI::ButtonAnimePushMove>();
    };
    XdGUI::add_dialogs(app);
    rt::Object& manager = scene.create("XdGUIManager");
    manager.add<rt::ui::Pointers>();
    XdGUI::Manager::add_updater(app, manager);
}

void XdGUI::add_screen(GameLib& app, std::string_view name,
                       std::pair<ViewBase*, ControllerBase*> (*make)(GameLib&, rt::Object&)) {
    screen_state(app).factories[std::string(name)] = make;
}

}  // namespace seirinki

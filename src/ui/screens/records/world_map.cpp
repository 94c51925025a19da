/*
 * Draws the world map with its markers and lets the player choose a warp destination, in the list
 * or on the map itself. `Initialize` builds the picture, the markers and the legend before it
 * fills the list, whose rows are places and headings. A press on the map is translated into a row
 * of that list, so that both ways end in `on_chosen`, which checks whether warping is possible and
 * asks before it requests the warp. Map positions are measured from the centre of the image
 * throughout, for markers, cursor and presses.
 */
#include "ui/screens/records/world_map.h"

#include <algorithm>
#include <functional>

#include "activities/warps.h"
#include "data/engine/world.h"
#include "data/tables/map_files.h"
#include "field/map/world_picture.h"
#include "messages/quests.h"
#include "party/story_points.h"
#include "runtime/ui/pointer.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/press_animation.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

using Bridge::Sprite::GetSys00;

// `kGoalIcon` is the first of three consecutive images, 121 to 123, through which `Run` cycles.
constexpr int kGoalIcon = 121, kShipIcon = 260, kAirshipIcon = 261, kUnknownIcon = 248;
struct MarkerIcon {
    int pattern;
    float size;
    float tip_distance = 0;  ///< distance from the icon's centre down to its tip
};
/// The icons, by the kind of marker.
constexpr MarkerIcon kMarkerIcons[] = {{124, 22},       {125, 20},          {144, 16},
                                       {kShipIcon, 32}, {kAirshipIcon, 34}, {kGoalIcon, 44, 14},
                                       {126, 40, 18}};

/// Returns the position of a cell on the map image, relative to its centre.
rt::Vec2 position_on_map(rt::Vec2 map_size, int x, int y) {
    // Cell 0 gives -0.5 and the middle of the world gives 0. On an image 800 wide, a cell at a
    // quarter of the world's width is therefore at -200. The result for y is negated, because
    // cells count downwards while positions on the screen grow upwards.
    const auto fraction = [](int cell) { return static_cast<float>(cell) / kWorldSize - 0.5F; };
    return {fraction(x) * map_size.x, -fraction(y) * map_size.y};
}
// Meant for places, not for headings: `destination` is used directly as an index into the table of
// world points.
rt::Vec2 position_on_map(rt::Vec2 map_size, const WorldMapRow& location) {
    const WorldPointData point = SYSDAT::world_point_table[location.destination];
    return position_on_map(map_size, point.PosX, point.PosY);
}

/// The entry of the legend for the party's best vehicle.
struct VehicleEntry {
    int icon;
    std::string_view text;
};
// The airship is tested first, so that it wins when both points of the story have been reached.
VehicleEntry best_vehicle(const GameLib& app) {
    if (has_reached(app, StoryPoint::airship)) return {kAirshipIcon, "…飛行艇"};
    if (has_reached(app, StoryPoint::ship)) return {kShipIcon, "…船"};
    return {kUnknownIcon, "…？？？"};
}

/// Reports the position of clicks on its object, relative to the centre of the object.
class MapClickArea : public rt::ui::Touchable {
  public:
    // Has to be declared, because the deleted copy constructor suppresses the implicit default
    // constructor, which `add<MapClickArea>()` needs.
    MapClickArea() = default;
    MapClickArea(const MapClickArea&) = delete;

    // Must be set before the first click, because calling an empty `std::function` throws an
    // exception.
    std::function<void(rt::Vec2)> on_press;

    unsigned handled_events() const override { return kClicks; }
    void handle_click(const rt::ui::Pointer& pointer) override {
        const rt::Rect rect = rt::ui::box_of(object()).rect();
        // The inverse matrix brings the pointer into the object's own coordinates, so the result
        // doesn't depend on where the map is or how it is scaled. The centre of the rectangle is
        // then subtracted to match `position_on_map`: with x = -100 and w = 400, a point at 150
        // becomes 50.
        const rt::Vec2 point(glm::inverse(object().to_world()) * rt::Vec4(pointer.point, 0, 1));
        on_press(point - rt::Vec2(rect.x + rect.w / 2, rect.y + rect.h / 2));
    }
};

}  // namespace

void Game01_Walk_Controller::Initialize() {
    const std::string_view map_sheet = GDAT::map_stems[0].mini_map;
    UiPattern::LoadTexture(app, map_sheet);
    screen().get<rt::ui::Image>("map_place/world_map")->sprite =
        UiPattern::GetSprite(app, map_sheet, 0);
    create_markers();
    show_vehicle();
    screen().object("map_place")->add<MapClickArea>().on_press = [this](rt::Vec2 point) {
        on_map_pressed(point);
    };
    // An empty list has no selected entry, so the handler tests for that.
    UiSoftButton& warp = add_button("soft_L_button", "転移", InputFocus::SPECIAL_KEY_X, [this] {
        if (const WorldMapRow* location = selected_entry()) on_chosen(*location);
    });
    // The button is only greyed: pressing it still reaches `on_chosen`, which tells the player why
    // warping isn't possible.
    warp.SetGrayDown(ChkUseMapWorp(app) != WarpStatus::allowed);
    list_.empty_text = "町や村を訪れると";
    // Headings share the row numbers with the places, so `row` indexes the same sequence that
    // `entries` returns.
    list_.can_select = [this](int row) { return !GetWorldMapPlace(app)[row].is_heading(); };
    // Row 0 is a heading and can't be selected. The selection therefore starts at row 1, while the
    // list is scrolled to row 0 to keep the heading in view.
    constexpr int kFirstHeading = 0, kFirstPlace = 1;
    show_list(kFirstPlace, kFirstHeading);
    // Has to follow `show_list`, which fills the list that is counted here.
    warp.Hide(list_.count() == 0);
}

void Game01_Walk_Controller::Setup() {
    ListScreen::Setup();
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAP_WARP);
}

/// Animates the markers of the next goal, on the map and in the list.
void Game01_Walk_Controller::Run() {
    constexpr int kFramesPerImage = 12, kImageCount = 3;
    // The image changes every 12 counts of `sysTim`: at 30, 30 / 12 % 3 is 2 and gives icon 123,
    // and at 36 the cycle starts again with 121.
    const SpritePtr sprite = GetSys00(app, kGoalIcon + app.sysTim / kFramesPerImage % kImageCount);
    for (const auto& goal : goal_icons_)
        if (goal) goal->sprite = sprite;
    // Rows that aren't a goal get the image as well; `fill_row` decides whether it is visible.
    list_.for_each_row(
        [&](UiElementsBaseList& row) { row.GetImage("place/icon_mokuteki")->sprite = sprite; });
}

void Game01_Walk_Controller::create_markers() {
    const std::vector<MapMarker> markers = map_markers(app);
    markers_ = Layout::Make<UiElementsBase>(
        app, screen(), "map_place/mark", static_cast<int>(markers.size()),
        [&](UiElementsBase& element, int i) { set_up_marker(element, markers[i]); });
}

void Game01_Walk_Controller::set_up_marker(UiElementsBase& element, const MapMarker& marker) {
    // `kind` is the index into `kMarkerIcons`, so a new kind of marker needs an entry at the
    // matching position there.
    const MarkerIcon icon = kMarkerIcons[marker.kind];
    rt::ui::Image* image = element.GetImage("icon");
    image->sprite = GetSys00(app, icon.pattern);
    // Remembered for `Run`, which replaces the sprite set above with the current image of the
    // animation.
    if (marker.kind == MapMarker::goal) goal_icons_.emplace_back(image);
    if (marker.kind == MapMarker::party) {
        auto& blink = image->object().add<ImageBlink>();
        blink.m_DataMin = 0.5f;
        blink.m_DataMax = 1.5f;
        blink.SetBlinkActive(true);
    }
    // The marker of a quest is beside its place, so that it doesn't cover the place.
    constexpr float kBesideOffset = 10;
    // A quest's marker moves 10 to the right and 10 up. Others move up by their tip distance, so
    // that the tip and not the centre touches the cell: the goal's icon is raised by 14. Icons
    // without a tip stay centred on it.
    const rt::Vec2 offset =
        marker.kind == MapMarker::quest ? rt::Vec2(kBesideOffset) : rt::Vec2(0, icon.tip_distance);
    const rt::Vec2 map_size = rt::ui::box_of(*screen().object("map_place")).size();
    rt::ui::Box& box = rt::ui::box_of(*element.Root());
    box.size_offset = rt::Vec2(icon.size);
    box.position = position_on_map(map_size, marker.x, marker.y) + offset;
}

/// Shows the party's best vehicle in the legend.
void Game01_Walk_Controller::show_vehicle() {
    const VehicleEntry vehicle = best_vehicle(app);
    screen().get<rt::ui::Image>("legend/vehicle/icon")->sprite = GetSys00(app, vehicle.icon);
    screen().get<rt::ui::Text>("legend/vehicle/TEXT1")->text = vehicle.text;
}

/// Selects the place nearest to a press, because places are closer together than the width of a
/// finger.
void Game01_Walk_Controller::on_map_pressed(rt::Vec2 point) {
    constexpr float kMaxDistance = 40;
    const std::vector<WorldMapRow> locations = entries();
    const rt::Vec2 map_size = rt::ui::box_of(*screen().object("map_place")).size();
    const auto distance = [&](const WorldMapRow& location) {
        // Also keeps headings away from `position_on_map`, which needs a real destination.
        if (location.is_heading()) return kMaxDistance;  // too far away to be selected
        return glm::distance(position_on_map(map_size, location), point);
    };
    const auto nearest = std::ranges::min_element(locations, {}, distance);
    // `min_element` returns the end for an empty list, so that is tested before the iterator is
    // used. A distance of exactly 40 is refused, which is what rules out the headings.
    if (nearest == locations.end() || distance(*nearest) >= kMaxDistance) return;
    // The index in `locations` is also the row in the list, so the pressed place becomes the
    // selected entry and is then handled like one chosen in the list.
    show_list(static_cast<int>(nearest - locations.begin()));
    on_chosen(*selected_entry());
}

// Switches both parts of the row at every call, so that a row can change between heading and place
// without leaving the other part visible.
void Game01_Walk_Controller::fill_row(UiElementsBaseList& row, const WorldMapRow& location) {
    row.GetObj("place")->set_active(!location.is_heading());
    row.GetObj("heading")->set_active(location.is_heading());
    if (location.is_heading()) {
        row.GetText("heading/TEXT1")->text = location.name;
        return;
    }
    row.GetText("place/TEXT1")->text = location.name;
    row.GetImage("place/icon")->sprite = GetSys00(app, location.icon);
    row.GetObj("place/icon_mokuteki")->set_active(location.is_goal);
    row.GetObj("place/icon_quest")->set_active(location.has_quest);
}

// Without a selected place, such as in an empty list, `location` is null and the cursor is hidden.
void Game01_Walk_Controller::show_details(const WorldMapRow* location) {
    rt::Object& cursor = *screen().object("map_place/cursor_down");
    cursor.set_active(location != nullptr);
    if (!location) return;
    const rt::Vec2 map_size = rt::ui::box_of(*screen().object("map_place")).size();
    rt::ui::box_of(cursor).position = position_on_map(map_size, *location);
}

void Game01_Walk_Controller::on_chosen(const WorldMapRow& location) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The general ban is tested before the lock of the single destination, so its message wins if
    // both apply.
    if (ChkUseMapWorp(app) != WarpStatus::allowed) return show_message(GetMapWorpErrMsg(app));
    if (IsTeniLockMap(app, location.destination))
        return show_message(std::string(GetTeniLockMapMsg(app, location.destination)));
    // The destination is copied into the handler, because the answer comes later, when the
    // reference `location` may no longer be valid.
    Bridge::ask_question(
        app, this, {.text = warp_question(app, message::travel_to(location.name))},
        [this, to = location.destination] { request_warp(app, WarpTarget::place, to); });
}

namespace {

const Screen<Game01_Walk_Controller> kGame01Walk{"Game01_Walk"};

}  // namespace

}  // namespace seirinki::XdGUI

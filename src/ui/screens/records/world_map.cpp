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

constexpr int kGoalMark = 121, kShipMark = 260, kAirshipMark = 261, kUnknownMark = 248;
struct MarkerIcon {
    int pattern;
    float size;
    float tip = 0;  ///< distance from the icon's centre down to its tip
};
/// The icons, by the kind of marker.
constexpr MarkerIcon kMarkerIcons[] = {{124, 22},       {125, 20},          {144, 16},
                                       {kShipMark, 32}, {kAirshipMark, 34}, {kGoalMark, 44, 14},
                                       {126, 40, 18}};

/// Returns the position of a cell on the picture, relative to the centre of the picture.
rt::Vec2 position_on_picture(rt::Vec2 size, int x, int y) {
    const auto fraction = [](int cell) { return static_cast<float>(cell) / kWorldSize - 0.5F; };
    return {fraction(x) * size.x, -fraction(y) * size.y};
}
rt::Vec2 position_on_picture(rt::Vec2 size, const WorldMapRow& place) {
    const WorldPointData point = SYSDAT::world_point_table[place.destination];
    return position_on_picture(size, point.PosX, point.PosY);
}

/// Reports the position of clicks on its object, relative to the centre of the object.
class MapClickArea : public rt::ui::Touchable {
  public:
    MapClickArea() = default;
    MapClickArea(const MapClickArea&) = delete;

    std::function<void(rt::Vec2)> on_press;

    unsigned handled_events() const override { return kClicks; }
    void clicked(const rt::ui::Pointer& pointer) override {
        const rt::Rect rect = rt::ui::box_of(object()).rect();
        const rt::Vec2 point(glm::inverse(object().to_world()) * rt::Vec4(pointer.point, 0, 1));
        on_press(point - rt::Vec2(rect.x + rect.w / 2, rect.y + rect.h / 2));
    }
};

}  // namespace

void Game01_Walk_Controller::Initialize() {
    const std::string_view picture = GDAT::map_stems[0].mini_map;
    UiPattern::LoadTexture(app, picture);
    screen().get<rt::ui::Image>("map_place/world_map")->sprite =
        UiPattern::GetSprite(app, picture, 0);
    create_markers();
    screen().object("map_place")->add<MapClickArea>().on_press = [this](rt::Vec2 point) {
        on_map_pressed(point);
    };
    UiSoftButton& warp = add_button("soft_L_button", "転移", InputFocus::SPECIAL_KEY_X, [this] {
        if (const WorldMapRow* place = selected_entry()) on_chosen(*place);
    });
    warp.SetGrayDown(ChkUseMapWorp(app) != WarpStatus::allowed);
    list_.empty_text = "町や村を訪れると";
    list_.can_select = [this](int row) { return !GetWorldMapPlace(app)[row].is_heading(); };
    show_list(1, 0);
    warp.Hide(list_.count() == 0);
}

void Game01_Walk_Controller::Setup() {
    ListScreen::Setup();
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAP_WARP);
}

/// Animates the markers of the next goal, on the map and in the list.
void Game01_Walk_Controller::Run() {
    constexpr int kFrames = 12, kPictures = 3;
    const SpritePtr sprite = GetSys00(app, kGoalMark + app.sysTim / kFrames % kPictures);
    for (const auto& goal : goal_icons_)
        if (goal) goal->sprite = sprite;
    list_.each(
        [&](UiElementsBaseList& row) { row.GetImage("place/icon_mokuteki")->sprite = sprite; });
}

void Game01_Walk_Controller::create_markers() {
    const rt::Vec2 size = rt::ui::box_of(*screen().object("map_place")).size();
    const std::vector<MapMarker> marks = map_markers(app);
    markers_ = Layout::Make<UiElementsBase>(
        app, screen(), "map_place/mark", static_cast<int>(marks.size()),
        [&](UiElementsBase& mark, int i) {
            const MapMarker& marker = marks[i];
            const MarkerIcon icon = kMarkerIcons[marker.kind];
            // The marker of a quest is beside its place, so that it doesn't cover the place.
            const bool is_beside = marker.kind == MapMarker::quest;
            mark.GetImage("icon")->sprite = GetSys00(app, icon.pattern);
            if (marker.kind == MapMarker::goal) goal_icons_.emplace_back(mark.GetImage("icon"));
            if (marker.kind == MapMarker::party) {
                auto& blink = mark.GetImage("icon")->object().add<ImageBlink>();
                blink.m_DataMin = 0.5f;
                blink.m_DataMax = 1.5f;
                blink.SetBlinkActive(true);
            }
            rt::ui::Box& box = rt::ui::box_of(*mark.Root());
            box.stored_size = rt::Vec2(icon.size);
            box.position = position_on_picture(size, marker.x, marker.y) +
                           rt::Vec2(is_beside ? 10 : 0, is_beside ? 10 : icon.tip);
        });
    const bool has_airship = has_reached(app, StoryPoint::airship),
               has_ship = has_reached(app, StoryPoint::ship);
    screen().get<rt::ui::Image>("legend/vehicle/icon")->sprite =
        GetSys00(app, has_airship ? kAirshipMark
                      : has_ship  ? kShipMark
                                  : kUnknownMark);
    screen().get<rt::ui::Text>("legend/vehicle/TEXT1")->text = has_airship ? "…飛行艇"
                                                               : has_ship  ? "…船"
                                                                           : "…？？？";
}

/// Selects the place nearest to a press, because places are closer together than the width of a
/// finger.
void Game01_Walk_Controller::on_map_pressed(rt::Vec2 point) {
    constexpr float kMaxDistance = 40;
    const std::vector<WorldMapRow> places = entries();
    const rt::Vec2 size = rt::ui::box_of(*screen().object("map_place")).size();
    const auto distance = [&](const WorldMapRow& place) {
        return place.is_heading() ? kMaxDistance
                                  : glm::distance(position_on_picture(size, place), point);
    };
    const auto nearest = std::ranges::min_element(places, {}, distance);
    if (nearest == places.end() || distance(*nearest) >= kMaxDistance) return;
    show_list(static_cast<int>(nearest - places.begin()));
    on_chosen(*selected_entry());
}

void Game01_Walk_Controller::fill_row(UiElementsBaseList& row, const WorldMapRow& place) {
    row.GetObj("place")->set_active(!place.is_heading());
    row.GetObj("heading")->set_active(place.is_heading());
    if (place.is_heading()) {
        row.GetText("heading/TEXT1")->text = place.name;
        return;
    }
    row.GetText("place/TEXT1")->text = place.name;
    row.GetImage("place/icon")->sprite = GetSys00(app, place.icon);
    row.GetObj("place/icon_mokuteki")->set_active(place.is_goal);
    row.GetObj("place/icon_quest")->set_active(place.has_quest);
}

void Game01_Walk_Controller::show_details(const WorldMapRow* place) {
    rt::Object& cursor = *screen().object("map_place/cursor_down");
    cursor.set_active(place != nullptr);
    if (!place) return;
    const rt::Vec2 size = rt::ui::box_of(*screen().object("map_place")).size();
    rt::ui::box_of(cursor).position = position_on_picture(size, *place);
}

void Game01_Walk_Controller::on_chosen(const WorldMapRow& place) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (ChkUseMapWorp(app) != WarpStatus::allowed) return show_message(GetMapWorpErrMsg(app));
    if (IsTeniLockMap(app, place.destination))
        return show_message(std::string(GetTeniLockMapMsg(app, place.destination)));
    Bridge::ask_question(app, this, {.text = warp_question(app, message::travel_to(place.name))},
                         [this, to = place.destination] { request_warp(app, WarpTo::place, to); });
}

namespace {

const Screen<Game01_Walk_Controller> kGame01Walk{"Game01_Walk"};

}  // namespace

}  // namespace seirinki::XdGUI

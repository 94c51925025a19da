#include "ui/screens/records/world_map.h"

#include <algorithm>
#include <functional>

#include "data/engine/world.h"
#include "data/tables/map_files.h"
#include "features/warps.h"
#include "field/map/world_picture.h"
#include "party/story.h"
#include "runtime/ui/pointer.h"
#include "say/quests.h"
#include "state/game_system.h"
#include "state/save_map.h"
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

constexpr int kGoalMark = 121, kShipMark = 260, kAirshipMark = 261, kUnknown = 248;
struct Sign {
    int pattern;
    float size;
    float tip = 0;  ///< distance from the icon's centre down to its tip
};
/// The icons, by the kind of marker.
constexpr Sign kSigns[] = {{124, 22},          {125, 20},           {144, 16},    {kShipMark, 32},
                           {kAirshipMark, 34}, {kGoalMark, 44, 14}, {126, 40, 18}};

/// Returns the position of a cell on the picture, relative to the centre of the picture.
rt::Vec2 on_picture(rt::Vec2 size, int x, int y) {
    const auto share = [](int cell) { return static_cast<float>(cell) / kWorldCells - 0.5F; };
    return {share(x) * size.x, -share(y) * size.y};
}
rt::Vec2 on_picture(rt::Vec2 size, const WorldPlace& place) {
    const WorldPointData at = SYSDAT::world_point_table[place.destination];
    return on_picture(size, at.PosX, at.PosY);
}

/// Reports the position of clicks on its object, relative to the centre of the object.
class MapPress : public rt::ui::Touchable {
  public:
    MapPress() = default;
    MapPress(const MapPress&) = delete;

    std::function<void(rt::Vec2)> on_press;

    unsigned takes() const override { return kClicks; }
    void clicked(const rt::ui::Pointer& pointer) override {
        const rt::Rect place = rt::ui::box_of(object()).rect();
        const rt::Vec2 at(glm::inverse(object().to_world()) * rt::Vec4(pointer.point, 0, 1));
        on_press(at - rt::Vec2(place.x + place.w / 2, place.y + place.h / 2));
    }
};

}  // namespace

void Game01_Walk_Controller::Initialize() {
    const std::string_view picture = GDAT::map_stems[0].mini_map;
    UiPattern::LoadTexture(app, picture);
    screen().get<rt::ui::Image>("map_place/world_map")->sprite =
        UiPattern::GetSprite(app, picture, 0);
    draw_marks();
    screen().object("map_place")->add<MapPress>().on_press = [this](rt::Vec2 at) { press(at); };
    UiSoftButton& warp = add_button("soft_L_button", "転移", InputFocus::SPECIAL_KEY_X, [this] {
        if (const WorldPlace* place = thing()) chosen(*place);
    });
    warp.SetGrayDown(ChkUseMapWorp(app) != Warp::allowed);
    list_.empty_text = "町や村を訪れると";
    list_.can_select = [this](int row) { return !GetWorldMapPlace(app)[row].heading(); };
    show(1, 0);
    warp.Hide(list_.count() == 0);
}

void Game01_Walk_Controller::Setup() {
    ListScreen::Setup();
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAP_WARP);
}

/// Animates the markers of the next goal, on the map and in the list.
void Game01_Walk_Controller::Run() {
    constexpr int kFrames = 12, kPictures = 3;
    const SpritePtr now = GetSys00(app, kGoalMark + app.sysTim / kFrames % kPictures);
    for (const auto& goal : goals_)
        if (goal) goal->sprite = now;
    list_.each([&](UiElementsBaseList& row) { row.GetImage("place/icon_mokuteki")->sprite = now; });
}

void Game01_Walk_Controller::draw_marks() {
    const rt::Vec2 size = rt::ui::box_of(*screen().object("map_place")).size();
    const std::vector<WorldMark> marks = world_marks(app);
    marks_ = Layout::Make<UiElementsBase>(
        app, screen(), "map_place/mark", static_cast<int>(marks.size()),
        [&](UiElementsBase& mark, int i) {
            const WorldMark& what = marks[i];
            const Sign sign = kSigns[what.kind];
            // The marker of a quest is beside its place, so that it doesn't cover the place.
            const bool beside = what.kind == WorldMark::quest;
            mark.GetImage("icon")->sprite = GetSys00(app, sign.pattern);
            if (what.kind == WorldMark::goal) goals_.emplace_back(mark.GetImage("icon"));
            if (what.kind == WorldMark::party) {
                auto& blink = mark.GetImage("icon")->object().add<ImageBlink>();
                blink.m_DataMin = 0.5f;
                blink.m_DataMax = 1.5f;
                blink.SetBlinkActive(true);
            }
            rt::ui::Box& box = rt::ui::box_of(*mark.Root());
            box.stored_size = rt::Vec2(sign.size);
            box.position = on_picture(size, what.x, what.y) +
                           rt::Vec2(beside ? 10 : 0, beside ? 10 : sign.tip);
        });
    const bool flies = has_passed(app, Gate::airship), sails = has_passed(app, Gate::ship);
    screen().get<rt::ui::Image>("legend/vehicle/icon")->sprite = GetSys00(app, flies ? kAirshipMark
                                                                               : sails ? kShipMark
                                                                                       : kUnknown);
    screen().get<rt::ui::Text>("legend/vehicle/TEXT1")->text = flies   ? "…飛行艇"
                                                               : sails ? "…船"
                                                                       : "…？？？";
}

/// Selects the place nearest to a press, because places are closer together than the width of a
/// finger.
void Game01_Walk_Controller::press(rt::Vec2 at) {
    constexpr float kReach = 40;
    const std::vector<WorldPlace> places = things();
    const rt::Vec2 size = rt::ui::box_of(*screen().object("map_place")).size();
    const auto away = [&](const WorldPlace& place) {
        return place.heading() ? kReach : glm::distance(on_picture(size, place), at);
    };
    const auto nearest = std::ranges::min_element(places, {}, away);
    if (nearest == places.end() || away(*nearest) >= kReach) return;
    show(static_cast<int>(nearest - places.begin()));
    chosen(*thing());
}

void Game01_Walk_Controller::write(UiElementsBaseList& row, const WorldPlace& place) {
    row.GetObj("place")->set_active(!place.heading());
    row.GetObj("heading")->set_active(place.heading());
    if (place.heading()) {
        row.GetText("heading/TEXT1")->text = place.name;
        return;
    }
    row.GetText("place/TEXT1")->text = place.name;
    row.GetImage("place/icon")->sprite = GetSys00(app, place.icon);
    row.GetObj("place/icon_mokuteki")->set_active(place.goal);
    row.GetObj("place/icon_quest")->set_active(place.quest);
}

void Game01_Walk_Controller::tell(const WorldPlace* place) {
    rt::Object& cursor = *screen().object("map_place/cursor_down");
    cursor.set_active(place != nullptr);
    if (!place) return;
    const rt::Vec2 size = rt::ui::box_of(*screen().object("map_place")).size();
    rt::ui::box_of(cursor).position = on_picture(size, *place);
}

void Game01_Walk_Controller::chosen(const WorldPlace& place) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (ChkUseMapWorp(app) != Warp::allowed) return say(GetMapWorpErrMsg(app));
    if (IsTeniLockMap(app, place.destination))
        return say(std::string(GetTeniLockMapMsg(app, place.destination)));
    Bridge::ask(app, this, {.text = ask_about_warp(app, say::travel_to(place.name))},
                [this, to = place.destination] { request_warp(app, WarpTo::place, to); });
}

namespace {

const Screen<Game01_Walk_Controller> kGame01Walk{"Game01_Walk"};

}  // namespace

}  // namespace seirinki::XdGUI

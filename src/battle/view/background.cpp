#include "battle/view/background.h"

#include <algorithm>
#include <string>

#include "common/random.h"
#include "data/tables/battle_stage.h"
#include "effects/map_air.h"
#include "field/actors/rides.h"
#include "field/map/map_file.h"
#include "field/map/views.h"
#include "render/colours.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

std::string name_of(int number) {
    return (number < 10 ? "btbg0" : "btbg") + std::to_string(number);
}

/// Places that have their own background image. `stage` is the background that would otherwise be
/// used, because it shows the same kind of landscape.
struct PlaceOwn {
    int map, stage, picture;
    int group = -1;  ///< applies only to this group of monsters; -1 for all groups
};
constexpr PlaceOwn kPlacesOwn[]{
    {0, 1, 45, 0},     {0, 1, 45, 1},    {0, 1, 45, 302},  // the first road, in spring
    {24, 14, 24},                                          // the wind shrine
    {25, 5, 25},                                           // the earth shrine
    {22, 18, 26},      {19, 18, 26},                       // the water shrine, and ハイム海峡
    {26, 10, 27},                                          // the light shrine
    {29, 19, 28},      {29, 9, 28},                        // the mithril tower
    {20, 9, 29},                                           // the energy tower
    {13, 9, 40, 151},                                      // a passage of glass
    {28, 18, 41, 178},                                     // a mirror on a tower
    {28, 18, 42},                                          // the tower's halls below the mirror
    {7, 5, 30},                                            // a cellar of カシュナ
    {15, 5, 43},                                           // below a fort
    {3, 3, 31},        {7, 3, 31, 162},  {7, 3, 31, 163},  // quays
    {15, 4, 34, 154},                                      // the captain's room
    {15, 4, 32},                                           // a fort's yard
    {13, 4, 44},                                           // a yard by night, with spectators
    {5, 4, 33, 301},   {30, 4, 33, 174},                   // paved yards
    {30, 22, 35},      {30, 7, 38},                        // the throne room, the halls before it
    {3, 0, 36, 289},                                       // rocks by the sea
    {7, 0, 37, 284},                                       // a ploughed field
};

int picture_of(const GameLib& app, int stage) {
    const int map = get(app, place::map);
    for (const PlaceOwn& own : kPlacesOwn) {
        if (own.map != map || own.stage != stage) continue;
        if (own.group < 0 || own.group == get(app, place::monster_group)) return own.picture;
    }
    return stage;
}

/// Whether the story has chosen a background for this battle. `feature_kind` alone doesn't show
/// this, because it stays set after that battle.
bool story_chooses(const GameLib& app) {
    constexpr int kAnyPlace = 300;  // a group that is fought at the party's current location
    if (app.scr_btl_field < 0 || get(app, place::monster_group) == kAnyPlace) return false;
    const int kind = get(app, place::feature_kind);
    return get(app, place::feature_state) != 0 && (kind == 0 || kind == 2);
}

/// Tiles of the world map that show woods, mountains or hills covered with snow, and the background
/// of battles for each.
constexpr GroundStage kGroundOwn[] = {{8, 10, 8}, {17, 18, 15}, {20, 20, 15}};

/// Returns the first background whose range contains one of these patterns, or -1.
int stage_of(const auto& stages, std::initializer_list<int> patterns) {
    for (const GroundStage& stage : stages) {
        for (const int pattern : patterns) {
            if (stage.low <= pattern && pattern <= stage.high) return stage.stage;
        }
    }
    return -1;
}

int stage_of_world(const GameLib& app) {
    constexpr int kSea = 3, kLastCell = 299;
    if (in_ship(app)) return kSea;
    const int x = std::clamp(app.gchr_x[app.plyIdx] / kCell, 0, kLastCell);
    const int y = std::clamp(app.gchr_y[app.plyIdx] / kCell, 0, kLastCell);
    const int built =
        stage_of(GDAT::world_ptn_btl_btbg_tbl2[0], {app.map_ex_data[x][y], app.map_ex_data2[x][y]});
    if (built >= 0) return built;
    const int pattern = app.map_data_put[x][y] & 0xffff;
    const int own = stage_of(kGroundOwn, {pattern});
    if (own >= 0) return own;
    const int ground = stage_of(GDAT::world_ptn_btl_btbg_tbl[0], {pattern});
    return ground >= 0 ? ground : GDAT::world_default_btl_btbg_tbl[0];
}

/// Applies one of the background's two images, which differ in their decorations.
void decorate(GameLib& app, int number, int variant) {
    constexpr int kVariants = 2;
    const bool high = picture_quality(app) == PictureQuality::high;
    if (variant < 0) variant = srnd(app) % kVariants;
    set_model_material(app, model_place::background,
                       "bg_map/Materials/" + name_of(picture_of(app, number)) +
                           (variant ? "b" : "") + (high ? "" : "_low"));
}

/// Returns the background for the part of the map where the party is, or `usual` if that part has
/// none of its own.
int stage_here(const GameLib& app, const List<AreaStage>& parts, int usual) {
    constexpr int kAnyArea = 99;
    if (parts.size() == 0) return usual;
    const int area = GetMapStopAreaView(app);
    for (const AreaStage& part : parts) {
        if (part.area == area || part.area == kAnyArea) return part.stage;
    }
    return usual;
}

}  // namespace

int BtlMapIdxGet(const GameLib& app) {
    constexpr int kArena = 20;
    if (story_chooses(app)) return app.scr_btl_field;
    if (get(app, place::arena_battle)) return kArena;
    const int map = get(app, place::map);
    return map > 0 ? GetBtlDungeonMapIdx(app, map - 1) : stage_of_world(app);
}

int GetBtlDungeonMapIdx(const GameLib& app, int map) {
    return stage_here(app, GDAT::btl_btbg_chg_tbl[map], GDAT::btl_btbg_tbl[map]);
}

int light_of_stage(const GameLib& app) {
    const auto& maps = GDAT::btlLightUseScrollStopTbl;
    const int map = get(app, place::map);
    return map < maps.size() ? stage_here(app, maps[map], app.keep_btl_field) : app.keep_btl_field;
}

namespace {

/// Stores how much of the background's light remains (see `light_of_place`). This is calculated
/// once per battle, because the party stays in the same place.
struct LightOfPlace : rt::Component {
    Colour colour{1, 1, 1, 1};
};

Colour light_now(const GameLib& app) {
    constexpr int kCovers = 1, kPercent = 100;
    constexpr float kDarkest = 0.6f, kInside = 0.5f, kOutside = 1.15f;
    constexpr int kLitAsDrawn[]{40, 44};  // images of places at night, already lit by lamps
    if (std::ranges::count(kLitAsDrawn, picture_of(app, app.keep_btl_field)) > 0)
        return {1, 1, 1, 1};
    constexpr int kUnderTheSky[]{0,  1,  2,  3,  8,  11, 13, 14, 15, 20,
                                 21, 24, 31, 32, 33, 36, 37, 41, 45};
    const bool outside = std::ranges::count(kUnderTheSky, picture_of(app, app.keep_btl_field)) > 0;
    MapAir::Tint tint;
    if (const int mode = get(app, place::tint_mode)) {
        tint = {colour_of(get(app, place::tint_colour) & 0xffffff,
                          static_cast<float>(get(app, place::tint_opacity)) / kPercent),
                mode != kCovers};
    } else {
        tint = MapAir::tint_at(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    }
    const bool rains = outside && MapAir::weather_now(app) == MapAir::Weather::rain;
    const Colour sky = rains ? Colour{0.74f, 0.74f, 0.7f, 1} : Colour{1, 1, 1, 1};
    if (tint.adding) return sky;
    const float part = std::min(tint.colour.a, kDarkest) * (outside ? kOutside : kInside);
    const auto left = [&](float colour) { return 1 - part * (1 - colour); };
    return {sky.r * left(tint.colour.r), sky.g * left(tint.colour.g), sky.b * left(tint.colour.b),
            1};
}

void take_light(GameLib& app) {
    rt::Object* background = model_object(app, model_place::background);
    if (!background) return;
    auto* light = background->get<LightOfPlace>();
    if (!light) light = &background->add<LightOfPlace>();
    light->colour = light_now(app);
}

}  // namespace

Colour light_of_place(const rt::Object& background) {
    const auto* light = background.get<LightOfPlace>();
    return light ? light->colour : Colour{1, 1, 1, 1};
}

bool lies_in_snow(const GameLib& app) {
    constexpr int kSnow[]{8, 11, 15};
    return std::ranges::count(kSnow, app.keep_btl_field) > 0;
}

void Btl3DMapLoad(GameLib& app, int number, int variant) {
    model_data_read(app, model_place::background, "bg_map/" + name_of(number));
    app.keep_btl_field = static_cast<std::int16_t>(number);
    decorate(app, number, variant);
    take_light(app);
}

void choose_background(GameLib& app) {
    const int number = BtlMapIdxGet(app);
    if (number != app.keep_btl_field || !model_object(app, model_place::background)) {
        return Btl3DMapLoad(app, number, -1);
    }
    const bool goes_on = app.btl_retry_flg || app.btl_mayose_next_btl_flg;
    if (goes_on) return;
    decorate(app, number, -1);
    take_light(app);
}

}  // namespace seirinki

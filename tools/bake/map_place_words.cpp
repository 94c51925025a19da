#include <algorithm>
#include <array>
#include <utility>

#include "bake/map_canvas.h"
#include "bake/map_units.h"
#include "effects/map_lights.h"
#include "effects/map_weather.h"

// Areas and rooms, the doors between them, and properties of parts of a map.

namespace bake {
namespace {

/// The smallest area that fills the screen, which shows 18.9 × 10.7 cells.
constexpr int kMinAreaWidth = 19, kMinAreaHeight = 11;
/// The width of the area around a small room.
constexpr int kRoomAreaWidth = 20;

/// Adds an area. The lines below are relative to its upper left corner.
void start_area(Canvas& canvas, const Box& area) {
    canvas.area = area;
    canvas.origin_x = to_half_cells(area.x);
    canvas.origin_y = to_half_cells(area.y);
    canvas.map.areas.push_back(area);
}

void name_place(Canvas& canvas, const std::string& name, const Box& bounds) {
    if (!canvas.map.named_places.emplace(name, bounds).second)
        throw LineError("the name " + name + " is already used on this map");
}

void read_area(Canvas& canvas, Line& line) {
    canvas.origin_x = canvas.origin_y = 0;
    const Box area = canvas.read_box(line);
    if (area.width < kMinAreaWidth || area.height < kMinAreaHeight)
        throw LineError(
            "an area must have at least 19 x 11 cells, to fill the screen; draw a small room in "
            "the middle of a larger area");
    start_area(canvas, area);
    if (!line.at_end()) name_place(canvas, line.read_word("a name"), area);
}

/// Reads `at X Y`. This ends the current area: the lines below are relative to this cell of the
/// map, and apply to the whole map if they name no place.
void read_origin(Canvas& canvas, Line& line) {
    canvas.origin_x = line.read_half_cells("x");
    canvas.origin_y = line.read_half_cells("y");
    canvas.area = {};
}

char void_letter(const Canvas& canvas) {
    for (const auto& [letter, ground] : canvas.map.letters) {
        if (ground.tile == "void") return letter;
    }
    throw LineError(
        "rooms need a letter for the void around them; add \"letter _ void\" above this line");
}

/// Returns the place for a new area: beside the last area if there is room, else below everything
/// that has been drawn.
Box find_free_area(const MapText& map, int width, int height) {
    constexpr int kGap = 2;
    const Box& last = map.areas.back();
    const bool is_first_room = map.areas.size() == 1;  // goes below the outdoor area
    const int beside = last.x + last.width + kGap;
    const bool fits = !is_first_room && last.y + last.height == map.height() &&
                      beside + width <= std::max(map.width(), 2 * kRoomAreaWidth + kGap) &&
                      height <= last.height;
    return fits ? Box{beside, last.y, width, height} : Box{0, map.height(), width, height};
}

/// Makes the map at least this large. The new cells are empty.
void grow_map(Canvas& canvas, int width, int height) {
    constexpr int kMaxWidth = 255, kMaxHeight = 300;
    MapText& map = canvas.map;
    const auto row_length = static_cast<std::size_t>(std::max(map.width(), width));
    const char empty_letter = void_letter(canvas);
    for (std::string& row : map.rows) row.resize(row_length, empty_letter);
    while (map.height() < height) map.rows.emplace_back(row_length, empty_letter);
    if (map.height() > kMaxHeight || map.width() > kMaxWidth)
        throw LineError("this makes the map larger than the limit of 255 x 300 cells");
}

/// Draws an area that is filled with a letter, either at `at X Y` or where there is room, and
/// returns it. The map grows if necessary.
Box draw_area(Canvas& canvas, Line& line, int width, int height, char letter) {
    MapText& map = canvas.map;
    if (map.rows.empty())
        throw LineError(
            "the map has no size yet; add a line such as \"size 44 30 .\" at its beginning");
    if (map.areas.empty()) map.areas.push_back({0, 0, map.width(), map.height()});
    Box area = find_free_area(map, width, height);
    if (line.accept("at")) area = {line.read_integer("x"), line.read_integer("y"), width, height};
    if (area.x < 0 || area.y < 0) throw LineError("this is outside the map");
    grow_map(canvas, area.x + width, area.y + height);
    for (int y = 0; y < height; ++y) map.rows[area.y + y].replace(area.x, width, width, letter);
    return area;
}

/// Reads `part NAME WIDTH HEIGHT LETTER [at X Y]`: a new area, filled with the letter.
void read_part(Canvas& canvas, Line& line) {
    const std::string name = line.read_word("a name");
    const int width = line.read_integer("a width"), height = line.read_integer("a height");
    if (width < kMinAreaWidth || height < kMinAreaHeight)
        throw LineError("a part must have at least 19 x 11 cells, to fill the screen");
    const char letter = canvas.read_ground_letter(line);
    const Box area = draw_area(canvas, line, width, height, letter);
    name_place(canvas, name, area);
    start_area(canvas, area);
}

/// Returns the letter for a room's doorway. A carpet doesn't continue out of the house: there is a
/// separate mat between the posts.
char doorway_letter(Canvas& canvas, char letter) {
    constexpr char kMat = '\1';  // not used by any map's text
    if (!canvas.map.letters.at(letter).tile.ends_with("carpet") ||
        !canvas.ground_tiles.contains("doormat"))
        return letter;
    canvas.map.letters[kMat] = {"doormat", ""};
    return kMat;
}

/// Adds the room's own door, in the middle below its floor, if another door leads to the room.
void finish_room(Canvas& canvas, const std::string& name, const Box& doorway, char letter,
                 int line) {
    auto& doors = canvas.map.doors;
    const auto door_count = std::ranges::count(doors, name, &Door::name);
    if (door_count == 1) {
        canvas.set_letter(doorway_letter(canvas, letter), doorway.x, doorway.y);
        doors.push_back({name, doorway, kFacesDown, line});
    } else if (door_count == 0) {
        canvas.map.errors.push_back({line,
                                     "no door leads to the room " + name +
                                         "; add one, such as \"house X Y to " + name + "\"",
                                     doorway});
    }
}

/// Shows a small room enlarged: limits the view to the room and its walls, with the aspect ratio of
/// the screen. Larger rooms scroll.
void enlarge_small_room(MapText& map, const Box& room) {
    // All sizes are in half cells, except for the aspect ratio.
    constexpr int kAspectWidth = 16, kAspectHeight = 9;
    constexpr int kScreenWidth = 37, kWall = 2, kDoorwayHeight = 2;
    const Box interior = to_half_cells(room);
    int width = interior.width + 2 * kWall, height = interior.height + 2 * kWall;
    width = std::max(width, (height * kAspectWidth + kAspectHeight - 1) / kAspectHeight);
    height = std::max(height, (width * kAspectHeight + kAspectWidth - 1) / kAspectWidth);
    if (width >= kScreenWidth) return;
    // The middle is that of the room together with the doorway below it.
    const int middle_x = interior.x + interior.width / 2,
              middle_y = interior.y + (interior.height + kDoorwayHeight) / 2;
    const std::size_t area = map.areas.size() - 1;  // the area of this room
    map.close_ups[area] = {middle_x - width / 2, middle_y - height / 2, width, height};
}

/// Keeps light within a room and tints the area around it.
void add_room_light(MapText& map, const Box& room, const Box& area, int line) {
    // Lights don't shine across the edges of this rectangle, which includes the side walls and the
    // wall in front.
    constexpr int kSideWall = 1, kFrontWall = 2;  // half cells
    const auto [x, y, width, height] = to_half_cells(room);
    map.effects.push_back({.kind = MapEffect::light,
                           .bounds = {x - kSideWall, y, width + 2 * kSideWall, height + kFrontWall},
                           .type = seirinki::MapLightCtrl::Zone::kWall,
                           .line = line});
    map.effects.push_back({.kind = MapEffect::tint,
                           .bounds = area,
                           .tint_colour = 0x381820,
                           .tint_percent = 22,
                           .line = line});
}

/// Reads `room NAME WIDTH HEIGHT [of WALL FLOOR WAY-OUT] [at X Y]`: two rows of wall with the floor
/// below them. The other walls are added when the map is complete, see map_walls.cpp.
void read_room(Canvas& canvas, Line& line) {
    constexpr int kWallRows = 2;
    enum LetterIndex { kWallLetter, kFloorLetter, kDoorwayLetter };
    const std::string name = line.read_word("a name");
    const int width = line.read_integer("a width"), height = line.read_integer("a height");
    if (width < 3 || height < kWallRows + 2)
        throw LineError("a room must have at least 3 x 4 cells");
    std::array<char, 3> letters{'W', 'o', 'c'};  // by `LetterIndex`
    if (line.accept("of")) {
        for (char& letter : letters) letter = line.read_letter();
    }
    for (const char letter : letters) canvas.check_letter(letter);
    const Box area = draw_area(canvas, line, std::max(kRoomAreaWidth, width + 2),
                               std::max(kMinAreaHeight, height + 2), void_letter(canvas));
    const Box room{area.x + (area.width - width) / 2, area.y + (area.height - height - 1) / 2,
                   width, height};
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            canvas.set_letter(letters[y < kWallRows ? kWallLetter : kFloorLetter], room.x + x,
                              room.y + y);
        }
    }
    start_area(canvas, area);
    enlarge_small_room(canvas.map, room);
    name_place(canvas, name, room);
    canvas.origin_x = to_half_cells(room.x);
    canvas.origin_y = to_half_cells(room.y);
    const Box doorway{room.x + (width - 1) / 2, room.y + height, 1, 1};
    canvas.deferred_actions.push_back([&canvas, name, doorway, letters, number = line.number()] {
        finish_room(canvas, name, doorway, letters[kDoorwayLetter], number);
    });
    add_room_light(canvas.map, room, area, line.number());
}

void read_door(Canvas& canvas, Line& line) {
    canvas.map.doors.push_back(
        {line.read_word("a name"), canvas.read_cell(line), line.read_direction(), line.number()});
}

void read_named_cell(Canvas& canvas, Line& line) {
    const std::string name = line.read_word("a name");
    name_place(canvas, name, canvas.read_cell(line));
}

/// Reads `led X Y to X Y`: the map's script leads the party from the first cell to the second.
void read_scripted_move(Canvas& canvas, Line& line) {
    const Box from = canvas.read_cell(line);
    line.expect("to");
    canvas.map.scripted_moves.push_back({from, canvas.read_cell(line), line.number()});
}

void read_exit(Canvas& canvas, Line& line) {
    canvas.map.exits.push_back({kOrdinaryExit, canvas.read_box(line), line.number()});
}

/// Reads an exit of a part of the map that has no path to the other parts. The check for places
/// that the party can't reach also starts there.
void read_entrance(Canvas& canvas, Line& line) {
    canvas.map.exits.push_back({kEntrance, canvas.read_box(line), line.number()});
}

/// Reads `NUMBER [X Y WIDTH HEIGHT]`.
NumberedArea read_numbered_area(Canvas& canvas, Line& line, int max_number) {
    const int number = line.read_integer("a number");
    if (number < 0 || number > max_number)
        throw LineError("the first number must be 0 to " + std::to_string(max_number) + ", not " +
                        std::to_string(number));
    return {number, canvas.read_box_or_area(line), line.number()};
}

void read_level(Canvas& canvas, Line& line) {
    constexpr int kMaxLevel = 255;
    canvas.map.levels.push_back(read_numbered_area(canvas, line, kMaxLevel));
}

/// Reads `crossing X Y W H`: a bridge on a higher level that characters can also walk under.
void read_crossing(Canvas& canvas, Line& line) {
    constexpr int kMinLevel = 2, kMaxLevel = 4;
    const Box bridge = canvas.read_box(line);
    const int level = canvas.map.level_at(bridge.x, bridge.y);
    if (level < kMinLevel || level > kMaxLevel)
        throw LineError(
            "a bridge must be higher than the path below it; add \"level 2 X Y W H\" above this "
            "line");
    canvas.map.crossings.push_back(bridge);
}

void read_monsters(Canvas& canvas, Line& line) {
    constexpr int kLastEncounterArea = 70;
    canvas.map.monsters.push_back(read_numbered_area(canvas, line, kLastEncounterArea));
}
void read_icon(Canvas& canvas, Line& line) {
    constexpr int kLastIcon = 5;
    canvas.map.icons.push_back(read_numbered_area(canvas, line, kLastIcon));
}

/// Reads `box NUMBER at X Y THING [COUNT]`.
void read_treasure_box(Canvas& canvas, Line& line) {
    const int number = line.read_integer("the number of the box");
    line.expect("at");
    const Box cell = canvas.read_cell(line);
    const std::string content = line.read_word("the content of the box");
    if (!line.at_end()) line.read_integer("a quantity");  // only used by tables/maps.cpp
    canvas.map.boxes.push_back({number, cell.x, cell.y, content, line.number()});
}

/// Reads `[from quest N] [until quest N]`.
void read_quest_range(Line& line, MapEffect& effect) {
    for (const auto& [word, quest] :
         {std::pair{"from", &effect.from_quest}, {"until", &effect.until_quest}}) {
        if (!line.accept(word)) continue;
        line.expect("quest");
        *quest = line.read_integer("the number of a quest") + 1;  // 0 means no limit
    }
}

/// Reads `light KIND X Y [W H] [breathes] [from quest N] [until quest N]`. The light is in the
/// middle of the cell.
void read_light(Canvas& canvas, Line& line) {
    static constexpr std::array<std::string_view, 6> kKinds{"wall",   "lamp", "small-blue",
                                                            "candle", "blue", "fire"};
    const std::string name = line.read_word("a kind of light");
    const auto kind = std::ranges::find(kKinds, name);
    if (kind == kKinds.end())
        throw LineError(
            "unknown light " + name +
            "; expected lamp, candle, fire, blue, small-blue or wall (which blocks light)");
    constexpr int kCell = to_half_cells(1);
    MapEffect effect{MapEffect::light};
    effect.bounds.x = line.read_half_cells("x") + canvas.origin_x;
    effect.bounds.y = line.read_half_cells("y") + canvas.origin_y;
    effect.bounds.width = line.is_number_next() ? line.read_half_cells("a width") : kCell;
    effect.bounds.height = line.is_number_next() ? line.read_half_cells("a height") : kCell;
    effect.type = static_cast<int>(kind - kKinds.begin());
    effect.is_pulsating = line.accept("breathes");
    read_quest_range(line, effect);
    effect.line = line.number();
    canvas.map.effects.push_back(effect);
}

struct TintName {
    std::string_view name;
    int colour, percent;
    bool is_additive = false;
};
constexpr TintName kTints[]{{"day", 0, 0},
                            {"morning", 0x3a2a10, 60, true},
                            {"gold", 0xf0a040, 16},
                            {"sea", 0x3f7fb0, 18},
                            {"deep", 0x0c2c58, 48},
                            {"dusk", 0x5a3068, 30},
                            {"night", 0x141c4c, 46},
                            {"dark", 0x0c0a2a, 62},
                            {"cave", 0x0a1028, 42},
                            {"snow", 0xb8d4f0, 16},
                            {"smoke", 0x3a2018, 32},
                            {"fire", 0x601808, 30},
                            {"alarm", 0x5a0610, 58},
                            {"violet", 0x38205c, 28},
                            {"dawn", 0x7a4ce0, 32},
                            {"noon", 0x2c2c30, 80, true},
                            {"blue-night", 0x0b2a80, 55},
                            {"temple-sea", 0x0848a0, 42}};

const TintName& find_tint(const std::string& name) {
    const auto tint = std::ranges::find(kTints, name, &TintName::name);
    if (tint != std::end(kTints)) return *tint;
    std::vector<std::string_view> names;
    for (const TintName& entry : kTints) names.push_back(entry.name);
    throw LineError("unknown tint " + name + similar_names(name, names));
}

/// Reads the part of a map to which weather or a tint applies: `everywhere`, `in PART` or `X Y W
/// H`. The default is the area, part or room that the line belongs to. At the top of the text it is
/// the whole map as drawn so far. The rooms of a town are drawn further down, so it doesn't rain
/// there.
Box read_weather_area(Canvas& canvas, Line& line) {
    constexpr Box kEverywhere{0, 0, 255, 255};  // also covers rooms that are drawn later
    if (line.accept("everywhere")) return kEverywhere;
    if (!line.accept("in")) return canvas.read_box_or_area(line);
    const auto place = canvas.map.named_places.find(line.read_word("a part"));
    if (place == canvas.map.named_places.end())
        throw LineError("there is no area, part or place with this name above this line");
    return place->second;
}

/// Reads `tint NAME [X Y W H] [from quest N] [until quest N]`: the colour of a part of the map,
/// which depends on the region and the time of day.
void read_tint(Canvas& canvas, Line& line) {
    const TintName tint = find_tint(line.read_word("a tint"));
    MapEffect effect{MapEffect::tint, read_weather_area(canvas, line)};
    effect.tint_colour = tint.colour;
    effect.tint_percent = tint.percent;
    effect.is_tint_additive = tint.is_additive;
    read_quest_range(line, effect);
    effect.line = line.number();
    canvas.map.effects.push_back(effect);
}

/// Reads `TYPE [X Y W H] [from quest N] [until quest N]`: weather or dark edges of the screen.
/// `keyword` is the first word of the line.
void read_weather_effect(Canvas& canvas, Line& line, MapEffect::Kind kind,
                         const std::string& keyword, const std::vector<std::string_view>& types) {
    const std::string name = line.read_word("a kind of " + keyword);
    const auto type = std::ranges::find(types, name);
    if (type == types.end())
        throw LineError("unknown " + keyword + " " + name + similar_names(name, types));
    MapEffect effect{kind, read_weather_area(canvas, line)};
    effect.type = static_cast<int>(type - types.begin());
    read_quest_range(line, effect);
    effect.line = line.number();
    canvas.map.effects.push_back(effect);
}

void read_weather(Canvas& canvas, Line& line) {
    using seirinki::MapAtmosphere::kWeatherNames;
    read_weather_effect(canvas, line, MapEffect::weather, "weather",
                        {std::begin(kWeatherNames), std::end(kWeatherNames)});
}

/// Reads how dark the edges of the screen are. The game has a row of values for each level.
void read_edges(Canvas& canvas, Line& line) {
    read_weather_effect(canvas, line, MapEffect::vignette, "edges",
                        {"none", "dark", "blurred", "dim", "faint"});
}

/// Reads `mirrors LETTER [X Y W H]`, ground that reflects characters, and `soft LETTER DOTS [X Y W
/// H]`, ground into which they sink.
void read_surface(Canvas& canvas, Line& line, MapEffect::Kind kind) {
    MapEffect effect{kind};
    effect.letter = canvas.read_ground_letter(line);
    if (kind == MapEffect::soft) effect.depth = line.read_integer("a depth in pixels");
    effect.bounds = canvas.read_box_or_area(line);
    effect.line = line.number();
    canvas.map.effects.push_back(effect);
}

/// Reads `hidden X Y W H flag N`, `secret X Y W H like X Y` and `floating X Y W H`: places whose
/// appearance changes or is misleading.
void read_appearance_change(Canvas& canvas, Line& line, MapEffect::Kind kind) {
    MapEffect effect{kind, canvas.read_box(line)};
    if (kind == MapEffect::hidden) {
        line.expect("flag");
        effect.flag = line.read_integer("a flag");
    } else if (kind == MapEffect::secret) {
        line.expect("like");
        const Box model = canvas.read_cell(line);
        effect.to_x = model.x;
        effect.to_y = model.y;
    }
    effect.line = line.number();
    canvas.map.effects.push_back(effect);
}

/// Sets the destination of an effect to the `place` with this name, which may be defined further
/// down in the text.
void set_destination(Canvas& canvas, const std::string& name, std::size_t effect_index, int line) {
    canvas.deferred_actions.push_back([&map = canvas.map, name, effect_index, line] {
        const auto place = map.named_places.find(name);
        if (place == map.named_places.end()) {
            map.errors.push_back({line, "there is no place " + name, {}});
            return;
        }
        map.effects[effect_index].to_x = place->second.x;
        map.effects[effect_index].to_y = place->second.y;
    });
}

/// Reads `… to X Y` or, except for rails, `… to PLACE`, and the options of a moving floor.
void read_movement_effect(Canvas& canvas, Line& line, MapEffect::Kind kind) {
    constexpr int kSpeed = 3, kWaitFrames = 30;  // pixels per frame, frames
    MapEffect effect{kind,
                     kind == MapEffect::fall ? canvas.read_box(line) : canvas.read_cell(line)};
    line.expect("to");
    const bool is_rail = kind == MapEffect::rail;  // needs its end now, for the opposite direction
    if (is_rail || line.is_number_next()) {
        const Box to = canvas.read_cell(line);
        effect.to_x = to.x;
        effect.to_y = to.y;
    } else {
        const std::size_t effect_index = canvas.map.effects.size();  // once it has been added
        set_destination(canvas, line.read_word("a place"), effect_index, line.number());
    }
    effect.line = line.number();
    if (kind == MapEffect::floor) {
        effect.speed =
            line.accept("speed") ? line.read_integer("a speed in pixels per frame") : kSpeed;
        effect.wait_frames =
            line.accept("waits") ? line.read_integer("a number of frames") : kWaitFrames;
        effect.flag = line.accept("flag") ? line.read_integer("a flag") : 0;
    }
    canvas.map.effects.push_back(effect);
    if (is_rail) {
        std::swap(effect.bounds.x, effect.to_x);
        std::swap(effect.bounds.y, effect.to_y);
        canvas.map.effects.push_back(effect);
    }
}

}  // namespace

std::vector<Keyword> place_keywords() {
    return {
        {"area", read_area},
        {"at", read_origin},
        {"part", read_part},
        {"room", read_room},
        {"door", read_door},
        {"place", read_named_cell},
        {"led", read_scripted_move},
        {"exit", read_exit},
        {"entrance", read_entrance},
        {"level", read_level},
        {"crossing", read_crossing},
        {"monsters", read_monsters},
        {"icon", read_icon},
        {"box", read_treasure_box},
        {"light", read_light},
        {"tint", read_tint},
        {"weather", read_weather},
        {"edges", read_edges},
        {"mirrors",
         [](Canvas& canvas, Line& line) { read_surface(canvas, line, MapEffect::reflecting); }},
        {"soft", [](Canvas& canvas, Line& line) { read_surface(canvas, line, MapEffect::soft); }},
        {"hidden", [](Canvas& canvas,
                      Line& line) { read_appearance_change(canvas, line, MapEffect::hidden); }},
        {"secret", [](Canvas& canvas,
                      Line& line) { read_appearance_change(canvas, line, MapEffect::secret); }},
        {"bobs", [](Canvas& canvas,
                    Line& line) { read_appearance_change(canvas, line, MapEffect::floating); }},
        {"rail",
         [](Canvas& canvas, Line& line) { read_movement_effect(canvas, line, MapEffect::rail); }},
        {"floor",
         [](Canvas& canvas, Line& line) { read_movement_effect(canvas, line, MapEffect::floor); }},
        {"fall",
         [](Canvas& canvas, Line& line) { read_movement_effect(canvas, line, MapEffect::fall); }}};
}

}  // namespace bake

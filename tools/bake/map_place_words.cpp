#include <algorithm>
#include <array>
#include <utility>

#include "bake/map_canvas.h"
#include "effects/map_air.h"

// Areas and rooms, the doors between them, and properties of parts of a map.

namespace bake {
namespace {

/// The size of the screen in cells. An area may be one cell narrower, but not lower.
constexpr int kScreenWidth = 20, kScreenHeight = 11;

void enter(Canvas& canvas, const Box& area) {
    canvas.area = area;
    canvas.corner_x = 2 * area.x;
    canvas.corner_y = 2 * area.y;
    canvas.map.areas.push_back(area);
}

void name_place(Canvas& canvas, const std::string& name, const Box& place) {
    if (!canvas.map.names.emplace(name, place).second)
        throw LineError("the name " + name + " is already used on this map");
}

void read_area(Canvas& canvas, Line& line) {
    canvas.corner_x = canvas.corner_y = 0;
    const Box area = canvas.box(line);
    if (area.width < kScreenWidth - 1 || area.height < kScreenHeight)
        throw LineError(
            "an area must have at least 19 x 11 cells, to fill the screen; draw a small room in "
            "the middle of a larger area");
    enter(canvas, area);
    if (!line.done()) name_place(canvas, line.word("a name"), area);
}

void read_at(Canvas& canvas, Line& line) {
    canvas.corner_x = line.halves("x");
    canvas.corner_y = line.halves("y");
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
Box free_place(const MapText& map, int width, int height) {
    constexpr int kGap = 2;
    const Box& last = map.areas.back();
    const int beside = last.x + last.width + kGap;
    const bool fits = map.areas.size() > 1 && last.y + last.height == map.height() &&
                      beside + width <= std::max(map.width(), 2 * kScreenWidth + kGap) &&
                      height <= last.height;
    return fits ? Box{beside, last.y, width, height} : Box{0, map.height(), width, height};
}

/// Adds an area, either at `at X Y` or where there is room. The map grows if necessary.
Box new_area(Canvas& canvas, Line& line, int width, int height, char letter) {
    MapText& map = canvas.map;
    if (map.rows.empty())
        throw LineError(
            "the map has no size yet; add a line such as \"size 44 30 .\" at its beginning");
    if (map.areas.empty()) map.areas.push_back({0, 0, map.width(), map.height()});
    Box place = free_place(map, width, height);
    if (line.take("at")) place = {line.whole("x"), line.whole("y"), width, height};
    if (place.x < 0 || place.y < 0) throw LineError("this is outside the map");
    const std::size_t wide = static_cast<std::size_t>(std::max(map.width(), place.x + place.width));
    const char around = void_letter(canvas);
    for (std::string& row : map.rows) row.resize(wide, around);
    while (map.height() < place.y + height) map.rows.emplace_back(wide, around);
    if (map.height() > 300 || map.width() > 255)
        throw LineError("this makes the map larger than the limit of 255 x 300 cells");
    for (int y = 0; y < height; ++y) {
        map.rows[place.y + y].replace(place.x, width, width, letter);
    }
    return place;
}

void read_part(Canvas& canvas, Line& line) {
    const std::string name = line.word("a name");
    const int width = line.whole("a width"), height = line.whole("a height");
    if (width < kScreenWidth - 1 || height < kScreenHeight)
        throw LineError("a part must have at least 19 x 11 cells, to fill the screen");
    const char letter = canvas.known_letter(line);
    const Box place = new_area(canvas, line, width, height, letter);
    name_place(canvas, name, place);
    enter(canvas, place);
}

/// Returns the letter for a room's doorway. A carpet doesn't continue out of the house: there is a
/// separate mat between the posts.
char mat_for(Canvas& canvas, char letter) {
    constexpr char kMat = '\1';  // not used by any map's text
    if (!canvas.map.letters.at(letter).tile.ends_with("carpet") ||
        !canvas.ground.contains("doormat"))
        return letter;
    canvas.map.letters[kMat] = {"doormat", ""};
    return kMat;
}

/// Adds the room's own door, in the middle below its floor, if another door leads to the room.
void finish_room(Canvas& canvas, const std::string& name, const Box& way_out, char letter,
                 int line) {
    auto& doors = canvas.map.doors;
    const auto ends = std::ranges::count(doors, name, &Door::name);
    if (ends == 1) {
        canvas.put(mat_for(canvas, letter), way_out.x, way_out.y);
        doors.push_back({name, way_out, 3, line});
    } else if (ends == 0) {
        canvas.map.troubles.push_back({line,
                                       "no door leads to the room " + name +
                                           "; add one, such as \"house X Y to " + name + "\"",
                                       way_out});
    }
}

/// Limits the view of a small room to the room and its walls, with the aspect ratio of the screen.
/// Larger rooms scroll.
void see_from_near(MapText& map, const Box& room) {
    constexpr int kWide = 16, kHigh = 9, kScreen = 37;  // half cells
    int width = 2 * room.width + 4, height = 2 * room.height + 4;
    width = std::max(width, (height * kWide + kHigh - 1) / kHigh);
    height = std::max(height, (width * kHigh + kWide - 1) / kWide);
    if (width >= kScreen) return;
    map.near[map.areas.size() - 1] = {2 * room.x + room.width - width / 2,
                                      2 * room.y + room.height + 1 - height / 2, width, height};
}

/// Reads `room NAME WIDTH HEIGHT [of WALL FLOOR WAY-OUT] [at X Y]`: two rows of wall with the floor
/// below them. The other walls are added when the map is complete, see map_walls.cpp.
void read_room(Canvas& canvas, Line& line) {
    constexpr int kWallRows = 2;
    const std::string name = line.word("a name");
    const int width = line.whole("a width"), height = line.whole("a height");
    if (width < 3 || height < kWallRows + 2)
        throw LineError("a room must have at least 3 x 4 cells");
    std::array<char, 3> letters{'W', 'o', 'c'};
    if (line.take("of")) {
        for (char& letter : letters) letter = line.letter();
    }
    for (const char letter : letters) canvas.check_letter(letter);
    const Box area = new_area(canvas, line, std::max(kScreenWidth, width + 2),
                              std::max(kScreenHeight, height + 2), void_letter(canvas));
    const Box room{area.x + (area.width - width) / 2, area.y + (area.height - height - 1) / 2,
                   width, height};
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            canvas.put(letters[y < kWallRows ? 0 : 1], room.x + x, room.y + y);
        }
    }
    enter(canvas, area);
    see_from_near(canvas.map, room);
    name_place(canvas, name, room);
    canvas.corner_x = 2 * room.x;
    canvas.corner_y = 2 * room.y;
    const Box way_out{room.x + (width - 1) / 2, room.y + height, 1, 1};
    canvas.later.push_back([&canvas, name, way_out, letters, number = line.number()] {
        finish_room(canvas, name, way_out, letters[2], number);
    });
    // Light stays within the room.
    Spot wall{Spot::light, {2 * room.x - 1, 2 * room.y, 2 * room.width + 2, 2 * room.height + 2}};
    wall.line = line.number();
    canvas.map.spots.push_back(wall);
    Spot indoors{Spot::tint, area, 0x38, 0x18, 0x20, 22};
    indoors.line = line.number();
    canvas.map.spots.push_back(indoors);
}

void read_door(Canvas& canvas, Line& line) {
    Door door{line.word("a name"), canvas.cell(line), 0, line.number()};
    door.facing = line.direction();
    canvas.map.doors.push_back(door);
}

void read_place(Canvas& canvas, Line& line) {
    const std::string name = line.word("a name");
    name_place(canvas, name, canvas.cell(line));
}

/// Reads `led X Y to X Y`: the map's script moves characters from the first place to the second.
void read_led(Canvas& canvas, Line& line) {
    const Box from = canvas.cell(line);
    line.expect("to");
    canvas.map.led.push_back({from, canvas.cell(line), line.number()});
}

void read_exit(Canvas& canvas, Line& line) {
    canvas.map.exits.push_back({0, canvas.box(line), line.number()});
}

/// Reads an exit of a part of the map that has no path to the other parts. The check for places
/// that the party can't reach also starts there.
void read_entrance(Canvas& canvas, Line& line) {
    canvas.map.exits.push_back({1, canvas.box(line), line.number()});
}

/// Reads `NUMBER [X Y WIDTH HEIGHT]`.
Marked marked(Canvas& canvas, Line& line, int highest) {
    const int number = line.whole("a number");
    if (number < 0 || number > highest)
        throw LineError("the first number must be 0 to " + std::to_string(highest) + ", not " +
                        std::to_string(number));
    return {number, canvas.box_or_area(line), line.number()};
}

void read_level(Canvas& canvas, Line& line) {
    canvas.map.levels.push_back(marked(canvas, line, 255));
}

/// Reads `crossing X Y W H`: a bridge on a higher level that characters can also walk under.
void read_crossing(Canvas& canvas, Line& line) {
    constexpr int kLowest = 2, kHighest = 4;
    const Box bridge = canvas.box(line);
    const int level = canvas.map.level(bridge.x, bridge.y);
    if (level < kLowest || level > kHighest)
        throw LineError(
            "a bridge must be higher than the path below it; add \"level 2 X Y W H\" above this "
            "line");
    canvas.map.crossings.push_back(bridge);
}

void read_monsters(Canvas& canvas, Line& line) {
    canvas.map.monsters.push_back(marked(canvas, line, 70));
}
void read_icon(Canvas& canvas, Line& line) { canvas.map.icons.push_back(marked(canvas, line, 5)); }

/// Reads `box NUMBER at X Y THING [COUNT]`.
void read_box(Canvas& canvas, Line& line) {
    const int number = line.whole("the number of the box");
    line.expect("at");
    const Box cell = canvas.cell(line);
    const std::string content = line.word("the content of the box");
    if (!line.done()) line.whole("a quantity");
    canvas.map.boxes.push_back({number, cell.x, cell.y, content, line.number()});
}

/// Reads `[from quest N] [until quest N]`.
void read_chapters(Line& line, Spot& spot) {
    for (const auto& [word, quest] : {std::pair{"from", &spot.from}, {"until", &spot.until}}) {
        if (!line.take(word)) continue;
        line.expect("quest");
        *quest = line.whole("the number of a quest") + 1;
    }
}

/// Reads `light KIND X Y [W H] [breathes] [from quest N] [until quest N]`. The light is in the
/// middle of the cell.
void read_light(Canvas& canvas, Line& line) {
    static constexpr std::array<std::string_view, 6> kKinds{"wall",   "lamp", "small-blue",
                                                            "candle", "blue", "fire"};
    const std::string name = line.word("a kind of light");
    const auto kind = std::ranges::find(kKinds, name);
    if (kind == kKinds.end())
        throw LineError(
            "unknown light " + name +
            "; expected lamp, candle, fire, blue, small-blue or wall (which blocks light)");
    Spot spot{Spot::light};
    spot.place.x = line.halves("x") + canvas.corner_x;
    spot.place.y = line.halves("y") + canvas.corner_y;
    spot.place.width = line.number_ahead() ? line.halves("a width") : 2;
    spot.place.height = line.number_ahead() ? line.halves("a height") : 2;
    spot.a = static_cast<int>(kind - kKinds.begin());
    spot.b = line.take("breathes");
    read_chapters(line, spot);
    spot.line = line.number();
    canvas.map.spots.push_back(spot);
}

struct TintName {
    std::string_view name;
    int colour, percent;
    bool adding = false;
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

const TintName& tint_called(const std::string& name) {
    const auto tint = std::ranges::find(kTints, name, &TintName::name);
    if (tint != std::end(kTints)) return *tint;
    std::vector<std::string_view> names;
    for (const TintName& known : kTints) names.push_back(known.name);
    throw LineError("unknown tint " + name + nearest_names(name, names));
}

/// Reads the part of a map to which weather or a tint applies: `everywhere`, `in PART` or `X Y W
/// H`. The default is the area, part or room that the line belongs to. At the top of the text it is
/// the whole map as drawn so far. The rooms of a town are drawn further down, so it doesn't rain
/// there.
Box air_place(Canvas& canvas, Line& line) {
    if (line.take("everywhere")) return {0, 0, 255, 255};
    if (!line.take("in")) return canvas.box_or_area(line);
    const auto place = canvas.map.names.find(line.word("a part"));
    if (place == canvas.map.names.end())
        throw LineError("there is no area, part or place with this name above this line");
    return place->second;
}

/// Reads `tint NAME [X Y W H] [from quest N] [until quest N]`: the colour of a part of the map,
/// which depends on the region and the time of day.
void read_tint(Canvas& canvas, Line& line) {
    const TintName tint = tint_called(line.word("a tint"));
    Spot spot{Spot::tint, air_place(canvas, line)};
    spot.to_x = tint.colour >> 16;
    spot.to_y = tint.colour >> 8 & 0xff;
    spot.a = tint.colour & 0xff;
    spot.b = tint.percent;
    spot.flag = tint.adding;
    read_chapters(line, spot);
    spot.line = line.number();
    canvas.map.spots.push_back(spot);
}

/// Reads `KIND [X Y W H] [from quest N] [until quest N]`.
void read_air(Canvas& canvas, Line& line, Spot::Kind what, const std::string& word,
              const std::vector<std::string_view>& kinds) {
    const std::string name = line.word("a kind of " + word);
    const auto kind = std::ranges::find(kinds, name);
    if (kind == kinds.end())
        throw LineError("unknown " + word + " " + name + nearest_names(name, kinds));
    Spot spot{what, air_place(canvas, line)};
    spot.a = static_cast<int>(kind - kinds.begin());
    read_chapters(line, spot);
    spot.line = line.number();
    canvas.map.spots.push_back(spot);
}

void read_weather(Canvas& canvas, Line& line) {
    using seirinki::MapAir::kWeathers;
    read_air(canvas, line, Spot::weather, "weather", {std::begin(kWeathers), std::end(kWeathers)});
}

/// Reads how dark the edges of the screen are. The game has a row of values for each level.
void read_edges(Canvas& canvas, Line& line) {
    read_air(canvas, line, Spot::edges, "edges", {"none", "dark", "blurred", "dim", "faint"});
}

/// Reads `mirrors LETTER [X Y W H]`, ground that reflects characters, and `soft LETTER DOTS [X Y W
/// H]`, ground into which they sink.
void read_surface(Canvas& canvas, Line& line, Spot::Kind kind) {
    Spot spot{kind};
    spot.a = canvas.known_letter(line);
    if (kind == Spot::soft) spot.b = line.whole("a depth in pixels");
    spot.place = canvas.box_or_area(line);
    spot.line = line.number();
    canvas.map.spots.push_back(spot);
}

/// Reads `hidden X Y W H flag N`, `secret X Y W H like X Y` and `bobs X Y W H`: places whose
/// appearance changes or is misleading.
void read_guise(Canvas& canvas, Line& line, Spot::Kind kind) {
    Spot spot{kind, canvas.box(line)};
    if (kind == Spot::hidden) {
        line.expect("flag");
        spot.flag = line.whole("a flag");
    } else if (kind == Spot::secret) {
        line.expect("like");
        const Box like = canvas.cell(line);
        spot.to_x = like.x;
        spot.to_y = like.y;
    }
    spot.line = line.number();
    canvas.map.spots.push_back(spot);
}

/// Sets the destination of a spot to the `place` with this name, which may be defined further down
/// in the text.
void lead_to(Canvas& canvas, const std::string& name, std::size_t spot, int line) {
    canvas.later.push_back([&map = canvas.map, name, spot, line] {
        const auto place = map.names.find(name);
        if (place == map.names.end()) {
            map.troubles.push_back({line, "there is no place " + name, {}});
            return;
        }
        map.spots[spot].to_x = place->second.x;
        map.spots[spot].to_y = place->second.y;
    });
}

/// Reads `… to X Y` or `… to PLACE`, and the options of a moving floor.
void read_spot(Canvas& canvas, Line& line, Spot::Kind kind) {
    constexpr int kSpeed = 3, kRest = 30;  // pixels per frame, frames
    Spot spot{kind, kind == Spot::fall ? canvas.box(line) : canvas.cell(line)};
    line.expect("to");
    if (line.number_ahead()) {
        const Box to = canvas.cell(line);
        spot.to_x = to.x;
        spot.to_y = to.y;
    } else {
        lead_to(canvas, line.word("a place"), canvas.map.spots.size(), line.number());
    }
    spot.line = line.number();
    if (kind == Spot::floor) {
        spot.a = line.take("speed") ? line.whole("a speed in pixels per frame") : kSpeed;
        spot.b = line.take("waits") ? line.whole("a number of frames") : kRest;
        spot.flag = line.take("flag") ? line.whole("a flag") : 0;
    }
    canvas.map.spots.push_back(spot);
    if (kind != Spot::rail) return;
    std::swap(spot.place.x, spot.to_x);  // a rail can also be used in the opposite direction
    std::swap(spot.place.y, spot.to_y);
    canvas.map.spots.push_back(spot);
}

}  // namespace

std::vector<NamedWord> place_words() {
    return {
        {"area", read_area},
        {"at", read_at},
        {"part", read_part},
        {"room", read_room},
        {"door", read_door},
        {"place", read_place},
        {"led", read_led},
        {"exit", read_exit},
        {"entrance", read_entrance},
        {"level", read_level},
        {"crossing", read_crossing},
        {"monsters", read_monsters},
        {"icon", read_icon},
        {"box", read_box},
        {"light", read_light},
        {"tint", read_tint},
        {"weather", read_weather},
        {"edges", read_edges},
        {"mirrors", [](Canvas& canvas, Line& line) { read_surface(canvas, line, Spot::mirrors); }},
        {"soft", [](Canvas& canvas, Line& line) { read_surface(canvas, line, Spot::soft); }},
        {"hidden", [](Canvas& canvas, Line& line) { read_guise(canvas, line, Spot::hidden); }},
        {"secret", [](Canvas& canvas, Line& line) { read_guise(canvas, line, Spot::secret); }},
        {"bobs", [](Canvas& canvas, Line& line) { read_guise(canvas, line, Spot::bobs); }},
        {"rail", [](Canvas& canvas, Line& line) { read_spot(canvas, line, Spot::rail); }},
        {"floor", [](Canvas& canvas, Line& line) { read_spot(canvas, line, Spot::floor); }},
        {"fall", [](Canvas& canvas, Line& line) { read_spot(canvas, line, Spot::fall); }}};
}

}  // namespace bake

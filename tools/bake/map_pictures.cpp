/*
 * Builds the jobs that turn maps into PNG files. In stage 1, one job paints a mini map with one
 * pixel per half cell, and another paints a large picture and its thumbnail. In stage 2, one job
 * reads the large picture back, draws markers on it and lists the objects, and another joins the
 * thumbnails on one sheet. Jobs hand pictures on as files, so their paths and stages must agree.
 * The work sits in lambdas that copy what they use, because the functions' own variables are gone
 * when a returned job runs.
 */
#include "bake/map_pictures.h"

#include <algorithm>
#include <regex>
#include <sstream>

#include "bake/map_annotations.h"
#include "bake/map_text.h"

namespace bake {
namespace {

// Must be a divisor of 60, as `MapPainter::paint` demands.
constexpr int kHalfCellSize = 15;  ///< pixels per half cell in the images for map authors
constexpr int kCellSize = 2 * kHalfCellSize;

constexpr Colour kWhite{1, 1, 1}, kGold{1, .83, .3}, kBlue{.45, .75, 1}, kGreen{.45, 1, .5},
    kRed{1, .3, .3}, kViolet{.85, .6, 1}, kOrange{1, .65, .35};

// The name may contain a folder, as in "small/" for thumbnails. The result is next to the assets
// folder, not in it.
fs::path author_picture(const Folders& folders, const std::string& name) {
    return folders.assets / ".." / "maps" / (name + ".png");
}

/// The size of a map in the overview of all maps. Each map saves its own thumbnail, because scaling
/// all large images one after the other would delay the overview.
constexpr int kThumbnailSize = 312;
fs::path thumbnail_file(const Folders& folders, const std::string& name) {
    return author_picture(folders, "small/" + name);
}
void save_thumbnail(const Picture& picture, const fs::path& file) {
    // The longer side becomes 312 pixels: 624 by 312 is scaled by .5 to 312 by 156. Smaller
    // pictures are enlarged. The lower limit of 1 keeps a very narrow picture from getting a side
    // of 0 pixels.
    const double scale = double(kThumbnailSize) / std::max(picture.width(), picture.height());
    Picture thumbnail(std::max(1, int(picture.width() * scale)),
                      std::max(1, int(picture.height() * scale)));
    Pen(thumbnail).draw_picture(picture, 0, 0, scale);
    thumbnail.save(file);
}

// Draws what is known about a map on its picture. Positions are in cells until the small drawing
// functions at the end multiply them by `kCellSize`, so the picture must have been painted with
// `kHalfCellSize`. The map is kept by reference and must outlive this object.
class MapMarkers {
  public:
    MapMarkers(const Picture& picture, const MapText& map) : pen_(picture), map_(map) {}

    // Later marks cover earlier ones, so the grid comes first and the errors last.
    void draw(const std::string& script) const {
        for (const Box& area : map_.areas) draw_grid(area);
        for (const NumberedArea& level : map_.levels)
            draw_marker(level.bounds, kViolet, number(level), .1);
        for (const Box& bridge : map_.crossings) draw_marker(bridge, kBlue, "crossing", .1);
        for (const MapEffect& effect : map_.effects) draw_movement_effect(effect);
        for (const NumberedArea& monsters : map_.monsters) {
            const Box& bounds = monsters.bounds;
            draw_text(bounds.x, bounds.y + 1, "monsters " + number(monsters), kOrange);
        }
        for (const NumberedArea& icon : map_.icons)
            draw_marker(icon.bounds, kViolet, "icon " + number(icon), 0);
        for (const auto& [name, place] : map_.named_places)
            draw_text(place.x, place.y, name, kWhite, 16);
        for (const NumberedArea& exit : map_.exits) draw_marker(exit.bounds, kGreen, "exit");
        for (const Door& door : map_.doors) draw_marker(door.bounds, kBlue, door.name);
        for (const TreasureBox& box : map_.boxes)
            draw_marker({box.x, box.y, 1, 1}, kGold, box.content);
        draw_people(script);
        for (const MapError& error : map_.errors) {
            // An error with a width of 0 has no area to mark and is left out of the picture.
            if (error.bounds.width) draw_marker(error.bounds, kRed, error.message, .5);
        }
    }

  private:
    struct NamedEffect {
        MapEffect::Kind kind;
        const char* name;
    };
    static constexpr NamedEffect kMovementEffects[]{
        {MapEffect::rail, "rail"}, {MapEffect::floor, "floor"}, {MapEffect::fall, "fall"}};

    /// Marks falls, rails and moving floors, with a line to their destination.
    void draw_movement_effect(const MapEffect& effect) const {
        // The table also serves as a filter: an effect whose kind is not in it gets no marker
        // here.
        const auto* found = std::ranges::find(kMovementEffects, effect.kind, &NamedEffect::kind);
        if (found == std::end(kMovementEffects)) return;
        draw_marker(effect.bounds, kOrange, found->name, .1);
        // Cell 3 has its middle at 3.5 * 30 = 105 pixels. The line starts in the upper left cell
        // of the area, not in the centre of the whole area.
        const auto middle = [](int cell) { return (cell + .5) * kCellSize; };
        pen_.draw_line(middle(effect.bounds.x), middle(effect.bounds.y), middle(effect.to_x),
                       middle(effect.to_y), kOrange, 4);
    }

    static constexpr double kLabelSize = 11;  ///< font size in pixels

    static std::string number(const NumberedArea& area) { return std::to_string(area.number); }

    void draw_text(int x, int y, const std::string& text, const Colour& colour,
                   double size = 13) const {
        pen_.draw_text(x * kCellSize + 2, y * kCellSize, text, colour, size);
    }
    void draw_marker(const Box& bounds, const Colour& colour, const std::string& text,
                     double opacity = .3) const {
        pen_.draw_frame(bounds.x * kCellSize, bounds.y * kCellSize, bounds.width * kCellSize,
                        bounds.height * kCellSize, colour, opacity);
        draw_text(bounds.x, bounds.y, text, colour, kLabelSize);
    }

    /// Draws a grid with a number at every fifth column and row.
    void draw_grid(const Box& area) const {
        constexpr int kGridInterval = 5;
        const int right = area.x + area.width, bottom = area.y + area.height;
        // Rounds up to a multiple of five, so that the numbers count from the map's origin and not
        // from the area's edge: 7 becomes 10, and 10 stays 10.
        const auto next = [](int at) {
            return (at + kGridInterval - 1) / kGridInterval * kGridInterval;
        };
        for (int x = next(area.x); x < right; x += kGridInterval) {
            pen_.draw_line(x * kCellSize, area.y * kCellSize, x * kCellSize, bottom * kCellSize,
                           kWhite);
            draw_text(x, area.y, std::to_string(x), kWhite, kLabelSize);
        }
        for (int y = next(area.y); y < bottom; y += kGridInterval) {
            pen_.draw_line(area.x * kCellSize, y * kCellSize, right * kCellSize, y * kCellSize,
                           kWhite);
            draw_text(area.x, y, std::to_string(y), kWhite, kLabelSize);
        }
        // The loops leave out the right and bottom edges, and draw the left and upper ones only at
        // multiples of five, so the frame completes the outline.
        pen_.draw_frame(area.x * kCellSize, area.y * kCellSize, area.width * kCellSize,
                        area.height * kCellSize, kWhite, 0);
    }

    /// Marks the people of a script: "person NAME at [ROOM] X Y · NAME at [ROOM] X Y".
    void draw_people(const std::string& script) const {
        // The first expression picks the lines, the second finds each person in them. The groups
        // are the name, an optional room that starts with a small letter, X and Y. The `\S*` after
        // X swallows a comma or a fraction, so "3.5, 4" is read as cell 3, 4. The expressions are
        // static because compiling them is slow.
        static const std::regex kLine("^ *person +.*"),
            kPerson("(?:person|·) +(\\S+) at +(?:([a-z]\\S*) +)?([0-9]+)\\S* +([0-9]+)");
        std::istringstream lines(script);
        for (std::string line; std::getline(lines, line);) {
            if (!std::regex_match(line, kLine)) continue;
            for (std::sregex_iterator match(line.begin(), line.end(), kPerson), end; match != end;
                 ++match) {
                const std::string name = (*match)[1], room_name = (*match)[2];
                const int x = std::stoi((*match)[3]), y = std::stoi((*match)[4]);
                const auto room = map_.named_places.find(room_name);
                // X and Y count from the room's corner: "at hall 3 4" with a hall at 10, 20 marks
                // cell 13, 24. If no room is given or its name is unknown, a default Box takes the
                // place of the corner.
                const Box corner = room == map_.named_places.end() ? Box{} : room->second;
                draw_marker({corner.x + x, corner.y + y, 1, 1}, kWhite, name);
            }
        }
    }

    Pen pen_;
    const MapText& map_;
};

/// Makes secret passages look like their surroundings, as the game does. `effects` is the file that
/// `map_effects_file` creates.
void hide_secret_passages(Picture& map, const std::string& effects) {
    // Matches a map painted with one pixel per half cell, as `mini_map_job` does. Another size
    // would copy the wrong pixels.
    constexpr int kCellPixels = 2;
    constexpr std::size_t kHeaderSize = 2, kRecordSize = 13;
    // The condition stops before an incomplete record. With 30 bytes, records are read at 2 and
    // 15, and the last two bytes are ignored.
    for (std::size_t at = kHeaderSize; at + kRecordSize <= effects.size(); at += kRecordSize) {
        enum Byte { kKind, kX, kY, kWidth, kHeight, kSourceX, kSourceY };
        if (effects[at + kKind] != MapEffect::secret) continue;
        const auto pixels = [&](Byte byte) {
            // Where char is signed, a position of 200 would be read as -56 without the cast.
            return kCellPixels * static_cast<unsigned char>(effects[at + byte]);
        };
        for (int y = 0; y < pixels(kHeight); ++y) {
            for (int x = 0; x < pixels(kWidth); ++x)
                map.at(pixels(kX) + x, pixels(kY) + y) =
                    map.at(pixels(kSourceX) + x, pixels(kSourceY) + y);
        }
    }
    // The pixels were changed directly through `at`, so cairo has to be told before it uses the
    // surface again.
    cairo_surface_mark_dirty(map.surface());
}

/// Writes a list of the things on a map and their positions in pixels. The step `survey` of play
/// files clicks on all of them.
void save_object_list(const fs::path& file, const MapText& map, const Tiles& tiles, bool is_world) {
    // These pixels are twice as large a scale as `kHalfCellSize`, so the positions in the list
    // don't fit the pictures for authors.
    constexpr int kHalfCellPixels = 30, kCellPixels = 2 * kHalfCellPixels;
    // Positions of objects are in half cells on both kinds of map, but sizes are in tiles. A tile
    // that is 3 wide gives 90 pixels, or 180 on the world map.
    const int tile_size = is_world ? kCellPixels : kHalfCellPixels;
    std::ostringstream out;
    for (const MapObject& object : map.objects) {
        const auto tile = tiles.find(object.name);
        // The size comes from the tile, so an object without one can't be listed.
        if (tile == tiles.end()) continue;
        out << object.name << ' ' << object.x * kHalfCellPixels << ' ' << object.y * kHalfCellPixels
            << ' ' << tile->second.width * tile_size << ' ' << tile->second.height * tile_size
            << '\n';
    }
    // Unlike objects, doors have their bounds in whole cells.
    for (const Door& door : map.doors) {
        const auto& [x, y, width, height] = door.bounds;
        out << "door:" << door.name << ' ' << x * kCellPixels << ' ' << y * kCellPixels << ' '
            << width * kCellPixels << ' ' << height * kCellPixels << '\n';
    }
    write_file(file, out.str());
}

}  // namespace

Job mini_map_job(const Folders& folders, const std::string& picture, const MapPainter& map) {
    const fs::path file = folders.assets / "pictures" / (picture + ".png");
    const fs::path effects = map.file_prefix + "_spots_cnv_mp.bin";
    Job job{"mini map " + picture, map.files(), {file}};
    // The world map has no effects applied, so its job must not depend on that file.
    if (!map.is_world) job.inputs.push_back(effects);
    job.run = [=] {
        Picture small = map.paint(1);
        if (!map.is_world) hide_secret_passages(small, read_file(effects));
        small.save(file);
    };
    job.stage = 1;  // after the map's files and the sheets
    job.code = code_files({"map_pictures.cpp", "map_painter.cpp"});
    return job;
}

Job map_picture_job(const Folders& folders, const std::string& name, const MapPainter& map) {
    const fs::path plain = author_picture(folders, name), thumbnail = thumbnail_file(folders, name);
    Job job{"picture of " + name, map.files(), {plain, thumbnail}};
    job.run = [=] {
        Picture picture = map.paint(kHalfCellSize);
        picture.save(plain);
        // Scales the picture that is still in memory, which saves reading the large file again.
        save_thumbnail(picture, thumbnail);
    };
    job.stage = 1;  // after the map's files and the sheets
    job.for_authors = true;
    job.code = code_files({"map_pictures.cpp", "map_painter.cpp"});
    return job;
}

Job marked_map_job(const Folders& folders, const fs::path& text, int number,
                   const MapPainter& map) {
    // The stem must equal the name passed to `map_picture_job`, or this job looks for a plain
    // picture that no job writes.
    const std::string name = text.stem().string();
    const fs::path plain = author_picture(folders, name),
                   marked = author_picture(folders, name + "-marked"),
                   objects = author_picture(folders, name).replace_extension(".things");
    // An empty path means that the map has no script. It is then neither an input nor read, and no
    // people are drawn.
    const fs::path script = map_script_file(folders.content, number);
    const Sheets sheets = sheets_of(folders.content / "pictures", name);
    Job job{"marks on " + name, {plain, sheets.ground, sheets.objects}, {marked, objects}};
    for (const fs::path& file : map_source_files(text)) job.inputs.push_back(file);
    if (!script.empty()) job.inputs.push_back(script);
    job.run = [=] {
        // Loads a copy from the file, so the marks never get into the plain picture.
        Picture picture(plain);
        const Tiles object_tiles = read_tiles(sheets.objects);
        const MapText map_text = read_map(text, read_tiles(sheets.ground), object_tiles);
        MapMarkers(picture, map_text).draw(script.empty() ? "" : read_file(script));
        picture.save(marked);
        save_object_list(objects, map_text, object_tiles, map.is_world);
    };
    job.stage = 2;  // after the picture of the map
    job.for_authors = true;
    job.code = code_files({"map_pictures.cpp", "map_annotations.cpp"});
    return job;
}

Job contact_sheet_job(const Folders& folders, const std::vector<std::string>& names) {
    constexpr int kColumns = 6, kCell = kThumbnailSize + 8, kTitle = 20;
    const fs::path sheet = author_picture(folders, "all");
    Job job{"sheet of all maps", {}, {sheet}};
    // The thumbnails must stay the only inputs and in the order of `names`, because the loop below
    // pairs files[i] with names[i].
    for (const std::string& name : names) job.inputs.push_back(thumbnail_file(folders, name));
    job.run = [=, files = job.inputs] {
        // Rounds up, so that 13 maps get 3 rows.
        const int rows = (static_cast<int>(names.size()) + kColumns - 1) / kColumns;
        Picture all(kColumns * kCell, rows * (kCell + kTitle));
        const Pen pen(all);
        for (int i = 0; i < static_cast<int>(files.size()); ++i) {
            // Each map takes 320 by 340 pixels, with its title above the thumbnail. Number 8 is in
            // column 2 of row 1, so its title is at 640, 340 and its thumbnail at 640, 360.
            const int x = i % kColumns * kCell, y = i / kColumns * (kCell + kTitle);
            pen.draw_picture(Picture(files[i]), x, y + kTitle, 1);
            pen.draw_text(x, y, names[i], kWhite);
        }
        all.save(sheet);
    };
    job.stage = 2;  // after the thumbnails
    job.for_authors = true;
    job.code = code_files({"map_pictures.cpp", "map_annotations.cpp"});
    return job;
}

}  // namespace bake

#include "bake/map_pictures.h"

#include <algorithm>
#include <regex>
#include <sstream>

#include "bake/map_marks.h"
#include "bake/map_text.h"

namespace bake {
namespace {

constexpr int kHalfCell = 15;  ///< pixels per half cell in the images for map authors
constexpr int kCellDots = 2 * kHalfCell;

constexpr Colour kWhite{1, 1, 1}, kGold{1, .83, .3}, kBlue{.45, .75, 1}, kGreen{.45, 1, .5},
    kRed{1, .3, .3}, kViolet{.85, .6, 1}, kOrange{1, .65, .35};

fs::path beside(const Folders& folders, const std::string& name) {
    return folders.assets / ".." / "maps" / (name + ".png");
}

/// The size of a map in the overview of all maps. Each map saves its own thumbnail, because scaling
/// all large images one after the other would delay the overview.
constexpr int kOnSheet = 312;
fs::path small(const Folders& folders, const std::string& name) {
    return beside(folders, "small/" + name);
}
void save_small(const Picture& picture, const fs::path& file) {
    const double scale = double(kOnSheet) / std::max(picture.width(), picture.height());
    Picture all(std::max(1, int(picture.width() * scale)),
                std::max(1, int(picture.height() * scale)));
    Pen(all).paint(picture, 0, 0, scale);
    all.save(file);
}

class Marks {
  public:
    Marks(const Picture& picture, const MapText& map) : pen_(picture), map_(map) {}

    void draw(const std::string& script) const {
        for (const Box& area : map_.areas) grid(area);
        for (const Marked& level : map_.levels) mark(level.place, kViolet, number(level), .1);
        for (const Box& bridge : map_.crossings) mark(bridge, kBlue, "crossing", .1);
        for (const Spot& spot : map_.spots) ride(spot);
        for (const Marked& monsters : map_.monsters) {
            const Box& place = monsters.place;
            write(place.x, place.y + 1, "monsters " + number(monsters), kOrange);
        }
        for (const Marked& icon : map_.icons) mark(icon.place, kViolet, "icon " + number(icon), 0);
        for (const auto& [name, place] : map_.names) write(place.x, place.y, name, kWhite, 16);
        for (const Marked& exit : map_.exits) mark(exit.place, kGreen, "exit");
        for (const Door& door : map_.doors) mark(door.place, kBlue, door.name);
        for (const BoxText& box : map_.boxes) mark({box.x, box.y, 1, 1}, kGold, box.content);
        people(script);
        for (const Trouble& trouble : map_.troubles) {
            if (trouble.place.width) mark(trouble.place, kRed, trouble.what, .5);
        }
    }

  private:
    /// Marks falls, rails and moving floors, with a line to their destination.
    void ride(const Spot& spot) const {
        const char* names[] = {"", "", "rail", "floor", "fall"};
        if (spot.kind < Spot::rail || spot.kind > Spot::fall) return;
        mark(spot.place, kOrange, names[spot.kind], .1);
        const auto middle = [](int cell) { return (cell + .5) * kCellDots; };
        pen_.line(middle(spot.place.x), middle(spot.place.y), middle(spot.to_x), middle(spot.to_y),
                  kOrange, 4);
    }

    static std::string number(const Marked& marked) { return std::to_string(marked.number); }

    void write(int x, int y, const std::string& text, const Colour& colour,
               double size = 13) const {
        pen_.write(x * kCellDots + 2, y * kCellDots, text, colour, size);
    }
    void mark(const Box& place, const Colour& colour, const std::string& text,
              double veil = .3) const {
        pen_.frame(place.x * kCellDots, place.y * kCellDots, place.width * kCellDots,
                   place.height * kCellDots, colour, veil);
        write(place.x, place.y, text, colour, 11);
    }

    /// Draws a grid with a number at every fifth column and row.
    void grid(const Box& area) const {
        constexpr int kEvery = 5;
        const int right = area.x + area.width, bottom = area.y + area.height;
        const auto next = [](int at) { return (at + kEvery - 1) / kEvery * kEvery; };
        for (int x = next(area.x); x < right; x += kEvery) {
            pen_.line(x * kCellDots, area.y * kCellDots, x * kCellDots, bottom * kCellDots, kWhite);
            write(x, area.y, std::to_string(x), kWhite, 11);
        }
        for (int y = next(area.y); y < bottom; y += kEvery) {
            pen_.line(area.x * kCellDots, y * kCellDots, right * kCellDots, y * kCellDots, kWhite);
            write(area.x, y, std::to_string(y), kWhite, 11);
        }
        pen_.frame(area.x * kCellDots, area.y * kCellDots, area.width * kCellDots,
                   area.height * kCellDots, kWhite, 0);
    }

    void people(const std::string& script) const {
        static const std::regex kLine("^ *person +.*"),
            kPerson("(?:person|·) +(\\S+) at +(?:([a-z]\\S*) +)?([0-9]+)\\S* +([0-9]+)");
        std::istringstream lines(script);
        for (std::string line; std::getline(lines, line);) {
            if (!std::regex_match(line, kLine)) continue;
            for (std::sregex_iterator one(line.begin(), line.end(), kPerson), end; one != end;
                 ++one) {
                const std::smatch& found = *one;
                const auto room = map_.names.find(found[2]);
                const Box corner = room == map_.names.end() ? Box{} : room->second;
                mark({corner.x + std::stoi(found[3]), corner.y + std::stoi(found[4]), 1, 1}, kWhite,
                     found[1]);
            }
        }
    }

    Pen pen_;
    const MapText& map_;
};

/// Makes secret passages look like their surroundings, as the game does.
void hide_secrets(Picture& map, const std::string& spots) {
    constexpr int kDots = 2;                        // per cell
    constexpr std::size_t kHead = 2, kRecord = 13;  // as written by `spots_file`
    for (std::size_t at = kHead; at + kRecord <= spots.size(); at += kRecord) {
        const auto dots = [&](std::size_t i) {
            return kDots * static_cast<unsigned char>(spots[at + i]);
        };
        if (spots[at] != Spot::secret) continue;
        for (int y = 0; y < dots(4); ++y) {
            for (int x = 0; x < dots(3); ++x)
                map.at(dots(1) + x, dots(2) + y) = map.at(dots(5) + x, dots(6) + y);
        }
    }
    cairo_surface_mark_dirty(map.surface());
}

/// Writes a list of the things on a map and their positions in pixels. The step `survey` of play
/// files clicks on all of them.
void save_things(const fs::path& file, const MapText& map, const Tiles& tiles, bool world) {
    constexpr int kHalf = 30;
    const int size = world ? 2 * kHalf : kHalf;  // the world map consists of whole cells
    std::ostringstream out;
    for (const Thing& thing : map.things) {
        const auto tile = tiles.find(thing.name);
        if (tile == tiles.end()) continue;
        out << thing.name << ' ' << thing.x * kHalf << ' ' << thing.y * kHalf << ' '
            << tile->second.width * size << ' ' << tile->second.height * size << '\n';
    }
    for (const Door& door : map.doors) {
        const Box& at = door.place;
        if (door.line > 0 && door.name.empty()) continue;
        out << "door:" << door.name << ' ' << at.x * 2 * kHalf << ' ' << at.y * 2 * kHalf << ' '
            << at.width * 2 * kHalf << ' ' << at.height * 2 * kHalf << '\n';
    }
    write_file(file, out.str());
}

}  // namespace

Job mini_map_job(const Folders& folders, const std::string& picture, const PaintedMap& map) {
    const fs::path file = folders.assets / "pictures" / (picture + ".png");
    const fs::path spots = map.stem + "_spots_cnv_mp.bin";
    Job job{"mini map " + picture, map.files(), {file}};
    if (!map.world) job.inputs.push_back(spots);
    job.make = [=] {
        Picture small = map.paint(1);
        if (!map.world) hide_secrets(small, read_file(spots));
        small.save(file);
    };
    job.stage = 1;
    job.code = code_files({"map_pictures.cpp", "map_painter.cpp"});
    return job;
}

Job map_picture_job(const Folders& folders, const std::string& name, const PaintedMap& map) {
    const fs::path plain = beside(folders, name), on_sheet = small(folders, name);
    Job job{"picture of " + name, map.files(), {plain, on_sheet}};
    job.make = [=] {
        Picture picture = map.paint(kHalfCell);
        picture.save(plain);
        save_small(picture, on_sheet);
    };
    job.stage = 1;
    job.for_makers = true;
    job.code = code_files({"map_pictures.cpp", "map_painter.cpp"});
    return job;
}

Job marked_map_job(const Folders& folders, const fs::path& text, int number,
                   const PaintedMap& map) {
    const std::string name = text.stem().string();
    const fs::path plain = beside(folders, name), marked = beside(folders, name + "-marked"),
                   things = beside(folders, name).replace_extension(".things");
    const fs::path script = script_of(folders.content, number);
    const Sheets sheets = sheets_of(folders.content / "pictures", name);
    Job job{"marks on " + name, {plain, sheets.ground, sheets.things}, {marked, things}};
    for (const fs::path& file : files_of_map(text)) job.inputs.push_back(file);
    if (!script.empty()) job.inputs.push_back(script);
    job.make = [=] {
        Picture picture(plain);
        const Tiles things_drawn = read_tiles(sheets.things);
        const MapText read = read_map(text, read_tiles(sheets.ground), things_drawn);
        Marks(picture, read).draw(script.empty() ? "" : read_file(script));
        picture.save(marked);
        save_things(things, read, things_drawn, map.world);
    };
    job.stage = 2;
    job.for_makers = true;
    job.code = code_files({"map_pictures.cpp", "map_marks.cpp"});
    return job;
}

Job contact_sheet_job(const Folders& folders, const std::vector<std::string>& names) {
    constexpr int kAcross = 6, kSize = kOnSheet + 8, kTitle = 20;
    const fs::path sheet = beside(folders, "all");
    Job job{"sheet of all maps", {}, {sheet}};
    for (const std::string& name : names) job.inputs.push_back(small(folders, name));
    job.make = [=, files = job.inputs] {
        const int rows = (static_cast<int>(names.size()) + kAcross - 1) / kAcross;
        Picture all(kAcross * kSize, rows * (kSize + kTitle));
        const Pen pen(all);
        for (int i = 0; i < static_cast<int>(files.size()); ++i) {
            const int x = i % kAcross * kSize, y = i / kAcross * (kSize + kTitle);
            pen.paint(Picture(files[i]), x, y + kTitle, 1);
            pen.write(x, y, names[i], kWhite);
        }
        all.save(sheet);
    };
    job.stage = 2;
    job.for_makers = true;
    job.code = code_files({"map_pictures.cpp", "map_marks.cpp"});
    return job;
}

}  // namespace bake

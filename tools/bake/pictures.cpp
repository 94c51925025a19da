#include "bake/baker.h"
#include "bake/sheet.h"

namespace bake {

/// Every `.sheet` becomes a PNG of its name; all pattern tables go into one text for the game.
std::vector<Job> picture_jobs(const Folders& folders) {
    std::vector<Job> jobs;
    const std::vector<fs::path> sheets = files_below(folders.content / "pictures", {".sheet"});
    for (const fs::path& file : sheets) {
        const Sheet sheet = read_sheet(file);
        Job job;
        job.name = "picture " + sheet.name;
        job.inputs = sheet.sources;
        job.inputs.push_back(file);
        job.outputs = {folders.assets / "pictures" / (sheet.name + ".png")};
        job.make = [sheet, png = job.outputs[0]] { write_file(png, draw_sheet(sheet)); };
        jobs.push_back(job);
    }
    const fs::path tables = folders.assets / "pictures" / "patterns.txt";
    const auto write_tables = [sheets, tables] {
        std::vector<Sheet> all;
        for (const fs::path& file : sheets) all.push_back(read_sheet(file));
        write_file(tables, tables_of(all));
    };
    jobs.push_back({"pattern tables", sheets, {tables}, write_tables});
    return jobs;
}

}  // namespace bake

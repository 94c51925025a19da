#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/sheet.h"

namespace bake {

/// Converts the program's icon to a bitmap for the window. Desktop menus use the SVG itself.
Job icon_job(const Folders& folders) {
    const fs::path drawing = folders.content / "pictures" / "seirinki.svg";
    const fs::path icon = folders.assets / "pictures" / "icon.png";
    constexpr int kSize = 128;
    constexpr bool kIncludesHalfSize = false;
    return {.name = "icon",
            .inputs = {drawing},
            .outputs = {icon},
            .run =
                [=] {
                    write_file(icon,
                               render_png(read_file(drawing), kSize, kSize, kIncludesHalfSize));
                },
            .settings = {}};
}

/// Converts a `.sheet` to a PNG of the same name, and separate files for some of its drawings.
Job sheet_job(const Folders& folders, const fs::path& file) {
    Job job{"picture " + file.stem().string(), {file}, {}, {}};
    try {
        const Sheet sheet = read_sheet(file);
        std::ranges::copy(sheet.sources, std::back_inserter(job.inputs));
        const auto path_of = [folder = folders.assets](const std::string& name) {
            // A name with a folder is stored next to the models or effects that use it.
            if (name.starts_with("effects/")) return folder / (name + ".png");
            return folder / (name.find('/') == name.npos ? "pictures" : "models") / (name + ".png");
        };
        for (const std::string& name : files_of(sheet)) job.outputs.push_back(path_of(name));
        job.run = [sheet, path_of] {
            const Drawings drawings = drawings_of(sheet);
            for (const std::string& name : files_of(sheet))
                write_file(path_of(name), draw_file(sheet, drawings, name));
        };
    } catch (const std::runtime_error& error) {
        job.run = [error] { throw error; };  // reported with the other jobs' failures
    }
    return job;
}

/// Writes the pattern tables of all sheets into one text file for the game.
Job pattern_tables_job(const Folders& folders, const std::vector<fs::path>& sheets) {
    const fs::path pictures = folders.content / "pictures";
    const std::vector<fs::path> row_files = files_below(pictures, {".rows"});
    const fs::path output = folders.assets / "pictures" / "patterns.txt";
    Job job{"pattern tables", sheets, {output}, {}};
    std::ranges::copy(files_below(pictures, {".cast", ".rows", ".tiles"}),
                      std::back_inserter(job.inputs));
    job.run = [sheets, row_files, output] {
        std::vector<Sheet> all;
        for (const fs::path& file : sheets) all.push_back(read_sheet(file));
        std::string text = tables_of(all);
        for (const fs::path& file : row_files) text += sequence_table(file);
        write_file(output, text);
    };
    return job;
}

std::vector<Job> picture_jobs(const Folders& folders) {
    const std::vector<fs::path> sheets = files_below(folders.content / "pictures", {".sheet"});
    std::vector<Job> jobs{icon_job(folders)};
    for (const fs::path& sheet : sheets) jobs.push_back(sheet_job(folders, sheet));
    jobs.push_back(pattern_tables_job(folders, sheets));
    const std::vector<fs::path> code =
        code_files({"pictures.cpp", "sheet.cpp", "sheet.h", "rectangle_packer.cpp",
                    "rectangle_packer.h", "drawings.cpp", "drawings.h"});
    for (Job& job : jobs) job.code = code;
    return jobs;
}

}  // namespace bake

#include <array>
#include <cstdint>
#include <iomanip>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"
#include "tables/tables.h"

namespace bake {
namespace {

constexpr int kColumns = 15;

void append_little_endian(std::string& bytes, std::uint32_t value, int byte_count) {
    for (int i = 0; i < byte_count; ++i) bytes += static_cast<char>(value >> (8 * i));
}

/// Reads a line "id, 15 numbers # name". The ids have to be consecutive, because the game uses them
/// as row numbers.
std::array<int, kColumns> read_stats_row(const std::string& line, int expected_id) {
    std::istringstream words(line.substr(0, line.find('#')));
    std::array<int, kColumns> row{};
    int id = -1;
    words >> id >> std::setbase(0);  // the numbers may be hexadecimal, such as 0x1f
    for (int& cell : row) words >> cell;
    if (words.fail()) throw std::runtime_error("expected an id and 15 numbers");
    if (id != expected_id) throw std::runtime_error("expected id " + std::to_string(expected_id));
    return row;
}

/// Packs the rows: first the number of rows and of columns (16 bits each), then all cells (32 bits
/// each).
std::string pack_stats(const std::string& text, const std::string& file_name) {
    std::istringstream lines(text);
    std::string line;
    std::string cells;
    int rows = 0;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.empty() || line[0] == '#') continue;
        try {
            for (const int cell : read_stats_row(line, rows)) {
                append_little_endian(cells, static_cast<std::uint32_t>(cell), 4);
            }
        } catch (const std::runtime_error& error) {
            throw std::runtime_error(file_name + ":" + std::to_string(number) + ": " +
                                     error.what());
        }
        ++rows;
    }
    std::string bytes;
    append_little_endian(bytes, static_cast<std::uint32_t>(rows), 2);
    append_little_endian(bytes, kColumns, 2);
    return bytes + cells;
}

}  // namespace

Job enemy_stats_job(const Folders& folders) {
    const fs::path file = folders.assets / "data/set1_023.bin";
    return {"Enemy statistics", files_below(folders.content / "data", {".txt"}), {file}, [=] {
                // Without a folder for C++ tables, this writes nothing and only returns the stats.
                const std::string stats =
                    tables::write_monsters({.content = folders.content, .generated = {}});
                write_file(file, pack_stats(stats, "monsters"));
            }};
}

}  // namespace bake

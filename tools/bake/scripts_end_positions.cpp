// Checks that the party can walk away from the place where a scene leaves it.

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>

#include "bake/scripts.h"
#include "state/cell_size.h"

namespace bake {
namespace {

using Position = PartyTracker::Position;
using Positions = PartyTracker::Positions;

constexpr std::string_view kPartyMoves = "%m0(", kWarp = "%t(", kChase = "+L01";

/// Converts cells such as "19.2" to pixels, as messages do.
int to_pixels(std::string_view cells) {
    constexpr double kRounding = 0.001;
    if (cells.empty()) return 0;
    return static_cast<int>(std::stod(std::string(cells)) * seirinki::kCellSize + kRounding);
}

/// Follows one command of a movement, see script/text_moves.cpp. If the destination depends on
/// another character, the party's position is unknown from then on.
void follow_step(Position& party, std::string_view code, int line) {
    constexpr std::string_view kMaxCells = "254";  // larger numbers mean a character's position
    const std::size_t number = std::min(code.find_first_of("0123456789"), code.size());
    const std::string_view word = code.substr(0, number);
    const int distance = to_pixels(code.substr(number));
    const auto move = [](int& from, int offset) {
        if (from != Position::kUnknown) from += offset;
    };
    if (word == "X" || word == "Y") {
        (word == "X" ? party.x : party.y) =
            distance > to_pixels(kMaxCells) ? Position::kUnknown : distance;
    } else if (distance > 0 && !word.empty() && word.find_first_not_of("RULD") == word.npos) {
        for (const char side : word) {
            if (side == 'R' || side == 'L') move(party.x, side == 'R' ? distance : -distance);
            if (side == 'U' || side == 'D') move(party.y, side == 'D' ? distance : -distance);
        }
    } else if (word == "AH" || word == "F" || word == "PO" || word == "PC" || word == "PD" ||
               word.starts_with('V') || (word.starts_with("MC") && word != "MCM=")) {
        party.x = party.y = Position::kUnknown;
    } else {
        return;
    }
    party.line = line;
}

/// Returns the map to which a warp leads, or nothing if that is the current one. `arguments` begin
/// with the destination's code, such as "0x1C".
std::optional<int> warp_map(std::string_view arguments) {
    const int code = static_cast<int>(std::strtol(arguments.data(), nullptr, 16));
    if (code == Destination{.is_current_map = true}.code()) return std::nullopt;
    return code / Destination::kCodesPerMap;
}

}  // namespace

bool moves_party(const ScriptLines& lines, std::size_t scene) {
    const auto begin = lines.begin() + static_cast<long>(scene);
    const auto end = lines.begin() + static_cast<long>(block_end(lines, scene + 1, 0));
    return std::any_of(begin, end, [](const ScriptLine& line) {
        return line.text.starts_with("@warp ") || line.text.starts_with("@scene ") ||
               line.text.find("party to ") != line.text.npos ||
               line.text.find("party at ") != line.text.npos;
    });
}

void PartyTracker::follow_commands(std::string_view commands, int line) {
    if (commands.find(kChase) != commands.npos) release_party();
    for (std::size_t at = 0; at < commands.size();) {
        const std::size_t end = std::min(commands.find('%', at + 1), commands.size());
        const std::string_view command = commands.substr(at, end - at);
        at = end;
        const bool warps = command.starts_with(kWarp);
        if (!warps && !command.starts_with(kPartyMoves)) continue;
        const std::string_view arguments = command.substr(command.find('(') + 1);
        const std::optional<int> new_map = warps ? warp_map(arguments) : std::nullopt;
        Positions moved;
        for (Position party : current) {
            if (new_map) party.map = *new_map;
            for (std::string_view codes = arguments; !codes.empty();) {
                const std::size_t next = std::min(codes.find_first_of(",()+"), codes.size());
                follow_step(party, codes.substr(0, next), line);
                codes.remove_prefix(std::min(next + 1, codes.size()));
            }
            moved.insert(party);
        }
        current = std::move(moved);
        if (new_map) release_party();
    }
}

void PartyTracker::release_party() {
    sections_[section_].final_positions.merge(current);
    // The player can now walk anywhere. The line shows that this isn't the unknown position at the
    // start of the section.
    current = {Position{.line = Position::kUnknown}};
}

void PartyTracker::continue_with(int section) {
    sections_[section_].next_sections[section].merge(current);
    current.clear();
}

bool PartyTracker::keeps_position(int section, std::set<int>& visited) const {
    const auto found = sections_.find(section);
    if (found == sections_.end() || !visited.insert(section).second) return false;
    return found->second.final_positions.contains(Position{}) ||
           std::ranges::any_of(found->second.next_sections, [&](const auto& next) {
               return next.second.contains(Position{}) && keeps_position(next.first, visited);
           });
}

Positions PartyTracker::final_positions() const {
    Positions all;
    for (const auto& [number, section] : sections_) {
        all.insert(section.final_positions.begin(), section.final_positions.end());
        for (const auto& [next, positions] : section.next_sections) {
            std::set<int> visited;
            if (keeps_position(next, visited)) all.insert(positions.begin(), positions.end());
        }
    }
    std::erase_if(all, [](const Position& party) {
        return party.x == Position::kUnknown || party.y == Position::kUnknown;
    });
    return all;
}

void MessageWriter::check_party_positions() const {
    for (const Position& party : party_.final_positions()) {
        const int map_id = party.map == Position::kHere ? local_.map : party.map;
        local_.check_not_stuck({party.line}, map_id, party.x, party.y);
    }
}

}  // namespace bake

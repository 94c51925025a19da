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

/// Whether a code moves the party to a place that is only known during the game.
bool has_unknown_destination(std::string_view code) {
    // These codes move the party forwards, to where it arrived on the map, or to its leader.
    constexpr std::string_view kCodes[] = {"AH", "F", "PO", "PC", "PD"};
    const bool goes_beyond_screen = code.starts_with('V');
    const bool goes_to_character = code.starts_with("MC") && code != "MCM=";  // "MCM=" only turns
    return goes_beyond_screen || goes_to_character || std::ranges::count(kCodes, code) > 0;
}

/// Follows one step of a movement, such as "X12" or "R5", see script/text_moves.cpp.
void follow_step(Position& party, std::string_view step, int line) {
    constexpr int kMaxCell = 254;  // larger numbers mean a character's position
    const std::size_t digits = std::min(step.find_first_of("0123456789"), step.size());
    const std::string_view code = step.substr(0, digits);
    const int pixels = to_pixels(step.substr(digits));
    const auto move = [](int& coordinate, int distance) {
        if (coordinate != Position::kUnknown) coordinate += distance;
    };
    if (code == "X" || code == "Y") {
        (code == "X" ? party.x : party.y) =
            pixels > kMaxCell * seirinki::kCellSize ? Position::kUnknown : pixels;
    } else if (pixels > 0 && !code.empty() && code.find_first_not_of("RULD") == code.npos) {
        for (const char side : code) {
            if (side == 'R') move(party.x, pixels);
            if (side == 'L') move(party.x, -pixels);
            if (side == 'D') move(party.y, pixels);
            if (side == 'U') move(party.y, -pixels);
        }
    } else if (has_unknown_destination(code)) {
        party.x = party.y = Position::kUnknown;
    } else {
        return;
    }
    party.has_moved = true;
    party.line = line;
}

/// Returns the map to which a warp leads, or nothing if that is the current one. `arguments` begin
/// with the destination's code, such as "0x1C".
std::optional<int> warp_map(std::string_view arguments) {
    const int code = static_cast<int>(std::strtol(arguments.data(), nullptr, 16));
    if (code == Destination{.is_current_map = true}.code()) return std::nullopt;
    return code / Destination::kCodesPerMap;
}

bool contains_unmoved(const Positions& positions) {
    return std::ranges::any_of(positions, [](const Position& party) { return !party.has_moved; });
}

}  // namespace

bool moves_party(const ScriptLines& lines, std::size_t scene) {
    return block_contains(lines, scene + 1, [](const ScriptLine& line) {
        return line.text.starts_with("@warp ") || line.text.starts_with("@scene ") ||
               line.text.find("party to ") != line.text.npos ||
               line.text.find("party at ") != line.text.npos;
    });
}

void PartyTracker::follow_commands(std::string_view commands, int line) {
    const bool begins_chase = commands.find(kChase) != commands.npos;
    if (begins_chase) release_party();  // the player moves it
    for (std::size_t at = 0; at < commands.size();) {
        const std::size_t end = std::min(commands.find('%', at + 1), commands.size());
        const std::string_view command = commands.substr(at, end - at);
        at = end;
        const bool is_warp = command.starts_with(kWarp);
        if (!is_warp && !command.starts_with(kPartyMoves)) continue;
        const std::string_view arguments = command.substr(command.find('(') + 1);
        const std::optional<int> new_map = is_warp ? warp_map(arguments) : std::nullopt;
        Positions moved;
        for (Position party : current) {
            if (new_map) {
                party.map = *new_map;
                party.has_moved = true;
            }
            for (std::string_view steps = arguments; !steps.empty();) {
                const std::size_t next = std::min(steps.find_first_of(",()+"), steps.size());
                follow_step(party, steps.substr(0, next), line);
                steps.remove_prefix(std::min(next + 1, steps.size()));
            }
            moved.insert(party);
        }
        current = std::move(moved);
        if (new_map) release_party();
    }
}

void PartyTracker::release_party() {
    sections_[section_].final_positions.merge(current);
    current = {Position{.has_moved = true}};  // the player can now walk anywhere
}

void PartyTracker::continue_with(int section) {
    sections_[section_].next_sections[section].merge(current);
    current.clear();
}

bool PartyTracker::may_end_unmoved(int section, std::set<int>& visited) const {
    const auto found = sections_.find(section);
    if (found == sections_.end() || !visited.insert(section).second) return false;
    return contains_unmoved(found->second.final_positions) ||
           std::ranges::any_of(found->second.next_sections, [&](const auto& next) {
               return contains_unmoved(next.second) && may_end_unmoved(next.first, visited);
           });
}

Positions PartyTracker::final_positions() const {
    Positions all;
    for (const auto& [number, section] : sections_) {
        all.insert(section.final_positions.begin(), section.final_positions.end());
        // If the party isn't moved after a section, it stays where that section has left it.
        for (const auto& [next, positions] : section.next_sections) {
            std::set<int> visited;
            if (may_end_unmoved(next, visited)) all.insert(positions.begin(), positions.end());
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

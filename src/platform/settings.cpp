/*
 * Reads the user's settings from a text file into a GameSettings object. One table ties each name
 * in the file to a member and a remark, and it drives both the template written for a missing file
 * and the parser. Values from the file replace the built-in ones. The server addresses are
 * normalised last, since game_folder appends to one of them without checking for a slash.
 */
#include "platform/settings.h"

#include <algorithm>
#include <sstream>
#include <string_view>

#include "runtime/files/files.h"
#include "runtime/log.h"

namespace seirinki {
namespace {

// The pointer to a member lets the same entry read a default value for the template and write a
// parsed value into the result.
struct Setting {
    std::string_view name;
    std::string GameSettings::*value;
    std::string_view remark;
};

constexpr Setting kSettings[] = {
    {"file_server", &GameSettings::file_server,
     "Server that sends newer or missing game data, such as https://example.org/"},
    {"date_server", &GameSettings::date_server,
     "Server for the current time; without one, the game uses this machine's clock"},
    {"app_code", &GameSettings::app_code, "Folder of this game on the file server"},
    {"support_mail", &GameSettings::support_mail, "E-mail address for questions to the developers"},
    {"web_page", &GameSettings::web_page, "The game's page, opened from the title"},
    {"share_link", &GameSettings::share_link, "Link at the end of texts that players share"},
    {"store_page", &GameSettings::store_page, "Page where players can write a review"},
    {"reminders", &GameSettings::reminders,
     "\"yes\": the desktop reminds you after 3, 7 and 31 days without playing"},
};

// The result is a view into the given text and is valid only as long as that text. Removing \r
// makes files with Windows line ends work.
std::string_view trim(std::string_view text) {
    constexpr std::string_view kWhitespace = " \t\r";
    const std::size_t first = text.find_first_not_of(kWhitespace);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(kWhitespace) + 1 - first);
}

std::string default_settings_text() {
    std::string text =
        "# Settings of the game: one \"name = value\" on each line. The game also works without "
        "them.\n";
    for (const Setting& entry : kSettings) {
        text += "\n# " + std::string(entry.remark) + "\n" + std::string(entry.name) + " = " +
                GameSettings{}.*entry.value + "\n";
    }
    return text;
}

/// Adds a final slash to a server's address, because a path is appended to it. An invalid address
/// is cleared. It isn't written to the log, because it may contain a password.
void normalise_server_address(std::string& address, const std::string& name) {
    // An empty address is valid and means that there is no server.
    if (address.empty()) return;
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        rt::log(name + " doesn't begin with https:// or http://, so it is ignored");
        address.clear();
    } else if (!address.ends_with('/')) {
        address += '/';
    }
}

}  // namespace

GameSettings read_settings(const std::filesystem::path& file) {
    GameSettings settings;
    const rt::FileContent content = rt::read_file(file, 1 << 20);
    // Only a missing file is created, so one that exists but can't be read isn't overwritten.
    if (content.outcome == rt::FileContent::Outcome::missing)
        rt::write_file(file, default_settings_text());
    std::istringstream in{std::string(rt::as_text(content.bytes))};
    int line_number = 0;
    for (std::string line; std::getline(in, line);) {
        ++line_number;
        const std::string_view trimmed_line = trim(line);
        if (trimmed_line.empty() || trimmed_line[0] == '#') continue;
        const std::size_t equals = trimmed_line.find('=');
        const auto entry =
            std::ranges::find(kSettings, trim(trimmed_line.substr(0, equals)), &Setting::name);
        // A line with just the word reminders matches a name but has no value. Without the check
        // for npos, equals + 1 would wrap to 0 and the whole line would become the value.
        if (equals == trimmed_line.npos || entry == std::end(kSettings)) {
            rt::log(file.string() + ":" + std::to_string(line_number) +
                    ": there is no such setting");
            continue;
        }
        // Only the first equals sign splits the line, so "web_page = a=b" stores "a=b". An empty
        // value replaces a default, and if a name is repeated, the last line counts.
        settings.*entry->value = trim(trimmed_line.substr(equals + 1));
    }
    normalise_server_address(settings.file_server, "file_server");
    normalise_server_address(settings.date_server, "date_server");
    return settings;
}

std::string game_folder(const GameSettings& settings) {
    if (settings.file_server.empty()) return "";
    return settings.file_server + "apk_files/" + settings.app_code + "/";
}

std::filesystem::path settings_file() { return rt::config_folder("seirinki") / "settings.conf"; }

}  // namespace seirinki

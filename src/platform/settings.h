#pragma once

#include <filesystem>
#include <string>

namespace seirinki {

/// Settings for the person who installs the game: servers, codes and links. All of them are
/// optional.
struct GameSettings {
    std::string file_server;  ///< sends newer game data
    std::string date_server;  ///< returns the true time
    std::string app_code = "RPG0000001";
    std::string support_mail;
    std::string web_page;
    std::string share_link;
    std::string store_page;
    std::string reminders;  ///< "yes" for reminders after days without playing
};

/// Reads the settings file, which has one "name = value" per line. If the file doesn't exist yet,
/// creates one with explanations. Unknown settings are reported in the log.
GameSettings read_settings(const std::filesystem::path& file);

/// Returns the address of this game's folder on the file server, or "" if no server is set.
std::string game_folder(const GameSettings& settings);

/// Returns the path of the user's settings file.
std::filesystem::path settings_file();

}  // namespace seirinki

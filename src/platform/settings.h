#pragma once

#include <filesystem>
#include <string>

namespace seirinki {

/// Settings for the person who installs the game: servers, codes and links. The game works without
/// any.
struct GameSettings {
    std::string file_server;  ///< sends newer game data
    std::string date_server;  ///< tells the true time
    std::string app_code = "RPG0000001";
    std::string support_mail;
    std::string web_page;
    std::string share_link;
    std::string store_page;
    std::string reminders;  ///< "yes" for reminders after days without playing
};

/// Reads the settings file, which has one "name = value" a line. When there is no such file yet,
/// writes one with remarks. Lines with unknown settings are reported in the log.
GameSettings read_settings(const std::filesystem::path& file);

/// The address of this game's folder on the file server; "" when no server is set.
std::string game_folder(const GameSettings& settings);

/// The path of the user's settings file.
std::filesystem::path settings_file();

}  // namespace seirinki

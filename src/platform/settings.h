#pragma once

#include <filesystem>
#include <string>

namespace seirinki {

/// What whoever installs the game can set: hosts, codes and links. The game plays without any.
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

/// Reads the settings file, "name = value" a line, and writes it with remarks where there is none
/// yet. Lines that say nothing known are told in the log.
GameSettings read_settings(const std::filesystem::path& file);

/// Where the file server has this game's files; "" when none is set.
std::string game_folder(const GameSettings& settings);

/// Where the settings file of this user lies.
std::filesystem::path settings_file();

}  // namespace seirinki

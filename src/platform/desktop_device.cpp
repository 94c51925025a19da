#include <SDL_clipboard.h>
#include <SDL_gamecontroller.h>
#include <SDL_hints.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <vector>

#include "common/text.h"
#include "platform/device.h"
#include "platform/screenshots.h"
#include "runtime/log.h"
#include "runtime/net/http.h"

extern char** environ;

namespace seirinki {
namespace {

constexpr const char* kReminderUnit = "seirinki-reminder-";
constexpr int kReminderCount = 3;

/// Returns the address with all characters escaped that aren't allowed in addresses, such as
/// quotes, spaces and line breaks.
std::string escaped_address(const std::string& address) {
    constexpr std::string_view kAllowedSymbols = "-._~:/?#[]@!&*+,;=%";
    std::string escaped;
    for (const char c : address) {
        if (kAllowedSymbols.find(c) == kAllowedSymbols.npos) {
            escaped += rt::escape_uri(std::string_view(&c, 1));  // keeps letters and digits
        } else {
            escaped += c;
        }
    }
    return escaped;
}

/// Returns the type of the gamepad. If there are several, the one that was plugged in last counts.
SDL_GameControllerType gamepad_type() {
    SDL_GameControllerType last = SDL_CONTROLLER_TYPE_UNKNOWN;
    for (int i = 0; i < SDL_NumJoysticks(); ++i) {
        SDL_GameController* pad =
            SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(i));
        if (pad) last = SDL_GameControllerGetType(pad);
    }
    return last;
}

/// Arguments are passed to other programs directly and never through a shell, so special characters
/// in a text have no effect.
class DesktopDevice : public Device {
  public:
    ~DesktopDevice() override { reap_children(); }

    std::string model() override {
        std::string name;
        std::getline(std::ifstream("/sys/class/dmi/id/product_name"), name);
        return name.empty() ? Device::model() : name;
    }

    /// Whether the right button counts as A. Only these gamepads have an A printed on the right
    /// button. With the hint set to false, SDL goes by the positions of the buttons instead, and
    /// the lower button is A on every gamepad.
    bool has_a_on_right() override {
        const SDL_GameControllerType type = gamepad_type();
        const bool is_a_on_right = type == SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO ||
                                   type == SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR;
        return is_a_on_right &&
               SDL_GetHintBoolean(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, SDL_TRUE);
    }

    bool has_shape_buttons() override {
        const SDL_GameControllerType type = gamepad_type();
        return type == SDL_CONTROLLER_TYPE_PS3 || type == SDL_CONTROLLER_TYPE_PS4 ||
               type == SDL_CONTROLLER_TYPE_PS5;
    }

    void vibrate() override {
        constexpr Uint16 kStrength = 0x8000;
        constexpr Uint32 kMilliseconds = 200;
        for (int i = 0; i < SDL_NumJoysticks(); ++i) {
            SDL_GameController* pad =
                SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(i));
            if (pad) SDL_GameControllerRumble(pad, kStrength, kStrength, kMilliseconds);
        }
    }

    bool open_address(const std::string& address) override {
        const auto starts = [&](const char* scheme) { return address.starts_with(scheme); };
        if (!starts("https://") && !starts("http://") && !starts("mailto:")) {
            if (!address.empty()) rt::log("not the address of a web page or e-mail: " + address);
            return false;
        }
        return run({"xdg-open", escaped_address(address)});
    }

    bool copy_to_clipboard(const std::string& text) override {
        return SDL_SetClipboardText(text.c_str()) == 0;
    }

    void schedule_reminder(std::chrono::seconds delay, const std::string& title,
                           const std::string& text) override {
        // systemd replaces "$NAME" with the value of a variable, but "$$" with a single "$".
        const auto escape_dollars = [](std::string text_to_escape) {
            replace(text_to_escape, "$", "$$");
            return text_to_escape;
        };
        run({"systemd-run", "--user", "--quiet",
             "--unit=" + (kReminderUnit + std::to_string(next_reminder_++ % kReminderCount)),
             "--on-active=" + std::to_string(delay.count()), "notify-send", "--",
             escape_dollars(title), escape_dollars(text)});
    }

    void cancel_reminders() override {
        std::vector<std::string> arguments{"systemctl", "--user", "--quiet", "stop"};
        for (int i = 0; i < kReminderCount; ++i) {
            arguments.push_back(kReminderUnit + std::to_string(i) + ".timer");
        }
        run(arguments);
    }

    /// If the folder doesn't exist yet, it can be created if its parent is writable.
    bool can_save_screenshots() override {
        std::filesystem::path folder = screenshot_folder();
        while (!std::filesystem::exists(folder) && folder.has_relative_path())
            folder = folder.parent_path();
        return std::filesystem::is_directory(folder) && access(folder.c_str(), W_OK) == 0;
    }

  private:
    /// Starts a program without waiting for it to finish.
    bool run(const std::vector<std::string>& arguments) {
        reap_children();
        std::vector<char*> argv;
        for (const std::string& argument : arguments)
            argv.push_back(const_cast<char*>(argument.c_str()));
        argv.push_back(nullptr);
        pid_t child = 0;
        if (posix_spawnp(&child, argv[0], nullptr, nullptr, argv.data(), environ) != 0) {
            rt::log("this program can't be started: " + arguments[0]);
            return false;
        }
        children_.push_back(child);
        return true;
    }
    /// Removes the programs that have ended from the list of started programs.
    void reap_children() {
        std::erase_if(children_, [](pid_t child) { return waitpid(child, nullptr, WNOHANG) != 0; });
    }

    std::vector<pid_t> children_;
    int next_reminder_ = 0;
};

}  // namespace

std::unique_ptr<Device> desktop_device() { return std::make_unique<DesktopDevice>(); }

std::string mailto_link(const std::string& to, const std::string& subject,
                        const std::string& text) {
    const std::size_t at = to.rfind('@');
    if (at == to.npos) return "";
    return "mailto:" + rt::escape_uri(to.substr(0, at)) + "@" + rt::escape_uri(to.substr(at + 1)) +
           "?subject=" + rt::escape_uri(subject) + "&body=" + rt::escape_uri(text);
}

}  // namespace seirinki

#pragma once

#include <chrono>
#include <memory>
#include <string>

namespace seirinki {
struct GameLib;

/// What the game needs from the operating system. No function here blocks, and a system that
/// doesn't support something ignores the call.
class Device {
  public:
    virtual ~Device() = default;

    /// Returns the manufacturer's name for this kind of device.
    virtual std::string model() { return "PC"; }

    /// Whether the gamepad has A on the right, where others have B.
    virtual bool has_a_on_right() { return false; }
    /// Whether the gamepad has a square and a triangle where others have X and Y.
    virtual bool has_shape_buttons() { return false; }
    /// Vibrates once, briefly.
    virtual void vibrate() = 0;
    /// Opens an address (https, http or mailto) in the user's default program. Returns false if
    /// there is none.
    virtual bool open_address(const std::string& address) = 0;
    /// Copies a text to the clipboard. Returns false if that isn't possible.
    virtual bool copy_to_clipboard(const std::string& text) = 0;

    /// Shows a reminder after this time, even if the game is no longer running.
    virtual void schedule_reminder(std::chrono::seconds delay, const std::string& title,
                                   const std::string& text) = 0;
    virtual void cancel_reminders() = 0;

    /// Whether the game may save pictures in the user's picture folder.
    virtual bool can_save_screenshots() = 0;

    /// Full-screen advertisements, on systems that have them.
    virtual bool has_adverts() { return false; }
    virtual void show_advert() {}
    virtual bool is_advert_visible() { return false; }
    virtual void close_advert() {}
};

/// Creates a device that uses the programs of a Linux desktop.
std::unique_ptr<Device> desktop_device();

/// Returns a "mailto:" address that opens a new email with this subject and text in the user's mail
/// program, or "" if `to` isn't an email address.
std::string mailto_link(const std::string& to, const std::string& subject, const std::string& text);

}  // namespace seirinki

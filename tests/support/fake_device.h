#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "platform/device.h"

/// Records the requests that the game has made to the operating system.
struct DeviceRequests {
    struct Reminder {
        std::chrono::seconds delay;
        std::string title, text;
    };
    std::vector<std::string> opened_addresses, copied_texts;
    std::vector<Reminder> reminders;
    int advert_count = 0;
};

/// Replaces the operating system and records the game's requests. Advertisements always succeed;
/// `succeeds` sets whether all other requests do.
struct FakeDevice : seirinki::Device {
    explicit FakeDevice(DeviceRequests& requests, bool succeeds = true)
        : requests(requests), succeeds(succeeds) {}

    void vibrate() override {}
    bool open_address(const std::string& address) override {
        requests.opened_addresses.push_back(address);
        return succeeds;
    }
    bool copy_to_clipboard(const std::string& text) override {
        requests.copied_texts.push_back(text);
        return succeeds;
    }
    void schedule_reminder(std::chrono::seconds delay, const std::string& title,
                           const std::string& text) override {
        requests.reminders.push_back({delay, title, text});
    }
    void cancel_reminders() override { requests.reminders.clear(); }
    bool can_save_screenshots() override { return succeeds; }

    bool has_adverts() override { return true; }
    void show_advert() override {
        ++requests.advert_count;
        is_advert_open = true;
    }
    bool is_advert_visible() override { return is_advert_open; }
    void close_advert() override { is_advert_open = false; }

    DeviceRequests& requests;
    bool succeeds;
    bool is_advert_open = false;
};

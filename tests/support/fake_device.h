#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "platform/device.h"

/// Records the requests that the game has made to the operating system.
struct Asked {
    struct Reminder {
        std::chrono::seconds after;
        std::string title, text;
    };
    std::vector<std::string> opened, copied;
    std::vector<Reminder> reminders;
    int adverts = 0;
};

/// Replaces the operating system and records the game's requests. Advertisements always succeed;
/// `works` sets whether all other requests do.
struct FakeDevice : seirinki::Device {
    explicit FakeDevice(Asked& asked, bool works = true) : asked(asked), works(works) {}

    void vibrate() override {}
    bool open(const std::string& address) override {
        asked.opened.push_back(address);
        return works;
    }
    bool copy(const std::string& text) override {
        asked.copied.push_back(text);
        return works;
    }
    void schedule_reminder(std::chrono::seconds after, const std::string& title,
                           const std::string& text) override {
        asked.reminders.push_back({after, title, text});
    }
    void cancel_reminders() override { asked.reminders.clear(); }
    bool can_save_pictures() override { return works; }

    bool has_adverts() override { return true; }
    void show_advert() override {
        ++asked.adverts;
        advert = true;
    }
    bool is_advert_visible() override { return advert; }
    void close_advert() override { advert = false; }

    Asked& asked;
    bool works;
    bool advert = false;
};

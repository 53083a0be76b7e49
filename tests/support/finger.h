// A finger on virtual time: raw touches pushed into the touch tree while the app goes on.
#pragma once

#include "engine/core/app.h"
#include "framework/touch/tree.h"

struct Finger {
    App& app;
    double x = 0, y = 0;
    int index = 1;

    void down(double toX, double toY) { put(ui::TouchEvent::Type::down, toX, toY); }
    void up() { put(ui::TouchEvent::Type::up, x, y); }
    void cancel() { put(ui::TouchEvent::Type::cancel, x, y); }

    // Slides there in a time, with one movement a frame.
    void move(double toX, double toY, double seconds = 1 / 60.0) {
        const int steps = std::max(1, static_cast<int>(seconds * 60 + 0.5));
        const double dx = (toX - x) / steps, dy = (toY - y) / steps;
        for (int i = 0; i < steps; ++i) {
            app.frame(seconds / steps);
            put(ui::TouchEvent::Type::move, x + dx, y + dy);
        }
    }

    void tap(double atX, double atY) {
        down(atX, atY);
        app.frame(1 / 60.0);
        up();
    }

  private:
    void put(ui::TouchEvent::Type type, double toX, double toY) {
        x = toX, y = toY;
        ui::touches().touch(index, type, {x, y}, app.time());
    }
};

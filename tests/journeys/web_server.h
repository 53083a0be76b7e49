// A web server on the journey's network.
#pragma once

#include "engine/core/app.h"
#include "engine/net/network.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

// Answers each address with its file, and all others with "404".
struct WebServer {
    // Serves the files from within the app's own frames: each frame takes in new connections,
    // reads a request from each open socket, answers it from the map and lets the socket go. A
    // test fills the map first and can then look up the paths asked for, each followed by a space.
    explicit WebServer(const std::string& host) : door(network().listen(host, 80, error)) {}
    std::map<std::string, std::string> files;
    std::string asked, error;
    std::unique_ptr<Listener> door;
    std::vector<std::unique_ptr<Socket>> open;
    Handle frames = app().root()->onFrame([this](double, double) { step(); });

    ~WebServer() { frames.cancel(); }

    void step() {
        while (auto socket = door->accept()) open.push_back(std::move(socket));
        std::erase_if(open, [this](const auto& socket) {
            char request[4096];
            const size_t size = socket->read(request, sizeof request).bytes;
            // Nothing has come yet, so the socket stays for the next frame.
            if (size == 0) return false;
            const std::string text(request, size);
            // Skips the four characters of "GET ": "GET /a HTTP/1.1" gives "/a".
            const std::string path = text.substr(4, text.find(' ', 4) - 4);
            asked += path + " ";
            const auto file = files.find(path);
            const std::string body = file == files.end() ? "" : file->second;
            socket->write("HTTP/1.1 " + std::string(file == files.end() ? "404 Not Found" : "200 OK") +
                          "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
            return true;
        });
    }
};

// The game's own line, which breaks as the server's Nth message comes by it. The others' lines stay.
#pragma once

#include "engine/core/app.h"
#include "engine/net/network.h"

#include <cstdlib>
#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// Takes the place of the network for as long as it lives, and talks to it.
class FrailLine final : public Network {
  public:
    FrailLine() : real_(network()), before_(replaceNetwork(this)) {}
    ~FrailLine() override { replaceNetwork(before_); }

    // The message of that number is lost with all behind it, and for so many seconds there is no new line. 0: none is.
    // `isQuiet`: the server isn't told, and goes on talking to a phone that hears nothing.
    void breakAt(int number, double absence = 2, bool isQuiet = false) {
        *state_ = {0, number, absence, isQuiet, 0, {}, {}};
    }
    int count() const { return state_->count; } // of the server's messages since then
    bool hasBroken() const { return state_->until > 0; }
    const std::string& lost() const { return state_->lost; } // the first lost message

    Handle lookup(const std::string& host, int port, Found found) override {
        return real_.lookup(host, port, found);
    }
    std::unique_ptr<Socket> open(const Address& address) override {
        return std::make_unique<End>(state_, real_.open(app().time() < state_->until ? "1" : address));
    }
    std::unique_ptr<Listener> listen(const std::string& host, int port, std::string& error) override {
        return real_.listen(host, port, error);
    }

  private:
    struct State {
        int count = 0, breaksAt = 0;
        double absence = 0;
        bool isQuiet = false;
        double until = 0; // app time
        std::string lost;
        std::vector<std::unique_ptr<Socket>> ghosts;
    };

    class End final : public Socket {
      public:
        End(std::shared_ptr<State> state, std::unique_ptr<Socket> inner)
            : state_(std::move(state)), inner_(std::move(inner)) {}

        Stage stage(std::string& error) override { return inner_->stage(error); }
        Result write(std::string_view bytes) override {
            if (isBroken_) return {0, true, "Connection reset by peer"};
            // No other phone asks this, and the game does so first.
            isGames_ = isGames_ || bytes.find("conn.getServiceStatus") != bytes.npos;
            return inner_->write(bytes);
        }
        Result read(char* into, size_t size) override {
            if (!isGames_) return inner_->read(into, size);
            while (!isBroken_ && !end_.over) {
                char piece[4096];
                const Result got = inner_->read(piece, sizeof piece);
                if (got.over) end_ = got;
                if (got.bytes == 0) break;
                come_.append(piece, got.bytes);
            }
            while (!isBroken_ && come_.size() > 4) {
                size_t length = 4;
                for (size_t i = 0; i < 4; ++i)
                    length += static_cast<size_t>(static_cast<unsigned char>(come_[i])) << 8 * i;
                if (come_.size() < length) break;
                if (++state_->count == state_->breaksAt) {
                    isBroken_ = true;
                    state_->lost = come_.substr(4, std::min<size_t>(length - 4, 160));
                    state_->until = app().time() + state_->absence;
                    if (state_->isQuiet) state_->ghosts.push_back(std::move(inner_));
                    inner_ = nullptr;
                } else {
                    whole_ += come_.substr(0, length);
                    come_.erase(0, length);
                }
            }
            if (!whole_.empty()) {
                const size_t taken = whole_.copy(into, size);
                whole_.erase(0, taken);
                return {taken, false, ""};
            }
            if (isBroken_) return {0, true, "Connection reset by peer"};
            return end_;
        }

      private:
        std::shared_ptr<State> state_;
        std::unique_ptr<Socket> inner_;
        bool isGames_ = false, isBroken_ = false;
        std::string come_, whole_;
        Result end_;
    };

    Network& real_;
    Network* before_;
    std::shared_ptr<State> state_ = std::make_shared<State>();
};

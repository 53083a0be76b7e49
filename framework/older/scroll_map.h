// A background that scrolls down in layers, each at its own speed: copies of one picture, then of the next.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/value.h"
#include "engine/view/stage.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace older {
class ScrollLayer {
  public:
    struct Map {
        std::string image;
        double speed = 0; // design pixels a second
        int count = 0;    // copies; -1 for as many as nobody will see
    };

    explicit ScrollLayer(std::vector<Map> maps) : maps_(std::move(maps)) {}
    ~ScrollLayer() {
        if (agent_) agent_->remove();
    }

    // Fills a band of that height from its bottom upwards, below the parent's origin.
    void createNode(const NodePtr& parent, const Agent& agent, double height);
    void pause() { agent_->pause(); }
    void resume() { agent_->resume(); }
    // Until the next picture brings its own.
    void setSpeed(double speed) { speed_ = speed; }

    Event<int> evMapChange; // the place of the next picture, from 1; one beyond the last before it ends
    Event<> evFinished;

  private:
    struct Copy {
        NodePtr node;
        double top; // above the layer's own origin
    };

    void step(double delta);
    bool place();

    const std::vector<Map> maps_;
    Agent agent_;
    NodePtr root_;
    std::deque<Copy> copies_;
    size_t current_ = 0;
    int placed_ = 0;
    double speed_ = 0, height_ = 0, y_ = 0, stack_ = 0;
    bool isOver_ = false;
};

class ScrollMap {
  public:
    // Layers of pictures: {{{"res://sky.png", 20, -1}}, {{"res://trees.png", 40, 3}, {"res://sea.png", 40, -1}}}.
    static std::unique_ptr<ScrollMap> newWithData(const Value& description);

    // The stage and the agent belong to the caller.
    StagePtr createStage(const Agent& agent);
    // Layers count from 1.
    void setSpeed(int layer, double speed) { layers.at(static_cast<size_t>(layer) - 1)->setSpeed(speed); }

    std::vector<std::unique_ptr<ScrollLayer>> layers;
};
} // namespace older

/*
 * Scrolls layers of stacked picture copies downwards, each layer on an agent of its own. Every
 * frame moves the layer's root, lets `place` stack copies until the band is filled, and removes
 * those that have sunk below it. Once the last picture has used up its count, the layer tells
 * `evFinished` and stands still.
 */
#include "framework/older/scroll_map.h"

#include "engine/view/display.h"
#include "engine/view/presentations.h"

#include <algorithm>

namespace older {
static constexpr int forever = 65535;

void ScrollLayer::createNode(const NodePtr& parent, const Agent& agent, double height) {
    agent_ = agent->createAgent();
    height_ = y_ = height;
    root_ = parent->createNode();
    root_->setPosition(0, y_);
    if (!maps_.empty()) speed_ = maps_[0].speed;
    agent_->onFrame([this](double, double delta) { step(delta); });
}

void ScrollLayer::step(double delta) {
    y_ += speed_ * delta;
    root_->setPosition(0, y_);
    // `y_ - stack_` is where the top of the stack stands in the band. With a height of 600 and
    // pictures 101 high, each copy adds 100, so seven are needed at first; the lowest goes once
    // `y_` has passed 700.
    while (y_ - stack_ >= 0 && place()) {
    }
    while (!copies_.empty() && y_ - copies_.front().top > height_) {
        copies_.front().node->remove();
        copies_.pop_front();
    }
}

// One more copy on top of the others, a pixel into the one below it: so no gap shines through.
bool ScrollLayer::place() {
    // A loop, since a picture with a count of 0 is passed over at once. With two pictures
    // `evMapChange` tells 2, then 3, and `evFinished` follows; with none, only `evFinished` is
    // told.
    while (!isOver_ && (current_ == maps_.size() ||
                        placed_ == (maps_[current_].count < 0 ? forever : maps_[current_].count))) {
        if (current_ < maps_.size()) {
            placed_ = 0;
            evMapChange(static_cast<int>(++current_) + 1);
        }
        if (current_ < maps_.size()) {
            // Set after `evMapChange`, so a speed that a listener sets there does not last.
            speed_ = maps_[current_].speed;
            continue;
        }
        isOver_ = true;
        // If the layer is resumed later, `isOver_` keeps new copies away, and what is left scrolls
        // out.
        agent_->pause();
        evFinished();
    }
    if (isOver_) return false;
    const auto copy = newImage(root_, maps_[current_].image);
    copy->setAnchor(-0.5, 0.5);
    copy->setPosition(0, -stack_);
    // One that is a pixel high, or missing, would never fill the band.
    stack_ += std::max(1.0, copy->getSize().height - 1);
    copies_.push_back({copy, stack_});
    ++placed_;
    return true;
}

std::unique_ptr<ScrollMap> ScrollMap::newWithData(const Value& description) {
    auto map = std::make_unique<ScrollMap>();
    for (int layer = 1; layer <= description.size(); ++layer) {
        std::vector<ScrollLayer::Map> maps;
        for (int i = 1; i <= description[layer].size(); ++i) {
            const Value& entry = description[layer][i];
            maps.push_back({entry[1].text(), entry[2].number(), entry[3].whole()});
        }
        map->layers.push_back(std::make_unique<ScrollLayer>(std::move(maps)));
    }
    return map;
}

StagePtr ScrollMap::createStage(const Agent& agent) {
    const StagePtr stage = display().newStage2D();
    for (const auto& layer : layers) layer->createNode(stage, agent, display().getContentSize().height);
    return stage;
}
} // namespace older

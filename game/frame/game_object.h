// What scenes, dialogs, widgets, actions and modules have in common: an agent, and children that end with
// them.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"

#include <algorithm>
#include <memory>
#include <typeinfo>
#include <utility>
#include <vector>

// Made by a parent with `make`, removed with it or earlier by `remove()`. Memory goes when nobody holds it
// any more and the frame has ended: a removed object can still be asked, and one may remove itself from its
// own callback.
class GameObject : public Removable, public std::enable_shared_from_this<GameObject> {
  public:
    const Agent rtAgent; // ends with the object

  protected:
    explicit GameObject(const Agent& parent) : rtAgent(parent->createAgent()) {}

    // A child: auto tips = make<Widget_itemTips>(father, record);
    template <class T, class... Args> std::shared_ptr<T> make(Args&&... args) {
        std::erase_if(children_, [](const auto& child) { return child->isRemoved(); });
        auto child = std::make_shared<T>(std::forward<Args>(args)...);
        child->rtAgent->owner = typeid(T).name();
        children_.push_back(child);
        return child;
    }

    // What the class itself has to take down beside its children, listeners and timers: its nodes.
    virtual void release() {}

  private:
    void onRemove() final;

    std::vector<std::shared_ptr<GameObject>> children_;
};

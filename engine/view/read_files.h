// What was read from files and is kept, until newer ones have come.
#pragma once

#include "engine/view/display.h"

#include <memory>
#include <typeindex>
#include <unordered_map>

struct ReadFiles {
    std::unordered_map<std::type_index, std::shared_ptr<void>> byClass;
};

// The display's one object of a class, made when it is first asked for.
template <class T> T& readFiles() {
    std::shared_ptr<void>& object = display().shared<ReadFiles>().byClass[typeid(T)];
    if (!object) object = std::make_shared<T>();
    return *static_cast<T*>(object.get());
}

inline void forgetReadFiles() {
    display().shared<ReadFiles>().byClass.clear();
}

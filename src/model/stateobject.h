// What makes a state object. Its .cpp says once:   template UserProxy& stateObject<UserProxy>();
#pragma once
#include "model/state.h"

template <class T>
T& stateObject() {
    static T* object = [] {
        auto* made = new T;
        onStateReset([made] {
            std::destroy_at(made);
            std::construct_at(made);
        });
        return made;
    }();
    return *object;
}

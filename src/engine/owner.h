// Lifetimes: callbacks, timers and subscriptions belong to an owner and end with it.
#pragma once
#include <memory>
#include <utility>

class Owner {
public:
    Owner() = default;
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
    virtual ~Owner() = default;

    // Timers and notices of an owner that sleeps wait, as those of a covered scene do.
    virtual bool awake() const { return true; }

    const std::shared_ptr<char>& life() const { return alive; }

protected:
    void endLife() { alive.reset(); }

private:
    std::shared_ptr<char> alive = std::make_shared<char>();
};

// Points at an object that may be gone; a removed node counts as gone.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : object(object) {
        if (object) life = object->life();
    }
    Weak(T& object) : Weak(&object) {}

    T* get() const { return life.expired() ? nullptr : object; }
    explicit operator bool() const { return get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

private:
    T* object = nullptr;
    std::weak_ptr<char> life;
};

// A callback that does nothing once its owner is gone.
template <class T, class F>
auto on(T* owner, F f) {
    return [owner = Weak<T>(owner), f = std::move(f)](auto&&... args) mutable {
        if (owner) f(std::forward<decltype(args)>(args)...);
    };
}

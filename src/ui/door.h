// Doors between features: who wants to open a screen knows its door in ui/doors, never its class.
#pragma once
#include "engine/fields.h"
#include "engine/log.h"
#include "link/request.h"
#include "ui/bases.h"

#include <functional>
#include <memory>
#include <tuple>

// Opens a door by its name, as drive scripts do; false when it isn't there. Screens and popups only. The arguments come
// as a list; those that no text can tell keep their default.
bool openDoor(std::string_view name, const Value& arguments = {});
void addDoor(const char* name, std::function<void(const Value& arguments)> open);

class Door {
public:
    explicit constexpr Door(const char* name) : name(name) {}
    explicit operator bool() const { return hasScreen; }

    const char* name;  // also the name of what it opens

protected:
    void sayLater() const;  // to the player who has tapped
    bool hasScreen = false;
};

// The screen's own file says   static const bool opened = cls::SceneGoods.opens<SceneGoods>();
// others write   cls::SceneGoods.push(1, 2);   what they leave out is the default value of its type.
template <class Base, class... Args>
class DoorTo : public Door {
public:
    using Door::Door;

    template <class T>
    bool opens() {
        build = [](const Args&... args) -> std::unique_ptr<Base> { return std::make_unique<T>(args...); };
        if constexpr (std::is_same_v<Base, Scene>)
            addDoor(name, [this](const Value& told) { director().push(makeFrom(told)); });
        if constexpr (std::is_same_v<Base, Popup>)
            addDoor(name, [this](const Value& told) { showPopup(makeFrom(told)); });
        return hasScreen = true;
    }

    template <class... Given>
    std::unique_ptr<Base> make(Given&&... given) const {
        if (!build) {
            log("{} is not built yet", name);
            return nullptr;
        }
        static_assert(sizeof...(Given) <= sizeof...(Args));
        std::tuple<Args...> args;
        [&]<size_t... I>(std::index_sequence<I...>) { ((std::get<I>(args) = std::forward<Given>(given)), ...); }
        (std::index_sequence_for<Given...>());
        return makeWith(args);
    }

private:
    std::unique_ptr<Base> makeWith(const std::tuple<Args...>& args) const {
        Request::Asking asking;
        auto made = std::apply(build, args);
        made->setName(name);
        return made;
    }
    std::unique_ptr<Base> makeFrom(const Value& told) const {
        std::tuple<Args...> args;
        auto take = [](auto& arg, const Value& value) {
            if constexpr (requires { fill(arg, value); })
                if (value) fill(arg, value);
        };
        size_t i = 0;
        std::apply([&](auto&... arg) { (take(arg, told[i++]), ...); }, args);
        return makeWith(args);
    }

    std::unique_ptr<Base> (*build)(const Args&...) = nullptr;
};

template <class... Args>
struct ScreenDoor : DoorTo<Scene, Args...> {
    using DoorTo<Scene, Args...>::DoorTo;

    template <class... Given>
    void push(Given&&... given) const {
        if (auto scene = this->make(std::forward<Given>(given)...)) director().push(std::move(scene));
        else this->sayLater();
    }
    template <class... Given>
    void replace(Given&&... given) const {
        if (auto scene = this->make(std::forward<Given>(given)...)) director().replace(std::move(scene));
    }
    bool isRunning() const { return director().running() && director().running()->name() == this->name; }
};

template <class... Args>
struct PopupDoor : DoorTo<Popup, Args...> {
    using DoorTo<Popup, Args...>::DoorTo;

    template <class... Given>
    Popup* show(Given&&... given) const {
        auto popup = this->make(std::forward<Given>(given)...);
        if (popup) return &showPopup(std::move(popup));
        this->sayLater();
        return nullptr;
    }
};

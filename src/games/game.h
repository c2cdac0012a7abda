// The small games that the world map hides. One finger plays them; nothing is sent, kept or won.
#pragma once
#include "engine/label.h"
#include "ui/form.h"

class Game : public SceneBase {
public:
    explicit Game(std::string_view land);  // a picture of games/

protected:
    virtual bool begin(Vec2 at) = 0;  // a finger comes down; false: it has nothing to do there
    virtual void release() {}

    void addPoint();
    int score() const { return points; }
    // What the button says that the end shows, and where it leads.
    void offer(const std::string& title, std::function<void()> tapped);
    template <class T>
    void offerReplay() {
        offer(text(6540001), [] { director().replace(std::make_unique<T>()); });
    }

    static int between(int least, int most);  // by chance

    Node& layout;

private:
    int points = 0;
};

/*
 * Loads the scene that the small games share and turns its touches into begin() and release(); a
 * cancelled touch ends like a lifted one.
 */
#include "games/game.h"

#include "engine/layout.h"

Game::Game(std::string_view land) : layout(add(Layout::loadScene("layout/Scene_Game.csb"))) {
    layout.find<Image>("land").setPicture(fmt::format("games/{}.png", land));
    layout.onTouch({.pressed = [this](const Touch& touch) { return begin(touch.at); },
        .released = [this](const Touch&) { release(); },
        .cancelled = [this](const Touch&) { release(); }});
}

void Game::addPoint() { layout.find<Text>("txt_score").setText(number_format(++points)); }

void Game::offer(const std::string& title, std::function<void()> tapped) {
    auto& button = layout.find<Button>("btn_end");
    button.setTitle(title);
    button.setVisible(true);
    button.onTap(std::move(tapped));
}

// Both ends can come up: between(1, 3) is 1 + rand() % 3. least must not be above most.
int Game::between(int least, int most) { return least + std::rand() % (most - least + 1); }

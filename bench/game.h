// The game with its local server, from its start on, without a window and without a past.
#pragma once
#include "engine/director.h"
#include "engine/files.h"
#include "engine/painter.h"
#include "link/channel.h"
#include "link/settings.h"
#include "start/game.h"

#include <filesystem>
#include <unistd.h>

struct WholeGame {
    explicit WholeGame(const char* title = nullptr) : canvas(1080, 2400, title) {
        files::setWritable(folder);
        canvas.setDesign({640, 960}, true);
        director().setWindow(canvas.design());
        config::settings.DEV_UID = "1000001";  // a lord whose city is full
        game.emplace();
    }
    ~WholeGame() {
        Request::socketClose();
        director().clear();
        game.reset();
        files::setWritable("");
        std::filesystem::remove_all(folder);
    }

    const std::string folder = std::filesystem::temp_directory_path() / ("game" + std::to_string(getpid()));
    Canvas canvas;
    std::optional<GameProcess> game;
};

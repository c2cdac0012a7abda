/*
 * Reads the command line, sets up the folders, and runs the game in a window or without one, by
 * hand or by a script of taps. The search path and the writable folder are set before the folder
 * is claimed and the game begins. It returns 2 for bad options or an unreadable script, 1 if the
 * resources are missing, the claim fails or the script ended with an error, and 0 otherwise.
 */
#include "engine/app.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/robot.h"
#include "link/settings.h"
#include "start/game.h"
#include "tables/text.h"

#include <filesystem>

static constexpr int ALREADY_RUNS = 4000189;
static constexpr auto HELP = R"(./play [options]
  --headless          without a window
  --drive FILE        plays a script of taps; ends with 1 at the first step that fails (src/engine/robot.h tells the steps)
  --set KEY=VALUE     a build setting (src/link/settings.h)
  --size WxH          of the window, 480x800 unless given
  --files FOLDER      where settings, the local server's world and a script's pictures are kept, win32_file beside the
                      game's `res` unless given
)";

namespace {
struct Options {
    bool window = true;
    int width = 480, height = 800;
    std::string drive, folder;
};
}  // namespace

static bool read(int argc, char** argv, Options& options) {
    for (int i = 1; i < argc; ++i) {
        std::string_view option = argv[i];
        if (option == "--headless") {
            options.window = false;
            continue;
        }
        // Every option but --headless takes a value; one that stands last without it is refused.
        if (++i == argc) return false;
        // The last branch serves --set and --size and also catches unknown options. A size must
        // give two numbers, so "480" alone is refused.
        if (option == "--drive") options.drive = argv[i];
        else if (option == "--files") options.folder = argv[i];
        else if (option == "--set"
                     ? !setSetting(argv[i])
                     : option != "--size" || std::sscanf(argv[i], "%dx%d", &options.width, &options.height) != 2)
            return false;
    }
    // layOut() divides by the height, so zero must not get through.
    return options.width > 0 && options.height > 0;
}

static void layOut(Canvas& canvas, const Options& options) {
    // 480x800 gives 0.6 and the tall design, 600x800 gives 0.75 and the shorter one. 640x960 is
    // just two thirds, not above it, and stays tall.
    bool isWide = double(options.width) / options.height > 0.6666666666666666;
    canvas.setDesign(isWide ? Size{640, 854} : Size{640, 960}, !isWide);
    director().setWindow(canvas.design());
}

int main(int argc, char** argv) {
    Options options;
    if (!read(argc, argv, options)) {
        std::fputs(HELP, stderr);
        return 2;
    }
    std::optional<Drive> drive;
    if (!options.drive.empty()) {
        auto script = files::read(std::filesystem::absolute(options.drive).string());
        if (!script) return log("{} can't be read", options.drive), 2;
        drive.emplace(*script);
    }
    const std::string home = files::home();
    if (home.empty())
        return tellOutside("The game's pictures and texts are missing: \"res\" lies beside the program or above it."),
               1;
    files::setSearchPath({home + "/res"});
    files::setWritable(options.folder.empty() ? home + "/win32_file" : options.folder);
    if (!files::claim()) return tellOutside(text(ALREADY_RUNS)), 1;
    Canvas canvas(options.width, options.height, options.window ? "Thornvale" : nullptr);
    layOut(canvas, options);
    const GameProcess game;
    runMainLoop(options.window, [&](double dt) {
        if (drive) drive->advance(dt);
        return !drive || !drive->ended();
    });
    // The scenes go while GameProcess and Canvas still live; those two end with main, in reverse
    // order.
    director().clear();
    if (!drive || drive->error().empty()) return 0;
    log("{}", drive->error());
    return 1;
}

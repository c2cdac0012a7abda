/*
 * Drives the program frame by frame. Events from SDL are turned into touches, keys and text for
 * the director, then the network and the director advance by the time that has really passed, and
 * then the director draws onto the current Canvas. The main loop keeps this order, so input that
 * has arrived is already felt in the frame drawn after it. Frames come more slowly while the
 * window is hidden or the picture has long been the same.
 */
#include "engine/app.h"

#include "engine/director.h"
#include "engine/http.h"
#include "engine/painter.h"
#include "engine/picture.h"

#include <SDL.h>
#include <chrono>
#include <filesystem>
#include <thread>

// The network is polled first, so that what an answer changes is there when the director advances,
// in the same frame.
void advanceFrame(double dt) {
    pollHttp();
    director().advance(dt);
}

// Only a whole frame that was also filled is presented; otherwise the screen keeps the one before.
// The director is told about holding its actions either way.
static bool draw(bool fills, double patience) {
    Canvas& canvas = Canvas::current();
    const bool isWhole = drawWhole([&] { director().draw(canvas.begin(fills), canvas.view()); }, patience);
    if (isWhole && fills) canvas.present();
    director().holdActions(isDrawnAgain());
    return isWhole;
}

bool drawFrame(bool fills) { return draw(fills, 0.015); }

bool takeShot(const std::string& png) {
    constexpr double FOREVER = 1e6;
    draw(false, FOREVER);  // what rests since the last frame is drawn for the size that it has now
    draw(true, FOREVER);
    std::error_code error;  // who can't make the folder can't write the picture either
    std::filesystem::create_directories(std::filesystem::path(png).parent_path(), error);
    return Canvas::current().save(png);
}

// Goes from window units to pixels of the renderer, then back through the view to the coordinates
// of the scene. In a window 800 wide with an output of 1600 pixels, x = 100 becomes pixel 200. The
// sizes start at 1 so that a query that fails leaves no unset divisor.
static Vec2 pointAt(SDL_Window* window, float x, float y) {
    int width = 1, height = 1, pixelWidth = 1, pixelHeight = 1;
    SDL_GetWindowSize(window, &width, &height);
    SDL_GetRendererOutputSize(SDL_GetRenderer(window), &pixelWidth, &pixelHeight);
    return Canvas::current().view().back(
        {x * float(pixelWidth) / float(width), y * float(pixelHeight) / float(height)});
}

static void keyDown(const SDL_KeyboardEvent& event) {
    TypingTarget* typing = director().typing();
    if (event.keysym.sym == SDLK_ESCAPE || event.keysym.sym == SDLK_AC_BACK) {
        // The first press only ends the typing; the next one, with nobody typing, goes back.
        if (typing) return director().setTyping(nullptr);
        return director().back();
    }
    if (!typing) return;
    // With Ctrl held the function ends here whatever the key, so Ctrl with an arrow or Backspace
    // doesn't edit the text.
    if (event.keysym.mod & KMOD_CTRL) {
        if (event.keysym.sym == SDLK_v) typing->pressed(Key::Paste);
        if (event.keysym.sym == SDLK_c) typing->pressed(Key::Copy);
        return;
    }
    // Only keys that write nothing themselves stand here. Letters arrive as SDL_TEXTINPUT, already
    // put together by the keyboard layout.
    static const std::pair<SDL_Keycode, Key> keys[] = {{SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete},
        {SDLK_LEFT, Key::Left}, {SDLK_RIGHT, Key::Right}, {SDLK_UP, Key::Up}, {SDLK_DOWN, Key::Down},
        {SDLK_HOME, Key::Home}, {SDLK_END, Key::End}, {SDLK_RETURN, Key::Enter}};
    for (auto [code, key] : keys)
        if (code == event.keysym.sym) return typing->pressed(key);
}

static void handle(const SDL_Event& event) {
    SDL_Window* window = SDL_GetWindowFromID(event.window.windowID);
    switch (event.type) {
        // The mouse is finger 0; touch screens report their fingers, and the mouse events made from them are dropped.
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                director().press(0, pointAt(window, float(event.button.x), float(event.button.y)));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                director().move(0, pointAt(window, float(event.motion.x), float(event.motion.y)));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                director().release(0, pointAt(window, float(event.button.x), float(event.button.y)));
            break;
        case SDL_MOUSEWHEEL:
            director().wheel(
                pointAt(window, float(event.wheel.mouseX), float(event.wheel.mouseY)), event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            // Fingers get the numbers 1 to 1000, as 0 belongs to the mouse: id 0 becomes 1, id
            // 1002 becomes 3.
            int width = 1, height = 1, finger = 1 + int(event.tfinger.fingerId % 1000);
            // A finger event keeps its window id in another place of the union than the mouse and
            // window events, so the window found above doesn't hold here.
            window = SDL_GetWindowFromID(event.tfinger.windowID);
            SDL_GetWindowSize(window, &width, &height);
            // SDL gives fingers as shares of the window, while pointAt wants window units: 0.5 in
            // a window 800 wide is 400.
            Vec2 at = pointAt(window, event.tfinger.x * float(width), event.tfinger.y * float(height));
            if (event.type == SDL_FINGERDOWN) director().press(finger, at);
            if (event.type == SDL_FINGERMOTION) director().move(finger, at);
            if (event.type == SDL_FINGERUP) director().release(finger, at);
            break;
        }
        case SDL_KEYDOWN: keyDown(event.key); break;
        case SDL_TEXTINPUT:
            if (director().typing()) director().typing()->typed(event.text.text);
            break;
        case SDL_WINDOWEVENT:
        // Window events such as a change of size and the loss of what render targets held can both
        // leave the canvas out of date.
        case SDL_RENDER_TARGETS_RESET: Canvas::current().spoil(); break;
        case SDL_TEXTEDITING:
            if (director().typing()) director().typing()->composing(event.edit.text);
            break;
    }
}

// Only queues the event: the current frame runs to its end, and the loop returns when it polls
// this one, after those queued before it.
void quit() {
    SDL_Event event{SDL_QUIT};
    SDL_PushEvent(&event);
}

// The call returns only when the box has been closed, so the words are logged first.
void tellOutside(const std::string& words) {
    log("{}", words);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "", words.c_str(), nullptr);
}

void openPage(const std::string& address) {
    bool isPage = address.starts_with("https://") || address.starts_with("http://");
    if (!isPage || SDL_OpenURL(address.c_str()) != 0) log("The page \"{}\" can't be opened", address);
}

void runMainLoop(bool window, const std::function<bool(double)>& goesOn) {
    using Clock = std::chrono::steady_clock;
    constexpr auto FRAME = std::chrono::microseconds(16667);
    constexpr int CALM = 60;  // frames that were the same: the next may come a little later
    // Times are measured from one start of the loop to the next, so work and sleep both count and
    // the first dt is close to 0.
    auto last = Clock::now();
    while (true) {
        for (SDL_Event event; SDL_PollEvent(&event);) {
            if (event.type == SDL_QUIT) return;
            handle(event);
        }
        auto now = Clock::now();
        double dt = std::chrono::duration<double>(now - last).count();
        last = now;
        advanceFrame(dt);
        // Asked after advancing and before drawing, so the state that ends the loop is not drawn
        // any more.
        if (!goesOn(dt)) return;
        const Canvas& canvas = Canvas::current();
        const bool isHidden = canvas.isHidden();
        if (window && !isHidden) drawFrame();
        // Counted from the start of the frame, so its work is part of the wait: after 5 ms of work
        // about 11.7 ms are slept. Hidden windows wait six frames (100 ms), calm ones two, but
        // only while nothing is being fetched. A time already past doesn't wait at all.
        std::this_thread::sleep_until(now + FRAME * (isHidden ? 6 : canvas.still() > CALM && !isFetching() ? 2 : 1));
    }
}

std::string deviceLanguage() {
    SDL_Locale* locales = SDL_GetPreferredLocales();
    // SDL ends the list with an entry whose language is null, so an empty list falls back to "en"
    // as a missing one does. The code is copied into the string before the list is freed.
    std::string code = locales && locales->language ? locales->language : "en";
    SDL_free(locales);
    return code;
}

/*
 * Moves and draws the small pictures that a node sends out, in a style read from the attributes of
 * an XML file's root tag. Both constructors lead to one callback a frame, which ages and moves
 * what is on the way, drops what has outlived its life and then sends as many new ones as the time
 * has earned. Drawing leaves the particles as they are and works out their size and colour from
 * their age.
 */
#include "engine/particles.h"

#include "engine/files.h"
#include "engine/painter.h"
#include "engine/timer.h"

#include <filesystem>
#include <numbers>
#include <pugixml.hpp>
#include <random>

static float random(Particles::Range range) {
    // One source with the default seed serves all emitters, so the numbers come in the same order
    // at each start. A middle of 40 with a spread of 20 gives 20 to 60.
    static std::minstd_rand source;
    return range.middle + range.spread * std::uniform_real_distribution<float>(-1, 1)(source);
}

static void read(const pugi::xml_attribute& from, Particles::Range& to) {
    // sscanf leaves alone what it doesn't find: "5" sets the middle and the spread becomes 0, not
    // the style's default.
    to = {};
    std::sscanf(from.value(), "%f %f", &to.middle, &to.spread);
}
static void read(const pugi::xml_attribute& from, Color& to) {
    // Alpha may be left out: "#ffcc00" sets three values and stays opaque.
    unsigned r = 255, g = 255, b = 255, a = 255;
    std::sscanf(from.value(), "#%2x%2x%2x%2x", &r, &g, &b, &a);
    to = {uint8_t(r), uint8_t(g), uint8_t(b), uint8_t(a)};
}
static void read(const pugi::xml_attribute& from, std::string& to) { to = from.value(); }
static void read(const pugi::xml_attribute& from, int& to) { to = from.as_int(); }
static void read(const pugi::xml_attribute& from, float& to) { to = from.as_float(); }
static void read(const pugi::xml_attribute& from, bool& to) { to = from.as_bool(); }

static Particles::Style readStyle(std::string_view name) {
    Particles::Style style;
    std::string file = std::filesystem::path(name).replace_extension(".xml");
    auto bytes = files::isSafeName(name) ? files::read(file) : std::nullopt;
    pugi::xml_document document;
    if (!bytes || !document.load_string(bytes->c_str())) {
        log("There are no particles \"{}\"", name);
        return style;
    }
    for (auto& attribute : document.document_element().attributes()) {
        std::string_view field = attribute.name();
        bool known = false;
        // The type of the field chooses the read() that parses it. A new field of the style needs
        // its line below, else its attribute is logged as unknown.
        auto set = [&](std::string_view its, auto& value) {
            if (field == its) known = true, read(attribute, value);
        };
        set("picture", style.picture);
        set("number", style.number);
        set("duration", style.duration);
        set("life", style.life);
        set("x", style.x);
        set("y", style.y);
        set("angle", style.angle);
        set("speed", style.speed);
        set("pullX", style.pullX);
        set("pullY", style.pullY);
        set("size", style.size);
        set("endSize", style.endSize);
        set("spin", style.spin);
        set("color", style.color);
        set("endColor", style.endColor);
        set("glows", style.glows);
        if (!known) log("{} sets an unknown \"{}\"", file, field);
    }
    return style;
}

Particles::Particles(std::string_view name) : Particles(readStyle(name)) {}

Particles::Particles(Style style) : style(std::move(style)) {
    eachFrame(this, [this](double dt) { advance(dt); });
}

void Particles::setFree(Node& node) {
    ground = node;
    groundPlace = node.toLocal(toWindow({}));
}

void Particles::advance(double seconds) {
    // While the node is hidden its time stands still, and nothing ages or is sent.
    if (!shownInTree()) return;
    auto dt = float(seconds);
    if (ground) {
        // The emitter's last place as seen from its present one. If it went 5 to the right this is
        // -5, which takes the particles back to where they were on the ground.
        Vec2 shift = toLocal(ground->toWindow(groundPlace));
        for (auto& each : particles) each.at = each.at + shift;
        groundPlace = ground->toLocal(toWindow({}));
    }
    for (auto& each : particles) {
        each.age += dt;
        each.speed = each.speed + Vec2{style.pullX, style.pullY} * dt;
        each.at = each.at + each.speed * dt;
        each.angle += each.spin * dt;
    }
    std::erase_if(particles, [](const Particle& each) { return each.age >= each.life; });

    time += dt;
    if (style.duration >= 0 && time > style.duration) sending = false;
    if (!sending) return;
    // The time in which the full number goes out: with 30 of them and a life of 1 second, a frame
    // of 0.1 seconds earns 3.
    float fill = style.duration < 0 ? style.life.middle : std::min(style.life.middle, style.duration);
    // The fraction stays for the next frame. The upper limit keeps a very long frame from earning
    // more than one full set.
    due = std::min(due + dt * float(style.number) / std::max(fill, 0.01f), float(style.number));
    // What finds no room is given up, not saved for later.
    for (; due >= 1; --due)
        if (int(particles.size()) < style.number) send();
}

void Particles::send() {
    float angle = random(style.angle) * std::numbers::pi_v<float> / 180, speed = random(style.speed);
    // The spread may be larger than the middle, so life is held above 0: draw() divides by it.
    particles.push_back({.at = {random(style.x), random(style.y)},
        .speed = {std::cos(angle) * speed, std::sin(angle) * speed},
        .age = 0,
        .life = std::max(random(style.life), 0.01f),
        .size = random(style.size),
        .endSize = random(style.endSize),
        .angle = 0,
        .spin = random(style.spin) * std::numbers::pi_v<float> / 180});
}

void Particles::draw(Painter& painter, const Transform& at, Color shade) {
    if (particles.empty()) return;
    if (!shown || shown->name() != style.picture) shown = picture(style.picture);
    const float widest = std::max(style.size.middle, style.endSize.middle);
    // One scale for all particles, from the larger of the two middles, so that they share one copy
    // of the picture.
    auto look = shown->look(false, widest / shown->size().width);
    shade = shade * look.color;
    Blend blend = style.glows ? Blend::Add : Blend::Normal;
    float shape = shown->size().height / shown->size().width;
    for (auto& each : particles) {
        float t = each.age / each.life;
        // The difference is an int and may be negative: from 255 to 0 at half the life gives 127.
        auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(float(from) + float(to - from) * t); };
        Color from = style.color, to = style.endColor;
        Color color{mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
        float width = std::max(each.size + (each.endSize - each.size) * t, 0.f), height = width * shape;
        float cosine = 1, sine = 0;
        if (each.angle != 0) cosine = std::cos(each.angle), sine = std::sin(each.angle);
        painter.quad(look.texture, at * Transform{cosine, sine, -sine, cosine, each.at.x, each.at.y},
            {-width / 2, -height / 2, width, height}, look.uv, shade * color, blend);
    }
}

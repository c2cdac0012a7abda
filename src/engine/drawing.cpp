/*
 * Turns the text of an SVG drawing into cairo calls. The constructor parses it once and notes the
 * nodes that have an id. Drawing walks the tree from the root: for each node it saves the cairo
 * state, applies place, clip and opacity, builds the outline as cairo's current path, paints it
 * and restores the state. Clips are built from the same outlines. Style runs down the tree by
 * value, the count of figures by reference. Text that can't be parsed, an unknown element to draw
 * or a passed limit throws std::runtime_error.
 */
#include "engine/drawing.h"

#include "engine/pixels.h"

#include <cairo.h>
#include <charconv>
#include <cmath>
#include <glib.h>
#include <numbers>
#include <pugixml.hpp>
#include <stdexcept>
#include <string_view>
#include <unordered_map>

using pugi::xml_node;

namespace {

// Whatever a damaged file says, cairo gets what it can draw, and in time.
constexpr double LARGEST = 100'000;  // number, and place on the picture
constexpr int MOST = 20'000;         // figures
double checked(double number) {
    // Asked the other way round so that NaN, for which the comparison is false, is refused too.
    if (!(std::abs(number) <= LARGEST)) throw std::runtime_error(fmt::format("{} is too large", number));
    return number;
}
double numberOf(xml_node node, const char* name, double otherwise = 0) {
    return checked(node.attribute(name).as_double(otherwise));
}

// Numbers and letters of an attribute, one after the other.
class Reader {
public:
    // A cursor over text it doesn't own, which must outlive the reader. Calls consume in order,
    // and even hasNumber() moves on, past separators.
    explicit Reader(std::string_view text) : at(text.data()), end(text.data() + text.size()) {}

    bool hasNumber() {
        while (at < end && (*at == ' ' || *at == ',' || *at == '\n' || *at == '\t')) ++at;
        return at < end && ((*at >= '0' && *at <= '9') || *at == '-' || *at == '.');
    }
    double number() {
        double value = 0;
        // from_chars stops where the number can't go on, so "10-5.5.5" gives 10, -5.5 and .5
        // without separators.
        const auto [next, error] =
            hasNumber() ? std::from_chars(at, end, value) : std::from_chars_result{at, std::errc(1)};
        if (error != std::errc()) throw std::runtime_error("a number is missing");
        at = next;
        return checked(value);
    }
    bool flag() {  // of an arc: one digit, close to what follows
        hasNumber();
        // "0150,20" gives the flags 0 and 1 and leaves 50 and 20 to number(), which would have
        // read 150 at once.
        return at < end && *at++ == '1';
    }
    char letter() {  // 0 at the end
        hasNumber();
        return at < end ? *at++ : '\0';
    }
    std::string_view until(char stop) {
        const char* from = at;
        while (at < end && *at != stop) ++at;
        // The stop is left out of the result but passed over, even when the text has run out;
        // hence the >= in ended().
        return {from, size_t(at++ - from)};
    }
    bool ended() const { return at >= end; }

private:
    const char *at, *end;
};

// What a shape takes from those round it.
struct Style {
    // Views into the attributes of the parsed document. Each node works on a copy of its parent's
    // Style, so siblings don't affect each other, and an absent attribute leaves the inherited
    // value.
    std::string_view fill = "#000", stroke = "none", cap = "butt", join = "miter", dashes;
    double width = 1, fillOpacity = 1, strokeOpacity = 1;
    int depth = 0;  // of the shape

    void take(xml_node node) {
        for (auto each : node.attributes()) {
            const std::string_view name = each.name();
            if (name == "fill") fill = each.value();
            else if (name == "stroke") stroke = each.value();
            else if (name == "stroke-width") width = checked(each.as_double());
            else if (name == "fill-opacity") fillOpacity = checked(each.as_double());
            else if (name == "stroke-opacity") strokeOpacity = checked(each.as_double());
            else if (name == "stroke-linecap") cap = each.value();
            else if (name == "stroke-linejoin") join = each.value();
            else if (name == "stroke-dasharray") dashes = each.value();
        }
    }
};

// "#f80" becomes 0xf80, whose digits 15, 8 and 0 over 15 give 1, 0.533 and 0; six digits are taken
// in pairs over 255. Colour names throw.
struct Tone {
    double red, green, blue;
    explicit Tone(std::string_view text) {
        uint32_t value = 0;
        const bool isShort = text.size() == 4;
        const char* end = text.data() + text.size();
        if (!text.starts_with('#') || (!isShort && text.size() != 7) ||
            std::from_chars(text.data() + 1, end, value, 16).ptr != end)
            throw std::runtime_error(fmt::format("\"{}\" is no colour", text));
        auto part = [=](int place) {
            return isShort ? double(value >> place * 4 & 15) / 15 : double(value >> place * 8 & 255) / 255;
        };
        red = part(2), green = part(1), blue = part(0);
    }
};

// Each step works in the coordinates the earlier ones made, so the last one written meets the
// points first: "translate(10) scale(2)" takes x = 1 to 2 and then to 12. Numbers left out are 0,
// except that scale uses its first for both directions.
void turn(cairo_t* on, std::string_view text) {
    for (Reader reader(text); !reader.ended();) {
        std::string_view name = reader.until('(');
        while (!name.empty() && name[0] == ' ') name.remove_prefix(1);
        double n[6]{};
        int count = 0;
        while (count < 6 && reader.hasNumber()) n[count++] = reader.number();
        reader.until(')');
        if (name == "translate") {
            cairo_translate(on, n[0], n[1]);
        } else if (name == "scale") {
            cairo_scale(on, n[0], count > 1 ? n[1] : n[0]);
        } else if (name == "rotate") {
            cairo_translate(on, n[1], n[2]);
            cairo_rotate(on, n[0] * std::numbers::pi / 180);
            cairo_translate(on, -n[1], -n[2]);
        } else if (name == "matrix") {
            const cairo_matrix_t matrix{n[0], n[1], n[2], n[3], n[4], n[5]};
            cairo_transform(on, &matrix);
        } else if (!name.empty()) {
            throw std::runtime_error(fmt::format("\"{}\" isn't known", name));
        }
    }
}

void checkScale(cairo_t* on) {
    constexpr double MOST_ENLARGED = 1000;
    cairo_matrix_t now;
    cairo_get_matrix(on, &now);
    for (double each : {now.xx, now.xy, now.yx, now.yy})
        if (!(std::abs(each) <= MOST_ENLARGED)) throw std::runtime_error("it is enlarged too much");
}

void ellipse(cairo_t* on, double x, double y, double rx, double ry) {
    if (rx <= 0 || ry <= 0) return;  // cairo would draw nothing more at all
    cairo_matrix_t before;
    cairo_get_matrix(on, &before);
    cairo_translate(on, x, y);
    cairo_scale(on, rx, ry);
    cairo_new_sub_path(on);
    cairo_arc(on, 0, 0, 1, 0, 2 * std::numbers::pi);
    cairo_close_path(on);
    // The path keeps its points as already transformed; taking the matrix back now lets a later
    // stroke have an even width.
    cairo_set_matrix(on, &before);
}

// From x0, y0 along an ellipse that is turned by so many degrees.
void arc(
    cairo_t* on, double x0, double y0, double rx, double ry, double angle, bool large, bool sweep, double x, double y) {
    rx = std::abs(rx), ry = std::abs(ry);
    if (rx == 0 || ry == 0) return cairo_line_to(on, x, y);
    // On the circle of radius 1 that the ellipse becomes.
    const double turned = angle * std::numbers::pi / 180, c = std::cos(turned), s = std::sin(turned);
    // Half the way from end to start, turned back and divided by the radii, puts the start at u, v
    // and the end at -u, -v around the middle of the chord.
    const double dx = (x0 - x) / 2, dy = (y0 - y) / 2;
    double u = (c * dx + s * dy) / rx, v = (c * dy - s * dx) / ry;
    const double apart = u * u + v * v;
    if (apart == 0) return;
    // The ends are too far apart for the radii, so these grow until the chord is a diameter: from
    // 0, 0 to 40, 0 with radii of 10, `apart` is 4 and both radii become 20.
    if (apart > 1) {
        const double larger = std::sqrt(apart);
        rx *= larger, ry *= larger, u /= larger, v /= larger;
    }
    // The centre lies square to the chord, at k times its half length from the middle: for a half
    // length of 0.6, k is 1.333 and the distance 0.8, as 0.36 + 0.64 = 1. Two centres are
    // possible, and the flags choose one.
    const double k = std::sqrt(std::max(0.0, 1 / std::min(apart, 1.0) - 1)) * (large == sweep ? -1 : 1);
    const double middleU = k * v, middleV = -k * u;
    cairo_matrix_t before;
    cairo_get_matrix(on, &before);
    cairo_translate(on, (x0 + x) / 2, (y0 + y) / 2);
    cairo_rotate(on, turned);
    cairo_scale(on, rx, ry);
    // These angles needn't be in order: cairo_arc goes from one to the other by rising angles,
    // cairo_arc_negative by falling ones.
    const double from = std::atan2(v - middleV, u - middleU), to = std::atan2(-v - middleV, -u - middleU);
    (sweep ? cairo_arc : cairo_arc_negative)(on, middleU, middleV, 1, from, to);
    cairo_set_matrix(on, &before);
}

double lengthOf(cairo_t* on) {  // of the path
    const std::unique_ptr<cairo_path_t, decltype(&cairo_path_destroy)> path(
        cairo_copy_path_flat(on), cairo_path_destroy);
    double length = 0, x = 0, y = 0;
    for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
        if (path->data[i].header.length < 2) continue;  // closed: at most as long as the rest
        const auto& to = path->data[i + 1].point;
        if (path->data[i].header.type == CAIRO_PATH_LINE_TO) length += std::hypot(to.x - x, to.y - y);
        x = to.x, y = to.y;
    }
    return length;
}

void path(cairo_t* on, std::string_view text) {
    double x = 0, y = 0, startX = 0, startY = 0;
    double bendX = 0, bendY = 0;  // the last control point, which smooth curves mirror
    char before = 0, order = 0;
    for (Reader reader(text);;) {
        // A number where a letter could stand repeats the last command, and after M it goes on as
        // a line: "M0 0 10 0 10 10" is one move and two lines. Z sets `order` to 0, so a letter
        // must follow it.
        if (!reader.hasNumber() || order == 0) {
            order = reader.letter();
            if (!order) return;
        } else if (order == 'M' || order == 'm') {
            --order;  // L or l
        }
        // Upper and lower case differ in the bit 32; lower-case commands count from the current
        // point.
        const char kind = char(order & ~32);
        const bool isNear = order & 32;
        // Kept from before the command: all points of one curve are relative to its start, though
        // x and y change on the way.
        const double fromX = isNear ? x : 0, fromY = isNear ? y : 0, lastX = x, lastY = y;
        auto next = [&](double& toX, double& toY) { toX = fromX + reader.number(), toY = fromY + reader.number(); };
        auto mirrored = [&](const char* curves, double& toX, double& toY) {
            // Only after a curve of the same family: if it ended at 10, 10 with the control point
            // 8, 6, the next one starts towards 12, 14. Otherwise the current point itself is the
            // control point.
            const bool follows = before && std::string_view(curves).find(before) != std::string_view::npos;
            toX = follows ? 2 * lastX - bendX : lastX, toY = follows ? 2 * lastY - bendY : lastY;
        };
        switch (kind) {
            case 'M':
                next(x, y);
                cairo_move_to(on, startX = x, startY = y);
                break;
            case 'Z':
                cairo_close_path(on);
                x = startX, y = startY, order = 0;
                break;
            case 'H': cairo_line_to(on, x = fromX + reader.number(), y); break;
            case 'V': cairo_line_to(on, x, y = fromY + reader.number()); break;
            case 'L':
                next(x, y);
                cairo_line_to(on, x, y);
                break;
            case 'C':
            case 'S': {
                double ax, ay;
                if (kind == 'C') next(ax, ay);
                else mirrored("CS", ax, ay);
                next(bendX, bendY), next(x, y);
                cairo_curve_to(on, ax, ay, bendX, bendY, x, y);
                break;
            }
            case 'Q':
            case 'T':
                if (kind == 'Q') next(bendX, bendY);
                else mirrored("QT", bendX, bendY);
                next(x, y);
                // Cairo has only cubic curves; the same shape comes from control points two thirds
                // of the way to the bend: from 0 to 30 with the bend at 15, they are 10 and 20.
                cairo_curve_to(on, lastX + (bendX - lastX) * 2 / 3, lastY + (bendY - lastY) * 2 / 3,
                    x + (bendX - x) * 2 / 3, y + (bendY - y) * 2 / 3, x, y);
                break;
            case 'A': {
                // Separate declarations fix the order of reading, which would be unspecified among
                // the arguments of a call.
                const double rx = reader.number(), ry = reader.number(), angle = reader.number();
                const bool large = reader.flag(), sweep = reader.flag();
                next(x, y);
                arc(on, lastX, lastY, rx, ry, angle, large, sweep, x, y);
                break;
            }
            default: throw std::runtime_error(fmt::format("a path can't hold \"{}\"", order));
        }
        before = kind;
    }
}

}  // namespace

// `root` and the keys and nodes in `names` lead into `document`, which therefore mustn't change
// once the constructor has filled them in.
struct Drawing::Source {
    pugi::xml_document document;
    xml_node root;
    std::unordered_map<std::string_view, xml_node> names;

    // "url(#name)" or "#name"
    xml_node find(std::string_view link) const {
        const size_t from = link.find('#');
        // In "url(#a)" the "#" is at 4 and the ")" at 6, which leaves one letter; in "#a" no ")"
        // is found and the name runs to the end.
        const std::string_view name = link.substr(from + 1, link.find(')') - from - 1);
        auto found = names.find(name);
        if (found == names.end()) throw std::runtime_error(fmt::format("\"{}\" is missing", link));
        return found->second;
    }

    // Adds the outline of a shape; false where it is none.
    bool trace(cairo_t* on, xml_node node) const {
        auto value = [&](const char* name) { return numberOf(node, name); };
        const std::string_view kind = node.name();
        if (kind == "path") {
            path(on, node.attribute("d").value());
        } else if (kind == "circle") {
            ellipse(on, value("cx"), value("cy"), value("r"), value("r"));
        } else if (kind == "ellipse") {
            ellipse(on, value("cx"), value("cy"), value("rx"), value("ry"));
        } else if (kind == "rect") {
            const double x = value("x"), y = value("y"), width = value("width"), height = value("height");
            // A radius that isn't given takes the other's value, and neither goes beyond half the
            // side: 8 on a side of 10 becomes 5.
            const double rx = std::min(value(node.attribute("rx") ? "rx" : "ry"), width / 2),
                         ry = std::min(value(node.attribute("ry") ? "ry" : "rx"), height / 2);
            if (rx <= 0 || ry <= 0) return cairo_rectangle(on, x, y, width, height), true;
            cairo_move_to(on, x + rx, y);
            cairo_line_to(on, x + width - rx, y);
            arc(on, x + width - rx, y, rx, ry, 0, false, true, x + width, y + ry);
            cairo_line_to(on, x + width, y + height - ry);
            arc(on, x + width, y + height - ry, rx, ry, 0, false, true, x + width - rx, y + height);
            cairo_line_to(on, x + rx, y + height);
            arc(on, x + rx, y + height, rx, ry, 0, false, true, x, y + height - ry);
            cairo_line_to(on, x, y + ry);
            arc(on, x, y + ry, rx, ry, 0, false, true, x + rx, y);
            cairo_close_path(on);
        } else {
            return false;
        }
        return true;
    }

    void clip(cairo_t* on, xml_node to) const {
        cairo_new_path(on);
        for (xml_node each : to.children()) {
            cairo_matrix_t before;
            cairo_get_matrix(on, &before);
            place(on, each);
            trace(on, std::string_view(each.name()) == "use" ? find(each.attribute("href").value()) : each);
            cairo_set_matrix(on, &before);
        }
        // Empties the path too, so the shape to be clipped starts afresh; the clip lasts until
        // draw() restores the state.
        cairo_clip(on);
    }

    static void place(cairo_t* on, xml_node node) {
        if (auto how = node.attribute("transform")) turn(on, how.value()), checkScale(on);
        if (std::string_view(node.name()) == "use") cairo_translate(on, numberOf(node, "x"), numberOf(node, "y"));
    }

    // False where there is nothing to paint with.
    bool use(cairo_t* on, std::string_view paint, double opacity) const {
        if (paint == "none") return false;
        if (!paint.starts_with("url")) {
            const Tone tone(paint);
            cairo_set_source_rgba(on, tone.red, tone.green, tone.blue, opacity);
            return true;
        }
        const xml_node gradient = find(paint);
        auto value = [&](const char* name, double usual) { return numberOf(gradient, name, usual); };
        const double cx = value("cx", 0.5), cy = value("cy", 0.5);
        const std::unique_ptr<cairo_pattern_t, decltype(&cairo_pattern_destroy)> owner(
            std::string_view(gradient.name()) == "linearGradient"
                ? cairo_pattern_create_linear(value("x1", 0), value("y1", 0), value("x2", 1), value("y2", 0))
                : cairo_pattern_create_radial(cx, cy, 0, cx, cy, value("r", 0.5)),
            cairo_pattern_destroy);
        cairo_pattern_t* pattern = owner.get();
        for (xml_node stop : gradient.children()) {
            const Tone tone(stop.attribute("stop-color").as_string("#000"));
            cairo_pattern_add_color_stop_rgba(pattern, stop.attribute("offset").as_double(), tone.red, tone.green,
                tone.blue, opacity * stop.attribute("stop-opacity").as_double(1));
        }
        bool isFlat = false;
        // Unless it says otherwise, a gradient is laid out in a unit square stretched over the
        // shape, so the path must already be set. The pattern's matrix leads from the drawing to
        // that square: for a shape from 20 to 60, x = 40 gives 40/40 - 20/40 = 0.5.
        if (std::string_view(gradient.attribute("gradientUnits").value()) != "userSpaceOnUse") {
            double left, top, right, bottom;
            cairo_path_extents(on, &left, &top, &right, &bottom);
            // A level or upright line has no area to stretch the square over, so nothing is
            // painted.
            isFlat = left >= right || top >= bottom;
            const double width = right - left, height = bottom - top;
            const cairo_matrix_t toUnit{1 / width, 0, 0, 1 / height, -left / width, -top / height};
            if (!isFlat) cairo_pattern_set_matrix(pattern, &toUnit);
        }
        cairo_set_source(on, pattern);
        return !isFlat;
    }

    void paint(cairo_t* on, const Style& style) const {
        // The path is kept after the fill, as the stroke and the box of its gradient need it
        // again.
        if (use(on, style.fill, style.fillOpacity)) cairo_fill_preserve(on);
        if (use(on, style.stroke, style.strokeOpacity)) {
            cairo_set_line_width(on, style.width);
            cairo_set_line_cap(on, style.cap == "round" ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
            cairo_set_line_join(on, style.join == "round" ? CAIRO_LINE_JOIN_ROUND : CAIRO_LINE_JOIN_MITER);
            double dashes[4], sum = 0;
            int count = 0;
            for (Reader reader(style.dashes); count < 4 && reader.hasNumber();)
                sum += dashes[count++] = reader.number();
            // Bounds cairo's work: dashes "1 1" add up to 2 and allow a length of 40000. A sum of
            // 0 refuses any path that has a length.
            if (count && lengthOf(on) > sum * MOST) throw std::runtime_error("it has too many dashes");
            cairo_set_dash(on, dashes, count, 0);
            cairo_stroke_preserve(on);
        }
        cairo_new_path(on);
    }

    static void showPhoto(cairo_t* on, xml_node node) {
        const std::string_view data = node.attribute("xlink:href").value();
        gsize size = 0;
        // Decodes what follows the first comma; without one, find() gives npos, one more is 0, and
        // the whole text is taken.
        const std::unique_ptr<guchar, decltype(&g_free)> bytes(
            g_base64_decode(std::string(data.substr(data.find(',') + 1)).c_str(), &size), g_free);
        Pixels photo = readPhoto({reinterpret_cast<char*>(bytes.get()), size});
        // Only borrows the pixels of `photo`, which must live until the painting is done. RGB24
        // ignores the top byte, so the photo is painted opaque.
        cairo_surface_t* surface = cairo_image_surface_create_for_data(reinterpret_cast<uint8_t*>(photo.argb.data()),
            CAIRO_FORMAT_RGB24, photo.width, photo.height, photo.width * 4);
        cairo_set_source_surface(on, surface, 0, 0);
        cairo_paint(on);
        cairo_surface_destroy(surface);
    }

    void draw(cairo_t* on, xml_node node, Style style, int& figures) const {
        const std::string_view kind = node.name();
        if (kind == "defs" || kind.ends_with("Gradient") || kind == "clipPath") return;
        style.take(node);
        // A "use" that leads back to one of its own ancestors would go on for ever; the depth ends
        // it. The count below stops links that fan out: with ten at each level, the fifth level
        // alone would hold 100,000.
        if (++style.depth > 100) throw std::runtime_error("it is nested too deep");
        if (++figures > MOST) throw std::runtime_error("it has too many figures");
        cairo_save(on);
        place(on, node);
        if (auto path = node.attribute("clip-path")) clip(on, find(path.value()));
        const double opacity = node.attribute("opacity").as_double(1);
        // The node is drawn apart and laid on as a whole, so parts that overlap don't show through
        // each other.
        if (opacity < 1) cairo_push_group(on);
        if (kind == "g") {
            for (xml_node each : node.children()) draw(on, each, style, figures);
        } else if (kind == "svg") {
            fit(on, node);
            for (xml_node each : node.children()) draw(on, each, style, figures);
        } else if (kind == "use") {
            draw(on, find(node.attribute("href").value()), style, figures);
        } else if (kind == "image") {
            showPhoto(on, node);
        } else if (trace(on, node)) {
            paint(on, style);
        } else {
            throw std::runtime_error(fmt::format("<{}> isn't known", kind));
        }
        if (opacity < 1) cairo_pop_group_to_source(on), cairo_paint_with_alpha(on, opacity);
        cairo_restore(on);
    }

    static Rect boxOf(xml_node svg) {
        const auto box = svg.attribute("viewBox");
        if (!box) return {0, 0, svg.attribute("width").as_float(), svg.attribute("height").as_float()};
        Reader reader(box.value());
        const double x = reader.number(), y = reader.number(), width = reader.number(), height = reader.number();
        return {float(x), float(y), float(width), float(height)};
    }
    static Size sizeOf(xml_node svg) {
        const Rect box = boxOf(svg);
        return {svg.attribute("width").as_float(box.width), svg.attribute("height").as_float(box.height)};
    }
    // What its box holds fills its size.
    static void fit(cairo_t* on, xml_node svg) {
        const Rect box = boxOf(svg);
        const Size size = sizeOf(svg);
        // The smaller scale fits the whole box in, and the space left over is split evenly: a box
        // of 100 by 50 in a size of 200 by 200 is doubled and moved down by 50.
        const double scale = std::min(size.width / box.width, size.height / box.height);
        cairo_translate(on, numberOf(svg, "x"), numberOf(svg, "y"));
        if (svg.parent() != svg.root()) {  // one inside of another stays in its place
            cairo_rectangle(on, 0, 0, size.width, size.height);
            cairo_clip(on);
        }
        cairo_translate(on, (size.width - box.width * scale) / 2, (size.height - box.height * scale) / 2);
        cairo_scale(on, scale, scale);
        checkScale(on);
        cairo_translate(on, -box.x, -box.y);
    }
};

Drawing::Drawing(const std::string& svg) : source(std::make_unique<Source>()) {
    // pugixml copies the buffer, so `svg` needn't outlive the constructor.
    if (auto result = source->document.load_buffer(svg.data(), svg.size()); !result)
        throw std::runtime_error(result.description());
    source->root = source->document.child("svg");
    if (!source->root) throw std::runtime_error("it is no drawing");
    struct Names : pugi::xml_tree_walker {
        bool for_each(xml_node& node) override {
            // emplace keeps the first of several nodes with the same id.
            if (auto id = node.attribute("id")) found.emplace(id.value(), node);
            return true;
        }
        std::unordered_map<std::string_view, xml_node> found;
    } names;
    source->document.traverse(names);
    source->names = std::move(names.found);
}

Drawing::~Drawing() = default;

Size Drawing::size() const { return Source::sizeOf(source->root); }

// Coarser than cairo would, which takes half the time and isn't seen.
void Drawing::draw(cairo_t* on) const {
    cairo_set_antialias(on, CAIRO_ANTIALIAS_FAST);
    cairo_set_tolerance(on, 0.3);
    int figures = 0;
    source->draw(on, source->root, {}, figures);
    // An error stays with a cairo context and later calls then do nothing, so one look at the end
    // is enough.
    if (const cairo_status_t status = cairo_status(on)) throw std::runtime_error(cairo_status_to_string(status));
}

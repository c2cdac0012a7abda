/*
 * Turns text into lines and those into textured quads. showable mends and limits a text; Paragraph
 * has Pango shape it at one fixed size and keeps the lines in design units, y down from the top.
 * GlyphRun::place takes each glyph's image from a shared cache, where cairo draws it on first use,
 * and GlyphRun::draw paints the placed pieces, placing them anew when their scale no longer fits.
 * Places in a text are byte offsets throughout, so they hold only for the very string that the
 * Paragraph was made of.
 */
#include "engine/glyphs.h"

#include "engine/atlas.h"
#include "engine/painter.h"
#include "engine/script.h"

#include <pango/pangocairo.h>

#include <utf8.h>

// Texts are shaped at one size and scaled: their widths don't depend on the window, and each font is looked for once.
static constexpr float SHAPED_SIZE = 32;
static constexpr float LINE_HEIGHT = 1.3f, BASELINE = 1.0f;  // by font size, whatever font a letter falls back to
static constexpr size_t LONGEST = 40'000;                    // bytes
static constexpr int MOST_LINES = 1000, MOST_MARKS = 6;      // of a text, on a letter
static constexpr float LARGEST_GLYPH = 200;                  // pixels of font size; beyond that it is drawn enlarged

// One glyph in white, or in its own colours.
struct Glyph {
    Patch patch;
    Rect box;  // in pixels from the pen, y down
    bool coloured;
};

namespace {
// What makes one image differ from another. Colour isn't part of it, since glyphs are drawn white
// and tinted when painted.
struct GlyphKey {
    PangoFont* font;
    PangoGlyph glyph;
    int size, outline;  // in quarter pixels
    bool operator==(const GlyphKey&) const = default;
};
struct HashGlyph {
    size_t operator()(const GlyphKey& key) const {
        // Fonts are allocated at aligned addresses, so the lowest bits say next to nothing.
        size_t hash = reinterpret_cast<size_t>(key.font) >> 4;
        for (auto part : {size_t(key.glyph), size_t(key.size), size_t(key.outline)})
            hash = (hash ^ part) * 0x9E3779B97F4A7C15u;
        // Multiplying carries bits upwards only; this folds the upper half back into the lower.
        return hash ^ hash >> 32;
    }
};
}  // namespace

static const PangoFontDescription* font(const TextStyle& style) {
    auto make = [](const char* families, PangoWeight weight) {
        auto* description = pango_font_description_from_string(families);
        // An absolute size is in Pango units and doesn't depend on the resolution of the screen.
        pango_font_description_set_absolute_size(description, SHAPED_SIZE * PANGO_SCALE);
        pango_font_description_set_weight(description, weight);
        return description;
    };
    static constexpr auto PLAIN = "Noto Sans,Noto Sans Arabic,Noto Sans Thai,Noto Sans CJK SC",
                          TITLE = "Vollkorn,Noto Naskh Arabic,Noto Serif CJK SC,Noto Sans,Noto Sans Thai";
    // Made on the first call and kept, so callers get a shared description that they must not
    // free.
    static auto *plain = make(PLAIN, PANGO_WEIGHT_NORMAL), *bold = make(PLAIN, PANGO_WEIGHT_BOLD),
                *title = make(TITLE, PANGO_WEIGHT_SEMIBOLD), *boldTitle = make(TITLE, PANGO_WEIGHT_BOLD);
    return style.title ? style.bold ? boldTitle : title : style.bold ? bold : plain;
}

std::string showable(std::string_view text) {
    // The cut may fall inside a letter. It comes before the repair, so that the unchecked steps
    // below meet whole letters.
    text = text.substr(0, LONGEST);
    // Printable ASCII holds nothing that the loop would change, so it is returned as it is.
    if (std::all_of(text.begin(), text.end(), [](char c) { return c >= ' ' && c < 127; })) return std::string(text);
    std::string repaired = repairUtf8(text), shown;
    shown.reserve(repaired.size());
    int feeds = 0, marks = 0;
    for (auto at = repaired.begin(); at != repaired.end();) {
        auto start = at;
        uint32_t letter = utf8::unchecked::next(at);
        bool feed = letter == '\n' || letter == 0x2028 || letter == 0x2029;
        if (feed || letter == '\t') {
            // The first 999 feeds stay, which makes at most 1000 lines; later ones become spaces,
            // so their text still shows. Tabs become spaces without being counted.
            shown += feed && ++feeds < MOST_LINES ? '\n' : ' ';
            continue;
        }
        bool control = letter < ' ' || (letter >= 127 && letter < 160);
        // Explicit embeddings, overrides and isolates are dropped: one left open would reorder the
        // text after it. Letters that run from right to left need none of them.
        bool turns = (letter >= 0x202A && letter <= 0x202E) || (letter >= 0x2066 && letter <= 0x2069);
        // Counts marks in a row and starts over at any other letter; the seventh on one letter is
        // dropped.
        marks = g_unichar_type(letter) == G_UNICODE_NON_SPACING_MARK ? marks + 1 : 0;
        if (!control && !turns && marks <= MOST_MARKS) shown.append(start, at);
    }
    return shown;
}

// Pango looks for a break inside a word at a cost that grows with the square of its length: a word that no one writes
// breaks where the line ends.
static bool hasEndlessWord(std::string_view text) {
    int length = 0;
    for (auto at = text.begin(); at != text.end();) {
        switch (g_unichar_break_type(utf8::unchecked::next(at))) {
            case G_UNICODE_BREAK_SPACE:
            case G_UNICODE_BREAK_LINE_FEED:
            case G_UNICODE_BREAK_IDEOGRAPHIC:
            case G_UNICODE_BREAK_HANGUL_LV_SYLLABLE:
            case G_UNICODE_BREAK_HANGUL_LVT_SYLLABLE: length = 0; break;
            default:
                // Counts the letters since the last chance to break; the 201st in a row decides
                // it.
                if (++length > 200) return true;
        }
    }
    return false;
}

Paragraph::Paragraph(std::string_view text, const TextStyle& style, float width, Align align, Breaks breaks,
    const std::vector<Gap>& gaps)
    : layout(makeLayout(text), g_object_unref), scale(std::max(style.size, 1.f) / SHAPED_SIZE) {
    // Design units for one Pango unit. At a font size of 16 the scale is 0.5, so this is 0.5 /
    // PANGO_SCALE.
    const float unit = scale / PANGO_SCALE;
    pango_layout_set_font_description(layout.get(), font(style));
    if (width > 0) {
        bool anywhere = breaks == Breaks::Letters || hasEndlessWord(text);
        // At least one font size wide, so that a narrow box still takes letters. The extra 0.1
        // keeps a text whose width was measured to fit exactly from wrapping through rounding, and
        // the cap keeps the number within an int.
        pango_layout_set_width(layout.get(), int(std::min((std::max(width, style.size) + 0.1f) / unit, 1e9f)));
        pango_layout_set_wrap(layout.get(), anywhere ? PANGO_WRAP_CHAR : PANGO_WRAP_WORD_CHAR);
    }
    if (style.title || !gaps.empty()) {
        auto* attributes = pango_attr_list_new();
        if (style.title) pango_attr_list_insert(attributes, pango_attr_font_features_new("lnum"));
        auto mark = [&](PangoAttribute* look, size_t at, size_t length) {
            // Attributes cover bytes from start up to, but not including, end.
            look->start_index = guint(at), look->end_index = guint(at + length);
            pango_attr_list_insert(attributes, look);
        };
        for (size_t at = 0; style.title && at < text.size(); ++at) {
            if (text[at] == ' ') mark(pango_attr_letter_spacing_new(int(0.12 * SHAPED_SIZE * PANGO_SCALE)), at, 1);
            // The title's Arabic has the figures of Urdu, not those of Persian.
            const std::string_view letter = text.substr(at, 2);
            // UTF-8 sorts bytewise as its code points do, and these ten figures have two bytes
            // each, so comparing two bytes finds them.
            if (letter >= "۰" && letter <= "۹") mark(pango_attr_family_new("Noto Sans Arabic"), at, 2);
        }
        for (auto& gap : gaps) {
            // Pango leaves this room in place of the OBJECT character at the gap's start; the
            // line's height is worked out below.
            PangoRectangle room{0, 0, int(gap.size.width / unit), int(gap.size.height / unit)};
            auto* shape = pango_attr_shape_new(&room, &room);
            shape->start_index = guint(gap.start), shape->end_index = guint(gap.start + OBJECT.size());
            pango_attr_list_insert(attributes, shape);
        }
        pango_layout_set_attributes(layout.get(), attributes);
        // The list owns the attributes put into it and the layout holds its own reference to the
        // list, so one release here is enough.
        pango_attr_list_unref(attributes);
    }

    auto gap = gaps.begin();
    for (GSList* each = pango_layout_get_lines_readonly(layout.get()); each; each = each->next) {
        auto* line = static_cast<PangoLayoutLine*>(each->data);
        PangoRectangle room;
        pango_layout_line_get_extents(line, nullptr, &room);
        float height = style.size * LINE_HEIGHT;
        // The iterator moves forward only, so the gaps have to come sorted by start. At font size
        // 20 a line is 26 high; a gap of 40 in it makes it 40.
        for (; gap != gaps.end() && gap->start < size_t(line->start_index + line->length); ++gap)
            height = std::max(height, gap->size.height);
        lines.push_back({size_t(line->start_index), 0, extent.height, height, float(room.width) * unit});
        extent.width = std::max(extent.width, lines.back().width);
        extent.height += height;
    }
    // Arabic begins at the right: of its box, if it has one.
    if (width > 0 && align == Align::Left && readsFromRight(text)) extent.width = std::max(extent.width, width);
    // A second pass, because the room beside a line depends on the widest one.
    auto each = lines.begin();
    for (GSList* line = pango_layout_get_lines_readonly(layout.get()); line; line = line->next, ++each) {
        auto way = pango_layout_line_get_resolved_direction(static_cast<PangoLayoutLine*>(line->data));
        // For a widest line of 100, a line of 60 has 40 to spare: it begins at 20 when centred and
        // at 40 when set to the right.
        float rest = extent.width - each->width;
        if (align == Align::Center) each->left = rest / 2;
        else if (align == Align::Right || way == PANGO_DIRECTION_RTL) each->left = rest;
    }
}

size_t Paragraph::lineOf(size_t place) const {
    auto after = std::upper_bound(
        lines.begin() + 1, lines.end(), place, [](size_t place, const Line& line) { return place < line.start; });
    return size_t(after - lines.begin()) - 1;
}

static float letterX(PangoLayoutLine* line, size_t place, float scale) {
    int x = 0;
    pango_layout_line_index_to_x(line, int(place), false, &x);
    return float(x) * scale / PANGO_SCALE;
}

std::vector<Rect> Paragraph::boxes(size_t start, size_t end) const {
    std::vector<Rect> found;
    for (size_t i = lineOf(start); i < lines.size() && lines[i].start < end; ++i) {
        auto& line = lines[i];
        auto* shaped = pango_layout_get_line_readonly(layout.get(), int(i));
        const size_t last = line.start + size_t(shaped->length);
        // Where Arabic stands beside other letters, what follows each other may be drawn apart.
        auto ranges = [&](size_t from, size_t to) {
            int *edges = nullptr, count = 0;
            pango_layout_line_get_x_ranges(shaped, int(from), int(to), &edges, &count);
            const std::vector<int> all(edges, edges + 2 * count);
            // Pango allocates the edges, so they are copied and then released.
            g_free(edges);
            return all;
        };
        const auto whole = ranges(line.start, last), parts = ranges(std::max(start, line.start), std::min(end, last));
        // Pango's ranges don't count from the line's own left edge, so the leftmost edge of the
        // whole line is taken off. If the line spans 100 to 500 and a part 200 to 300, the part
        // begins 100 after the line's left.
        const int left = whole.empty() ? 0 : *std::ranges::min_element(whole);
        for (size_t k = 0; k < parts.size(); k += 2)
            found.push_back({line.left + float(parts[k] - left) * scale / PANGO_SCALE, line.top,
                float(parts[k + 1] - parts[k]) * scale / PANGO_SCALE, line.height});
    }
    return found;
}

Rect Paragraph::caret(size_t place) const {
    size_t i = lineOf(place);
    auto* shaped = pango_layout_get_line_readonly(layout.get(), int(i));
    return {lines[i].left + letterX(shaped, place, scale), lines[i].top, 0, lines[i].height};
}

size_t Paragraph::nearest(Vec2 point) const {
    // A point above the text falls on the first line, one below it on the last.
    size_t i = 0;
    while (i + 1 < lines.size() && lines[i + 1].top <= point.y) ++i;
    int place = 0, after = 0;
    auto* shaped = pango_layout_get_line_readonly(layout.get(), int(i));
    // Gives the start of the letter hit, and in `after` how many characters to go past to reach
    // its nearer edge: 0 for the leading half, 1 for the trailing half of a simple letter. The
    // loop below turns that into bytes.
    pango_layout_line_x_to_index(shaped, int((point.x - lines[i].left) / scale * PANGO_SCALE), &place, &after);
    std::string_view text = pango_layout_get_text(layout.get());
    auto at = text.begin() + place;
    while (after-- > 0 && at != text.end()) utf8::unchecked::next(at);
    return size_t(at - text.begin());
}

size_t Paragraph::step(size_t place, bool forwards) const {
    int count = 0;
    const PangoLogAttr* letters = pango_layout_get_log_attrs_readonly(layout.get(), &count);
    const char* text = pango_layout_get_text(layout.get());
    const char* at = text + place;
    // Pango's attributes are counted by character and places by byte, so both are moved in step.
    auto letter = g_utf8_pointer_to_offset(text, at);
    do {
        if (forwards ? *at == 0 : at == text) break;
        at = forwards ? g_utf8_next_char(at) : g_utf8_prev_char(at);
        letter += forwards ? 1 : -1;
    } while (!letters[letter].is_cursor_position);
    return size_t(at - text);
}

// Glyphs that no text shows any more go once there are many.
static std::unordered_map<GlyphKey, std::shared_ptr<const Glyph>, HashGlyph>& glyphCache() {
    // On the heap and never destroyed, so no textures are released during the program's exit.
    static auto& cache = *new std::unordered_map<GlyphKey, std::shared_ptr<const Glyph>, HashGlyph>;
    static size_t enough = 4000;
    // Once cleared, the cache is empty again, and the next call registers the clearing anew.
    if (cache.empty()) Canvas::onClose([] { cache.clear(); });
    if (cache.size() > enough) {
        // A count of 1 means that only the cache holds the glyph; the pieces of a run hold theirs
        // as well.
        std::erase_if(cache, [](const auto& entry) { return entry.second.use_count() == 1; });
        // Twice what is left, so that a cache full of glyphs in use isn't swept on every call:
        // after a sweep that leaves 3000 the next comes beyond 6000.
        enough = std::max<size_t>(4000, cache.size() * 2);
    }
    return cache;
}

static std::shared_ptr<const Glyph> drawGlyph(const GlyphKey& key) {
    // The key counts quarter pixels: a size of 80 is 20 pixels, so the scale from the shaped size
    // is 0.625.
    float scale = float(key.size) / 4 / SHAPED_SIZE, outline = float(key.outline) / 4;
    PangoRectangle ink;
    pango_font_get_glyph_extents(key.font, key.glyph, &ink, nullptr);
    // Spaces and the like have no ink. The null is cached too, so they aren't measured again.
    if (ink.width <= 0 || ink.height <= 0) return nullptr;
    // Room for the outline and for the soft edge of the letters.
    float unit = scale / PANGO_SCALE, margin = outline + 1.5f;
    // Rounded outwards to whole pixels. Ink from 1.2 to 11.2 with a margin of 1.5 goes from -1 to
    // 13, which is 14 wide.
    int left = int(std::floor(float(ink.x) * unit - margin)), top = int(std::floor(float(ink.y) * unit - margin));
    int width = int(std::ceil(float(ink.x + ink.width) * unit + margin)) - left;
    int height = int(std::ceil(float(ink.y + ink.height) * unit + margin)) - top;
    width = std::min(width, Patch::LARGEST), height = std::min(height, Patch::LARGEST);

    // Starts as zeros, which is fully transparent; cairo draws straight into it.
    std::vector<uint32_t> pixels(size_t(width) * size_t(height));
    auto* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_ARGB32, width, height, width * 4);
    auto* cairo = cairo_create(surface);
    cairo_set_source_rgb(cairo, 1, 1, 1);
    // Moved before scaling, so that the shift is in pixels of the image.
    cairo_translate(cairo, -left, -top);
    cairo_scale(cairo, scale, scale);
    PangoGlyphInfo info{key.glyph, {}, {}};
    PangoGlyphString one{1, &info, nullptr, 0};
    if (outline > 0) {
        pango_cairo_glyph_string_path(cairo, key.font, &one);
        // The stroke lies half inside the letter, hence twice the outline; it is scaled with
        // everything else, hence the division. An outline of 2 at scale 0.5 gives a width of 8,
        // which is 4 pixels, 2 of them outside.
        cairo_set_line_width(cairo, 2 * outline / scale);
        cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke_preserve(cairo);
        cairo_fill(cairo);
    } else {
        pango_cairo_show_glyph_string(cairo, key.font, &one);
    }
    cairo_destroy(cairo);
    // Finishes what cairo has still to draw, so it has to come before the pixels are read.
    cairo_surface_destroy(surface);

    // Cairo has the alpha multiplied in, textures don't.
    bool coloured = false;
    for (uint32_t& pixel : pixels) {
        uint32_t alpha = pixel >> 24;
        // Four equal bytes are white with its alpha multiplied in: 0x80808080 becomes 0x80FFFFFF.
        // Clear pixels get here too and turn into clear white, so blending at the edges doesn't
        // darken them and the division below doesn't meet an alpha of 0.
        if (pixel == alpha * 0x01010101) {
            pixel |= 0xFFFFFF;
            continue;
        }
        coloured = true;
        // Divides the alpha out again: 64 at alpha 128 becomes 127. The minimum keeps a result
        // over 255 from running into the next channel.
        auto whole = [&](int shift) { return std::min(255u, (pixel >> shift & 255) * 255 / alpha) << shift; };
        pixel = alpha << 24 | whole(16) | whole(8) | whole(0);
    }
    Patch patch(width, height);
    patch.update(pixels.data());
    return std::make_shared<Glyph>(
        Glyph{std::move(patch), {float(left), float(top), float(width), float(height)}, coloured});
}

// The reference points into the cache and holds until the next call, which may sweep the glyph
// away; whoever keeps the glyph has to copy the pointer.
static const std::shared_ptr<const Glyph>& findGlyph(PangoFont* font, PangoGlyph glyph, float size, float outline) {
    // Rounding to quarters lets nearly equal sizes share an image: 20.1 pixels gives 80, as 20
    // does.
    GlyphKey key{font, glyph, int(std::lround(size * 4)), int(std::lround(outline * 4))};
    auto& cache = glyphCache();
    auto found = cache.find(key);
    if (found == cache.end()) {
        // The key has just the font's address, which must not pass to another font while the entry
        // lives.
        g_object_ref(font);  // for good: there are few
        found = cache.emplace(key, drawGlyph(key)).first;
    }
    return found->second;
}

void GlyphRun::place(const Paragraph& paragraph, const std::vector<Ink>& inks, const TextEffects& effects) {
    pieces.clear();
    const float unit = paragraph.scale * scale / PANGO_SCALE;  // of Pango, in pixels
    const float wanted = paragraph.scale * SHAPED_SIZE * scale, size = std::min(wanted, LARGEST_GLYPH);
    // For 300 pixels wanted the glyph is drawn at 200 and enlarged by 1.5; its outline is asked
    // for 1.5 times thinner, as it grows along.
    const float enlarged = wanted / size;
    std::vector<Piece> shadows, outlines;
    auto add = [&](std::vector<Piece>& to, PangoFont* font, PangoGlyph id, float outline, Vec2 pen, Color color) {
        auto& glyph = findGlyph(font, id, size, outline / enlarged);
        if (!glyph) return;
        // Glyphs with their own colours, such as emoji, take only the alpha of the ink.
        if (glyph->coloured) color = {255, 255, 255, color.a};
        Rect box = glyph->box;
        // Whole pixels, so that letters are as sharp as they were drawn.
        float x = std::round(pen.x) + box.x * enlarged, y = std::round(pen.y) + box.y * enlarged;
        // From pixels with y down to design units with y up: a box at y 10, 20 high, at scale 2
        // has its lower edge at -15 and a height of 10.
        to.push_back({glyph,
            {x / scale, -(y + box.height * enlarged) / scale, box.width * enlarged / scale,
                box.height * enlarged / scale},
            color});
    };

    GSList* each = pango_layout_get_lines_readonly(paragraph.layout.get());
    for (auto& line : paragraph.lines) {
        float fontSize = paragraph.scale * SHAPED_SIZE;
        // Centres the text's own height in a line that a gap has made taller. At size 20 the
        // baseline is 20 below the top of a line of 26, and 7 + 20 = 27 below that of a line of
        // 40.
        float baseline = line.top + (line.height - fontSize * LINE_HEIGHT) / 2 + fontSize * BASELINE;
        Vec2 pen{line.left * scale, baseline * scale};
        for (GSList* run = static_cast<PangoLayoutLine*>(each->data)->runs; run; run = run->next) {
            auto* item = static_cast<PangoGlyphItem*>(run->data);
            for (int i = 0; i < item->glyphs->num_glyphs; ++i) {
                auto& info = item->glyphs->glyphs[i];
                // Clusters count from the start of their item; its offset makes them places in the
                // whole text.
                size_t at = size_t(item->item->offset + item->glyphs->log_clusters[i]);
                // Finds the first ink that starts after this place, so the one before it applies.
                // There has to be at least one ink, and they have to be sorted by start.
                auto next = std::upper_bound(
                    inks.begin() + 1, inks.end(), at, [](size_t at, const Ink& ink) { return at < ink.start; });
                Vec2 to = pen + Vec2{float(info.geometry.x_offset), float(info.geometry.y_offset)} * unit;
                // Moved before blanks are skipped, so that they keep their room. The offset above
                // shifts just this glyph, not the pen.
                pen.x += float(info.geometry.width) * unit;
                if (info.glyph == PANGO_GLYPH_EMPTY) continue;
                PangoFont* font = item->item->analysis.font;
                auto& glyph = findGlyph(font, info.glyph, size, 0);
                // Coloured glyphs get no outline.
                float outline = glyph && !glyph->coloured ? effects.outline * scale : 0;
                if (effects.shadow != Vec2{})
                    add(shadows, font, info.glyph, outline, to + Vec2{effects.shadow.x, -effects.shadow.y} * scale,
                        effects.shadowColor);
                if (outline > 0) add(outlines, font, info.glyph, outline, to, effects.outlineColor);
                add(pieces, font, info.glyph, 0, to, next[-1].color);
            }
        }
        // The constructor made one entry for each of Pango's lines, so both lists are walked in
        // step.
        each = each->next;
    }
    // Pieces are painted in order: shadows, then outlines, then letters, so that no outline covers
    // the letter next to it.
    pieces.insert(pieces.begin(), outlines.begin(), outlines.end());
    pieces.insert(pieces.begin(), shadows.begin(), shadows.end());
}

void GlyphRun::draw(Painter& painter, const Transform& at, Vec2 topLeft, const Paragraph& paragraph,
    const std::vector<Ink>& inks, Color shade, bool gray, const TextEffects& effects) {
    // The length of the mapped upward unit, which turning doesn't change.
    float now = std::hypot(at.c, at.d);
    if (now == 0) return;  // letters of no size could not be stretched later
    // While a node grows or shrinks its letters are stretched; they are drawn anew once it rests.
    if (pieces.empty() || (now != scale && now == lastScale)) {
        // At a first draw the canvas's scale serves as a guess. Later, with letters placed at 2
        // and frames at 2.1, 2.2 and 2.2, the first two frames stretch them and the third places
        // them at 2.2.
        scale = now == lastScale ? now : Canvas::current().scale();
        place(paragraph, inks, effects);
    }
    lastScale = now;
    Transform from = at * Transform{1, 0, 0, 1, topLeft.x, topLeft.y};
    // Rounded only when unturned and drawn at the scale of their placing: then the whole pixels
    // chosen by place stay whole.
    if (now == scale && at.b == 0) from.tx = std::round(from.tx), from.ty = std::round(from.ty);
    for (auto& piece : pieces) {
        // The shade is applied at each draw, so fading needs no new placing. Inks and effects are
        // taken in when placing, so a change of theirs shows only after the run is cleared or
        // placed anew.
        Color color = piece.color * shade;
        painter.quad(
            piece.glyph->patch.texture(), from, piece.box, piece.glyph->patch.uv(), gray ? color.gray() : color);
    }
}

/*
 * Checks how pictures are decoded, drawn, shared, dropped and fetched over HTTP, mostly by the
 * pixels that come out. The fixture writes small files into a folder of its own, which it adds to
 * the search path beside "res"; a drawing written as .svg is asked for with .png at its end.
 * Images go into the director's overlay, a frame is painted on the canvas, saved and read back,
 * and at() looks up single points in it. Tests of loading instead repeat frames until drawWhole()
 * or a callback tells that the pictures have come.
 */
#include "engine/atlas.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/pixels.h"
#include "engine/remote.h"
#include "tests/client.h"
#include "tests/peer.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <unistd.h>
#include <zlib.h>

namespace {

// A quarter red, green, blue and white each, from the top left on.
constexpr char QUARTERS[] = R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">
<rect width="20" height="10" fill="#f00"/><rect x="20" width="20" height="10" fill="#0f0"/>
<rect y="10" width="20" height="10" fill="#00f"/><rect x="20" y="10" width="20" height="10" fill="#fff"/></svg>)";
constexpr Color RED{255, 0, 0}, GREEN{0, 255, 0}, BLUE{0, 0, 255};

// Owns the folder and the last frame read back and gives up both in its destructor; the canvas is
// only borrowed, and lines is the client's own log.
class Pictures : public testing::Test {
protected:
    Pictures() {
        std::filesystem::create_directories(folder + "/t");
        files::setSearchPath({folder, "res"});  // what others have begun to read goes on
        write("quarters.svg", QUARTERS);
        forgetPicture("t/quarters.png");
    }
    ~Pictures() override {
        // Stays null in tests that never call draw(), and g_object_unref() doesn't take null.
        if (drawn) g_object_unref(drawn);
        files::setSearchPath({"res"});
        std::filesystem::remove_all(folder);
    }

    void write(const std::string& name, std::string_view bytes) {
        std::ofstream(folder + "/t/" + name, std::ios::binary) << bytes;
    }
    // The position is the middle of the image: 40 by 20 at (20, 190) covers x from 0 to 40 and y
    // from 180 to 200.
    Image& put(std::string_view name, Vec2 position) {
        auto& image = director().overlay().add<Image>(name);
        image.setPosition(position);
        return image;
    }
    void draw() {
        director().draw(canvas.begin(), canvas.view());
        canvas.present();
        canvas.save(folder + "/drawn.png");
        if (drawn) g_object_unref(drawn);
        drawn = gdk_pixbuf_new_from_file((folder + "/drawn.png").c_str(), nullptr);
    }
    // The frame is 960 high and its rows run from the top, so y 195 is row 764. Three bytes a
    // pixel hold as long as the frame is saved without alpha, and rows may be padded, hence the
    // rowstride. Needs a draw() before it.
    Color at(int x, int y) {  // from the bottom left
        const guint8* pixel = gdk_pixbuf_read_pixels(drawn) + (959 - y) * gdk_pixbuf_get_rowstride(drawn) + x * 3;
        return {pixel[0], pixel[1], pixel[2]};
    }

    std::string folder = testing::TempDir() + "pictures" + std::to_string(getpid());
    Client client;
    std::vector<std::string>& lines = client.log;
    Canvas& canvas = Canvas::current();
    GdkPixbuf* drawn = nullptr;
};

}  // namespace

TEST_F(Pictures, areDrawnAsTheNodeSays) {
    put("t/quarters.png", {20, 190});
    put("t/quarters.png", {70, 190}).setFlip(true, false);
    put("t/quarters.png", {120, 190}).setGray(true);
    // Keeps the right half at its own width of 20, so it covers x from 160 to 180: 175 is green
    // and 155 lies beside it.
    put("t/quarters.png", {170, 190}).setPart({0.5f, 0, 0.5f, 1});
    auto& stretched = put("t/quarters.png", {50, 130});
    stretched.setSize({100, 80});
    // The left and bottom edges reach 2 past the borders of the quarters. Red therefore still ends
    // at x 20 and white at y 100, where plain stretching would move them to 50 and 130.
    stretched.setEdges({22, 2, 2, 12});
    write("green.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="16" height="6"><circle/><path fill="#0f0" d="M0 0H16V6H0"/></svg>)");
    put("t/green.png", {110, 100});
    // Adding onto black leaves the tint, so green 255 becomes 100. Around (50, 40) the untinted
    // one adds 255 more, and the sum stops at 255.
    auto& glow = put("t/green.png", {50, 40});
    glow.setSize({100, 80});
    glow.setTint({100, 100, 100});
    glow.setBlend(Blend::Add);
    put("t/green.png", {50, 40}).setBlend(Blend::Add);
    draw();

    EXPECT_EQ(at(5, 195), RED);
    EXPECT_EQ(at(35, 185), WHITE);
    EXPECT_EQ(at(55, 195), GREEN);
    EXPECT_EQ(at(85, 185), BLUE);
    EXPECT_EQ(at(105, 195), RED.gray());
    EXPECT_EQ(at(155, 195), BLACK);
    EXPECT_EQ(at(175, 195), GREEN);
    EXPECT_EQ(at(18, 150), RED) << "the left edge stays 22 wide";
    EXPECT_EQ(at(24, 150), GREEN);
    EXPECT_EQ(at(90, 95), WHITE) << "the bottom edge stays 12 high";
    EXPECT_EQ(at(90, 105), GREEN);
    EXPECT_EQ(picture("t/green.png")->size(), (Size{16, 6}));
    EXPECT_EQ(at(110, 100), GREEN);
    EXPECT_EQ(at(20, 20), (Color{0, 100, 0}));
    EXPECT_EQ(at(50, 40), GREEN);
    EXPECT_TRUE(lines.empty());
}

TEST_F(Pictures, areWholeWhenTheyAreLargeAndTurned) {
    auto& large = put("t/quarters.png", {320, 480});
    large.setSize({600, 400});
    large.setRotation(5);
    draw();
    EXPECT_EQ(at(170, 580), RED);
    EXPECT_EQ(at(470, 580), GREEN);
    EXPECT_EQ(at(170, 380), BLUE);
    EXPECT_EQ(at(470, 380), WHITE);
    EXPECT_NE(at(240, 480), BLACK) << "no seam";
}

TEST_F(Pictures, shareTexturesWithPlainColours) {
    for (int i = 0; i < 100; ++i) {
        write(fmt::format("{}.svg", i), QUARTERS);
        put(fmt::format("t/{}.png", i), {float(i), 50});
        director().overlay().add<Plain>(RED, Size{5, 5});
        put("t/missing.png", {100, 150});
    }
    Painter& painter = canvas.begin();
    director().draw(painter, canvas.view());
    canvas.present();
    EXPECT_EQ(painter.quads, 300);
    EXPECT_EQ(painter.drawCalls, 1);
}

TEST_F(Pictures, takeThePlacesOfThoseThatHaveGone) {
    std::vector<Patch> staying;  // 1000, which a texture and a half have room for
    std::set<const Texture*> textures;
    for (int round = 0; round < 50; ++round) {
        std::vector<Patch> passing;
        // Every twentieth patch stays, 20 a round and 1000 at the end; the other 380 go with
        // passing when the round ends. If their room weren't used again, the 20000 patches would
        // need about 30 textures.
        for (int i = 0; i < 400; ++i) textures.insert(&(i % 20 ? passing : staying).emplace_back(100, 40).texture());
    }
    EXPECT_LE(textures.size(), 5u);
}

TEST_F(Pictures, keepTheirSizeWhenTheyChange) {
    Image &sized = put("t/quarters.png", {}), &free = put("t/quarters.png", {});
    sized.setSize({30, 30});
    write("small.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 6"/>)");
    // Each frame lasts 0.1, so 0.15 falls in the second and 0.25 in the third. Only the image
    // without a size of its own follows, to 8 by 6 from the viewBox and back.
    for (Image* each : {&sized, &free}) each->run(frames(0.1, {"t/quarters.png", "t/small.png", "t/quarters.png"}));
    client.wait(0.15);
    EXPECT_EQ(sized.picture(), picture("t/small.png"));
    EXPECT_EQ(sized.size(), (Size{30, 30}));
    EXPECT_EQ(free.size(), (Size{8, 6}));
    client.wait(0.1);
    EXPECT_EQ(free.size(), (Size{40, 20}));
}

TEST_F(Pictures, thatCannotBeShownLeaveOneLineAndAStandIn) {
    GdkPixbuf* pixels = gdk_pixbuf_new(GDK_COLORSPACE_RGB, false, 8, 30, 20);
    gdk_pixbuf_fill(pixels, 0xFF0000FF);
    for (const char* kind : {"png", "jpeg"})
        gdk_pixbuf_save(pixels, (folder + "/t/whole." + kind).c_str(), kind, nullptr, nullptr);
    g_object_unref(pixels);
    std::string png = *files::read("t/whole.png"), huge = png;
    // A PNG starts with 8 bytes of signature and the header's length and type, so the width is at
    // 16, high byte first: 0, 1, 0, 0 is 65536.
    huge.replace(16, 4, {0, 1, 0, 0});  // the width, and the sum over the header
    // The sum covers the type and the 13 bytes of the header, 17 from offset 12 on, and is stored
    // at 29. It has to fit, or the file would be refused for its sum and not for its width.
    auto sum = crc32(0, reinterpret_cast<const Bytef*>(&huge[12]), 17);
    for (size_t i = 0; i < 4; ++i) huge[29 + i] = char(sum >> (24 - 8 * i));

    const std::string jpeg = *files::read("t/whole.jpeg");
    write("endless.jpeg", jpeg.substr(0, jpeg.size() - 2));  // only its end mark is missing
    write("cut.jpeg", jpeg.substr(0, jpeg.size() - 20));
    write("cut.png", png.substr(0, png.size() / 2));
    write("huge.png", huge);
    write("text.png", "<html>404</html>");
    write("empty.png", "");
    write("open.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'><g>");
    write("wide.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='1e9' height='9'/>");
    write("sizeless.svg", "<svg xmlns='http://www.w3.org/2000/svg'/>");
    write("ring.svg", "<svg width='9' height='9'><g id='a'><use href='#a'/></g></svg>");
    write("path.svg", "<svg width='9' height='9'><path d='M0 0H5V5Z5'/></svg>");
    write("flat.svg", "<svg width='9' height='9'><path transform='scale(0)' d='M0 0H5V5Z'/></svg>");
    write("arc.svg", "<svg width='9' height='9'><path stroke='#000' d='M0 0A1e9 1e9 0 0 0 5 5'/></svg>");
    // About 9 billion dashes and gaps on a line of 9: drawn one by one they would hardly end.
    write("dashes.svg", "<svg width='9' height='9'><path stroke='#000' stroke-dasharray='1e-9' d='M0 0H9'/></svg>");
    std::string many = "<g id='0'/>";  // 2 to the 40th
    // Each group uses the one before it twice: group 1 holds 2 copies of group 0, group 2 holds 4,
    // and so on. The nesting is only 40 deep, so it is the number of copies that has to be
    // limited.
    for (int i = 0; i < 40; ++i) many += fmt::format("<g id='{}'><use href='#{}'/><use href='#{}'/></g>", i + 1, i, i);
    write("many.svg", "<svg width='9' height='9'>" + many + "</svg>");
    for (const char* name : {"t/arc.png", "t/dashes.png", "t/many.png", "t/cut.png", "t/cut.jpeg", "t/huge.png",
             "t/text.png", "t/empty.png", "t/open.png", "t/wide.png", "t/sizeless.png", "t/ring.png", "t/path.png",
             "t/flat.png", "../pictures/t/whole.png", "/etc/passwd", "t/a b.png"}) {
        forgetPicture(name);
        lines.clear();
        Image& image = put(name, {100, 100});
        image.setSize({20, 20});
        draw();
        // The second frame must not report the failure again.
        draw();
        EXPECT_TRUE(image.picture()->isStandIn()) << name;
        EXPECT_EQ(lines.size(), 1u) << name;
        EXPECT_NE(at(100, 100), BLACK) << name;
        // Else it would still cover (100, 100) when the next name is checked.
        image.remove();
    }

    lines.clear();
    EXPECT_FALSE(pictureExists("t/none.png"));
    for (const char* name : {"t/whole.png", "t/whole.jpeg", "t/endless.jpeg"}) {
        put(name, {100, 100});
        draw();
        // 30 by 20 around (100, 100) ends at x 115, so 114 is inside and 116 outside. JPEG doesn't
        // keep colours exactly, hence more than 250 and not 255.
        EXPECT_GT(at(114, 109).r, 250) << name;
        EXPECT_EQ(at(116, 109), BLACK) << name;
    }
    EXPECT_TRUE(lines.empty()) << lines[0];
}

TEST_F(Pictures, drawPartsInTheirPlace) {
    write("parts.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><ellipse cx="5" cy="5"/>
        <svg width="20" height="20"><rect width="30" height="20" fill="#f00"/></svg></svg>)");
    put("t/parts.png", {20, 190});
    draw();
    EXPECT_EQ(at(15, 190), RED) << "a part without size hides nothing";
    EXPECT_EQ(at(25, 190), BLACK) << "a drawing within another stays within its size";
}

TEST_F(Pictures, ofTheGameHoldOnlyWhatIsRead) {
    files::setSearchPath({"res"});
    for (auto& each : std::filesystem::recursive_directory_iterator("res"))
        if (each.path().extension() == ".svg") {
            const std::string name = each.path().lexically_relative("res");
            EXPECT_NO_THROW(readPixels(name, 0.1f)) << name;
        }
}

TEST_F(Pictures, loadInTheBackground) {
    write("broken.png", "no picture");
    std::vector<std::string> answers;
    // The callbacks copy the name but refer to answers, so the test must not end before all four
    // have come. None may come within the call itself, and a name asked for twice is answered
    // twice.
    for (std::string name : {"t/quarters.png", "t/none.png", "t/broken.png", "t/quarters.png"})
        loadPicture(name, [=, &answers](bool found) { answers.push_back(name + (found ? " found" : " missing")); });
    EXPECT_TRUE(answers.empty());
    client.waitFor([&] { return answers.size() == 4; });
    std::ranges::sort(answers);
    EXPECT_EQ(answers, (std::vector<std::string>{"t/broken.png missing", "t/none.png missing", "t/quarters.png found",
                           "t/quarters.png found"}));
}

TEST_F(Pictures, thatAFrameLacksAreReadBeforeItIsShown) {
    write("other.svg", QUARTERS);
    put("t/quarters.png", {20, 190});
    put("t/other.png", {70, 190}).setGray(true);
    put("t/none.png", {120, 190});
    // With a patience of 0, a frame that lacks a picture fails at once and waitFor() tries again.
    // t/none.png can never come and must not hold it up.
    auto isWhole = [&] { return drawWhole([&] { director().draw(canvas.begin(), canvas.view()); }, 0); };
    client.waitFor(isWhole);
    draw();
    EXPECT_EQ(at(5, 195), RED);
    EXPECT_EQ(at(55, 195), RED.gray());
}

TEST_F(Pictures, thatLieHiddenAreReadMeanwhile) {
    struct Lid : Node {
        void draw(Painter&, const Transform&, Color) override { hideDrawn(); }
    };
    put("t/quarters.png", {20, 190});
    Node& lid = director().overlay().add<Lid>();
    auto isWhole = [&] { return drawWhole([&] { director().draw(canvas.begin(), canvas.view()); }, 0); };
    // A hidden picture doesn't hold the frame up, but isDrawnAgain() tells that one is still on
    // its way. It speaks of the frame just drawn, so isWhole() has to run first.
    EXPECT_TRUE(isWhole() && isDrawnAgain()) << "it is shown, but nothing moves yet";
    client.waitFor([&] { return isWhole() && !isDrawnAgain(); });
    lid.remove();
    EXPECT_TRUE(isWhole());
}

TEST_F(Pictures, thatWereDroppedKeepNobodyWaiting) {
    constexpr int MANY = 14;  // more than are kept
    std::vector<std::string> names;
    for (int i = 0; i < MANY; ++i) {
        write(fmt::format("large{}.svg", i), R"(<svg xmlns="http://www.w3.org/2000/svg" width="1000" height="1000"/>)");
        names.push_back(fmt::format("t/large{}.png", i));
        put(names.back(), {100, 100});
    }
    auto isWhole = [&](double patience) {
        return drawWhole([&] { director().draw(canvas.begin(false), canvas.view()); }, patience);
    };
    EXPECT_TRUE(isWhole(20));
    // Without images the pictures may be dropped during the 40 frames below. The callbacks asked
    // for before that must still come, each with found true, or answers never reaches MANY.
    director().overlay().removeChildren();
    int answers = 0;
    for (auto& name : names) loadPicture(name, [&](bool found) { answers += found; });  // they are there
    for (int i = 0; i < 40; ++i) isWhole(0);                                            // and some go
    for (auto& name : names) put(name, {100, 100});
    EXPECT_TRUE(isWhole(20));
    client.waitFor([&] { return answers == MANY; });
}

TEST_F(Pictures, thatGrowAreNotReadForEverySize) {
    Node& above = director().overlay().add<Node>();
    above.add<Image>("t/quarters.png");
    float width = 0;
    canvas.begin().watch = [&](auto& texture, auto& corners, Blend) {
        // u is a fraction of the texture's width, so the difference times that width is the patch
        // in pixels.
        width = (corners[1].u - corners[0].u) * float(texture.width);
    };
    above.setPosition(300, 300);
    for (int i = 0; i < 8; ++i) {
        above.setScale(0.5f + 0.02f * float(i));
        write(fmt::format("{}.svg", i), QUARTERS);
        Image& other = put(fmt::format("t/{}.png", i), {100, 100});  // the frame waits for it
        EXPECT_TRUE(drawWhole([&] { director().draw(canvas.begin(), canvas.view()); }, 20));
        other.remove();
    }
    canvas.present();
    // The scale went from 0.5 to 0.64, which would want 25.6 pixels, but the 20 read for 0.5 are
    // still in use.
    EXPECT_FLOAT_EQ(width, 20);
    // The callback refers to width, a local, so it must go before the test ends.
    canvas.begin().watch = {};
}

TEST_F(Pictures, areReadForTheSizeInWhichTheyRest) {
    Node& above = director().overlay().add<Node>();
    above.setPosition(300, 300);
    auto& image = above.add<Image>("t/quarters.png");
    float width = 0;  // of what is drawn, in pixels of its texture
    canvas.begin().watch = [&](auto& texture, auto& corners, Blend) {
        width = (corners[1].u - corners[0].u) * float(texture.width);
    };
    // The widths fit steps of the square root of 2, the nearest one taken: 0.8 gives 40 / 1.414 =
    // 28, 0.2 gives 40 / 5.657 = 7, and 1.1 stays with 40.
    for (auto [scale, pixels] :
        {std::pair{1.f, 40.f}, {0.8f, 28.f}, {0.5f, 20.f}, {0.2f, 7.f}, {1.1f, 40.f}, {2.f, 80.f}}) {
        above.setScale(scale);
        draw();
        draw();
        EXPECT_FLOAT_EQ(width, pixels) << scale;
    }
    above.setScale(1);
    image.setSize({160, 80});
    draw();
    draw();
    EXPECT_FLOAT_EQ(width, 160);
    canvas.begin().watch = {};
}

TEST_F(Pictures, particlesCanBeTunedAndFreed) {
    write("dots.xml", R"(<particles picture="t/dot.png" number="10" duration="0.1" life="1" angle="0" speed="0"
                          size="10" endSize="10" color="#ff0000" endColor="#ff0000" glows="false"/>)");
    write("dot.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 4'><path fill='#fff' d='M0 0H4V4H0Z'/>"
        "</svg>");
    Node& ground = director().overlay().add<Node>();
    Node& cart = ground.add<Node>();
    auto& dots = cart.add<Particles>("t/dots.plist");
    dots.style.number = 20;
    dots.setPosition(50, 50);
    // From here on the dots live in the ground's space. Sent at (50, 50), they follow the ground
    // to (50, 250), while the cart's move by 100 leaves them alone.
    dots.setFree(ground);
    client.wait(0.5);
    cart.setPosition(100, 0);
    ground.setPosition(0, 200);
    client.wait(0.1);
    draw();
    EXPECT_EQ(at(50, 250), RED) << "where they were sent on the ground, not where the cart is now";
    EXPECT_EQ(at(150, 250), BLACK);
    // Sent during the first 0.1 with a life of 1, the last go at about 1.1: at 0.6 they are there,
    // at 1.6 no more.
    EXPECT_FALSE(dots.finished());
    Painter& painter = canvas.begin();
    director().draw(painter, canvas.view());
    canvas.present();
    EXPECT_EQ(painter.quads, 20);
    client.wait(1);
    EXPECT_TRUE(dots.finished());
    EXPECT_TRUE(lines.empty());
}

TEST_F(Pictures, ofPlayersAreCutLikeTheGamesOwnHeads) {
    canvas.save(folder + "/t/png");
    const std::string photo = *files::read("t/png");
    const Pixels whole = readPhoto(photo), head = readPhoto(tameHead(photo));
    ASSERT_NE(whole.width, whole.height);
    EXPECT_EQ(head.width, head.height);
    // Alpha is the top byte of a pixel. The corner is clear and the middle of the side solid, as
    // in a disc that touches the side.
    const auto alpha = [&](int x, int y) { return head.argb[size_t(y * head.width + x)] >> 24; };
    EXPECT_EQ(alpha(0, 0), 0u);
    EXPECT_EQ(alpha(0, head.height / 2), 255u);
}

TEST_F(Pictures, fromTheNetAreKeptAndComeToTheImageThatStillWantsThem) {
    files::setWritable(testing::TempDir());
    canvas.save(folder + "/t/png");
    std::string png = *files::read("t/png");
    std::atomic<int> asked = 0;
    Peer server([&](Peer& peer, const std::string& request) {
        ++asked;
        std::string body = request.starts_with("GET /page") ? "<html>" : png;
        peer.send(fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\n\r\n{}",
            request.starts_with("GET /gone") ? "404 Not Found" : "200 OK", body.size(), body));
    });
    Image &first = put("t/none.png", {}), &second = put("t/none.png", {}), &moved = put("t/none.png", {}),
          &closed = put("t/none.png", {}), &unlucky = put("t/none.png", {});
    std::string name;
    // Four images ask for one address, yet the server may be asked only once. One of them changes
    // its picture and one is removed before the answer comes, and the answer must not bring the
    // old wish back.
    for (Image* each : {&first, &moved, &closed}) remotePicture(server.url("/a"), *each);
    remotePicture(server.url("/a"), second, [&](const std::string& known) { name = known; });
    moved.setPicture("t/quarters.png");
    closed.remove();
    remotePicture(server.url("/gone?key=secret"), unlucky);
    remotePicture(server.url("/page"), unlucky);
    remotePicture("file:///etc/passwd", unlucky);
    auto wait = [&](auto until) {  // the wire takes real time
        client.waitFor([&] { return usleep(500), until(); }, 200);
    };
    auto isMissed = [](const std::string& line) { return line.starts_with("No picture"); };
    wait([&] { return !name.empty() && std::ranges::count_if(lines, isMissed) == 3; });
    EXPECT_TRUE(pictureExists(name));
    EXPECT_EQ(first.picture(), picture(name));
    EXPECT_EQ(moved.picture(), picture("t/quarters.png"));
    EXPECT_TRUE(unlucky.picture()->isStandIn());
    EXPECT_FALSE(client.logged("secret"));
    EXPECT_EQ(asked, 3);

    // Neither this call nor the next reaches the server: asked goes from 3 to 4 only by the one
    // after forgetRemotePicture().
    remotePicture(server.url("/page"), unlucky);  // not again so soon
    remotePicture(server.url("/a"), unlucky);
    EXPECT_EQ(unlucky.picture(), picture(name)) << "at once, from the folder";
    forgetRemotePicture(server.url("/a"));
    remotePicture(server.url("/a"), moved);
    wait([&] { return moved.picture() == picture(name); });
    EXPECT_EQ(asked, 4);
    // The writable folder is the common temporary one, which the destructor doesn't clear, so a
    // later run could find the picture there.
    forgetRemotePicture(server.url("/a"));
}

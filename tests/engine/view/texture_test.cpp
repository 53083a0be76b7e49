/*
 * These tests follow pictures from their bytes to the screen: decoding, loading on demand,
 * drawing, reloading and letting go. Most put a node on a Screen's stage, draw a frame and read
 * pixels back, since a texture may load only when its size is asked for or it is drawn. The file
 * also defines glGetString itself, so that one test can make the engine believe in an older
 * graphics driver. That switch is shared by the whole program and has to be off again afterwards.
 */
#include "engine/view/texture.h"

#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "engine/view/ttffont.h"
#include "tests/support/screen.h"

#include <GLES2/gl2.h>
#include <dlfcn.h>
#include <doctest/doctest.h>

// In place of the driver's answer: what a phone of 2012 says of itself.
static bool isOldPhone = false;
// A definition in the program itself comes before the driver library's, so calls to glGetString
// arrive here. RTLD_NEXT finds the real function behind it, looked up once and used whenever the
// switch is off.
extern "C" const GLubyte* glGetString(GLenum what) {
    static const auto real = reinterpret_cast<decltype(&glGetString)>(dlsym(RTLD_NEXT, "glGetString"));
    if (!isOldPhone) return real(what);
    // Any question but the version gets the list of extensions, which names no support for mipmaps
    // on sides that are no powers of two.
    return reinterpret_cast<const GLubyte*>(what == GL_VERSION ? "OpenGL ES 2.0" : "GL_OES_rgb8_rgba8");
}

TEST_CASE("a picture that is missing or broken is seen, and logged once") {
    Screen screen;
    files::write("data://broken.png", "\x89PNG\r\n and then nothing");
    // One that claims 20,000 x 20,000 pixels in a hundred bytes.
    std::string huge("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\x4e\x20\0\0\x4e\x20\x08\x06\0\0\0", 29);
    // The length of 29 is given above because the header contains zero bytes, at which a plain
    // literal would end. Decoded at four bytes a pixel, the claimed size would take 1.6 GB, so it
    // has to be refused before memory is set aside.
    files::write("data://huge.png", huge + std::string(80, 'x'));
    files::write("data://torn.jpg", "\xFF\xD8\xFF\xEE\x01\x03\xFF\xFF\xFF\xC4,,,,,,,,");
    for (const char* name : {"broken.png", "huge.png", "missing.png", "torn.jpg"}) {
        CAPTURE(name);
        screen.warnings.clear();
        screen.stage->clear();
        const auto image = newImage(screen.stage, std::string("data://") + name);
        image->setPosition(50, 50);
        // A picture that cannot be shown is replaced by one 64 wide, which at (50, 50) covers the
        // pixel checked below.
        CHECK(image->getSize().width == 64);
        screen.frame();
        // The second frame would log again if the failure were not remembered.
        screen.frame();
        CHECK(screen.at(50, 50) != 0);
        REQUIRE(screen.warnings.size() == 1);
        CHECK(screen.warnings[0].find(name) != std::string::npos);
    }
}

TEST_CASE("a picture that comes late, or is written anew, shows with the next frame") {
    Screen screen;
    const auto image = newImage(screen.stage, "data://face.png");
    image->setAnchor(-0.5, -0.5);
    screen.frame();
    // The file does not exist yet, so the first frame may complain. Only what comes after counts.
    screen.warnings.clear();
    std::string bytes;
    for (const std::vector<std::string>& rows : {std::vector<std::string>{"rr", "rr"}, {"gggg", "gggg"}}) {
        screen.draw("drawn.png", rows);
        files::read("data://drawn.png", bytes);
        files::write("data://face.png", bytes);
        screen.frame();
        // The node is not touched between rounds: it must take over the new size, 2 and then 4, by
        // itself.
        CHECK(image->getSize().width == static_cast<double>(rows[0].size()));
        CHECK(screen.at(1, 1) == (rows[0][0] == 'r' ? 0xFF0000 : 0x00FF00));
    }
    CHECK(screen.warnings.empty());
}

TEST_CASE("photographs are pictures, too") {
    Screen screen;
    const auto image =
        newImage(screen.stage, screen.draw("photo.jpg", std::vector<std::string>(16, std::string(24, 'r'))));
    CHECK(image->getSize().width == 24);
    image->setPosition(50, 50);
    screen.frame();
    // JPEG does not keep colours exactly, so only the upper four bits of red are compared: 240 or
    // more will do.
    CHECK((screen.at(50, 50) & 0xF00000) == 0xF00000);
    CHECK(screen.warnings.empty());
}

TEST_CASE("the package's pictures are WebP files, with clear parts") {
    // One red pixel, one green and half clear.
    constexpr unsigned char file[] = {82,  73, 70, 70,  32, 0, 0,  0,   87,  69,  66, 80, 86, 80,
                                      56,  76, 19, 0,   0,  0, 47, 1,   0,   0,   16, 15, 48, 200,
                                      251, 31, 15, 252, 15, 7, 21, 136, 232, 127, 0,  0};
    const std::string bytes(reinterpret_cast<const char*>(file), sizeof file);
    const Picture picture = Picture::decode(bytes);
    CHECK(picture.width == 2);
    // Four bytes make a pixel, the last of them its opacity.
    CHECK(picture.pixels == Picture::Pixels{255, 0, 0, 255, 0, 100, 0, 128});
    // A file cut short yields no pixels at all, not the part that could be read.
    CHECK(Picture::decode(bytes.substr(0, 30)).pixels.empty());
}

TEST_CASE("everything comes back after the graphics context was lost") {
    Screen screen;
    // A picture from a file, a plain rectangle and letters from a font: each kind has to be
    // restored without help from its node.
    newImage(screen.stage, screen.draw("red.png", std::vector<std::string>(40, std::string(40, 'r'))))
        ->setPosition(50, 30);
    newRectWithSize(screen.stage, 10, 10)->setPosition(5, 5);
    const auto font = std::make_shared<ttffont::Font>(
        ttffont::FontArgs{.uri = "res://usr/share/fonts/truetype/lato/Lato-Bold.ttf", .pixelHeight = 30});
    newText(screen.stage, font, "Qv")->setPosition(50, 80);
    screen.frame();
    const auto before = screen.picture.pixels;
    screen.loseContext();
    screen.frame();
    CHECK(screen.picture.pixels == before);
}

TEST_CASE("letters that come later are seen, too, where mipmaps are wanted") {
    Screen screen;
    const NodePtr far = screen.stage->createNode();
    // The sampler is set on the parent, and the text below it is to be drawn with it.
    far->setSampler({.mipmap = true});
    far->setScale(0.25);
    far->setPosition(50, 50);
    const auto font = std::make_shared<ttffont::Font>(
        ttffont::FontArgs{.uri = "res://usr/share/fonts/truetype/lato/Lato-Bold.ttf", .pixelHeight = 80});
    const auto text = newText(far, font, "");
    // The H is drawn first, so smaller levels of the letters' page exist before the M is added. At
    // a quarter of its size the M is read from those levels and would be missing if they were not
    // renewed.
    for (const std::string letter : {"H", "M"}) {
        text->setText(letter);
        screen.frame();
        int seen = 0;
        // Looks along one row through the middle of the letter. As the letters are white, the
        // comparison amounts to at least half brightness.
        for (int x = 30; x < 70; ++x) seen += screen.at(x, 50) > 0x808080;
        CHECK_MESSAGE(seen > 2, letter);
    }
}

TEST_CASE("an old phone shows a picture that has no mipmaps there") {
    // Its sides are no powers of two. Where that matters, a picture with such a filter and no mipmaps is black.
    for (const bool isOld : {false, true}) {
        // Set before the Screen is made, so that whatever is asked of the driver from then on gets
        // the wanted answer.
        isOldPhone = isOld;
        Screen screen;
        const NodePtr image = newImage(
            screen.stage, screen.draw("red.png", std::vector<std::string>(30, std::string(37, 'r'))));
        image->setSampler({.mipmap = true});
        image->setPosition(50, 50);
        screen.frame();
        CHECK(screen.at(50, 50) == 0xFF0000);
        const TexturePtr red = screen.display.textures.get("data://red.png");
        // Binds the texture again so that the query below is about this one, with the filter
        // chosen for a mipmap sampler.
        red->bind({.mipmap = true}, 0);
        GLint filter = 0;
        glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, &filter);
        CHECK(filter == (isOld ? GL_LINEAR : GL_LINEAR_MIPMAP_LINEAR));
    }
    // Later tests must get the driver's own answers again.
    isOldPhone = false;
}

TEST_CASE("textures are kept once, and let go when nobody holds them") {
    Screen screen;
    Textures& textures = screen.display.textures;
    int loaded = 0;
    // Keeps a running sum of the bytes loaded, so a missing or doubled event would show in the
    // checks below.
    textures.evLoaded.add([&](const Texture& texture) { loaded += static_cast<int>(texture.bytes()); });
    textures.evUnloaded.add([&](const Texture& texture) { loaded -= static_cast<int>(texture.bytes()); });
    TexturePtr texture = textures.get(screen.draw("a.png", {"rg", "bw"}));
    CHECK(texture == textures.get(texture->uri()));
    // get() only hands out the texture. Asking for its size loads it: 2 x 2 pixels of four bytes
    // are the 16 counted.
    CHECK_FALSE(texture->isLoaded());
    CHECK(texture->getSize().width == 2);
    CHECK(loaded == 16);
    const NodePtr image = newImage(screen.stage, texture->uri());
    screen.frame();
    image->remove();
    // The first trim spares the texture because it was drawn since, the second because the given
    // function claims it. The third finds neither reason and lets it go.
    textures.trim();
    CHECK(texture->isLoaded());
    textures.trim([&](const std::string& uri) { return uri == texture->uri(); });
    CHECK(texture->isLoaded());
    textures.trim();
    // The pixels are gone although this test still holds the pointer: holding a texture keeps the
    // object, not its bytes.
    CHECK(loaded == 0);
    CHECK(texture->getSize().width == 2); // whoever holds it still finds it
}

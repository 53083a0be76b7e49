// Frames as the processor sees them: drawing calls are made, and the card (here a slow one in software) is
// waited for outside the measured time.
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/particle.h"
#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "engine/view/ttffont.h"
#include "tests/offscreen/offscreen.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <filesystem>

namespace {
struct Screen {
    Screen() {
        files::setRoots({"", std::filesystem::temp_directory_path()});
        display.setContentSize(1136, 640);
        display.setViewSize(1136, 640);
    }

    // The order of these members matters: the offscreen surface has to be there before the display
    // and its stage, and must outlive them. The stage is made from the display and so comes after
    // it.
    Offscreen offscreen{1136, 640};
    App app;
    Display display;
    StagePtr stage = display.newStage2D();
};

const std::string font = "res://usr/share/fonts/truetype/lato/Lato-Bold.ttf";

// The side is part of the name, so pictures of different sides are different files. The path is
// resolved through the roots that Screen sets, so a Screen must exist before this is called.
std::string picture(int side) {
    const std::string name = "data://quorvel-bench-" + std::to_string(side) + ".png";
    writePicture(files::path(name), side, side,
                 std::vector<uint8_t>(static_cast<size_t>(side * side * 4), 200));
    return name;
}

// Expects a finished scene. Three frames are painted first, so that work done only once, such as
// loading pictures, stays out of the loop. The counters are those of the last frame.
void frames(benchmark::State& state, Screen& screen) {
    for (int i = 0; i < 3; ++i) screen.display.render();
    for (auto _ : state) {
        screen.app.frame(1.0 / 60);
        screen.display.render();
        state.PauseTiming();
        // The card is waited for with the clock stopped. Without the wait, drawing left over from
        // one frame could hold up the next one's measured calls.
        glFinish();
        state.ResumeTiming();
    }
    state.counters["calls"] = screen.display.canvas.statistics().calls;
    state.counters["quads"] = screen.display.canvas.statistics().quads;
}

void addSprites(const Screen& screen) {
    const std::string uri = picture(16);
    // Fills 40 rows of 50: number 57 is column 7 of row 1, at 174, 35. The last row lies at 605,
    // still within the height of 640. Every fourth sprite is turned, so straight and turned ones
    // are mixed.
    for (int i = 0; i < 2000; ++i) {
        const auto image = newImage(screen.stage, uri);
        image->setPosition(i % 50 * 22 + 20, i / 50 * 15 + 20);
        image->setRotation(i % 4 == 0 ? i : 0);
    }
}

void sprites(benchmark::State& state) {
    Screen screen;
    addSprites(screen);
    frames(state, screen);
}
BENCHMARK(sprites);

// And the sixteen balls of a table, each with its own turn and its own picture.
void balls(benchmark::State& state) {
    Screen screen;
    addSprites(screen);
    const auto technique = std::make_shared<Technique>(
        "uniform mat4 u_move; void main() { vec4 n = u_move * vec4(v_texcoord, 1.0, 1.0);"
        "gl_FragColor = texture2D(u_texture0, n.xy) * max(n.z, 0.2); }");
    for (int i = 0; i < 16; ++i) {
        // Sides from 32 to 47 give every ball a file of its own.
        const auto ball = newImage(screen.stage, picture(32 + i));
        ball->setPosition(100 + i * 50, 300);
        ball->setTechnique(technique);
        // The unit matrix leaves the coordinates as they are and makes n.z 1, so the picture
        // appears at full brightness. What is measured is a parameter set per ball, not a
        // particular turn.
        ball->setParameter("u_move", std::array<float, 16>{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    }
    frames(state, screen);
}
BENCHMARK(balls);

void particles(benchmark::State& state) {
    Screen screen;
    auto definition = std::make_shared<ParticleDefinition>();
    definition->maxParticles = 2000;
    definition->life = {2, 0.2};
    definition->speed = {100, 50};
    definition->angle = {0, 3};
    definition->startSize = {16, 4};
    definition->endRotation = {3, 1};
    const auto emitter = newParticleEmit(screen.stage, definition, screen.app.root(),
                                         screen.display.textures.get(picture(16)), 1.9);
    emitter->setPosition(568, 320);
    // Two seconds pass without drawing, so that the emitter has filled up before the measuring
    // starts. The limit of 2000 needn't be reached, which is why the real count is reported.
    for (int i = 0; i < 120; ++i) screen.app.frame(1.0 / 60);
    frames(state, screen);
    state.counters["particles"] = static_cast<double>(emitter->count());
}
BENCHMARK(particles);

// A screen full of words, pictures and plates, in rows that mix them.
void rows(benchmark::State& state) {
    Screen screen;
    const std::string plate = picture(32), icon = picture(24);
    const auto letters = ttffont::cached({.uri = font, .pixelHeight = 22});
    // Two columns of 20 rows: number 5 lies at 840, 80. Each row adds plate, icon and words in
    // turn, so the picture in use changes within every row instead of once per kind.
    for (int i = 0; i < 40; ++i) {
        const NodePtr row = screen.stage->createNode();
        row->setPosition(i % 2 * 560 + 280, i / 2 * 32 + 16);
        newScale9Sprite(row, plate, 32, 32, 540, 30);
        newImage(row, icon)->setPosition(-240, 0);
        newText(row, letters, "Player " + std::to_string(i) + " has won 12,480 chips");
    }
    frames(state, screen);
}
BENCHMARK(rows);

// An empty stage shows what a frame costs by itself, to be subtracted from the other results.
void idle(benchmark::State& state) {
    Screen screen;
    frames(state, screen);
}
BENCHMARK(idle);

// Laying out and drawing letters for the first time, as a screen does that opens.
void newTexts(benchmark::State& state) {
    Screen screen;
    // Grows with every pass, 18.07, then 18.14, so that no pass finds letters of its size from an
    // earlier one. For the same reason the font is made directly and not taken through cached().
    double size = 18;
    for (auto _ : state) {
        screen.stage->clear();
        const auto letters =
            std::make_shared<ttffont::Font>(ttffont::FontArgs{.uri = font, .pixelHeight = size += 0.07});
        for (int i = 0; i < 20; ++i)
            newText(screen.stage, letters, "The quick brown fox jumps over 12,480 lazy dogs")
                ->setPosition(500, 20 + i * 30);
        screen.display.render();
        state.PauseTiming();
        glFinish();
        state.ResumeTiming();
    }
}
BENCHMARK(newTexts);
} // namespace

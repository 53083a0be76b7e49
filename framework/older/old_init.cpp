/*
 * Builds widgets from layout files or from lists of descriptions. A data file passes through
 * `evalTable` and `readDescriptions`; if any step fails, a warning is given and a placeholder
 * takes the place of the whole list. While a file is being built the base URI points at its
 * folder, and it is put back afterwards.
 */
#include "framework/older/old_init.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/io/uri.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "framework/older/descriptions.h"

namespace older {
namespace {
// What a file names lies beside it.
struct Beside {
    // `before` is initialised ahead of this body, though it is declared last, so it holds the
    // former base. The destructor brings that back even when building throws.
    explicit Beside(const std::string& file) { gameui::setBaseUri(uri::dirname(file)); }
    ~Beside() { gameui::setBaseUri(before); }
    const std::string before = gameui::getBaseUri();
};
} // namespace

std::string toAbsolute(const std::string& uri) {
    static std::string base = "res://data/ui";
    if (!uri::isabs(uri)) return base + "/" + uri;
    base = uri::dirname(uri);
    return uri;
}

gameui::Built newCCB(const Agent& agent, gameui::UIBase* father, const std::string& uri,
                     gameui::Tables* into) {
    const std::string file = toAbsolute(uri);
    // Inside a father the base URI is left alone. `into` counts only here.
    if (father) return gameui::newCCSNode(agent, *father, file, into);
    const Beside beside(file);
    return gameui::newCCSLayer(agent, file);
}

gameui::Built create(const Agent& agent, const std::vector<gameui::Description>& descriptions) {
    const StagePtr stage = display().newStage2D();
    gameui::Built built;
    built.root = gameui::newRoot(stage, agent);
    const Size content = display().getContentSize();
    built.root->setAnchor(-0.5, -0.5);
    built.root->setSize(content.width, content.height);
    // Each widget gets a copy of its description, so the caller's list need not outlive the call.
    for (const gameui::Description& one : descriptions)
        built.root->add(gameui::createNode(std::make_shared<const gameui::Description>(one)), built, agent);
    // The listener holds the stage, which thus goes when the root does.
    built.root->evRemoved.add([stage] {
        display().removeStage(stage);
        stage->remove();
    });
    return built;
}

gameui::Built create(const Agent& agent, const std::string& uri) {
    const std::string file = toAbsolute(uri);
    std::string text, error;
    std::vector<gameui::Description> descriptions;
    if (!files::read(viewHooks().filter(file).uri, text)) error = "no such file";
    const Value list = error.empty() ? evalTable(text, error) : Value();
    if (error.empty()) descriptions = readDescriptions(list, display().getContentSize(), error);
    if (!error.empty()) {
        viewHooks().warn(file + ": " + error);
        list.dissolve(); // it may hold itself
        descriptions = {gameui::placeholder(file)->root};
        descriptions[0].type = "gameui.Node";
    }
    const Beside beside(file);
    return create(agent, descriptions);
}
} // namespace older

#include "framework/older/old_init.h"

#include "engine/io/uri.h"
#include "engine/view/display.h"

namespace older {
std::string toAbsolute(const std::string& uri) {
    static std::string base = "res://data/ui";
    if (!uri::isabs(uri)) return base + "/" + uri;
    base = uri::dirname(uri);
    return uri;
}

gameui::Built newCCB(const Agent& agent, gameui::UIBase* father, const std::string& uri,
                     gameui::Tables* into) {
    const std::string file = toAbsolute(uri), before = gameui::getBaseUri();
    if (father) return gameui::newCCSNode(agent, *father, file, into);
    // What it names lies beside it.
    gameui::setBaseUri(uri::dirname(file));
    gameui::Built built = gameui::newCCSLayer(agent, file);
    gameui::setBaseUri(before);
    return built;
}

gameui::Built create(const Agent& agent, const std::vector<gameui::Description>& descriptions) {
    const StagePtr stage = display().newStage2D();
    gameui::Built built;
    built.root = gameui::newRoot(stage, agent);
    const Size content = display().getContentSize();
    built.root->setAnchor(-0.5, -0.5);
    built.root->setSize(content.width, content.height);
    for (const gameui::Description& one : descriptions)
        built.root->add(gameui::createNode(std::make_shared<const gameui::Description>(one)), built, agent);
    built.root->evRemoved.add([stage] {
        display().removeStage(stage);
        stage->remove();
    });
    return built;
}
} // namespace older

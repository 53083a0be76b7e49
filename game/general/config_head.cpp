#include "game/general/config_head.h"

#include "engine/io/files.h"
#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "game/base/cache.h"
#include "game/frame/pictures.h"
#include "game/general/fetch_picture.h"
#include "game/rules/portrait.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace {
constexpr const char* ownPicture = "12601001"; // the portrait of who brings one
constexpr double width = 128;                  // of all portraits

// The address of the picture at 132 pixels, and the name of its file. Others' words: what doesn't look as it
// should has neither.
struct Avatar {
    std::string url, name;
};

Avatar avatarAt(const std::string& address) {
    const size_t last = address.rfind('/');
    if (last == address.npos || last == 0 || !isPortraitAddress(address)) return {};
    const size_t before = address.rfind('/', last - 1);
    const std::string name = address.substr(before + 1, last - before - 1);
    const bool isPlain = !name.empty() && name.size() <= 200 &&
                         std::all_of(name.begin(), name.end(),
                                     [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
    return isPlain ? Avatar{address.substr(0, last) + "/132", name} : Avatar{};
}

std::string folder() {
    return cache::getPath() + "/head/";
}

// Shows a picture by its group, so large that portraits and others look alike. None for a group without one.
NodePtr draw(gameui::UIBase& in, const Value& group, double scale) {
    showPicture(in, group);
    const auto& children = in.getNode()->children();
    if (group["sprite"].size() == 0 || children.empty()) return nullptr;
    const NodePtr drawn = children.back();
    const double own = drawn->getSize().width;
    drawn->setScale(own > 0 ? scale * width / own : scale);
    return drawn;
}

// What players bring is square: it is cut round, as the house's own portraits are.
void drawFile(gameui::UIBase& in, const std::string& name, double scale) {
    hidePicture(in);
    const TexturePtr picture = display().textures.get(folder() + name + ".jpg");
    const auto round = in.getNode()->create<Drawing>([picture, radius = scale * width / 2](Canvas& canvas) {
        constexpr int corners = 48;
        const Size size = picture->getSize();
        const Point middle{size.width / 2, size.height / 2};
        const double half = std::min(middle.x, middle.y);
        const auto edge = [](int corner, double distance, Point from = {0, 0}) {
            const double angle = 2 * std::numbers::pi * corner / corners;
            return Point{from.x + distance * std::cos(angle), from.y + distance * std::sin(angle)};
        };
        for (int i = 0; i < corners; ++i)
            canvas.textureTriangle(picture, {{0, 0}, edge(i, radius), edge(i + 1, radius)},
                                   {middle, edge(i, half, middle), edge(i + 1, half, middle)});
    });
    round->setZ(pictureZ);
}

// Who waits for a picture: the widget, and what it shows meanwhile. If that has gone, so has the wish.
struct Waiting {
    std::weak_ptr<gameui::UIBase> in;
    std::weak_ptr<DisplayNode> standIn;
    double scale;
};

void fetch(const Avatar& avatar, Waiting one) {
    static std::map<std::string, std::vector<Waiting>> underWay; // by file
    const std::string file = folder() + avatar.name + ".jpg";
    auto& waiting = underWay[file];
    waiting.push_back(std::move(one));
    if (waiting.size() > 1) return;
    fetchPicture(avatar.url, file, [avatar, file](const std::string& error) {
        const std::vector<Waiting> all = std::exchange(underWay[file], {});
        underWay.erase(file);
        if (!error.empty()) return;
        for (const Waiting& wish : all)
            if (const auto in = wish.in.lock(); in && !in->isRemoved())
                if (const NodePtr shown = wish.standIn.lock(); shown && !shown->isRemoved())
                    drawFile(*in, avatar.name, wish.scale);
    });
}
} // namespace

void Head::createIcon(gameui::UIBase& in, double scale) const {
    const Avatar avatar = id == ownPicture ? avatarAt(headImgUrl) : Avatar{};
    if (!avatar.name.empty() && files::exists(folder() + avatar.name + ".jpg"))
        return drawFile(in, avatar.name, scale);
    const NodePtr drawn = draw(in, textureData()["icon"], scale);
    if (!avatar.name.empty() && drawn) fetch(avatar, {in.weak_from_this(), drawn, scale});
}

// An old id of the first portrait is still about.
Head Config_head::getHeadData(const Value& id, const Value& headImgUrl) {
    return {id.text() == "16108001" ? ownPicture : id.text(), headImgUrl.text()};
}

std::vector<Head> Config_head::getHeadDataList(const Value& idList, const Value& headImgUrl) {
    std::vector<Head> heads;
    for (int i = 1; i <= idList.size(); ++i) heads.push_back(getHeadData(idList[i][1], headImgUrl));
    return heads;
}

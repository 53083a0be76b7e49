// The toolkit's entry: from layout files to living widgets.
#pragma once

#include "engine/view/font.h"
#include "engine/view/geometry.h"
#include "engine/view/stage.h"
#include "framework/gameui/built.h"

#include <memory>
#include <string>

namespace gameui {
// Settings; a change counts for what is built afterwards.

// The folder that resources in layouts are relative to. None: that of the first file that is built.
void setBaseUri(const std::string& uri);
const std::string& getBaseUri();
// Of nested layout files, in place of their own.
void setReplaceFileExt(const std::string& extension);
const std::string& getReplaceFileExt();
// Whether nested files are built with the file that names them; else each by its createCCS.
void setAutoCreateInnerCCS(bool flag);
bool getAutoCreateInnerCCS();
// The face of texts that name no style of letters, before those of the style "text", and their size. An empty
// URI and a 0 change nothing.
void setDefaultTTF(const std::string& uri, double size = 0);
// The same font object for the same face and size; those of the default when they are left out.
FontPtr cacheTTF(const std::string& uri = {}, double size = 0);

// Reads and converts a file anew, for all that is built from now on. One that is missing or broken is
// reported with the place of its fault, and a placeholder stands in for it.
std::shared_ptr<const Layout> loadCCBFile(const std::string& uri);
// The same, once for each URI.
std::shared_ptr<const Layout> loadFromCache(const std::string& uri);
// What is seen of a file that can't be built.
std::shared_ptr<const Layout> placeholder(const std::string& uri);

// A widget of the description's type, not live yet. A type that there is none of is reported, and gives a
// plain one.
UIPtr createNode(DescriptionPtr description);

// More kinds of widgets, by the type that descriptions name, and files of another form, by their extension. Those that
// end in ".json" are known: the same tree of records as JSON, as layout editors export it.
void addWidgetKind(const std::string& type, UIPtr (*make)(DescriptionPtr));
void addFileForm(const std::string& extension, Conversion (*convert)(const std::string& text));

// The whole content area, on a stage that is there or, without one, on a new one above all others, which goes
// with the root. The agent runs all that the widgets do; when it is removed they take no more touches.
Built newCCSSceneWithStage2D(const Agent& agent, const StagePtr& stage, const std::string& uri);
inline Built newCCSLayer(const Agent& agent, const std::string& uri) {
    return newCCSSceneWithStage2D(agent, nullptr, uri);
}
// In a widget, which owns it from then on. The widgets' names can enter the tables of an earlier build
// instead of those of the result.
Built newCCSNode(const Agent& agent, UIBase& father, const std::string& uri, Tables* into = nullptr);
// An empty widget on a display node, to build layouts in.
UIPtr newRoot(const NodePtr& host, const Agent& agent);

// The tag of the layouts that are made for screens as wide as this one: "narrow", "wide", or none for those in
// between, whose files have none.
std::string shapeOfScreen();

// In design pixels.
Size getImageSize(const std::string& uri);
Size getAniSize(const std::string& uri, const std::string& action);

// The absolute URI of a resource.
std::string absUri(const std::string& base, const std::string& uri);
} // namespace gameui

// The older toolkit's entry, by its own names, for code that still speaks so; no room of the game does.
// `openToolkit` comes before it.
#pragma once

#include "framework/gameui/gameui.h"

#include <string>

namespace older {
// An absolute URI names the folder that relative ones count from, until the next does.
std::string toAbsolute(const std::string& uri);

// A whole file as a widget in `father`, or without one on a stage of its own, which goes with it.
gameui::Built newCCB(const Agent& agent, gameui::UIBase* father, const std::string& uri,
                     gameui::Tables* into = nullptr);

// A list of descriptions on a stage of its own.
gameui::Built create(const Agent& agent, const std::vector<gameui::Description>& descriptions);
// The same, from a data file, beside which lies what it names:
//
//   return {
//       {type="gameui.Button3State", name="btn_home", data={x=80, y=60, normal="home.png", enabled=true}},
//       {type="gameui.Node", name="panel", data={percentx=0.5, percenty=0.5}, childs={
//           {type="gameui.Label", data={pssData={text={type="text", text="Hello"}}}}}}}
//
// `data` has the fields of a description by their names, and whatever else the kind of widget reads. Places may be
// shares of the father (`percentx`, `percenty`), sizes too (`scaleWidth`, `scaleHeight`). A "CCBRoot" shows the
// file that its `uri` names.
gameui::Built create(const Agent& agent, const std::string& uri);
} // namespace older

// What an Android phone hands to the program: its host application, and a package that is no folder.
#pragma once

#include "engine/host/bridge.h"

#include <memory>
#include <string>

// To the host application in Java, whose activity runs the program.
std::unique_ptr<HostBridge> androidBridge(App& app);

// A files::PackageReader.
bool readAndroidPackage(const std::string& name, std::string* bytes);

#pragma once
#include "desk/art/Picture.h"
#include <string>
#include <utility>
#include <vector>

class PartSheet;
class Puppet;

/// Draws every figure that the sample world needs, in the places where the game looks for them: `shipped` is the folder
/// of the app's own files ("assets/..."), `content` the one that stands in for the delivery network ("mobile/...").
void drawCast(const std::string& shipped, const std::string& content);

/// The diggers that a new player chooses from, with the names of their pictures: "free_skin_45".
std::vector<std::pair<std::string, Picture>> drawFreeSkins();

/// Writes a figure's three files under one path.
void saveClip(const Puppet& puppet, const PartSheet& sheet, const std::string& path);

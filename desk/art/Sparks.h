#pragma once

class Sheet;

/// The small lights that particle effects throw about, and the ring that turns while something loads.
void drawSparks(Sheet& sheet);

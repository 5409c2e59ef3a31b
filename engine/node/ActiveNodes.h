#pragma once

class GNode;

/// Neither the node nor one above it is switched off, so what it shows may move.
bool isActiveInTree(const GNode* node);

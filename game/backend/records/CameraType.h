#pragma once

/// Camera groups: a node is drawn by the camera whose bit it carries.
struct CameraType {
    static constexpr int GAME_CAMERA = 1, UI_CAMERA_NEW = 2, UI_CAMERA = 4, CITY_CAMERA = 8, POPUP_CAMERA = 16,
                         POPUP_CAMERA_NEW = 32, UI_CAMERA_TOP = 64, POPUP_CAMERA_TOP = 128;
};

#pragma once
#include "client/AbstractGameObject.h"
#include "game/media/sound/SoundAsset.h"
#include <map>

class SoundManager;

/// Plays one endless track of the active theme, picked by chance. Themes are lists of music ids: the camp's, the city's
/// and the mine's.
class MusicController : public AbstractGameObject {
public:
    explicit MusicController(SoundManager* soundManager);
    void play();
    void stop();
    void pause();
    void resume();
    void pauseAll() { pause(); }
    void resumeAll() { resume(); }
    void reset(); // stops, and picks anew the next time
    void setTheme(int key);
    void addTheme(int key, const std::vector<std::string>& musicIds);
    bool hasSameThemesAtTrack(int key, const std::vector<std::string>& musicIds) const; // in any order
    bool isPlayingTrack(int key) const; // the theme is active and has music
    std::string getRandomMusicId() const; // "" when the theme has none

protected:
    void dispose_protected() override;

private:
    void loadMusic();
    void onMusicLoaded(Asset* asset);
    bool checkActiveTrackTheme() const;

    WeakRef<SoundManager> _soundManager;
    std::map<int, std::vector<std::string>> _musicTheme;
    int _activeTheme = -1;
    Ref<SoundAsset> _activeTrack;
    Ref<SoundChannel> _activeChannel;
};

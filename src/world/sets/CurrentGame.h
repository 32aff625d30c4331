#pragma once

class CameraObjectClass;
class ObjectClass;
class ObjectGroup;
class RKLocalizationDatabase;
class SetClass;

// The interface through which the world reaches the current game, which installs itself while it runs. Without a game
// everything returns null.
class CurrentGame {
public:
    virtual ~CurrentGame() = default;

    virtual bool IsRunning() const { return false; }

    virtual ObjectClass* GetPlayer() const { return nullptr; }
    virtual SetClass* GetPlayerSet() const { return nullptr; }
    virtual CameraObjectClass* GetPlayerCamera() const { return nullptr; }

    // The sides of the present mission.
    virtual ObjectGroup* GetFriendlyGroup() const { return nullptr; }
    virtual ObjectGroup* GetEnemyGroup() const { return nullptr; }
    virtual ObjectGroup* GetNeutralGroup() const { return nullptr; }

    // Where display names are looked up: the mission's database first, then the episode's and the game's.
    enum Level { MISSION, EPISODE, GAME, LEVELS };
    virtual const RKLocalizationDatabase* GetDatabase(Level) const { return nullptr; }

    static CurrentGame& Get() { return *current; }
    static void Set(CurrentGame* game) { current = game ? game : &none; } // null: none runs

private:
    static CurrentGame none;
    static CurrentGame* current;
};

#pragma once

class CameraObjectClass;
class ObjectClass;
class ObjectGroup;
class RKLocalizationDatabase;
class SetClass;

// What the world asks of the game that is being played. The game sets itself here while it runs; without one all
// answers are null.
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

    // Where names for the player's eyes are looked up, the mission's first, then the episode's and the game's.
    enum Level { MISSION, EPISODE, GAME, LEVELS };
    virtual const RKLocalizationDatabase* GetDatabase(Level) const { return nullptr; }

    static CurrentGame& Get() { return *current; }
    static void Set(CurrentGame* game) { current = game ? game : &none; } // null: none runs

private:
    static CurrentGame none;
    static CurrentGame* current;
};

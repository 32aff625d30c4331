#pragma once

#include "ships/subsystems/PoweredSubsystem.h"

class CloakingSubsystemProperty;

// The cloaking device. Cloaking lowers the shields and fades the ship out; decloaking fades it in and raises them. A
// fade can be reversed half-way. The ship counts as cloaked only from the end of the fade until decloaking begins.
//
// The device starts switched off, draws on the backup battery alone, and drops the cloak when it gets less than 80 % of
// the power it wants. It reports to its ship:
//   ET_CLOAK_BEGINNING                             the shield delay after the fade began; at once without shields
//   ET_CLOAK_COMPLETED                             when the ship has faded out
//   ET_DECLOAK_BEGINNING, ET_DECLOAK_COMPLETED     at both ends of the fade-in
class CloakingSubsystem : public PoweredSubsystem {
    RK_CLASS(CloakingSubsystem, PoweredSubsystem, CT_CLOAKING_SUBSYSTEM, Creatable{}, OwnHandlersAlone{})

    explicit CloakingSubsystem(std::int32_t id = 0);

    CloakingSubsystemProperty* GetProperty() const;
    void SetParentShip(ShipClass* ship) override;
    void Update(float dt) override;
    bool NeedsUpdateEveryFrame() const override { return IsCloaking() || IsDecloaking(); }
    void TurnOff() override;

    void StartCloaking(); // The fade begins with the first update in which the device is not disabled.
    void StopCloaking();
    void InstantCloak();   // Without fade, sound and ET_CLOAK_BEGINNING.
    void InstantDecloak(); // Reports the end at once. The model still fades in, and the end is reported again.

    bool IsCloaked() const { return cloaked; }
    bool IsTryingToCloak() const { return trying; }
    bool IsCloaking() const { return state == State::CLOAK_ORDERED || state == State::CLOAKING; }
    bool IsDecloaking() const { return state == State::DECLOAK_ORDERED || state == State::DECLOAKING; }

    // For all devices, in seconds.
    static float GetCloakTime() { return cloakTime; }
    static void SetCloakTime(float seconds) { cloakTime = seconds; }
    static float GetShieldDelay() { return shieldDelay; }
    static void SetShieldDelay(float seconds) { shieldDelay = seconds; }

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;

    void Fields(Record& record) override;
    void RestoreCloakState() { RefreshCloakEffect(); } // After a load. Posts no event and plays no sound.

    static ClassHandlers Handlers();

private:
    // The two ORDERED states are reserved: they count as their successors, and are never entered.
    enum class State : std::int32_t { DECLOAKED, CLOAK_ORDERED, CLOAKING, CLOAKED, DECLOAK_ORDERED, DECLOAKING };

    bool IsCloakingOrCloaked() const { return IsCloaking() || state == State::CLOAKED; }
    void AdvanceFade(float dt);
    void BeginCloaking();
    void BeginDecloaking();
    void CompleteCloak();
    void CompleteDecloak();
    void LowerShields(bool announceCloak);
    void SetCloaked(bool on);
    void RefreshCloakEffect();
    void PlaySound(const char* name) const;
    RKEvent* NewReport(std::int32_t eventType);

    void StartCloakingHandler(RKEvent* event);
    void StopCloakingHandler(RKEvent* event);

    bool cloaked = false, trying = false;
    State state = State::DECLOAKED;
    float cloakTimer = 0; // Rises to the cloak time while the ship fades out, and falls to 0 while it fades in.

    static inline float cloakTime = 5, shieldDelay = 1;
};

#pragma once

#include "framework/actions/RKTimedAction.h"
#include "framework/texts/RKString.h"

class RKLocalizationDatabase;
class RKUIObject;

// Shows a subtitle until it ends. Without a duration that is when somebody ends it.
class SubtitleAction : public RKTimedAction {
    RK_CLASS(SubtitleAction, RKTimedAction, CT_SUBTITLE_ACTION, Creatable{})

    static constexpr float TIME_TO_READ = 1.25f; // of the duration given

    explicit SubtitleAction(std::int32_t id = 0) : RKTimedAction(id) {}
    explicit SubtitleAction(const RKString& text_, float factor_ = TIME_TO_READ) : text(text_), factor(factor_) {}
    static SubtitleAction* Create(const RKLocalizationDatabase& texts, const char* key, float factor);
    // With a line that was made already; it belongs to the action until it is shown.
    SubtitleAction(RKUIObject* line_, float factor_);
    ~SubtitleAction() override;

    void Play() override;
    void Restart(float elapsed) override;
    void Skip() override;
    void Completed() override;
    void Abort() override;

    void Fields(Record& record) override;

private:
    void TakeDown();

    RKString text;
    float factor = TIME_TO_READ;
    std::int32_t lineKey = 0; // 0 while it is not shown
    ObjRef<RKUIObject> line;
};

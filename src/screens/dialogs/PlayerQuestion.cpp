/*
 * Asks a yes-or-no question while the rest of the program waits, and reads the answer from the
 * device records instead of from events. Ask stores the question; the first Update that gets to it
 * opens the modal dialog, and later ones feed it keys and clicks until there is an answer. The
 * dialog is only the display: its own answer events are null, and Question decides what a press
 * means. Two times hold back hasty input, openFrom for either answer and agreeFrom for yes.
 */
#include "screens/dialogs/PlayerQuestion.h"

#include "engine/renderer/NiRenderer.h"
#include "framework/input/RKInputManager.h"
#include "movies/RKMovieManager.h"
#include "platform/Clock.h"
#include "screens/OptionTexts.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "ui/RKRootPane.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXButton.h"

#include <cstdio>
#include <optional>
#include <utility>

namespace PlayerQuestion {
namespace {

constexpr double PAUSE = 1; // seconds

class Question {
public:
    Question(const RKString& text_, const char* yesKey_, std::function<void(bool)> answer_,
             std::function<bool()> isObsolete_)
        : answer(std::move(answer_)), isObsolete(std::move(isObsolete_)), text(text_), yesKey(yesKey_)
    {}

    // Empty while there is no answer yet.
    std::optional<bool> Update();
    void Close() const;

    const std::function<void(bool)> answer;

private:
    const std::function<bool()> isObsolete;
    std::optional<bool> Open();
    void StartAnew();
    void NotePress();
    std::optional<bool> Take(const KeyRecord& record);
    std::optional<bool> Take(const MouseRecord& record);
    HXButton* GetButtonUnderMouse() const;
    // Both buttons die when another message replaces this one, so this is also how the question
    // notices that it has lost the dialog. Take uses `yes` and `no` unchecked and relies on this
    // test before each record.
    bool IsShown() const { return yes && no && yes->IsCompletelyVisible(); }

    const RKString text;
    const char* const yesKey;
    double openFrom = 0;  // seconds; 0 until it is shown
    double agreeFrom = 0; // the same for yes
    // Whether the latest press came late enough to mean yes.
    bool mayAgree = false;
    ObjRef<HXButton> yes, no;
    ObjRef<HXButton> pressed;
    std::uint8_t pressedKey = 0;
};

} // namespace

static std::optional<Question> question;

std::optional<bool> Question::Open()
{
    ModalDialogWindow* const dialog = ModalDialogWindow::Find();
    if (!dialog)
        return false;
    const RKString yesText = GetOptionText(yesKey), noText = GetOptionText("Cancel");
    dialog->Run(nullptr, &text, &yesText, nullptr, &noText, nullptr);
    TopWindow::GetTopWindow()->ReleaseLostKeys();
    yes = dialog->GetOkayButton(), no = dialog->GetCancelButton();
    g_kInputManager.DropInput();
    StartAnew();
    return std::nullopt;
}

static void Follow(const MouseRecord& record)
{
    g_kInputManager.MoveCursor(record);
    g_kRootWindow.PlaceCursor(g_kInputManager.GetMousePos());
}

std::optional<bool> Question::Update()
{
    // Asked before opening as well, so a question that is already obsolete is never shown.
    if (isObsolete())
        return false;
    if (openFrom == 0)
        return Open();
    std::vector<KeyRecord> keys;
    std::vector<MouseRecord> mouse;
    std::vector<KeyRecord> noKeys; // A device that has been lost says so once all that it has told is read.
    std::vector<MouseRecord> noMouse;
    Keyboard::Get().Read(keys);
    Mouse::Get().Read(mouse);
    if (!Keyboard::Get().Read(noKeys) || !Mouse::Get().Read(noMouse)) {
        // The keys read so far are dropped, but the cursor still follows the mouse records, or it
        // would lag behind the real movement.
        for (const MouseRecord& record : mouse)
            Follow(record);
        StartAnew(); // What was down when the player went elsewhere comes up now, and is no answer.
        return IsShown() ? std::nullopt : std::optional(false);
    }
    std::optional<bool> answered;
    for (std::size_t i = 0; i < keys.size() && !answered && IsShown(); ++i)
        answered = Take(keys[i]);
    for (std::size_t i = 0; i < mouse.size() && !answered && IsShown(); ++i)
        answered = Take(mouse[i]);
    // A yes that came too early is forgotten and the question stays open. A no always passes.
    if (answered == true && !mayAgree)
        answered.reset();
    return IsShown() ? answered : false; // something else has taken its place
}

void Question::StartAnew()
{
    openFrom = agreeFrom = Clock::Seconds() + PAUSE;
    Keyboard::Get().Acquire();
    Mouse::Get().Acquire();
    pressedKey = 0;
    pressed = nullptr;
    if (no)
        FocusNavigation::ForceFocusOnObject(no);
}

// Whoever is still typing or clicking has not read the question. He can say no, but not yes.
void Question::NotePress()
{
    // Each early press moves the limit. With agreeFrom at 21.0, a click at 20.5 moves it to 21.5
    // and one at 21.2 to 22.2; a press at 22.3 may then mean yes.
    const double now = Clock::Seconds();
    mayAgree = now >= agreeFrom;
    if (!mayAgree)
        agreeFrom = now + PAUSE;
}

// A key counts when it comes up, so that nobody else gets half of it.
std::optional<bool> Question::Take(const KeyRecord& record)
{
    if (record.down) {
        NotePress();
        // A press before openFrom is stored as 0, so its release matches no key below.
        pressedKey = Clock::Seconds() >= openFrom ? record.key : 0;
        return std::nullopt;
    }
    // Any release clears the stored key, and another press replaces it. Enter down, Shift down,
    // Enter up therefore gives no answer.
    if (record.key != std::exchange(pressedKey, 0))
        return std::nullopt;
    switch (record.key) {
    case KY_ESCAPE: return false;
    case KY_RETURN:
    // Enter gives the answer of the focused button: yes if that is `yes`, otherwise no.
    case KY_NUMPADENTER: return yes->HasTrueFocus();
    case KY_LEFT:
    case KY_RIGHT:
    case KY_TAB: FocusNavigation::ForceFocusOnObject(yes->HasTrueFocus() ? no : yes);
    }
    return std::nullopt;
}

std::optional<bool> Question::Take(const MouseRecord& record)
{
    Follow(record);
    HXButton* const button = GetButtonUnderMouse(); // It does not get the focus: Enter goes on meaning no.
    if (record.kind != MouseRecord::BUTTON || record.button != 0)
        return std::nullopt;
    if (record.down)
        NotePress();
    // A click counts when it goes down and comes up on the same button. Down on yes and up on no
    // gives nothing, and neither does a press before openFrom, which is stored as null.
    const ObjRef<HXButton> before =
        std::exchange(pressed, record.down && Clock::Seconds() >= openFrom ? button : nullptr);
    return !record.down && button && before == button ? std::optional(before == yes) : std::nullopt;
}

HXButton* Question::GetButtonUnderMouse() const
{
    for (HXButton* button : {yes.Get(), no.Get()})
        if (button && button->IsWithin(g_kInputManager.GetMousePos() - button->GetScreenOffset()))
            return button;
    return nullptr;
}

void Question::Close() const
{
    // If something else has taken over the dialog, it must not be closed from here.
    if (IsShown())
        ModalDialogWindow::Find()->Cancel();
    g_kInputManager.DropInput();
}

void Ask(const RKString& text, const char* yesKey, std::function<void(bool)> answer, std::function<bool()> isObsolete)
{
    if (NiRenderer::GetCurrent()) {
        question.emplace(text, yesKey, std::move(answer), std::move(isObsolete));
    } else {
        std::fprintf(stderr, "%s\n", text.GetCString().c_str());
        answer(false);
    }
}

bool IsOpen() { return question.has_value(); }

bool Update()
{
    if (!question || g_kMovieManager.IsMovieMode())
        return false;
    // This tests whether there is an answer, not which one: a no comes in here too.
    if (const std::optional<bool> answered = question->Update()) {
        question->Close();
        // Copied out because reset destroys the question. The reset comes before the call, so that
        // the answer may itself ask the next question.
        const std::function<void(bool)> answer = question->answer;
        question.reset();
        answer(*answered);
    }
    return true;
}

} // namespace PlayerQuestion

/*
 * Writes a text report when one of five fatal signals arrives, then leaves the signal to the
 * handler that was there before. The constructor prepares file names, symbol reader, a separate
 * stack and the handlers ahead of time. `Handle` opens the report and forks; the copy names the
 * exception, prints the registers, walks the stack and looks up names, while the crashed process
 * waits. Risky steps run in `Try`, so that a second crash costs a step and not the report. The
 * state is static because a signal handler gets no object.
 */
#include "platform/debug/CrashReport.h"

#include "platform/files/Path.h"

#include <algorithm>
#include <atomic>
#include <backtrace.h>
#include <csetjmp>
#include <csignal>
#include <cstdarg>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <cxxabi.h>
#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <ucontext.h>
#include <unistd.h>
#include <unwind.h>
#include <utility>

namespace crash_report {

constexpr int SIGNALS[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
constexpr std::size_t STACK_SIZE = 1 << 20; // what overflows has no stack left to write a report with

static struct sigaction previous[std::size(SIGNALS)];
static stack_t previousStack;
static void* ownStack;
static char executable[4096];
static char fileName[4096];
static backtrace_state* symbols;
static int file = -1;

// Writes at once, without a stdio buffer, so that what was printed is in the file when the next
// step crashes. `vsnprintf` returns the length of the uncut text, hence the limit of 1024.
[[gnu::format(printf, 1, 2)]] static void Print(const char* format, ...)
{
    char line[1024 + 1];
    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(line, sizeof line, format, arguments);
    va_end(arguments);
    [[maybe_unused]] const ssize_t written =
        write(file, line, std::min<std::size_t>(sizeof line - 1, static_cast<std::size_t>(length)));
}

// -- Processors -------------------------------------------------------------------------------------------------------

#if defined(__x86_64__)

static std::uintptr_t GetInstruction(const mcontext_t& context)
{
    return static_cast<std::uintptr_t>(context.gregs[REG_RIP]);
}

static std::uintptr_t GetStackPointer(const mcontext_t& context)
{
    return static_cast<std::uintptr_t>(context.gregs[REG_RSP]);
}

// Of the function that has just been called.
static std::uintptr_t GetReturnAddress(const mcontext_t& context)
{
    return *reinterpret_cast<const std::uintptr_t*>(GetStackPointer(context));
}

// Leaves that function again and goes back into the instruction that has called it.
static void UndoCall(mcontext_t& context)
{
    context.gregs[REG_RIP] = static_cast<greg_t>(GetReturnAddress(context) - 1);
    context.gregs[REG_RSP] += 8;
}

static void PrintRegisters(const mcontext_t& context)
{
    constexpr struct {
        const char* name;
        int index;
    } general[] = {{"RAX", REG_RAX}, {"RBX", REG_RBX}, {"RCX", REG_RCX}, {"RDX", REG_RDX}, {"RSI", REG_RSI},
                   {"RDI", REG_RDI}, {"R8", REG_R8},   {"R9", REG_R9},   {"R10", REG_R10}, {"R11", REG_R11},
                   {"R12", REG_R12}, {"R13", REG_R13}, {"R14", REG_R14}, {"R15", REG_R15}, {"CR2", REG_CR2}};
    const greg_t(&registers)[NGREG] = context.gregs;
    for (const auto& one : general)
        Print("%s:%016llX\n", one.name, registers[one.index]);
    // Four selectors of 16 bits share one entry: CS, GS, FS and SS from the lowest up. Of
    // 0x002B000000000033, `segment(3)` shifts by 48 and gets 002B, `segment(0)` gets 0033.
    const auto segments = static_cast<std::uint64_t>(registers[REG_CSGSFS]);
    const auto segment = [segments](int number) { return static_cast<unsigned>(segments >> 16 * number & 0xFFFF); };
    Print("CS:RIP:%04X:%016llX\n", segment(0), registers[REG_RIP]);
    Print("SS:RSP:%04X:%016llX  RBP:%016llX\n", segment(3), registers[REG_RSP], registers[REG_RBP]);
    Print("FS:%04X  GS:%04X\n", segment(2), segment(1));
    Print("Flags:%08llX\n", registers[REG_EFL]);
}

#elif defined(__aarch64__)

static std::uintptr_t GetInstruction(const mcontext_t& context) { return context.pc; }
static std::uintptr_t GetStackPointer(const mcontext_t& context) { return context.sp; }
static std::uintptr_t GetReturnAddress(const mcontext_t& context) { return context.regs[30]; }
static void UndoCall(mcontext_t& context) { context.pc = GetReturnAddress(context) - 1; }

static void PrintRegisters(const mcontext_t& context)
{
    for (int i = 0; i <= 30; ++i)
        Print("X%d:%016llX\n", i, context.regs[i]);
    Print("PC:%016llX  SP:%016llX\n", context.pc, context.sp);
    Print("Flags:%08llX\n", context.pstate);
}

#else
#error "What the registers of this processor are called has to be added here."
#endif

// -- Work that may crash itself ---------------------------------------------------------------------------------------

static sigjmp_buf* wayOut;

static void Leave(int) { siglongjmp(*wayOut, 1); }

// Does some work of the report. False when it crashed or took too long: what it needs is what broke the program.
template <class Work> static bool Try(unsigned seconds, Work work)
{
    sigjmp_buf here;
    sigjmp_buf* const before = std::exchange(wayOut, &here);
    // The 1 saves the signal mask too. A signal is blocked while its handler runs; the jump out
    // restores the mask, so that the next crash is caught as well.
    const bool failed = sigsetjmp(here, 1);
    if (!failed) {
        alarm(seconds);
        // The jump out passes over destructors, so the work must not hold objects that need
        // theirs.
        work();
    }
    alarm(0);
    wayOut = before;
    return !failed;
}

// -- Exceptions -------------------------------------------------------------------------------------------------------

struct Exception {
    std::uint32_t code;
    const char* name;
};

static Exception FloatingPointException(int kind)
{
    switch (kind) {
    case FPE_INTDIV: return {0xC0000094, "INT_DIVIDE_BY_ZERO"};
    case FPE_INTOVF: return {0xC0000095, "INT_OVERFLOW"};
    case FPE_FLTDIV: return {0xC000008E, "FLT_DIVIDE_BY_ZERO"};
    case FPE_FLTOVF: return {0xC0000091, "FLT_OVERFLOW"};
    case FPE_FLTUND: return {0xC0000093, "FLT_UNDERFLOW"};
    case FPE_FLTRES: return {0xC000008F, "FLT_INEXACT_RESULT"};
    case FPE_FLTINV: return {0xC0000090, "FLT_INVALID_OPERATION"};
    case FPE_FLTSUB: return {0xC000008C, "ARRAY_BOUNDS_EXCEEDED"};
    default: return {SIGFPE, "SIGFPE"};
    }
}

static Exception NameException(const siginfo_t& info, const mcontext_t& registers)
{
    // Around the stack pointer there is always memory, unless the stack has come to its end.
    const std::uint64_t distance = reinterpret_cast<std::uint64_t>(info.si_addr) - GetStackPointer(registers) + 0x10000;
    switch (info.si_signo) {
    case SIGSEGV:
        // Unsigned arithmetic makes one test of two: the address must be within 64 KiB of the
        // stack pointer on either side. A push 8 bytes below gives 0xFFF8 and counts; a null
        // pointer wraps to a huge number and does not. Codes of 0 or less belong to signals that
        // were sent, without a fault address.
        if (info.si_code > 0 && distance < 0x20000)
            return {0xC00000FD, "STACK_OVERFLOW"};
        return {0xC0000005, "ACCESS_VIOLATION"};
    case SIGBUS: return {0xC0000006, "IN_PAGE_ERROR"};
    case SIGILL: return {0xC000001D, "ILLEGAL_INSTRUCTION"};
    case SIGFPE: return FloatingPointException(info.si_code);
    default: return {static_cast<std::uint32_t>(info.si_signo), "SIGABRT"};
    }
}

// -- Modules ----------------------------------------------------------------------------------------------------------

// The module that contains an address, the number (from 1) of the segment, and the offset in it.
struct Place {
    std::uintptr_t address;
    const char* module = "";
    unsigned section = 0;
    std::uintptr_t offset = 0;
};

// Called for one loaded module after another until it returns 1. An address below a segment wraps
// to a huge offset, so one comparison tests both ends: with the module at 0x10000 and a segment at
// 0x2000, 0x12010 has offset 0x10, while 0x11FF0 fails.
static int FindInModule(dl_phdr_info* module, std::size_t, void* data)
{
    Place& place = *static_cast<Place*>(data);
    unsigned section = 0;
    for (int i = 0; i < module->dlpi_phnum; ++i) {
        const ElfW(Phdr)& part = module->dlpi_phdr[i];
        section += part.p_type == PT_LOAD;
        const std::uintptr_t offset = place.address - module->dlpi_addr - part.p_vaddr;
        if (part.p_type != PT_LOAD || offset >= part.p_memsz)
            continue;
        // The main program is listed with an empty name.
        place.module = module->dlpi_name[0] ? module->dlpi_name : executable;
        place.section = section;
        place.offset = offset;
        return 1;
    }
    return 0;
}

static Place Find(std::uintptr_t address)
{
    Place place{address};
    dl_iterate_phdr(FindInModule, &place);
    return place;
}

// -- Stack walk -------------------------------------------------------------------------------------------------------

struct Frame {
    std::uintptr_t address; // of the next instruction
    std::uintptr_t frame;
    bool isCall; // the instruction that counts is the one before
};

// An endless recursion has a hundred thousand frames: the first and the last tell the story.
struct Stack {
    // The first frames stay; later ones go round in `last` and overwrite the oldest: frame 50 goes
    // to slot 20, and frame 80 replaces it there. So the memory is fixed, however deep the
    // recursion.
    static constexpr std::size_t FIRST = 50, LAST = 30;
    std::uintptr_t top; // the address that was to be executed; what lies above it is our own
    bool reached = false;
    std::size_t count = 0;
    Frame first[FIRST], last[LAST];

    void Add(const Frame& frame)
    {
        (count < FIRST ? first[count] : last[count % LAST]) = frame;
        ++count;
    }
    const Frame& operator[](std::size_t i) const { return i < FIRST ? first[i] : last[i % LAST]; }
    // Of 100 frames, 0 to 49 and 70 to 99 are kept; up to 80 frames nothing is lost.
    bool IsKept(std::size_t i) const { return i < FIRST || i + LAST >= count; }
};

// The unwinder starts in the report's own functions, so frames are dropped until the one at `top`.
// `exact` is set where a signal broke in: there the address is the instruction itself, elsewhere
// the one after a call.
static _Unwind_Reason_Code AddFrame(_Unwind_Context* context, void* data)
{
    Stack& stack = *static_cast<Stack*>(data);
    int exact = 0;
    const std::uintptr_t address = _Unwind_GetIPInfo(context, &exact);
    stack.reached = stack.reached || (exact && address == stack.top);
    if (stack.reached && address)
        stack.Add({address, _Unwind_GetCFA(context), !exact});
    return _URC_NO_REASON;
}

// The result is static and grows during the walk, so the frames found before a crash or the time
// limit remain.
static const Stack& WalkStack(mcontext_t& registers)
{
    static Stack stack;
    stack.top = GetInstruction(registers);
    Try(10, [&] {
        // No module holds the address, but one holds the return address, as after a call through a
        // bad function pointer. The unwinder has no data for such a place, so the address is added
        // by hand and the walk starts in the caller.
        if (!Find(stack.top).section && Find(GetReturnAddress(registers)).section) {
            // A call to nowhere. The walk begins in the call: it reads the registers from the place that this changes.
            stack.Add({stack.top, GetStackPointer(registers), false});
            UndoCall(registers);
            stack.top = GetInstruction(registers);
        }
        _Unwind_Backtrace(AddFrame, &stack);
    });
    return stack;
}

template <class PrintFrame> static void PrintStack(const Stack& stack, PrintFrame print)
{
    // The gap is reported once, at the last frame left out: of 100 frames at number 69, as 100 -
    // 50 - 30 = 20.
    for (std::size_t i = 0; i < stack.count; ++i) {
        if (stack.IsKept(i))
            print(stack[i]);
        else if (stack.IsKept(i + 1))
            Print("... %zu frames ...\n", stack.count - Stack::FIRST - Stack::LAST);
    }
}

// -- Names ------------------------------------------------------------------------------------------------------------

// A readable name. That takes memory from a heap that may be broken, or locked for good: after the first failure names
// stay as the linker knows them.
static const char* Demangle(const char* name)
{
    static bool heapWorks = true;
    const char* readable = nullptr;
    // Only a crash or a timeout turns this off. A name that cannot be demangled gives null, and is
    // then used as it stands.
    if (heapWorks && std::strncmp(name, "_Z", 2) == 0)
        heapWorks = Try(2, [&] { readable = abi::__cxa_demangle(name, nullptr, nullptr, nullptr); }); // never freed
    return readable ? readable : name;
}

struct NamedFrame {
    const Frame& frame;
    const char* symbol = nullptr;
    std::uintptr_t symbolAddress = 0;
    bool hasLine = false;
};

static void IgnoreError(void*, const char*, int) {}

static void SetSymbol(void* data, std::uintptr_t, const char* name, std::uintptr_t address, std::uintptr_t)
{
    NamedFrame& named = *static_cast<NamedFrame*>(data);
    named.symbol = name;
    named.symbolAddress = address;
}

static void PrintName(const NamedFrame& named, const char* function, const char* source, int line)
{
    char place[512] = "Line Info Not Available";
    if (source)
        std::snprintf(place, sizeof place, "%s:%d", source, line);
    // Where a function finds parameters that did not fit into registers.
    std::uint64_t parameters[4] = {};
    // The frame may point to memory that cannot be read; the line is printed all the same, with
    // zeros.
    Try(1, [&] { std::memcpy(parameters, reinterpret_cast<const void*>(named.frame.frame), sizeof parameters); });
    const std::uintptr_t offset = named.symbolAddress ? named.frame.address - named.symbolAddress : 0;
    Print("%016lX  %016lX  %.400s+%lX (%s) (Possible Params: %lX %lX %lX %lX)\n", named.frame.address,
          named.frame.frame, Demangle(function), offset, place, parameters[0], parameters[1], parameters[2],
          parameters[3]);
}

// Called for each function that was inlined into this one, the innermost first, then for the function itself.
static int PrintLine(void* data, std::uintptr_t, const char* source, int line, const char* function)
{
    NamedFrame& named = *static_cast<NamedFrame*>(data);
    // Without a source line `hasLine` stays false, and `PrintWithNames` falls back to the symbol.
    // Returning 0 asks for the next function.
    if (!source || !(function || named.symbol))
        return 0;
    named.hasLine = true;
    PrintName(named, function ? function : named.symbol, source, line);
    return 0;
}

static void PrintWithNames(const Frame& frame)
{
    NamedFrame named{frame};
    // A return address may already belong to the next line, or to the next function after a call
    // that never returns. One byte back is inside the call.
    const std::uintptr_t instruction = frame.address - frame.isCall;
    const Place place = Find(instruction);
    // The symbol has to come first: `PrintLine` takes the address, and if need be the name, from
    // it.
    if (place.section)
        backtrace_syminfo(symbols, instruction, SetSymbol, IgnoreError, &named);
    if (place.section)
        backtrace_pcinfo(symbols, instruction, PrintLine, IgnoreError, &named);
    if (named.hasLine)
        return;
    if (named.symbol)
        return PrintName(named, named.symbol, nullptr, 0);
    Print("%016lX  %016lX  %04X:%016lX %s%s\n", frame.address, frame.frame, place.section, place.offset, place.module,
          place.section ? "" : " (No symbol info found)");
}

// -- The report -------------------------------------------------------------------------------------------------------

static void PrintPlainStack(const Stack& stack)
{
    Print("Couldn't initialize symbol reader, no symbol info available\n");
    Print("\nCall stack:\n%-16s  %-16s  %-21s  Module\n", "Address", "Frame", "Logical addr");
    PrintStack(stack, [](const Frame& frame) {
        const Place place = Find(frame.address);
        Print("%016lX  %016lX  %04X:%016lX %s\n", frame.address, frame.frame, place.section, place.offset,
              place.module);
    });
}

// Unlike ctime, ctime_r does not allocate once tzset has run: the crash may have left the heap locked.
static void PrintTime(const char* label, std::time_t time)
{
    char text[32];
    Print("%s: %s", label, ctime_r(&time, text));
}

static void WriteReport(const siginfo_t& info, ucontext_t& context)
{
    // Exception, fault address and registers come before `WalkStack`, which may change the
    // registers.
    const Exception exception = NameException(info, context.uc_mcontext);
    const Place place = Find(GetInstruction(context.uc_mcontext));
    Print("//=====================================================\n");
    PrintTime("Current Time", std::time(nullptr));
    Print("Exception code: %08X %s\n", exception.code, exception.name);
    Print("Fault address:  %016lX %02X:%016lX %s\n", place.address, place.section, place.offset, place.module);
    Print("\nRegisters:\n");
    PrintRegisters(context.uc_mcontext);

    struct stat status;
    if (place.section && stat(place.module, &status) == 0)
        PrintTime("\nApplication Timestamp", status.st_mtime);
    const Stack& stack = WalkStack(context.uc_mcontext);
    Print("Doing stack walk\n\nCall stack:\n%-16s  %-16s\n", "Address", "Frame");
    if (!symbols || !Try(20, [&] { PrintStack(stack, PrintWithNames); }))
        PrintPlainStack(stack);
    Print("\n");
}

// Runs in a forked process and gives it half a minute.
static void WriteInCopy(const siginfo_t& info, ucontext_t& context)
{
    // The copy has its own memory, so what it changes or breaks does not reach the crashed
    // process. `_Fork` runs no fork handlers, which might wait for a lock that the crash left
    // taken.
    const pid_t copy = _Fork();
    if (copy == 0) {
        sigset_t all;
        sigfillset(&all);
        // The copy inherits the mask of the running handler. While the signal is blocked, a second
        // crash of the same kind would kill the copy instead of reaching `Leave`.
        sigprocmask(SIG_UNBLOCK, &all, nullptr);
        for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGALRM})
            std::signal(signal, Leave);
        Try(30, [&] { WriteReport(info, context); });
        _exit(0);
    }
    // Polls every 10 ms, since `waitpid` has no time limit; round 3000 is half a minute. After the
    // kill it goes on until the copy is collected. If the fork failed, `copy` is -1 and nothing is
    // waited for.
    for (int i = 0; copy > 0 && waitpid(copy, nullptr, WNOHANG) == 0; ++i) {
        const timespec pause{0, 10000000};
        nanosleep(&pause, nullptr);
        if (i == 3000)
            kill(copy, SIGKILL);
    }
}

static void RestoreHandlers()
{
    for (std::size_t i = 0; i < std::size(SIGNALS); ++i)
        sigaction(SIGNALS[i], &previous[i], nullptr);
}

static void Handle(int signal, siginfo_t* info, void* context)
{
    static std::atomic_flag busy;
    while (busy.test_and_set())
        pause(); // another thread crashed too; the first one ends the process

    // Opened before the fork, so that the copy inherits it. Without a file there is no report, but
    // the signal is still passed on.
    file = open(fileName, O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666);
    if (file >= 0) {
        WriteInCopy(*info, *static_cast<ucontext_t*>(context));
        close(file);
    }

    // After this the instruction fails again, now for the handler that was there before. A signal that somebody sent
    // has to be sent again.
    RestoreHandlers();
    // Such a signal, from `abort` for example, has a code of 0 or less. It is blocked while this
    // handler runs, so `raise` takes effect on return.
    if (info->si_code <= 0)
        raise(signal);
}

// "game.exe" -> "game.RPT"; without an ending of at least three letters it is appended.
static void SetFileName()
{
    const std::string path = ExecutablePath();
    const std::size_t dot = path.rfind('.');
    // The dot must be in the last part of the path: "/opt/v1.2/game" has none there and becomes
    // "/opt/v1.2/game.RPT". The dot itself is counted, so ".exe" makes 4.
    const bool hasEnding = dot != path.npos && path.find('/', dot) == path.npos && path.size() - dot > 3;
    const std::string report = path.substr(0, hasEnding ? dot : path.size()) + ".RPT";
    std::snprintf(executable, sizeof executable, "%s", path.c_str());
    std::snprintf(fileName, sizeof fileName, "%s", report.c_str());
}

} // namespace crash_report

CrashReport::CrashReport()
{
    using namespace crash_report;
    tzset();
    SetFileName();
    // Needs `executable`, so it follows `SetFileName`. When it gives null, the stack is printed
    // without names.
    symbols = backtrace_create_state(executable, 0, IgnoreError, nullptr);

    ownStack = mmap(nullptr, STACK_SIZE, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    const stack_t stack{.ss_sp = ownStack, .ss_flags = 0, .ss_size = STACK_SIZE};
    // Set before the handlers, which ask for this stack with SA_ONSTACK. It holds for the calling
    // thread only, so the destructor has to run in the same thread.
    sigaltstack(&stack, &previousStack);

    struct sigaction action{};
    action.sa_sigaction = Handle;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (std::size_t i = 0; i < std::size(SIGNALS); ++i)
        sigaction(SIGNALS[i], &action, &previous[i]);
}

CrashReport::~CrashReport()
{
    using namespace crash_report;
    // The handlers go first, then the stack they run on, and its memory last, when nothing refers
    // to it.
    RestoreHandlers();
    sigaltstack(&previousStack, nullptr);
    munmap(ownStack, STACK_SIZE);
}

const char* CrashReport::FileName() { return crash_report::fileName; }

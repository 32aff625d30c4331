/*
 * Base fixture for the script tests. It starts one interpreter for each suite, in a folder of its
 * own, and gives the tests Run, which turns a piece of script into text to compare.
 */
#pragma once

#include "tests/platform/TestFolder.h"

#include "app/Modules.h"
#include "bindings/AllBindings.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "script/PyEmbed_Import.h"
#include "script/RKPythonModule.h"

#include <gtest/gtest.h>

#include <string>
#include <string_view>

// The interpreter with the framework's tables, in a game folder of its own.
class ScriptProgram : public testing::Test {
protected:
    // The order matters: the class tables and bindings are filled before the interpreter starts,
    // and App.py is on disk before App is imported.
    static void SetUpTestSuite()
    {
        folder = std::make_unique<TestFolder>();
        ASSERT_TRUE(EnterAllClasses());
        AddAllBindings();
        ASSERT_TRUE(CreateFolders("Scripts"));
        ASSERT_TRUE(ReplaceFile("Scripts/App.py", "import Appc\nAppc.FillApp(globals())\n"));
        RKPythonModule::Get().Initialize();
        ASSERT_TRUE(PyEmbed_ImportModule("App"));
        // The helper splits off the last statement if it is an expression, runs the rest and
        // returns the expression's value as text: "a = 1; a + 1" gives "2". Without such an
        // expression the answer is empty. It runs in the globals of __main__, so names last
        // between calls, and it catches BaseException, so even exit() comes back as text.
        ASSERT_TRUE(PyEmbed_RunString(R"(
import App, Appc, ast
def run(code):
    lines = ast.parse(code)
    last = lines.body.pop() if lines.body and isinstance(lines.body[-1], ast.Expr) else None
    try:
        exec(compile(lines, 'test', 'exec'), globals())
        return str(eval(compile(ast.Expression(last.value), 'test', 'eval'), globals())) if last else ''
    except BaseException as error:
        return str(error)
)"));
    }
    static void TearDownTestSuite()
    {
        // The interpreter ends while its folder still exists.
        RKPythonModule::Get().Terminate();
        folder.reset();
    }

    // Runs statements and returns the value of the last expression as text, or the error's.
    static std::string Run(const std::string& code)
    {
        // A "?" means that the helper itself gave no text, as distinct from a script error.
        return PyEmbed_CallFunction<std::string>("__main__", "run", code).value_or("?");
    }

    inline static std::unique_ptr<TestFolder> folder;
};

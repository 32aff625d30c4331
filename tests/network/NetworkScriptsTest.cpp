/*
 * Checks the network classes as scripts see them. Each row runs a piece of script and compares the
 * text of its last expression with the expected answer. The rows of one test share their
 * variables, so later rows build on earlier ones and cannot be reordered or run alone.
 */
#include "tests/script/ScriptProgram.h"

#include "network/RKNetwork.h"

namespace {

struct NetworkScripts : ScriptProgram {};

TEST_F(NetworkScripts, FillSendAndReadMessages)
{
    // GetData stops at the zero byte although the length stays 5, and a length of 99 is cut to the
    // 2 bytes there are. The nine-byte buffer still reads back as AB, because the message's own
    // length byte says 5. Splitting for 30 bytes leaves 30 - 7 = 23 in the first part and 24 in
    // the next.
    const struct {
        const char* code;
        const char* answer;
    } cases[] = {
        {"m = App.RKMessage()\nm.SetData('AB\\0CD', 5)\n(m.GetDataLength(), m.GetData(), m.GetBufferSpaceRequired())",
         "(5, 'AB', 8)"},
        {"m.SetData('A', 0)\n(m.GetDataLength(), m.GetData())", "(0, None)"},
        {"m.SetData('AB', 99)\nm.GetDataLength()", "2"},
        {"b = bytearray(9)\n(m.Serialize(b, 4), m.Serialize(b, 5), bytes(b))",
         "(0, 5, b'2\\x05\\x00AB\\x00\\x00\\x00\\x00')"},
        {"App.RKMessage_UnSerialize(bytes(b)).GetData()", "AB"},
        {"App.RKBootPlayerMessage_UnSerialize('cut')", "None"},
        {"(App.RKAckMessage().IsSystemMessage(), App.RKBootPlayerMessage().GetBootReason(), m.IsAggregate())",
         "(1, 0, 1)"},
        {"m.SetData('x' * 50, 50)\n[(p.GetDataLength(), p.GetMultiPartSequenceNumber()) for p in "
         "m.BreakUpMessage(None, 30)]",
         "[(23, 0), (24, 1), (3, 2)]"},
        // A handler that fails leaves its stream open; the next message is read all the same.
        {"a = App.RKMessage()\na.SetData('\\1', 1)\nc = App.RKMessage()\nc.SetData('\\2', 1)\n"
         "a.GetBufferStream().ReadChar()\nord(c.GetBufferStream().ReadChar())",
         "2"},
        // What has an owner is copied when it is handed over again.
        {"e = App.RKMessageEvent_Create()\nf = "
         "App.RKMessageEvent_Create()\ne.SetMessage(a)\nf.SetMessage(e.GetMessage())\n"
         "App.delete_RKMessage(a)\n(e.GetMessage().GetDataLength(), f.GetMessage().GetDataLength())",
         "(1, 1)"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(Run(test.code), test.answer) << test.code;
}

TEST_F(NetworkScripts, KeepPlayersAndGroupsInOrder)
{
    // Adding the same player twice has no effect, but two players with ID 5 both stay. Validate
    // drops 3, which is disconnected, and 4, which is not in the list. A group refused for its
    // duplicate name remains with the script and can be added later. SendRKMessage takes the
    // message even when it answers 4, so the next use of m is a type error.
    const struct {
        const char* code;
        const char* answer;
    } cases[] = {
        {"l = App.RKPlayerList()\nfor i in (5, 2, 5, 3):\n    p = App.RKNetPlayer()\n    p.SetNetID(i)\n    "
         "l.AddPlayer(p)\n    l.AddPlayer(p)\n"
         "[p.GetNetID() for p in l.GetPlayerList()]",
         "[2, 3, 5, 5]"},
        {"(l.GetPlayerAtIndex(-1), l.GetPlayerAtIndex(4), l.GetPlayer(7))", "(None, None, None)"},
        {"l.GetPlayer(2).Compare(l.GetPlayer(5))", "3"},
        {"l.GetPlayer(3).SetDisconnected(1)\ng = App.RKNetGroup()\nfor i in (2, 3, 4): g.AddPlayerToGroup(i)\n"
         "g.Validate(l)\n[g.IsPlayerInGroup(i) for i in (2, 3, 4)]",
         "[1, 0, 0]"},
        {"n = App.RKWinsockNetwork()\n(n.SetPortNumber(4999), n.SetPortNumber(49151), n.GetPortNumber(), "
         "n.SetPortNumber(4999, 0), n.GetPortNumber())",
         "(0, 0, 22101, 1, 4999)"},
        {"g.SetName('NoMe')\nh = g.Copy()\n(n.AddGroup(g), n.AddGroup(h), n.GetGroup('NoMe').IsPlayerInGroup(2), "
         "n.GetGroup('nome'))",
         "(1, 0, 1, None)"},
        {"n.DeleteGroup('NoMe')\n(n.GetGroup('NoMe'), n.AddGroup(h))", "(None, 1)"},
        {"m = App.RKMessage()\nm.SetData('x', 1)\n(n.SendRKMessageToGroup('NoMe', m), m.GetDataLength(), "
         "n.SendRKMessage(0, m), n.Disconnect())",
         "(4, 1, 4, 4)"},
        {"m.GetDataLength()", "Type error. Expected _p_RKMessage"},
        {"App.delete_RKWinsockNetwork(n)", "None"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(Run(test.code), test.answer) << test.code;
    // Holds only because the last row deletes the network the script created.
    EXPECT_TRUE(RKNetwork::GetAll().empty());
}

} // namespace

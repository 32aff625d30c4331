"""Short commands for the console."""
import App

g_iChat = App.NULL_ID # the chat object


def Chat(sAddress=None):
    """Opens a chat: with the host at that address, or as the host of others."""
    global g_iChat
    kOld = GetChat()
    if kOld:
        App.delete_ChatObjectClass(kOld)
    g_iChat = App.ChatObjectClass_Create(sAddress).GetObjID()


def Say(sText):
    """Tells everybody in the chat; 0 when there is nobody."""
    kChat = GetChat()
    return kChat.SendChatMessage(sText) if kChat else 0


def GetChat():
    return App.ChatObjectClass_Cast(App.RKObject_GetRKObjectPtr(g_iChat))

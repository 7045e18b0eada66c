/*
 * Handles chat notifications in the background, without a screen. runInlineChatTask picks the
 * operation, readAction checks the user and the chat, and the operation's text is then reported
 * through completeChatTask. Errors in an operation end up in runInlineChatTask, which reports the
 * action as failed and saves an unsent reply as a draft. Previews need only a stored user; the
 * other operations need a session token too.
 */
import { addToDraft } from '@/areas/chat/composer/draft';
import { dismissChatNotices } from '@/areas/chat/dismissNotices';
import { markGroupMessageDelivered } from '@/areas/groups/groupService';
import { markConversationMessagesRead } from '@/areas/messages/repositories/messagesRepository';
import { type Fields, fieldsOf, firstText } from '@/base/fields';
import { confirmDelivery } from '@/contract/pushes';
import { type ChatOperation, completeChatTask } from '@/platform/notifications/chatNotifications';
import { ask } from '@/server/ask';
import { pushText } from '@/server/pushFields';
import type { SessionUser } from '@/store/appStore';
import { openPreview } from '../preview';
import { readSignedInUser } from '../signedInUser';
import { isGroupChat, markChatRead, muteChat } from './chatActions';
import { chatRefOf } from './chatKey';
import { sendReply } from './inlineReply';
import type { ChatAction, NotifiedChat } from './notifiedChat.types';

/** Each returns the notification's new text, or null to leave it unchanged. */
const operations: Record<ChatOperation, (action: ChatAction) => Promise<string | null>> = {
  preview: readPreview,
  async chat_reply(action) {
    // If this throws, the reply goes into the draft. Errors after it are caught here for that
    // reason: otherwise a reply already sent would be kept as unsent.
    const text = await sendReply(action);
    // The reply has gone out: nothing of this may have it sent again.
    await markAnswered(action).catch((error) =>
      console.warn('[InlineChat] answered chat not marked as read', messageOf(error)),
    );
    return text;
  },
  async chat_acknowledge({ chat, push }) {
    await markChatRead(chat, pushText(push, 'deliveredMessage'));
    const { isGroup, reference, peer } = chat;
    // A group is read up to this message, a direct chat to its end.
    const until = isGroup ? Number(push.timestamp) : Infinity;
    await dismissChatNotices({ isGroup, uid: reference, ovUserId: peer }, until);
    // An empty text is still reported, unlike null, which would leave the notification as it was.
    return '';
  },
  async chat_mute({ chat }) {
    await muteChat(chat);
    return '';
  },
};

/** Another message may have come in while the person was writing. */
const markAnswered = ({ chat, push }: ChatAction) => {
  // Unlike markChatRead, this passes the message id for direct chats too, so both kinds are read
  // only up to the answered message.
  const answered = pushText(push, 'deliveredMessage');
  return chat.isGroup
    ? markChatRead(chat, answered)
    : markConversationMessagesRead(chat.reference, chat.me, answered);
};

const isOperation = (name: string): name is ChatOperation => Object.hasOwn(operations, name);

/**
 * Runs without a screen: decrypts a chat notification's preview or carries out its quick action.
 * Never fails, and reports the result once.
 */
export async function runInlineChatTask(payload: unknown): Promise<void> {
  const push = fieldsOf(payload);
  const operation = firstText(push, 'operation') || 'preview';
  const operationId = firstText(push, 'operationId');
  const isPreview = operation === 'preview';
  let isDone = false;
  // The text reported if the operation throws. For a preview it stays null, so a failure leaves
  // the notification alone.
  let text: string | null = isPreview ? null : 'Could not confirm action. Open the chat to check.';
  try {
    // Thrown inside the try so that an unknown action is reported as failed like any other.
    if (!isOperation(operation)) throw new Error('Unknown notification action');
    // isDone is set only after this has finished, so an error in reading the action also counts as
    // a failure.
    text = await operations[operation](await readAction(push, operationId, !isPreview));
    isDone = true;
  } catch (error) {
    console.warn('[InlineChat] operation failed', operation, messageOf(error));
    if (operation === 'chat_reply') await keepReply(push);
  }
  if (text === null) return;
  try {
    // A missing or unreadable id becomes 0.
    const notificationId = Number(push.notificationId) || 0;
    await completeChatTask(notificationId, operation, isDone, text);
  } catch (error) {
    console.warn('[InlineChat] notification could not be updated', messageOf(error));
  }
}

/** Puts a reply that could not be sent into the draft of its chat, so that nobody types it again. */
async function keepReply(push: Fields): Promise<void> {
  const text = firstText(push, 'reply');
  const peer = pushText(push, 'sender');
  const reference = pushText(push, 'conversationToRead');
  // Without the text or the chat there is nothing to keep, or nowhere to put it.
  if (!text || !peer || !reference) return;
  try {
    // Adding to the draft asks for no token, so a reply that failed for lack of a session can
    // still be kept. The user must still be the push's receiver, or the text would land in
    // somebody else's draft.
    const { ovUserId: me } = await restoreUser(push, false);
    // Relies on the push alone, without the lookup that readAction may make.
    const isGroup = pushText(push, 'group') !== '';
    await addToDraft(chatRefOf({ me, peer, reference, isGroup }), text);
  } catch (error) {
    console.warn('[InlineChat] reply could not be kept', messageOf(error));
  }
}

const messageOf = (error: unknown) => firstText(fieldsOf(error), 'message') || 'Unknown error';

async function restoreUser(push: Fields, needsToken: boolean): Promise<SessionUser> {
  const user = await readSignedInUser();
  // A push that names no receiver is accepted for whoever is signed in.
  const receiver = pushText(push, 'receiver');
  const isUsable =
    user?.ovUserId &&
    (!needsToken || user.apiSessionToken) &&
    (!receiver || receiver === user.ovUserId);
  if (!isUsable) throw new Error('Open Orvanta to restore your session');
  return user;
}

async function readAction(
  push: Fields,
  operationId: string,
  needsToken: boolean,
): Promise<ChatAction> {
  const user = await restoreUser(push, needsToken);
  const peer = pushText(push, 'sender');
  const reference = pushText(push, 'conversationToRead');
  if (!peer || !reference) throw new Error('Notification is missing chat information');
  // Only a missing version becomes 1. "0", "1.5" and "abc" give 0, 1.5 and NaN, which the check
  // below rejects.
  const keyVersion = Number(pushText(push, 'keyVersion') || 1);
  if (!Number.isInteger(keyVersion) || keyVersion < 1) {
    throw new Error('Invalid encryption key version');
  }
  // The server can only be asked with a session.
  const isGroup = pushText(push, 'group') !== '' || (needsToken && (await isGroupChat(reference)));
  const chat = { me: user.ovUserId, peer, reference, isGroup, keyVersion };
  return { push, operationId, chat };
}

async function readPreview({ push, chat }: ChatAction): Promise<string | null> {
  // Comes first, and catches its own errors, so neither step can stop the other.
  await acknowledge(push, chat);
  const cipherText = pushText(push, 'encryptedPreview');
  // An empty result becomes null, which keeps the notification's present text.
  return (cipherText && (await openPreview(chat, cipherText))) || null;
}

/** The delivery receipt doesn't depend on whether the preview can be decrypted. */
async function acknowledge(push: Fields, { me, isGroup }: NotifiedChat): Promise<void> {
  const messageId = pushText(push, 'deliveredMessage');
  const deliveryAckToken = firstText(push, 'deliveryAckToken');
  if (!messageId) return;
  try {
    // A group message is confirmed by its id alone; a direct one needs the token from the push and
    // is skipped without it.
    if (isGroup) await markGroupMessageDelivered(messageId);
    else if (deliveryAckToken) {
      await ask(confirmDelivery, { messageId, receiverUid: me, deliveryAckToken });
    }
  } catch (error) {
    const failed = isGroup ? 'group delivery failed' : 'delivery retry failed';
    console.warn(`[InlineChat] ${failed}`, messageOf(error));
  }
}

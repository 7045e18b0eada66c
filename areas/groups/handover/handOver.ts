/*
 * Hands past messages of a group from a phone that has them to a newcomer's phones, with the
 * server as a relay that holds them encrypted. The sending side picks the granted messages,
 * encrypts them once with a new key and seals that key for each of the recipient's phones. The
 * receiving side opens its envelope, checks the range again, stores the messages and only then
 * acknowledges the transfer. Both sides leave out what has been deleted, and share one task key,
 * so that a chat handles one transfer at a time.
 */
import { loadLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { deletedQuote, type MessageInput } from '@/areas/messages/records';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import {
  decryptGroupText,
  encryptGroupText,
  ensureDeviceCryptoIdentity,
  generateGroupKey,
  openGroupKey,
} from '@/base/crypto';
import { fieldsOf } from '@/base/fields';
import { listChangedMessages } from '@/contract/conversations';
import { runProcedure } from '@/server/runProcedure';
import { useAppStore } from '@/store/appStore';
import { registerThisPhone, sealFor } from '../envelopes';
import {
  acknowledgeHistoryTransfer,
  claimHistoryTransfer,
  uploadHistoryTransfer,
} from '../groupService';
import { loadGroupInfo } from '../info/loadGroupInfo';
import { refreshMembershipState } from '../info/membership';
import type { OpenGroup } from '../openGroup';
import type { HistoryTransfer, SourceHistoryTransfer } from '../records';
import {
  type HandedOnMessage,
  messagesToHandOn,
  rangeBetween,
  readHandedOn,
} from './historyPackage';

const messagesIn = (count: number, single: string, several: string) =>
  `${count} ${count === 1 ? single : several}`;

/** The key of the task: one transfer at a time in a chat. */
export const transferring = 'transfer';

/**
 * Transfers for which this phone has no messages. Reading a long conversation again for each check
 * would make the phone slow.
 */
const notHere = new Set<string>();

/**
 * Sends a newcomer the granted messages that this phone has. Without a press on the button nobody
 * is told how it went (`silent`).
 */
export async function provideHistory(
  group: OpenGroup,
  { session_id, approved_from_at, approved_to_at }: SourceHistoryTransfer,
  silent = false,
): Promise<void> {
  const title = 'History transfer';
  const say = silent ? () => {} : brovikAlertAlert;
  const range = rangeBetween(approved_from_at, approved_to_at);
  if (!range) {
    say(title, 'The approved history range is invalid.');
    return;
  }
  // Only silent checks are skipped. A press on the button reads the messages again, which may have
  // arrived since.
  if (silent && notHere.has(session_id)) return;
  const failure = 'Could not provide approved history.';
  const options = { key: transferring, failure, onFailure: (text: string) => say(title, text) };
  await group.tasks.run(options, async () => {
    // The range is applied first, then the server's list of deletions, since this phone may not
    // have heard of the latest ones.
    const messages = withoutDeleted(
      messagesToHandOn(
        await loadLocalMessages(group.me, group.conversationId),
        range,
        useAppStore.getState().user?.name ?? '',
      ),
      await deletedIn(group.conversationId),
    );
    if (!messages.length) {
      // Kept in memory only, so the next start of the app looks again.
      notHere.add(session_id);
      say(
        'History unavailable on this device',
        'This device does not possess messages inside the approved range. Another authorized participant device may still provide them.',
      );
      return;
    }
    // The success is told only after the upload and the reload of the group's info; an error in
    // either goes to onFailure instead.
    await upload(session_id, messages);
    await loadGroupInfo(group);
    const sent = messagesIn(
      messages.length,
      'locally-held message was',
      'locally-held messages were',
    );
    say(
      'History transferred securely',
      `${sent} encrypted specifically for the approved recipient. The temporary relay expires automatically.`,
    );
  });
}

async function upload(sessionId: string, messages: HandedOnMessage[]): Promise<void> {
  // Claims the transfer for this phone and learns the recipient's phones. Its key has to be
  // registered first, as the claim carries the id.
  const claim = await claimHistoryTransfer(sessionId, await registerThisPhone());
  const phones = claim.recipient_device_keys ?? [];
  if (!phones.length) throw new Error('The approved recipient has no active secure device key.');
  // A new key for each upload. With two phones there is one encrypted package and two envelopes,
  // each holding this key.
  const key = generateGroupKey();
  await uploadHistoryTransfer({
    sessionId,
    payloadCiphertext: encryptGroupText(JSON.stringify(messages), key),
    recipientEnvelopes: await sealFor(
      phones.map(({ device_key_id, ...phone }) => ({ id: device_key_id, ...phone })),
      key,
    ),
    messageCount: messages.length,
  });
}

/** The transfers whose failure the person was told. The next attempts fail silently. */
const reported = new Set<string>();

/** Stores the messages that another phone has sent, and has the server delete them. */
export async function receiveHistory(group: OpenGroup, sent: HistoryTransfer): Promise<void> {
  const title = 'Past conversation';
  // Keyed by transfer, so a failure of another transfer is still told.
  const onFailure = (text: string) => {
    if (reported.has(sent.session_id)) return;
    reported.add(sent.session_id);
    brovikAlertAlert(title, text);
  };
  const failure = 'Could not receive approved history.';
  await group.tasks.run({ key: transferring, failure, onFailure }, async () => {
    // The order protects the messages: the acknowledgement makes the server drop its copy, so they
    // have to be stored here before. If storing fails, the transfer stays open for another
    // attempt.
    const count = await store(group, sent);
    await acknowledgeHistoryTransfer(sent.session_id);
    await Promise.all([loadGroupInfo(group), refreshMembershipState(group)]);
    brovikAlertAlert(
      'Past conversation received',
      `${messagesIn(count, 'message was', 'messages were')} stored locally on this device. The temporary server relay copy has been destroyed.`,
    );
  });
}

/** Also of messages that were emptied for everybody. */
async function deletedIn(conversationId: string): Promise<ReadonlySet<string>> {
  // Without a starting time the answer isn't limited to recent changes. It spans several
  // conversations, so both lists are narrowed to this one.
  const { deleted, emptied } = await runProcedure(listChangedMessages, { p_since: null });
  const gone = emptied.filter(({ conversation }) => conversation === conversationId);
  return new Set([...(deleted[conversationId] ?? []), ...gone.flatMap(({ ids }) => ids)]);
}

/** Some may have been deleted elsewhere, which this phone or the package doesn't know yet. */
const withoutDeleted = <Message extends Pick<MessageInput, 'id' | 'replyTo'>>(
  messages: readonly Message[],
  deleted: ReadonlySet<string>,
): Message[] =>
  messages
    .filter(({ id = '' }) => !deleted.has(id))
    .map((message) =>
      message.replyTo && deleted.has(message.replyTo.id)
        ? { ...message, replyTo: { ...message.replyTo, text: deletedQuote } }
        : message,
    );

/**
 * Opens the package and stores what may be kept. Returns how many messages are new to this phone,
 * and throws before storing anything if there is no envelope or no message left.
 */
async function store({ me, conversationId }: OpenGroup, sent: HistoryTransfer): Promise<number> {
  const phone = await registerThisPhone();
  // There is one envelope per phone, and only the one sealed for this phone's key can be opened
  // with its private key.
  const envelope = sent.recipient_envelopes?.find(
    ({ recipient_device_key_id }) => recipient_device_key_id === phone,
  );
  if (!envelope) {
    throw new Error('This device was not provisioned for the approved history transfer.');
  }
  const { privateKey } = await ensureDeviceCryptoIdentity();
  const { encrypted_key, nonce, sender_public_key } = envelope;
  const key = openGroupKey(
    { encryptedKey: encrypted_key, nonce, senderPublicKey: sender_public_key },
    privateKey,
  );
  const json = decryptGroupText(sent.payload_ciphertext ?? '', key);
  // The range is applied here too, so that the package can't bring in more than was granted.
  const range = rangeBetween(sent.range_from_at, sent.range_to_at);
  // Nobody can replace what this phone has received from the authors themselves.
  const known = await loadLocalMessages(me, conversationId);
  // Messages from an earlier transfer are marked and don't count as own, so a later package may
  // replace them.
  const own = new Set(known.filter((one) => !fieldsOf(one).historyTransferred).map(({ id }) => id));
  const received = (range ? readHandedOn(json, range, conversationId) : []).filter(
    ({ id = '' }) => !own.has(id),
  );
  if (!received.length) {
    throw new Error(
      'The transferred package contains no messages inside the authorized history range.',
    );
  }
  // Asked again on this side, since something may have been deleted after the package was made.
  const messages = withoutDeleted(received, await deletedIn(conversationId));
  await upsertLocalMessages(me, conversationId, messages);
  // Taken from the list read before storing. If three messages are stored and one was known from
  // an earlier transfer, the count is 2.
  const before = new Set(known.map(({ id }) => id));
  return messages.filter(({ id = '' }) => !before.has(id)).length;
}

/*
 * Runs one open private discussion: loading, decrypting, reporting receipt, sending and closing.
 * Loading and sending both get the key through keyOf, so whichever succeeds first leaves it in
 * held for the later calls. Until the end is known, a load also asks whether the discussion was
 * closed, and the closed flag then makes send refuse. After a successful send the list is
 * refreshed, so a person's own text appears by the same path as everybody else's.
 */
import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { decryptGroupText, encryptGroupText } from '@/base/crypto';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { randomUuid } from '@/platform/security/random';
import { createList, type OpenableList } from '@/store/list';
import { createTasks } from '@/store/tasks';
import {
  closeGroupSeclusion,
  listMyGroupSeclusions,
  listSeclusionMessages,
  markSeclusionMessageDelivered,
  markSeclusionRead,
  sendSeclusionMessage,
} from '../groupService';
import type { SeclusionMessage } from '../records';
import { resolveSeclusionKey, type SeclusionKey } from './seclusionKey';

/**
 * A message ready to show: text is decrypted or a placeholder, and ts is in milliseconds.
 */
export interface ShownMessage {
  id: string;
  isOwn: boolean;
  text: string;
  ts: number;
}

/**
 * Both flags start false and are not set back once true.
 */
interface SeclusionState {
  keyReady: boolean;
  closed: boolean;
}

const title = 'Seclusion Discussion';
const loadInterval = 4000;

/** One open discussion. Its key lives only as long as this. */
export function openSeclusion(me: string, sessionId: string, group: string) {
  const store = createStore<SeclusionState>(() => ({
    keyReady: false,
    closed: false,
  }));
  let held: SeclusionKey | null = null;
  const tasks = createTasks();
  // Ids whose delivery the server has confirmed. An id enters after success, so a failed one still
  // counts as news.
  const delivered = new Set<string>();
  /** The server knows that the person has looked here, though nobody may have written yet. */
  let isSeen = false;
  /** The server may have it though its answer got lost: sent again, it keeps its id. */
  let unsent = { text: '', id: '' };

  async function keyOf(): Promise<SeclusionKey> {
    // Assigned after the await, so a failed attempt leaves held null and the next call tries
    // again.
    held ??= await resolveSeclusionKey(sessionId);
    store.setState({ keyReady: true });
    return held;
  }

  // A date that can't be parsed becomes the current time, which sorts the message among the
  // newest.
  function shown({ id, sender_user_id, encrypted_text, sent_at }: SeclusionMessage, key: string) {
    return {
      id,
      isOwn: sender_user_id === me,
      text: textOf(encrypted_text, key),
      ts: Date.parse(sent_at) || Date.now(),
    };
  }

  /** Newest first. */
  const messages: OpenableList<ShownMessage> = createList({
    failure: 'Unable to load this private discussion.',
    async load() {
      // The key comes first: without it the load fails before any messages are requested.
      const { key } = await keyOf();
      const [rows] = await Promise.all([listSeclusionMessages(sessionId, 100), findEnd()]);
      markReceived(rows);
      // Known messages are reused, which saves decrypting them every round and keeps a substituted
      // time from moving on with each load.
      const known = new Map(messages.store.getState().rows.map((message) => [message.id, message]));
      const all = rows.map((row) => known.get(row.id) ?? shown(row, key));
      return all.sort((one, other) => other.ts - one.ts);
    },
    watch: (onChange) => repeatInForeground(onChange, loadInterval),
  });

  /** Somebody else may have closed it. */
  async function findEnd(): Promise<void> {
    if (store.getState().closed) return;
    const all = await listMyGroupSeclusions(group);
    if (all.some((one) => one.session_id === sessionId && one.status === 'closed')) {
      store.setState({ closed: true });
    }
  }

  /** Tells the others once per message. A failed mark is sent with the next load. */
  function markReceived(rows: readonly SeclusionMessage[]): void {
    const news = rows.filter(
      ({ id, sender_user_id }) => sender_user_id !== me && !delivered.has(id),
    );
    // Until one read mark has succeeded, even an empty discussion goes on to send one. Afterwards
    // only news does.
    if (!news.length && isSeen) return;
    // Nobody waits for these marks, so a slow or failed one neither delays nor fails the load.
    for (const { id } of news) {
      markSeclusionMessageDelivered(id).then(
        () => delivered.add(id),
        () => {},
      );
    }
    markSeclusionRead(sessionId).then(
      () => {
        isSeen = true;
      },
      () => {},
    );
  }

  return {
    sessionId,
    store,
    tasks,
    messages,
    /** Returns whether the text was sent; otherwise the person was told why not. */
    async send(typed: string): Promise<boolean> {
      const text = typed.trim();
      // Blank text and a known end return false before a task starts.
      if (!text || store.getState().closed) return false;
      const failure = 'Could not send this message.';
      return tasks.run({ failure, alertTitle: title }, async () => {
        // If "Yes" fails and is sent again, the text matches and the id stays. Changed to "Yes!",
        // it gets a new id.
        if (unsent.text !== text) unsent = { text, id: `seclusion-${randomUuid()}` };
        const { key, version } = await keyOf();
        await sendSeclusionMessage({
          sessionId,
          clientMessageId: unsent.id,
          encryptedText: encryptGroupText(text, key),
          keyVersion: version,
          metadata: { private_branch: true },
        });
        // Cleared before the refresh, so the same words typed later count as a new message even if
        // reloading goes wrong.
        unsent = { text: '', id: '' };
        await messages.refresh();
      });
    },
    /** Ends the discussion for everybody in it. Asks first. */
    end() {
      const failure = 'Could not close this discussion.';
      const end = () =>
        tasks.run({ key: 'end', failure, alertTitle: title }, async () => {
          await closeGroupSeclusion(sessionId);
          // Set after the server has agreed; a failed request leaves the discussion open here.
          store.setState({ closed: true });
        });
      brovikAlertAlert(
        'Close Seclusion Discussion?',
        'The private branch will be closed. The ordinary Group continues normally and excluded members are not shown this branch.',
        [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Close discussion', style: 'destructive', onPress: () => void end() },
        ],
      );
    },
  };
}

export type Seclusion = ReturnType<typeof openSeclusion>;

/**
 * One message that can't be decrypted must not fail the whole load, so it gets a placeholder.
 */
function textOf(cipherText: string, key: string): string {
  try {
    return decryptGroupText(cipherText, key);
  } catch {
    return '[Encrypted message]';
  }
}

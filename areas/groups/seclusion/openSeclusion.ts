import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { repeatable } from '@/base/async';
import { decryptGroupText, encryptGroupText } from '@/base/crypto';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { randomUuid } from '@/platform/security/random';
import { reasonOf } from '@/server/requestErrors';
import {
  closeGroupSeclusion,
  listSeclusionMessages,
  markSeclusionMessageDelivered,
  markSeclusionRead,
  sendSeclusionMessage,
} from '../groupService';
import type { SeclusionMessage } from '../records';
import { resolveSeclusionKey, type SeclusionKey } from './seclusionKey';

export interface ShownMessage {
  id: string;
  isOwn: boolean;
  text: string;
  ts: number;
}

interface SeclusionState {
  /** Newest first. */
  messages: ShownMessage[];
  loading: boolean;
  sending: boolean;
  keyReady: boolean;
  closed: boolean;
}

const title = 'Seclusion Discussion';
const loadInterval = 4000;

/** One open discussion. Its key lives only as long as this. */
export function openSeclusion(me: string, sessionId: string) {
  const store = createStore<SeclusionState>(() => ({
    messages: [],
    loading: true,
    sending: false,
    keyReady: false,
    closed: false,
  }));
  let held: SeclusionKey | null = null;
  let isFollowed = false;
  /** The load repeats: each reason is told once. */
  const told = new Set<string>();
  const delivered = new Set<string>();
  /** The server may have it though its answer got lost: sent again, it keeps its id. */
  let unsent = { text: '', id: '' };

  async function keyOf(): Promise<SeclusionKey> {
    held ??= await resolveSeclusionKey(sessionId);
    store.setState({ keyReady: true });
    return held;
  }

  function shown({ id, sender_user_id, encrypted_text, sent_at }: SeclusionMessage, key: string) {
    return {
      id,
      isOwn: sender_user_id === me,
      text: textOf(encrypted_text, key),
      ts: Date.parse(sent_at) || Date.now(),
    };
  }

  const load = repeatable(async () => {
    try {
      const { key } = await keyOf();
      const rows = await listSeclusionMessages(sessionId, 100);
      if (!isFollowed) return;
      const known = new Map(store.getState().messages.map((message) => [message.id, message]));
      const messages = rows.map((row) => known.get(row.id) ?? shown(row, key));
      store.setState({ messages: messages.sort((one, other) => other.ts - one.ts) });
      markReceived(rows);
    } catch (error) {
      const text = reasonOf(error) || 'Unable to load this private discussion.';
      if (isFollowed && !told.has(text)) brovikAlertAlert(title, text);
      told.add(text);
    } finally {
      store.setState({ loading: false });
    }
  });

  /** Tells the others once per message. A failed mark is sent with the next load. */
  function markReceived(rows: readonly SeclusionMessage[]): void {
    const news = rows.filter(
      ({ id, sender_user_id }) => sender_user_id !== me && !delivered.has(id),
    );
    if (!news.length) return;
    for (const { id } of news) {
      markSeclusionMessageDelivered(id).then(
        () => delivered.add(id),
        () => {},
      );
    }
    markSeclusionRead(sessionId).catch(() => {});
  }

  return {
    store,
    /** Loads new messages until the returned function is called. */
    follow() {
      isFollowed = true;
      void load();
      const stopLoading = repeatInForeground(load, loadInterval);
      return () => {
        isFollowed = false;
        stopLoading();
      };
    },
    /** Returns whether the text was sent; otherwise the person was told why not. */
    async send(typed: string): Promise<boolean> {
      const text = typed.trim();
      const { sending, closed } = store.getState();
      if (!text || sending || closed) return false;
      store.setState({ sending: true });
      if (unsent.text !== text) unsent = { text, id: `seclusion-${randomUuid()}` };
      try {
        const { key, version } = await keyOf();
        await sendSeclusionMessage({
          sessionId,
          clientMessageId: unsent.id,
          encryptedText: encryptGroupText(text, key),
          keyVersion: version,
          metadata: { private_branch: true },
        });
        unsent = { text: '', id: '' };
        await load();
        return true;
      } catch (error) {
        brovikAlertAlert(title, reasonOf(error) || 'Could not send this message.');
        return false;
      } finally {
        store.setState({ sending: false });
      }
    },
    /** Ends the discussion for everybody in it. Asks first. */
    end() {
      const end = () =>
        closeGroupSeclusion(sessionId).then(
          () => store.setState({ closed: true }),
          (error) => brovikAlertAlert(title, reasonOf(error) || 'Could not close this discussion.'),
        );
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

function textOf(cipherText: string, key: string): string {
  try {
    return decryptGroupText(cipherText, key);
  } catch {
    return '[Encrypted message]';
  }
}

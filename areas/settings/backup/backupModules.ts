import {
  exportLocalCallHistory,
  loadLocalCallHistory,
  replaceLocalCallHistory,
  restoreLocalCallHistory,
} from '@/areas/calls/recent/recentCalls';
import { groupNamesOf, listRestoredGroups } from '@/areas/conversations/onPhone/groupNames';
import {
  deleteLocalConversationMessages,
  loadLocalMessages,
  restoreLocalMessages,
  saveLocalMessages,
} from '@/areas/messages/localMessages';
import type { MessageInput } from '@/areas/messages/records';
import { takeOver, tellMessagesRestored } from '@/areas/messages/restoredMessages';
import { messagesKey } from '@/areas/messages/storedKeys';
import { dedupeActiveLocalContacts } from '@/areas/people/contacts/contactRecords';
import {
  clearLocalContactDeleted,
  loadLocalContacts,
  updateLocalContacts,
} from '@/areas/people/contacts/localContacts';
import { getLocalTerminationCutoffs } from '@/areas/people/relationships/terminationCutoffs';
import { breather } from '@/base/async';
import { type Fields, isFields, textOf } from '@/base/fields';
import type { BackupCategory } from '@/base/storage/storedKey';
import { preferenceNames, preferencesOf, useAppStore } from '@/store/appStore';
import type { OnProgress } from './progress';

/** "merge" adds to what is on the phone, "replace" removes it. */
export type RestoreMode = 'merge' | 'replace';

interface PortableModule {
  key: BackupCategory;
  label: string;
  version: string;
  portableBackup: true;
  load(owner: string, onProgress?: OnProgress): Promise<readonly object[]>;
  count(owner: string): Promise<number>;
  restore(
    owner: string,
    items: readonly Fields[],
    mode: RestoreMode,
    onProgress?: OnProgress,
    /** Whose backup it is: perhaps the person's earlier account. */
    formerOwner?: string,
  ): Promise<void>;
}

/** The server has this data, and gives it to each phone of the person. */
interface OnlineModule {
  key: string;
  version: string;
  portableBackup: false;
}

export type BackupModule = PortableModule | OnlineModule;

export const contactsModule: PortableModule = {
  key: 'contacts',
  label: 'Contacts',
  version: '1.0',
  portableBackup: true,
  load: loadLocalContacts,
  count: async (owner) => (await loadLocalContacts(owner)).length,
  async restore(owner, items, mode) {
    const cutoffs = await getLocalTerminationCutoffs(owner);
    // People whom this person has left since the backup stay away.
    const restored = dedupeActiveLocalContacts(items).filter(
      ({ ovUserId, addedAt }) => !(addedAt <= (cutoffs.get(ovUserId) ?? 0)),
    );
    // The phone hides contacts that were deleted, also once they are back.
    for (const { ovUserId } of restored) await clearLocalContactDeleted(owner, ovUserId);
    await updateLocalContacts(owner, (current) =>
      mode === 'merge' ? [...current, ...restored] : restored,
    );
  },
};

/** One record. It goes through the running store, which also writes it to the phone. */
export const appPreferencesBackupModule: PortableModule = {
  key: 'appPreferences',
  label: 'App Preferences',
  version: '1.0',
  portableBackup: true,
  load: async () => [preferencesOf(useAppStore.getState())],
  count: async () => 1,
  async restore(_owner, [restored = {}], mode) {
    takePreferences(restored, mode === 'merge' ? undefined : useAppStore.getState());
  },
};

/** Keeps what the person has changed on this phone since the earlier state, or at all. */
export function takePreferences(
  restored: Fields,
  earlier: object = useAppStore.getInitialState(),
): void {
  const current = useAppStore.getState();
  const known: Fields = { ...earlier };
  const taken = preferenceNames.filter(
    (name) => typeof restored[name] === typeof current[name] && current[name] === known[name],
  );
  useAppStore.setState(Object.fromEntries(taken.map((name) => [name, restored[name]])));
}

export const callHistoryModule: PortableModule = {
  key: 'callHistory',
  label: 'Recent Calls',
  version: '3.0',
  portableBackup: true,
  load: exportLocalCallHistory,
  count: async (owner) => (await loadLocalCallHistory(owner)).length,
  async restore(owner, items, mode) {
    await (mode === 'merge' ? restoreLocalCallHistory : replaceLocalCallHistory)(owner, items);
  },
};

/** The phone that would have sent it may be lost. Failed messages can be sent again by hand. */
const withoutWaiting = (message: Fields): MessageInput =>
  message.status === 'sending' || message.status === 'queued'
    ? { ...message, status: 'failed' }
    : message;

/** One item per conversation. Only these take long enough to tell how far they are. */
const localMessages: PortableModule = {
  key: 'localMessages',
  label: 'Local Messages',
  version: '1.0',
  portableBackup: true,
  async load(owner, onProgress) {
    const items = [];
    const breathe = breather();
    const conversations = await messagesKey.idsAfter(owner);
    const groupNames = await groupNamesOf(owner);
    for (const conversation of conversations) {
      onProgress?.('Reading your messages', items.length / conversations.length);
      await breathe();
      const messages = await loadLocalMessages(owner, conversation);
      items.push({ conversation, groupName: groupNames.get(conversation), messages });
    }
    return items;
  },
  count: async (owner) => (await messagesKey.idsAfter(owner)).length,
  async restore(owner, items, mode, onProgress, formerOwner = owner) {
    const write = mode === 'merge' ? restoreLocalMessages : saveLocalMessages;
    const restored = new Set<string>();
    const groupNames = new Map<string, string>();
    const breathe = breather();
    for (const [index, item] of items.entries()) {
      onProgress?.('Restoring your messages', index / items.length);
      await breathe();
      const saved = textOf(item.conversation);
      if (!saved || !Array.isArray(item.messages)) continue;
      const sent = item.messages.filter(isFields).map(withoutWaiting);
      const { conversation, messages } = takeOver(owner, formerOwner, saved, sent);
      await write(owner, conversation, messages);
      restored.add(conversation);
      const groupName = textOf(item.groupName);
      if (groupName) groupNames.set(conversation, groupName);
    }
    await listRestoredGroups(owner, groupNames);
    for (const conversation of mode === 'merge' ? [] : await messagesKey.idsAfter(owner)) {
      if (!restored.has(conversation)) await deleteLocalConversationMessages(owner, conversation);
    }
    tellMessagesRestored(owner);
  },
};

/** All that a person has, in the order in which it is restored. */
export const backupModules: readonly BackupModule[] = [
  contactsModule,
  { key: 'receivedBusinessCards', version: '2.0', portableBackup: false },
  { key: 'followedBusinesses', version: '2.0', portableBackup: false },
  appPreferencesBackupModule,
  callHistoryModule,
  localMessages,
];

export const portableModules = backupModules.filter((module) => module.portableBackup);

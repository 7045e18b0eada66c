/*
 * Keeps one person's profile in a store and lets the visibility of its claims be changed. `load`
 * fetches the reply; `choosePrivacy` opens an alert whose buttons each start a task that saves the
 * choice and then loads again, so the store shows the server's state and not a local guess. Loads
 * guard themselves with `beginLoad`, while `close` reaches only the tasks.
 */
import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { latestOnly } from '@/base/async';
import { failureOf } from '@/base/failure';
import type { MirelClaim, Visibility } from '@/contract/biography/records';
import { createTasks } from '@/store/tasks';
import { loadMirelProfile, type MirelProfileReply, updateMirelClaimPrivacy } from '../service';

interface ProfileState {
  /** The last one stays while the profile loads again, and if that fails. */
  reply?: MirelProfileReply;
  /** Why there is nothing to show. Without either, the first answer is still to come. */
  problem: string;
}

const visibilities: [label: string, visibility: Visibility][] = [
  ['Public', 'public'],
  ['Orvanta Users', 'orvanta_users'],
  ['Contacts', 'contacts'],
  ['Private', 'private'],
];

/** The professional biography of one person, as the signed-in one may see it. */
export function createProfile(userId: string) {
  const store = createStore<ProfileState>(() => ({ problem: '' }));
  const tasks = createTasks();
  const beginLoad = latestOnly();

  async function load(): Promise<void> {
    // Taken before the request starts, since both outcomes below ask it before they touch the
    // store.
    const isCurrent = beginLoad();
    try {
      const reply = await loadMirelProfile(userId);
      if (isCurrent()) store.setState({ reply, problem: '' });
    } catch (error) {
      const { message } = failureOf(error, 'The professional story could not be loaded.');
      // `setState` merges, so an earlier `reply` stays beside the new `problem`.
      if (isCurrent()) store.setState({ problem: message });
    }
  }

  const changePrivacy = (claim: MirelClaim, visibility: Visibility) =>
    tasks.run(
      {
        key: claim.id,
        alertTitle: 'Who can see this?',
        failure: 'This could not be changed. The claim is as visible as before.',
      },
      async () => {
        await updateMirelClaimPrivacy(claim.id, visibility, claim.sensitive ?? false);
        // `load` handles its own request failure, so a reload that fails after a successful save
        // sets `problem` and does not report the change itself as failed.
        await load();
      },
    );

  return {
    store,
    load,
    close: tasks.close,

    choosePrivacy: (claim: MirelClaim): void =>
      brovikAlertAlert('Who can see this?', 'Choose visibility for this professional claim.', [
        ...visibilities.map(([text, visibility]) => ({
          text,
          onPress: () => void changePrivacy(claim, visibility),
        })),
        { text: 'Cancel', style: 'cancel' },
      ]),
  };
}

export type Profile = ReturnType<typeof createProfile>;

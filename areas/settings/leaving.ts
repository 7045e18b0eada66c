import { endSession, leaveAccount, signOut } from '@/areas/account/signIn/signOut';
import { countWaitingRecords } from '@/areas/brovik/waitingRecords';
import { endCall } from '@/areas/calls/engine/endCall';
import { callEngine } from '@/areas/calls/phone/phoneEngine';
import { countWaitingChanges } from '@/areas/chat/actions/changes';
import { countUnsent } from '@/areas/chat/sending/outbox';
import { clearStored } from '@/areas/storedKeys';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { withDeadline } from '@/base/async';
import { counted } from '@/base/inWords';
import { deleteAccount, openAffairs } from '@/contract/account';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import type { SettingsPage } from './settingsPage';

/** In milliseconds. Long enough to tell the other phone. */
const callTimeout = 3000;

/** The phone leaves the call at once. Only the server may need a moment to hear of it. */
async function endRunningCall(): Promise<void> {
  void endCall(callEngine);
  await withDeadline(callEngine.cleared, callTimeout, 'No answer').catch(() => {});
}

const waiting = [
  { count: countUnsent, one: 'message' },
  { count: countWaitingChanges, one: 'change to a message', several: 'changes to messages' },
  {
    count: countWaitingRecords,
    one: 'change in Brovik Manager',
    several: 'changes in Brovik Manager',
  },
];

/** What only this phone has, and sends after the next sign-in here. */
async function unsentWords(): Promise<string> {
  const me = useAppStore.getState().user?.ovUserId ?? '';
  const counts = await Promise.all(waiting.map(({ count }) => count(me).catch(() => 0)));
  const total = counts.reduce((sum, count) => sum + count, 0);
  if (!total) return '';
  const parts = waiting.flatMap(({ one, several }, index) => {
    const count = counts[index] ?? 0;
    return count ? counted(count, one, several) : [];
  });
  const [has, go] = total === 1 ? ['has', 'It goes'] : ['have', 'They go'];
  const text = parts.join(', ').replace(/, (?=[^,]*$)/, ' and ');
  return ` ${text} ${has} yet to be sent. ${go} out only when you sign in on this phone again.`;
}

/** While the person is being signed out, or asked. */
export const leavingTask = 'leave';

const signingOut = {
  key: leavingTask,
  failure: 'You could not be signed out. Please try again.',
  alertTitle: 'Sign Out',
};

export function handleLogout({ tasks }: SettingsPage): Promise<boolean> {
  const leave = async () => {
    await endRunningCall();
    await signOut();
  };
  return tasks.run(signingOut, async () => {
    const question = `Are you sure you want to sign out?${await unsentWords()}`;
    brovikAlertAlert('Sign Out', question, [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Sign Out',
        style: 'destructive',
        onPress: () => void tasks.run(signingOut, leave),
      },
    ]);
  });
}

const deletionFailure = {
  failure: 'Your open orders could not be looked up. Please try again.',
  alertTitle: 'Account Not Deleted',
};

/** Shows first what the deletion would end for others, or why it can't be done yet. */
export const askToDelete = ({ store, run }: SettingsPage): Promise<boolean> =>
  run(deletionFailure, async () => {
    try {
      const { affairs } = await ask(openAffairs);
      store.setState({ asked: 'delete', affairs });
    } catch (error) {
      const isUnknown = error instanceof ServerRefusal && error.code === 'AST_INVALID';
      if (!isUnknown || !store.getState().isDeletionSent) throw error;
      // The server has deleted the account, and only its answer got lost.
      await leaveAccount();
    }
  });

/** Nothing is removed from the phone before the server has agreed. */
export function handleDeleteAccount({ store, run, showMsg }: SettingsPage): Promise<boolean> {
  store.setState({ asked: null });
  const onFailure = (problem: string) => showMsg(`Failed to delete account: ${problem}`, 'error');
  return run({ failure: 'Please try again.', onFailure }, async () => {
    if (!sessionToken()) {
      throw new Error(
        'Your Orvanta session is missing. Sign in again before deleting your account.',
      );
    }
    await endRunningCall();
    store.setState({ isDeletionSent: true });
    await ask(deleteAccount, { confirm: true }, { failure: 'Account deletion failed' });
    await leaveAccount();
  });
}

/** Signs out, and lets the app look as it did at first. Everything else stays on the phone. */
export function handleDeviceReset({ store, tasks }: SettingsPage): Promise<boolean> {
  const onFailure = (problem: string) =>
    brovikAlertAlert('Reset incomplete', `No customer records were deleted. ${problem}`);
  return tasks.run({ key: leavingTask, failure: 'Please try again.', onFailure }, async () => {
    await endRunningCall();
    await clearStored('look');
    await endSession();
    await clearStored('session');
    await leaveAccount();
    store.setState({ asked: null });
  });
}

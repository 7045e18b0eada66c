import { clearStored } from '@/areas/storedKeys';
import { endServerSession } from '@/contract/account';
import { notifications } from '@/platform/notifications/notifications';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import { unsentSignOutsKey } from '../storedKeys';

const tokensIn = (text: string | null) => (text ?? '').split('\n').filter(Boolean);

/** Keeps the session in mind until the server has answered, whatever it said. */
async function sendSignOut(token: string): Promise<void> {
  try {
    await ask(endServerSession, {}, { token });
  } catch (error) {
    if (!(error instanceof ServerRefusal)) throw error;
    if (error.status >= 500) return;
  }
  await unsentSignOutsKey.change((unsent) =>
    tokensIn(unsent)
      .filter((other) => other !== token)
      .join('\n'),
  );
}

/** Tells the server that the person signs out. Without an answer, that is repeated later. */
export async function endSession(): Promise<void> {
  const token = sessionToken();
  if (!token) return;
  const remembered = unsentSignOutsKey.change((unsent) => [...tokensIn(unsent), token].join('\n'));
  await remembered.catch(() => {});
  await sendSignOut(token).catch(() => {});
}

/** Repeats the sign-outs that didn't reach the server. */
export async function sendUnsentSignOuts(): Promise<void> {
  for (const token of tokensIn(await unsentSignOutsKey.get())) await sendSignOut(token);
}

/** Whatever can't be removed must not keep the person signed in. */
export async function leaveAccount(): Promise<void> {
  await clearStored('session').catch(() => {});
  // Notifications may show messages to this person.
  await notifications.dismissAll().catch(() => {});
  useAppStore.getState().setUser(null);
}

/** Works offline, too. */
export async function signOut(): Promise<void> {
  await endSession();
  await leaveAccount();
}

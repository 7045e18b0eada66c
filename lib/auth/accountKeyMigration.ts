import { push } from '@/platform/push';
import { useAppStore } from '@/store/appStore';
import { getOrvantaDeviceContext } from '../device/deviceIdentity';
import { type AuthReply, askAuthService, textOf } from './authService';
import { forgetSavedSignIn } from './savedSignIn';

export interface AccountKeyCheck {
  userId: string;
  /** Empty for an account from before there were session tokens. */
  token: string;
  phone: string;
  isAdmitted: boolean;
  /** False as soon as the account, the network or recovery mode has changed. */
  isCurrent: () => boolean;
  actions: {
    leaveRecoveryMode(): void;
    /** Recovery ends with a session token that differs from this one. */
    enterRecoveryMode(tokenAtStart: string): void;
    /** The session counts no longer: the person has to verify the account again. */
    requireRecovery(): void;
  };
}

let checkedKey = '';

/** Lets the next check run although this session was checked before. */
export function forgetAccountKeyCheck(): void {
  checkedKey = '';
}

/**
 * Asks, once for each session, whether the account still has to get its key (MAK). A key that
 * comes is handed to the sign-in screen, which recovery mode opens.
 */
export async function checkAccountKeyMigration(check: AccountKeyCheck): Promise<void> {
  const { userId, token, isAdmitted } = check;
  if (!userId || (token && !isAdmitted)) return;
  const key = `${userId}:${token || 'legacy-bootstrap'}`;
  if (key === checkedKey) return;
  checkedKey = key;
  await (token ? askForStatus(check) : claimWithoutSession(check));
}

async function readDevice() {
  const device = await getOrvantaDeviceContext();
  return { ...device, deviceId: device.deviceId.trim() };
}

async function askForStatus(check: AccountKeyCheck): Promise<void> {
  const { token, isCurrent, actions } = check;
  try {
    const device = await readDevice();
    if (!device.deviceId) return;
    const { status, isOk, fields } = await askAuthService(
      '/auth/mak-migration-status',
      device,
      token,
    );
    if (!isCurrent()) return;
    if (status === 401 || status === 403) actions.requireRecovery();
    else if (!isOk) return;
    else if (fields.migrationRequired === true) await startMigration(check, device);
    else if (fields.nextStep === 'reauthenticate') actions.requireRecovery();
    else actions.leaveRecoveryMode();
  } catch (error) {
    console.warn('[MAK Migration] startup check failed', error);
  }
}

async function startMigration(check: AccountKeyCheck, device: object): Promise<void> {
  const reply = await askAuthService('/auth/migrate-existing-mak/start', device, check.token);
  if (!check.isCurrent()) return;
  if (reply.isOk && reply.fields.alreadyHasMak === true) return check.actions.leaveRecoveryMode();
  if (await handOver(check, reply)) return;
  const reason = reply.error || 'Unable to create MAK for this account';
  console.warn('[MAK Migration] direct issuance failed', reason);
}

/** The services know such an account by its phone and the place where its pushes arrive. */
async function claimWithoutSession(check: AccountKeyCheck): Promise<void> {
  const { userId, phone, isCurrent } = check;
  const fail = (reason: unknown) => {
    forgetAccountKeyCheck();
    console.warn('[MAK Migration] legacy bootstrap failed', reason);
  };
  try {
    const device = await readDevice();
    if (!device.deviceId) return;
    const pushToken = (await push.getToken().catch(() => null))?.trim();
    if (!pushToken) return forgetAccountKeyCheck();
    const body = { ...device, userId, phone, pushToken };
    const reply = await askAuthService('/auth/migrate-existing-mak/device-claim', body);
    if (!isCurrent() || (reply.isOk && reply.fields.alreadyHasMak === true)) return;
    if (!(await handOver(check, reply))) fail(reply.error || 'Unable to create MAK');
  } catch (error) {
    fail(error);
  }
}

/** False when the reply brings no key. */
async function handOver(
  { token, isCurrent, actions }: AccountKeyCheck,
  { isOk, fields }: AuthReply,
): Promise<boolean> {
  const verificationId = textOf(fields.verificationId);
  const mak = textOf(fields.mak);
  const makIssuanceToken = textOf(fields.makIssuanceToken);
  if (!isOk || !verificationId || !mak || !makIssuanceToken) return false;
  // What is left of an earlier sign-in would open in place of the key.
  await forgetSavedSignIn();
  if (!isCurrent()) return true;
  const journey = 'existing_user_mak_setup';
  useAppStore.getState().setLegacyMakUpgrade({ verificationId, mak, makIssuanceToken, journey });
  actions.enterRecoveryMode(token);
  return true;
}

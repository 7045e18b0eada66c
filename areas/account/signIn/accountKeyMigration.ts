import { type DeviceContext, getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { textOf } from '@/base/fields';
import * as paths from '@/contract/signIn';
import { push } from '@/platform/notifications/push';
import { useAppStore } from '@/store/appStore';
import { type AuthReply, askAuthService } from './authService';
import { upgradeJourney } from './journeys';
import { forgetSavedSignIn } from './savedSignIn';

export interface AccountKeyCheck {
  userId: string;
  /** "" for accounts from before there were session tokens. */
  token: string;
  phone: string;
  isAdmitted: boolean;
  /** False once the account, the network or recovery mode has changed. */
  isCurrent: () => boolean;
  actions: {
    leaveRecoveryMode(): void;
    /** Recovery ends with a session token that differs from this one. */
    enterRecoveryMode(tokenAtStart: string): void;
    /** The session is invalid: the person has to verify the account again. */
    requireRecovery(): void;
  };
}

let checkedKey = '';

export function forgetAccountKeyCheck(): void {
  checkedKey = '';
}

/**
 * Checks, once per session, whether the account still needs a key (MAK). A new key is passed to the
 * sign-in screen, which recovery mode opens.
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
    const { status, isOk, fields } = await askAuthService(paths.keyUpgradeStatus, device, token);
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

async function startMigration(check: AccountKeyCheck, device: DeviceContext): Promise<void> {
  const reply = await askAuthService(paths.startKeyUpgrade, device, check.token).catch(
    (error: unknown) => {
      // The server may have made a key although the reply was lost: let the next check ask again.
      forgetAccountKeyCheck();
      throw error;
    },
  );
  if (reply.isOk && reply.fields.alreadyHasMak === true) {
    if (check.isCurrent()) check.actions.leaveRecoveryMode();
    return;
  }
  if (await handOver(check, reply)) return;
  const reason = reply.error || 'Unable to create MAK for this account';
  console.warn('[MAK Migration] direct issuance failed', reason);
}

/** Without a session the server identifies the account by its phone number and push token. */
async function claimWithoutSession(check: AccountKeyCheck): Promise<void> {
  const { userId, phone } = check;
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
    const reply = await askAuthService(paths.claimKeyUpgrade, body);
    if (reply.isOk && reply.fields.alreadyHasMak === true) return;
    if (!(await handOver(check, reply))) fail(reply.error || 'Unable to create MAK');
  } catch (error) {
    fail(error);
  }
}

/** Unlike `isCurrent`, also true while offline or during a verification. */
function isStillSignedIn({ userId, token }: AccountKeyCheck): boolean {
  const { user } = useAppStore.getState();
  return user?.ovUserId.trim() === userId && (user.apiSessionToken?.trim() ?? '') === token;
}

/**
 * False without a key in the reply. A key is shown even if the state has changed meanwhile, as long
 * as the account is the same: the server may not send it again.
 */
async function handOver(check: AccountKeyCheck, { isOk, fields }: AuthReply): Promise<boolean> {
  const verificationId = textOf(fields.verificationId);
  const mak = textOf(fields.mak);
  const makIssuanceToken = textOf(fields.makIssuanceToken);
  if (!isOk || !verificationId || !mak || !makIssuanceToken) return false;
  // A saved sign-in would otherwise open instead of the key.
  await forgetSavedSignIn();
  if (!isStillSignedIn(check)) return true;
  useAppStore
    .getState()
    .setLegacyMakUpgrade({ verificationId, mak, makIssuanceToken, journey: upgradeJourney });
  check.actions.enterRecoveryMode(check.token);
  return true;
}

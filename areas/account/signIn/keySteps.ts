/*
 * Gets a person from a verified phone to a signed-in account by means of a 16-digit key.
 * evaluateMak stores the journey, continueMakJourney picks the next step by it, and the key is
 * then either typed or issued into the store and confirmed from there. These ways meet in
 * completeMakAndLogin, which stores the account. The inner functions throw, and the exported
 * actions run them in runTask with a fallback text. After a request, isCurrent() is asked before
 * the answer touches the state, so a late answer can't disturb a newer attempt.
 */
import { textOf } from '@/base/fields';
import * as paths from '@/contract/signIn';
import { useAppStore } from '@/store/appStore';
import { askAuthService, describeKeyRequest, failureOf, requireAuthReply } from './authService';
import { internationalNumber } from './countries';
import { journeyIdOf, upgradeJourney } from './journeys';
import { forgetSavedSignIn } from './savedSignIn';
import { readSignedIn, requireStoredAccount, storeSignedIn } from './sessionUser';
import { gotoPhase, type ProfileData, runTask, type SignIn } from './signIn';

/**
 * Throws instead of returning "", so that the requests built with it don't go out without a
 * verification.
 */
function requireVerificationId({ store }: SignIn): string {
  const { verificationId } = store.getState();
  if (verificationId) return verificationId;
  throw new Error('Verification session missing. Please verify your phone again.');
}

/** 1234-5678-… */
export const formatKey = (text: string): string =>
  text
    .replace(/\D/g, '')
    .slice(0, 16)
    .replace(/\d{4}(?=\d)/g, '$&-');

/**
 * Counts digits only, so hyphens don't matter: "1234-5678-9012-3456" is whole, and 15 or 17 digits
 * are not.
 */
export const isWholeKey = (key: string): boolean => key.replace(/\D/g, '').length === 16;

/** Asks the server how this person gets to an account. */
export const evaluateMak = (signIn: SignIn): Promise<void> =>
  runTask(signIn, 'key', 'MAK evaluation failed', async (isCurrent) => {
    const { verificationId } = signIn.store.getState();
    const reply = await requireAuthReply(
      paths.evaluateKey,
      { verificationId, ...(await describeKeyRequest()) },
      'MAK evaluation failed',
    );
    // The person may have given up this attempt meanwhile, and its journey must not steer the next
    // one.
    if (!isCurrent()) return;
    const journey = journeyIdOf(reply.journey);
    signIn.store.setState({ journey });
    // An upgrade needs no input, so its key is requested at once, within the same task. The
    // journey is stored before that: if the request fails, continueMakJourney can repeat it.
    if (journey === upgradeJourney) await requestMakIssuance(signIn, journey, null);
  });

/** The fields of a new key. The server forgets those before. */
function keyFields({ store }: SignIn, issuedKey: string, issuanceToken: string) {
  // Once true, replacesKey stays true. The first key finds issuedKey empty and leaves it false; a
  // second one finds the first still in the store and sets it. After a restart the key is gone, so
  // readSavedSignIn sets the flag instead.
  const before = store.getState();
  return { issuedKey, issuanceToken, replacesKey: before.replacesKey || before.issuedKey !== '' };
}

/**
 * Stores the new key together with its token, journey and profile, as confirmIssuedKey later has
 * to send all four back. Failures are thrown, so call it within a task.
 */
export async function requestMakIssuance(
  signIn: SignIn,
  journey: string,
  profileData: ProfileData | null,
): Promise<void> {
  // Taken before the first await, so that giving up while the device is being described counts
  // too.
  const isCurrent = signIn.watch();
  const verificationId = profileData?.verificationId || requireVerificationId(signIn);
  const request = { verificationId, journey, ...(await describeKeyRequest()), profileData };
  const reply = await askAuthService(paths.issueKey, request);
  if (!reply.isOk) {
    // A 404 with no text, or just "Not Found", says nothing about the person, so the service
    // itself counts as missing. A 404 with a reason of its own goes to failureOf like other
    // errors.
    const isMissing = reply.status === 404 && /^(not found)?$/i.test(reply.error.trim());
    throw isMissing
      ? new Error('Registration service is unavailable. Please try again.')
      : failureOf(reply, 'MAK issuance failed');
  }
  const issuedKey = textOf(reply.fields.mak);
  const issuanceToken = textOf(reply.fields.makIssuanceToken);
  // Refused here, as a key without its token could be shown but not confirmed afterwards.
  if (!issuedKey || !issuanceToken) {
    throw new Error('Orvanta did not return a valid generated MAK');
  }
  if (!isCurrent()) return;
  // A journey named in the answer wins over the requested one, and confirmIssuedKey completes with
  // the one stored here.
  gotoPhase(signIn, 'mak_issued', {
    ...keyFields(signIn, issuedKey, issuanceToken),
    issuedJourney: journeyIdOf(reply.fields.journey) || journey,
    issuedProfile: profileData,
    message: '',
    copyNotice: '',
  });
}

/** Signs in with the account's key. */
export async function completeMakAndLogin(
  signIn: SignIn,
  journey: string,
  profileData: ProfileData | null,
  { makOverride = '', makIssuanceToken = '' } = {},
): Promise<void> {
  const isCurrent = signIn.watch();
  // Read before any await: what is sent is the key as it was when the person confirmed, even if
  // the field changes meanwhile.
  const { typedKey, verificationPhone } = signIn.store.getState();
  const verificationId = profileData?.verificationId || requireVerificationId(signIn);
  // Check first: the server would create a second account.
  if (journey === 'new_registration') requireStoredAccount();
  // A key that was just issued or recovered comes in as makOverride. With the default "" the typed
  // key is sent.
  const reply = await requireAuthReply(
    paths.completeKey,
    {
      verificationId,
      journey,
      ...(await describeKeyRequest()),
      mak: makOverride || typedKey,
      makIssuanceToken,
      profileData,
    },
    'MAK completion failed',
  );
  if (!isCurrent()) return;
  const signedIn = readSignedIn(reply);
  // readSignedIn leaves the token empty unless the answer says authenticated: true, so a reply
  // that merely accepts the key ends here.
  if (!signedIn.token) {
    throw new Error('Registration is not complete. Please finish authentication.');
  }
  if (!signedIn.id) throw new Error('MAK completed but no user was returned');
  // The id is known only now. The phone's own account passes, and a different one throws before
  // anything is stored.
  requireStoredAccount(signedIn.id);
  const { name, phone } = profileData ?? {};
  // Name and phone from the profile win over those in the answer, but only when they have text: an
  // empty name spreads nothing and keeps the server's.
  const user = { ...signedIn.user, ...(name && { name }), ...(phone && { phone }) };
  storeSignedIn({ ...signedIn, user }, verificationPhone);
  useAppStore.getState().setLegacyMakUpgrade(null);
  // Comes last, so that a failure further up leaves the saved step for a restart.
  await forgetSavedSignIn();
}

/**
 * Ends in one of two steps: a manual review, which has no key, or a replacement key that
 * completeMakRecoveryFlow activates once the person confirms it.
 */
export async function startMakRecoveryFlow(
  signIn: SignIn,
  reason: 'forgot_mak' | 'identity_recovery',
): Promise<void> {
  const isCurrent = signIn.watch();
  const reply = await requireAuthReply(
    paths.startKeyRecovery,
    { verificationId: requireVerificationId(signIn), ...(await describeKeyRequest()), reason },
    'Unable to start MAK recovery',
  );
  if (!isCurrent()) return;
  const recoveryId = textOf(reply.recoveryId);
  // Either field may announce the review. This comes before the check of the key, which would
  // refuse such an answer for having none.
  if ([reply.recoveryPath, reply.nextStep].includes('manual_review')) {
    return gotoPhase(signIn, 'mak_recovery_manual', { recoveryId });
  }
  const issuedKey = textOf(reply.mak);
  const issuanceToken = textOf(reply.makIssuanceToken);
  if (!issuedKey || !issuanceToken || !recoveryId) {
    throw new Error('Orvanta did not return a valid MAK recovery package');
  }
  gotoPhase(signIn, 'mak_recovery_issued', {
    ...keyFields(signIn, issuedKey, issuanceToken),
    recoveryId,
  });
}

/** Activates the replacement key and signs in with it. */
export async function completeMakRecoveryFlow(signIn: SignIn): Promise<void> {
  const isCurrent = signIn.watch();
  const { verificationId, recoveryId, issuedKey, issuanceToken } = signIn.store.getState();
  if (!verificationId || !recoveryId || !issuedKey || !issuanceToken) {
    throw new Error('MAK recovery state is incomplete');
  }
  // The order matters: this request activates the replacement, and the login below then uses it
  // like a typed key. The issuance token goes with this request alone.
  await requireAuthReply(
    paths.completeKeyRecovery,
    {
      verificationId,
      recoveryId,
      ...(await describeKeyRequest()),
      mak: issuedKey,
      makIssuanceToken: issuanceToken,
    },
    'Unable to complete MAK recovery',
  );
  if (!isCurrent()) return;
  await completeMakAndLogin(signIn, 'welcome_back', null, { makOverride: issuedKey });
}

/**
 * Empties the field, so that a key typed in an earlier attempt isn't sent again.
 */
const enterKey = async (signIn: SignIn) => gotoPhase(signIn, 'mak_entry', { typedKey: '' });

/** The step that follows, by journey. */
const continueBy: Record<string, (signIn: SignIn) => Promise<void>> = {
  new_registration: async (signIn) => {
    // Before the person fills in a profile.
    requireStoredAccount();
    gotoPhase(signIn, 'profile');
  },
  [upgradeJourney]: (signIn) => requestMakIssuance(signIn, upgradeJourney, null),
  welcome_back: enterKey,
  new_device: enterKey,
  identity_recovery: (signIn) => startMakRecoveryFlow(signIn, 'identity_recovery'),
};

export async function continueMakJourney(signIn: SignIn): Promise<void> {
  const { journey } = signIn.store.getState();
  // Reported directly, as there is nothing to run yet.
  if (!journey) return signIn.store.setState({ keyError: 'MAK journey is not ready yet.' });
  await runTask(signIn, 'key', 'MAK completion failed', async () => {
    // The id comes from the server, so only own keys count: "constructor" must end in the error
    // below, not in a call of something inherited.
    const go = Object.hasOwn(continueBy, journey) ? continueBy[journey] : undefined;
    if (!go) throw new Error(`MAK journey "${journey}" is not implemented yet.`);
    await go(signIn);
  });
}

export const verifyTypedKey = (signIn: SignIn): Promise<void> =>
  runTask(signIn, 'key', 'MAK verification failed', () => {
    // The journey is unknown after a restart, but only returning people get here.
    const journey = signIn.store.getState().journey || 'welcome_back';
    // No override is passed, so the typed key is read from the store.
    return completeMakAndLogin(signIn, journey, null);
  });

export const recoverKey = (signIn: SignIn): Promise<void> =>
  runTask(signIn, 'key', 'Unable to start MAK recovery', () =>
    startMakRecoveryFlow(signIn, 'forgot_mak'),
  );

export const confirmRecoveredKey = (signIn: SignIn): Promise<void> =>
  runTask(signIn, 'key', 'Unable to complete MAK recovery', () => completeMakRecoveryFlow(signIn));

export const confirmIssuedKey = (signIn: SignIn): Promise<void> =>
  runTask(signIn, 'main', 'Could not activate MAK', () => {
    // The journey and profile were stored along with the key, so they fit it even if the form has
    // changed since.
    const { issuedKey, issuanceToken, issuedJourney, issuedProfile } = signIn.store.getState();
    return completeMakAndLogin(signIn, issuedJourney, issuedProfile, {
      makOverride: issuedKey,
      makIssuanceToken: issuanceToken,
    });
  });

/** Registers the person and gets a key. */
export async function handleProfile(signIn: SignIn): Promise<void> {
  const { store } = signIn;
  // One snapshot for the whole request, so that edits during it don't mix old and new values.
  const state = store.getState();
  const firstName = state.firstName.trim();
  const middleName = state.middleName.trim();
  const lastName = state.lastName.trim();
  if (!firstName) return store.setState({ message: 'Enter your first name' });
  if (!lastName) return store.setState({ message: 'Enter your last name' });
  await runTask(signIn, 'main', 'Failed to complete profile setup', async () => {
    // The filter drops an empty middle name: "Ada", "" and "Obi" give "Ada Obi" with a single
    // space.
    const name = [firstName, middleName, lastName].filter(Boolean).join(' ');
    try {
      // The typed referral code goes into referredBy, trimmed and in capitals: " ada-1" becomes
      // "ADA-1". The phone is the verified number, and the typed one is used only if that is
      // missing.
      await requestMakIssuance(signIn, 'new_registration', {
        verificationId: requireVerificationId(signIn),
        firstName,
        middleName,
        lastName,
        name,
        nameLower: name.toLowerCase(),
        phone: state.verificationPhone || internationalNumber(state.country, state.phone),
        referralCode: '',
        referredBy: state.referralCode.trim().toUpperCase(),
        status: 'online',
        verified: false,
      });
    } catch (error) {
      // Logged and thrown again, so that the task still learns of the failure.
      console.warn('[ProfileComplete]', error);
      throw error;
    }
  });
}

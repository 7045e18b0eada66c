/*
 * Sends the typed code to the server and picks the next step from the reply: the account key, the
 * profile, or storing the finished sign-in. The reply is ignored if the task is no longer current
 * by then.
 */
import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { textOf } from '@/base/fields';
import * as paths from '@/contract/signIn';
import { requireAuthReply } from './authService';
import { journeyIdOf } from './journeys';
import { readSignedIn, requireStoredAccount, storeSignedIn } from './sessionUser';
import { gotoPhase, runTask, type SignIn, showMessage } from './signIn';

export async function handleVerify(signIn: SignIn): Promise<void> {
  const { otp, verificationId, verificationPhone } = signIn.store.getState();
  if (otp.length < 6) return showMessage(signIn, 'Enter the 6-digit code');
  await runTask(signIn, 'main', 'Verification failed', async (isCurrent) => {
    const reply = await requireAuthReply(
      paths.verifyCode,
      { verificationId, otp, ...(await getOrvantaDeviceContext()) },
      'Verification failed',
    );
    if (!isCurrent()) return;
    if (reply.nextStep === 'mak') {
      // Fields missing from the reply keep their present values, while the typed key and its error
      // are cleared for the new step.
      return gotoPhase(signIn, 'mak', {
        verificationId: textOf(reply.verificationId) || verificationId,
        verificationPhone: textOf(reply.phone) || verificationPhone,
        journey: journeyIdOf(reply.makJourney),
        typedKey: '',
        keyError: '',
      });
    }
    const signedIn = readSignedIn(reply);
    if (!signedIn.token) {
      throw new Error('Identity verified. Please finish registration to continue.');
    }
    if (!signedIn.id) throw new Error('Verification succeeded but no user was returned');
    // Comes before both ways out, so that neither the profile step nor the stored sign-in is
    // reached if this throws.
    requireStoredAccount(signedIn.id);
    // A session without a person: the profile has yet to be filled in.
    if (!reply.user) return gotoPhase(signIn, 'profile');
    storeSignedIn(signedIn, verificationPhone);
  });
}

/*
 * Hands the number to call, or the code to send, over to the phone's own apps. It is copied before
 * the app opens, so that it can be pasted if that fails. Both come from the sign-in state, and
 * missing details or failures end up there as a message instead of reaching the caller.
 */
import { openDialer, openMessages } from '@/platform/links/phoneApps';
import { copyText } from '@/platform/touch/clipboard';
import { type SignIn, showMessage } from './signIn';

/**
 * Each outcome sets one of message and copyNotice and clears the other, so an old failure doesn't
 * stand beside a new success. An empty value changes neither.
 */
export async function copyToClipboard(
  { store }: SignIn,
  value: string,
  label = 'Value',
): Promise<void> {
  if (!value) return;
  try {
    await copyText(value);
    store.setState({ message: '', copyNotice: `${label} copied. Paste it where needed.` });
  } catch {
    const message = `Could not copy ${label.toLowerCase()}. Please copy manually.`;
    store.setState({ copyNotice: '', message });
  }
}

/** Copies the number first, for phones that can't open the dialer with it. */
export async function openCallDialer(signIn: SignIn): Promise<void> {
  const { targetNumber } = signIn.store.getState();
  if (!targetNumber) return showMessage(signIn, 'Registration number is not ready yet.');
  try {
    await copyText(targetNumber);
    await openDialer(targetNumber);
  } catch {
    showMessage(
      signIn,
      'Could not open the phone dialer. The registration number has been copied so you can paste it manually.',
    );
  }
}

const composerTexts = {
  rcs: {
    notReady: 'RCS verification details are not ready yet.',
    failed:
      "Could not open the phone's messaging app. The RCS verification code has been copied so you can paste it manually.",
  },
  sms: {
    notReady: 'SMS verification details are not ready yet.',
    failed:
      "Could not open the phone's SMS app. The verification code has been copied so you can paste it manually.",
  },
};

async function openComposer(signIn: SignIn, kind: 'rcs' | 'sms'): Promise<void> {
  const { method, challenge, targetNumber } = signIn.store.getState();
  // The stored challenge belongs to the method started last, so a code for SMS isn't offered to
  // the RCS composer.
  if (method !== kind || !challenge || !targetNumber) {
    return showMessage(signIn, composerTexts[kind].notReady);
  }
  try {
    await copyText(challenge);
    await openMessages(targetNumber, challenge);
  } catch {
    showMessage(signIn, composerTexts[kind].failed);
  }
}

export const openRcsComposer = (signIn: SignIn) => openComposer(signIn, 'rcs');
export const openSmsComposer = (signIn: SignIn) => openComposer(signIn, 'sms');

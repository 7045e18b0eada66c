import { fieldsOf, textOf } from '@/base/fields';
import { clearSession, restoreSession, saveSession } from '@/navigation/resumableFlow';
import { useAppStore } from '@/store/appStore';
import { countryOf } from './countries';
import { type SignInState, type SignInStep, signInSteps } from './signIn';

const flow = 'auth';

/** The fields that are saved for a restart: never codes, keys or tokens. */
export const savedFields = (state: SignInState) => ({
  phone: state.phone,
  verificationId: state.verificationId,
  verificationPhone: state.verificationPhone,
  targetNumber: state.targetNumber,
  firstName: state.firstName,
  middleName: state.middleName,
  lastName: state.lastName,
  referralCode: state.referralCode,
});

/** Never fails: at worst the next start begins with the first step. */
export function saveSignIn(state: SignInState): void {
  saveSession(flow, state.step, savedFields(state)).catch(() => {});
}

export const forgetSavedSignIn = (): Promise<void> => clearSession(flow).catch(() => {});

/** Keys aren't saved, so steps that show one go back to where it is requested. */
const stepAfterRestart: Partial<Record<SignInStep, SignInStep>> = {
  mak_issued: 'mak',
  mak_recovery_issued: 'mak',
};

/** Milliseconds until the number has to be verified again. */
const verificationLifetime = 60 * 60_000;

export async function readSavedSignIn(): Promise<Partial<SignInState> | null> {
  const saved = await restoreSession(flow);
  const step = signInSteps.find((name) => name === saved?.phase);
  if (!step) return null;
  if (useAppStore.getState().user && (step === 'landing' || step === 'profile')) return null;
  const data = fieldsOf(saved?.data);
  const text = (name: keyof ReturnType<typeof savedFields>) => textOf(data[name]);
  const phone = text('phone');
  const verificationPhone = text('verificationPhone');
  const country = countryOf(phone, verificationPhone);
  const isOver = Date.now() - (saved?.updatedAt ?? 0) > verificationLifetime && step !== 'landing';
  return {
    step: isOver ? 'phone' : (stepAfterRestart[step] ?? step),
    replacesKey: step in stepAfterRestart,
    ...(country && { country }),
    phone,
    verificationPhone,
    verificationId: text('verificationId'),
    targetNumber: text('targetNumber'),
    firstName: text('firstName'),
    middleName: text('middleName'),
    lastName: text('lastName'),
    referralCode: text('referralCode'),
  };
}

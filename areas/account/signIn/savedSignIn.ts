import { fieldsOf, textOf } from '@/base/fields';
import { clearSession, restoreSession, saveSession } from '@/navigation/resumableFlow';
import { useAppStore } from '@/store/appStore';
import { countryOf } from './countries';
import { type SignInState, type SignInStep, signInSteps } from './signIn';

const flow = 'auth';

/** What survives a restart. Codes, keys and tokens never do. */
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

/** Without it the next start begins at the beginning, which is all that is lost. */
export function saveSignIn(state: SignInState): void {
  saveSession(flow, state.step, savedFields(state)).catch(() => {});
}

export const forgetSavedSignIn = (): Promise<void> => clearSession(flow).catch(() => {});

/** The steps that show a key lead back to the one from which it can be had again. */
const stepAfterRestart: Partial<Record<SignInStep, SignInStep>> = {
  mak_issued: 'mak',
  mak_recovery_issued: 'mak',
};

/** After that, a number has to be proven anew. */
const verificationLife = 60 * 60_000;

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
  const isOver = Date.now() - (saved?.updatedAt ?? 0) > verificationLife && step !== 'landing';
  return {
    step: isOver ? 'phone' : (stepAfterRestart[step] ?? step),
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

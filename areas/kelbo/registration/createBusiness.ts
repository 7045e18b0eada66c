/*
 * Runs the short business application as a store with methods around it: the form, the step, the
 * Human Verification access and the problem to show. Opening it starts reading the kept draft, and
 * a subscription writes each later change of form or step back. The screen calls `check` when it
 * shows, `goOn` and `goBack` to move, and `submit` at the end. `submit` uses the access that
 * `check` has put into the store, and drops both drafts once the application has arrived.
 */
import { createStore } from 'zustand/vanilla';

import {
  getHumanVerificationAccess,
  type HumanVerificationAccess,
} from '@/areas/verification/access';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { latestOnly } from '@/base/async';
import { failureOf, PlainFailure } from '@/base/failure';
import { hasOnlineAccess } from '@/server/access';
import type { SentRequest } from '@/server/sendOnce';
import { samePerson } from '@/store/samePerson';
import { createTasks } from '@/store/tasks';
import { dropDraft, keepDraft, readDraft } from '@/store/useDraft';
import { type ApplicationForm, emptyApplication, submitApplication } from './application';

interface CreateBusinessState {
  /** From 0. */
  step: number;
  form: ApplicationForm;
  /** Null if it can't be known, undefined while it is being asked for. */
  access: HumanVerificationAccess | null | undefined;
  problem: string;
}

/**
 * Steps count from 0, so this is the fourth. `goOn` stops here: from 3 it sets 3 again.
 */
export const lastStep = 3;

const draft = 'business-application';
const stepDraft = 'business-application-step';

/** The short application, as the main app offers it. */
export function openCreateBusiness(userId: string) {
  const begin = latestOnly();
  const isSamePerson = samePerson();
  const tasks = createTasks();
  const store = createStore<CreateBusinessState>(() => ({
    step: 0,
    form: emptyApplication,
    access: undefined,
    problem: '',
  }));
  const tell = (problem: string) => store.setState({ problem });

  Promise.all([readDraft<ApplicationForm>(draft), readDraft<number>(stepDraft)]).then(
    ([form, step]) => {
      // Reading takes time, and the person may have begun to type by then. Each edit makes a new
      // form object, so a form that is no longer `emptyApplication` itself has been touched, and
      // the draft must not replace it.
      if (!form || store.getState().form !== emptyApplication) return;
      // The draft lies over the empty form, so a field the draft lacks still has its empty value.
      store.setState({ form: { ...emptyApplication, ...form }, step: step ?? 0 });
    },
    (error) => console.warn('[Kelbo] application not read', error),
  );
  // Compares by reference: telling a problem or setting the access leaves `form` and `step` as
  // they were, and writes nothing.
  const endKeeping = store.subscribe(({ form, step }, before) => {
    if (form !== before.form) keepDraft(draft, form);
    if (step !== before.step) keepDraft(stepDraft, step);
  });

  return {
    store,
    tasks,

    /** Without a connection, the app closes the form by itself. */
    close(): void {
      tasks.close();
      if (!isSamePerson() || hasOnlineAccess() || store.getState().form === emptyApplication)
        return;
      brovikAlertAlert(
        'You are offline',
        'Your business application is kept on this phone. Open “Create My Business” again once you are online: you go on at the same step.',
      );
    },

    /** Each time the screen shows: the person may come back from the verification. Returns what ends it. */
    check(): () => void {
      // A second check makes the first one outdated, and so does the returned function by calling
      // `begin` again. A late answer then can't overwrite the newer state.
      const isCurrent = begin();
      store.setState({ access: undefined });
      getHumanVerificationAccess()
        .then(
          (access) => ({ access, problem: '' }),
          (error) => ({
            access: null,
            problem: failureOf(error, 'Could not check Human Verification.').message,
          }),
        )
        .then((result) => {
          if (isCurrent()) store.setState(result);
        });
      return () => void begin();
    },

    goOn(): void {
      const { step, form } = store.getState();
      const isFilled = [form.legalName, form.category, form.description].every((text) =>
        text.trim(),
      );
      // Only the first step holds people back. Spaces alone don't count as filled in.
      if (step === 0 && !isFilled) tell('Complete the business information before continuing.');
      else store.setState({ step: Math.min(step + 1, lastStep), problem: '' });
    },

    goBack: () => store.setState(({ step }) => ({ step: Math.max(step - 1, 0) })),

    /** Returns whether the application has arrived. */
    submit: () =>
      tasks.run({ failure: 'Unable to submit the application.', onFailure: tell }, async () => {
        const { form, access } = store.getState();
        // Where it couldn't be checked, the application asks again.
        if (!userId || (access && !(access.case && access.allowed))) {
          throw new PlainFailure(
            'Complete Human Verification intake and obtain CC PoP approval or full HV before submitting a business application.',
          );
        }
        tell('');
        // Starts from the form as it is now, not from the one being sent, so nothing typed
        // meanwhile is lost. Through the subscription, `sent` also gets into the kept draft.
        const keep = (sent: SentRequest) =>
          store.setState((now) => ({ form: { ...now.form, sent } }));
        await submitApplication(
          userId,
          form,
          keep,
          'Valid Human Verification or active PoP required.',
        );
        // Keeping ends before the drafts are dropped, or a later change of the form would write
        // them again. A failed submission never gets here, so its drafts stay.
        endKeeping();
        dropDraft(draft);
        dropDraft(stepDraft);
      }),
  };
}

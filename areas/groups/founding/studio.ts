import { createStore } from 'zustand/vanilla';

import { randomLetters } from '@/base/randomLetters';
import { removeDraftFiles } from '@/store/draftFiles';
import { createTasks } from '@/store/tasks';
import { dropDraft, keepDraft, readDraft } from '@/store/useDraft';
import { type Expiry, usualExpiry } from '../invitations/expiry';

export type StudioStep = 'details' | 'members' | 'review';

export interface StudioState {
  step: StudioStep;
  name: string;
  purpose: string;
  /** Where the phone has the picture; "" without one. */
  photo: string;
  expiry: Expiry;
  /** In the order in which they were chosen. */
  invitees: readonly string[];
  error: string;
  /** What is being done right now. */
  progress: string;
  /** Repeated attempts carry the same one, so that they can't create a second group. */
  creationToken: string;
}

/** What was entered stays until the group is founded, whatever people look at meanwhile. */
const form = 'new-group';

const previousSteps: Partial<Record<StudioStep, StudioStep>> = {
  members: 'details',
  review: 'members',
};

/** A group in the making. */
export function openStudio(me: string) {
  const random = randomLetters(10);
  const store = createStore<StudioState>(() => ({
    step: 'details',
    name: '',
    purpose: '',
    photo: '',
    expiry: usualExpiry,
    invitees: [],
    error: '',
    progress: '',
    creationToken: `grp_${me}_${Date.now()}_${random}`,
  }));
  const unopened = store.getState();
  readDraft<StudioState>(form)
    .then((kept) => kept && store.getState() === unopened && store.setState(kept))
    .catch((error) => console.warn('[Groups] the unfinished group could not be read', error));
  const stopKeeping = store.subscribe((now) =>
    keepDraft(form, { ...now, error: '', progress: '' }),
  );
  /** An error disappears with the next change. */
  const change = (changed: Partial<StudioState>) => store.setState({ error: '', ...changed });
  return {
    me,
    store,
    /** The creation, until the group opens. */
    tasks: createTasks(),
    change,
    /** The group is there: the next one begins anew. */
    finish() {
      stopKeeping();
      dropDraft(form);
      removeDraftFiles([{ uri: store.getState().photo }]);
    },
    toggle(person: string) {
      const { invitees } = store.getState();
      const others = invitees.filter((id) => id !== person);
      change({ invitees: others.length < invitees.length ? others : [...invitees, person] });
    },
    /** False on the first step, where the way back closes the studio. */
    goBack(): boolean {
      const step = previousSteps[store.getState().step];
      if (step) change({ step });
      return step !== undefined;
    },
  };
}

export type Studio = ReturnType<typeof openStudio>;

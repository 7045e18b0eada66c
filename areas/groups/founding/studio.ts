import { createStore } from 'zustand/vanilla';

import { createTasks } from '@/store/tasks';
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
}

const previousSteps: Partial<Record<StudioStep, StudioStep>> = {
  members: 'details',
  review: 'members',
};

/** A group in the making. */
export function openStudio(me: string) {
  const store = createStore<StudioState>(() => ({
    step: 'details',
    name: '',
    purpose: '',
    photo: '',
    expiry: usualExpiry,
    invitees: [],
    error: '',
    progress: '',
  }));
  /** An error disappears with the next change. */
  const change = (changed: Partial<StudioState>) => store.setState({ error: '', ...changed });
  const random = Math.random().toString(36).slice(2, 12);
  return {
    me,
    store,
    /** The creation, until the group opens. */
    tasks: createTasks(),
    change,
    /** Repeated attempts carry the same one, so that they can't create a second group. */
    creationToken: `grp_${me}_${Date.now()}_${random}`,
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

import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { failureOf } from '@/base/failure';
import {
  clientRegistration,
  type KelboCrRegistration,
  registerAsClient,
} from '@/contract/kelbo/professionalProfile';
import { kelboRequest } from '../service/kelboService';

interface ProfileState {
  registration: KelboCrRegistration | null;
  isBusy: boolean;
  message: string;
  /** One profession a line, while they are being edited. */
  text: string;
  isEditing: boolean;
}

export const professionsIn = (text: string): string[] =>
  text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);

const done = {
  individual: 'Individual Client registration complete.',
  professional: 'Profession declaration saved.',
};

const load = () => kelboRequest(clientRegistration, {});

/** How somebody is registered for Clients & Relations. Only what was asked last counts. */
export function openProfessionalProfile(userId: string) {
  const begin = latestOnly();
  const store = createStore<ProfileState>(() => ({
    registration: null,
    isBusy: true,
    message: '',
    text: '',
    isEditing: false,
  }));

  async function refresh(): Promise<void> {
    const isCurrent = begin();
    store.setState({ isBusy: true, message: '' });
    let result: Partial<ProfileState>;
    try {
      result = { registration: userId ? await load() : null };
    } catch (error) {
      const { message } = failureOf(error, 'Could not check your Mirel status.');
      result = { registration: null, message };
    }
    if (isCurrent()) store.setState({ ...result, isBusy: false });
  }

  async function register(track: 'individual' | 'professional'): Promise<void> {
    const { isBusy, registration, text } = store.getState();
    if (isBusy || registration?.mirelStatus !== 'complete') return;
    const isCurrent = begin();
    store.setState({ isBusy: true, message: '' });
    let result: Partial<ProfileState>;
    try {
      const professions = track === 'professional' ? professionsIn(text) : [];
      const saved = await kelboRequest(registerAsClient, { track, professions });
      result = { registration: saved, isEditing: false, message: done[track] };
    } catch (error) {
      const { message } = failureOf(error, 'Could not save your C&R registration.');
      // It may have been saved all the same, or the biography has changed.
      result = { registration: await load().catch(() => null), message };
    }
    if (isCurrent()) store.setState({ ...result, isBusy: false });
  }

  return {
    store,
    refresh,
    register,
    edit: () =>
      store.setState(({ registration }) => ({
        isEditing: true,
        text: registration?.professions.join('\n') ?? '',
      })),
    /** Begins. Returns what ends it. */
    open(): () => void {
      void refresh();
      return () => void begin();
    },
  };
}

/*
 * Keeps one person's client registration in a small store and changes it through the Kelbo
 * service. Opening starts a refresh, which loads the registration; register then relies on what
 * was loaded and replaces it with what the server saved. Both go through the same tasks object,
 * and an answer reaches the store just while isCurrent() still holds.
 */
import { createStore } from 'zustand/vanilla';

import {
  clientRegistration,
  type KelboCrRegistration,
  registerAsClient,
} from '@/contract/kelbo/professionalProfile';
import { createTasks } from '@/store/tasks';
import { kelboRequest } from '../service/kelboService';

interface ProfileState {
  registration: KelboCrRegistration | null;
  message: string;
}

/**
 * Takes one profession per line and drops blank ones: "Tailor\r\n\n  Embroiderer " gives "Tailor"
 * and "Embroiderer". Duplicates and overlong names stay in.
 */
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

/** How somebody is registered for Clients & Relations. */
export function openProfessionalProfile(userId: string) {
  const store = createStore<ProfileState>(() => ({
    registration: null,
    message: '',
  }));

  const tasks = createTasks();
  const tell = (message: string) => store.setState({ message });

  async function refresh(): Promise<void> {
    const failure = 'Could not check your Mirel status.';
    const onFailure = (message: string) => store.setState({ registration: null, message });
    await tasks.run({ failure, onFailure }, async (isCurrent) => {
      tell('');
      const registration = userId ? await load() : null;
      if (isCurrent()) store.setState({ registration });
    });
  }

  /** As a professional with these professions, else as an individual. */
  async function register(professions: string[] = [], onSaved = () => {}): Promise<void> {
    const { registration } = store.getState();
    const track = professions.length ? 'professional' : 'individual';
    // Until a refresh has brought a registration with the status "complete", nothing is sent, no
    // message appears and onSaved isn't called.
    if (registration?.mirelStatus !== 'complete') return;
    const failure = 'Could not save your C&R registration.';
    await tasks.run({ failure, onFailure: tell }, async (isCurrent) => {
      tell('');
      try {
        const saved = await kelboRequest(registerAsClient, { track, professions });
        // Runs even when the task is no longer current, because the server has saved by then.
        onSaved();
        if (isCurrent()) store.setState({ registration: saved, message: done[track] });
      } catch (error) {
        // It may have been saved all the same, or the biography has changed.
        const known = await load().catch(() => null);
        if (isCurrent()) store.setState({ registration: known });
        throw error;
      }
    });
  }

  return {
    store,
    tasks,
    refresh,
    register,
    /** Begins. Returns what ends it. */
    open(): () => void {
      void refresh();
      return tasks.close;
    },
  };
}

import { createStore } from 'zustand/vanilla';

import type { PortraitReview } from '@/contract/portraits';
import { createTasks, type TaskOptions } from '@/store/tasks';
import type { OnProgress } from './backup/progress';
import { type ScreenColour, screenColours } from './screenColours';

export type SectionId =
  'profile' | 'general' | 'backupData' | 'technical' | 'cofra' | 'currency' | 'admin';

type MessageKind = 'info' | 'error';

interface SettingsState {
  section: SectionId | 'menu';
  colour: ScreenColour;
  /** Above the open section, for a moment. */
  message: string;
  messageKind: MessageKind;
  /** What long work is doing, and how much of that is done, if it is known. */
  progress: { step: string; percent?: number } | null;
  /** Which way out of the account has to be confirmed. */
  asked: 'delete' | 'wipe' | null;
  /** What the deletion of the account would end. */
  affairs: readonly string[];
  /** The server was asked to delete the account. Perhaps it has, without its answer arriving. */
  isDeletionSent: boolean;
  /** Of the newest portrait that the person has submitted. */
  portraitReview: PortraitReview | null;
  /** While the name is being changed. */
  typedName: string | null;
  /** What the office offers the person, and whether the person is on its staff. */
  hasStaffPosting: boolean;
  hasStaffCode: boolean;
  /** What Android allows the app during calls. */
  screensCalls: boolean;
  silencesPhone: boolean;
}

const messageTime = 3000;
/** In milliseconds. Shorter work shows no progress. */
const patience = 400;

/** What the sections of the open Settings share. It lives as long as the screen. */
export function createSettingsPage() {
  const store = createStore<SettingsState>(() => ({
    section: 'menu',
    colour: screenColours[0],
    message: '',
    messageKind: 'info',
    progress: null,
    asked: null,
    affairs: [],
    isDeletionSent: false,
    portraitReview: null,
    typedName: null,
    hasStaffPosting: false,
    hasStaffCode: false,
    screensCalls: false,
    silencesPhone: false,
  }));
  let messageTimer: ReturnType<typeof setTimeout> | undefined;
  const tasks = createTasks();

  function showMsg(message: string, messageKind: MessageKind = 'info') {
    clearTimeout(messageTimer);
    messageTimer = setTimeout(() => store.setState({ message: '' }), messageTime);
    store.setState({ message, messageKind });
  }

  return {
    store,
    select: (section: SettingsState['section']) => store.setState({ section }),
    showMsg,
    tasks,
    /** One task at a time, in whichever section. Says above it why it has failed, or in an alert. */
    run: (options: TaskOptions, task: () => Promise<unknown>): Promise<boolean> =>
      tasks.run(
        options.alertTitle
          ? options
          : { onFailure: (problem) => showMsg(problem, 'error'), ...options },
        task,
      ),
    /** Shows how far the task is, in whichever section. */
    async withProgress<Result>(task: (onProgress: OnProgress) => Promise<Result>) {
      let progress: SettingsState['progress'] = null;
      let isLong = false;
      const timer = setTimeout(() => {
        isLong = true;
        store.setState({ progress });
      }, patience);
      try {
        return await task((step, share) => {
          const percent = share === undefined ? undefined : Math.floor(share * 100);
          if (progress?.step === step && progress.percent === percent) return;
          progress = { step, percent };
          if (isLong) store.setState({ progress });
        });
      } finally {
        clearTimeout(timer);
        store.setState({ progress: null });
      }
    },
  };
}

export type SettingsPage = ReturnType<typeof createSettingsPage>;

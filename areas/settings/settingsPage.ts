import { createStore } from 'zustand/vanilla';

import type { PortraitReview } from '@/contract/portraits';
import { type ScreenColour, screenColours } from './screenColours';

export type SectionId =
  'profile' | 'general' | 'backupData' | 'technical' | 'cofra' | 'currency' | 'admin';

interface SettingsState {
  section: SectionId | 'menu';
  colour: ScreenColour;
  /** Above the open section, for a moment. */
  message: string;
  /** Something is being saved, in whichever section. */
  isBusy: boolean;
  /** Which way out of the account has to be confirmed. */
  asked: 'delete' | 'wipe' | null;
  /** The person is being signed out. */
  isLeaving: boolean;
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

/** What the sections of the open Settings share. It lives as long as the screen. */
export function createSettingsPage() {
  const store = createStore<SettingsState>(() => ({
    section: 'menu',
    colour: screenColours[0],
    message: '',
    isBusy: false,
    asked: null,
    isLeaving: false,
    portraitReview: null,
    typedName: null,
    hasStaffPosting: false,
    hasStaffCode: false,
    screensCalls: false,
    silencesPhone: false,
  }));
  const kept = new Map<() => unknown, unknown>();
  let messageTimer: ReturnType<typeof setTimeout> | undefined;

  return {
    store,
    select: (section: SettingsState['section']) => store.setState({ section }),
    showMsg(message: string) {
      clearTimeout(messageTimer);
      messageTimer = setTimeout(() => store.setState({ message: '' }), messageTime);
      store.setState({ message });
    },
    /** Marks Settings as busy meanwhile. */
    async whileBusy(task: () => Promise<void>) {
      store.setState({ isBusy: true });
      try {
        await task();
      } finally {
        store.setState({ isBusy: false });
      }
    },
    /**
     * What a section makes once and finds again when it is reopened, such as a store with what the
     * person has typed: `page.keep(createBackupCentre)`.
     */
    keep<Value>(create: () => Value): Value {
      if (!kept.has(create)) kept.set(create, create());
      return kept.get(create) as Value;
    },
  };
}

export type SettingsPage = ReturnType<typeof createSettingsPage>;

/*
 * Keeps one person's look for the workspace: the palettes, the defaults and a store that is loaded
 * from and saved to that person's storage entry. The store starts with the defaults, so screens
 * can draw before the read has ended; the read then replaces them with checked values. Each change
 * goes to the store first and is written afterwards, so a failed write costs only the saved copy.
 */
import { createStore } from 'zustand/vanilla';

import { type Fields, fieldsOf } from '@/base/fields';
import { workspacePreferencesKey } from '../storedKeys';

export interface KelboPalette {
  bg: string;
  panel: string;
  accent: string;
  text: string;
  muted: string;
  border: string;
}

export const kelboThemes = {
  'Executive Teal': {
    bg: '#061426',
    panel: '#102A41',
    accent: '#64FFDA',
    text: '#F5F9FC',
    muted: '#A6BACD',
    border: '#24455C',
  },
  'Professional Workspace': {
    bg: '#121D29',
    panel: '#223443',
    accent: '#98E6BB',
    text: '#FFFFFF',
    muted: '#BBCBD7',
    border: '#405360',
  },
  'Executive Gold': {
    bg: '#171720',
    panel: '#302A31',
    accent: '#E7B95A',
    text: '#FFF9E9',
    muted: '#C9BDB6',
    border: '#56465A',
  },
} satisfies Record<string, KelboPalette>;

export type KelboTheme = keyof typeof kelboThemes;

interface WorkspacePreferences {
  theme: KelboTheme;
  compact: boolean;
  layoutMode: 'cards' | 'list';
  /** What the home of Business & Networks shows. */
  dashboardVisibility: { businesses: boolean; directory: boolean; opportunities: boolean };
}

export const defaultPreferences: WorkspacePreferences = {
  theme: 'Executive Teal',
  compact: false,
  layoutMode: 'cards',
  dashboardVisibility: { businesses: true, directory: true, opportunities: true },
};

/**
 * Asks for own keys only, so a stored "toString" isn't taken for a theme.
 */
const isTheme = (value: unknown): value is KelboTheme =>
  typeof value === 'string' && Object.hasOwn(kelboThemes, value);

/** Takes each stored field only if it is a valid one. */
function readPreferences(stored: Fields): WorkspacePreferences {
  const { theme, compact, layoutMode } = stored;
  const visibility = fieldsOf(stored.dashboardVisibility);
  return {
    theme: isTheme(theme) ? theme : defaultPreferences.theme,
    compact: compact === true,
    layoutMode: layoutMode === 'list' ? 'list' : 'cards',
    dashboardVisibility: {
      businesses: visibility.businesses !== false,
      directory: visibility.directory !== false,
      opportunities: visibility.opportunities !== false,
    },
  };
}

/** The look that a person has chosen on this phone. */
export function openPreferences(userId: string) {
  const entry = workspacePreferencesKey.of(userId);
  const store = createStore<WorkspacePreferences>(() => defaultPreferences);
  // Set by the first change. A read that ends later is then dropped, or it would undo what the
  // person has just chosen.
  let isChanged = false;

  // Saves the whole state, not only the changed field, and handles its own failure: callers
  // needn't catch.
  const write = () =>
    entry.set({ ...store.getState() }).catch((error) => {
      console.warn('[Kelbo] Preferences could not be persisted:', error?.message);
    });

  async function read(): Promise<void> {
    const stored = await entry.get();
    if (!stored || isChanged) return;
    store.setState(readPreferences(stored));
    // Stores the checked values, so that an invalid field is replaced in the storage too.
    await write();
  }

  // What is stored stays after a failed read, until the person changes something.
  const isRead = read().catch((error) => console.warn('[Kelbo] preferences unreadable', error));

  return {
    store,
    isRead,
    // Merges only the top level: whoever changes one flag of `dashboardVisibility` has to pass all
    // three.
    change(change: Partial<WorkspacePreferences>): void {
      isChanged = true;
      store.setState(change);
      void write();
    },
  };
}

export type Preferences = ReturnType<typeof openPreferences>;

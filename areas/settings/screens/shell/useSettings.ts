/*
 * Creates what an open Settings screen shares, keeps its background work informed, and gives
 * sections access to the page. The page that `useSettingsPage` returns has to be provided through
 * the context, or `useSettings` throws.
 */
import { useIsFocused } from 'expo-router';
import { createContext, useContext, useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { runWork } from '@/areas/account/work/workItem';
import { isConsoleEligible, isSuperAdmin } from '@/areas/console/consoleAccess';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { createSettingsPage, type SettingsPage } from '../../settingsPage';
import { settingsWork } from '../../settingsWork';

export const Settings = createContext<SettingsPage | null>(null);

/** The open Settings, for its sections. */
export function useSettings(): SettingsPage {
  const page = useContext(Settings);
  if (!page) throw new Error('Sections of Settings can only be shown there.');
  return page;
}

/** Something is being saved, in whichever section. */
export const useIsBusy = (): boolean => useTaskOf(useSettings().tasks).isBusy;

/** Opens Settings, and runs its work until the screen is gone. */
export function useSettingsPage(): SettingsPage {
  // The initialiser runs for the first render only, so page and work stay the same objects until
  // the screen is gone.
  const [page] = useState(createSettingsPage);
  const [work] = useState(() => runWork(settingsWork));
  const user = useAppStore((state) => state.user);
  const section = useStore(page.store, (state) => state.section);
  const isFocused = useIsFocused();
  // Without a dependency list, this runs after each render, so the work gets the latest user,
  // focus and section.
  useEffect(() =>
    work.update({
      page,
      userId: user?.ovUserId ?? '',
      token: user?.apiSessionToken?.trim() ?? '',
      isFocused,
      section,
      isConsoleEligible: isConsoleEligible(user),
      isSuperAdmin: isSuperAdmin(user),
      isConsoleShown: isFocused && section === 'admin',
    }),
  );
  // React calls `stop` by itself, detached from `work`, so it can't rely on `this`.
  useEffect(() => work.stop, [work]);
  return page;
}

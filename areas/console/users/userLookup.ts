/*
 * Finds people for the staff, loads what the server knows of one of them and signs their devices
 * out. A search fills the page's userLookup store, and a single match is selected at once. For the
 * selected person openUserRecords then makes a set of lists, which belong to the caller until
 * close is called. Revoking a device takes that same set, so that it can reload the lists it has
 * changed.
 */
import { createStore } from 'zustand/vanilla';

import type { UserProfile } from '@/areas/account/profiles/userRecords';
import { searchUserProfiles } from '@/areas/account/profiles/usersRepository';
import { singleFlight } from '@/base/async';
import {
  revokeUserDevice,
  type UserDevice,
  userDevices,
  userDiagnostics,
  userSessions,
  userUsage,
} from '@/contract/userLookup';
import { ask } from '@/server/ask';
import { createList } from '@/store/list';
import { pageState } from '@/store/pageState';
import { createTasks } from '@/store/tasks';
import type { ConsolePage } from '../consolePage';
import { runAction } from '../runAction';

interface UserLookup {
  search: string;
  /** Null before the first search. */
  found: UserProfile[] | null;
  selected: UserProfile | null;
}

export const userLookup = pageState(() =>
  createStore<UserLookup>(() => ({ search: '', found: null, selected: null })),
);

export const searchTasks = pageState(createTasks);

export async function searchCommandCenterUsers(page: ConsolePage): Promise<void> {
  const lookup = userLookup(page);
  const { search } = lookup.getState();
  // Blank input is stopped here, before the earlier result is cleared, so what was found last
  // stays on screen.
  if (!search.trim()) {
    page.showMsg('Enter user name, phone number, or Orvanta user ID', 'error');
    return;
  }
  const onFailure = (problem: string) => page.showMsg(problem, 'error');
  await searchTasks(page).run({ failure: 'User search failed', onFailure }, async () => {
    // What is done below is done to the person who is found, never to the one of the search before.
    lookup.setState({ found: null, selected: null });
    // If this throws, found stays null, which reads as "not searched yet" and not as "nobody
    // found".
    const found = await searchUserProfiles(search);
    lookup.setState({ found });
    const [only] = found;
    // With several matches the staff must choose, through selectCommandCenterUser. With none, the
    // selection stays empty.
    if (only && found.length === 1) selectCommandCenterUser(page, only);
  });
}

export const selectCommandCenterUser = (page: ConsolePage, selected: UserProfile): void =>
  userLookup(page).setState({ selected });

/** What the server knows of one person. */
export function openUserRecords({ id }: UserProfile) {
  // Two of the lists come with one answer.
  const askUsage = singleFlight(() => ask(userUsage, { id }));
  // Shared by the two lists that depend on askUsage, as one failed request concerns them both.
  const usageFailure = 'Usage history lookup failed';
  const records = {
    devices: createList({
      failure: 'Device lookup failed',
      load: async () => (await ask(userDevices, { id })).devices,
    }),
    sessions: createList({
      failure: 'Session lookup failed',
      load: async () => (await ask(userSessions, { id })).sessions,
    }),
    usageSessions: createList({
      failure: usageFailure,
      load: async () => (await askUsage()).usageSessions,
    }),
    areas: createList({
      failure: usageFailure,
      load: async () => (await askUsage()).areaDurationBreakdown,
    }),
    diagnostics: createList({
      failure: 'Diagnostic lookup failed',
      load: async () => (await ask(userDiagnostics, { id })).diagnostics,
    }),
  };
  // The lists are opened as soon as they are made, and each gives back a function that ends it.
  const ends = Object.values(records).map((list) => list.open());
  return {
    id,
    ...records,
    // To be called when the person is no longer shown, because nothing else here ends the lists.
    close(): void {
      for (const end of ends) end();
    },
  };
}

/**
 * Derived from the function, so a list added there is known here without a second declaration.
 */
export type UserRecords = ReturnType<typeof openUserRecords>;

/** Signs the person out there. The device can only come back by a new sign-in. */
export async function revokeCommandCenterUserDevice(
  page: ConsolePage,
  { id, devices, sessions }: UserRecords,
  device: UserDevice,
): Promise<void> {
  const { device_id: deviceId, device_class: deviceClass, device_name: name } = device;
  // A device record without an id cannot be named to the server, so nothing is sent or logged.
  if (!deviceId) return;
  await runAction(page, {
    async write() {
      await ask(revokeUserDevice, { id, deviceId });
      // Must come after the revoking, or the lists would still show the device as active. Sessions
      // are included because they end with the device; the usage lists are left as they were.
      await Promise.all([devices.refresh(), sessions.refresh()]);
    },
    audit: {
      action: 'user_device_revoked',
      targetType: 'user_device',
      targetId: deviceId,
      summary: 'Revoked a device of an Orvanta user',
      metadata: { uid: id, deviceClass },
    },
    success: `${name || deviceClass || 'Device'} revoked. The ${deviceClass || 'device'} slot is available for replacement.`,
    failure: 'Device revoke failed',
  });
}

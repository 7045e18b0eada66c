import { createStore } from 'zustand/vanilla';

import type { UserProfile } from '@/areas/account/profiles/userRecords';
import { searchUserProfiles } from '@/areas/account/profiles/usersRepository';
import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import type { ApiPath } from '@/contract/api';
import {
  type AreaDuration,
  type DiagnosticRecord,
  revokeUserDevice,
  type UsageSession,
  type UserDevice,
  type UserSession,
  userDevices,
  userDiagnostics,
  userSessions,
  userUsage,
} from '@/contract/userLookup';
import { ask } from '@/server/ask';
import { reasonOf } from '@/server/requestErrors';
import { pageState } from '@/store/pageState';
import type { ConsolePage } from '../consolePage';
import { runAction } from '../runAction';

export type LoadState = 'loading' | 'ready' | 'failed';

/** What the server knows of the selected person. */
interface UserDetail {
  devices: UserDevice[];
  sessions: UserSession[];
  usageSessions: UsageSession[];
  areaDurationBreakdown: AreaDuration[];
  diagnostics: DiagnosticRecord[];
  /** Also while a device is being revoked. */
  devicesState: LoadState;
  sessionsState: LoadState;
  usageState: LoadState;
  diagnosticsState: LoadState;
}

interface UserLookup extends UserDetail {
  search: string;
  isSearching: boolean;
  /** Null before the first search. */
  found: UserProfile[] | null;
  selected: UserProfile | null;
}

const nothing: UserDetail = {
  devices: [],
  sessions: [],
  usageSessions: [],
  areaDurationBreakdown: [],
  diagnostics: [],
  devicesState: 'loading',
  sessionsState: 'loading',
  usageState: 'loading',
  diagnosticsState: 'loading',
};

export const userLookup = pageState(() =>
  createStore<UserLookup>(() => ({
    search: '',
    isSearching: false,
    found: null,
    selected: null,
    ...nothing,
  })),
);

export async function searchCommandCenterUsers(page: ConsolePage): Promise<void> {
  const lookup = userLookup(page);
  const { search, isSearching } = lookup.getState();
  if (isSearching) return;
  if (!search.trim()) {
    page.showMsg('Enter user name, phone number, or Orvanta user ID');
    return;
  }
  lookup.setState({ isSearching: true });
  try {
    const found = await searchUserProfiles(search);
    lookup.setState({ found });
    const [only] = found;
    if (only && found.length === 1) selectCommandCenterUser(page, only);
  } catch (error) {
    page.showMsg(sanitizeUserFacingError(reasonOf(error), 'User search failed'));
  }
  lookup.setState({ isSearching: false });
}

export function selectCommandCenterUser(page: ConsolePage, user: UserProfile): void {
  userLookup(page).setState({ selected: user, ...nothing });
  void loadCommandCenterUserDevices(page, user);
  void loadCommandCenterUserSessions(page, user);
  void loadCommandCenterUserUsage(page, user);
  void loadCommandCenterUserDiagnostics(page, user);
}

/** Loads these lists of a person. Does nothing to those of somebody else who is selected by then. */
const loader =
  <Lists extends Partial<UserDetail>>(
    path: ApiPath<{ id: string }, Lists>,
    names: (keyof Lists & keyof UserDetail)[],
    state: keyof UserDetail,
    failure: string,
  ) =>
  async (page: ConsolePage, { id }: UserProfile): Promise<void> => {
    const listsOf = (reply: Partial<Lists>) =>
      Object.fromEntries(
        names.map((name) => [name, Array.isArray(reply[name]) ? reply[name] : []]),
      );
    const lookup = userLookup(page);
    const show = (change: object) => {
      const isCurrent = lookup.getState().selected?.id === id;
      if (isCurrent) lookup.setState(change);
      return isCurrent;
    };
    if (!id || !show({ [state]: 'loading' })) return;
    try {
      show({ ...listsOf(await ask(path, { id }, { failure })), [state]: 'ready' });
    } catch (error) {
      if (show({ ...listsOf({}), [state]: 'failed' })) {
        page.showMsg(sanitizeUserFacingError(reasonOf(error), failure));
      }
    }
  };

export const loadCommandCenterUserDevices = loader(
  userDevices,
  ['devices'],
  'devicesState',
  'Device lookup failed',
);

export const loadCommandCenterUserSessions = loader(
  userSessions,
  ['sessions'],
  'sessionsState',
  'Session lookup failed',
);

export const loadCommandCenterUserUsage = loader(
  userUsage,
  ['usageSessions', 'areaDurationBreakdown'],
  'usageState',
  'Usage history lookup failed',
);

export const loadCommandCenterUserDiagnostics = loader(
  userDiagnostics,
  ['diagnostics'],
  'diagnosticsState',
  'Diagnostic lookup failed',
);

/** Signs the person out there. The device can only come back by a new sign-in. */
export async function revokeCommandCenterUserDevice(
  page: ConsolePage,
  device: UserDevice,
): Promise<void> {
  const lookup = userLookup(page);
  const { selected: user, devicesState } = lookup.getState();
  const { device_id: deviceId, device_class: deviceClass, device_name: name } = device;
  if (!user?.id || !deviceId || devicesState === 'loading') return;
  lookup.setState({ devicesState: 'loading' });
  let isRevoked = false;
  await runAction(page, {
    async write() {
      await ask(revokeUserDevice, { id: user.id, deviceId }, { failure: 'Device revoke failed' });
      isRevoked = true;
    },
    audit: {
      action: 'user_device_revoked',
      targetType: 'user_device',
      targetId: deviceId,
      summary: 'Revoked a device of an Orvanta user',
      metadata: { uid: user.id, deviceClass },
    },
    success: `${name || deviceClass || 'Device'} revoked. The ${deviceClass || 'device'} slot is available for replacement.`,
    failure: 'Device revoke failed',
  });
  if (isRevoked) {
    await Promise.all([
      loadCommandCenterUserDevices(page, user),
      loadCommandCenterUserSessions(page, user),
    ]);
  } else if (lookup.getState().selected === user) {
    lookup.setState({ devicesState: 'ready' });
  }
}

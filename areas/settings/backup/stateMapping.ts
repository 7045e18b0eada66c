import { loadDeletedLocalContactOvUserIds } from '@/areas/people/contacts/localContacts';
import { getLocalTerminationCutoffs } from '@/areas/people/relationships/terminationCutoffs';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import { type Fields, fieldsOf, isFields, isSame, textOf } from '@/base/fields';
import {
  changeStateMapping,
  getStateMapping,
  type StateChanges,
  type StateMapping,
  saveStateMapping,
} from '@/contract/stateMapping';
import { runProcedure } from '@/server/runProcedure';
import { useAppStore } from '@/store/appStore';
import { type CommonState, commonStateKey } from '../storedKeys';
import {
  appPreferencesBackupModule,
  callHistoryModule,
  contactsModule,
  takePreferences,
} from './backupModules';

const mappingVersion = 1;

type State = CommonState['state'];

async function readState(owner: string): Promise<State> {
  const state: State = {};
  for (const { key, load } of [contactsModule, appPreferencesBackupModule, callHistoryModule]) {
    state[key] = await load(owner);
  }
  return state;
}

/** Each look at the contacts leaves its time with all of them: that alone is no change. */
const withoutChecks = (state: State): State =>
  JSON.parse(
    JSON.stringify(state, (name, value) => (name === 'lifecycleCheckedAt' ? undefined : value)),
  );

const lackingIn = (others: readonly object[] = [], items: readonly object[] = []): object[] => {
  const known = new Set(others.map((item) => JSON.stringify(item)));
  return items.filter((item) => !known.has(JSON.stringify(item)));
};

const changesBetween = (before: State, after: State): StateChanges =>
  Object.fromEntries(
    Object.keys(after).map((part) => [
      part,
      {
        removed: lackingIn(after[part], before[part]),
        added: lackingIn(before[part], after[part]),
      },
    ]),
  );

/** Sends what has changed since this phone saved last, or all if another one has saved meanwhile. */
async function save(
  deviceId: string,
  state: State,
  common: CommonState | null,
  latest: StateMapping | null,
): Promise<string> {
  const isKnown = common?.savedAt && common.savedAt === latest?.saved_at;
  const changedAt = isKnown
    ? await runProcedure(changeStateMapping, {
        p_device_id: deviceId,
        p_known_at: common.savedAt ?? null,
        p_changes: changesBetween(common.state, state),
      })
    : null;
  if (changedAt) return changedAt;
  return runProcedure(saveStateMapping, {
    p_device_id: deviceId,
    p_package: state,
    p_mapping_version: mappingVersion,
  });
}

/** Adds what another phone has. What was changed or removed on this one stays so. */
async function takeOver(owner: string, other: State, earlier?: State): Promise<void> {
  const listOf = (key: string): Fields[] => (other[key] ?? []).filter(isFields);
  const removed = new Set([
    ...(await loadDeletedLocalContactOvUserIds(owner)),
    ...(await getLocalTerminationCutoffs(owner)).keys(),
  ]);
  const contacts = listOf('contacts').filter(({ ovUserId }) => !removed.has(textOf(ovUserId)));
  await contactsModule.restore(owner, contacts, 'merge');
  await callHistoryModule.restore(owner, listOf('callHistory'), 'merge');
  takePreferences(fieldsOf(listOf('appPreferences')[0]), earlier?.appPreferences?.[0]);
}

/** Keeps contacts, calls and preferences alike on the person's phones, and brings them to new ones. */
export async function synchronizeStateMapping(owner: string): Promise<void> {
  // Others may sign in meanwhile. Their account must not get this person's contacts.
  const isSignedIn = () => useAppStore.getState().user?.ovUserId === owner;
  if (!owner || !isSignedIn()) return;
  // If this fails nothing is saved: a new phone would replace the state that it has yet to get.
  const common = await commonStateKey.of(owner).get();
  const deviceId = await ensureOrvantaDeviceId();
  const latest = await runProcedure(getStateMapping, {
    p_device_id: deviceId,
    p_known_at: common?.takenAt ?? null,
  });
  if (!isSignedIn()) return;
  let takenAt = common?.takenAt;
  if (latest?.package) {
    await takeOver(owner, latest.package, common?.state);
    takenAt = latest.saved_at;
  }
  const state = withoutChecks(await readState(owner));
  if (!isSignedIn()) return;
  // Only own changes are saved. Otherwise two phones that differ would answer each other forever.
  const hasChanged = !common || !isSame(state, withoutChecks(common.state));
  const savedAt = hasChanged ? await save(deviceId, state, common, latest) : common.savedAt;
  if (hasChanged || takenAt !== common.takenAt) {
    await commonStateKey.of(owner).set({ state, takenAt, savedAt });
  }
}

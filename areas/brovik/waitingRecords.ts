import { fieldsOf } from '@/base/fields';
import { workspaceSnapshotKey } from './storedKeys';

/** How many changes the phone has yet to send, which needs an open workspace. */
export async function countWaitingRecords(me: string): Promise<number> {
  const kept = (slice: string) => workspaceSnapshotKey.of(me, slice).get();
  const { changes = [], refused = [] } = fieldsOf(await kept('unsent'));
  const { individualMeasurementSyncPending: isMeasured } = fieldsOf(await kept('ownMeasurements'));
  const records = [changes, refused].flat().filter((change) => fieldsOf(change).name);
  return records.length + (isMeasured ? 1 : 0);
}

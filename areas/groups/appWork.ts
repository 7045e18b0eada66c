import { repeat } from '@/areas/account/work/repeat';
import { perSession, type WorkItem } from '@/areas/account/work/workItem';
import { ensureOrvantaDeviceId } from '@/base/device/deviceIdentity';
import { recoverGroupAccountState } from './groupService';
import { groupRecoveryKey } from './storedKeys';

export const groupRecovery: WorkItem = {
  inputs: perSession,
  start({ userId }, isCurrent) {
    const store = async () => {
      const snapshot = await recoverGroupAccountState(await ensureOrvantaDeviceId());
      if (!isCurrent()) return;
      await groupRecoveryKey.of(userId).set(snapshot ?? {});
    };
    return repeat(store, '[GroupRecovery] authoritative recovery failed:');
  },
};

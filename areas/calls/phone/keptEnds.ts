import { application } from '@/platform/app/application';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { INTERRUPTED } from '../engine/callEnds';
import type { KeptEnd, KeptEnds } from '../engine/callEngine.types';
import { keptEndsKey } from '../storedKeys';

/** In ms. Another tab of a browser may be in the call, and keeps its end up to date. */
const longestSilence = 10_000;

const mayGoOn = ({ reason, endedAt }: KeptEnd): boolean =>
  // Only Android tells its version, and has no tabs.
  application.apiLevel === null && reason === INTERRUPTED && serverNow() - endedAt < longestSilence;

const owner = () => useAppStore.getState().user?.ovUserId ?? '';

/** The ends that the signed-in person's calls still need on the server. */
export const keptEnds: KeptEnds = {
  async set(callId, ends) {
    const entry = keptEndsKey.of(owner(), callId);
    await (ends.length ? entry.set(ends) : entry.remove()).catch((error) => {
      console.warn('[Calls] the end of a call is not kept over a restart:', error);
    });
  },
  async all() {
    const me = owner();
    const callIds = await keptEndsKey.idsAfter(me).catch(() => []);
    const kept = await Promise.all(
      callIds.map(async (callId) => ({
        callId,
        ends:
          (await keptEndsKey
            .of(me, callId)
            .get()
            .catch(() => null)) ?? [],
      })),
    );
    return kept.filter(({ ends }) => !ends.some(mayGoOn));
  },
};

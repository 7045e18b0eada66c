/*
 * Builds the call engine from this phone's clock, media rooms, server, device and store. The
 * engine is made once, when the module loads, while people sign in and out later. So its functions
 * read the signed-in person from the store at each use.
 */
import { LIVEKIT_URL } from '@/config/environment';
import { openMediaRoom } from '@/platform/calls/mediaRoom';
import { hasOnlineAccess } from '@/server/access';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { createCallEngine } from '../engine/callEngine';
import type { Clock } from '../engine/callEngine.types';
import { upsertLocalCallHistory } from '../recent/recentCalls';
import { callDevice } from './callDevice';
import { callServer } from './callServer';
import { contactName, withCallerName } from './contactNames';
import { keptEnds } from './keptEnds';

/**
 * Times come from the server's clock, to be comparable between phones, while waiting uses local
 * timers. Both timers return the function that cancels them.
 */
const clock: Clock = {
  now: serverNow,
  after(milliseconds, task) {
    const timer = setTimeout(task, milliseconds);
    return () => clearTimeout(timer);
  },
  every(milliseconds, task) {
    const timer = setInterval(task, milliseconds);
    return () => clearInterval(timer);
  },
};

/** This phone's only engine. */
export const callEngine = createCallEngine({
  clock,
  openRoom: (listener) => openMediaRoom(LIVEKIT_URL, listener),
  server: callServer,
  device: callDevice,
  keptEnds,
  // Null without a signed-in person or without online access.
  me() {
    const { user } = useAppStore.getState();
    if (!user || !hasOnlineAccess()) return null;
    return { ovUserId: user.ovUserId, name: user.name, avatar: user.avatar, phone: user.phone };
  },
  nameOf: contactName,
  // The contact's own name is put in before the call reaches the store.
  ring: (call) => useAppStore.getState().setIncomingCall(withCallerName(call)),
  remember(call) {
    const owner = useAppStore.getState().user?.ovUserId ?? '';
    // Not awaited: a failed history entry is only logged.
    upsertLocalCallHistory(owner, [call]).catch((error) => {
      console.warn('[LiveKitCall] local Recent write failed', call.callId, error);
    });
  },
});

import { DeviceWebSocket } from '@/platform/network/webSocket';
import { useAppStore } from '@/store/appStore';
import { sessionToken } from '../session/headers';

const openSockets = new Set<SessionSocket>();

/** Carries the session in its address, since a socket can't send headers from a browser. */
export class SessionSocket extends DeviceWebSocket {
  constructor(address: string | URL, protocols?: string | string[]) {
    const url = new URL(address);
    const token = sessionToken();
    if (token) url.searchParams.set('session', token);
    super(url.toString(), protocols);
    openSockets.add(this);
    this.addEventListener('close', () => openSockets.delete(this));
  }
}

// The client library connects again by itself and joins its channels anew, as the new session.
useAppStore.subscribe((state, before) => {
  if (state.user?.apiSessionToken === before.user?.apiSessionToken) return;
  for (const socket of openSockets) socket.close();
});

import { DeviceWebSocket } from '@/platform/network/webSocket';
import { useAppStore } from '@/store/appStore';
import { sessionToken } from './sessionToken';

const openSockets = new Set<SessionSocket>();

/**
 * Says first of all whose session it is, since a socket can't send headers from a browser. In the
 * address the token would end up in the logs of servers.
 */
export class SessionSocket extends DeviceWebSocket {
  constructor(address: string | URL, protocols?: string | string[]) {
    super(address, protocols);
    openSockets.add(this);
    this.addEventListener('open', () => {
      const token = sessionToken();
      if (token) this.send(JSON.stringify([null, null, 'phoenix', 'session', { token }]));
    });
    this.addEventListener('close', () => openSockets.delete(this));
  }
}

// The client library connects again by itself and joins its channels anew, as the new session.
useAppStore.subscribe((state, before) => {
  if (state.user?.apiSessionToken === before.user?.apiSessionToken) return;
  for (const socket of openSockets) socket.close();
});

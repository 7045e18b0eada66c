import { DeviceWebSocket } from '@/platform/network/webSocket';
import { useAppStore } from '@/store/appStore';
import { sessionToken } from './headers';

const openSockets = new Set<SessionSocket>();

/**
 * Sends the session in its first message: browsers can't set a socket's headers, and in the address
 * the token would end up in server logs.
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

// The client library then reconnects and rejoins its channels with the new session.
useAppStore.subscribe((state, before) => {
  if (state.user?.apiSessionToken === before.user?.apiSessionToken) return;
  for (const socket of openSockets) socket.close();
});

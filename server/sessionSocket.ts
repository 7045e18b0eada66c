import { DeviceWebSocket } from '@/platform/network/webSocket';
import { useAppStore } from '@/store/appStore';
import { sessionToken } from './sessionToken';

const openSockets = new Set<SessionSocket>();

/** In ms. A line can be up and carry nothing, and the client library would wait for it without an end. */
const longestOpening = 15_000;

/**
 * Says first of all whose session it is, since a socket can't send headers from a browser. In the
 * address the token would end up in the logs of servers.
 */
export class SessionSocket extends DeviceWebSocket {
  private hasGivenUp = false;

  constructor(address: string | URL, protocols?: string | string[]) {
    super(address, protocols);
    openSockets.add(this);
    const timer = setTimeout(() => this.giveUp(), longestOpening);
    this.addEventListener('open', () => {
      clearTimeout(timer);
      if (this.hasGivenUp) return this.close();
      const token = sessionToken();
      if (token) this.send(JSON.stringify([null, null, 'phoenix', 'session', { token }]));
    });
    this.addEventListener('close', () => {
      clearTimeout(timer);
      openSockets.delete(this);
    });
  }

  /** Android neither closes a socket that is still opening nor tells of it. */
  private giveUp(): void {
    const { onclose } = this;
    this.hasGivenUp = true;
    this.onclose = null;
    // Or the client library would take a late opening for a connection, and not try again.
    this.onopen = null;
    this.close();
    openSockets.delete(this);
    onclose?.call(this, {
      code: 1006,
      reason: 'The connection has not opened in time.',
    } as CloseEvent);
  }
}

// The client library connects again by itself and joins its channels anew, as the new session.
useAppStore.subscribe((state, before) => {
  if (state.user?.apiSessionToken === before.user?.apiSessionToken) return;
  for (const socket of openSockets) socket.close();
});

import { WebSocket } from 'ws';

/** Node 20 has no socket of its own. */
export const DeviceWebSocket = WebSocket as unknown as typeof globalThis.WebSocket;

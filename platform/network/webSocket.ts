/**
 * Passes on the WebSocket that the platform provides as a global.
 */
export const DeviceWebSocket = WebSocket;

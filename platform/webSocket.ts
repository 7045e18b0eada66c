/**
 * Passes on the platform's own global WebSocket class unchanged.
 */
export const DeviceWebSocket = WebSocket;

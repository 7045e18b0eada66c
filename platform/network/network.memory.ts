let isConnected = true;
const handlers = new Set<(isOnline: boolean) => void>();

/** Takes the network of a test's phone away, or gives it back. */
export function setOnline(isOnlineNow: boolean): void {
  isConnected = isOnlineNow;
  for (const handler of handlers) handler(isConnected);
}

export const networkType = async (): Promise<string> => (isConnected ? 'WIFI' : '');

export const isOnline = async (): Promise<boolean> => isConnected;

export function onOnlineChange(handler: (isOnline: boolean) => void): () => void {
  handlers.add(handler);
  return () => handlers.delete(handler);
}

import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';

/** Only a clear "not connected" counts as offline. */
export async function isOnline(): Promise<boolean> {
  return (await getNetworkStateAsync()).isConnected !== false;
}

/** Returns the function that ends the subscription. */
export function onOnlineChange(handler: (isOnline: boolean) => void): () => void {
  const subscription = addNetworkStateListener((state) => handler(state.isConnected !== false));
  return () => subscription.remove();
}

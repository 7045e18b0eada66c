import { addNetworkStateListener, getNetworkStateAsync, NetworkStateType } from 'expo-network';

/** Only a clear "not connected" counts as offline. */
export async function isOnline(): Promise<boolean> {
  return (await getNetworkStateAsync()).isConnected !== false;
}

const { NONE, UNKNOWN } = NetworkStateType;

/** Such as "WIFI" or "CELLULAR". "" without a network, and in browsers, which don't tell. */
export async function networkType(): Promise<string> {
  const { type = UNKNOWN } = await getNetworkStateAsync();
  return type === NONE || type === UNKNOWN ? '' : type;
}

/** Returns the function that ends the subscription. */
export function onOnlineChange(handler: (isOnline: boolean) => void): () => void {
  const subscription = addNetworkStateListener((state) => handler(state.isConnected !== false));
  return () => subscription.remove();
}

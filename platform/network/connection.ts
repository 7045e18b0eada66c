import { CellularGeneration, getCarrierNameAsync, getCellularGenerationAsync } from 'expo-cellular';
import { getNetworkStateAsync } from 'expo-network';

/** The device's connection. Each may reject if it is unknown. */
export const connection = {
  /** "cellular", "wifi", … */
  readType: async (): Promise<string | undefined> =>
    (await getNetworkStateAsync()).type?.toLowerCase(),
  readCarrier: (): Promise<string | null> => getCarrierNameAsync(),
  /** "CELLULAR_4G", … */
  readGeneration: async (): Promise<string | undefined> =>
    CellularGeneration[await getCellularGenerationAsync()],
};

import { CellularGeneration, getCarrierNameAsync, getCellularGenerationAsync } from 'expo-cellular';
import { getNetworkStateAsync } from 'expo-network';

/** How the device is connected. Each may reject where the device doesn't tell. */
export const connection = {
  /** "cellular", "wifi", … */
  readType: async (): Promise<string | undefined> =>
    (await getNetworkStateAsync()).type?.toLowerCase(),
  readCarrier: (): Promise<string | null> => getCarrierNameAsync(),
  /** "CELLULAR_4G", … */
  readGeneration: async (): Promise<string | undefined> =>
    CellularGeneration[await getCellularGenerationAsync()],
};

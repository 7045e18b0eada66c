import type { CallService } from './callService.types';

/** Only some browsers tell the battery's state. */
interface WithBattery {
  getBattery?: () => Promise<{ level: number; charging: boolean }>;
}

/** In a browser, calls ring in the page alone. */
export const callService: CallService | null = {
  async getBatteryStatus() {
    const battery = await (navigator as WithBattery).getBattery?.();
    return battery && { percent: Math.round(battery.level * 100), charging: battery.charging };
  },
};

export const onPendingCallAction =
  (_handler: () => void): (() => void) =>
  () => {};

import { ringtone } from '@/platform/calls/ringtone';
import { useAppStore } from '@/store/appStore';
import type { End } from '../engine/callEngine.types';

function tellPhone(): void {
  const { incomingRingtoneMode, incomingRingtoneUri, incomingRingtoneTitle } =
    useAppStore.getState();
  const mode = incomingRingtoneMode === 'vibrate' ? 'vibrate' : 'custom';
  const title = incomingRingtoneTitle || 'Orvanta ringtone';
  ringtone?.setIncomingRingtonePreference?.(mode, incomingRingtoneUri, title).catch(() => {});
}

/** Android rings by itself, so it has to know the chosen ringtone. */
export function followRingtonePreference(): End {
  tellPhone();
  return useAppStore.subscribe((now, before) => {
    const isSame =
      now.incomingRingtoneMode === before.incomingRingtoneMode &&
      now.incomingRingtoneUri === before.incomingRingtoneUri &&
      now.incomingRingtoneTitle === before.incomingRingtoneTitle;
    if (!isSame) tellPhone();
  });
}

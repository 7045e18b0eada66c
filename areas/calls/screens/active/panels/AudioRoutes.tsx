/*
 * Offers the three audio routes and hands the chosen one to the engine. The check mark follows the
 * engine's `audioRoute` and not the press, so it moves only when the engine's state does.
 */
import { useEffect } from 'react';

import { RadioRow } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import type { AudioRoute } from '../../../engine/callEngine.types';
import { refreshAudioRoutes, setAudioOutput } from '../../../engine/controls';
import { callEngine } from '../../../phone/phoneEngine';
import { useCallEngine } from '../../useCallEngine';
import { routeIcons } from '../CallControls';

/** It stays open if the route can't be used. A notice then says why. */
export function AudioRoutes({ onChosen }: { onChosen: () => void }) {
  const current = useCallEngine((state) => state.audioRoute);
  const { bluetooth, bluetoothName } = useCallEngine((state) => state.audioRoutes);
  // Runs once each time the panel mounts. `void` matters here: an effect may return only a cleanup
  // function, not a promise.
  useEffect(() => void refreshAudioRoutes(callEngine), []);
  // Bluetooth keeps its row without a device, but the row is disabled and its note gives the
  // reason.
  const routes: { route: AudioRoute; label: string; note: string }[] = [
    { route: 'earpiece', label: 'Earpiece', note: 'Phone earpiece + microphone' },
    { route: 'speaker', label: 'Speaker', note: 'Loudspeaker + phone microphone' },
    {
      route: 'bluetooth',
      label: bluetoothName,
      note: bluetooth ? 'Headset + microphone' : 'No Bluetooth call device connected',
    },
  ];
  // Waits for the engine's answer, and reports the choice only if that is truthy.
  const choose = async (route: AudioRoute) => {
    if (await setAudioOutput(callEngine, route)) onChosen();
  };
  return routes.map(({ route, label, note }) => (
    <RadioRow
      key={route}
      inset
      title={label}
      note={note}
      isChosen={route === current}
      disabled={route === 'bluetooth' && !bluetooth}
      leading={
        <Icon name={routeIcons[route] ?? 'call'} color={route === current ? 'accent' : 'text'} />
      }
      trailing={route === current && <Icon name="checkmark" color="accent" />}
      onPress={() => void choose(route)}
    />
  ));
}

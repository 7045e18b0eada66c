/*
 * Offers the three audio outputs as radio rows and marks the one that the call engine's state
 * names as current. The mark follows that state and not the press, so it moves only once the
 * engine reports the new route.
 */
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import type { AudioRoute } from '../../engine/callEngine.types';
import { setAudioOutput } from '../../engine/controls';
import { callEngine } from '../../phone/phoneEngine';
import { routeIcons } from '../CallControls';
import { useCallEngine } from '../useCallEngine';

const routes: { route: AudioRoute; label: string; note: string }[] = [
  { route: 'earpiece', label: 'Earpiece', note: 'Phone earpiece + microphone' },
  { route: 'speaker', label: 'Speaker', note: 'Loudspeaker + phone microphone' },
  { route: 'bluetooth', label: 'Bluetooth', note: 'Headset + microphone' },
];

export function AudioRoutes({ onChosen }: { onChosen: () => void }) {
  const current = useCallEngine((state) => state.audioRoute);
  return routes.map(({ route, label, note }) => (
    <ListRow
      key={route}
      inset
      title={label}
      note={note}
      accessibilityRole="radio"
      aria-checked={route === current}
      leading={
        <Icon name={routeIcons[route] ?? 'call'} color={route === current ? 'accent' : 'text'} />
      }
      trailing={route === current && <Icon name="checkmark" color="accent" />}
      onPress={() => {
        // Tells the parent before the switch begins and doesn't wait for its result, so the panel
        // can react at once however long the output takes.
        onChosen();
        void setAudioOutput(callEngine, route);
      }}
    />
  ));
}

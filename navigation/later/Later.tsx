/*
 * Fills a screen with a notice under its title, which is looked up by the screen's name. The back
 * button calls `onClose` if the caller gives one, and otherwise leaves through the function from
 * `useLeave`.
 */
import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { useLeave } from '../useLeave';
import { type LaterScreen, laterScreens } from './laterScreens';

interface LaterProps {
  screen: LaterScreen;
  onClose?: () => void;
}

/** Stands where a screen will be, and leads back from there. */
export function Later({ screen, onClose }: LaterProps) {
  const title = laterScreens[screen];
  const leave = useLeave();
  return (
    <Screen scrolls={false}>
      <ScreenHeader title={title} onBack={onClose ?? leave} />
      <EmptyState
        icon="time-outline"
        title={`${title} is not here yet`}
        note="It comes with a later version."
      />
    </Screen>
  );
}

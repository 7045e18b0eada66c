import { useRouter } from 'expo-router';

import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { type LaterScreen, laterScreens } from './laterScreens';

interface LaterProps {
  screen: LaterScreen;
  onClose?: () => void;
}

/** Stands where a screen will be, and leads back from there. */
export function Later({ screen, onClose }: LaterProps) {
  const router = useRouter();
  const title = laterScreens[screen];
  // A link may have opened the app right here.
  const goBack = () => (router.canGoBack() ? router.back() : router.replace('/'));
  return (
    <Screen scrolls={false}>
      <ScreenHeader title={title} onBack={onClose ?? goBack} />
      <EmptyState
        icon="time-outline"
        title={`${title} is not here yet`}
        note="It comes with a later version."
      />
    </Screen>
  );
}

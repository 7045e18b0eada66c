import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useAppStore } from '@/store/appStore';

export const openElsewhere = 'Your account is open on another phone';

/** Leads to the sign-in. Says first if that takes the account away from another phone. */
export function restoreAccess(): void {
  const { isOpenElsewhere, requestOnlineRecovery } = useAppStore.getState();
  const goOn = () => requestOnlineRecovery(true);
  if (!isOpenElsewhere) return goOn();
  brovikAlertAlert(
    openElsewhere,
    'It can be online on one phone only. If you verify it here, the other phone is signed out. If it wasn’t you who signed in there, do it now.',
    [
      { text: 'Not now', style: 'cancel' },
      { text: 'Use it here', onPress: goOn },
    ],
  );
}

import type { Href } from 'expo-router';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inbox } from '@/navigation/inbox';
import { useAppStore } from '@/store/appStore';

/** In milliseconds. An app that was just opened confirms its session first. */
const patience = 8000;

/** For pages that ask the server: opens them once the session is confirmed, or soon says why not. */
export function openWhenOnline(page: Href): void {
  inbox.leave({ pendingPage: page });
  const { networkAvailable } = useAppStore.getState();
  setTimeout(
    () => {
      // Later, it would open over whatever the person does by then.
      if (inbox.look('pendingPage') !== page) return;
      inbox.take('pendingPage');
      brovikAlertAlert(
        'No connection',
        'This can only be opened with a connection. Try again when you are online.',
      );
    },
    networkAvailable ? patience : 0,
  );
}

/*
 * Lists pending logins, each with buttons to reject or approve it. The list comes from
 * pendingLogins, and a press passes the page and the whole request to the matching action.
 */
import { firstText } from '@/base/fields';
import {
  approveLoginRequest,
  emailOf,
  pendingLogins,
  rejectLoginRequest,
} from '../../logins/loginRequests';
import { Queue } from '../pieces/Queue';
import { useConsole } from '../useConsole';

export function LoginRequests() {
  const page = useConsole();
  return (
    <Queue
      title="Durvane Login Requests"
      list={pendingLogins}
      empty={{
        icon: 'key-outline',
        title: 'No pending login requests',
        note: 'New Ridaviv Ozozaz login attempts will appear here for approval.',
      }}
      describe={(request) => {
        // Requests can lack these fields, so each has its own wording. With neither device nor
        // address the note reads "Unknown device · No IP".
        const device = firstText(request, 'deviceName', 'browser') || 'Unknown device';
        const address = firstText(request, 'ipAddress') || 'No IP';
        return {
          title: 'Ridaviv Ozozaz Login',
          notes: [emailOf(request) || 'Staff login request', `${device} · ${address}`],
          buttons: [
            {
              label: 'Reject',
              icon: 'close',
              kind: 'danger',
              // void drops the promise, so nothing here waits for the outcome or handles an error.
              onPress: () => void rejectLoginRequest(page, request),
            },
            {
              label: 'Approve',
              icon: 'checkmark',
              onPress: () => void approveLoginRequest(page, request),
            },
          ],
        };
      }}
    />
  );
}

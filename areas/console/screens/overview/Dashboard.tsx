/*
 * Shows the main counts of the console as figures: logins, withdrawals, verifications and audit
 * events.
 */
import { pendingLogins } from '../../logins/loginRequests';
import { withdrawalQueue } from '../../withdrawals/payoutRequests';
import { useAuditCount } from '../audit/useAuditCount';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { useCount, useVerificationCount } from '../useConsole';

/**
 * Verifications come from useVerificationCount, asked once each for the total, personal and
 * business numbers, and not from the length of a queue. All counts are hooks called in a fixed
 * order, so an entry can't be made conditional in place.
 */
export function Dashboard() {
  return (
    <Block title="COMMAND CENTER DASHBOARD">
      <Figures
        figures={[
          { label: 'Login Requests', value: useCount(pendingLogins), icon: 'key-outline' },
          { label: 'Withdrawals', value: useCount(withdrawalQueue), icon: 'wallet-outline' },
          {
            label: 'Verifications',
            value: useVerificationCount('total'),
            icon: 'shield-checkmark-outline',
          },
          {
            label: 'Personal Verified',
            value: useVerificationCount('personal'),
            icon: 'person-outline',
          },
          {
            label: 'Business Verified',
            value: useVerificationCount('business'),
            icon: 'business-outline',
          },
          { label: 'Audit Events', value: useAuditCount(), icon: 'reader-outline' },
        ]}
      />
    </Block>
  );
}

import type { DocumentRow } from '../../liveList';
import { pendingLogins } from '../../logins/loginRequests';
import { verificationQueue } from '../../verifications/verificationProfiles';
import { withdrawalQueue } from '../../withdrawals/payoutRequests';
import { useAuditCount } from '../audit/useAuditCount';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { useCount } from '../useConsole';

export function Dashboard() {
  const having = (field: string) => (profiles: readonly DocumentRow[]) =>
    profiles.filter((profile) => profile[field] === true);
  return (
    <Block title="COMMAND CENTER DASHBOARD">
      <Figures
        figures={[
          { label: 'Login Requests', value: useCount(pendingLogins), icon: 'key-outline' },
          { label: 'Withdrawals', value: useCount(withdrawalQueue), icon: 'wallet-outline' },
          {
            label: 'Verifications',
            value: useCount(verificationQueue),
            icon: 'shield-checkmark-outline',
          },
          {
            label: 'Personal Verified',
            value: useCount(verificationQueue, having('personalAccountVerified')),
            icon: 'person-outline',
          },
          {
            label: 'Business Verified',
            value: useCount(verificationQueue, having('businessAccountVerified')),
            icon: 'business-outline',
          },
          { label: 'Audit Events', value: useAuditCount(), icon: 'reader-outline' },
        ]}
      />
    </Block>
  );
}

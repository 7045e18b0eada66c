import { financialAudits, verificationAudits } from '../../audit/auditLog';
import { pendingLogins } from '../../logins/loginRequests';
import { verificationQueue } from '../../verifications/verificationProfiles';
import { withdrawalQueue } from '../../withdrawals/payoutRequests';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { useRows } from '../useConsole';

export function Dashboard() {
  const audits = useRows(financialAudits).length + useRows(verificationAudits).length;
  const profiles = useRows(verificationQueue);
  const count = (field: string) => profiles.filter((profile) => profile[field] === true).length;
  return (
    <Block title="COMMAND CENTER DASHBOARD">
      <Figures
        figures={[
          { label: 'Login Requests', value: useRows(pendingLogins).length, icon: 'key-outline' },
          { label: 'Withdrawals', value: useRows(withdrawalQueue).length, icon: 'wallet-outline' },
          { label: 'Verifications', value: profiles.length, icon: 'shield-checkmark-outline' },
          {
            label: 'Personal Verified',
            value: count('personalAccountVerified'),
            icon: 'person-outline',
          },
          {
            label: 'Business Verified',
            value: count('businessAccountVerified'),
            icon: 'business-outline',
          },
          { label: 'Audit Events', value: audits, icon: 'reader-outline' },
        ]}
      />
    </Block>
  );
}

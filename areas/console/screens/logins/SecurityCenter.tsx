import { useAppStore } from '@/store/appStore';
import { financialAudits, verificationAudits } from '../../audit/auditLog';
import { pendingLogins } from '../../logins/loginRequests';
import { verificationQueue } from '../../verifications/verificationProfiles';
import { withdrawalQueue } from '../../withdrawals/payoutRequests';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { NoteCard } from '../pieces/NoteCard';
import { useRows } from '../useConsole';

export function SecurityCenter() {
  const user = useAppStore((state) => state.user);
  const audits = useRows(financialAudits).length + useRows(verificationAudits).length;
  return (
    <Block title="Mobile Commander Security Center">
      <Figures
        figures={[
          {
            label: 'Commander Identity',
            value: (user?.adminStatus || 'none').toUpperCase(),
            icon: 'person-outline',
          },
          {
            label: 'Commander Roles',
            value: user?.adminRoles?.length ?? 0,
            icon: 'ribbon-outline',
          },
          { label: 'Login Requests', value: useRows(pendingLogins).length, icon: 'key-outline' },
          { label: 'Cofra Queue', value: useRows(withdrawalQueue).length, icon: 'wallet-outline' },
          {
            label: 'Verification Queue',
            value: useRows(verificationQueue).length,
            icon: 'shield-checkmark-outline',
          },
          { label: 'Audit Events', value: audits, icon: 'reader-outline' },
        ]}
      />
      <NoteCard
        title="Durvane Device Approval Model"
        notes={[
          'Email OTP is only the first gate. Final Durvane access must be approved from this Orvanta mobile security area.',
          'Flow: Email OTP → Login Request → Orvanta Phone Approval → Durvane Session',
        ]}
      />
    </Block>
  );
}

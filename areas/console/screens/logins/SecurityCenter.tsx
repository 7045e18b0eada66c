/*
 * Gathers the user's own status and number of roles with the sizes of the login, withdrawal and
 * verification queues and the audit count. The user comes from the app store and the counts from
 * hooks, so the figures follow both. A fixed note on the login steps stands below.
 */
import { useAppStore } from '@/store/appStore';
import { pendingLogins } from '../../logins/loginRequests';
import { verificationQueue } from '../../verifications/verificationProfiles';
import { withdrawalQueue } from '../../withdrawals/payoutRequests';
import { useAuditCount } from '../audit/useAuditCount';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { NoteCard } from '../pieces/NoteCard';
import { useCount } from '../useConsole';

export function SecurityCenter() {
  const user = useAppStore((state) => state.user);
  // The status uses || so that an empty text also shows as "NONE"; the roles use ?? so that a
  // missing list counts as 0. Verifications are counted with the queue's openOf, while logins and
  // withdrawals are counted without a condition.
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
            value: String(user?.adminRoles?.length ?? 0),
            icon: 'ribbon-outline',
          },
          { label: 'Login Requests', value: useCount(pendingLogins), icon: 'key-outline' },
          { label: 'Cofra Queue', value: useCount(withdrawalQueue), icon: 'wallet-outline' },
          {
            label: 'Verification Queue',
            value: useCount(verificationQueue, verificationQueue.openOf),
            icon: 'shield-checkmark-outline',
          },
          { label: 'Audit Events', value: useAuditCount(), icon: 'reader-outline' },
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

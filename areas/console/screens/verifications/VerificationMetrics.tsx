/*
 * Lists how many verifications there are of each kind. Six figures are looked up by id among the
 * verification counts, while the badge actions are counted from the audit log.
 */
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { verificationAudits } from '../../audit/auditLog';
import { Block } from '../pieces/Block';
import { useCount, useVerificationCount } from '../useConsole';

export function VerificationMetrics() {
  // The hooks are called inside this array, so its entries must not depend on a condition. Each
  // value is a string ready to show and may also be "…", "—" or the words for a refused list,
  // which stay visible here.
  const metrics: [label: string, count: string][] = [
    ['Total Verification Profiles', useVerificationCount('total')],
    ['Personal Accounts Verified', useVerificationCount('personal')],
    ['Business Accounts Verified', useVerificationCount('business')],
    ['Command Approved', useVerificationCount('approved')],
    ['Held for Review', useVerificationCount('held')],
    ['Rejected', useVerificationCount('rejected')],
    [
      'Business Badge Actions',
      useCount(verificationAudits, (entries) =>
        entries.filter(({ targetType }) => targetType === 'business_badge'),
      ),
    ],
  ];
  return (
    <Block title="VERIFICATION METRICS">
      <Card padded={false}>
        {metrics.map(([label, value], index) => (
          <ListRow
            key={label}
            inset
            separator={index > 0}
            title={label}
            trailing={<Text variant="strong">{value}</Text>}
          />
        ))}
      </Card>
    </Block>
  );
}

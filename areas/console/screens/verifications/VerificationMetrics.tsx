import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { verificationAudits } from '../../audit/auditLog';
import { verificationQueue } from '../../verifications/verificationProfiles';
import { Block } from '../pieces/Block';
import { useRows } from '../useConsole';

export function VerificationMetrics() {
  const profiles = useRows(verificationQueue);
  const audits = useRows(verificationAudits);
  const count = (field: string, value: unknown) =>
    profiles.filter((profile) => profile[field] === value).length;
  const metrics: [label: string, count: number][] = [
    ['Total Verification Profiles', profiles.length],
    ['Personal Accounts Verified', count('personalAccountVerified', true)],
    ['Business Accounts Verified', count('businessAccountVerified', true)],
    ['Command Approved', count('commandCenterStatus', 'approved')],
    ['Held for Review', count('commandCenterStatus', 'held')],
    ['Rejected', count('commandCenterStatus', 'rejected')],
    [
      'Business Badge Actions',
      audits.filter(({ targetType }) => targetType === 'business_badge').length,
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

import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { verificationAudits } from '../../audit/auditLog';
import type { DocumentRow } from '../../liveList';
import { verificationQueue } from '../../verifications/verificationProfiles';
import { Block } from '../pieces/Block';
import { useCount } from '../useConsole';

const having =
  (field: string, value: unknown) =>
  <Row extends DocumentRow>(rows: readonly Row[]) =>
    rows.filter((row) => row[field] === value);

const useProfileCount = (field: string, value: unknown) =>
  useCount(verificationQueue, having(field, value));

export function VerificationMetrics() {
  const metrics: [label: string, count: string][] = [
    ['Total Verification Profiles', useCount(verificationQueue)],
    ['Personal Accounts Verified', useProfileCount('personalAccountVerified', true)],
    ['Business Accounts Verified', useProfileCount('businessAccountVerified', true)],
    ['Command Approved', useProfileCount('commandCenterStatus', 'approved')],
    ['Held for Review', useProfileCount('commandCenterStatus', 'held')],
    ['Rejected', useProfileCount('commandCenterStatus', 'rejected')],
    [
      'Business Badge Actions',
      useCount(verificationAudits, having('targetType', 'business_badge')),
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

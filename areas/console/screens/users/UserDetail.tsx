import { useStore } from 'zustand';

import type { UserProfile } from '@/areas/account/profiles/userRecords';
import { Card } from '@/ui/Card';
import {
  describeDiagnostic,
  describeLocation,
  describeNetwork,
  describeSession,
  describeUsage,
  durationText,
  nameOf,
} from '../../users/userFacts';
import {
  loadCommandCenterUserDiagnostics,
  loadCommandCenterUserSessions,
  loadCommandCenterUserUsage,
  userLookup,
} from '../../users/userLookup';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';
import { FactList } from './FactList';
import { FactRow } from './FactRow';
import { UserDevices } from './UserDevices';

/** What the server knows of the person who was found. */
export function UserDetail() {
  const { selected } = useStore(userLookup(useConsole()));
  // Another person's lists begin short again.
  return selected && <DetailOf key={selected.id} user={selected} />;
}

function DetailOf({ user }: { user: UserProfile }) {
  const page = useConsole();
  const lookup = useStore(userLookup(page));
  const { devices, sessions, usageSessions, areaDurationBreakdown, diagnostics } = lookup;
  const usage = {
    state: lookup.usageState,
    onRetry: () => void loadCommandCenterUserUsage(page, user),
  };
  const count = usageSessions.length;
  const total = usageSessions.reduce(
    (sum, { total_duration_seconds: seconds }) => sum + Math.max(0, seconds || 0),
    0,
  );
  return (
    <>
      <Block title="USER DETAIL">
        <Card padded={false}>
          <FactRow icon="person-outline" separator={false} label="User" lines={[nameOf(user)]} />
          <FactRow
            icon="call-outline"
            separator
            label="Phone"
            lines={[user.phone || 'Not available']}
          />
          <FactRow icon="finger-print" separator label="Orvanta user ID" lines={[user.id]} />
        </Card>
      </Block>
      <UserDevices />
      <FactList
        title="AUTHENTICATION / SESSIONS"
        icon="key-outline"
        facts={sessions.map((session) => describeSession(session))}
        state={lookup.sessionsState}
        loading="Loading authentication sessions..."
        empty={{ label: 'Sessions', lines: ['No authentication sessions recorded'] }}
        onRetry={() => void loadCommandCenterUserSessions(page, user)}
      />
      <Block title="TOTAL USAGE DURATION">
        <Card padded={false}>
          <FactRow
            icon="hourglass-outline"
            separator={false}
            label="All recorded sessions"
            lines={[
              durationText(total),
              `${count} recorded usage session${count === 1 ? '' : 's'}`,
            ]}
          />
        </Card>
      </Block>
      <FactList
        {...usage}
        title="AREA DURATION BREAKDOWN"
        icon="pie-chart-outline"
        facts={areaDurationBreakdown.map(({ area, duration_seconds: seconds }) => ({
          label: area || 'Unknown',
          lines: [durationText(seconds)],
        }))}
        loading="Loading area duration..."
        empty={{ label: 'Areas', lines: ['No area activity recorded'] }}
      />
      <FactList
        {...usage}
        title="NETWORK / CARRIER / ISP HISTORY"
        icon="wifi-outline"
        facts={usageSessions.map(describeNetwork)}
        loading="Loading network history..."
        empty={{ label: 'Network history', lines: ['No network usage recorded'] }}
      />
      <FactList
        {...usage}
        title="APPROXIMATE LOCATION-OF-USE HISTORY"
        icon="location-outline"
        facts={usageSessions.map(describeLocation)}
        loading="Loading approximate location history..."
        empty={{ label: 'Location history', lines: ['No approximate location-of-use records'] }}
      />
      <FactList
        title="CC-BM CRASH REPORTS"
        icon="bug-outline"
        facts={diagnostics.map((report) => describeDiagnostic(report, devices))}
        state={lookup.diagnosticsState}
        loading="Loading diagnostics..."
        empty={{ label: 'Diagnostics', lines: ['No crash or application-error records'] }}
        onRetry={() => void loadCommandCenterUserDiagnostics(page, user)}
      />
      <FactList
        {...usage}
        title="USAGE HISTORY"
        icon="time-outline"
        facts={usageSessions.map(describeUsage)}
        loading="Loading usage history..."
        empty={{ label: 'Usage', lines: ['No usage sessions recorded'] }}
      />
    </>
  );
}

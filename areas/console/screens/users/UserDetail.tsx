/*
 * Shows all that is recorded about the person selected in the user lookup. UserDetail reads the
 * selection, DetailOf opens that person's records and Records lays them out in blocks. Three steps
 * are needed because each has to wait for the one before, while hooks may not be called
 * conditionally. Several blocks read the same usage sessions, so one list feeds the total and the
 * network, location and usage histories.
 */
import { useStore } from 'zustand';

import type { UserProfile } from '@/areas/account/profiles/userRecords';
import { groupNumber } from '@/base/phoneCountries';
import { Card } from '@/ui/Card';
import { IntoView } from '@/ui/ShowPart';
import { useOpened } from '@/ui/useOpened';
import {
  describeDiagnostic,
  describeLocation,
  describeNetwork,
  describeSession,
  describeUsage,
  durationText,
  nameOf,
} from '../../users/userFacts';
import { openUserRecords, type UserRecords, userLookup } from '../../users/userLookup';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';
import { FactList } from './FactList';
import { FactRow } from './FactRow';
import { UserDevices } from './UserDevices';

/** What the server knows of the person who was found. */
export function UserDetail() {
  // The same store that the search writes its selection to, so choosing somebody there is enough
  // to open the detail here.
  const { selected } = useStore(userLookup(useConsole()));
  // The key makes React build everything anew for another person. Without it, opened records and
  // unfolded lists would carry over from the one shown before.
  return selected && <DetailOf key={selected.id} user={selected} />;
}

/**
 * Opens the records for one user. The key above sees to it that another user's id means a new
 * instance, so the opener isn't asked to switch people midway.
 */
function DetailOf({ user }: { user: UserProfile }) {
  const records = useOpened(() => openUserRecords(user));
  return records && <Records user={user} records={records} />;
}

/**
 * A component of its own, as its hooks need records that exist; DetailOf renders it only once they
 * do.
 */
function Records({ user, records }: { user: UserProfile; records: UserRecords }) {
  // Needed to describe crash reports, which are given the devices along with the report. As it is
  // a subscription, the reports are described again when the devices change.
  const devices = useStore(records.devices.store, ({ rows }) => rows);
  // Status and problem matter here only for the total, as each FactList reads them from its store
  // by itself.
  const { rows: usage, status, problem } = useStore(records.usageSessions.store);
  const count = usage.length;
  // A missing duration counts as 0 and a negative one is raised to 0, so neither spoils the sum:
  // 90, null and -30 give 90 seconds. Such sessions still count as sessions, which makes 3 here.
  const total = usage.reduce(
    (sum, { total_duration_seconds: seconds }) => sum + Math.max(0, seconds || 0),
    0,
  );
  // The total gives way to the problem only when the list is refused. In any other status it sums
  // the rows at hand, so an empty list reads as a duration of 0 and "0 recorded usage sessions";
  // with one row the last word is "session".
  return (
    <>
      <IntoView>
        <Block title="USER DETAIL">
          <Card padded={false}>
            <FactRow icon="person-outline" separator={false} label="User" lines={[nameOf(user)]} />
            <FactRow
              icon="call-outline"
              separator
              label="Phone"
              lines={[groupNumber(user.phone) || 'Not available']}
            />
            <FactRow icon="finger-print" separator label="Orvanta user ID" lines={[user.id]} />
          </Card>
        </Block>
      </IntoView>
      <UserDevices records={records} />
      <FactList
        title="AUTHENTICATION / SESSIONS"
        icon="key-outline"
        list={records.sessions}
        describe={(session) => describeSession(session)}
        loading="Loading authentication sessions..."
        empty={{ label: 'Sessions', lines: ['No authentication sessions recorded'] }}
      />
      <Block title="TOTAL USAGE DURATION">
        <Card padded={false}>
          <FactRow
            icon="hourglass-outline"
            separator={false}
            label="All recorded sessions"
            lines={
              status === 'refused'
                ? [problem]
                : [durationText(total), `${count} recorded usage session${count === 1 ? '' : 's'}`]
            }
          />
        </Card>
      </Block>
      <FactList
        title="AREA DURATION BREAKDOWN"
        icon="pie-chart-outline"
        list={records.areas}
        describe={({ area, duration_seconds: seconds }) => ({
          label: area || 'Unknown',
          lines: [durationText(seconds)],
        })}
        loading="Loading area duration..."
        empty={{ label: 'Areas', lines: ['No area activity recorded'] }}
      />
      <FactList
        title="NETWORK / CARRIER / ISP HISTORY"
        icon="wifi-outline"
        list={records.usageSessions}
        describe={describeNetwork}
        loading="Loading network history..."
        empty={{ label: 'Network history', lines: ['No network usage recorded'] }}
      />
      <FactList
        title="APPROXIMATE LOCATION-OF-USE HISTORY"
        icon="location-outline"
        list={records.usageSessions}
        describe={describeLocation}
        loading="Loading approximate location history..."
        empty={{ label: 'Location history', lines: ['No approximate location-of-use records'] }}
      />
      <FactList
        title="CC-BM CRASH REPORTS"
        icon="bug-outline"
        list={records.diagnostics}
        describe={(report) => describeDiagnostic(report, devices)}
        loading="Loading diagnostics..."
        empty={{ label: 'Diagnostics', lines: ['No crash or application-error records'] }}
      />
      <FactList
        title="USAGE HISTORY"
        icon="time-outline"
        list={records.usageSessions}
        describe={describeUsage}
        loading="Loading usage history..."
        empty={{ label: 'Usage', lines: ['No usage sessions recorded'] }}
      />
    </>
  );
}

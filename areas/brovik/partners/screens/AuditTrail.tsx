/*
 * Shows the recorded events of one sublet as a card, naming who acted, when, and how the status
 * moved. It only reads the records held in the desk's state and loads nothing itself, so another
 * component has to have them fetched.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { BrovikSublet } from '../../records/work/sublets';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { isOver } from '../scopes';
import { subletDesk } from '../subletDesk';

/** What happened last, or all of it once the work has ended. */
export function AuditTrail({ sublet }: { sublet: BrovikSublet }) {
  // Missing records and an empty trail look the same here; both give the line that no events are
  // loaded.
  const events = useSlice(subletDesk, (now) => now.records[sublet.id]?.audit) ?? [];
  // While the work goes on, only the last eight entries are listed, yet the title counts them all:
  // with 12 events it says 12 above 8 rows.
  const isHistory = isOver(sublet);
  // An event without a business id is the system's. An id that is neither party's is shown as it
  // stands.
  const actors: Record<string, string> = {
    '': 'System',
    [sublet.originBusinessUid]: 'Originating T/B',
    [sublet.receivingBusinessUid]: 'Receiving T/B',
  };
  return (
    <Card style={styles.card}>
      <View>
        <CardTitle>
          {isHistory ? 'Authoritative Audit Trail' : 'Sublet Audit Trail'} · {events.length}
        </CardTitle>
        {isHistory && (
          <Text variant="note" color="mutedText">
            Append-only business events covering negotiation, production, handback, approval and
            completion.
          </Text>
        )}
      </View>
      {!events.length && (
        <Text variant="note" color="softText">
          No audit events loaded.
        </Text>
      )}
      {(isHistory ? events : events.slice(-8)).map((event) => {
        const { id, actorBusinessUid, fromStatus, toStatus, occurredAt } = event;
        // A change with one side unknown gets a dash there; with neither side the fact is empty
        // and is filtered out below.
        const facts = [
          actors[actorBusinessUid] ?? actorBusinessUid,
          formatMoment(occurredAt) || 'Recorded event',
          (fromStatus || toStatus) && `${inWords(fromStatus) || '—'} → ${inWords(toStatus) || '—'}`,
        ];
        return (
          <View key={id}>
            <Text variant="label">{inWords(event.eventType) || 'audit event'}</Text>
            <Text variant="caption" color="mutedText">
              {facts.filter(Boolean).join(' · ')}
            </Text>
          </View>
        );
      })}
    </Card>
  );
}

const styles = StyleSheet.create({ card: { gap: spacing.snug } });

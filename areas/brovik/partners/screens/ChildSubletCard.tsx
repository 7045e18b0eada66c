/*
 * Shows within an order how a sublet given to another business stands: its terms, its return
 * state, its latest evidence and a way to write to the partner. The sublet comes from the parent,
 * while its progress is read from the desk's records, which a hook looks after and reports
 * problems for. Tapping the row sets up the desk and then switches to the sublet tab.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing } from '@/ui/theme';
import { linkedBusinesses } from '../../clients/book/colleagues';
import { MessageButton } from '../../clients/screens/MessageButton';
import { formatAmount } from '../../records/money/formatAmount';
import { formatDayMonthYear } from '../../records/work/orderDates';
import type { BrovikSublet, BrovikSubletProgressEntry } from '../../records/work/sublets';
import { openTab } from '../../workspace/frame';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { isOver } from '../scopes';
import { openSection, subletDesk } from '../subletDesk';
import { returnStateOf, titleOfStatus } from '../subletSteps';
import { colorOfDeal } from './dealColors';
import { usePartner } from './PartnerContact';
import { ProgressPhoto } from './ProgressPhoto';
import { scopeFacts } from './Terms';
import { useSubletRecords } from './useSubletRecords';

/** How far another business has come with its part of an order. Opens the sublet's own page. */
export function ChildSubletCard({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  const { id, b2bRelationshipId, receivingShopId, status } = sublet;
  // Undefined if no name is known for this link. The shop id then becomes the title and is left
  // out of the note, so that it isn't shown twice.
  const name = useSlice(linkedBusinesses, (now) => now.partnerNames[b2bRelationshipId]);
  const partner = usePartner(sublet);
  // Undefined means not loaded, an empty list means loaded without entries. Only the second may
  // say that no evidence was submitted; until then the heading has no count either.
  const progress = useSlice(subletDesk, (now) => now.records[id]?.progress);
  const problem = useSubletRecords(id);
  const returned = returnStateOf(sublet);
  // Takes the last entry as the newest, so it relies on the records being in order of time.
  const latest = progress?.at(-1);
  // The section is chosen by whether the work is over, so a disputed sublet still opens under the
  // outgoing ones. The desk is set before the tab changes, so the tab has its sublet from the
  // start, and the selected order is cleared.
  const open = () => {
    openSection(workspace, isOver(sublet) ? 'completed' : 'outgoing');
    subletDesk.change(workspace, { openSubletId: id, parentOrderId: '' });
    openTab(workspace, 'sublet');
  };
  // The row and the body are padded apart, because the row brings its own inset. The return state
  // is spread after its label, so it supplies the value and whatever else the fact needs.
  return (
    <Card padded={false}>
      <ListRow
        inset
        chevron
        title={name || receivingShopId || 'Receiving T/B'}
        note={[id, name && receivingShopId].filter(Boolean).join('\n')}
        onPress={open}
      >
        <View style={styles.status}>
          <Pill label={inWords(status).toUpperCase()} color={colorOfDeal(status)} />
        </View>
      </ListRow>
      <View style={styles.body}>
        <Facts
          facts={[
            ...scopeFacts(sublet),
            { label: 'Amount', value: formatAmount(sublet.agreedAmount) },
            { label: 'Due', value: formatDayMonthYear(sublet.completionDate) || '—' },
            { label: 'Return state', ...returned },
          ]}
        />
        <SectionLabel>
          {['PROGRESS EVIDENCE', progress && String(progress.length)].filter(Boolean).join(' · ')}
        </SectionLabel>
        {latest && <LatestProgress entry={latest} />}
        {progress && !latest && (
          <Text variant="note" color="softText">
            No production progress evidence has been submitted yet.
          </Text>
        )}
        {problem !== '' && (
          <Text variant="note" color="warning">
            {problem}
          </Text>
        )}
        <MessageButton partner={partner} />
      </View>
    </Card>
  );
}

/**
 * An entry may have a photo, a note or both. Without a photo an icon takes its place, and without
 * a note a fixed text does. The status is the one stored with the entry, which may differ from the
 * sublet's present one.
 */
const LatestProgress = ({ entry }: { entry: BrovikSubletProgressEntry }) => (
  <View style={styles.latest}>
    {entry.photoUrl ? (
      <ProgressPhoto address={entry.photoUrl} style={styles.photo} />
    ) : (
      <Icon name="document-text-outline" color="mutedText" />
    )}
    <View style={styles.words}>
      <Text variant="note">{entry.note || 'Photo progress update'}</Text>
      <Text variant="caption" color="mutedText">
        {[titleOfStatus(entry.statusSnapshot), formatMoment(entry.createdAt)]
          .filter(Boolean)
          .join(' · ')}
      </Text>
    </View>
  </View>
);

/**
 * The text takes the width that the photo leaves, so long notes wrap beside it.
 */
const styles = StyleSheet.create({
  status: { flexDirection: 'row', paddingTop: spacing.tiny },
  body: { gap: spacing.small, paddingHorizontal: 14, paddingBottom: spacing.medium },
  latest: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  photo: { width: 56, height: 56, borderRadius: radii.small },
  words: { flex: 1 },
});

/*
 * Turns the terms of an offer into what both sides read: rows of facts on scope and handover, and
 * cards with notes, measurements and attachments. The fact builders are plain functions that
 * return rows for a caller to place, while SharedInformation draws the cards itself. Measurements
 * and attachments come from snapshots held in the terms, not from the order. Missing values become
 * a dash or a sentence saying that nothing was included; only empty notes drop their card.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { fieldsOf, textOf } from '@/base/fields';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { PictureViewer } from '@/ui/PictureViewer';
import { type Fact, Facts } from '@/ui/records/Facts';
import { MediaTiles } from '@/ui/records/MediaTiles';
import { SmallPicture } from '@/ui/SmallPicture';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { sharedMeasurementOf } from '../../records/work/sharedWork';
import type { StyleReference } from '../../records/work/styleReferences';
import type { SubletTerms } from '../../records/work/subletOffers';
import type { BrovikSublet } from '../../records/work/sublets';
import { measurementFact } from '../../requests/wishFacts';
import { MediaPreview } from '../../workspace/screens/MediaPreview';
import { attachmentsOf, sharedStylesOf } from '../attachments';
import { scopeText } from '../scopes';

/**
 * Anything but these two values, an unset one included, is shown as "Originating T/B" by
 * handoverFacts.
 */
const materials: Record<string, string> = { receiving: 'Receiving T/B', shared: 'Shared' };

/** What is to be done, and who brings what. */
export const scopeFacts = (terms: SubletTerms): Fact[] => [
  ...(terms.garmentType ? [{ label: 'Garment', value: terms.garmentType }] : []),
  { label: 'Scope', value: scopeText(terms) || 'Defined work' },
];

export const handoverFacts = (terms: SubletTerms): Fact[] => [
  { label: 'Materials', value: materials[terms.materialResponsibility] ?? 'Originating T/B' },
  { label: 'Handover', value: terms.handoverMethod || '—' },
  { label: 'Return', value: terms.returnMethod || '—' },
];

/** What the one who does the work may see of the order. */
export const SharedInformation = ({ terms }: { terms: SubletTerms }) => (
  <>
    {terms.notes !== '' && (
      <Card style={styles.card}>
        <CardTitle>Production Notes</CardTitle>
        <Text variant="note">{terms.notes}</Text>
      </Card>
    )}
    <Measurements rows={terms.measurementsSnapshot} />
    <SharedMedia terms={terms} />
  </>
);

/** ", taken by the tailor", or "" for older measurements, which don't say it. */
export function whoMeasured(rows: readonly object[]): string {
  // The first row speaks for all of them, so the rows are taken to come from one measuring. A
  // takenBy of "tailor" makes the card read "3 record(s) shared for this Sublet only, taken by the
  // tailor."
  const { takenBy } = fieldsOf(rows[0]);
  return takenBy ? `, taken by the ${textOf(takenBy)}` : '';
}

/**
 * The sentence counts every row while the list stops at 20: with 25 rows it says 25 and shows the
 * first 20. A row without a value keeps its label and gets a dash, so the reader sees that it was
 * left blank.
 */
const Measurements = ({ rows }: { rows: SubletTerms['measurementsSnapshot'] }) => (
  <Card style={styles.card}>
    <View>
      <CardTitle>Relevant Measurements</CardTitle>
      <Text variant="note" color="mutedText">
        {rows.length
          ? `${rows.length} record(s) shared for this Sublet only${whoMeasured(rows)}.`
          : 'No measurement snapshot was included.'}
      </Text>
    </View>
    {rows.length > 0 && (
      <Facts
        tight
        facts={rows
          .slice(0, 20)
          .map(sharedMeasurementOf)
          .map(({ label, value, unit }) =>
            value ? measurementFact(label, value, unit) : { label, value: '—' },
          )}
      />
    )}
  </Card>
);

function SharedMedia({ terms }: { terms: SubletTerms | BrovikSublet }) {
  // Style references and attachments open in different viewers, so each kind has its own state,
  // and null means that its viewer is closed.
  const [style, setStyle] = useState<StyleReference | null>(null);
  const [picture, setPicture] = useState<{ name: string; uri: string } | null>(null);
  const colors = useColors();
  const references = sharedStylesOf(terms);
  // The check on the field lets one component serve both record types: a record without that
  // snapshot simply has no attachments and still shows its style references.
  const attachments = 'productionAttachmentsSnapshot' in terms ? attachmentsOf(terms) : [];
  // Both kinds count together: 2 references and 3 attachments read "5 relevant attachment(s)
  // available."
  const count = references.length + attachments.length;
  // The second card is drawn only when there are attachments. One without a uri gets a clip icon
  // and can't be pressed, as there is nothing to open. The index in the key keeps two attachments
  // of the same name apart.
  return (
    <>
      <Card style={styles.card}>
        <View>
          <CardTitle>Production Attachments</CardTitle>
          <Text variant="note" color="mutedText">
            {count
              ? `${count} relevant attachment(s) available.`
              : 'No production attachments were included.'}
          </Text>
        </View>
        {references.length > 0 && (
          <MediaTiles
            media={references}
            name="Style reference"
            onOpen={(index) => setStyle(references[index] ?? null)}
          />
        )}
      </Card>
      {attachments.length > 0 && (
        <Card padded={false}>
          {attachments.map(({ name, type, uri }, index) => (
            <ListRow
              key={`${index} ${name}`}
              inset
              separator={index > 0}
              title={name}
              note={type}
              leading={
                uri ? (
                  <SmallPicture
                    address={uri}
                    style={[styles.thumbnail, { backgroundColor: colors.raised }]}
                  />
                ) : (
                  <Icon name="attach" color="mutedText" />
                )
              }
              onPress={uri ? () => setPicture({ name, uri }) : undefined}
            />
          ))}
        </Card>
      )}
      {style && <MediaPreview media={style} onClose={() => setStyle(null)} />}
      {picture && (
        <PictureViewer
          address={picture.uri}
          label={picture.name}
          onClose={() => setPicture(null)}
        />
      )}
    </>
  );
}

/**
 * The thumbnail's fixed size holds its place in the row while the picture loads.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  thumbnail: { width: 46, height: 46, borderRadius: radii.small },
});

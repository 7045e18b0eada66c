/*
 * Lists the negotiation rounds of an offer in one card, with a number, side, amount, date and
 * notes for each. Rounds tells the sides apart by comparing the proposer with the offer's
 * originating business, and the row turns that into words and a colour. The rows keep the order of
 * the offer's array, with no sorting here. A missing offer and one without rounds get the same
 * line of text.
 */
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { formatAmount } from '../../records/money/formatAmount';
import { formatDayMonthYear } from '../../records/work/orderDates';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';

interface RoundsProps {
  title: string;
  note?: string;
  /** None if the phone doesn't have it. */
  offer: BrovikSubletOffer | undefined;
}

/** The proposals of both sides, the first one at the top. */
export const Rounds = ({ title, note, offer }: RoundsProps) => (
  <Card style={styles.card}>
    <View>
      <CardTitle>{title}</CardTitle>
      {Boolean(note) && (
        <Text variant="note" color="mutedText">
          {note}
        </Text>
      )}
    </View>
    {!offer?.rounds.length && (
      <Text variant="note" color="softText">
        No negotiation rounds available.
      </Text>
    )}
    {offer?.rounds.map((round) => (
      <NegotiationRoundRow
        key={round.roundNumber}
        round={round}
        isOfOrigin={round.proposedByUid === offer.originBusinessUid}
      />
    ))}
  </Card>
);

interface RowProps {
  round: BrovikSubletOffer['rounds'][number];
  /**
   * Worked out by Rounds, because the row gets the round without the offer. A proposer who isn't
   * the originating business counts as the receiving one.
   */
  isOfOrigin: boolean;
}

function NegotiationRoundRow({ round, isOfOrigin }: RowProps) {
  const colors = useColors();
  const { roundNumber, amount, completionDate, notes } = round;
  // The row is one accessible element, so a screen reader takes number, side, amount and date
  // together. A date that formats to nothing shows as a dash, and empty notes take up no line.
  return (
    <View accessible style={styles.round}>
      <View style={[styles.number, { backgroundColor: colors.raised }]}>
        <Text variant="label" color={isOfOrigin ? 'negotiating' : 'pending'}>
          {roundNumber}
        </Text>
      </View>
      <View style={styles.fill}>
        <View style={styles.line}>
          <Text variant="label" style={styles.fill}>
            {isOfOrigin ? 'Originating T/B' : 'Receiving T/B'} proposal
          </Text>
          <Text variant="label">{formatAmount(amount)}</Text>
        </View>
        <Text variant="note" color="mutedText">
          Complete by {formatDayMonthYear(completionDate) || '—'}
        </Text>
        {notes !== '' && <Text variant="note">{notes}</Text>}
      </View>
    </View>
  );
}

/**
 * The fill style does two jobs: it gives the text column the width beside the number, and inside
 * the line it lets the label push the amount to the far edge.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  round: { flexDirection: 'row', gap: spacing.snug },
  number: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 26,
    height: 26,
    borderRadius: radii.round,
  },
  fill: { flex: 1 },
  line: { flexDirection: 'row', gap: spacing.small },
});

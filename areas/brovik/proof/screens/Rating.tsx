/*
 * Lets a client rate a completed order and shows the result to both sides. Rating picks between a
 * hint, the form and the submitted rating, going by the order and the ratings store; ClientRating
 * loads the rating for the business through a list of its own. Both show it through Submitted. The
 * form works on a draft per order, which goes to submitJobRating and is dropped only after that
 * has succeeded.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { useDraft } from '@/store/useDraft';
import { useList } from '@/store/useList';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { ChipChoices } from '@/ui/forms/Choices';
import { Radio, RadioGroup } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { sizes, spacing } from '@/ui/theme';
import { waitsForReceipt } from '../../orders/orderFacts';
import { type BrovikJobRating, listRatingsOfOrder } from '../../records/proof/ratings';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { isCompletedJob, ratings, submitJobRating } from '../ratings';

const scores = [1, 2, 3, 4, 5];

/**
 * The names are fields of the draft as well as of a submitted rating, so this one list drives the
 * form, the submission and the pills. A new aspect also needs its zero in emptyRating.
 */
const aspects = [
  { name: 'workmanshipRating', label: 'Workmanship' },
  { name: 'fitRating', label: 'Fit' },
  { name: 'timelinessRating', label: 'Timeliness' },
  { name: 'communicationRating', label: 'Communication' },
] as const;

interface StarsProps {
  /**
   * From 1 to 5; 0 means nothing is picked yet, and no star is full.
   */
  value: number;
  /** What is rated. */
  label: string;
  onPick: (score: number) => void;
}

const Star = ({ isFull, size }: { isFull: boolean; size: number }) => (
  <Icon
    name={isFull ? 'star' : 'star-outline'}
    size={size}
    color={isFull ? 'pending' : 'mutedText'}
  />
);

/**
 * A radio group drawn as stars. With a value of 3 the first three stars are full, but only the
 * third radio is chosen, so the group still has one choice. There is no way back to 0, since picks
 * run from 1 to 5.
 */
const StarRatingInput = ({ value, label, onPick }: StarsProps) => (
  <RadioGroup aria-label={label} style={styles.stars}>
    {scores.map((score) => (
      <Radio
        key={score}
        isChosen={score === value}
        accessibilityLabel={`${label}: ${score} of 5`}
        onPress={() => onPick(score)}
        style={styles.star}
      >
        <Star isFull={value >= score} size={28} />
      </Radio>
    ))}
  </RadioGroup>
);

/** One rating for each order that has arrived. */
export function Rating({ order }: { order: BrovikOrder }) {
  // Read before the early return below, because hooks have to run at each render.
  const rating = useSlice(ratings, (now) => now.jobRatingsByOrder[order.id]);
  // An order that isn't completed gets the hint only while it waits for receipt, and otherwise
  // nothing at all.
  if (!isCompletedJob(order)) {
    return waitsForReceipt(order) ? (
      <Text variant="note" color="mutedText">
        Rating becomes available after this job is completed or delivered.
      </Text>
    ) : null;
  }
  return (
    <Card style={styles.card}>
      <View style={styles.line}>
        <CardTitle style={styles.title}>
          {rating ? 'Your Verified Rating' : 'Rate this completed job'}
        </CardTitle>
        <Pill label="VERIFIED JOB" color="accent" />
      </View>
      <Text variant="note" color="mutedText">
        {rating
          ? 'This rating is tied to this completed Orvanta order.'
          : 'Only the I/C on this completed order can submit this verified rating.'}
      </Text>
      {rating ? (
        <>
          <Submitted rating={rating} />
          <Text variant="caption" color="mutedText">
            Submitted · one verified rating per completed job
          </Text>
        </>
      ) : (
        <RatingForm key={order.id} order={order} />
      )}
    </Card>
  );
}

/** For the business. */
export function ClientRating({ order }: { order: BrovikOrder }) {
  // The list is loaded here for this one order, apart from the ratings store that the client's
  // side reads.
  const { store } = useList({
    failure: 'The rating of this order could not be loaded.',
    load: () => listRatingsOfOrder(order.id),
    // People come from the notice of it.
    watch: repeatInForeground,
  });
  // Without rows the map gives an empty array, so no card appears for an unrated order.
  return useStore(store, ({ rows }) => rows).map((rating) => (
    <Card key={rating.id} style={styles.card}>
      <View style={styles.line}>
        <CardTitle style={styles.title}>Customer Rating</CardTitle>
        <Pill label="VERIFIED JOB" color="accent" />
      </View>
      <Text variant="note" color="mutedText">
        {rating.customerDisplayName}
      </Text>
      <Submitted rating={rating} />
    </Card>
  ));
}

/** How the client has rated an order, or that it can be rated. */
export function RatingMark({ order }: { order: BrovikOrder }) {
  // A submitted rating goes first; the call to rate appears only when there is none and the job is
  // completed.
  const rating = useSlice(ratings, (now) => now.jobRatingsByOrder[order.id]);
  if (rating) {
    return (
      <View accessible aria-label={`${rating.overallRating} of 5 stars`} style={styles.line}>
        <Star isFull size={14} />
        <Text variant="caption">{rating.overallRating.toFixed(1)}</Text>
      </View>
    );
  }
  return isCompletedJob(order) ? (
    <Text variant="overline" color="pending">
      Rate T/B
    </Text>
  ) : null;
}

function Submitted({ rating }: { rating: BrovikJobRating }) {
  // Aspects left out are submitted as null, and Number(null) is 0, so they drop out here. An
  // undefined one becomes NaN, which isn't above 0 either.
  const given = aspects.filter(({ name }) => Number(rating[name]) > 0);
  return (
    <>
      <View accessible aria-label={`${rating.overallRating} of 5 stars`} style={styles.line}>
        {scores.map((score) => (
          <Star key={score} isFull={rating.overallRating >= score} size={22} />
        ))}
        <Text variant="strong">{rating.overallRating.toFixed(1)}</Text>
      </View>
      {rating.reviewText !== '' && <Text>“{rating.reviewText}”</Text>}
      {given.length > 0 && (
        <View style={styles.pills}>
          {given.map(({ name, label }) => (
            <Pill key={name} label={`${label} ${rating[name]}/5`} color="softText" />
          ))}
        </View>
      )}
    </>
  );
}

/**
 * Zero stands for not rated in the draft. The keys must match the fields that submitJobRating
 * takes, as the draft is spread into its argument.
 */
const emptyRating = {
  overallRating: 0,
  workmanshipRating: 0,
  fitRating: 0,
  timelinessRating: 0,
  communicationRating: 0,
  reviewText: '',
  attributionMode: 'verified_client',
};

function RatingForm({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  // The order's ID in the name keeps the drafts of two orders apart.
  const [rating, setRating, dropRating] = useDraft(`job-rating:${order.id}`, emptyRating);
  const submission = useTask('Unable to submit this rating.');

  const submit = () =>
    submission.run(async () => {
      // Turns 0 into null, so an aspect nobody touched isn't sent as a score. With only Fit at 4,
      // the pairs are fitRating with 4 and the other three with null.
      const details = aspects.map(({ name }) => [name, rating[name] || null]);
      // The details are spread last so that their nulls replace the zeros of the draft.
      // overallRating isn't among them and goes as it is; the button below is disabled until it is
      // at least 1. If this call fails, dropRating isn't reached and the input stays.
      await submitJobRating(workspace, order, { ...rating, ...Object.fromEntries(details) });
      dropRating();
    });

  return (
    <>
      <Text variant="overline" color="mutedText">
        Overall rating *
      </Text>
      <StarRatingInput
        label="Overall"
        value={rating.overallRating}
        onPick={(overallRating) => setRating({ ...rating, overallRating })}
      />
      <Text variant="overline" color="mutedText">
        Optional detail ratings
      </Text>
      {aspects.map(({ name, label }) => (
        <View key={name}>
          <Text variant="label">{label}</Text>
          <StarRatingInput
            label={label}
            value={rating[name]}
            onPick={(score) => setRating({ ...rating, [name]: score })}
          />
        </View>
      ))}
      <TextField
        multiline
        label="Feedback (optional)"
        placeholder="Describe the workmanship, fit and service…"
        maxLength={2000}
        value={rating.reviewText}
        onChangeText={(text) => setRating({ ...rating, reviewText: text.slice(0, 2000) })}
      />
      <ChipChoices
        caption="Public attribution"
        choices={[
          { value: 'verified_client', label: 'Verified Orvanta Client' },
          { value: 'first_name_initial', label: 'First name + initial' },
        ]}
        chosen={rating.attributionMode}
        onChoose={(attributionMode) => setRating({ ...rating, attributionMode })}
      />
      {submission.problem !== '' && <Banner kind="error" message={submission.problem} />}
      <Button
        label="Submit Verified Rating"
        disabled={rating.overallRating < 1}
        busy={submission.isBusy}
        onPress={() => void submit()}
      />
      <Text variant="caption" color="mutedText">
        Once submitted, this rating becomes the authoritative rating for this completed job.
      </Text>
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  title: { flex: 1 },
  // The first star stands below the label, not its touch target.
  stars: { flexDirection: 'row', marginLeft: -spacing.small },
  star: {
    alignItems: 'center',
    justifyContent: 'center',
    width: sizes.touch,
    height: sizes.touch,
  },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});

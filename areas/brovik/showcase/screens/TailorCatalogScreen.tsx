/*
 * Lets a client look through the completed works of one tailor, with their ratings, and open them
 * one at a time. The tailor comes from frame, and setting it to null there closes the screen.
 * Works loads the catalog into the tailorWorks slice, which also holds the search text and the
 * opened id, and draws from it either the grid or the page of the opened work. Whether the load is
 * busy or has failed is kept in the task of Works, not in the slice.
 */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import type { EmptyStateProps } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { LoadStatus } from '@/ui/LoadStatus';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import type { TailorIdentity } from '../../records/people/tailorIdentity';
import type { BrovikJobRating } from '../../records/proof/ratings';
import { frame } from '../../workspace/frame';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  loadTailorCatalog,
  type RatedWork,
  type TailorCatalog,
  tailorWorks,
} from '../tailorCatalog';
import { isFound } from '../works';
import { VisibleMedia } from './MediaSections';
import { WorkPage } from './WorkPage';
import { WorkCard, WorksGrid } from './WorksGrid';

/**
 * For a tailor with no works to show at all, as opposed to a search without results.
 */
const noWorks: EmptyStateProps = {
  icon: 'images-outline',
  title: 'No client-visible completed work',
  note: 'Only completed work that this T/B has made client-visible with recorded client consent appears here.',
};

/**
 * Used when works are loaded but the search hides all of them.
 */
const nothingFound: EmptyStateProps = {
  icon: 'search-outline',
  title: 'Nothing matches',
  note: 'Try other words.',
};

/** What a client sees of a tailor's finished works. */
export function TailorCatalogScreen() {
  const tailor = useSlice(frame, (now) => now.tailorCatalog);
  // The key mounts Works anew for another tailor. Its load runs only on mounting, so without the
  // key the works of the former tailor would stay.
  return tailor && <Works key={tailor.businessUid} tailor={tailor} />;
}

/**
 * Loads on mounting, on retry and on pulling down, all through the same load function.
 */
function Works({ tailor }: { tailor: TailorIdentity }) {
  const workspace = useWorkspace();
  const { catalog, openedId, search } = useSlice(tailorWorks, (now) => now);
  const loading = useTask('Unable to load this tailor Catalog.');
  const load = () =>
    loading.run(async (isCurrent) => {
      // The check comes after the wait, because the run may no longer be the current one when the
      // answer arrives. Such an answer is dropped and does not overwrite the slice.
      const loaded = await loadTailorCatalog(tailor.businessUid);
      if (isCurrent()) tailorWorks.change(workspace, { catalog: loaded });
    });
  // The effect event lets the effect call load without naming it as a dependency, so it runs on
  // mounting and not on each render. The void keeps the promise from being returned, as React
  // accepts only a cleanup function from an effect.
  const start = useEffectEvent(load);
  useEffect(() => void start(), []);
  const open = (id: string) => tailorWorks.change(workspace, { openedId: id });
  // The opened work is looked up by id in the loaded catalog, so a reload also renews the open
  // page, and an id that is not found leads to the grid.
  const opened = catalog?.works.find(({ work }) => work.id === openedId);
  if (opened) return <RatedWorkPage {...opened} onBack={() => open('')} />;

  // After a failed load the list counts as empty even if the slice still holds a catalog, so old
  // works are not shown beside the problem.
  const works = (!loading.problem && catalog?.works) || [];
  const shown = works.filter(({ work }) => isFound(work, search));
  // Figures gets the count of all works, not of the shown ones, so searching does not change it.
  // Before the catalog is loaded the spread adds no props, and the defaults of Figures apply.
  const header = (
    <View style={styles.header}>
      <View style={styles.tailor}>
        <Avatar name={tailor.businessName} uri={tailor.businessLogoUri} size={56} />
        <View style={styles.words}>
          <Text variant="heading">{tailor.businessName}</Text>
          <Text variant="note" color="mutedText">
            {tailor.shopId || 'Orvanta T/B'}
          </Text>
        </View>
      </View>
      <Figures {...catalog} count={works.length} />
      <SearchField
        value={search}
        placeholder="Search completed work…"
        onChangeText={(text) => tailorWorks.change(workspace, { search: text })}
      />
    </View>
  );
  // A problem is tested before the catalog, so a failed reload reads as failed and not as ready.
  // The refresh sign appears only when works are already listed; the first load is told by the
  // status instead.
  return (
    <View style={styles.screen}>
      <ScreenHeader
        title="Tailor Catalog"
        note="Completed work portfolio"
        onBack={() => frame.change(workspace, { tailorCatalog: null })}
      />
      <WorksGrid
        rows={shown}
        header={header}
        status={
          <LoadStatus
            status={loading.problem ? 'failed' : catalog ? 'ready' : 'loading'}
            problem={loading.problem}
            hasRows={works.length > 0}
            isEmpty={!shown.length}
            empty={works.length ? nothingFound : noWorks}
            onRetry={() => void load()}
          />
        }
        refreshing={loading.isBusy && works.length > 0}
        onRefresh={() => void load()}
        keyOf={({ work }) => work.id}
      >
        {(rated) => (
          <WorkCard
            work={rated.work}
            aside={<Stars rating={rated.rating} />}
            onPress={() => open(rated.work.id)}
          />
        )}
      </WorksGrid>
    </View>
  );
}

/**
 * One decimal is always written, so a rating of 4 reads "4.0". A work without a rating says so in
 * words, as a zero would look like a bad score.
 */
const Stars = ({ rating }: { rating?: BrovikJobRating }) =>
  rating ? (
    <View accessible style={styles.stars}>
      <Icon name="star" size={14} color="wallet" />
      <Text variant="caption">{rating.overallRating.toFixed(1)}</Text>
    </View>
  ) : (
    <Text variant="caption" color="mutedText" numberOfLines={1}>
      No verified rating
    </Text>
  );

/**
 * Partial, because the catalog spread into it may not be loaded yet.
 */
interface FiguresProps extends Partial<TailorCatalog> {
  count: number;
}

/**
 * An average of zero means there is none: it shows a dash without a star.
 */
function Figures({ count, ratingCount = 0, averageRating = 0 }: FiguresProps) {
  const colors = useColors();
  // One rating gives "1 verified work rating", three give "3 verified work ratings".
  const ratings = `${ratingCount} verified work rating${ratingCount === 1 ? '' : 's'}`;
  return (
    <View style={styles.figures}>
      <View style={styles.figure}>
        <Text variant="figure">{count}</Text>
        <Text variant="note" color="mutedText">
          Visible completed works
        </Text>
      </View>
      <View style={[styles.figure, styles.second, { borderColor: colors.border }]}>
        <View style={styles.stars}>
          <Text variant="figure">{averageRating ? averageRating.toFixed(1) : '—'}</Text>
          {averageRating > 0 && <Icon name="star" size={20} color="wallet" />}
        </View>
        <Text variant="note" color="mutedText">
          {ratingCount ? ratings : 'No verified ratings yet'}
        </Text>
      </View>
    </View>
  );
}

/**
 * Fills the shared WorkPage for a client: VisibleMedia draws the media, and the link to a job and
 * the rating go between the description and the media.
 */
const RatedWorkPage = ({ work, rating, onBack }: RatedWork & { onBack: () => void }) => (
  <WorkPage
    work={work}
    Media={VisibleMedia}
    onBack={onBack}
    middle={
      <>
        {work.verificationReadiness === 'orvanta_order_linked' && (
          <View style={styles.stars}>
            <Icon name="shield-checkmark" size={18} color="success" />
            <Text variant="label">Orvanta job linked</Text>
          </View>
        )}
        <RatingCard rating={rating} />
      </>
    }
  />
);

/**
 * Shows the rating of this one work, or a sentence in its place when there is none.
 */
function RatingCard({ rating }: { rating?: BrovikJobRating }) {
  // The list is built before the rating is known to exist, hence the optional access. "as const"
  // keeps each pair a tuple, so name and score keep their own types.
  const aspects = [
    ['Workmanship', rating?.workmanshipRating],
    ['Fit', rating?.fitRating],
    ['Timeliness', rating?.timelinessRating],
    ['Communication', rating?.communicationRating],
  ] as const;
  // Aspects without a score are left out: a missing one becomes NaN, and NaN > 0 is false. A fit
  // of 4 reads "Fit 4/5". Quotation marks are drawn only around a review that has text.
  return (
    <Card style={styles.rating}>
      <CardTitle>Customer Rating for this Work</CardTitle>
      {rating ? (
        <>
          <View style={styles.stars}>
            <Icon name="star" size={20} color="wallet" />
            <Text variant="heading">{rating.overallRating.toFixed(1)}</Text>
            <Text color="mutedText">out of 5</Text>
          </View>
          <Text variant="note" color="mutedText">
            {`${rating.customerDisplayName} · Verified Client`}
          </Text>
          {rating.reviewText !== '' && <Text>{`“${rating.reviewText}”`}</Text>}
          <View style={styles.aspects}>
            {aspects.map(
              ([name, score]) =>
                Number(score) > 0 && (
                  <Text key={name} variant="note" color="softText">
                    {`${name} ${Number(score).toFixed(0)}/5`}
                  </Text>
                ),
            )}
          </View>
        </>
      ) : (
        <Text variant="note" color="mutedText">
          No verified customer rating has been recorded for this completed work.
        </Text>
      )}
    </Card>
  );
}

/**
 * Both figures take half of the width, and the second carries the dividing line on its left.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: {
    gap: spacing.medium,
    paddingTop: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.gutter,
  },
  tailor: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  words: { flex: 1 },
  figures: { flexDirection: 'row' },
  figure: { flex: 1 },
  second: { paddingLeft: spacing.medium, borderLeftWidth: 1 },
  stars: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  rating: { gap: spacing.small },
  aspects: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.medium },
});

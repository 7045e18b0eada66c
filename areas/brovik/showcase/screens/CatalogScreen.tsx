/*
 * Shows the completed works of the business as a searchable grid, and in the same place the pages
 * of the form that adds one. Shared state decides what appears: the step of entryForm comes first,
 * then the openedId of catalog, and the grid is what remains. The grid writes its search text, the
 * Recent choice and the opened id back into catalog, so these choices are still there when it is
 * drawn again after a work or a step.
 */
import { type ComponentType, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { timeOf } from '@/base/fields';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { Icon } from '@/ui/Icon';
import { PageFooter } from '@/ui/PageFooter';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { usePull } from '@/ui/usePull';
import type { BrovikCatalogItem } from '../../records/showcase/catalogue';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { catalog, catalogLoader } from '../catalog';
import { type CatalogStep, entryForm, openStep, startCatalogEntry } from '../entryForm';
import { formatCatalogBytes, isFound, mediaOf } from '../works';
import { CatalogEntryDetail } from './CatalogEntryDetail';
import { DetailsStep } from './entry/DetailsStep';
import { MediaStep } from './entry/MediaStep';
import { ReviewStep } from './entry/ReviewStep';
import { SettingsStep } from './entry/SettingsStep';
import { StorageView } from './StorageView';
import { WorkCard, WorksGrid } from './WorksGrid';

/**
 * 'home' is left out because it stands for no step page. The Record type demands a component for
 * each other step, so a step added to CatalogStep without a page here fails type checking.
 */
const steps: Record<Exclude<CatalogStep, 'home'>, ComponentType> = {
  details: DetailsStep,
  media: MediaStep,
  review: ReviewStep,
  settings: SettingsStep,
  storage: StorageView,
};

/** The finished works of the business, and the form for them. */
export function CatalogScreen() {
  // The hooks stay above the early return for a step, since React needs the same hooks in the same
  // order on each render.
  const workspace = useWorkspace();
  const step = useSlice(entryForm, (now) => now.step);
  const works = useSlice(catalog, (now) => now.catalog);
  const openedId = useSlice(catalog, (now) => now.openedId);
  const open = (id: string) => catalog.change(workspace, { openedId: id });
  // A step wins over an opened work. openedId is left alone meanwhile, so going back to 'home'
  // shows that work again if one was open.
  if (step !== 'home') {
    const Step = steps[step];
    return <Step />;
  }
  // An id that matches no work gives undefined and so leads back to the grid, also when the opened
  // work drops out of the catalog.
  const opened = works.find(({ id }) => id === openedId);
  return opened ? (
    <CatalogEntryDetail work={opened} onBack={() => open('')} />
  ) : (
    <Works onOpen={open} />
  );
}

/**
 * Ninety days in milliseconds, 7,776,000,000, the unit of Date.now.
 */
const recently = 90 * 24 * 60 * 60 * 1000;

/** The day of completion, or else of the last change. */
const momentOf = ({ completionDate, updatedAt, createdAt }: BrovikCatalogItem): number =>
  timeOf(completionDate || updatedAt || createdAt || 0);

/**
 * One sign is enough: an entry of another kind still counts as completed when it has a job source
 * or a completion date.
 */
const isCompletedWork = ({ catalogKind, jobSource, completionDate }: BrovikCatalogItem) =>
  catalogKind === 'completed_work_portfolio' || Boolean(jobSource || completionDate);

/**
 * The grid itself. It keeps no copy of the works: on each render it filters and sorts the catalog
 * slice again, so a new search text takes effect at once.
 */
function Works({ onOpen }: { onOpen: (id: string) => void }) {
  const workspace = useWorkspace();
  const { catalog: all, storage, search, isRecent } = useSlice(catalog, (now) => now);
  const pull = usePull(workspace.refresh);
  // Date.now is handed over uncalled, so React runs it once, on mounting. The limit for recent
  // works therefore stays put between renders and moves on only when the grid is mounted anew.
  const [openedAt] = useState(Date.now);
  // The filters build a new array before sort, which works in place, so the list held in the
  // shared slice keeps its order. A grid opened on day 100 has its limit at day 10, and with
  // Recent chosen only works with a later moment stay. The newest come first.
  const works = all
    .filter((work) => isCompletedWork(work) && isFound(work, search))
    .filter((work) => !isRecent || momentOf(work) > openedAt - recently)
    .sort((a, b) => momentOf(b) - momentOf(a));

  // All and Recent are two sides of the one isRecent flag, so exactly one of them is selected. The
  // third chip filters nothing: it shows the used storage, or a dash until that is known, and
  // opens the storage step.
  const header = (
    <View style={styles.header}>
      <View>
        <Text variant="title">My Catalog</Text>
        <Text variant="note" color="mutedText">
          A showcase of work you have completed
        </Text>
      </View>
      <SearchField
        value={search}
        placeholder="Search your Catalog…"
        onChangeText={(text) => catalog.change(workspace, { search: text })}
      />
      <View style={styles.chips}>
        <Chip
          label="All"
          selected={!isRecent}
          onPress={() => catalog.change(workspace, { isRecent: false })}
        />
        <Chip
          label="Recent"
          selected={isRecent}
          onPress={() => catalog.change(workspace, { isRecent: true })}
        />
        <Chip
          label={`${storage ? formatCatalogBytes(storage.usedBytes) : '—'} used`}
          accessibilityLabel="Storage & Media Policy"
          onPress={() => openStep(workspace, 'storage')}
        />
      </View>
    </View>
  );
  // The status gets both the unfiltered records and the number left after filtering. That lets the
  // note tell an empty catalog from one whose entries are all filtered out.
  const status = (
    <RecordsStatus
      loader={catalogLoader}
      records={all}
      shown={works.length}
      empty={{
        icon: 'images-outline',
        title: 'No completed work recorded yet',
        note: all.length
          ? 'Try other words.'
          : 'Create a Catalog entry for a garment or job you have actually completed.',
      }}
    />
  );
  // The spread of pull supplies the onRefresh and refreshing that WorksGrid requires.
  return (
    <View style={styles.screen}>
      <WorksGrid rows={works} header={header} status={status} {...pull} keyOf={({ id }) => id}>
        {(work) => (
          <WorkCard
            work={work}
            note={work.fabricType}
            aside={<Counts work={work} />}
            onPress={() => onOpen(work.id)}
          />
        )}
      </WorksGrid>
      <PageFooter>
        <Button icon="add" label="Add Catalog Entry" onPress={() => startCatalogEntry(workspace)} />
      </PageFooter>
    </View>
  );
}

/**
 * Whatever is not a video counts as a picture: five media with two videos give three pictures. The
 * row is one accessible element with a spoken label, since icons beside bare numbers would tell a
 * screen reader little.
 */
function Counts({ work }: { work: BrovikCatalogItem }) {
  const media = mediaOf(work);
  const videos = media.filter(({ type }) => type === 'video').length;
  const pictures = media.length - videos;
  // Any visibility other than 'client_visible' counts as hidden, a missing one included.
  const isHidden = work.visibility !== 'client_visible';
  return (
    <View
      accessible
      aria-label={`${pictures} pictures, ${videos} videos${isHidden ? ', not visible to clients' : ''}`}
      style={styles.counts}
    >
      {isHidden && <Icon name="eye-off-outline" size={14} color="warning" />}
      {work.verificationReadiness === 'orvanta_order_linked' && (
        <Icon name="shield-checkmark" size={14} color="success" />
      )}
      <Icon name="image-outline" size={14} color="mutedText" />
      <Text variant="caption">{pictures}</Text>
      <Icon name="videocam-outline" size={14} color="mutedText" />
      <Text variant="caption">{videos}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: {
    gap: spacing.snug,
    paddingTop: spacing.medium,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.medium,
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  counts: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
});

/*
 * Lists the draft's photos and videos, starts uploads, and opens the label sheet on a chosen item.
 * Adding depends on the catalog's media policy and on no upload running, while the items
 * themselves live in the shared entry draft. A finished upload leads straight to labelling: its id
 * becomes `labelledId`, and the sheet looks that id up in the draft. Back returns to details, and
 * Next opens the review once no upload is running.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { CatalogMediaType } from '@/contract/catalogMedia';
import { sharedFileAddress } from '@/server/storageDownloads';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { ListRow } from '@/ui/ListRow';
import { MediaTiles } from '@/ui/records/MediaTiles';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useIsRunning } from '../../../workspace/screens/useIsRunning';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { catalog } from '../../catalog';
import { entryForm, openStep } from '../../entryForm';
import { removeCatalogMediaFromEntry, uploadCatalogMedia, uploadTask } from '../../entryMedia';
import { formatCatalogBytes } from '../../works';
import { LabelSheet } from './LabelSheet';
import { StepPage } from './StepPage';

export function MediaStep() {
  const workspace = useWorkspace();
  const { draft, uploading, status } = useSlice(entryForm, (now) => now);
  // Covers pictures and videos alike, as both share one upload task. `uploading` then tells which
  // kind it is, so the video button shows itself busy only for a video.
  const isUploading = useIsRunning(uploadTask);
  const policy = useSlice(catalog, (now) => now.policy);
  const storageError = useSlice(catalog, (now) => now.storageError);
  // Keeps an id rather than the media object, so the sheet gets the current item after each label
  // change. An empty string, or the id of a removed item, matches no media and leaves the sheet
  // closed.
  const [labelledId, setLabelledId] = useState('');
  // The photo tiles report an index, which is valid only in this filtered list. With a video first
  // and two photos after it, tile 0 is the second item of `draft.media`, so handlers must read
  // from `pictures`.
  const pictures = draft.media.filter(({ type }) => type === 'image');
  const videos = draft.media.filter(({ type }) => type === 'video');
  // False as well while the policy has not loaded, since `policy` is then missing. The photo tile
  // disappears in that case, while the video button stays visible but disabled.
  const canAdd = Boolean(policy?.configured) && !isUploading;
  // An upload that yields no media leaves the selection alone, so no sheet opens. What the user
  // learns then comes from `status`, shown below the video button and coloured as an error when
  // its text contains "failed" in any case.
  const add = async (type: CatalogMediaType) => {
    const added = await uploadCatalogMedia(workspace, type);
    if (added) setLabelledId(added.mediaId);
  };
  // Three pictures with a maximum of 10 read "3 / 10". A missing maximum, or one of 0, prints "CC"
  // in its place.
  const countOf = (media: readonly unknown[], max?: number) => `${media.length} / ${max || 'CC'}`;
  return (
    <StepPage title="Add Media" step={1} onBack={() => openStep(workspace, 'details')}>
      {!policy && (
        <Banner
          kind="warning"
          message={storageError || 'Photos and videos can be added once there is a connection.'}
        />
      )}
      {policy && !policy.configured && (
        <Banner
          kind="warning"
          message="Ridaviv Ozozaz media policy is not configured. Media uploads stay disabled until then."
        />
      )}
      <View style={styles.head}>
        <SectionLabel>Photos</SectionLabel>
        <Text variant="caption" color="mutedText">
          {countOf(pictures, policy?.tier?.maxPicturesPerEntry)}
        </Text>
      </View>
      <Text variant="note" color="mutedText">
        Upload and label views of this completed job
      </Text>
      <MediaTiles
        name="Photo"
        media={pictures.map(({ url }) => ({ uri: sharedFileAddress(url) ?? '' }))}
        onOpen={(index) => setLabelledId(pictures[index]?.mediaId ?? '')}
        onRemove={(index) => removeCatalogMediaFromEntry(workspace, pictures[index]?.mediaId ?? '')}
        add={canAdd ? { label: 'Add Photo', onPress: () => void add('image') } : undefined}
      />
      <View style={styles.head}>
        <SectionLabel>Videos</SectionLabel>
        <Text variant="caption" color="mutedText">
          {countOf(videos, policy?.tier?.maxVideosPerEntry)}
        </Text>
      </View>
      <Text variant="note" color="mutedText">
        Video duration and size are verified on Halvern
      </Text>
      {videos.map(({ mediaId, label, sizeBytes, durationSeconds }) => (
        <ListRow
          key={mediaId}
          title={label || 'Video view'}
          note={`${durationSeconds ? `${durationSeconds.toFixed(1)}s · ` : ''}${formatCatalogBytes(sizeBytes)}`}
          onPress={() => setLabelledId(mediaId)}
        />
      ))}
      <Button
        compact
        kind="quiet"
        icon="videocam-outline"
        label="Add Video"
        disabled={!canAdd}
        busy={isUploading && uploading === 'video'}
        onPress={() => void add('video')}
      />
      {status !== '' && (
        <Text
          variant="note"
          accessibilityLiveRegion="polite"
          color={/failed/i.test(status) ? 'dangerText' : 'mutedText'}
        >
          {status}
        </Text>
      )}
      <ButtonRow>
        <Button kind="quiet" label="Back" onPress={() => openStep(workspace, 'details')} />
        <Button
          label="Next: Review"
          disabled={isUploading}
          onPress={() => openStep(workspace, 'review')}
        />
      </ButtonRow>
      <LabelSheet
        media={draft.media.find(({ mediaId }) => mediaId === labelledId)}
        onClose={() => {
          // Both happen on every way out of the sheet: the empty id closes it, and the cleared
          // status removes the last upload message from the page.
          setLabelledId('');
          entryForm.change(workspace, { status: '' });
        }}
      />
    </StepPage>
  );
}

/**
 * The negative bottom margin draws the note below closer to its section heading.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginTop: spacing.small,
    marginBottom: -spacing.small,
  },
});

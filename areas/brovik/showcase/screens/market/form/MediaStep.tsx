/*
 * Shows the listing's photos and videos in two groups and adds or removes them. Both groups are
 * filtered from the one media list in the form, and uploads and removals go through functions that
 * work on the workspace, so this step holds only the state of the running upload.
 */
import { StyleSheet, View } from 'react-native';

import { sharedFileAddress } from '@/server/storageDownloads';
import { useTask } from '@/store/useTask';
import { MediaTiles } from '@/ui/records/MediaTiles';
import { SectionLabel } from '@/ui/SectionLabel';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { workspaceAlert } from '../../../../workspace/alerts';
import { Section } from '../../../../workspace/screens/Section';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { removeListingMedia, uploadListingMedia } from '../../../listings/listingMedia';
import { useListingForm } from './useListingForm';

/**
 * The type does double duty: it filters the media for its group and tells uploadListingMedia what
 * to add. "as const" keeps the values as literal types instead of plain strings.
 */
const kinds = [
  { type: 'image', name: 'Photo', icon: 'images-outline' },
  { type: 'video', name: 'Video', icon: 'videocam-outline' },
] as const;

export function MediaStep() {
  const workspace = useWorkspace();
  const { media } = useListingForm();
  // One task serves both groups. While a photo uploads, the tile for adding a video is disabled
  // too, and a single spinner stands below them. A failure shows as an alert.
  const uploading = useTask('Unable to upload listing media.', {
    onFailure: (problem) => workspaceAlert(workspace, 'error', 'Market Media Upload', problem),
  });
  return (
    <Section
      title="Inspection Media"
      note="Add clear garment photos and videos for buyer inspection."
    >
      {kinds.map(({ type, name, icon }) => {
        // The tiles report an index within their own group, so the removal looks up the id here
        // and not in the full list. With a photo, a video and a photo, the second photo has index
        // 1 in its group but 2 in media.
        const ofKind = media.filter((each) => each.type === type);
        return (
          <View key={type} style={styles.kind}>
            <SectionLabel>{`${name}s`}</SectionLabel>
            <MediaTiles
              name={name}
              media={ofKind.map(({ url }) => ({
                uri: sharedFileAddress(url) ?? '',
                isVideo: type === 'video',
              }))}
              onRemove={(index) => removeListingMedia(workspace, ofKind[index]?.id ?? '')}
              add={{
                icon,
                label: `Add ${name}`,
                disabled: uploading.isBusy,
                // The promise is dropped on purpose with void, since a press handler returns
                // nothing; onFailure above reports what goes wrong.
                onPress: () => void uploading.run(() => uploadListingMedia(workspace, type)),
              }}
            />
          </View>
        );
      })}
      {uploading.isBusy && (
        <View style={styles.uploading}>
          <Spinner size={20} />
          <Text variant="note" color="mutedText">
            Uploading…
          </Text>
        </View>
      )}
    </Section>
  );
}

const styles = StyleSheet.create({
  kind: { gap: spacing.small },
  uploading: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
});

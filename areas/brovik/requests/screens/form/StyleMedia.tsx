/*
 * Lets the client add and remove the style pictures or videos of the request, one list for each
 * use of the component. The name of the list picks the words, the limit and the form field, and is
 * handed on to pickStyles and removeStyle, which change the form; the new list then comes back
 * through the slice.
 */
import { StyleSheet, View } from 'react-native';

import { VideoFrame } from '@/platform/media/VideoFrame';
import { useTask } from '@/store/useTask';
import { FieldError, FieldLabel } from '@/ui/forms/FieldLabel';
import { IconButton } from '@/ui/IconButton';
import { MediaTiles } from '@/ui/records/MediaTiles';
import { radii, spacing } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { requestForm } from '../../requestForm';
import { maxStyles, pickStyles, removeStyle } from '../../requestMedia';

/**
 * The keys must match those of maxStyles, as both are looked up with the same list name.
 */
const words = {
  styleImages: { label: 'Style Images', name: 'Image', icon: 'images-outline' },
  styleVideos: { label: 'Style Videos', name: 'Video', icon: 'videocam-outline' },
} as const;

/** Pictures or videos that show how the garment should look. */
export function StyleMedia({ list }: { list: keyof typeof maxStyles }) {
  const workspace = useWorkspace();
  const media = useSlice(requestForm, (now) => now[list]);
  const picking = useTask('This file could not be opened.');
  const { label, name, icon } = words[list];
  const max = maxStyles[list];
  const isVideos = list === 'styleVideos';
  // Videos get frames of their own, so MediaTiles receives an empty list for them and serves just
  // for the add tile. Removal goes by position, so the index must come from the same list that is
  // drawn. At the limit, for example 3 of 3, add is undefined.
  return (
    <View style={styles.field}>
      <FieldLabel label={`${label} (Up to ${max})`} aside={`${media.length}/${max} added`} />
      {isVideos &&
        media.map(({ id, uri }, index) => (
          <View key={id} style={styles.video}>
            <VideoFrame address={uri} />
            <IconButton
              icon="close"
              label={`Remove Video ${index + 1}`}
              onPress={() => removeStyle(workspace, list, index)}
              style={styles.remove}
            />
          </View>
        ))}
      <MediaTiles
        media={isVideos ? [] : media}
        name={name}
        onRemove={(index) => removeStyle(workspace, list, index)}
        add={
          media.length < max
            ? {
                icon,
                label: `Add ${name}`,
                onPress: () => void picking.run(() => pickStyles(workspace, list)),
              }
            : undefined
        }
      />
      <FieldError error={picking.problem} />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: spacing.small },
  video: { height: 150, borderRadius: radii.medium, overflow: 'hidden' },
  remove: { position: 'absolute', top: 0, right: 0 },
});

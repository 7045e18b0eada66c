/*
 * Shows the fabric photo of the request form, or a camera tile while there is none, and opens the
 * picker on a press. `pickFabricImage` writes the new photo into the `requestForm` slice, from
 * which it comes back here.
 */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';

import { files } from '@/platform/storage/files';
import { useTask } from '@/store/useTask';
import { FieldError } from '@/ui/forms/FieldLabel';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { requestForm } from '../../requestForm';
import { pickFabricImage } from '../../requestMedia';

export function FabricPhoto() {
  const workspace = useWorkspace();
  const colors = useColors();
  const photo = useSlice(requestForm, (now) => now.fabricPhoto);
  // Covers picking and reading only. `pickFabricImage` swallows a failed upload, which is kept in
  // the form's `preparationError` instead, so it doesn't appear below this line.
  const picking = useTask('This picture could not be opened.');
  return (
    <View>
      <Touchable
        onPress={() => void picking.run(() => pickFabricImage(workspace))}
        style={styles.line}
      >
        {photo ? (
          <Image source={files.sourceOf(photo.uri)} contentFit="cover" style={styles.photo} />
        ) : (
          <View style={[styles.photo, { backgroundColor: colors.raised }]}>
            <Icon name="camera-outline" color="softText" />
          </View>
        )}
        <Text variant="note" color="softText" style={styles.label}>
          {photo ? 'Fabric photo attached — tap to replace' : 'Add fabric photo'}
        </Text>
      </Touchable>
      <FieldError error={picking.problem} />
    </View>
  );
}

/**
 * Photo and placeholder share one 56-point square, so the line keeps its layout when a photo
 * arrives.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug, minHeight: sizes.touch },
  photo: {
    width: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.tile,
  },
  label: { flex: 1 },
});

/*
 * Lets the user add, see and remove a single picture, which the parent holds. The tile for adding
 * is there only while there is no picture, so another one can be picked only after removal. A
 * failed attempt leaves the picture alone and shows a message below.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import { type PickedMedia, pickImage } from '@/platform/media/imageLibrary';
import { MediaTiles } from '../records/MediaTiles';
import { FieldError, FieldLabel } from './FieldLabel';

interface PictureFieldProps {
  label: string;
  picture: { uri: string } | undefined;
  /** Gets null when the picture is removed. */
  onChange: (picture: PickedMedia | null) => void;
}

/** One picture from the phone's library. */
export function PictureField({ label, picture, onChange }: PictureFieldProps) {
  const [failure, setFailure] = useState('');
  const add = async () => {
    try {
      // Without a picked picture the parent hears nothing, but an earlier message still goes away.
      const picked = await pickImage(0.8);
      if (picked) onChange(picked);
      setFailure('');
    } catch (raised) {
      // This also catches what onChange throws.
      setFailure(sanitizeUserFacingError(raised, 'This picture could not be opened.'));
    }
  };
  return (
    <View style={styles.field}>
      <FieldLabel label={label} />
      <MediaTiles
        media={picture ? [picture] : []}
        name={label}
        onRemove={() => onChange(null)}
        add={picture ? undefined : { label: `Add ${label}`, onPress: () => void add() }}
      />
      <FieldError error={failure} />
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: 8 } });

import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import { type PickedMedia, pickImage } from '@/platform/media/imageLibrary';
import { MediaTiles } from '../records/MediaTiles';
import { FieldError, FieldLabel } from './FieldLabel';

interface PictureFieldProps<Picture> {
  label: string;
  /** What one picture is, for screen readers and on the tile that adds one. */
  name?: string;
  pictures: readonly Picture[];
  onChange: (pictures: (Picture | PickedMedia)[]) => void;
  max?: number;
  /** From 0 to 1: pictures are made smaller where they are picked. */
  quality?: number;
  error?: string;
}

/** Pictures from the phone's library, beside those that are there already. */
export function PictureField<Picture extends { uri: string }>({
  label,
  name = 'Image',
  pictures,
  onChange,
  max = 1,
  quality = 0.8,
  error,
}: PictureFieldProps<Picture>) {
  const [failure, setFailure] = useState('');
  const add = async () => {
    try {
      const picked = await pickImage(quality);
      if (picked) onChange([...pictures, picked]);
      setFailure('');
    } catch (raised) {
      setFailure(sanitizeUserFacingError(raised, 'This picture could not be opened.'));
    }
  };
  return (
    <View style={styles.field}>
      <FieldLabel label={label} aside={max > 1 ? `${pictures.length}/${max} added` : undefined} />
      <MediaTiles
        media={pictures}
        name={name}
        onRemove={(index) => onChange(pictures.filter((_, at) => at !== index))}
        add={
          pictures.length < max ? { label: `Add ${name}`, onPress: () => void add() } : undefined
        }
      />
      <FieldError error={failure || error} />
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: 8 } });

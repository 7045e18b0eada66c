/*
 * Collects the photo, name, purpose and invitation expiry for a group that is being founded. None
 * of it is kept here: each field reads from the studio's store and writes back through
 * studio.change with just the part that changed, so the entries outlive this step. The photo takes
 * a longer way, as the picked file is first kept as a draft file and only its uri enters the
 * store.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { files } from '@/platform/storage/files';
import { reasonOf } from '@/server/requestErrors';
import { keepDraftFile, removeDraftFiles } from '@/store/draftFiles';
import { Avatar } from '@/ui/Avatar';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import type { Studio } from '../../founding/studio';
import { pickGroupPhoto } from '../../groupPicture';
import { ExpiryPicker } from '../people/ExpiryPicker';

/**
 * Each limit is used twice, for the field and for its counter, so that the two cannot drift apart.
 */
const maxName = 50;
const maxPurpose = 200;

/**
 * Name and purpose are stored exactly as typed, outer spaces included; trimming is left to those
 * who read them.
 */
export function DetailsStep({ studio }: { studio: Studio }) {
  const { name, purpose, expiry } = useStore(studio.store);
  return (
    <>
      <GroupPhoto studio={studio} />
      <TextField
        label="Group Name"
        placeholder="e.g. Company, Project Team"
        maxLength={maxName}
        value={name}
        onChangeText={(text) => studio.change({ name: text })}
      />
      <Count length={name.length} max={maxName} />
      <TextField
        multiline
        label="Group Purpose (Optional)"
        placeholder={'Describe what this group is for…\ne.g. Team updates, project discussion'}
        maxLength={maxPurpose}
        value={purpose}
        onChangeText={(text) => studio.change({ purpose: text })}
      />
      <Count length={purpose.length} max={maxPurpose} />
      <View>
        <Text variant="strong">Invitation expiry</Text>
        <Text variant="note" color="mutedText">
          Invitations expire automatically after this period.
        </Text>
      </View>
      <ExpiryPicker value={expiry} onChange={(changed) => studio.change({ expiry: changed })} />
    </>
  );
}

/**
 * The length is that of a JavaScript string, in UTF-16 units, so "Team 🙂" counts as 7 and not 6.
 */
const Count = ({ length, max }: { length: number; max: number }) => (
  <Text variant="caption" color="mutedText" style={styles.count}>
    {length}/{max}
  </Text>
);

function GroupPhoto({ studio }: { studio: Studio }) {
  const colors = useColors();
  const { photo, name } = useStore(studio.store);
  // Handles picking, keeping and replacing in one go. If a step fails before the store is changed,
  // the former photo remains in place, and the message goes into the studio's error field rather
  // than being shown by this component.
  async function pick() {
    try {
      const picked = await pickGroupPhoto();
      // Leaving the library without a choice is no error and keeps the present photo.
      if (!picked) return;
      const { uri } = await keepDraftFile(picked);
      // The new uri enters the store before the old file is removed, so the store never points to
      // a file that is already gone. The photo in the next line is still the former one, since it
      // was read when this function was created.
      studio.change({ photo: uri });
      if (photo) removeDraftFiles([{ uri: photo }]);
    } catch (error) {
      studio.change({ error: reasonOf(error) || 'Could not open the photo library.' });
    }
  }
  // A photo's uri goes through files.sourceOf before it is displayed; the store holds the uri as
  // keepDraftFile returned it.
  return (
    <View style={styles.photo}>
      <Touchable
        accessibilityLabel={photo ? 'Change photo' : 'Add photo'}
        onPress={() => void pick()}
        style={styles.picture}
      >
        {photo ? (
          <Avatar name={name || 'Group'} uri={files.sourceOf(photo)} size={88} />
        ) : (
          <View style={[styles.empty, { borderColor: colors.outline }]}>
            <Icon name="camera-outline" color="accent" />
          </View>
        )}
        <Text variant="label" color="accent">
          {photo ? 'Change photo' : 'Add photo'}
        </Text>
      </Touchable>
      <View style={styles.about}>
        <Text variant="strong">Group Photo</Text>
        <Text variant="note" color="mutedText">
          Add a photo that helps members recognise the group.
        </Text>
      </View>
    </View>
  );
}

/**
 * The empty circle measures 88, like the avatar that replaces it, so the row does not jump when a
 * photo is added.
 */
const styles = StyleSheet.create({
  photo: { flexDirection: 'row', alignItems: 'center', gap: spacing.medium },
  picture: { alignItems: 'center', gap: spacing.small, borderRadius: radii.medium },
  empty: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 88,
    height: 88,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderRadius: radii.round,
  },
  about: { flex: 1 },
  count: { alignSelf: 'flex-end', marginTop: -6 },
});

/*
 * Lets the user fill a fixed set of slots with pictures from the library and answers the question
 * with them as JSON. The pictures are kept in a draft named by `form`, which starts from the
 * former answer. `pick` asks for permission, lets the user choose, keeps the file and only then
 * changes the draft. Slots and pictures belong together by index, so positions must survive every
 * change.
 */
import { Image, StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { pickPortrait, requestLibraryPermission } from '@/platform/media/imageLibrary';
import { files } from '@/platform/storage/files';
import { keepDraftFile } from '@/store/draftFiles';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { type Photos, photoSlots, photosOf } from './photos';

interface PhotoProjectionProps {
  /** The name of the draft with what was chosen. */
  form: string;
  /** The former answer. */
  answer?: string;
  /**
   * Receives the list as JSON text, in which an unfilled slot before a filled one is null.
   */
  onAnswer: (answer: string) => void;
}

/** The question that is answered with photographs. They stay on the phone. */
export function PhotoProjection({ form, answer, onAnswer }: PhotoProjectionProps) {
  const colors = useColors();
  const [photos, setPhotos] = useDraft(form, photosOf(answer));
  const picking = useTask('The picture could not be opened.', { alertTitle: 'Photo' });

  // Both early ways out, no permission and nothing picked, return before `setPhotos`, so the draft
  // stays as it was.
  const pick = (slot: number, kind: string) =>
    picking.run(async () => {
      // A refusal gets its own alert and a plain return. Throwing instead would make it a failure
      // of the task, whose message speaks of a picture that could not be opened.
      if (!(await requestLibraryPermission())) {
        const message = 'Allow photo access to choose your professional images.';
        brovikAlertAlert('Photo access needed', message);
        return;
      }
      const picked = await pickPortrait('library');
      if (!picked) return;
      // The draft stores the address of the kept file and not that of the picked one, so the
      // picture does not hang on the picker's own copy.
      const { uri } = await keepDraftFile(picked);
      // The updater works on the list as it is now. `photos` dates from the moment of the press,
      // and another slot may have been filled while the library was open.
      setPhotos((before) => {
        // Brings the list to one entry per slot, with null for the unfilled ones, so that writing
        // to a late slot leaves no holes.
        const after: Photos = photoSlots.map((_slot, index) => before[index] ?? null);
        after[slot] = { uri, kind };
        // Drops the empty slots after the last picture but keeps those before it. With four slots
        // and only index 2 filled, the list is null, null, picture, null; the last filled index is
        // 2, so the first 3 entries remain.
        return after.slice(0, after.findLastIndex(Boolean) + 1);
      });
    });

  // Continuing does not require a picture: an empty list is answered as "[]".
  return (
    <View style={styles.step}>
      <Text color="softText">
        Your images are part of your professional introduction. Choose photographs that represent
        how you want clients and business associates to perceive you.
      </Text>
      <View style={styles.grid}>
        {photoSlots.map(({ label, kind }, index) => (
          <Touchable
            key={label}
            accessibilityLabel={label}
            onPress={() => void pick(index, kind)}
            style={[styles.slot, { backgroundColor: colors.surface }]}
          >
            {photos[index] ? (
              <Image source={{ uri: files.sourceOf(photos[index].uri) }} style={styles.picture} />
            ) : (
              <View style={styles.picture}>
                <Icon
                  name={kind === 'corporate' ? 'business-outline' : 'camera-outline'}
                  size={32}
                  color="mutedText"
                />
              </View>
            )}
            <Text variant="caption" color="mutedText" style={styles.label}>
              {label}
            </Text>
          </Touchable>
        ))}
      </View>
      <Button label="Continue with these images" onPress={() => onAnswer(JSON.stringify(photos))} />
    </View>
  );
}

/**
 * A basis of 45% puts two slots in a row, as three would need 135%; a single one left over grows
 * to the full width. `picture` serves both the image and its placeholder, so a slot keeps its
 * height when it is filled.
 */
const styles = StyleSheet.create({
  step: { gap: spacing.medium },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  slot: { flexGrow: 1, flexBasis: '45%', borderRadius: radii.large, overflow: 'hidden' },
  picture: { alignItems: 'center', justifyContent: 'center', width: '100%', aspectRatio: 1.3 },
  label: { padding: 10, textAlign: 'center' },
});

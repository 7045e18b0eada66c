/*
 * Turns pictures of a finished business card into a card of its own. Picked images are first kept
 * as draft files, and a draft stored under "existing-card" refers to them together with the label.
 * Saving passes the label and pictures to createExistingCard; only after success are the draft and
 * its files given up and the choice moved to the templates. Errors from picking and a missing
 * front appear as the page's refusal message.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { CardSide } from '@/contract/cards/document';
import { type PickedImage, pickImage } from '@/platform/media/imageLibrary';
import { files } from '@/platform/storage/files';
import { keepDraftFile, removeDraftFiles } from '@/store/draftFiles';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { createExistingCard } from '../../studio/creation';
import { errorText } from '../../studio/studio';
import { useIsBusy, useStudio } from '../studioContext';
import { StudioPage } from './StudioPage';
import { WayChoice, type WayChoiceProps } from './WayChoice';

/**
 * The casts widen the type: from a bare null TypeScript would infer null alone, and no picked
 * image could be stored later. The label starts filled in, and its field cuts input to 90
 * characters.
 */
const emptyDraft = {
  label: 'My Existing Business Card',
  front: null as PickedImage | null,
  back: null as PickedImage | null,
};

/** Makes a card of the pictures of a finished one. */
export function BcgExistingCardWizard({ choice }: { choice: WayChoiceProps }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const [draft, setDraft, dropDraft] = useDraft('existing-card', emptyDraft);
  const { label } = draft;
  const [message, setMessage] = useState('');
  // Translates the stored uri into one that can be displayed and sent. The draft keeps the
  // untranslated uri, which the file removal below works with.
  const shown = (image: PickedImage | null) =>
    image && { ...image, uri: files.sourceOf(image.uri) };
  const [front, back] = [shown(draft.front), shown(draft.back)];

  // Serves both sides; the side doubles as the key in the draft, so CardSide and the draft's field
  // names must agree.
  async function pick(side: CardSide) {
    try {
      const image = await pickImage();
      // Nothing picked: the earlier picture and any message stay as they are.
      if (!image) return;
      // The picture is kept before the draft mentions it. If keeping fails, the catch shows the
      // error and the earlier picture remains in use.
      const kept = await keepDraftFile(image);
      setDraft((now) => ({ ...now, [side]: kept }));
      const { [side]: earlier } = draft;
      // Removed only after the draft has been pointed at the new file; the other way round, a
      // failure in between would leave the draft naming a file that is gone.
      if (earlier) removeDraftFiles([earlier]);
      setMessage('');
    } catch (error) {
      setMessage(errorText(error));
    }
  }

  async function send() {
    // The footer button is disabled without a front as well; this check also narrows the type, so
    // that front is not null in the call below. The back may be null.
    if (!front) return setMessage('Select the front image first.');
    setMessage('');
    // On failure the draft and its files survive, so nothing has to be picked again.
    if (!(await createExistingCard(studio, label, front, back))) return;
    dropDraft();
    // Takes the images from the draft, not front and back, whose uris have been translated. This
    // render's draft value is still readable after dropDraft; the filter leaves out a side that
    // was not picked.
    removeDraftFiles([draft.front, draft.back].filter((image) => image !== null));
    choice.onChoose('templates');
  }

  return (
    <StudioPage
      refusal={message}
      footer={
        <Button
          label="Save existing card to My card designs"
          accessibilityLabel="Save uploaded business card"
          busy={disabled}
          disabled={!front}
          onPress={send}
        />
      }
    >
      <WayChoice {...choice} />
      <View style={styles.words}>
        <Text variant="heading">Use an existing business card</Text>
        <Text variant="note" color="mutedText">
          Keep your company’s finished design exactly as supplied. Upload the front and, optionally,
          the back. Each uploaded card becomes a separate private slot in My card designs. No
          redesign required.
        </Text>
      </View>
      <TextField
        label="Card / company label"
        accessibilityLabel="Existing card label"
        value={label}
        maxLength={90}
        onChangeText={(text) => setDraft((now) => ({ ...now, label: text.slice(0, 90) }))}
      />
      <PictureField side="front" note="(required)" image={front} onPick={pick} />
      <PictureField side="back" note="(optional)" image={back} onPick={pick} />
    </StudioPage>
  );
}

interface PictureFieldProps {
  side: CardSide;
  note: string;
  image?: PickedImage | null;
  onPick: (side: CardSide) => void;
}

/**
 * The whole dashed box is the button, also once a picture is in it, so a second press replaces the
 * picture. The parent passes the translated image, whose uri can be displayed as it is.
 */
function PictureField({ side, note, image, onPick }: PictureFieldProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel={`Upload existing card ${side}`}
      onPress={() => onPick(side)}
      style={[styles.field, { backgroundColor: colors.surface, borderColor: colors.outline }]}
    >
      {image && <Image source={image.uri} contentFit="contain" style={styles.picture} />}
      <View style={styles.line}>
        <Icon
          name={image ? 'checkmark-circle' : 'image-outline'}
          size={20}
          color={image ? 'accent' : 'softText'}
        />
        <Text variant="label">
          Upload {side} {note} {image ? '— selected' : ''}
        </Text>
      </View>
    </Touchable>
  );
}

/**
 * The picture frame has a fixed ratio of 1.75, so 350 wide gives 200 high. As the image is fitted
 * with "contain", other proportions are shown whole, with white filling the rest.
 */
const styles = StyleSheet.create({
  words: { gap: spacing.tiny },
  field: {
    justifyContent: 'center',
    minHeight: 96,
    padding: spacing.small,
    gap: spacing.small,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderRadius: radii.medium,
  },
  picture: {
    width: '100%',
    aspectRatio: 1.75,
    backgroundColor: '#FFFFFF',
    borderRadius: radii.small,
  },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
  },
});

/*
 * Shows one picture or video in a sheet where its label can be typed, picked from suggestions, or
 * the item removed. The parent controls visibility through `media`: a value opens the sheet,
 * undefined closes it. Typing and picking go through the same `setLabel`, which stores the text at
 * once, so the text field and the chips stay in step.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { sharedFileAddress } from '@/server/storageDownloads';
import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { Sheet } from '@/ui/Sheet';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing } from '@/ui/theme';
import type { CatalogMedia } from '../../../records/showcase/media';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';
import { removeCatalogMediaFromEntry, setCatalogMediaLabel } from '../../entryMedia';
import { PageVideo, WorkMediaViewer } from '../WorkMedia';

/**
 * Value and label are the same text, so a picked chip writes exactly what it reads, and typing
 * "Front" by hand marks the "Front" chip as chosen.
 */
const choicesOf = (labels: string[]) => labels.map((label) => ({ value: label, label }));

/**
 * Keyed by the media's `type`, which is used directly as the index, so a further media type would
 * need its own list here.
 */
const suggested = {
  image: choicesOf([
    ...['Front', 'Back', 'Left Side', 'Right Side', 'Top View', 'Sleeve', 'Collar', 'Embroidery'],
    ...['Hemming', 'Finishing', 'Full Outfit', 'Other'],
  ]),
  video: choicesOf([
    ...['Full View', '360° View', 'Fitting', 'Walk View', 'Finishing', 'Embroidery', 'Other'],
  ]),
};

interface LabelSheetProps {
  /**
   * Comes from the draft's media on each render, so a label just stored shows up here again as the
   * field's value.
   */
  media: CatalogMedia | undefined;
  onClose: () => void;
}

/** Says what a picture or a video shows. */
export function LabelSheet({ media, onClose }: LabelSheetProps) {
  const workspace = useWorkspace();
  const [isEnlarged, setEnlarged] = useState(false);
  // With no media this falls back to "Photo", which gives the title a word while the sheet is
  // closed.
  const kind = media?.type === 'video' ? 'Video' : 'Photo';
  // Runs on every keystroke. The Save button therefore has nothing left to store and only closes
  // the sheet.
  const setLabel = (text: string) => {
    if (media) setCatalogMediaLabel(workspace, media.mediaId, text);
  };
  return (
    <Sheet visible={Boolean(media)} title={`Label ${kind}`} onClose={onClose}>
      {media && (
        <View style={styles.sheet}>
          {media.type === 'video' ? (
            <PageVideo media={media} />
          ) : (
            <Touchable
              accessibilityRole="imagebutton"
              accessibilityLabel="Enlarge Photo"
              feedback="fade"
              onPress={() => setEnlarged(true)}
            >
              <Image
                source={sharedFileAddress(media.url)}
                contentFit="contain"
                style={styles.picture}
              />
            </Touchable>
          )}
          {isEnlarged && (
            <WorkMediaViewer media={[media]} first={0} onClose={() => setEnlarged(false)} />
          )}
          <TextField
            label="Caption / Label"
            placeholder="Describe this garment view"
            value={media.label}
            onChangeText={setLabel}
          />
          <ChipChoices
            caption="Suggested Labels"
            choices={suggested[media.type]}
            chosen={media.label}
            onChoose={setLabel}
          />
          <Button label="Save Label" onPress={onClose} />
          <Button
            compact
            kind="dangerLink"
            label={`Remove ${kind}`}
            onPress={() => {
              // Closing first clears the parent's selection before the item leaves the draft. The
              // removal still works afterwards, because `media` in this handler is the value from
              // the render that drew the button.
              onClose();
              removeCatalogMediaFromEntry(workspace, media.mediaId);
            }}
          />
        </View>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  sheet: { gap: spacing.medium, paddingBottom: spacing.medium },
  picture: { height: 200, borderRadius: radii.medium },
});

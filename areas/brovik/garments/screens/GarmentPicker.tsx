/*
 * Lets a form choose a garment from the shared library or keep the words that were typed. The form
 * owns both the name and the garment: as long as the garment is null there is a search field with
 * results, and otherwise a card of the chosen one. Typing reports the text with null, a tapped
 * result reports its name with the garment, and changing the garment reports an empty name with
 * null, which brings the search back. The buttons that confirm a typed name or a chosen garment
 * need their callbacks.
 */
import { Image } from 'expo-image';
import { useContext, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { PictureViewer } from '@/ui/PictureViewer';
import { Pill } from '@/ui/records/Pill';
import { SearchField } from '@/ui/SearchField';
import { ShowPart } from '@/ui/ShowPart';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { matchingGarments, type PickedGarment } from '../library';
import { useGarmentPicture } from './useGarmentPicture';
import { useLibrary } from './useLibrary';

interface GarmentPickerProps {
  /** The garment's name, also if it isn't from the library. */
  name: string;
  garment: PickedGarment | null;
  /**
   * Called on every change of the text as well as on a choice. The search field shows `name`, so
   * the form has to store what it gets here or the typed letters won't stay.
   */
  onPick: (name: string, garment: PickedGarment | null) => void;
  /** For forms in which a typed name counts only once the person has said so. */
  onUse?: (name: string) => void;
  /** For forms that also have the chosen garment confirmed. */
  isAccepted?: boolean;
  onAccept?: () => void;
  disabled?: boolean;
}

/**
 * Cut after matching, in the library's order, so a garment further down is reached by typing more
 * of its words.
 */
const mostResults = 12;

/** Chooses a garment from the shared library, or takes the name that is typed. */
export function GarmentPicker({
  name,
  garment,
  onPick,
  onUse,
  disabled = false,
  ...acceptance
}: GarmentPickerProps) {
  // These hooks must stay above the return for a chosen garment: `garment` can switch between null
  // and a value from one render to the next, and the order of hooks may not change with it.
  const showPart = useContext(ShowPart);
  const picker = useRef<View>(null);
  if (garment) {
    return (
      <ChosenGarment
        {...acceptance}
        garment={garment}
        disabled={disabled}
        onChange={() => onPick('', null)}
      />
    );
  }
  // Android may flatten a view that only lays out its children; `collapsable={false}` keeps a
  // native view behind the ref, which `showPart` is given.
  return (
    <View ref={picker} collapsable={false} style={styles.picker}>
      <SearchField
        editable={!disabled}
        autoCapitalize="words"
        value={name}
        placeholder="Search garment, country, region or style"
        onChangeText={(text) => {
          // The keyboard would cover what is found.
          if (picker.current) showPart(picker.current, true);
          // Null even if the text equals a garment's name letter for letter: only a tap on a
          // result links the record to the library.
          onPick(text, null);
        }}
      />
      {name.trim() !== '' && !disabled && (
        <Results text={name} onPick={(found) => onPick(found.name, found)} onUse={onUse} />
      )}
    </View>
  );
}

/**
 * The region stands in for a missing country. Country "Ghana" with category "Dress" gives "Ghana •
 * Dress"; the category alone comes without the dot, and with none of the three the general words
 * are used.
 */
const placeOf = ({ country, region, category }: PickedGarment) =>
  [country || region, category].filter(Boolean).join(' • ') || 'Global garment';

interface ResultsProps {
  text: string;
  onPick: (garment: PickedGarment) => void;
  onUse?: (name: string) => void;
}

/**
 * Drawn only for text that isn't blank. For blank text `matchingGarments` returns the whole
 * library, and its first twelve would appear as if they had been found.
 */
function Results({ text, onPick, onUse }: ResultsProps) {
  const { entries: garments, isLoading, notice } = useLibrary('garments');
  const found = matchingGarments(garments, text).slice(0, mostResults);
  // The notice is filled only while the library itself is empty, so it goes before the words for a
  // search without a match. The button for the typed name stands outside this choice: it is there
  // while loading and also beside matches, and it passes on the trimmed text.
  return (
    <>
      {isLoading ? (
        <View style={styles.loading}>
          <Spinner size={18} />
          <Text variant="note" color="mutedText">
            Searching global garment library...
          </Text>
        </View>
      ) : found.length > 0 ? (
        <Card padded={false}>
          {found.map((garment, index) => (
            <ListRow
              key={garment.id}
              inset
              separator={index > 0}
              title={garment.name}
              note={placeOf(garment)}
              leading={<GarmentPicture address={garment.imageUri} size={40} />}
              onPress={() => onPick(garment)}
            />
          ))}
        </Card>
      ) : (
        <Text variant="note" color="mutedText">
          {notice ||
            (onUse
              ? 'If your garment is not listed, use the name you typed for this request.'
              : 'No matching garment. Your own words will do, too.')}
        </Text>
      )}
      {onUse && (
        <Button
          compact
          kind="quiet"
          label={`Use “${text.trim()}” as my garment`}
          onPress={() => onUse(text.trim())}
        />
      )}
    </>
  );
}

interface GarmentPictureProps {
  /**
   * Null and "" both draw the shirt icon instead, at half the size of the tile.
   */
  address: string | null;
  size: number;
}

function GarmentPicture({ address, size }: GarmentPictureProps) {
  const colors = useColors();
  return (
    <View style={[styles.picture, { width: size, height: size, backgroundColor: colors.raised }]}>
      {address ? (
        <Image source={address} contentFit="cover" style={styles.fill} />
      ) : (
        <Icon name="shirt-outline" size={size / 2} color="mutedText" />
      )}
    </View>
  );
}

interface ChosenGarmentProps extends Pick<GarmentPickerProps, 'isAccepted' | 'onAccept'> {
  garment: PickedGarment;
  disabled: boolean;
  onChange: () => void;
}

function ChosenGarment({
  garment,
  disabled,
  isAccepted = false,
  onAccept,
  onChange,
}: ChosenGarmentProps) {
  const colors = useColors();
  const [isLarge, setLarge] = useState(false);
  const { description, category, region, gender, culture } = garment;
  // With no image given, the lookup goes by id to the library's own picture, not to the address
  // kept in `garment`. If the library lacks that id or isn't there yet, the result is "": the icon
  // is drawn and the picture can't be pressed.
  const picture = useGarmentPicture()({ globalGarmentId: garment.id, garmentImage: null });
  // An empty or missing tag becomes an empty array, which `flatMap` leaves out, so the pills hold
  // real words only.
  const tags = [category, region, gender, culture].flatMap((tag) => tag || []);
  // `disabled` takes away the buttons for changing and accepting, but the picture can still be
  // enlarged and the note of acceptance stays. The accept button also goes once `isAccepted` is
  // true, when that note takes over.
  return (
    <Card style={styles.chosen}>
      <View style={styles.head}>
        <Touchable
          accessibilityLabel={`Picture of ${garment.name}`}
          disabled={!picture}
          feedback="fade"
          onPress={() => setLarge(true)}
        >
          <GarmentPicture address={picture} size={64} />
        </Touchable>
        <View style={styles.words}>
          <Text variant="strong">{garment.name}</Text>
          <Text variant="note" color="mutedText">
            {placeOf(garment)}
          </Text>
          {Boolean(description) && (
            <Text variant="note" color="softText" numberOfLines={6}>
              {description}
            </Text>
          )}
        </View>
      </View>
      {tags.length > 0 && (
        <View style={styles.tags}>
          {tags.map((tag) => (
            <Pill key={tag} label={tag} />
          ))}
        </View>
      )}
      {!disabled && (
        <View style={styles.head}>
          <Button
            compact
            kind="quiet"
            label="Change Garment"
            onPress={onChange}
            style={styles.words}
          />
          {onAccept && !isAccepted && (
            <IconButton
              icon="checkmark"
              label="Accept garment"
              color="success"
              onPress={onAccept}
              style={{ backgroundColor: colors.raised }}
            />
          )}
        </View>
      )}
      {isAccepted && (
        <View style={styles.accepted}>
          <Icon name="checkmark-circle" size={16} color="success" />
          <Text variant="note" color="success">
            Garment accepted
          </Text>
        </View>
      )}
      {isLarge && picture !== '' && (
        <PictureViewer address={picture} label={garment.name} onClose={() => setLarge(false)} />
      )}
    </Card>
  );
}

/**
 * The hidden overflow clips a picture to the tile's round corners. `words` also stretches the
 * change button, which leaves the accept button its own width at the end of the row.
 */
const styles = StyleSheet.create({
  picker: { gap: spacing.small },
  loading: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  picture: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.tile,
    overflow: 'hidden',
  },
  fill: { width: '100%', height: '100%' },
  chosen: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1, gap: 2 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  accepted: { flexDirection: 'row', alignItems: 'center', gap: 6 },
});

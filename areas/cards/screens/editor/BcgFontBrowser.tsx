import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { bcgIsCuratedFont } from '@/contract/cards/fonts';
import { useAppStore } from '@/store/appStore';
import { Chip } from '@/ui/Chip';
import { IconButton } from '@/ui/IconButton';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { favouriteFonts, findFonts, withFavourite } from '../../fontChoice';
import { bcgAndroidFontFamily } from '../../fonts';
import { useCardFonts } from '../canvas/cardFonts';

interface FontBrowserProps {
  /** The family that is applied now. */
  value: string;
  previewName: string;
  disabled?: boolean;
  onChoose: (family: string) => void;
}

const categories = [
  ...['All', 'Serif', 'Sans-serif', 'Monospaced', 'Condensed'],
  ...['Handwriting', 'Calligraphy', 'Script', 'Display'],
];

/** Families to choose by eye, each showing the person's own words. */
export function BcgFontBrowser({ value, previewName, disabled, onChoose }: FontBrowserProps) {
  const { isLoaded, error } = useCardFonts();
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  const [category, setCategory] = useState('All');
  const [text, setText] = useState('');
  const [preview, setPreview] = useState(previewName);
  const [favourites, setFavourites] = useState<string[]>([]);
  useEffect(() => {
    let isCurrent = true;
    favouriteFonts.load(owner).then(
      (families) => isCurrent && setFavourites(families),
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [owner]);

  function mark(family: string) {
    const change = (families: string[]) => withFavourite(families, family);
    setFavourites(change);
    favouriteFonts.change(owner, change).then(setFavourites, () => {});
  }

  const fonts = findFonts({ category, text, favourites });
  return (
    <View style={styles.browser}>
      <SectionLabel>E.01–E.04 — VISUAL FONT BROWSER</SectionLabel>
      <TextField
        label="Preview your name"
        value={preview}
        maxLength={80}
        onChangeText={setPreview}
      />
      <SearchField
        placeholder="Search available fonts"
        accessibilityLabel="Search font families"
        value={text}
        onChangeText={setText}
      />
      <ScrollView horizontal showsHorizontalScrollIndicator={false}>
        <View style={styles.chips}>
          {categories.map((one) => (
            <Chip
              key={one}
              label={one}
              selected={one === category}
              onPress={() => setCategory(one)}
            />
          ))}
        </View>
      </ScrollView>
      {fonts.length === 0 && <Text variant="note">No matching supported font family.</Text>}
      {fonts.map(({ family, name, ...font }) => (
        <FontRow
          key={family}
          name={name}
          note={`${font.category} · ${family}${bcgIsCuratedFont(family) ? ' · OFL-1.1' : ''}`}
          preview={preview || 'Aa 123'}
          face={bcgAndroidFontFamily(family, isLoaded)}
          isApplied={family === value}
          isFavourite={favourites.includes(family)}
          disabled={disabled || (bcgIsCuratedFont(family) && !isLoaded)}
          onApply={() => onChoose(family)}
          onMark={owner ? () => mark(family) : undefined}
        />
      ))}
      <Text variant="caption" color="mutedText">
        Seven curated fonts are bundled under OFL-1.1 with original licence notices; the remaining
        entries use device font families.{' '}
        {isLoaded ? 'Bundled typefaces loaded.' : 'Bundled typefaces loading or unavailable.'}{' '}
        Favourites are saved privately on this device. Exact font metrics and multilingual fallback
        still require physical checks.
      </Text>
      {Boolean(error) && (
        <Text variant="caption" color="dangerText">
          Bundled typefaces could not be loaded on this device: {error}
        </Text>
      )}
    </View>
  );
}

interface FontRowProps {
  name: string;
  note: string;
  preview: string;
  face: string;
  isApplied: boolean;
  isFavourite: boolean;
  disabled?: boolean;
  onApply: () => void;
  onMark?: () => void;
}

function FontRow({ name, note, preview, face, isApplied, isFavourite, ...row }: FontRowProps) {
  const { disabled, onApply, onMark } = row;
  const colors = useColors();
  return (
    <View
      style={[
        styles.row,
        { backgroundColor: isApplied ? colors.pressed : colors.surface },
        disabled && styles.disabled,
      ]}
    >
      <Touchable
        accessibilityLabel={`Use ${name}`}
        aria-pressed={isApplied}
        disabled={disabled}
        onPress={onApply}
        style={styles.font}
      >
        <Text numberOfLines={2} style={[styles.preview, { fontFamily: face }]}>
          {preview}
        </Text>
        <Text variant="caption" color="mutedText">
          {name} · {note}
        </Text>
      </Touchable>
      <IconButton
        icon={isFavourite ? 'star' : 'star-outline'}
        label={`Favourite ${name}`}
        size={20}
        color={isFavourite ? 'accent' : 'mutedText'}
        disabled={!onMark}
        onPress={() => onMark?.()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  browser: { gap: spacing.small },
  chips: { flexDirection: 'row', gap: spacing.small, paddingVertical: 5 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: radii.medium,
    overflow: 'hidden',
  },
  disabled: { opacity: 0.4 },
  font: { flex: 1, gap: 2, paddingHorizontal: 14, paddingVertical: 10 },
  preview: { fontSize: 22, lineHeight: 30 },
});

/*
 * Shows the card templates as selectable tiles with live previews, filtered by category. Each
 * preview is a real card document made from the template and the given contacts, then drawn by the
 * same canvas component at tile size. The chosen template belongs to the parent, which gets the id
 * through onSelect; only the category filter is kept here. To show something quickly, the first
 * pass draws a few previews and leaves empty frames for the others.
 */
import { memo, useDeferredValue, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';

import type { BcgCardDocument } from '@/contract/cards/document';
import { Chip } from '@/ui/Chip';
import { Radio } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { BCG_TEMPLATES, type BcgTemplateContact, type TemplateId } from '../../templates/catalogue';
import { createBcgTemplate } from '../../templates/createTemplate';
import { BcgCardCanvas, heightFor } from '../canvas/BcgCardCanvas';

interface TemplateGalleryProps {
  selected: TemplateId;
  onSelect: (id: TemplateId) => void;
  /** Fills the previews. */
  contacts: BcgTemplateContact;
}

/**
 * Doubles as chip label and as the filter value that lets every template through.
 */
const all = 'All';
/** These are drawn at once, the others right after them. */
const onFirstScreen = 4;
/**
 * The Set drops repeats and keeps the order of first appearance: categories A, B, A give All, A,
 * B.
 */
const categories = [all, ...new Set(BCG_TEMPLATES.map(({ category }) => category))];

export function BcgTemplateGallery({ selected, onSelect, contacts }: TemplateGalleryProps) {
  // Filtering does not touch the selection, so the selected template may be among the hidden ones.
  const [category, setCategory] = useState(all);
  const { width: windowWidth } = useWindowDimensions();
  // Aims at two tiles per row. Half of the row without the gap is one tile; 12 is taken off here
  // and added again in Tile. With 350 left after gutters and gap, width is 175 - 12 = 163 and the
  // tile 175. The limits 120 and 245 keep previews legible on narrow windows and let wide ones
  // hold more tiles per row.
  const width = Math.min(
    245,
    Math.max(120, (windowWidth - 2 * spacing.gutter - spacing.snug) / 2 - 12),
  );
  // False in the first render, then true in a deferred render that React starts right after. Until
  // then only indexes 0 to 3 have their canvas.
  const isFirstScreenDrawn = useDeferredValue(true, false);
  // Same order as BCG_TEMPLATES, because tiles find their preview by index. All documents are
  // rebuilt when contacts is a new object, even with equal contents, so the parent should pass a
  // stable one; otherwise each render also defeats the memo on Tile.
  const previews = useMemo(
    () => BCG_TEMPLATES.map(({ id }) => createBcgTemplate(id, contacts)),
    [contacts],
  );
  return (
    <View style={styles.gallery}>
      <View style={styles.words}>
        <SectionLabel>DESIGN YOUR BUSINESS CARD</SectionLabel>
        <Text variant="heading">Choose a look that fits your business</Text>
        <Text variant="note" color="mutedText">
          Tap a design to select it. Preview both sides and enter your details before saving your
          card.
        </Text>
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={styles.filter}
        contentContainerStyle={styles.chips}
      >
        {categories.map((one) => (
          <Chip
            key={one}
            label={one}
            accessibilityLabel={`Show ${one} templates`}
            selected={one === category}
            onPress={() => setCategory(one)}
          />
        ))}
      </ScrollView>
      <View style={styles.tiles}>
        {BCG_TEMPLATES.map((template, index) => (
          // The hidden ones stay: drawing them anew takes longer than keeping them.
          <View
            key={template.id}
            style={category !== all && category !== template.category && styles.hidden}
          >
            <Tile
              {...template}
              preview={previews[index] as BcgCardDocument}
              width={width}
              isDrawn={isFirstScreenDrawn || index < onFirstScreen}
              isSelected={template.id === selected}
              onSelect={onSelect}
            />
          </View>
        ))}
      </View>
      <Text variant="caption" color="mutedText">
        All designs are editable. Browsing does not modify any saved card.
      </Text>
    </View>
  );
}

interface TileProps {
  id: TemplateId;
  name: string;
  category: string;
  preview: BcgCardDocument;
  width: number;
  /**
   * While false, the frame stays empty but already has its final height, computed from the
   * document, so nothing jumps when the canvas arrives.
   */
  isDrawn: boolean;
  /**
   * Changes the border colour only. An unselected tile has a transparent border of the same width,
   * so selecting does not shift the layout.
   */
  isSelected: boolean;
  onSelect: (id: TemplateId) => void;
}

/**
 * Memoised because drawing a canvas is costly. With stable previews and a stable onSelect, a new
 * selection redraws just the tiles whose isSelected changed; an inline onSelect from the parent
 * would redraw them all.
 */
const Tile = memo(function Tile({ id, name, category, preview, ...look }: TileProps) {
  const { width, isDrawn, isSelected, onSelect } = look;
  const colors = useColors();
  return (
    <Radio
      accessibilityLabel={`Select ${name} card template`}
      isChosen={isSelected}
      onPress={() => onSelect(id)}
      style={[
        styles.tile,
        { width: width + 12, backgroundColor: colors.surface, borderColor: 'transparent' },
        isSelected && { borderColor: colors.accent },
      ]}
    >
      <View style={[styles.picture, { height: heightFor(width - 2, preview) }]}>
        {isDrawn && <BcgCardCanvas document={preview} side="front" width={width - 2} />}
      </View>
      <View style={styles.line}>
        <Text variant="label" numberOfLines={2} style={styles.fill}>
          {name}
        </Text>
        <Icon
          name={isSelected ? 'checkmark-circle' : 'ellipse-outline'}
          size={18}
          color={isSelected ? 'accent' : 'disabledText'}
        />
      </View>
      <Text variant="caption" color="mutedText" numberOfLines={1} style={styles.category}>
        {category}
      </Text>
    </Radio>
  );
});

/**
 * Tile sizes depend on each other: padding 5 and border 2 on both sides take 14 from the outer
 * width + 12, which leaves the width - 2 that the canvas is drawn with. Changing either means
 * adjusting those numbers in Tile and the 12 in the gallery.
 */
const styles = StyleSheet.create({
  gallery: { gap: spacing.medium },
  words: { gap: spacing.tiny },
  // From edge to edge, so that one sees that there is more.
  filter: { marginHorizontal: -spacing.gutter, flexGrow: 0 },
  chips: { gap: spacing.small, paddingHorizontal: spacing.gutter, paddingVertical: 5 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  hidden: { display: 'none' },
  tile: { gap: 2, padding: 5, borderWidth: 2, borderRadius: radii.medium },
  picture: { marginBottom: 4, borderRadius: radii.small, overflow: 'hidden' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 4 },
  fill: { flex: 1 },
  category: { paddingHorizontal: 4, paddingBottom: 4 },
});

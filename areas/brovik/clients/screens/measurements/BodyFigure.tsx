/*
 * Draws a body with a dot for each zone, next to a list of the same zones, and reports which one
 * is chosen as a filter. It keeps no choice itself: the chosen zone comes in and each press goes
 * out through onChoose, so the parent has to pass the new value back. Dots are drawn in SVG units
 * while the press areas over them are laid out in screen units, and one scale ties the two
 * together.
 */
import { StyleSheet, View } from 'react-native';
import { Circle, Ellipse, G, Path, Svg } from 'react-native-svg';

import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';
import { BODY_ZONES } from '../../measurements/fields';

interface BodyZonesProps {
  /**
   * Only the zone is needed here. An entry without one is counted in no zone.
   */
  entries: readonly { zone?: string }[];
  /** Null: all zones. */
  chosen: string | null;
  /**
   * Gets null when the filter is lifted, by "All Zones" or by a second press on the chosen zone.
   */
  onChoose: (zone: string | null) => void;
}

/** Half of an outline that stands upright, 100 by 200. */
const side =
  'M0 13Q5 13 5 18Q6 23 16 26Q26 28 28 40L33 72Q35 88 35 100Q34 106 30 101Q27 84 25 72L20 46Q19 64 16 78Q22 92 22 108Q21 140 17 158Q16 176 13 190L16 196H5Q6 176 4 158Q4 134 0 114';

/**
 * The visible part of the drawing in SVG units. The head is centred on y 0 with a radius of 11.5,
 * so the top has to lie above zero, and -14 plus 214 ends at 200, the foot of the outline. The
 * body's middle at x 44 is also the middle of the width: -2 plus 46.
 */
const figure = { x: -2, y: -14, width: 92, height: 214 };
const shownHeight = 164;
/**
 * Screen units for one SVG unit: 164 / 214 is about 0.77, which makes the figure about 70 wide.
 * Change the height above and the dots, press areas and container follow.
 */
const scale = shownHeight / figure.height;
/**
 * Side of a press area in screen units, far larger than the drawn dot. It is centred by taking off
 * half: a zone at x 44, y 50 gets left 46 × 0.766 - 16, about 19, and top 64 × 0.766 - 16, about
 * 33.
 */
const touch = 32;

/** Filters the fields by their place on the body. */
export function BodyZones({ entries, chosen, onChoose }: BodyZonesProps) {
  const colors = useColors();
  // On narrow screens each zone takes a full line instead of half of one.
  const isNarrow = useIsNarrow(340);
  // A press on the chosen zone clears it, so the figure alone is enough to set and lift the
  // filter.
  const toggle = (zone: string) => onChoose(zone === chosen ? null : zone);
  // Counts the entries as passed in, whatever else the parent filters by.
  const countOf = (zone: string) => entries.filter((entry) => entry.zone === zone).length;
  // "All Zones" has the key null, which equals chosen when there is no filter, so it is marked
  // like the other rows. Its count of 0 keeps a number from being shown.
  const rows = [
    { key: null, label: 'All Zones', count: 0 },
    ...BODY_ZONES.map(({ key, label }) => ({ key, label, count: countOf(key) })),
  ];
  // The figure is hidden from screen readers and its press areas are out of the tab order, because
  // the list offers the same choices with names. Anything added to the figure alone would be out
  // of reach for them.
  return (
    <View style={[styles.card, { backgroundColor: colors.surface }]}>
      <View aria-hidden style={styles.figure}>
        <Svg
          width={figure.width * scale}
          height={shownHeight}
          viewBox={`${figure.x} ${figure.y} ${figure.width} ${figure.height}`}
        >
          <G x={44} fill={colors.raised} stroke={colors.outline} strokeWidth={1}>
            <Ellipse cx={0} cy={0} rx={9} ry={11.5} />
            <Path d={side} />
            <Path d={side} transform="scale(-1 1)" />
          </G>
          {BODY_ZONES.map(({ key, x, y }) => (
            <Circle
              key={key}
              cx={x}
              cy={y}
              r={key === chosen ? 7 : 5}
              fill={key === chosen ? colors.accent : colors.mutedText}
            />
          ))}
        </Svg>
        {BODY_ZONES.map(({ key, x, y }) => (
          <Touchable
            key={key}
            tabIndex={-1}
            feedback="fade"
            onPress={() => toggle(key)}
            style={[
              styles.dot,
              {
                left: (x - figure.x) * scale - touch / 2,
                top: (y - figure.y) * scale - touch / 2,
              },
            ]}
          >
            <View />
          </Touchable>
        ))}
      </View>
      <View style={styles.list}>
        <SectionLabel style={styles.caption}>Tap a zone to filter fields</SectionLabel>
        {rows.map(({ key, label, count }) => (
          <Touchable
            key={label}
            aria-pressed={key === chosen}
            hitSlop={{ top: 4, bottom: 4 }}
            onPress={() => (key === null ? onChoose(null) : toggle(key))}
            style={[
              styles.zone,
              isNarrow && styles.wide,
              key === chosen && { backgroundColor: colors.pressed },
            ]}
          >
            {key === null && <Icon name="apps-outline" size={15} color="softText" />}
            <Text
              variant="caption"
              color={key === chosen ? 'text' : 'softText'}
              numberOfLines={1}
              maxFontSizeMultiplier={1.2}
              style={styles.label}
            >
              {label}
            </Text>
            {count > 0 && (
              <Text variant="caption" color="mutedText" maxFontSizeMultiplier={1.2}>
                ({count})
              </Text>
            )}
          </Touchable>
        ))}
      </View>
    </View>
  );
}

/**
 * The container of the figure must have exactly the size of the SVG, since the press areas are
 * positioned from its corner.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    paddingVertical: 10,
    paddingLeft: 14,
    paddingRight: spacing.small,
    borderRadius: radii.large,
  },
  figure: { width: figure.width * scale, height: shownHeight },
  dot: { position: 'absolute', width: touch, height: touch, borderRadius: touch / 2 },
  list: { flex: 1, flexDirection: 'row', flexWrap: 'wrap' },
  caption: { width: '100%', paddingLeft: 10, paddingBottom: spacing.tiny },
  zone: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    width: '50%',
    minHeight: 34,
    paddingHorizontal: 10,
    borderRadius: radii.tile,
  },
  wide: { width: '100%' },
  label: { flexShrink: 1, fontSize: 13 },
});

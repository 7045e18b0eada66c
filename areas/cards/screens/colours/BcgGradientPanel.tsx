/*
 * Edits a gradient background as a draft made of texts. Each change goes into the draft, and
 * `readGradient` tries to turn it into a design at every render; while that gives nothing, the
 * Apply button is disabled. The caller hears of it only when the person applies the gradient or
 * removes it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { BcgBackgroundDesign } from '@/contract/cards/document';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import {
  fewestStops,
  type GradientDraft,
  gradientDraft,
  mostStops,
  readGradient,
  withStop,
} from '../../colours/gradient';
import { isColour } from '../../colours/palettes';
import { Disclosure } from '../editor/controls';

interface GradientPanelProps {
  value: BcgBackgroundDesign | undefined;
  disabled?: boolean;
  /**
   * Gets the design that `readGradient` made, not the draft with its texts.
   */
  onApply: (design: BcgBackgroundDesign) => void;
  onClear: () => void;
}

/**
 * The key is the content of `value`, not its identity. An equal design in a new object keeps the
 * draft, while a different one, as after an undo, mounts a new form and drops unfinished typing.
 */
export const BcgGradientPanel = (props: GradientPanelProps) => (
  <Disclosure label="GRADIENT BACKGROUND" icon="contrast-outline">
    {/* Another gradient begins anew. */}
    <GradientForm key={JSON.stringify(props.value)} {...props} />
  </Disclosure>
);

function GradientForm({ value, disabled, onApply, onClear }: GradientPanelProps) {
  // The function runs only when the form is mounted. Later values get in through the key above, so
  // removing that key would leave an old draft on the screen.
  const [draft, setDraft] = useState(() => gradientDraft(value));
  // Merges one part into the draft. The angle is kept while the type is radial, so it is there
  // again after switching back to linear.
  const change = (part: Partial<GradientDraft>) => setDraft({ ...draft, ...part });
  // A stop is found again by object identity when its row reports a change, so the list should not
  // hold the same object twice. Stops are replaced by copies and not altered in place.
  const { type, angle, stops } = draft;
  // Empty while the texts don't make a gradient. It both disables the button and guards the press.
  const gradient = readGradient(draft);
  return (
    <>
      <Segments
        selected={type}
        onSelect={(chosen) => change({ type: chosen })}
        segments={[
          { value: 'linear', label: 'Linear' },
          { value: 'radial', label: 'Radial' },
        ]}
      />
      {type === 'linear' && (
        <TextField
          label="Direction °"
          value={angle}
          keyboardType="numbers-and-punctuation"
          onChangeText={(text) => change({ angle: text })}
        />
      )}
      <Text variant="caption" color="mutedText">
        Each stop: hex colour, position (0–1), opacity (0–1)
      </Text>
      {stops.map((stop, place) => (
        <StopRow
          key={place}
          number={place + 1}
          stop={stop}
          onChange={(part) =>
            change({ stops: stops.map((old) => (old === stop ? { ...old, ...part } : old)) })
          }
        />
      ))}
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="Add stop"
          disabled={disabled || stops.length >= mostStops}
          onPress={() => setDraft(withStop)}
        />
        <Button
          compact
          kind="quiet"
          label="Remove last stop"
          disabled={disabled || stops.length <= fewestStops}
          onPress={() => change({ stops: stops.slice(0, -1) })}
        />
        <Button
          compact
          kind="quiet"
          label="Apply gradient"
          disabled={disabled || !gradient}
          onPress={() => gradient && onApply(gradient)}
        />
        <Button
          compact
          kind="quiet"
          label="Remove gradient"
          disabled={disabled}
          onPress={onClear}
        />
      </ButtonRow>
    </>
  );
}

/**
 * Taken from the draft's own type, so the rows follow when the shape of a stop changes.
 */
type StopDraft = GradientDraft['stops'][number];

interface StopRowProps {
  /**
   * Counts from 1 and is used only in the accessibility labels, which would otherwise be the same
   * in each row.
   */
  number: number;
  stop: StopDraft;
  /**
   * Gets only the field that changed; the form merges it with the rest of the stop. The row keeps
   * no state of its own.
   */
  onChange: (part: Partial<StopDraft>) => void;
}

function StopRow({ number, stop, onChange }: StopRowProps) {
  const colors = useColors();
  // Colour, position and opacity are the raw texts from the draft. While the colour is half typed,
  // the swatch shows white.
  const { color, offset, opacity } = stop;
  return (
    <View style={styles.row}>
      <View
        style={[
          styles.swatch,
          { backgroundColor: isColour(color) ? color : '#FFFFFF', borderColor: colors.outline },
        ]}
      />
      <View style={styles.colour}>
        <TextField
          label="Colour"
          accessibilityLabel={`Gradient stop ${number} colour`}
          value={color}
          maxLength={7}
          autoCapitalize="characters"
          onChangeText={(text) => onChange({ color: text })}
        />
      </View>
      <View style={styles.number}>
        <TextField
          label="Position"
          accessibilityLabel={`Gradient stop ${number} position`}
          value={offset}
          keyboardType="decimal-pad"
          onChangeText={(text) => onChange({ offset: text })}
        />
      </View>
      <View style={styles.number}>
        <TextField
          label="Opacity"
          accessibilityLabel={`Gradient stop ${number} opacity`}
          value={opacity}
          keyboardType="decimal-pad"
          onChangeText={(text) => onChange({ opacity: text })}
        />
      </View>
    </View>
  );
}

/**
 * The shares are 5, 3 and 3: if 220 are left beside the swatch and the gaps, the colour gets 100
 * and each number 60.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.small },
  swatch: { width: 28, height: sizes.button, borderWidth: 1, borderRadius: radii.small },
  colour: { flex: 5 },
  number: { flex: 3 },
});

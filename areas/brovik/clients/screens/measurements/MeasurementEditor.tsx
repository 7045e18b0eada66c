/*
 * Shows measurement fields as rows with a value box, filtered by category or by a zone on the body
 * figure. Entries and unit belong to the parent: typed values, unit choices and field changes go
 * out through callbacks, and a callback left out removes its controls. That is how the same editor
 * serves clients, one's own body and the plain list of fields in the setup. Only the filters, the
 * folding, the open sheet and the focus are kept here. Adding and editing both run through one
 * FieldSheet.
 */
import { type ReactNode, type Ref, useRef, useState } from 'react';
import { StyleSheet, TextInput, useWindowDimensions, View } from 'react-native';

import { counted } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { EmptyState } from '@/ui/EmptyState';
import { FilterChips } from '@/ui/FilterChips';
import { RadioGroup } from '@/ui/forms/Radio';
import type { IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, spacing, typeScale, useColors } from '@/ui/theme';
import type { BrovikMeasurementEntry } from '../../../records/people/clients';
import type { MeasurementUnit } from '../../../records/people/measurements';
import { filledIn } from '../../book/people';
import { BODY_ZONES, MEASUREMENT_CATEGORIES, usualIcon } from '../../measurements/fields';
import { lengthIn } from '../../measurements/lengthIn';
import { BodyZones } from './BodyFigure';
import { type FieldChange, FieldSheet } from './FieldSheet';
import { Progress } from './Progress';
import { tintOfCategory } from './tintOfCategory';

interface MeasurementEditorProps {
  /**
   * The full list. Filtering happens inside, so progress and zone counts keep covering all the
   * fields.
   */
  entries: readonly BrovikMeasurementEntry[];
  unit?: MeasurementUnit;
  /** Without it, there is no choice. */
  onUnit?: (unit: MeasurementUnit) => void;
  /** Without it, there are fields only. */
  onValue?: (entry: BrovikMeasurementEntry, value: string) => void;
  /** Without it, the fields are what they are. Rejects if they have to stay so. */
  onFields?: (change: FieldChange) => Promise<void>;
  /** From whom a field goes: "Ada’s profile only". */
  removedFrom?: string;
  /** Whose fields these are. What was typed for one person is not for the next. */
  owner?: string;
  /** Below the progress. */
  children?: ReactNode;
}

/** Whether the first measurement would be out of sight below all else. */
export const useIsShort = (): boolean => useWindowDimensions().height < 740;

/**
 * No zone has the key null, so no filter ends up at "All Zones".
 */
const nameOfZone = (zone: string | null) =>
  BODY_ZONES.find(({ key }) => key === zone)?.label ?? 'All Zones';

/** Fields of the body with their values, found by category or by their place on a figure. */
export function MeasurementEditor({
  entries,
  unit = 'cm',
  onUnit,
  onValue,
  onFields,
  removedFrom = '',
  owner = 'own',
  children,
}: MeasurementEditorProps) {
  // "All" stands for no category filter here, where the zone uses null.
  const [category, setCategory] = useState('All');
  const [zone, setZone] = useState<string | null>(null);
  /** Without an entry, it is for a new one. */
  const [sheet, setSheet] = useState<{ isOpen: boolean; entry?: BrovikMeasurementEntry }>({
    isOpen: false,
  });
  /** The fields of the shown rows, in their order. */
  const fields = useRef<(TextInput | null)[]>([]);
  // Both filters apply together. Choosing a category resets the zone, but choosing a zone keeps
  // the category, so "Upper Body" followed by a zone shows only the fields that have both, which
  // may be none.
  const shown = entries.filter(
    (entry) =>
      (category === 'All' || entry.category === category) && (zone === null || entry.zone === zone),
  );
  // On a short window the progress and the figure are folded behind a button, so that the first
  // row stays in sight.
  const isSmall = useIsShort();
  const [isUnfolded, setUnfolded] = useState(false);
  // Counts every entry, not just the shown ones. It is made once and placed either above the
  // children or, when unfolded on a short window, below the button.
  const progress = <Progress count={entries.length} filled={filledIn(entries)} />;
  // While folded, the button carries the essentials, such as "All Zones · 3 of 12 filled". The
  // field sheet keeps its entry when it closes, so its title doesn't switch to that of a new field
  // on the way out; "Add Field" then sets a state without an entry.
  return (
    <>
      {!isSmall && progress}
      {children}
      {isSmall && (
        <Button
          compact
          kind="quiet"
          icon="body-outline"
          label={`${nameOfZone(zone)} · ${filledIn(entries)} of ${entries.length} filled`}
          trailingIcon={isUnfolded ? 'chevron-up' : 'chevron-down'}
          onPress={() => setUnfolded(!isUnfolded)}
        />
      )}
      {isSmall && isUnfolded && progress}
      {(!isSmall || isUnfolded) && <BodyZones entries={entries} chosen={zone} onChoose={setZone} />}
      <FilterChips
        filters={['All', ...MEASUREMENT_CATEGORIES].map((name) => ({ value: name, label: name }))}
        chosen={category}
        onChoose={(name) => {
          setCategory(name);
          // Otherwise a zone picked earlier would go on narrowing the new category, perhaps down
          // to nothing.
          setZone(null);
        }}
      />
      <View>
        <View style={styles.head}>
          <SectionLabel style={styles.fill}>{counted(shown.length, 'field')}</SectionLabel>
          {onUnit && (
            <RadioGroup accessibilityLabel="Unit" style={styles.units}>
              {(['cm', 'inch'] as const).map((name) => (
                <Chip
                  key={name}
                  label={name}
                  selected={name === unit}
                  onPress={() => onUnit(name)}
                />
              ))}
            </RadioGroup>
          )}
        </View>
        {onUnit && (
          <Text variant="caption" color="mutedText">
            Changing the unit doesn’t change your numbers.
          </Text>
        )}
        {shown.map((entry, index) => (
          <Row
            ref={(field) => {
              // Slots go by position among the shown rows, because "next" means the next visible
              // row. With three rows, the first two lead to slots 1 and 2 and the last gets no
              // onNext. React passes null when a row goes away, hence the optional call on focus.
              fields.current[index] = field;
            }}
            onNext={index + 1 < shown.length ? () => fields.current[index + 1]?.focus() : undefined}
            key={entry.id ?? `${entry.label} ${index}`}
            entry={entry}
            hasLine={index > 0}
            unit={unit}
            onValue={onValue && ((value) => onValue(entry, value))}
            onEdit={onFields && (() => setSheet({ isOpen: true, entry }))}
          />
        ))}
        {!shown.length && (
          <EmptyState icon="filter-outline" title="No fields in this zone/category" />
        )}
        {onFields && (
          <Button
            compact
            kind="quiet"
            icon="add"
            label="Add Field"
            onPress={() => setSheet({ isOpen: true })}
            style={styles.add}
          />
        )}
      </View>
      {onFields && (
        <FieldSheet
          {...sheet}
          removedFrom={removedFrom}
          owner={owner}
          onChange={onFields}
          onClose={() => setSheet({ ...sheet, isOpen: false })}
        />
      )}
    </>
  );
}

/**
 * A row knows nothing of its position; the editor gives it the line, the ref and the way to the
 * next row.
 */
interface RowProps {
  ref: Ref<TextInput>;
  /** Goes on to the next field. The last one has none. */
  onNext?: () => void;
  entry: BrovikMeasurementEntry;
  hasLine: boolean;
  unit: MeasurementUnit;
  /**
   * Without it the row has no value box, as in the setup of fields.
   */
  onValue?: (value: string) => void;
  onEdit?: () => void;
}

/**
 * One field with its icon, name, edit button and value box. The value is controlled by the parent,
 * so what is typed appears only after it has come back through entry.
 */
function Row({ ref, entry, hasLine, unit, onNext, onValue, onEdit }: RowProps) {
  const colors = useColors();
  // A missing value becomes an empty string, which keeps the input controlled from the first
  // render.
  const { label, category, icon, value = '' } = entry;
  const [isFocused, setFocused] = useState(false);
  // Only spaces count as not filled in, and so don't raise the warning below.
  const isFilled = value.trim() !== '';
  // An empty box is not wrong, just open. Text that lengthIn can't read as a length gives a red
  // border and replaces the category with a message, but is still passed on as typed.
  const isWrong = isFilled && lengthIn(value) === null;
  // Three looks: an outline while empty, a plain raised box when filled, a red border when wrong.
  const box = isFilled
    ? { backgroundColor: colors.raised, borderColor: isWrong ? colors.danger : 'transparent' }
    : { borderColor: colors.outline };
  // Comes after box in the style list and so wins over its border. For a wrong value it is left
  // out, so the red border stays visible during typing.
  const focus = isFocused && !isWrong && { borderColor: colors.accent };
  // With a next field, submitting doesn't blur the input, so the focus can move on without the
  // keyboard closing in between. In the last row it blurs and the keyboard goes.
  return (
    <View style={[styles.row, hasLine && { borderTopWidth: 1, borderColor: colors.border }]}>
      <IconTile icon={(icon ?? usualIcon) as IconName} tint={tintOfCategory(category)} />
      <View style={styles.fill}>
        <Text variant="strong" numberOfLines={2}>
          {label || 'Measurement'}
        </Text>
        {(isWrong || Boolean(category)) && (
          <Text variant="caption" color={isWrong ? 'dangerText' : 'mutedText'}>
            {isWrong ? 'This is not a number' : category}
          </Text>
        )}
      </View>
      {onEdit && (
        <IconButton
          icon="create-outline"
          label={`Change ${label}`}
          size={20}
          color="mutedText"
          onPress={onEdit}
        />
      )}
      {onValue && (
        <View style={[styles.value, box, focus]}>
          <TextInput
            ref={ref}
            accessibilityLabel={`${label}, ${unit}`}
            inputMode="decimal"
            enterKeyHint={onNext ? 'next' : 'done'}
            submitBehavior={onNext ? 'submit' : 'blurAndSubmit'}
            onSubmitEditing={onNext}
            onFocus={() => setFocused(true)}
            onBlur={() => setFocused(false)}
            placeholder="e.g. 42"
            placeholderTextColor={colors.mutedText}
            selectionColor={colors.accent}
            maxFontSizeMultiplier={1.2}
            value={value}
            onChangeText={onValue}
            style={[styles.input, { color: colors.text }]}
          />
          <Text variant="caption" color="mutedText" maxFontSizeMultiplier={1} style={styles.unit}>
            {unit}
          </Text>
        </View>
      )}
    </View>
  );
}

/**
 * The input covers the whole value box, with its bottom padding leaving room for the unit. The
 * unit takes no presses, so a tap on it reaches the input beneath. The input's own outline is set
 * to zero because the box's border shows the focus.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  // From edge to edge.
  head: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  units: { flexDirection: 'row', gap: spacing.small },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug, minHeight: 64 },
  value: {
    alignItems: 'center',
    justifyContent: 'flex-end',
    width: 88,
    height: 50,
    paddingBottom: 5,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  // The whole box takes a press: one hand holds the tape.
  input: {
    ...StyleSheet.absoluteFill,
    width: '100%',
    paddingBottom: 16,
    textAlign: 'center',
    fontSize: 17,
    fontWeight: typeScale.strong.fontWeight,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  unit: { fontSize: 11, lineHeight: 13, pointerEvents: 'none' },
  add: { marginTop: spacing.small },
});

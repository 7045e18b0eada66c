/*
 * Offers two looks for picking one of several answers: rows in a card, which have room for notes
 * and icons, and chips that wrap. Neither keeps the choice: a press reports the value, and the
 * mark moves once the caller passes it back as `chosen`.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { Card } from '../Card';
import { Chip } from '../Chip';
import { Icon, type IconName } from '../Icon';
import { SectionLabel } from '../SectionLabel';
import { spacing } from '../theme';
import { RadioGroup, RadioRow } from './Radio';

interface Choice<Value> {
  /**
   * Also the React key, so it must be unique within a list. It is compared strictly: a chosen "1"
   * doesn't mark the answer 1.
   */
  value: Value;
  label: string;
}

/**
 * `Option` lets each look add fields of its own, which are spread onto its row or chip.
 */
interface ChoicesProps<Value, Option extends Choice<Value>> {
  choices: readonly Option[];
  /**
   * With null or undefined, no answer is marked.
   */
  chosen: Value | null | undefined;
  onChoose: (value: Value) => void;
}

interface ExplainedChoice<Value> extends Choice<Value> {
  /** What it means. */
  note?: string;
  icon?: IconName;
  /**
   * Blocks this one answer, whereas `disabled` of the chips blocks the whole group.
   */
  disabled?: boolean;
  /** In place of the circle at the end. */
  trailing?: ReactNode;
}

/** One answer of several, in a card. */
export const Choices = <Value extends string | number>({
  choices,
  chosen,
  onChoose,
}: ChoicesProps<Value, ExplainedChoice<Value>>) => (
  <Card padded={false} accessibilityRole="radiogroup">
    {choices.map(({ value, label, icon, ...row }, index) => (
      <RadioRow
        {...row}
        key={value}
        inset
        separator={index > 0}
        title={label}
        isChosen={value === chosen}
        leading={icon && <Icon name={icon} color={value === chosen ? 'accent' : 'mutedText'} />}
        onPress={() => onChoose(value)}
      />
    ))}
  </Card>
);

interface ShortChoice<Value> extends Choice<Value> {
  /** For screen readers, if the label is an abbreviation. */
  accessibilityLabel?: string;
}

interface ChipChoicesProps<Value> extends ChoicesProps<Value, ShortChoice<Value>> {
  /** Above the answers. */
  caption?: string;
  disabled?: boolean;
}

/** The same for a few short answers. */
export const ChipChoices = <Value extends string | number>({
  caption,
  choices,
  chosen,
  onChoose,
  disabled,
}: ChipChoicesProps<Value>) => (
  <RadioGroup style={styles.chips}>
    {caption && <SectionLabel style={styles.caption}>{caption}</SectionLabel>}
    {choices.map(({ value, ...chip }) => (
      <Chip
        {...chip}
        key={value}
        selected={value === chosen}
        disabled={disabled}
        onPress={() => onChoose(value)}
      />
    ))}
  </RadioGroup>
);

/**
 * At full width the caption fills the first line of the wrapping row, which pushes the chips below
 * it.
 */
const styles = StyleSheet.create({
  caption: { width: '100%' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
});

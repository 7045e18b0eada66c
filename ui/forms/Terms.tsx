/*
 * Supplies the parts of a card on which two sides settle their terms: the card, a field for each
 * term, a total and the buttons. The parent puts them together and holds the values as text.
 * Nothing is added up here, so the total arrives ready to show. The only state is whether a field
 * has the focus, which colours its box.
 */
import { type PropsWithChildren, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';

import { typedMoney } from '@/base/money';
import { ButtonRow } from '../ButtonRow';
import { Card } from '../Card';
import { translucent } from '../colors';
import { Text } from '../Text';
import { radii, sizes, spacing, typeScale, useColors } from '../theme';

interface TermsCardProps extends PropsWithChildren {
  /** Both sides have accepted the same terms. */
  isAgreed: boolean;
}

/** What two sides bargain about. The only card with a border, which shows whether they agree. */
export function TermsCard({ isAgreed, children }: TermsCardProps) {
  const colors = useColors();
  // At half strength, in the colour of a deal that is done or of one still being negotiated. The
  // width of the border comes from the card style, and without it this colour would not show.
  const borderColor = translucent(isAgreed ? colors.done : colors.negotiating, 0.5);
  return <Card style={[styles.card, { borderColor }]}>{children}</Card>;
}

interface TermFieldProps {
  label: string;
  unit: '₦' | '%';
  /** As typed. */
  value: string;
  /**
   * Gets the text after typedMoney for naira, but exactly as typed for a percentage, so the parent
   * has to cope with any text there.
   */
  onChangeText: (text: string) => void;
}

/** One of the terms, on the line of its label. */
export function TermField({ label, unit, value, onChangeText }: TermFieldProps) {
  const colors = useColors();
  const [isFocused, setFocused] = useState(false);
  const isMoney = unit === '₦';
  // Built once and placed by unit: ₦ stands before the number and % after it. Screen readers skip
  // it, as they skip the label, which the input itself tells them.
  const sign = (
    <Text aria-hidden color="mutedText">
      {unit}
    </Text>
  );
  return (
    <View style={styles.term}>
      <Text aria-hidden variant="note" color="mutedText" style={styles.label}>
        {label}
      </Text>
      <View style={[styles.box, { borderColor: isFocused ? colors.accent : colors.outline }]}>
        {isMoney && sign}
        <TextInput
          accessibilityLabel={label}
          inputMode="decimal"
          selectTextOnFocus
          selectionColor={colors.accent}
          value={value}
          onChangeText={(text) => onChangeText(isMoney ? typedMoney(value, text) : text)}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[styles.input, { color: colors.text }]}
        />
        {!isMoney && sign}
      </View>
    </View>
  );
}

interface TermsTotalProps {
  label: string;
  value: string;
}

/**
 * Label and value are read out as one element. The value stays on one line, and its letters shrink
 * if even a whole line is too short for it.
 */
export function TermsTotal({ label, value }: TermsTotalProps) {
  const colors = useColors();
  return (
    <View accessible style={[styles.total, { backgroundColor: colors.raised }]}>
      <Text variant="strong">{label}</Text>
      <Text variant="figure" adjustsFontSizeToFit numberOfLines={1} style={styles.figure}>
        {value}
      </Text>
    </View>
  );
}

/** The buttons below the terms. */
export const TermsAnswers = (props: PropsWithChildren) => (
  <View style={styles.answers}>
    <ButtonRow {...props} />
  </View>
);

/**
 * The input is React Native's own and takes no variant, so it gets its letters from the type scale
 * directly.
 */
const { fontSize, fontWeight } = typeScale.strong;

const styles = StyleSheet.create({
  card: { gap: spacing.small, borderWidth: 1 },
  answers: { marginTop: spacing.small },
  term: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  label: { flex: 1 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    width: 132,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.snug,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  input: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    paddingVertical: spacing.small,
    textAlign: 'right',
    fontSize,
    fontWeight,
    fontVariant: ['tabular-nums'],
    // The box around it shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  // A long amount gets a line of its own.
  total: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: spacing.snug,
    marginVertical: spacing.tiny,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: radii.medium,
  },
  figure: { flexGrow: 1, maxWidth: '100%', textAlign: 'right' },
});

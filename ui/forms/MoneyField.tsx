/*
 * Wraps TextField for typing an amount, with a naira sign at its left that screen readers skip.
 * The parent holds the text: each change goes through typedMoney together with the text before it,
 * and the result goes to onChangeText.
 */
import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';

import { parseMoney, typedMoney } from '@/base/money';
import { Text } from '../Text';
import { TextField } from '../TextField';
import { spacing, typeScale } from '../theme';

/**
 * What remains of the TextField props is spread last, so a style from the caller replaces the one
 * for large.
 */
interface MoneyFieldProps
  extends Omit<ComponentProps<typeof TextField>, 'left' | 'value' | 'onChangeText'> {
  /** As typed. `parseMoney` reads it, and `decimalText` writes it. */
  value: string;
  onChangeText: (text: string) => void;
  /** For the one amount that a page is about. */
  large?: boolean;
}

/** An amount in naira. */
export function MoneyField({
  value,
  onChangeText,
  large = false,
  error,
  ...others
}: MoneyFieldProps) {
  // Blank text is no mistake here. An error from the caller goes before this one.
  const isUnclear = value.trim() !== '' && !parseMoney(value);
  return (
    <TextField
      inputMode="decimal"
      autoCorrect={false}
      left={
        <Text
          aria-hidden
          variant={large ? 'display' : 'body'}
          accessibilityRole="none"
          color="mutedText"
        >
          ₦
        </Text>
      }
      style={large && styles.large}
      error={error || (isUnclear ? 'Write an amount such as 12,500 or 12,500.50.' : undefined)}
      value={value}
      onChangeText={(text) => onChangeText(typedMoney(value, text))}
      {...others}
    />
  );
}

const { fontSize, fontWeight, letterSpacing } = typeScale.display;

const styles = StyleSheet.create({
  large: { minHeight: 70, paddingVertical: spacing.medium, fontSize, fontWeight, letterSpacing },
});

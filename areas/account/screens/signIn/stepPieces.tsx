/*
 * Holds the parts that the sign-in steps share, such as the heading, the panel for a code, the
 * error line and the way back. They take what they show as props; useWork alone reads a store, the
 * one of the running tasks. CodePanel also calculates a font size that fits its code into one
 * line.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useStore } from 'zustand';

import { useBack } from '@/navigation/useBack';
import { Icon } from '@/ui/Icon';
import { Text, type TextProps } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, typeScale, useColors } from '@/ui/theme';
import type { SignIn, Work } from '../../signIn/signIn';

export const ProductName = (props: Pick<TextProps, 'variant' | 'style'>) => (
  <Text {...props}>
    Orvanta{' '}
    <Text variant={props.variant} color="accent" accessibilityRole="none">
      OS
    </Text>
  </Text>
);

/** Tells which buttons wait for an answer. */
export function useWork({ tasks }: SignIn): (work: Work) => boolean {
  // The selected array is compared by identity, so busy has to be replaced, not changed in place,
  // for buttons to notice. One call of this hook serves several buttons, as it returns a plain
  // function.
  const busy = useStore(tasks.store, (state) => state.busy);
  return (work) => busy.includes(work);
}

interface StepHeadingProps {
  title: string;
  line: string;
}

export const StepHeading = ({ title, line }: StepHeadingProps) => (
  <View style={styles.heading}>
    <Text variant="heading">{title}</Text>
    <Text variant="note" color="mutedText">
      {line}
    </Text>
  </View>
);

interface CodePanelProps {
  label: string;
  /** Shown large and on one line. */
  value: string;
  /**
   * Without it, the panel has no copy icon, and the spoken label is just label and value.
   */
  hint?: string;
  /** Lets people select the text. */
  selectable?: boolean;
  onPress: () => void;
}

/** The horizontal padding of screen, card and panel. */
const padding = 2 * (spacing.gutter + spacing.gutter + spacing.medium);
const digitWidth = 0.53;

/** A number, code or key to copy, call or write down. */
export function CodePanel({ label, value, hint, selectable, onPress }: CodePanelProps) {
  const colors = useColors();
  const { width, fontScale } = useWindowDimensions();
  // The largest font size at which the value should fit on one line. Each character counts as 0.53
  // of the font size, times fontScale, by which the system enlarges text. With 300 left and 19
  // characters, a scale of 1 gives 300 / (19 × 0.53) ≈ 29.8, and a scale of 2 half of that. The
  // style takes the smaller of this and the theme's figure size. An empty value divides by zero,
  // which gives Infinity, so the figure size wins.
  const maxFontSize = (width - padding) / (value.length * digitWidth * fontScale);
  return (
    <Touchable
      feedback="fade"
      accessibilityLabel={[label, value, hint].filter(Boolean).join('. ')}
      onPress={onPress}
      style={[styles.panel, { backgroundColor: colors.accentSoft }]}
    >
      <Text variant="overline" color="mutedText" style={styles.centred}>
        {label}
      </Text>
      <Text
        selectable={selectable}
        // On Android, selectable text swallows presses.
        onPress={selectable ? onPress : undefined}
        variant="figure"
        color="accent"
        numberOfLines={1}
        adjustsFontSizeToFit
        style={[styles.value, { fontSize: Math.min(typeScale.figure.fontSize, maxFontSize) }]}
      >
        {value}
      </Text>
      {hint && (
        <View style={styles.hint}>
          <Icon name="copy-outline" size={16} />
          <Text variant="label" style={styles.shrink}>
            {hint}
          </Text>
        </View>
      )}
    </Touchable>
  );
}

/** For errors that belong to no single field. */
export const ErrorLine = ({ message }: { message: string }) =>
  message ? (
    <Text variant="note" color="dangerText" accessibilityRole="alert">
      {message}
    </Text>
  ) : null;

interface BackLinkProps {
  label: string;
  onPress: () => void;
}

/**
 * The same onPress serves the link and useBack, so it must suit both. A step that shows no
 * BackLink registers nothing here.
 */
export function BackLink({ label, onPress }: BackLinkProps) {
  const colors = useColors();
  useBack(onPress);
  return (
    <View style={[styles.backLine, { borderColor: colors.border }]}>
      <Touchable onPress={onPress} style={styles.back}>
        <Text variant="label" color="mutedText">
          {label}
        </Text>
      </Touchable>
    </View>
  );
}

/**
 * The shrinking hint wraps beside its icon instead of pushing past the panel, and maxWidth gives
 * the value a bound to fit into.
 */
const styles = StyleSheet.create({
  shrink: { flexShrink: 1 },
  heading: { gap: spacing.tiny },
  panel: {
    alignItems: 'center',
    gap: 6,
    padding: spacing.medium,
    borderRadius: radii.medium,
  },
  centred: { textAlign: 'center' },
  value: { maxWidth: '100%', textAlign: 'center' },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  backLine: { marginBottom: -spacing.small, paddingTop: spacing.tiny, borderTopWidth: 1 },
  back: {
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: sizes.touch,
    borderRadius: radii.medium,
  },
});

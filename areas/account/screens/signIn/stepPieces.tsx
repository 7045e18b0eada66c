import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text, type TextProps } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, typeScale, useColors } from '@/ui/theme';

/** "Orvanta OS", its second word lit. */
export const ProductName = (props: Pick<TextProps, 'variant' | 'style'>) => (
  <Text {...props}>
    Orvanta{' '}
    <Text variant={props.variant} color="accent" accessibilityRole="none">
      OS
    </Text>
  </Text>
);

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
  /** A number, a code or a key: large, and never wrapped. */
  value: string;
  hint?: string;
  /** For what people may want to mark and share their own way. */
  selectable?: boolean;
  onPress: () => void;
}

/** The edges of the screen, the card and the panel, on both sides. */
const edges = 2 * (spacing.gutter + spacing.gutter + spacing.medium);
const digitWidth = 0.53;

/** What to copy, to call or to write down. */
export function CodePanel({ label, value, hint, selectable, onPress }: CodePanelProps) {
  const colors = useColors();
  const { width, fontScale } = useWindowDimensions();
  const widest = (width - edges) / (value.length * digitWidth * fontScale);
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
        // On Android, text that can be selected keeps presses from what is around it.
        onPress={selectable ? onPress : undefined}
        variant="figure"
        color="accent"
        numberOfLines={1}
        adjustsFontSizeToFit
        style={[styles.value, { fontSize: Math.min(typeScale.figure.fontSize, widest) }]}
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

/** What went wrong, where no single field is to blame. */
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

/** The quiet way back, below everything else of a step. */
export function BackLink({ label, onPress }: BackLinkProps) {
  const colors = useColors();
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

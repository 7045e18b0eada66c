import { Text as NativeText, type TextProps as NativeTextProps, StyleSheet } from 'react-native';

import { type Colors, typeScale, useColors } from './theme';

export interface TextProps extends NativeTextProps {
  variant?: keyof typeof typeScale;
  color?: keyof Colors;
}

const headers: TextProps['variant'][] = ['display', 'title', 'heading'];

/**
 * For a name or for people's own words on one line. They run as they are read, so that what doesn't
 * fit is cut off at their end.
 */
export const ownDirection = { writingDirection: 'auto', textAlign: 'left' } as const;

export function Text({ variant = 'body', color = 'text', style, ...others }: TextProps) {
  const colors = useColors();
  return (
    <NativeText
      accessibilityRole={headers.includes(variant) ? 'header' : undefined}
      style={[
        styles.text,
        typeScale[variant],
        variant === 'overline' && styles.capitals,
        { color: colors[color] },
        style,
      ]}
      {...others}
    />
  );
}

const styles = StyleSheet.create({
  text: {
    // Digits of one width: times and amounts stay in place when they change.
    fontVariant: ['tabular-nums'],
    // An Arabic name neither changes sides nor turns the sentence around it.
    writingDirection: 'ltr',
  },
  capitals: { textTransform: 'uppercase' },
});

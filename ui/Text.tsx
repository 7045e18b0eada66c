import { Text as NativeText, type TextProps as NativeTextProps, StyleSheet } from 'react-native';

import { type Colors, typeScale, useColors } from './theme';

export interface TextProps extends NativeTextProps {
  variant?: keyof typeof typeScale;
  color?: keyof Colors;
}

const headers: TextProps['variant'][] = ['display', 'title', 'heading'];

/**
 * For names and other text by people on one line: it is cut off at its own end, also when written
 * from right to left.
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
    // Digits of one width, so that changing times and amounts don't jump.
    fontVariant: ['tabular-nums'],
    // Keeps an Arabic name from reversing the sentence around it.
    writingDirection: 'ltr',
  },
  capitals: { textTransform: 'uppercase' },
});

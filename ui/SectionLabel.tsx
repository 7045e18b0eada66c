import { Text, type TextProps } from './Text';

/** The small capitals above a group of rows. */
export function SectionLabel(props: TextProps) {
  return <Text variant="overline" color="mutedText" accessibilityRole="header" {...props} />;
}

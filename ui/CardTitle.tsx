import { Text, type TextProps } from './Text';

/** The title of a card, or of a part of one. It is smaller than the headings of the page. */
export const CardTitle = (props: TextProps) => (
  <Text variant="strong" accessibilityRole="header" {...props} />
);

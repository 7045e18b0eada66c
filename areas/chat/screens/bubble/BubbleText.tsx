import { type ReactNode, useMemo } from 'react';
import { StyleSheet } from 'react-native';

import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import { Link, linkedPartsOf, noBreak } from '@/areas/richText/screens/LinkedText';
import { Text } from '@/ui/Text';
import { useColors } from '@/ui/theme';

interface BubbleTextProps {
  text: string;
  /** What is searched for: it stands out wherever it occurs. */
  query: string;
  /** Ends the text: room for what is laid over its last line. */
  children?: ReactNode;
}

/** What someone wrote, with its addresses and phone numbers to press. */
export function BubbleText({ text, query, children }: BubbleTextProps) {
  const parts = useMemo(() => linkedPartsOf(text), [text]);
  return (
    <Text
      selectable={false}
      color={isUnavailableLocalText(text) ? 'bubbleNote' : 'text'}
      style={styles.text}
    >
      {parts.map((part, index) => {
        const words = <Marked key={index} text={part.text} query={query} />;
        if (!part.open) return words;
        return (
          <Link key={index} onPress={part.open} onLongPress={part.copy}>
            {words}
          </Link>
        );
      })}
      {children}
    </Text>
  );
}

function Marked({ text, query }: { text: string; query: string }) {
  const colors = useColors();
  if (!query.trim()) return text;
  const parts: ReactNode[] = [];
  const wanted = query.toLowerCase();
  const within = text.replaceAll(noBreak, ' ').toLowerCase();
  let done = 0;
  for (let at = within.indexOf(wanted); at >= 0; at = within.indexOf(wanted, done)) {
    const end = at + wanted.length;
    parts.push(
      text.slice(done, at),
      <Text key={at} color="onAccent" style={{ backgroundColor: colors.accent }}>
        {text.slice(at, end)}
      </Text>,
    );
    done = end;
  }
  return [...parts, text.slice(done)];
}

const styles = StyleSheet.create({
  // As the words themselves are read.
  text: { writingDirection: 'auto' },
});

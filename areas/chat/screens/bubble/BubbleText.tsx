import { type ReactNode, useMemo } from 'react';
import { StyleSheet } from 'react-native';

import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import { Link, linkedPartsOf, noBreak } from '@/areas/richText/screens/LinkedText';
import { findPlainLetters } from '@/base/plainLetters';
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
  let done = 0;
  for (const [start, end] of findPlainLetters(text.replaceAll(noBreak, ' '), query)) {
    parts.push(
      text.slice(done, start),
      <Text key={start} color="onAccent" style={{ backgroundColor: colors.accent }}>
        {text.slice(start, end)}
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

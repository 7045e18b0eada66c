import { type ReactNode, useMemo } from 'react';
import { StyleSheet, type TextProps } from 'react-native';

import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import { maxCharacters } from '@/areas/richText/document/document';
import { splitChatLinks, splitPhoneNumbers } from '@/areas/richText/links';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { openBrowser } from '@/platform/links/browser';
import { openDialer } from '@/platform/links/phoneApps';
import { copyText } from '@/platform/touch/clipboard';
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
  const parts = useMemo(() => partsOf(text), [text]);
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

/** Keeps a phone number on one line. */
const noBreak = '\u00A0';

interface TextPart {
  text: string;
  open?: () => void;
  copy?: () => void;
}

/** Each is drawn by itself: a text made of thousands would hold up the phone. */
const mostParts = 400;

function partsOf(text: string): TextPart[] {
  // This app sends none that is longer, but others may.
  const parts = splitChatLinks(text.slice(0, maxCharacters)).flatMap((link): TextPart[] => {
    const { url } = link;
    if (url) return [{ text: link.text, open: () => openLink(url) }];
    return splitPhoneNumbers(link.text).map(({ text: words, number }) =>
      number
        ? {
            text: words.replaceAll(' ', noBreak),
            open: () => dial(number),
            copy: () => copyText(words.trim()),
          }
        : { text: words },
    );
  });
  const rest = parts.slice(mostParts).map((part) => part.text);
  return rest.length ? [...parts.slice(0, mostParts), { text: rest.join('') }] : parts;
}

const openLink = (url: string) => {
  openBrowser(url).catch(() => brovikAlertAlert('Unable to open link', ''));
};

const dial = (number: string) => {
  openDialer(number).catch(() => brovikAlertAlert('Unable to open dial pad', ''));
};

function Link(props: Pick<TextProps, 'onPress' | 'onLongPress' | 'children'>) {
  return <Text accessibilityRole="link" color="link" style={styles.link} {...props} />;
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
  link: { textDecorationLine: 'underline' },
});

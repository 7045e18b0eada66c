import { StyleSheet, Text, type TextProps } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { openBrowser } from '@/platform/links/browser';
import { openDialer, openPhoneApp } from '@/platform/links/phoneApps';
import { copyText } from '@/platform/touch/clipboard';
import { useColors } from '@/ui/theme';
import { maxCharacters } from '../document/document';
import { opensPhoneApp, splitChatLinks, splitPhoneNumbers } from '../links';

/** Keeps a phone number on one line. */
export const noBreak = '\u00A0';

interface TextPart {
  text: string;
  open?: () => void;
  copy?: () => void;
}

/** Each is drawn by itself: a text made of thousands would hold up the phone. */
const mostParts = 400;

/** Cuts what someone wrote into words, addresses and phone numbers. */
export function linkedPartsOf(text: string): TextPart[] {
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

const noApp = 'No app on this phone can open it.';

export const openLink = (
  url: string,
  open = opensPhoneApp(url) ? openPhoneApp : openBrowser,
): void => {
  open(url).catch(() => brovikAlertAlert('Unable to open link', noApp));
};

const dial = (number: string) => {
  openDialer(number).catch(() => brovikAlertAlert('Unable to open dial pad', noApp));
};

/** Words that lead somewhere, within a text whose size they share. */
export function Link({ style, ...others }: TextProps) {
  const colors = useColors();
  return (
    <Text
      accessibilityRole="link"
      style={[styles.link, { color: colors.link }, style]}
      {...others}
    />
  );
}

const styles = StyleSheet.create({
  link: { textDecorationLine: 'underline' },
});

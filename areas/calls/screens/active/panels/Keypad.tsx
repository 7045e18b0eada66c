/*
 * Shows the digits typed during a call above the dial keys. The parent holds the digits: each
 * press hands it the new text, then plays the key's tone here and sends it through the call
 * engine.
 */
import { StyleSheet } from 'react-native';

import { Text } from '@/ui/Text';
import { playDTMF } from '../../../dialPad/keyTones';
import { sendDtmf } from '../../../engine/controls';
import { callEngine } from '../../../phone/phoneEngine';
import { DialKeys } from '../../dial/DialKeys';

const maxDigits = 32;

interface KeypadProps {
  /** What was typed in this call. */
  digits: string;
  onDigits: (digits: string) => void;
}

/** Sends tones to the other side. */
export function Keypad({ digits, onDigits }: KeypadProps) {
  return (
    <>
      <Text variant="figure" numberOfLines={1} style={styles.digits}>
        {digits || ' '}
      </Text>
      <DialKeys
        onPress={(key) => {
          // Keeps the last 32 digits: a 33rd press drops the first one.
          onDigits((digits + key).slice(-maxDigits));
          void playDTMF(key);
          void sendDtmf(callEngine, key);
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  digits: { textAlign: 'center', letterSpacing: 2 },
});

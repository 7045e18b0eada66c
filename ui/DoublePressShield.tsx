import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** How far apart, in milliseconds, the two taps of a double press are at most. */
const doublePress = 350;

/**
 * Lies over a page that has just taken the place of another: the second tap of an impatient press
 * was meant for what was there before. Give it a key that changes with the page.
 */
export function DoublePressShield() {
  const [isUp, setUp] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setUp(false), doublePress);
    return () => clearTimeout(timer);
  }, []);
  return isUp && <View style={styles.shield} />;
}

const styles = StyleSheet.create({
  // In a browser, two taps would select a word of the page.
  shield: { position: 'absolute', inset: 0, userSelect: 'none' },
});

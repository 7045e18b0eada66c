import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** The longest time between the two taps of a double press, in ms. */
const doublePress = 350;

/**
 * Covers a page that has just replaced another, or that an alert no longer covers, so that the second
 * tap of an impatient double press doesn't hit it. Give it a key that changes with the page.
 */
export function DoublePressShield() {
  const [isUp, setUp] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setUp(false), doublePress);
    return () => clearTimeout(timer);
  }, []);
  // Android leaves out views that draw nothing, unless they must not collapse.
  return isUp && <View collapsable={false} style={styles.shield} />;
}

const styles = StyleSheet.create({
  // Browsers select a word on a double press.
  shield: { position: 'absolute', inset: 0, userSelect: 'none' },
});

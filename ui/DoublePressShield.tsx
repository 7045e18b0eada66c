import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** The longest time between the two taps of a double press, in ms. */
const doublePress = 350;

interface DoublePressShieldProps {
  /** Which page it covers, where one replaces another. Not its `key`, which is often that of the page. */
  page?: string | number | boolean;
}

/**
 * Covers a page that has just replaced another, or that an alert no longer covers, so that the second
 * tap of an impatient double press doesn't hit it.
 */
export const DoublePressShield = ({ page }: DoublePressShieldProps) => <Shield key={`${page}`} />;

function Shield() {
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

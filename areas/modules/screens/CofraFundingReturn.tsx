import { router } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { CORE_ROUTES } from '@/navigation/feature/coreNavigation';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { prepareWalletReturn } from '../fundingReturn';

/** Gives people time to see that the payment page has closed. */
const pauseMilliseconds = 250;

/** The payment page returns to this route, which leads back to the wallet. */
export function CofraFundingReturn() {
  const colors = useColors();
  useEffect(() => {
    let isShown = true;
    const timer = setTimeout(async () => {
      await prepareWalletReturn();
      if (isShown) router.dismissTo(CORE_ROUTES.cofra);
    }, pauseMilliseconds);
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, []);
  return (
    <View style={[styles.screen, { backgroundColor: colors.background }]}>
      <Spinner size={36} />
      <Text color="softText">Returning to Cofra...</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.medium },
});

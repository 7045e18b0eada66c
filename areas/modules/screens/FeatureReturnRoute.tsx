import { router, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { useColors } from '@/ui/theme';
import { takeFeatureReturn } from '../featureReturn';

const textOfParam = (param: string | string[] | undefined): string =>
  (Array.isArray(param) ? param[0] : param) ?? '';

/** Modules return to the main app through this route. */
export function FeatureReturnRoute() {
  const colors = useColors();
  const params = useLocalSearchParams();
  const target = textOfParam(params.target);
  const payload = textOfParam(params.payload);
  // Returns to the open tabs instead of adding new ones.
  useEffect(() => router.dismissTo(takeFeatureReturn(target, payload)), [target, payload]);
  return <View style={[styles.screen, { backgroundColor: colors.background }]} />;
}

const styles = StyleSheet.create({ screen: { flex: 1 } });

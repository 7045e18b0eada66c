/*
 * Puts the home screen together. The logo and the counters are read here and handed down, while
 * the greeting and the status card read their own state.
 */
import { StyleSheet } from 'react-native';

import { Screen } from '@/ui/Screen';
import { SectionLabel } from '@/ui/SectionLabel';
import { CounterGrid } from './CounterGrid';
import { Greeting } from './Greeting';
import { HomeHeader } from './HomeHeader';
import { QuickActions } from './QuickActions';
import { StatusCard } from './StatusCard';
import { useDashboardLogo } from './useDashboardLogo';
import { useHomeCounters } from './useHomeCounters';

export function HomeScreen() {
  const logo = useDashboardLogo();
  const counters = useHomeCounters();
  return (
    <Screen aboveTabs header={<HomeHeader logo={logo} />} style={styles.content}>
      <Greeting />
      <CounterGrid {...counters} />
      <StatusCard />
      <SectionLabel style={styles.heading}>Quick actions</SectionLabel>
      <QuickActions />
    </Screen>
  );
}

/**
 * The negative margin pulls the heading towards its actions: the gap of 14 less 4 leaves 10, which
 * is also the gap between the actions.
 */
const styles = StyleSheet.create({
  content: { gap: 14 },
  heading: { marginTop: 10, marginBottom: -4 },
});
